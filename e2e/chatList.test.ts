/*
 * Checks the list of chats from the side of the people who use it: what one person does on a page
 * or through a database call has to show on another's page, with the right order, unread count and
 * notice. Each test makes its own people or team, while the `journeys` setup is shared by the
 * whole file. The steps inside a test build on each other, so a count, pin or deletion of one step
 * is where the next begins. Where the page's own way of making a chat isn't the subject, chats and
 * messages are prepared by direct calls.
 */
import { expect, test } from 'vitest';
import type { SignedUpUser } from '../server/testing/testServer.ts';
import { messageBody, say } from '../supabase/tests/chats.ts';
import { call, dataOf } from '../supabase/tests/people.ts';
import { bubble, chatList, chatRow, chooseInMenu, dockChats, openChatList, personOf, select } from './chats.ts';
import { DESKTOP, findFaults, PHONE, startJourneys, takePictures } from './journey.ts';
import { button } from './screen.ts';
import { step } from './step.ts';
import { gatherTeam, openWork } from './team.ts';

const journeys = await startJourneys();

const openChats = (user: SignedUpUser, workspaceId?: string) => openChatList(journeys, { user, workspaceId });

test('two strangers begin a chat by a code, see each other online, and end it', async () => {
  const [anna, irina] = await Promise.all([
    journeys.signUp({ name: 'Анна Крылова' }),
    journeys.signUp({ name: 'Ирина Белова' }),
  ]);
  const [annas, irinas] = await Promise.all([openChats(anna), openChats(irina)]);
  await annas.getByText('Близкие и коллеги — в одном месте').waitFor();
  await takePictures(annas, 'chats-empty');
  await button(irinas, 'Начать разговор').click();
  // The code sits in a `span` within the labelled element, so the label isn't read along with it.
  const code = await irinas.getByText('Мой код').locator('span').innerText();
  await irinas.keyboard.press('Escape');

  await step('Анна writes to a code; a wrong one costs nothing of what was written', async () => {
    // Typed in small letters, the code is offered in capitals. The real code is entered in small
    // letters below for the same reason: case must not matter.
    await annas.getByRole('searchbox', { name: 'Поиск чатов' }).fill('#zzzzzz');
    await button(annas, 'Начать чат по коду ZZZZZZ').click();
    await annas.getByRole('textbox', { name: 'Первое сообщение' }).fill('Здравствуйте, это Анна из мастерской');
    await takePictures(annas, 'chats-first-message');
    await button(annas, 'Отправить приглашение').click();
    await annas.getByText('Пользователь с таким кодом не найден.').waitFor();
    await button(annas, 'Назад').click();
    // The message isn't typed again after the refusal. The bubble awaited below can appear only if
    // the form has kept the words through the error and the way back.
    await annas.getByLabel('Код собеседника').fill(code.toLowerCase());
    await button(annas, 'Продолжить').click();
    await button(annas, 'Отправить приглашение').click();
    await bubble(annas, 'это Анна из мастерской').waitFor();
    await annas.getByText('в сети', { exact: true }).waitFor();
    await annas.getByText('Чат откроется, когда собеседник нажмёт «Принять»').waitFor();
    // `count()` doesn't wait, so the absence is checked only after the notice has shown that the
    // chat is drawn.
    expect(await annas.getByRole('textbox', { name: 'Сообщение' }).count()).toBe(0);
  });

  await step('While the invitation waits, its message can be put right, and nothing be answered', async () => {
    await select(bubble(annas, 'это Анна'));
    expect(await button(annas, 'Ответить').count()).toBe(0);
    await button(annas, 'Изменить').click();
    // Editing brings the text field that was missing a moment ago. The notice has to return
    // afterwards, since a corrected invitation is still not an accepted one.
    await annas.getByRole('textbox', { name: 'Сообщение' }).fill('Добрый день, это Анна из мастерской');
    await button(annas, 'Отправить').click();
    await bubble(annas, 'Добрый день, это Анна').waitFor();
    await annas.getByText('Чат откроется, когда собеседник нажмёт «Принять»').waitFor();
  });

  await step('Ирина accepts, and they talk', async () => {
    // Two writes but one message: the edit must not raise the count above 1. The words looked for
    // stand in both the first and the corrected text.
    await chatRow(irinas, 'это Анна из мастерской').getByRole('img', { name: 'Непрочитанные: 1' }).waitFor();
    // The dock's button carries the number of unread messages in its name: `Чаты, 1` here, and
    // plain `Чаты` once nothing is unread.
    await dockChats(irinas, 'Чаты, 1').waitFor();
    await chatRow(irinas, 'Крылова А.').click();
    await button(irinas, 'Принять').click();
    // `fill` waits for the field, which Анна gets only when the acceptance has reached her open
    // page.
    await annas.getByRole('textbox', { name: 'Сообщение' }).fill('Счёт оплатили?');
    await button(annas, 'Отправить').click();
    await bubble(irinas, 'Счёт оплатили?').waitFor();
    expect(await findFaults(irinas)).toEqual([]);
    await takePictures(irinas, 'chats-direct');
  });

  await step('Clearing empties the chat for one side, and leaves it in the list', async () => {
    await chooseInMenu(irinas, 'Очистить историю');
    await button(irinas, 'Очистить').click();
    await irinas.getByText('Напишите первым').waitFor();
    await button(irinas, 'К списку чатов').click();
    await chatRow(irinas, 'Нет сообщений').waitFor();
    await dockChats(irinas, 'Чаты').waitFor();
    // Clearing is one-sided, so the other page must still have the message that has just gone from
    // this one.
    expect(await bubble(annas, 'Счёт оплатили?').count()).toBe(1);
  });

  await step('Ирина hides that she is online', async () => {
    // The profile is changed behind the page, and the reload lets Ирина's page take it up. Анна's
    // page isn't reloaded and has to learn of the change by itself.
    await irina.client.from('profiles').update({ hide_online: true }).eq('id', irina.user.id);
    await irinas.reload();
    await annas.getByText('онлайн скрыт').waitFor();
  });

  await step('Deleting for both asks first, also from the list', async () => {
    await dockChats(irinas).click();
    await chatRow(irinas, 'Крылова А.').click({ button: 'right' });
    // The first `У обоих` stands in the menu of the row, the second in the dialog that asks, which
    // is why the second is looked for inside that dialog.
    await button(irinas, 'У обоих').click();
    await irinas.getByRole('dialog', { name: 'Удалить переписку?' }).getByRole('button', { name: 'У обоих' }).click();
    await irinas.getByText('Близкие и коллеги — в одном месте').waitFor();
    // Asked with Анна's client, so the conversation has to be gone for her in the database too,
    // and not only from the list where it was deleted.
    await expect.poll(() => dataOf(anna.client.from('team_conversations').select('id'))).toEqual([]);
    await annas.getByText('Переписка удалена у обоих участников').waitFor();
    await takePictures(annas, 'chats-deleted');
  });
});

