/*
 * Plays chat scenarios against one shared scene and breaks the connection at one request after
 * another, to show that an action reaches the tables once and that the chat claims no more than
 * has happened. A story opens its chat, calls `cutHere`, acts, lifts the cut through `afterCut`,
 * finishes what is left and compares the tables with the transcript, toasts and error.
 * `cutAtEveryRequest` repeats it with the cut one request further on. The tests after these go
 * without cuts and cover simultaneous tabs, repeated lists, refused lines, partial failures and
 * stopped jobs.
 */
import { randomUUID } from 'node:crypto';
import { describe, expect, test, vi } from 'vitest';
import { calls, words } from '../../../../supabase/functions/_shared/testing/modelPeer.ts';
import { type Cut, chatScene, ids, type OpenChat } from '../testing/chatScene.ts';

// With the real size, each request of a step would only be cut a dozen times over.
vi.mock('../jobs/jobStepSize.ts', () => ({ JOB_STEP_SIZE: 2 }));

const scene = await chatScene();

const CUTS: Cut[] = ['not sent', 'answer lost', 'sent twice', 'page closes before', 'page closes after'];
const TRANSFER = { from_asset_id: ids.till, to_asset_id: ids.bank, quantity_change: 6000 };

/**
 * Postgres allows a select without columns: it still gives one row for each match, which is all
 * that `length` needs.
 */
const count = async (sql: string) => (await scene.rows(sql)).length;
/**
 * Takes the first row with no filter or order, so a test has to keep a single action in the table
 * for this to mean anything.
 */
const storedAction = async () =>
  (
    await scene.rows<{ status: string; result: { partial?: boolean } }>('select status, result from pending_actions')
  )[0];

/** A chat with the proposal waiting in it. */
async function proposed(type: string, payload: object): Promise<OpenChat> {
  const [id, workspace_id, user_id] = [randomUUID(), scene.personalId, scene.userId];
  await scene.insert('chat_messages', [{ id, workspace_id, user_id, role: 'assistant', content: 'Подтвердите.' }]);
  // The message lies in the personal workspace, while `target_workspace_id` names the team as the
  // place where the action is carried out.
  const result = { target_workspace_id: scene.teamId, awaiting_client: true };
  await scene.insert('pending_actions', [{ message_id: id, workspace_id, user_id, type, payload, result }]);
  return reopened();
}

async function reopened(): Promise<OpenChat> {
  const chat = await scene.openChat();
  await chat.open();
  return chat;
}

/** Tells the story once for each of its requests, cut at that one. Gives how many there were. */
async function cutAtEveryRequest(
  how: Cut,
  story: (cutHere: (chat: OpenChat) => void) => Promise<void>,
): Promise<number> {
  // A story with 7 requests is cut in runs 1 to 7; run 8 goes through uncut and the result is 7.
  for (let at = 1; ; at += 1) {
    await scene.restock();
    // Stays false when a story never calls `cutHere`; the loop then ends in its first run with 0,
    // which the lower bounds in the tests catch.
    let wasCut = () => false;
    await story(({ line }) => {
      // The count starts anew here, so the requests that opened the chat are not among those to be
      // cut.
      Object.assign(line, { requests: 0, cut: { at, how } });
      wasCut = () => line.wasCut;
    }).catch((failure) => {
      // The same error is thrown on with the number of the cut in front, since the stories
      // themselves don't know it.
      throw Object.assign(failure, { message: `Cut at request ${at}: ${failure.message}` });
    });
    // The uncut run has also passed the story's expectations, so the undisturbed case is covered
    // too.
    if (!wasCut()) return at - 1;
  }
}

/** The same page when it has survived, else a new one; either has taken up what was left. */
async function afterCut(chat: OpenChat): Promise<OpenChat> {
  // Lifted before the page goes on, so a cut that has not been reached can't hit the recovery.
  // Requests made after this point are therefore not among those counted.
  chat.line.cut = null;
  if (chat.line.isClosed) return reopened();
  await chat.open();
  return chat;
}

