/*
 * Plays a space owner and an invited person against a test server and checks what the person's
 * page shows: the list of spaces, the selected one, the rights and the notice of a loss. Each test
 * starts from `invitedPerson`, which stops before the invitation is accepted, so the test itself
 * decides when membership begins. The owner acts through a bare client, the person through a
 * rendered page. Network trouble is made by replacing `fetch` or breaking chosen requests, and
 * whatever reaches the page later is awaited with `vi.waitFor`.
 */
import { expect, test, vi } from 'vitest';
import { signUpUser } from '../../../server/testing/testServer.ts';
import { signUp, signUpOn } from '../testing/accounts.ts';
import { createDevice } from '../testing/page.ts';
import { breakRequests, openServer } from '../testing/server.ts';

const server = await openServer();

/** A person, on their own device, whom the owner of «Бригада» has invited. */
async function invitedPerson() {
  const owner = await signUpUser(server);
  const { data: team } = await owner.client.rpc('configure_shared_workspace', { p_purpose: 'team', p_name: 'Бригада' });
  const device = await createDevice(server);
  const { page, id } = await signUp(server, device);
  // The first load must be over, so that a test starts from a list with just the personal space
  // and not from an empty one.
  await vi.waitFor(() => expect(page.spaces().workspaces).toHaveLength(1));
  const { data: profile } = await page.supabase.from('profiles').select('invite_code').eq('id', id).single();
  const { acceptTeamInvite } = await import('./membership.ts');
  const { error } = await owner.client.rpc('invite_team_member', {
    p_invite_code: profile!.invite_code,
    p_workspace_id: team,
  });
  // The client returns a refusal as a value and doesn't throw; unchecked, a failed invitation
  // would only surface later as a confusing failure in some test.
  expect(error).toBeNull();
  const names = () => page.spaces().workspaces.map((workspace) => workspace.name);
  return { owner, device, page, id, team: team as string, names, acceptTeamInvite };
}

test('A space appears when its invitation is accepted, and stays when a later load fails', async () => {
  const { device, page, team, names, acceptTeamInvite } = await invitedPerson();
  expect(await acceptTeamInvite(team)).toBe(team);
  await vi.waitFor(() => expect(names()).toEqual(['Личное', 'Бригада']));
  // Accepting adds the space to the list but doesn't switch to it; the selection needs its own
  // call.
  expect(page.spaces().currentWorkspace?.type).toBe('personal');
  page.spaces().setWorkspace(team);

  // Broken only after the join has reached the list, so the reload has something to lose.
  breakRequests('/team_members?');
  await page.spaces().refresh();
  expect(names()).toEqual(['Личное', 'Бригада']);

  // No request is ever answered from here on, so the reopened page can know the space and its
  // selection only from what the device kept.
  vi.stubGlobal('fetch', () => new Promise(() => {}));
  const again = await device.open();
  await vi.waitFor(() => expect(again.spaces().currentWorkspace?.name).toBe('Бригада'));
});

test('Who has just joined a space stays in it when an older list arrives late', async () => {
  const { page, team, acceptTeamInvite } = await invitedPerson();
  const realFetch = globalThis.fetch;
  // The promise's executor runs at once and puts the real resolver here; the empty function only
  // satisfies the type.
  let release = () => {};
  const held = new Promise<void>((resolve) => {
    release = resolve;
  });
  // The request goes out immediately and only its answer is held back, so that answer describes
  // the list as it was before the join.
  vi.stubGlobal('fetch', async (input: string, init?: RequestInit) => {
    const answer = await realFetch(input, init);
    await held;
    return answer;
  });
  const older = page.spaces().refresh();
  // Gives the older load time to be answered by the server before the person joins; otherwise it
  // could already contain the new space and prove nothing.
  await new Promise((resolve) => setTimeout(resolve, 300));
  // Requests already under way stay held inside the replaced function, while those of the join and
  // the newer load pass freely.
  vi.stubGlobal('fetch', realFetch);

  await acceptTeamInvite(team);
  const newer = page.spaces().refresh();
  page.spaces().setWorkspace(team);
  release();
  // Both loads must have ended before the check, or the stale answer could still overwrite the
  // list after the test has passed.
  await Promise.all([older, newer]);
  await vi.waitFor(() => expect(page.spaces().currentWorkspace?.name).toBe('Бригада'));
});

test('Another person on the same page sees none of the former spaces', async () => {
  const { page, names } = await invitedPerson();
  // Kept for its id: both people have a space named «Личное», so equal names alone wouldn't show
  // that the list has changed hands.
  const [former] = page.spaces().workspaces;
  await page.auth().signOut();
  await signUpOn(page, server, 'Борис');
  await vi.waitFor(() => expect(names()).toEqual(['Личное']));
  expect(page.spaces().workspaces[0].id).not.toBe(former.id);
});