test('who was declined is told so, and can neither write nor call', async () => {
  const [anna, oleg] = await Promise.all([
    journeys.signUp({ name: 'Анна Крылова' }),
    journeys.signUp({ name: 'Олег Рябов' }),
  ]);
  const { invite_code } = await dataOf(
    oleg.client.from('profiles').select('invite_code').eq('id', oleg.user.id).single(),
  );
  // Made by a call and not on the page: the first test covers how an invitation is written, and
  // this one starts where it waits for an answer.
  const chat = await call(personOf(anna), 'invite_direct_chat', { p_invite_code: invite_code });
  await dataOf(say(personOf(anna), chat, 'Здравствуйте, это Анна из мастерской'));
  const [annas, olegs] = await Promise.all([openChats(anna), openChats(oleg)]);
  await chatRow(annas, 'Рябов О.').click();
  await annas.getByText('Чат откроется, когда собеседник нажмёт «Принять»').waitFor();
  await chatRow(olegs, 'Крылова А.').click();
  await button(olegs, 'Отклонить').click();
  await olegs.getByText('Близкие и коллеги — в одном месте').waitFor();
  // Declining looks different on the two sides. The chat leaves the list of the one who declined,
  // while the other keeps it open with this notice, but without the text field and the call
  // button.
  await annas.getByText('Собеседник отклонил приглашение.').waitFor();
  expect(await annas.getByRole('textbox', { name: 'Сообщение' }).count()).toBe(0);
  expect(await button(annas, 'Позвонить').count()).toBe(0);
});

