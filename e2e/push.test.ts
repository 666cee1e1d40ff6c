/*
 * Follows notices from the database to the screen, both as pushes and in the list behind the bell.
 * A local push service collects what the job sends, and the test reads each push and hands it to
 * the service worker of the browser. The first test keeps one browser context from allowing
 * notifications to signing out, so its steps depend on their order. The others cover blocked
 * notifications and the list itself.
 */
import type { Page } from 'playwright-core';
import { afterAll, expect, test } from 'vitest';
import { connectClient } from '../server/testing/testServer.ts';
import { startSecurePeer } from '../supabase/functions/_shared/testing/securePeer.ts';
import { sendPushes } from '../supabase/functions/jobs/sendPushes.ts';
import { createSubscriber } from '../supabase/functions/jobs/testing/subscriber.ts';
import { webPushService } from '../supabase/functions/jobs/webPush.ts';
import { say, unreadNotices } from '../supabase/tests/chats.ts';
import { call, dataOf, type Person } from '../supabase/tests/people.ts';
import { callScreen } from './calls/callers.ts';
import { bubble, personOf } from './chats.ts';
import { findBrowser } from './findBrowser.ts';
import { findFaults, startJourneys, takePictures } from './journey.ts';
import { playPushService, reachWorker } from './pushDevice.ts';
import { button } from './screen.ts';
import { step } from './step.ts';
import { gatherTeam } from './team.ts';

const journeys = await startJourneys({ program: findBrowser() });
/**
 * The job works for all users at once, so its client gets the service key instead of a person's
 * session.
 */
const backend = connectClient(journeys.server, { key: journeys.server.serviceKey });
/**
 * Answers each push with 201, the status by which a push service accepts a message.
 */
const pushService = await startSecurePeer(() => ({ status: 201 }));
afterAll(() => pushService.close());

/**
 * The number of unread notices is part of the button's name, so waiting for "Уведомления, 3" is
 * waiting for the count. The tour mark rules out other buttons of that name.
 */
const bell = (page: Page, name: string) => button(page, name).and(page.locator('[data-tour="notification-bell"]'));
const inbox = (page: Page) => page.getByRole('dialog', { name: 'Уведомления' });

/**
 * Creates the task as its owner and then assigns it, which is what notifies the assignee. The
 * returned id is also the tag of the notification.
 */
async function assign(owner: Person, workspaceId: string, assignee: Person, title: string): Promise<string> {
  const task = await dataOf(owner.client.from('tasks').insert({ workspace_id: workspaceId, title }).select().single());
  await call(owner, 'set_entity_assignees', { p_entity_type: 'task', p_entity_id: task.id, p_user_ids: [assignee.id] });
  return task.id;
}

const unreadTypes = async (person: Person) => (await unreadNotices(person)).map(([type]) => type);

/**
 * Asks the database directly, so the count doesn't depend on what a page believes about its
 * subscription.
 */
async function countDevices({ id }: Person): Promise<number> {
  return (await journeys.server.database.query('select from push_tokens where user_id = $1', [id])).rows.length;
}