/** What a new page does with the requests that the last one left unanswered. */
async function resumeRequests(chat: OpenChat): Promise<void> {
  const { storedRequests } = await import('./durableRequests.ts');
  const { resumeDorozRequests } = await import('./orchestratorClient.ts');
  // The wait for the event is skipped when no request was left, as there is then no answer to wait
  // for.
  if ((await storedRequests(scene.userId)).length > 0) {
    // The listener has to be there before the resuming starts, or an event fired during that call
    // would be missed and the wait would not end.
    const answered = new Promise((resolve) => window.addEventListener('app-resume', resolve, { once: true }));
    await resumeDorozRequests();
    await answered;
  }
  // Opened again at the end so that the chat takes up what the answered requests have left.
  await chat.open();
}

describe.each(CUTS)('%s, at every request', (how) => {
  test('A transfer moves the money once, and is called done only when it has', async () => {
    // One transfer writes two events, one for each side, so 2 means moved once and 4 would mean
    // twice.
    const moved = () => count(`select from inventory_events where note like '[Перевод]%'`);
    const requests = await cutAtEveryRequest(how, async (cutHere) => {
      const first = await proposed('TRANSFER_MONEY', TRANSFER);
      cutHere(first);
      await first.answer(true);
      // The success toast is allowed only with both events written. Without it, a page that is
      // still open has to show an error; a closed page can show neither.
      if (first.toasts.includes('Действие выполнено')) expect(await moved()).toBe(2);
      else if (!first.line.isClosed) expect(first.session.getState().error).toBeTruthy();

      const chat = await afterCut(first);
      if ((await storedAction()).status !== 'done') {
        // Money that has moved behind a card that looks untouched would be moved again by hand.
        if ((await moved()) > 0) expect(chat.session.getState().error).toBeTruthy();
        // Confirms the same card a second time. The money may have moved before the cut, and even
        // then the count below has to stay at 2.
        await chat.answer(true);
      }
      expect([(await storedAction()).status, await moved()]).toEqual(['done', 2]);
      // The balance is checked beside the events: the transfer takes 6000 from 10000, so 4000
      // means that the till was charged once.
      expect(await count(`select from assets where id = '${ids.till}' and quantity = 4000`)).toBe(1);
      expect(chat.transcript()).not.toContain('не вышло');
    });
    // Guards the loop itself: if it ended early, the expectations above would pass with hardly a
    // request cut.
    expect(requests).toBeGreaterThan(6);
  });

  test('A sent order is carried out once, and what did not happen is said or offered again', async () => {
    const route = { source_location: 'Склад', target_location: 'Причал' };
    const order = { event_type: 'issued', asset_id: ids.cement, quantity_change: 4, ...route };
    const issued = () => count(`select from inventory_events where target_location = 'Причал'`);
    const requests = await cutAtEveryRequest(how, async (cutHere) => {
      // Replaces the whole queue, so a reply left unused by the previous run can't be given in
      // this one.
      scene.model.replies.splice(0, Infinity, calls(['CREATE_INVENTORY_EVENT_DRAFT', order]));
      const first = await reopened();
      cutHere(first);
      await first.send('Разнеси по журналу 4 цемента');
      first.line.cut = null;
      if (first.transcript().includes('Готово')) expect(await issued()).toBe(1);

      const chat = await afterCut(first);
      if (first.line.isClosed) await resumeRequests(chat);
      // Whatever went into the offline queue is sent now, before the events are counted.
      await (await import('../../../core/offline/flushQueue.ts')).flushOfflineQueue(scene.teamId);
      // The message itself was lost before it was stored, so no goods may have been issued and
      // there is nothing to finish.
      if (!chat.transcript().includes('Разнеси')) return expect(await issued()).toBe(0);
      // An unfinished order shows up either as a card to confirm or as actions kept for a retry,
      // which «повтори» sends again. With neither, the count below must already be right.
      if (chat.waiting().length > 0) await chat.answer(true);
      else if (chat.session.memory.lastRetryActions.length > 0) await chat.send('повтори');
      // The page closed before it had asked: the message stands without an answer.
      const isUnanswered = chat.session.thread.messages.length === 1;
      expect(await issued()).toBe(isUnanswered ? 0 : 1);
      // The repeated sending must not double the person's own message either.
      expect(await count(`select from chat_messages where content = 'Разнеси по журналу 4 цемента'`)).toBe(1);
    });
    expect(requests).toBeGreaterThan(10);
  });

  test('A new item and its receipt are written once, and so are both halves of a transfer', async () => {
    const [item, other] = [randomUUID(), randomUUID()];
    const receipt = { event_type: 'received', asset_id: item, quantity_change: 5, target_location: 'Склад' };
    const move = { event_type: 'transferred', asset_id: ids.cement, quantity_change: 4, _arrives_on: other };
    const requests = await cutAtEveryRequest(how, async (cutHere) => {
      await scene.insert('assets', [{ id: other, name: 'Цемент М500', quantity: 0, section_id: ids.shelf }]);
      // One proposal carries three writes: `_before` holds the new card and then its receipt,
      // which refers to the card by the id made above; the outer payload is the transfer.
      const first = await proposed('CREATE_INVENTORY_EVENT_DRAFT', {
        ...move,
        ...{ source_location: 'Склад', target_location: 'Зал' },
        _before: [
          { type: 'CREATE_ASSET_DRAFT', payload: { id: item, name: 'Домкрат' } },
          { type: 'CREATE_INVENTORY_EVENT_DRAFT', payload: receipt },
        ],
      });
      cutHere(first);
      await first.answer(true);
      const chat = await afterCut(first);
      if ((await storedAction()).status !== 'done') await chat.answer(true);
      await chat.flush(scene.teamId);
      const cards = [item, other, ids.cement];
      // Sorted by quantity and not by card: 4 arrived on the other card, 5 were received on the
      // new one, and 10 - 4 = 6 remain of the cement.
      const balances = await scene.rows('select quantity::int from assets where id = any ($1) order by 1', cards);
      expect([(await storedAction()).status, balances.map(({ quantity }) => quantity)]).toEqual(['done', [4, 5, 6]]);
      expect(await count(`select from inventory_events where half_of = 'relocation'`)).toBe(2);
    });
    expect(requests).toBeGreaterThan(8);
  });

  test('A serial number is added to those that the item has', async () => {
    const requests = await cutAtEveryRequest(how, async (cutHere) => {
      // Begins with exactly one number, so both mistakes would show: a replaced list would lose
      // Ф-1, and a repeated write would hold Ф-2 twice.
      await scene.rows(`update assets set serial_number = 'Ф-1', serial_numbers = '{Ф-1}' where id = $1`, ids.cement);
      const added = { id: ids.cement, serial_number: 'Ф-2', _adds_to_list: true };
      const first = await proposed('UPDATE_ASSET_DRAFT', added);
      cutHere(first);
      await first.answer(true);
      const chat = await afterCut(first);
      if ((await storedAction()).status !== 'done') await chat.answer(true);
      await chat.flush(scene.teamId);
      const [cement] = await scene.rows('select serial_numbers from assets where id = $1', ids.cement);
      expect([(await storedAction()).status, cement]).toEqual(['done', { serial_numbers: ['Ф-1', 'Ф-2'] }]);
    });
    expect(requests).toBeGreaterThan(3);
  });

  test('A batch writes each item once, or says that it has stopped', async () => {
    // Three items with a step size of 2 make two steps, so a cut can also fall between them.
    const items = ['А', 'Б', 'В'].map((name) => ({ name_match: `Новинка ${name}`, create_if_missing: true }));
    const requests = await cutAtEveryRequest(how, async (cutHere) => {
      const first = await proposed('UPDATE_ASSETS_BATCH', { items });
      cutHere(first);
      await first.answer(true);

      const chat = await afterCut(first);
      if (chat.waiting().length > 0) await chat.answer(true);
      await chat.flush(scene.teamId);
      const names = (await scene.rows(`select name from assets where name like 'Новинка%'`)).map(({ name }) => name);
      // Removing duplicates must change nothing. A batch that stopped halfway passes here too;
      // whether it is complete is checked below.
      expect(names).toEqual([...new Set(names)]);
      // Two endings are allowed: a stopped job that says so, doesn't claim success and leaves the
      // action failed once discarded, or a finished one with all three items.
      if (chat.jobs.isJobStopped(chat.jobs.readAssistantJob(scene.teamId, scene.userId))) {
        expect(chat.session.getState().error).toContain('Работа остановлена');
        expect(chat.transcript()).not.toContain('всё применила');
        await chat.jobs.discardStoppedJob(scene.teamId, scene.userId);
        expect((await storedAction()).status).toBe('failed');
      } else {
        expect([(await storedAction()).status, names.length]).toEqual(['done', 3]);
      }
    });
    expect(requests).toBeGreaterThan(6);
  });
});

