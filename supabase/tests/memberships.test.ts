/*
 * Takes people through joining, running and leaving shared spaces, calling the database functions
 * as the signed-in person and reading the outcome back through that person's own client. Every
 * test starts with three new accounts, the first of which owns a team that the others have not
 * joined. The small helpers look up codes, memberships and unread notices, so a test reads as a
 * chain of steps whose order matters: an invitation or application has to exist before it can be
 * answered. Expected refusals are compared by the message that the user would see.
 */
import { afterAll, beforeAll, beforeEach, expect, test } from 'vitest';
import { startTestServer, type TestServer } from '../../server/testing/testServer.ts';
import { call, dataOf, makeTeam, type Person, refusalOf, signUp } from './people.ts';

let server: TestServer;
let anna: Person;
let boris: Person;
let vera: Person;
let team: string;

beforeAll(async () => {
  server = await startTestServer();
});
afterAll(() => server.close());
// The server and its database live through the whole run, but accounts and team are made anew, so
// memberships and notices from one test cannot count in the next.
beforeEach(async () => {
  ({ Анна: anna, Борис: boris, Вера: vera } = await signUp(server, 'Анна', 'Борис', 'Вера'));
  team = await makeTeam(anna);
});

const codeOf = async (person: Person): Promise<string> =>
  (await dataOf(person.client.from('profiles').select('invite_code').eq('id', person.id).single())).invite_code;
/**
 * `single` fails unless exactly one team is visible to the person, so this works only while they
 * see one team. A test that creates a second has to ask for the code before that.
 */
const joinCodeOf = async (owner: Person): Promise<string> =>
  (await dataOf(owner.client.from('workspaces').select('join_code').eq('type', 'team').single())).join_code;
/**
 * Gives the first row that the person may see of their own, or undefined when there is none.
 * Nothing sorts the rows, so it suits tests in which the person has a single membership.
 */
const membershipOf = async (person: Person) =>
  (await dataOf(person.client.from('team_members').select().eq('member_id', person.id)))[0];
const unread = async (person: Person): Promise<string[]> =>
  (await dataOf(person.client.from('notifications').select('title, body').eq('is_read', false))).map(
    ({ title, body }) => `${title}: ${body}`,
  );
/**
 * Being async, this resolves to the response and not to a query builder, so the invitation is sent
 * without a further await on a builder. A null workspace leaves the choice of space to the
 * database function.
 */
const invite = async (owner: Person, person: Person, workspace: string | null = null) =>
  owner.client.rpc('invite_team_member', { p_invite_code: await codeOf(person), p_workspace_id: workspace });

test('a new account has a profile and a personal space, and is seen by nobody else', async () => {
  const spaces = await dataOf(boris.client.from('workspaces').select('name, type'));
  expect(spaces).toEqual([{ name: 'Личное', type: 'personal' }]);
  const profiles = await dataOf(boris.client.from('profiles').select('full_name'));
  expect(profiles).toEqual([{ full_name: 'Борис' }]);
});

test.each([
  ['null', null],
  ['a text', '"Анна"'],
  ['names of other kinds', '{"full_name": 5, "nickname": {}, "use_nickname": [], "avatar_url": null}'],
  ['a long nickname', JSON.stringify({ name: 'Анна', nickname: 'а'.repeat(300), use_nickname: true })],
])('an account with odd metadata (%s) can sign up', async (_, metadata) => {
  // The row is written straight into the auth table, because odd metadata is what the sign-up has
  // to survive. An SQL null becomes an empty object here, whereas the text case reaches the
  // database as a JSON string with no keys at all.
  const { rows } = await server.database.query<{ id: string }>(
    `insert into auth.users (raw_user_meta_data) values (coalesce($1::jsonb, '{}')) returning id`,
    [metadata],
  );
  // The select list is empty on purpose of the check: a found profile gives one row without
  // fields, and only the count matters.
  const profile = await server.database.query('select from profiles where id = $1', [rows[0].id]);
  expect(profile.rows).toHaveLength(1);
});