test('the list counts, orders, pins and mutes chats, and opens from the device without a network', async () => {
  const team = await gatherTeam(journeys);
  const anna = personOf(team.anna);
  const group = await call(anna, 'ensure_team_group_conversation', { p_workspace_id: team.id });
  const direct = await call(anna, 'open_or_create_direct_chat', { p_other: team.petr.user.id });
  await dataOf(say(anna, direct, 'Позвони, как освободишься'));
  const page = await openChats(team.petr, team.id);
  // Reduces each row to `Стройка` or `Крылова`, in the order shown. A row with neither name gives
  // `undefined`, so an unexpected chat breaks the comparison too.
  const order = async () =>
    (await chatList(page).getByRole('button').allInnerTexts()).map((row) => /Стройка|Крылова/.exec(row)?.[0]);

  await step('New messages are counted, and move their chat up', async () => {
    await chatRow(page, 'Позвони, как освободишься').waitFor();
    for (const text of ['Фанера пришла', 'Разгрузите', 'Завтра в восемь']) {
      // Sent one after another and not at once, because the row shows the newest message and that
      // must be the last of the three.
      await dataOf(say(anna, group, text, { workspace_id: team.id }));
    }
    await chatRow(page, 'Завтра в восемь').getByRole('img', { name: 'Непрочитанные: 3' }).waitFor();
    // Three unread messages in the group and the one sent to the direct chat before the page was
    // opened make 3 + 1 = 4.
    await dockChats(page, 'Чаты, 4').waitFor();
    await expect.poll(order).toEqual(['Стройка', 'Крылова']);
  });

  await step('A long press pins a chat', async () => {
    // The release of a long press doesn't open the chat, nor turn the page when the hand has moved.
    const row = (await chatRow(page, 'Крылова').boundingBox())!;
    await page.mouse.move(row.x + 200, row.y + 20);
    // The button stays down until the menu is there, so the press lasts as long as the page needs,
    // without a fixed delay.
    await page.mouse.down();
    await page.getByRole('dialog', { name: 'Действия с чатом' }).waitFor();
    await page.mouse.move(row.x + 100, row.y + 20, { steps: 3 });
    await page.mouse.up();
    await chatList(page).waitFor();
    expect(await findFaults(page)).toEqual([]);
    await takePictures(page, 'chats-menu');
    await button(page, 'Закрепить').click();
    // The pin has to outlive the page. After the reload the direct chat stands first although the
    // group has the newer messages.
    await page.reload();
    await dockChats(page).click();
    await expect.poll(order).toEqual(['Крылова', 'Стройка']);
    await chatRow(page, 'Завтра в восемь').waitFor();
    expect(await findFaults(page)).toEqual([]);
    await takePictures(page, 'chats-list');
  });

  await step('A muted chat gives no notice, and still counts', async () => {
    await chatRow(page, 'Стройка').click();
    await bubble(page, 'Завтра в восемь').waitFor();
    await chooseInMenu(page, 'Без звука');
    // The mute must be stored before the next message is sent, or that message could still give a
    // notice.
    await expect.poll(() => dataOf(team.petr.client.from('conversation_notification_mutes').select())).toHaveLength(1);
    // Opening the group has read its three messages: 4 − 3 leaves the one in the direct chat. The
    // database is asked first, and the dock has to agree with it.
    await expect.poll(() => call(personOf(team.petr), 'count_total_unread', { p_workspace_ids: [team.id] })).toBe(1);
    await button(page, 'К списку чатов').click();
    await dockChats(page, 'Чаты, 1').waitFor();
    await dataOf(say(anna, group, 'Отбой', { workspace_id: team.id }));
    // A muted chat still counts, so 1 + 1 = 2. The query for notices stands after this wait, when
    // the message has demonstrably arrived.
    await dockChats(page, 'Чаты, 2').waitFor();
    expect(await dataOf(team.petr.client.from('notifications').select().eq('body', 'Отбой'))).toEqual([]);
  });

  await step('What was read on another device counts no more', async () => {
    // Called with Пётр's client past the page, as another device of his would do. The open page
    // has to lower its count from 2 to 1 without a reload.
    await call(personOf(team.petr), 'vudo_conversation_read', { p_conversation_id: group, p_message_id: null });
    await dockChats(page, 'Чаты, 1').waitFor();
    // The filter keeps only chats with unread messages. The group has just been read, so the
    // direct chat is left alone.
    await page.getByRole('button', { name: /^Непрочитанные/ }).click();
    await expect.poll(order).toEqual(['Крылова']);
  });

  await step('Another space leaves the list as it is, and without a server the device fills it', async () => {
    await page
      .getByRole('button', { name: /Стройка/ })
      .first()
      .click();
    await page.locator('[data-popover]').getByText('Соколов П.').click();
    // The filter chosen in the step before still holds after the change of space, so the list is
    // the same single row.
    await expect.poll(order).toEqual(['Крылова']);
    // Only requests for the conversations are cut off. The page itself can still load, but its
    // list has to come from what the device has stored.
    await page.route('**/rest/v1/team_conversations*', (request) => request.abort());
    await page.reload();
    await dockChats(page).click();
    await chatRow(page, 'Позвони, как освободишься').waitFor();
    await page.getByText('Сохранённые переписки остаются доступны').waitFor();
    await takePictures(page, 'chats-offline');
    await page.unrouteAll();
    await chatRow(page, 'Отбой').waitFor();
  });

  await step('A chat deleted for oneself comes back with the next message, without its past', async () => {
    await chatRow(page, 'Крылова').click({ button: 'right' });
    await button(page, 'У себя').click();
    await expect.poll(order).toEqual(['Стройка']);
    // Анна writes to the same id as before, because the deletion concerned only the other side of
    // the chat.
    await dataOf(say(anna, direct, 'Ты где?'));
    // The count is 1 and not 2: the earlier message was still unread when the chat was deleted,
    // and it must not come back with the new one.
    await chatRow(page, 'Ты где?').getByRole('img', { name: 'Непрочитанные: 1' }).waitFor();
    const correction = { ciphertext: messageBody('Ты уже дома?'), edited_at: new Date().toISOString() };
    // The row is found by its words, which `ciphertext` holds in readable form. The edit has to
    // change the text in the list and leave the count at 1.
    await dataOf(anna.client.from('team_chat_messages').update(correction).like('ciphertext', '%Ты где?%'));
    await chatRow(page, 'Ты уже дома?').getByRole('img', { name: 'Непрочитанные: 1' }).waitFor();
    // The chat was pinned before it was deleted. The pin belongs to its past, so no pinned section
    // may return with it.
    expect(await page.getByText('Закреплённые').count()).toBe(0);
  });
});