// The last column is the number of rows expected in the table, with those of the scene included:
// it has one event, so a transfer makes 1 + 2 = 3, a write-off 2 and a deletion 0. The resources
// row looks for a task whose description holds "qty" once and not twice.
test.each([
  ['TRANSFER_MONEY', TRANSFER, 'inventory_events', 3],
  ['PAY_DEBT', { debt_asset_id: ids.debt, cash_asset_id: ids.till, quantity_change: 2000 }, 'inventory_events', 3],
  [
    'CREATE_INVENTORY_EVENT_DRAFT',
    { event_type: 'written_off', asset_id: ids.cement, quantity_change: 6, source_location: 'Склад', note: 'промок' },
    'inventory_events',
    2,
  ],
  ['CREATE_TASK_DRAFT', { title: 'Песок', assignee_name: 'Пётр' }, 'tasks', 3],
  ['DELETE_INVENTORY_EVENT_DRAFT', { id: ids.issue }, 'inventory_events', 0],
  ['CREATE_ASSET_DRAFT', { name: 'Гвозди' }, 'assets', 7],
  ['ADD_TASK_COMMENT', { id: ids.fence, content: 'Краска в гараже' }, 'comments', 1],
  [
    'UPDATE_TASK_RESOURCES',
    { id: ids.fence, items: [{ asset_id: ids.cement, quantity: 2 }] },
    `tasks where description like '%"qty"%' and description not like '%"qty"%"qty"%'`,
    1,
  ],
])('%s confirmed in two tabs at once, and offered again later, is written once', async (type, payload, table, rows) => {
  // The second tab opens after the proposal is stored, so both tabs show the same card.
  const tabs = [await proposed(type, payload), await reopened()];
  // Kept from before the confirmation, because `waiting()` is empty afterwards and the card is
  // offered once more below.
  const card = tabs[0].waiting();
  // Three confirmations run at once: one from each tab and a second from the first tab, like a
  // double click.
  await Promise.all([...tabs, tabs[0]].map((chat) => chat.answer(true, card)));
  expect(tabs.filter(({ toasts }) => toasts.includes('Действие выполнено'))).toHaveLength(1);
  expect(tabs.flatMap((chat) => chat.waiting())).toEqual([]);

  // Puts the action back to pending by hand, so its status can no longer stop a second write; the
  // row count must stay the same all the same.
  await scene.rows(`update pending_actions set status = 'pending'`);
  await tabs[1].answer(true, card);
  expect([(await storedAction()).status, await count(`select from ${table}`)]).toEqual(['done', rows]);
});