test('an invitation is accepted by the id of the row or of the space, once', async () => {
  const row = await dataOf(invite(anna, boris, team));
  expect(await unread(boris)).toEqual(['Приглашение в пространство: «Стройка» ждёт вашего ответа']);
  const before = await dataOf(boris.client.from('workspaces').select('updated_at').eq('id', team).single());

  // The first call names the space and does the accepting. The second names the membership row,
  // which is active by then, and still answers with the space, so a repeated click does no harm.
  expect(await call(boris, 'accept_team_invite', { p_invite_id: team })).toBe(team);
  expect(await call(boris, 'accept_team_invite', { p_invite_id: row })).toBe(team);
  expect(await membershipOf(boris)).toMatchObject({ id: row, status: 'active', visible_tabs: [], can_edit: false });
  expect(await unread(boris)).toEqual([]);
  // The new member's page listens to this change alone.
  const after = await dataOf(boris.client.from('workspaces').select('updated_at').eq('id', team).single());
  expect(after.updated_at > before.updated_at).toBe(true);
});

test('an invitation keeps the edit right that the owner gave it', async () => {
  const row = await dataOf(invite(anna, boris, team));
  // An update that matches no row is no error in itself. Asking for the changed row with `single`
  // makes it one, so the edit right is known to be set before the invitation is accepted.
  await dataOf(anna.client.from('team_members').update({ can_edit: true }).eq('id', row).select('id').single());
  await call(boris, 'accept_team_invite', { p_invite_id: row });
  expect(await membershipOf(boris)).toMatchObject({ status: 'active', can_edit: true });
});

// The steps build on each other: Boris goes from invited to member, and Vera from applicant to
// someone who blocks invitations, so each refusal is asked for while its reason holds.
test('refused invitations name their reason', async () => {
  const refused = async (person: Person) => refusalOf(invite(anna, person, team));
  expect(await refusalOf(anna.client.rpc('invite_team_member', { p_invite_code: 'ZZZZ', p_workspace_id: team }))).toBe(
    'Человек с таким кодом не найден.',
  );
  expect(await refused(anna)).toBe('Нельзя пригласить себя.');
  await dataOf(invite(anna, boris, team));
  expect(await refused(boris)).toBe('Приглашение ожидает ответа.');
  await call(boris, 'accept_team_invite', { p_invite_id: team });
  expect(await refused(boris)).toBe('Этот человек уже в вашей команде.');
  await call(vera, 'apply_to_team', { p_join_code: await joinCodeOf(anna) });
  expect(await refused(vera)).toBe('Этот человек подал заявку. Примите её в списке заявок.');
  await call(vera, 'reject_team_invite', { p_invite_id: team });
  // The rejected application is deleted first, so that the next refusal comes from the blocking of
  // invitations and not from a row left over. `single` confirms that there was a row to delete.
  await dataOf(vera.client.from('team_members').delete().eq('member_id', vera.id).select('id').single());
  await dataOf(vera.client.from('profiles').update({ block_team_invites: true }).eq('id', vera.id).select('id'));
  expect(await refused(vera)).toBe('Этот человек запретил приглашения в команды.');
  expect(await refusalOf(invite(boris, vera, team))).toBe('Это может только владелец пространства.');
  // Boris owns no team, and no space is named, so there is none that the function could pick for
  // him.
  expect(await refusalOf(invite(boris, vera))).toBe('Сначала создайте семью или команду в профиле.');
});

test('an application goes to the owner and the editors, who decide it once', async () => {
  const code = await joinCodeOf(anna);
  // The code is sent in lower case with a space on either side and must still be found, as people
  // type or paste it that way.
  const row = await call(boris, 'apply_to_team', { p_join_code: ` ${code.toLowerCase()} ` });
  expect(await unread(anna)).toEqual(['Заявка в пространство: Борис хочет вступить в «Стройка»']);
  const again = boris.client.rpc('apply_to_team', { p_join_code: code });
  expect(await refusalOf(again)).toBe('Вы уже в этом пространстве, или ваша заявка уже отправлена.');
  expect(await refusalOf(anna.client.rpc('apply_to_team', { p_join_code: code }))).toBe(
    'Нельзя подать заявку в свою команду.',
  );
  expect(await refusalOf(vera.client.rpc('apply_to_team', { p_join_code: 'ZZZZ' }))).toBe(
    'Пространство с таким кодом не найдено.',
  );

  const decide = (person: Person) => person.client.rpc('decide_team_application', { p_row_id: row, p_accept: true });
  expect(await refusalOf(decide(boris))).toBe('Недостаточно прав.');
  // The first decision succeeds and the second, by the same person, is refused. Once it is
  // decided, the notice about the application is no longer unread either.
  expect(await refusalOf(decide(anna))).toBeUndefined();
  expect(await refusalOf(decide(anna))).toBe('Заявка уже рассмотрена.');
  expect(await membershipOf(boris)).toMatchObject({ status: 'active' });
  expect(await unread(anna)).toEqual([]);
});