test('in a wide window the list stays beside the open chat, and the assistant leads back to it', async () => {
  const team = await gatherTeam(journeys);
  const anna = personOf(team.anna);
  const group = await call(anna, 'ensure_team_group_conversation', { p_workspace_id: team.id });
  const direct = await call(anna, 'open_or_create_direct_chat', { p_other: team.petr.user.id });
  await dataOf(say(anna, direct, 'Позвони, как освободишься'));
  const page = await openChatList(journeys, { user: team.petr, workspaceId: team.id, viewport: DESKTOP });
  // A row that isn't open has no `aria-current` at all, so `getAttribute` gives `null` for it, as
  // the pair compared below expects.
  const isOpen = (name: string) => chatRow(page, name).getAttribute('aria-current');

  await chatRow(page, 'Крылова').click();
  await bubble(page, 'Позвони').waitFor();
  expect(await isOpen('Крылова')).toBe('true');
  // Goes to the group while the direct chat is open: the list beside it has to change without
  // taking the reader away.
  await dataOf(say(anna, group, 'Фанера пришла', { workspace_id: team.id }));
  await chatRow(page, 'Фанера пришла').getByRole('img', { name: 'Непрочитанные: 1' }).waitFor();
  expect(await findFaults(page)).toEqual([]);
  await takePictures(page, 'chats-beside');

  await chatRow(page, 'Стройка').click();
  await bubble(page, 'Фанера пришла').waitFor();
  expect([await isOpen('Крылова'), await isOpen('Стройка')]).toEqual([null, 'true']);
  await chatRow(page, 'Крылова').click();
  await bubble(page, 'Позвони').waitFor();

  await button(page.locator('[data-tour="app-dock"]'), 'Duroz').click();
  await page.getByRole('log', { name: 'Duroz' }).waitFor();
  // The direct chat was opened again just before the assistant, so going back has to lead to it,
  // and not to the group that was open earlier.
  await page.goBack();
  await bubble(page, 'Позвони').waitFor();
});