test('pushes reach a closed application and lead to their place, until the user turns them off or signs out', async () => {
  const team = await gatherTeam(journeys);
  const [anna, petr] = [personOf(team.anna), personOf(team.petr)];
  const chat = await call(anna, 'open_or_create_direct_chat', { p_other: petr.id });
  const subscriber = createSubscriber(pushService);
  /** What the job sends to this browser now. */
  async function send(): Promise<object[]> {
    // Drops the pushes of earlier runs, so the result holds only what this run sends.
    pushService.received.length = 0;
    await sendPushes(backend, { web: webPushService({ allows: () => true, certificate: pushService.certificate }) });
    return subscriber.pushes().map(subscriber.read);
  }

  // Opens the manifest first, which runs no code of the application. That leaves time to set up
  // the push service before the start page asks for a subscription.
  const first = await journeys.open({
    user: team.petr,
    host: 'app.localhost',
    path: '/manifest.webmanifest',
    permissions: ['notifications'],
    asksForPush: true,
  });
  const device = first.context();
  const { origin } = new URL(first.url());
  await playPushService(device, subscriber.subscription);
  await step('Пётр allows notifications', async () => {
    await first.goto(origin);
    const prompt = first.getByRole('dialog', { name: 'Разрешите уведомления и звонки' });
    await prompt.waitFor();
    expect(await findFaults(first)).toEqual([]);
    await takePictures(first, 'prompt');
    await first.evaluate(() => navigator.serviceWorker.ready);
    await button(prompt, 'Разрешить').click();
    await prompt.waitFor({ state: 'detached' });
    await expect.poll(() => countDevices(petr)).toBe(1);
  });
  const worker = await reachWorker(device, origin);
  // Closes the only page but keeps the context, and with it the worker and the subscription.
  await first.close();

  // The text speaks of an incoming call on purpose: it must still arrive as a message, under the
  // tag of the chat.
  await say(anna, chat, 'Был входящий звонок от поставщика');
  const task = await assign(anna, team.id, petr, 'Принять кабель');
  const ring = () =>
    call(anna, 'ring_dm_call', { p_conversation_id: chat, p_kind: 'video', p_started_at: new Date().toISOString() });
  const callId = await ring();
  await step('A message, a task and a call reach the closed application', async () => {
    let shown: object[] = [];
    // Each answer replaces the one before, so the last has to list all three notifications. One
    // that pushed another out would show here.
    for (const payload of await send()) shown = await worker.push(payload);
    expect(shown).toHaveLength(3);
    // The order is left open. A notification replaces an older one with the same tag, so the call
    // gets a prefix to stand beside the message of the same chat.
    expect(shown).toEqual(
      expect.arrayContaining([
        { title: 'Анна Крылова', body: 'Был входящий звонок от поставщика', tag: chat },
        { title: expect.any(String), body: expect.stringContaining('Принять кабель'), tag: task },
        { title: 'Анна Крылова', body: 'Входящий видеозвонок', tag: `call-${chat}` },
      ]),
    );
  });

  await step('A call is declined in its notification', async () => {
    const declined = await worker.clickWhileClosed(`call-${chat}`, 'decline');
    const link = Object.fromEntries(new URL(declined.url, origin).searchParams);
    // The link has to carry all that is needed to decline without a running application: the chat,
    // the caller, the very call that ring returned, and v for the video kind.
    expect(link).toMatchObject({ call: '1', c: chat, k: 'v', fromId: anna.id, id: callId, decline: '1' });
    // Declining must also settle the notice in the database.
    await expect.poll(() => unreadTypes(petr)).not.toContain('dm_call');
    await declined.page.close();
  });

  await step('Answering in the notification opens the call', async () => {
    // The first call has been declined, so a new one is needed.
    await ring();
    for (const payload of await send()) await worker.push(payload);
    const ringing = await worker.clickWhileClosed(`call-${chat}`, 'answer');
    await button(callScreen(ringing.page), 'Отклонить').click();
    await expect.poll(() => unreadTypes(petr)).not.toContain('dm_call');
    await ringing.page.close();
  });

  await step('The notification of a call still stands when the call is over, and leads to the chat', async () => {
    await ring();
    for (const payload of await send()) await worker.push(payload);
    await call(anna, 'cancel_dm_call', { p_conversation_id: chat });
    // Clicks the notification itself, with no action chosen.
    const late = await worker.clickWhileClosed(`call-${chat}`);
    // Waits for the message first. Counting call screens on a page that is still loading would
    // give zero in any case.
    await bubble(late.page, 'Был входящий звонок от поставщика').waitFor();
    expect(await callScreen(late.page).count()).toBe(0);
    await late.page.close();
  });

  const page = await step('Messages and tasks lead to their places', async () => {
    // The open chat has taken the notification of its messages away.
    await say(anna, chat, 'Был ещё входящий звонок');
    for (const payload of await send()) await worker.push(payload);
    // This page is handed on to the remaining steps, which need the application open.
    const { page } = await worker.clickWhileClosed(chat);
    await bubble(page, 'Был ещё входящий звонок').waitFor();
    await worker.clickWhileOpen(task);
    await button(page.getByRole('dialog').filter({ hasText: 'Принять кабель' }), 'Принять').waitFor();
    await page.keyboard.press('Escape');
    return page;
  });

  await step('A muted chat sends nothing', async () => {
    const mutes = petr.client.from('conversation_notification_mutes');
    await dataOf(mutes.insert({ user_id: petr.id, conversation_id: chat }));
    await say(anna, chat, 'Это без звука');
    // The message has been written, so an empty list shows that the mute held it back.
    expect(await send()).toEqual([]);
  });

  await step('Nothing comes after pushes are turned off, until they are turned on again', async () => {
    await page.locator('[data-tour="app-dock"]').getByRole('button', { name: 'Профиль' }).click();
    await button(page, 'Оформление и звуки').click();
    await button(page, 'Разрешены').click();
    await page.getByText('Уведомления отключены').waitFor();
    // Turning pushes off must remove the device on the server too, or the job would go on sending
    // to it.
    await expect.poll(() => countDevices(petr)).toBe(0);
    await takePictures(page, 'card');
    await button(page, 'Включить').click();
    await button(page, 'Разрешены').waitFor();
    await expect.poll(() => countDevices(petr)).toBe(1);
    await assign(anna, team.id, petr, 'Сдать отчёт');
    // Exactly one push: the browser that subscribed again must not be registered twice.
    expect(await send()).toHaveLength(1);
  });

  await step('The server has new keys since: the browser subscribes anew', async () => {
    const subscribedKey = () => page.evaluate(() => localStorage.getItem('played-subscription'));
    const serversKey = await subscribedKey();
    // Swaps the key of the subscription for a foreign one, as if the server had changed its own
    // since. On the reload the application has to notice the difference and subscribe with the
    // server's key again.
    await page.evaluate(() => localStorage.setItem('played-subscription', '4,8,15'));
    await page.reload();
    await expect.poll(subscribedKey).toBe(serversKey);
  });

  await step('Signing out ends the pushes', async () => {
    await page.locator('[data-tour="app-dock"]').getByRole('button', { name: 'Профиль' }).click();
    await button(page, 'Безопасность и вход').click();
    await button(page, 'Выйти из аккаунта').click();
    await button(page.getByRole('dialog'), 'Выйти').click();
    await expect.poll(() => countDevices(petr)).toBe(0);
    await assign(anna, team.id, petr, 'Вывезти мусор');
    // The task still creates a notice, but no device is left to send it to.
    expect(await send()).toEqual([]);
  });
  await device.close();
});