test('A member sees the sections that the owner has opened, and the same without a network', async () => {
  const { owner, page, team, id, acceptTeamInvite } = await invitedPerson();
  await acceptTeamInvite(team);
  page.spaces().setWorkspace(team);
  await vi.waitFor(() => expect(page.spaces().currentWorkspace?.id).toBe(team));
  const { renderHook } = await import('@testing-library/react');
  const { useVisibleTabs } = await import('./visibleTabs.ts');
  const { useTeamEditPermission } = await import('./useTeamEditPermission.ts');
  // Every call mounts the hooks anew, so each result starts from a first frame, as on a freshly
  // opened screen.
  const look = () =>
    renderHook(
      () => ({
        ...useVisibleTabs(),
        mayEdit: useTeamEditPermission(),
        mayRecord: useTeamEditPermission({ kind: 'ops' }),
      }),
      { wrapper: page.wrapper },
    ).result;

  const closed = look();
  expect(closed.current).toMatchObject({ visibleTabs: [], loading: true, mayEdit: false });
  // The list of sections is empty both before and after loading, so the end of loading shows only
  // in `loading` and in `mayRecord`, which turns true once the active membership has been read.
  await vi.waitFor(() => expect(closed.current).toMatchObject({ loading: false, mayRecord: true }));
  expect(closed.current).toMatchObject({ visibleTabs: [], mayEdit: false });

  const { data: row } = await owner.client.from('team_members').select('id').eq('member_id', id).single();
  await owner.client.rpc('set_team_member_visible_tabs', { p_team_member_id: row!.id, p_tabs: ['tasks'] });
  await owner.client.from('team_members').update({ can_edit: true }).eq('id', row!.id);
  const open = look();
  await vi.waitFor(() => expect(open.current).toMatchObject({ visibleTabs: ['tasks'], mayEdit: true }));

  // A 502 counts as no answer: `loadVisibleTabs` throws on a status of 500 or more instead of
  // returning an empty list, so the sections stored before must still hold.
  vi.spyOn(navigator, 'onLine', 'get').mockReturnValue(false);
  vi.stubGlobal('fetch', () => Promise.resolve(new Response('Bad gateway', { status: 502 })));
  const offline = look();
  await vi.waitFor(() => expect(offline.current).toMatchObject({ visibleTabs: ['tasks'], mayEdit: true }));
});

test('Only who was removed from a space is told of its loss, on every device', async () => {
  const { owner, page, team, id, acceptTeamInvite } = await invitedPerson();
  const { onWindowEvent } = await import('../events/windowEvents.ts');
  const told: string[][] = [];
  onWindowEvent('spaces-lost', (loss) => told.push(loss.names));
  // Looked up afresh each time, because the first membership is deleted midway and the second
  // invitation needs its own row.
  const rowId = async () =>
    (await page.supabase.from('team_members').select('id').eq('member_id', id).single()).data!.id;

  await acceptTeamInvite(team);
  // The page must have seen the space before it disappears, otherwise there would be no loss to
  // notice.
  await page.spaces().refresh();
  // As on the phone of the same person.
  await page.supabase
    .from('team_members')
    .delete()
    .eq('id', await rowId());
  await page.spaces().refresh();
  // Leaving by one's own hand, even from elsewhere, must stay silent; the same array later has to
  // hold exactly one entry, from the owner's removal.
  expect(told).toEqual([]);

  const { data: profile } = await page.supabase.from('profiles').select('invite_code').eq('id', id).single();
  const invitation = { p_invite_code: profile!.invite_code, p_workspace_id: team };
  expect((await owner.client.rpc('invite_team_member', invitation)).error).toBeNull();
  await acceptTeamInvite(team);
  await page.spaces().refresh();
  await owner.client.rpc('remove_team_member', { p_row_id: await rowId() });
  await page.spaces().refresh();
  await vi.waitFor(() => expect(told).toEqual([['Бригада']]));
});

test('Leaving a space takes it off the list; leaving it again is no success', async () => {
  const { page, team, id, names, acceptTeamInvite } = await invitedPerson();
  await acceptTeamInvite(team);
  await vi.waitFor(() => expect(names()).toContain('Бригада'));
  // The row's id is read while the membership still exists, since after leaving this query would
  // find nothing.
  const { data: row } = await page.supabase.from('team_members').select('id').eq('member_id', id).single();
  const { leaveTeam } = await import('./membership.ts');
  await leaveTeam(row!.id);
  await page.spaces().refresh();
  await vi.waitFor(() => expect(names()).toEqual(['Личное']));
  // The second attempt has no row left to remove, and must reject instead of passing as done.
  await expect(leaveTeam(row!.id)).rejects.toThrow(/не сохранилось/);
});