test('a chat that was deleted for both gives way to the one that either begins anew', async () => {
  const team = await gatherTeam(journeys);
  const anna = personOf(team.anna);
  const begin = async (text: string) => {
    const chat = await call(anna, 'open_or_create_direct_chat', { p_other: team.petr.user.id });
    await dataOf(say(anna, chat, text));
    // The id is handed back because each deletion below needs that of the chat just begun.
    return chat;
  };
  const first = await begin('Смета готова');
  const user = team.petr;
  // One person on two screens. The wide one shows the list beside the chat, the phone only one of
  // them at a time, which is why only the phone goes back to the list below.
  const pages = await Promise.all([
    openChatList(journeys, { user, workspaceId: team.id, viewport: DESKTOP }),
    openChatList(journeys, { user, viewport: PHONE }),
  ]);
  const [wide, phone] = pages;
  const everywhere = (text: string) => Promise.all(pages.map((page) => bubble(page, text).waitFor()));
  const deleteForBoth = async (chat: string) => {
    await call(anna, 'delete_direct_conversation', { p_conversation_id: chat });
    // Waits for the notice on both screens, so that no new chat is begun while one of them still
    // shows the old one as alive.
    await Promise.all(pages.map((page) => page.getByText('Переписка удалена у обоих участников').waitFor()));
  };
  for (const page of pages) await chatRow(page, 'Крылова').click();
  await everywhere('Смета готова');

  const answers = pages.map((page) => page.getByRole('textbox', { name: 'Сообщение' }));
  // An unfinished sentence on each screen, typed before the deletion, to see whether it survives
  // the chat it was meant for.
  for (const answer of answers) await answer.fill('Смету вижу, но');
  await deleteForBoth(first);
  await button(phone, 'К списку чатов').click();
  const second = await begin('Не то удалила');
  await chatRow(phone, 'Не то удалила').click();
  // Only the phone was led to the new chat by a click. The wide page still stood at the deleted
  // one and has to move on by itself.
  await everywhere('Не то удалила');
  // The draft follows the two people and not the deleted chat: typed in the first, it must stand
  // in the second on both screens.
  for (const answer of answers) await expect.poll(() => answer.inputValue()).toBe('Смету вижу, но');
  await deleteForBoth(second);

  await button(wide, 'Новый чат').click();
  await wide.getByRole('dialog').getByRole('button', { name: 'Написать' }).first().click();
  await wide.getByRole('textbox', { name: 'Сообщение' }).fill('Пришлите ещё раз');
  await button(wide, 'Отправить').click();
  // The roles have changed: here Пётр begins the chat anew on the wide page, and the phone, left
  // at the deleted one, has to follow.
  await everywhere('Пришлите ещё раз');
  await button(phone, 'К списку чатов').click();
  await chatRow(phone, 'Пришлите ещё раз').waitFor();
});