test.each<Cut>(['page closes before', 'page closes after'])('A list is read in to its end: %s', async (how) => {
  const list = {
    url: 'chat/list.csv',
    name: 'list.csv',
    type: 'text/csv',
    size: 1,
    text: 'Винт А;1\nВинт Б;2\nВинт В;3',
  };

  const requests = await cutAtEveryRequest(how, async (cutHere) => {
    // The model answers with words and no actions, so the three items have to come from the text
    // of the attachment.
    scene.model.replies.splice(0, Infinity, words('Сейчас внесу.'));
    const first = await reopened();
    first.session.setState({ attachments: [list] });
    cutHere(first);
    await first.send('Вот список');
    // A closed page will not finish its job, so it counts as over too; otherwise the wait below
    // would run into its timeout.
    const isOver = () => first.line.isClosed || !first.jobs.readAssistantJob(scene.teamId, scene.userId);
    // The import goes on after `send` has returned, so its end has to be waited for.
    await vi.waitFor(() => expect(isOver()).toBe(true), 20_000);

    const chat = await afterCut(first);
    if (first.line.isClosed) await resumeRequests(chat);
    if (chat.waiting().length > 0) await chat.answer(true);
    // The page closed before it had asked: the message stands without an answer.
    const isUnanswered = chat.session.thread.messages.length < 2;
    expect(await count(`select from assets where name like 'Винт%'`)).toBe(isUnanswered ? 0 : 3);
    expect(chat.transcript()).not.toContain('Данные не изменены');
    // Matches the progress text as well as the final one: a single match means that the list was
    // reported by one message and not by a second one after the resumption.
    if (!isUnanswered) expect(chat.transcript().match(/Добавляю позиции|добавлено позиций/g)).toHaveLength(1);
  });
  expect(requests).toBeGreaterThan(9);
});