test('a new join code ends the old one', async () => {
  const old = await joinCodeOf(anna);
  const fresh = await call(anna, 'rotate_team_join_code', { p_workspace_id: team });
  expect(fresh).not.toBe(old);
  expect(await refusalOf(boris.client.rpc('apply_to_team', { p_join_code: old }))).toContain('не найдено');
});

test('nobody passes the limit of three spaces by answering two invitations at once', async () => {
  // Four more owners each have a team and invite Boris while he belongs to none, so all four
  // invitations are open before he answers any.
  const owners = Object.values(await signUp(server, 'Глеб', 'Дина', 'Женя', 'Зоя'));
  const teams = [];
  for (const owner of owners) {
    teams.push(await makeTeam(owner));
    await dataOf(invite(owner, boris));
  }
  for (const joined of teams.slice(0, 2)) await call(boris, 'accept_team_invite', { p_invite_id: joined });
  // Boris is in two teams here, and both remaining answers start from that count. If each checked
  // it without regard to the other, both would pass and he would end up in four.
  const answers = await Promise.all(
    teams.slice(2).map((left) => refusalOf(boris.client.rpc('accept_team_invite', { p_invite_id: left }))),
  );
  // Either answer may win. Sorting puts undefined, the one that succeeded, after the message, so
  // the comparison does not depend on which it was.
  expect(answers.sort()).toEqual(['Вы состоите в 3 командах, это предел.', undefined]);
  expect(await refusalOf(invite(anna, boris))).toBe('Этот человек состоит в 3 командах, это предел.');
});

test('members cannot raise their own rights, nor touch what makes a space', async () => {
  await dataOf(invite(anna, boris, team));
  await call(boris, 'accept_team_invite', { p_invite_id: team });
  const own = await membershipOf(boris);
  // The responses are ignored, since an update that reaches no row may come back without an error.
  // What counts is that the membership read afterwards equals the one read before.
  for (const change of [{ can_edit: true }, { visible_tabs: null }, { status: 'active' }]) {
    await boris.client.from('team_members').update(change).eq('id', own.id);
  }
  expect(await membershipOf(boris)).toEqual(own);
  expect(
    await refusalOf(boris.client.rpc('set_team_member_visible_tabs', { p_team_member_id: own.id, p_tabs: ['tasks'] })),
  ).toBe('Это может только владелец пространства.');

  // The wording is PostgreSQL's own and not a message of the application: even the owner lacks the
  // privilege to write these columns directly.
  for (const change of [{ owner_id: boris.id }, { join_code: 'AAAA' }, { type: 'personal' }]) {
    expect(await refusalOf(anna.client.from('workspaces').update(change).eq('id', team))).toContain(
      'permission denied',
    );
  }
});

test('the owner opens known sections, and takes a member out', async () => {
  await dataOf(invite(anna, boris, team));
  await call(boris, 'accept_team_invite', { p_invite_id: team });
  const { id } = await membershipOf(boris);
  // Of the four names sent, `members` is dropped as unknown, the second `tasks` is merged with the
  // first, and the rest come back in an order other than the one sent: tasks, then analytics.
  const tabs = await call<string[]>(anna, 'set_team_member_visible_tabs', {
    p_team_member_id: id,
    p_tabs: ['analytics', 'tasks', 'members', 'tasks'],
  });
  expect(tabs).toEqual(['tasks', 'analytics']);

  expect(await refusalOf(vera.client.rpc('remove_team_member', { p_row_id: id }))).toBe(
    'Это может только владелец пространства.',
  );
  await call(anna, 'remove_team_member', { p_row_id: id });
  // The row is already gone the second time, and the outcome below must be the same.
  await call(anna, 'remove_team_member', { p_row_id: id });
  expect(await dataOf(boris.client.from('workspaces').select('type'))).toEqual([{ type: 'personal' }]);
});

