/*
 * Checks what becomes of a stock count that is written later than it was told, while others move
 * or recount the same item. A count sets an absolute quantity and a movement changes it by a
 * difference, so the expected balance is the latest count plus what moved after it. The tests hold
 * a count back in several ways: as a card awaiting confirmation, behind a question, in the rest of
 * a long answer or in the offline queue. They share one scene and script the model by pushing
 * replies before a message is sent.
 */
import { randomUUID } from 'node:crypto';
import { expect, test, vi } from 'vitest';
import { calls, words } from '../../../../supabase/functions/_shared/testing/modelPeer.ts';
import { chatScene, ids, type OpenChat } from '../testing/chatScene.ts';

const scene = await chatScene();
type Call = [type: string, payload: object];
/**
 * Sets the balance outright, whereas `received` below adds to it.
 */
const count = (quantity: number): Call => ['UPDATE_ASSET_DRAFT', { id: ids.cement, quantity }];
const received = (quantity_change: number): Call => [
  'CREATE_INVENTORY_EVENT_DRAFT',
  { event_type: 'received', asset_id: ids.cement, quantity_change, target_location: 'Склад' },
];
/**
 * The same count of cement as `count(480)`, but inside a batch with a second item.
 */
const countBoth: Call = [
  'UPDATE_ASSETS_BATCH',
  {
    items: [
      { id: ids.cement, quantity: 480 },
      { id: ids.cable, quantity: 30 },
    ],
  },
];
/**
 * The query returns the quantity as a string, hence the conversion before comparing.
 */
const balance = async () =>
  Number(
    (await scene.rows<{ quantity: string }>(`select quantity from assets where id = '${ids.cement}'`))[0].quantity,
  );
/** Somebody else takes some, at whatever screen. */
const othersTake = (quantity_change: number) =>
  scene.insert('inventory_events', [{ id: randomUUID(), asset_id: ids.cement, event_type: 'issued', quantity_change }]);

/** Nobody has named the day, so all of the answer is shown first. */
async function sendDoubted(chat: OpenChat, said: string, ...wanted: Call[]): Promise<void> {
  // The task's due date is what raises the doubt; the wanted calls are held back along with it.
  const answer = calls(...wanted, ['UPDATE_TASK_DRAFT', { id: ids.fence, due_date: '2031-05-05' }]);
  scene.model.replies.push(answer, answer);
  await chat.send(said);
}
/**
 * Leaves the task card unanswered, since it is there only to hold the others back. The waiting
 * cards are listed once, before the first is answered.
 */
async function confirmAll(chat: OpenChat): Promise<void> {
  for (const card of chat.waiting().filter(({ type }) => type !== 'UPDATE_TASK_DRAFT')) await chat.answer(true, [card]);
}

test.each(['at once', 'by another page'])(
  'What has moved since a count stays, when it is confirmed %s',
  async (way) => {
    // Replaced in the second case, where a newly opened page has to confirm cards that another one
    // received.
    let chat = await scene.openChat();
    await sendDoubted(chat, 'цемента 480', count(480));
    await othersTake(5);
    scene.model.replies.push(calls(received(2)));
    await chat.send('привезли 2 мешка цемента');
    if (way !== 'at once') {
      chat = await scene.openChat();
      await chat.open();
    }
    await confirmAll(chat);
    // 480 counted, 5 taken and 2 received since: 480 - 5 + 2 = 477.
    expect(await balance(), chat.transcript()).toBe(477);
    expect(chat.transcript()).toContain('Сейчас 477 шт: с тем, что прошло после подсчёта.');
  },
);

test('A count that somebody has made since stays, when an older one is confirmed', async () => {
  const chat = await scene.openChat();
  await sendDoubted(chat, 'цемента 480', count(480));
  await othersTake(5);
  // Sets the quantity directly, without an inventory event, so it stands for a newer count rather
  // than a movement.
  await scene.rows(`update assets set quantity = 450 where id = '${ids.cement}'`);
  await confirmAll(chat);
  expect(await balance(), chat.transcript()).toBe(450);
  expect(chat.transcript()).toContain('Остаток уже исправили: сейчас 450 шт.');
});

test.each([
  ['in their order', false],
  ['in the other order', true],
])('Of two counts that wait the one that was told last holds, confirmed %s', async (_, isReversed) => {
  const chat = await scene.openChat();
  await sendDoubted(chat, 'цемента 480', count(480));
  await othersTake(5);
  await sendDoubted(chat, 'цемента 470, ещё раз посчитала', count(470));
  await othersTake(2);
  const cards = chat.waiting().filter(({ type }) => type !== 'UPDATE_TASK_DRAFT');
  // Answering in reverse confirms 470 first and the older 480 after it, which must not bring 480
  // back.
  for (const card of isReversed ? cards.reverse() : cards) await chat.answer(true, [card]);
  // The later count of 470 already covers the 5 taken before it, so only the 2 taken after it come
  // off: 468.
  expect(await balance(), chat.transcript()).toBe(468);
});