test('Goods that have a card get no second one from a list, however often it is sent', async () => {
  const lines = [{ name: 'цемент М500' }, { name: 'Винт А' }, { name: 'Дрель', serial_number: 'SN-1' }];
  const chunks = lines.map((payload) => ({ type: 'CREATE_ASSET_DRAFT', payload: { ...payload, quantity: 5 } }));
  const list = { workspaceId: scene.teamId, userId: scene.userId, originText: '', chunks };
  const chat = await reopened();
  // The same list is queued twice before the page opens, so the second pass meets the cards that
  // the first has made.
  chat.jobs.queueBatchJob(list);
  chat.jobs.queueBatchJob(list);
  await chat.open();
  // The cement stays at 10 and doesn't become 15, though the list writes it in lower case; the two
  // new items keep 5 and don't become 10.
  expect(await scene.rows(`select name, quantity::int from assets where unit = 'шт' order by name`)).toEqual([
    { name: 'Винт А', quantity: 5 },
    { name: 'Дрель', quantity: 5 },
    { name: 'Цемент М500', quantity: 10 },
  ]);
  expect(chat.transcript()).toContain('остатки не изменены: «цемент М500», «Винт А», «Дрель».');
});

test('A line that is refused does not hold up the rest of its list', async () => {
  const chat = await reopened();
  // The negative quantity goes to the middle line, so the line after it shows that the list went
  // on.
  const [section_name, quantity] = ['Крепёж', -1];
  const lines = [
    { name: 'Винт А', section_name },
    { name: 'Винт Б', quantity },
    { name: 'Винт В', section_name },
  ];
  const chunks = lines.map((payload) => ({ type: 'CREATE_ASSET_DRAFT', payload }));
  chat.jobs.queueBatchJob({ workspaceId: scene.teamId, userId: scene.userId, originText: '', chunks });
  await chat.open();
  expect(await count(`select from assets where name like 'Винт%' and section_id is not null`)).toBe(2);
  // Two lines name the same new section, and it must be created once.
  expect(await count(`select from asset_sections where name = 'Крепёж'`)).toBe(1);
  expect(chat.transcript()).toContain('Готово 2, с ошибками 1.');
});

test('A proposal is confirmed only in its own space, and rejected anywhere', async () => {
  await proposed('TRANSFER_MONEY', TRANSFER);
  const elsewhere = await scene.openChat({ workspaceId: scene.personalId });
  await elsewhere.open();
  await elsewhere.answer(true);
  expect(elsewhere.session.getState().error).toContain('переключитесь в пространство «Стройка»');
  await elsewhere.answer(false);
  // The one event belongs to the scene; the refused confirmation has added none.
  expect([(await storedAction()).status, await count('select from inventory_events')]).toEqual(['rejected', 1]);
});

test('A batch of which a part failed is not called done', async () => {
  // The first item is found by its id and the second matches no card, so the batch can succeed
  // only in part.
  const chat = await proposed('UPDATE_ASSETS_BATCH', {
    items: [
      { id: ids.cement, name: 'Бетон' },
      { name_match: 'Лопата', name: 'Совок' },
    ],
  });
  await chat.answer(true);
  expect(await storedAction()).toMatchObject({ status: 'failed', result: { partial: true } });
  expect(chat.session.getState().error).toContain('Не нашла ресурс «Лопата»');
  expect(chat.toasts).not.toContain('Действие выполнено');
});