test('a lively chat in a wide window has the list beside it read once, when it pauses', async () => {
  const team = await gatherTeam(journeys);
  const anna = personOf(team.anna);
  const group = await call(anna, 'ensure_team_group_conversation', { p_workspace_id: team.id });
  const direct = await call(anna, 'open_or_create_direct_chat', { p_other: team.petr.user.id });
  await dataOf(say(anna, direct, 'Позвони, как освободишься'));
  const page = await openChatList(journeys, { user: team.petr, workspaceId: team.id, viewport: DESKTOP });
  await chatRow(page, 'Стройка').click();
  await page.getByText('Напишите первым').waitFor();
  // The requests of opening the page must be over before the listener is added, or they would
  // count as reads caused by messages.
  await page.waitForLoadState('networkidle');

  const reads: string[] = [];
  page.on('request', (request) => {
    // A request counts when its address has one of these names anywhere, so a single refresh of
    // the list can add several entries.
    if (/team_conversations|count_unread|chat_conversation_clears|profiles/.test(request.url()))
      reads.push(request.url());
  });
  const messages = 20;
  // Forty messages in turn, half to the open group and half to the direct chat beside it, each
  // sent only after the one before has been stored.
  for (let number = 1; number <= messages; number++) {
    await dataOf(say(anna, group, `Машина ${number}`, { workspace_id: team.id }));
    await dataOf(say(anna, direct, `Накладная ${number}`));
  }
  // The 20 numbered messages and the one sent before the page was opened make 21 unread.
  await chatRow(page, `Накладная ${messages}`)
    .getByRole('img', { name: `${messages + 1}` })
    .waitFor();
  await expect.poll(() => reads.length).toBeGreaterThan(0);
  // The first read may not be the last, so the page gets more time before the totals are taken.
  await page.waitForTimeout(1500);
  // The poll may fall into this time and read the whole list once.
  expect(reads.filter((url) => url.includes('kind=eq.direct')).length).toBeLessThan(2);
  // The limit is 20 / 2 = 10 requests for 40 messages, so a list that is read anew for each
  // message can't stay below it.
  expect(reads.length).toBeLessThan(messages / 2);
});

test('the team chat shows its people and the tasks that wait for an answer', async () => {
  const team = await gatherTeam(journeys);
  const task = await dataOf(
    team.anna.client.from('tasks').insert({ workspace_id: team.id, title: 'Согласовать эскиз' }).select('id').single(),
  );
  await call(personOf(team.anna), 'set_entity_assignees', {
    p_entity_type: 'task',
    p_entity_id: task.id,
    p_user_ids: [team.petr.user.id],
  });
  // The second page isn't used again. It is open so that Анна is online when the dialog with the
  // people looks for `в сети`.
  const [page] = await Promise.all([openChats(team.petr, team.id), openChats(team.anna, team.id)]);

  await chatRow(page, 'Общий чат команды').click();
  await page.getByText('2 участника').waitFor();
  await page.getByText('Согласовать эскиз').waitFor();
  expect(await findFaults(page)).toEqual([]);
  await takePictures(page, 'chats-team');

  await button(page, 'Люди и участники').click();
  await page.getByRole('dialog').getByText('в сети', { exact: true }).waitFor();
  expect(await findFaults(page)).toEqual([]);
  await takePictures(page, 'chats-people');
  await page.keyboard.press('Escape');

  // The window grows while the chat is open, so the wide layout has to take over without a reload.
  await page.setViewportSize(DESKTOP);
  await page.getByRole('button', { name: 'О пространстве' }).click();
  await page.getByText('Описание пространства пока не добавлено').waitFor();
  expect(await findFaults(page)).toEqual([]);
  await takePictures(page, 'chats-team-info');
  await button(page, 'Принять').click();
  // Read with Анна's client: the answer has to be stored where the one who gave the task can see
  // it.
  const answers = () => dataOf(team.anna.client.from('entity_assignees').select('status').eq('entity_id', task.id));
  await expect.poll(answers).toEqual([{ status: 'accepted' }]);

  await page.getByRole('button', { name: /Крылова А\./ }).click();
  await page.getByRole('textbox', { name: 'Сообщение', exact: true }).waitFor();
  // The event asks for the section directly, so the step needs no button for it in the open chat.
  await page.evaluate(() => window.dispatchEvent(new CustomEvent('navigate', { detail: 'shift' })));
  await page.getByText('Крылова и Соколов в сети').waitFor();
});