// The balance is taken as told at the first message, not at the «да»: 480 - 5 = 475. A recount in
// between wins outright and leaves 450.
test.each([
  ['takes some', () => othersTake(5), 475],
  ['counts anew', () => scene.rows(`update assets set quantity = 450 where id = '${ids.cement}'`), 450],
])('«Да» agrees to a count as it was told, when somebody %s meanwhile', async (_, act, left) => {
  const chat = await scene.openChat();
  // The first reply only asks; the count itself comes with the second, after the other person has
  // acted.
  scene.model.replies.push(words('Поставить остаток цемента 480?'), calls(count(480)));
  await chat.send('цемента 480');
  await act();
  await chat.send('да');
  expect(await balance(), chat.transcript()).toBe(left);
});

test('What has moved since a count stays, when there was no room for it in the first answer', async () => {
  const chat = await scene.openChat();
  const tasks = [1, 2, 3, 4].map((n): Call => ['CREATE_TASK_DRAFT', { title: `Вымыть окно ${n}` }]);
  // Five actions in one answer, with the count last, so that it is the one left over for «дальше».
  scene.model.replies.push(calls(...tasks, count(480)));
  await chat.send('вымыть окна 1, 2, 3 и 4, а цемента 480');
  await othersTake(5);
  // No new model reply is queued for this message. The count must still date from the first
  // answer, which gives 480 - 5 = 475.
  await chat.send('дальше');
  expect(await balance(), chat.transcript()).toBe(475);
});

// The wording decides, not the order of the calls. When 480 is the total after the delivery, the
// 20 are already in it and 480 stays; when 20 more are to be taken in on top of the count, the
// result is 500. Both phrasings are tried with the calls in either order.
test.each<[said: string, left: number, ...wanted: Call[]]>([
  ['привезли 20 мешков цемента, теперь их 480', 480, received(20), count(480)],
  ['привезли 20 мешков цемента, теперь их 480', 480, count(480), received(20)],
  ['привезли 20 мешков цемента, теперь их 480, кабеля 30', 480, countBoth, received(20)],
  ['цемента стало 480, привезли 20', 480, count(480), received(20)],
  ['цемента 480, и прими ещё 20 мешков', 500, count(480), received(20)],
  ['цемента 480, и прими ещё 20 мешков', 500, received(20), count(480)],
])('«%s» leaves %d, at once and as a card', async (said, left, ...wanted) => {
  const chat = await scene.openChat();
  scene.model.replies.push(calls(...wanted));
  await chat.send(said);
  // A batch always waits.
  await confirmAll(chat);
  expect(await balance(), chat.transcript()).toBe(left);
  // The same words again, now held back as cards. The count sets the balance anew, so the expected
  // result is the same as in the first round.
  await sendDoubted(chat, said, ...wanted);
  await confirmAll(chat);
  expect(await balance(), chat.transcript()).toBe(left);
});

// The count is told while the device is offline and reaches the server only at the flush, after
// the other person's change. A movement is taken off it (480 - 5 = 475), while a newer count
// replaces it (7).
test.each([
  ['has moved', () => othersTake(5), 475],
  ['has counted', () => scene.rows(`update assets set quantity = 7, updated_at = now() where id = '${ids.cement}'`), 7],
])('A count without a network meets what somebody else %s since', async (_, others, left) => {
  vi.stubEnv('ASSISTANT_API_URL', '');
  const chat = await scene.openChat();
  for (const said of ['привет', 'сколько цемента?']) await chat.send(said);
  scene.device.isOnline = false;
  await chat.send('поставь остаток цемента 480');
  await others();
  scene.device.isOnline = true;
  await chat.flush(scene.teamId);
  expect(await balance(), chat.transcript()).toBe(left);
});

test('Of two counts without a network the last one decides, with what others have moved since it', async () => {
  vi.stubEnv('ASSISTANT_API_URL', '');
  const chat = await scene.openChat();
  for (const said of ['привет', 'сколько цемента?']) await chat.send(said);
  scene.device.isOnline = false;
  await chat.send('поставь остаток цемента 400');
  await othersTake(5);
  await chat.send('выдай 3 шт цемента с полки Склад на объект');
  await chat.send('поставь остаток цемента 390');
  await othersTake(2);
  scene.device.isOnline = true;
  await chat.flush(scene.teamId);
  // The count of 390 already includes the 5 and the 3 that left before it; only the 2 taken later
  // come off: 388.
  expect(await balance(), chat.transcript()).toBe(388);
  // The issue made between the counts no longer affects the balance, yet it must be in the journal
  // exactly once.
  expect(await scene.rows('select from inventory_events where quantity_change = 3')).toHaveLength(1);
});