test('a space is set up again without losing its name, and described by its owner alone', async () => {
  // Without a name, asking for a team again returns the existing one and keeps what it is called.
  // Asking for a family creates a second space with a default name, and that space too has the
  // type `team`.
  expect(await call(anna, 'configure_shared_workspace', { p_purpose: 'team', p_name: null })).toBe(team);
  const family = await call(anna, 'configure_shared_workspace', { p_purpose: 'family', p_name: null });
  const names = await dataOf(anna.client.from('workspaces').select('id, name').eq('type', 'team').order('name'));
  expect(names).toEqual([
    { id: family, name: 'Наша семья' },
    { id: team, name: 'Стройка' },
  ]);
  // The spaces around the text are part of the check: the description is stored exactly as given,
  // untrimmed.
  const describe = { p_workspace_id: team, p_description: '  как есть ' };
  expect(await refusalOf(boris.client.rpc('set_workspace_description', describe))).toBe(
    'Это может только владелец пространства.',
  );
  await call(anna, 'set_workspace_description', describe);
  const { description } = await dataOf(anna.client.from('workspaces').select('description').eq('id', team).single());
  expect(description).toBe('  как есть ');
  expect(await refusalOf(anna.client.rpc('set_workspace_currency', { p_workspace_id: team, p_currency: 'XXX' }))).toBe(
    'Такой валюты учёта нет.',
  );
});

test("a space's picture lies in its own folder", async () => {
  const set = (path: string) =>
    anna.client.rpc('set_workspace_avatar', { p_workspace_id: team, p_url: `${server.url}/storage/v1/object/${path}` });
  expect(await refusalOf(set(`public/avatars/ws/${team}/avatar.png?t=5`))).toBeUndefined();
  // The second path begins with the space's own folder but climbs out of it through `..`, so
  // comparing the beginning of the path alone would let it in.
  for (const path of [`public/avatars/${anna.id}/avatar.png`, `public/avatars/ws/${team}/../${anna.id}/avatar.png`]) {
    expect(await refusalOf(set(path))).toBe('Загрузите картинку в папку этого пространства.');
  }
});

test('people and spaces are shown with pictures of our own storage, whatever host is named', async () => {
  const picture = `/storage/v1/object/public/avatars/ws/${team}/avatar.png`;
  // The host is dropped and only the path is stored, so the picture is fetched from our own
  // storage whatever address was sent.
  await call(anna, 'set_workspace_avatar', { p_workspace_id: team, p_url: `https://evil.example${picture}` });
  const space = anna.client.from('workspaces').select('avatar_url').eq('id', team).single();
  expect((await dataOf(space)).avatar_url).toBe(picture);
  const show = (avatar_url: string | null) =>
    refusalOf(anna.client.from('profiles').update({ avatar_url }).eq('id', anna.id));
  expect(await show('https://evil.example/dot.png')).toBe('Загрузите картинку с устройства.');
  // A picture from a Google account is allowed for a person though it lies elsewhere, and null
  // takes the picture away.
  expect(await show('https://lh3.googleusercontent.com/a/anna=s96-c')).toBeUndefined();
  expect(await show(null)).toBeUndefined();
});

test('whoever hides being online leaves no time that others could read', async () => {
  const { client, id } = boris;
  // A time is stored first, so there is something to erase. The next update changes only
  // `hide_online`, and the null in its answer shows that the time was cleared with it.
  await dataOf(client.from('profiles').update({ last_seen_at: '2026-09-10T12:00:00Z' }).eq('id', id).select('id'));
  const hidden = await dataOf(client.from('profiles').update({ hide_online: true }).eq('id', id).select().single());
  expect(hidden.last_seen_at).toBeNull();
});

test.each([
  ['null', null],
  ['an unknown id', '00000000-0000-4000-8000-000000000000'],
])('every question about %s is answered no', async (_, id) => {
  // In SQL a comparison with null gives null and not false. The strict comparison below fails on
  // null, so each function has to turn the unknown into a plain no.
  const asked = await Promise.all([
    call(anna, 'is_workspace_owner', { p_workspace_id: id }),
    call(anna, 'is_workspace_member', { p_workspace_id: id }),
    call(anna, 'can_edit_workspace', { p_workspace_id: id }),
    call(anna, 'can_see_tab', { p_workspace_id: id, p_tab: 'tasks' }),
    call(anna, 'can_discuss_task', { p_task_id: id }),
    call(anna, 'can_see_person', { p_user_id: id }),
  ]);
  expect(asked).toEqual([false, false, false, false, false, false]);
});