test('where notifications are blocked, the question says where to allow them', async () => {
  const user = await journeys.signUp();
  const page = await journeys.open({ user, asksForPush: true, path: '/manifest.webmanifest' });
  // Runs before the scripts of the next page that loads. The getter reads the storage at each
  // access, so the test can later grant the permission without a reload.
  await page.addInitScript(() => {
    Object.defineProperty(Notification, 'permission', { get: () => localStorage.getItem('permission') ?? 'denied' });
  });
  await page.goto(journeys.server.url);
  const prompt = page.getByRole('dialog', { name: 'Duroz не может звонить без уведомлений' });
  await prompt.getByText('слева от адреса страницы').waitFor();
  // The first try meets the same refusal and has to say so. Only after the storage holds granted
  // may the second one close the question.
  await button(prompt, 'Проверить ещё раз').click();
  await prompt.getByText('Уведомления всё ещё запрещены').waitFor();
  expect(await findFaults(page)).toEqual([]);
  await page.evaluate(() => localStorage.setItem('permission', 'granted'));
  await button(prompt, 'Проверить ещё раз').click();
  await prompt.waitFor({ state: 'detached' });
  await page.context().close();
});

test('the inbox lists live, leads to the place of a notice, and answers invitations', async () => {
  const team = await gatherTeam(journeys);
  const [anna, petr] = [personOf(team.anna), personOf(team.petr)];
  const irina = personOf(await journeys.signUp({ name: 'Ирина Белова' }));
  const chat = await call(anna, 'open_or_create_direct_chat', { p_other: petr.id });
  const trashed = await assign(anna, team.id, petr, 'Уже не нужно');
  await dataOf(anna.client.from('tasks').update({ is_archived: true }).eq('id', trashed));
  // Marks the notice of the archived task as unread and the others as read: the comparison is
  // false for that one entity and true for the rest. What the bell could show then comes from that
  // task alone.
  await journeys.server.database.query('update notifications set is_read = entity_id <> $1', [trashed]);

  const page = await journeys.open({ user: team.petr });
  await step('A notice of a deleted task is not listed', async () => {
    await bell(page, 'Уведомления').click();
    await inbox(page).getByText('Нет уведомлений').waitFor();
    // The hidden notice must end up read as well, or it would go on counting with nothing to open.
    await expect.poll(() => unreadNotices(petr)).toEqual([]);
    await takePictures(page, 'empty');
  });

  const { invite_code } = await dataOf(petr.client.from('profiles').select('invite_code').eq('id', petr.id).single());
  const space = await call(irina, 'configure_shared_workspace', { p_purpose: 'team', p_name: 'Северстрой' });
  const invite = () => call(irina, 'invite_team_member', { p_invite_code: invite_code, p_workspace_id: space });
  await step('New notices are counted and listed', async () => {
    await invite();
    await say(anna, chat, 'Счёт оплатили, можно забирать');
    await assign(anna, team.id, petr, 'Согласовать эскиз кухни');
    // The invitation, the message and the task make three.
    await bell(page, 'Уведомления, 3').waitFor();
    expect(await findFaults(page)).toEqual([]);
    await takePictures(page, 'inbox');
  });

  await step('An invitation is declined, the next one accepted', async () => {
    await button(inbox(page), 'Отклонить').click();
    await page.getByText('Отклонено').waitFor();
    // Declining took the count down to two, and the second invitation brings it back to three.
    await invite();
    await bell(page, 'Уведомления, 3').click();
    await button(inbox(page), 'Принять').click();
    await page.getByText('Принято').waitFor();
    await page.locator('.workspace-chip').click();
    await page.getByRole('button', { name: /Северстрой/ }).waitFor();
    await page.keyboard.press('Escape');
  });

  await step('A message leads to its chat, and what is read there is no notice', async () => {
    // With the invitation accepted, the message and the task are left.
    await bell(page, 'Уведомления, 2').click();
    await button(inbox(page), 'Крылова А.').click();
    await bubble(page, 'Счёт оплатили').waitFor();
    // Arrives while its chat is open, so it must not stay unread. Only the task remains, and the
    // bell shows 1 in the next step.
    await say(anna, chat, 'Это прочитано в самом чате');
    await bubble(page, 'Это прочитано в самом чате').waitFor();
    await expect.poll(() => unreadTypes(petr)).toEqual(['task_assigned']);
    await button(page, 'К списку чатов').click();
  });

  await step('Marking all as read needs a network', async () => {
    await bell(page, 'Уведомления, 1').click();
    await page.context().setOffline(true);
    // Starts waiting before the click, so the failed request can't slip by. Only after it is it
    // certain that the notice stayed in the list despite the failure.
    const refused = page.waitForEvent(
      'requestfailed',
      (request) => request.method() === 'PATCH' && /notifications/.test(request.url()),
    );
    await button(inbox(page), 'Прочитать все').click();
    await refused;
    await inbox(page).getByText('Согласовать эскиз кухни').waitFor();
    // The offline strip has pushed the header down, and the open list has followed.
    await bell(page, 'Уведомления, 1').click({ trial: true });
    await page.context().setOffline(false);
    await button(inbox(page), 'Прочитать все').click();
    await inbox(page).getByText('Нет уведомлений').waitFor();
    await expect.poll(() => unreadNotices(petr)).toEqual([]);
    // A click outside the list has to close it.
    await page.mouse.click(195, 700);
    await inbox(page).waitFor({ state: 'detached' });
  });
  await page.context().close();
});