test('A long batch goes in steps, waits for the network, and is shared by two tabs', async () => {
  // Five items with a step size of 2 make three steps of 2, 2 and 1, hence the «2/3.» and «3/3.»
  // in the progress texts.
  const items = Array.from({ length: 5 }, (_, at) => ({ id: randomUUID(), name: `Болт ${at}` }));
  await scene.insert('assets', items);
  const chat = await proposed('UPDATE_ASSETS_BATCH', {
    items: items.map(({ id }) => ({ id, description: 'Оцинкован' })),
  });
  // Ties the loss of the network to the progress text and not to a timer, so the break comes at
  // the same step in every run.
  const leave = chat.session.thread.subscribe(() => {
    if (chat.transcript().includes('2/3.')) scene.device.isOnline = false;
  });
  await chat.answer(true);
  await chat.open();
  // The transcript still contains «2/3.», so a listener left in place would take the device
  // offline again as soon as the chat goes on.
  leave();
  // The chat was opened again while offline, and that must not repeat the notice.
  expect(chat.transcript().match(/Сеть пропала/g)).toHaveLength(1);
  // A batch that waits for the network is accepted but not done, so its action stays between the
  // two.
  expect((await storedAction()).status).toBe('confirmed');

  scene.device.isOnline = true;
  const other = await scene.openChat();
  // The queue, the first tab and a second one all go on with the same job at once.
  await Promise.all([chat.flush(scene.teamId), chat.open(), other.open()]);
  expect(await count(`select from assets where description = 'Оцинкован'`)).toBe(5);
  expect(await storedAction()).toMatchObject({ status: 'done', result: { summary: 'Обработано записей: 5.' } });
  // One last progress message and one closing message make 2; a step or an ending carried out by
  // both tabs would give more.
  expect(
    await count(`select from chat_messages where content like '3/3.%' or content = 'Готово — всё применила.'`),
  ).toBe(2);
});

test('Descriptions are written only from a complete answer; a stopped job holds the next until it is discarded', async () => {
  const chat = await reopened();
  const origin = { workspaceId: scene.teamId, userId: scene.userId, originText: '' };
  const [cement, cable] = [
    { id: ids.cement, name: 'Цемент М500' },
    { id: ids.cable, name: 'Кабель ВВГ 3*2,5' },
  ];
  // Queued first but for another person: this chat must leave it alone, and the unchanged two
  // tasks at the end show that it did.
  chat.jobs.queueBatchJob({
    ...origin,
    userId: scene.petr.id,
    chunks: [{ type: 'CREATE_TASK_DRAFT', payload: { title: 'Чужая' } }],
  });
  // The second item has an id that no card has. The model's answer below covers only the cement,
  // so it is incomplete and not even that description may be written.
  chat.jobs.queueDescribeJob({ ...origin, items: [cement, { id: randomUUID(), name: 'Удалённая' }] });
  chat.jobs.queueDescribeJob({ ...origin, items: [cable] });
  // The comparison also leaves out cards whose description is null.
  const described = () => scene.rows(`select id, name from assets where description <> ''`);

  scene.model.replies.push(calls(['UPDATE_ASSETS_BATCH', { items: [{ id: cement.id, description: 'Серый' }] }]));
  await chat.open();
  expect([chat.session.getState().error, await described()]).toEqual([expect.any(String), []]);

  // Opening again doesn't restart the stopped job, and the cable's job keeps waiting behind it.
  await chat.open();
  expect(chat.session.getState().error).toContain('Работа остановлена');

  await chat.jobs.discardStoppedJob(scene.teamId, scene.userId);
  // The answer also tries to rename the cable. The check below expects the old name, so only the
  // description may be taken from it.
  scene.model.replies.splice(
    0,
    Infinity,
    calls(['UPDATE_ASSETS_BATCH', { items: [{ id: cable.id, description: 'Медный', name: 'Другой' }] }]),
  );
  await chat.open();
  expect(await described()).toEqual([cable]);
  expect(await count('select from tasks')).toBe(2);
});