test('a task answered in the team chat makes room for the next that waits', async () => {
  const team = await gatherTeam(journeys);
  const titles = ['Замерить окна', 'Заказать раму', 'Купить пену', 'Вывезти мусор', 'Сдать ключи', 'Снять показания'];
  const tasks = await dataOf(
    team.anna.client
      .from('tasks')
      .insert(titles.map((title) => ({ workspace_id: team.id, title })))
      .select('id'),
  );
  const p_user_ids = [team.petr.user.id];
  for (const { id } of tasks) {
    await call(personOf(team.anna), 'set_entity_assignees', { p_entity_type: 'task', p_entity_id: id, p_user_ids });
  }
  const page = await openChats(team.petr, team.id);
  await chatRow(page, 'Общий чат команды').click();
  // A task counts as waiting while its card has the button `Принять`. The locator is evaluated
  // anew at each use, so an answered card falls out and the one that moves up comes in.
  const waiting = page.getByRole('article').filter({ has: button(page, 'Принять') });
  const answered = new Set<string>();
  // Six tasks wait and at most four are shown. With 6, 5 and 4 left the chat shows 4 each time,
  // then 3, 2 and 1, since no further task can move up.
  for (const shown of [4, 4, 4, 3, 2, 1]) {
    await expect.poll(() => waiting.count()).toBe(shown);
    const title = await waiting.first().getByRole('heading').innerText();
    answered.add(title);
    // Held by its title, because `first()` would mean the next task as soon as this one is gone.
    const task = waiting.filter({ hasText: title });
    // The title is already in the set, so the size runs from 1 to 6: odd turns accept and even
    // turns refuse. Both answers have to make room.
    await button(task, answered.size % 2 ? 'Принять' : 'Отказаться').click();
    await task.waitFor({ state: 'detached' });
  }
  // The set drops repeats, so six turns give all six titles only if no answered task has come
  // back.
  expect([...answered].toSorted()).toEqual(titles.toSorted());
  await expect.poll(() => waiting.count()).toBe(0);
  await page.context().close();
});

test('a movement of stock appears in the open team chat as a card, and the card follows its edit', async () => {
  const team = await gatherTeam(journeys);
  await dataOf(team.anna.client.from('assets').insert({ workspace_id: team.id, name: 'Цемент', quantity: 10 }));
  const [annas, petrs] = await Promise.all([openWork(journeys, team, team.anna), openChats(team.petr, team.id)]);
  await chatRow(petrs, 'Стройка').click();
  await petrs.getByText('Напишите первым').waitFor();

  // Each button is reached through the one before it, so the names have to keep this order.
  for (const name of ['Разделы пространства', 'Склад', 'Действия с позицией Цемент', 'Приход']) {
    await button(annas, name).first().click();
  }
  const movement = annas.getByRole('dialog', { name: 'Движение на складе' });
  // The dialog was opened by `Приход` and is switched to `Списание`, so the card has to follow the
  // choice made here and show a minus.
  await movement.getByRole('radio', { name: 'Списание' }).check();
  await movement.getByLabel('Количество', { exact: true }).fill('3');
  await movement.getByLabel('Откуда списать', { exact: true }).fill('Склад');
  await movement.getByLabel('Примечание / Основание').fill('Отсырел');
  await movement.getByLabel('Уведомлять команду в общем чате').check();
  await button(movement, 'Провести операцию').click();
  // The sign is the typographic minus, as in the card, and not the hyphen of the keyboard: `-3`
  // would not match.
  await bubble(petrs, 'Цемент').getByText('−3').waitFor();

  // The movement is found again by its note `Отсырел`, which the edit leaves as it is.
  await annas.getByRole('radio', { name: 'Движения' }).check();
  await button(annas.getByRole('article').filter({ hasText: 'Отсырел' }), 'Ещё').click();
  await button(annas, 'Изменить').click();
  const correction = annas.getByRole('dialog', { name: 'Редактировать операцию' });
  await correction.getByLabel('Количество').fill('4');
  await button(correction, 'Сохранить').click();
  await bubble(petrs, 'Цемент').getByText('−4').waitFor();
  // The edit from 3 to 4 has to change the card in place. A second card for the correction would
  // make this 2.
  expect(await bubble(petrs, 'Цемент').count()).toBe(1);

  await button(petrs, 'К списку чатов').click();
  await chatRow(petrs, 'Списание').waitFor();
  // The chat was open when the card arrived, so nothing is left unread and the dock shows no
  // number.
  await dockChats(petrs, 'Чаты').waitFor();
});
