/*
 * Plays whole conversations against a test scene and checks what they leave in the database. The
 * operations here have two sides, such as a transfer between accounts or goods carried between
 * shelves, and a correction or deletion must move both sides together. Most tests speak a phrase,
 * confirm the card it brings and compare balances; some cut the connection or change rows behind
 * the chat's back in between.
 */
import { randomUUID } from 'node:crypto';
import { beforeEach, expect, test, vi } from 'vitest';
import { isToldByCards } from '../components/splitMessage.ts';
import { chatScene, ids, type OpenChat } from '../testing/chatScene.ts';

const scene = await chatScene();
beforeEach(() => void vi.stubEnv('ASSISTANT_API_URL', ''));

/**
 * Gives the quantities in the order in which the ids were passed, which "any" alone would not
 * promise.
 */
const balances = async (...names: string[]) =>
  (
    await scene.rows<{ quantity: number }>(
      'select quantity from assets where id = any ($1) order by array_position($1, id)',
      names,
    )
  ).map(({ quantity }) => Number(quantity));
/**
 * Sends a phrase and confirms whatever then waits for an answer. A test that must act between the
 * two calls send and answer itself.
 */
const say = async (chat: OpenChat, text: string) => {
  await chat.send(text);
  if (chat.waiting().length > 0) await chat.answer(true);
};

test('a transfer is corrected, worded anew and cancelled whole', async () => {
  const chat = await scene.openChat();
  await say(chat, 'переведи 6000 из кассы на расчётный счёт');
  await say(chat, 'исправь в последней операции сумму на 5000');
  // The till starts with 10,000. The correction puts 5000 in place of the 6000; a second transfer
  // on top of the first would give -1000 and 11,000.
  expect(await balances(ids.till, ids.bank)).toEqual([5000, 5000]);
  await say(chat, 'исправь в последней операции примечание: «на аренду»');
  const [{ id, note }] = await scene.rows("select * from inventory_events where half_of = 'transfer'");
  expect(note).toBe('[Перевод] на аренду');
  // The id of one event row is passed, yet both accounts must return to where they began.
  await chat.execute('DELETE_INVENTORY_EVENT_DRAFT', { id });
  expect(await balances(ids.till, ids.bank)).toEqual([10_000, 0]);
});

test.each([true, false])('goods carried to another shelf are corrected whole (online: %s)', async (isOnline) => {
  const [hall, there] = [randomUUID(), randomUUID()];
  await scene.insert('asset_sections', [{ id: hall, name: 'Зал' }]);
  await scene.insert('assets', [{ id: there, name: 'Цемент М500', quantity: 0, unit: 'шт', section_id: hall }]);
  const chat = await scene.openChat();
  await chat.send('сколько у нас цемента?');
  // Only the move itself is spoken offline. The flush after reconnecting has to deliver it before
  // the balances are read from the database.
  scene.device.isOnline = isOnline;
  await say(chat, 'перемести 6 цемента М500 со склада в зал');
  scene.device.isOnline = true;
  await chat.flush(scene.teamId);
  expect(await balances(ids.cement, there)).toEqual([4, 6]);
  await say(chat, 'исправь в последней операции количество на 4');
  // Of 10 at the start, a move of 6 leaves 4; corrected to 4, it leaves 6 and the other shelf
  // holds 4.
  expect(await balances(ids.cement, there)).toEqual([6, 4]);
});

test.each([
  "delete from assets where section_id in (select id from asset_sections where name = 'Зал')",
  "delete from asset_sections where name = 'Зал'",
])('goods stay where they are when there is no card for them any more: %s', async (whileItWaits) => {
  const hall = randomUUID();
  await scene.insert('asset_sections', [{ id: hall, name: 'Зал' }]);
  await scene.insert('assets', [{ id: randomUUID(), name: 'Цемент М500', quantity: 0, unit: 'шт', section_id: hall }]);
  const chat = await scene.openChat();
  // Plain send leaves the last card unanswered, so the SQL below takes the shelf or its card away
  // between the proposal and the confirmation.
  for (const text of ['сколько у нас цемента?', 'перемести цемент М500 со склада в зал', '6']) await chat.send(text);
  await scene.rows(whileItWaits);
  await chat.answer(true);
  const refusal = 'В разделе «Зал» больше нет карточки «Цемент М500». Повторите перемещение.';
  expect(chat.session.getState().error).toBe(refusal);
  expect(await balances(ids.cement)).toEqual([10]);
});

test('money that is corrected to another account moves there, whoever names it', async () => {
  const sber = randomUUID();
  const account = { id: sber, name: 'Сбер', quantity: 5000, unit: '₽', category: 'Касса' };
  await scene.insert('assets', [account]);
  const chat = await scene.openChat();
  await say(chat, 'переведи 1000 из кассы на расчётный счёт');
  await say(chat, 'исправь последний перевод: не на расчётный счёт, а на Сбер');
  // The 1000 leaves the bank account again and joins the 5000 already on the third account, while
  // the till stays at 9000.
  expect(await balances(ids.till, ids.bank, sber)).toEqual([9000, 0, 6000]);
  await say(chat, 'погаси долг 500 по Лесторгу с кассы');
  await say(chat, 'исправь последнюю оплату: не из кассы, а со Сбера');
  // The 500 comes from the third account instead of the till, and the debt is reduced only once.
  expect(await balances(ids.till, ids.debt, sber)).toEqual([9000, 2500, 5500]);
  // A model writes the account as a place.
  const [{ id }] = await scene.rows("select id from inventory_events where half_of = 'payment'");
  await chat.execute('UPDATE_INVENTORY_EVENT_DRAFT', { id, source_location: 'Касса' });
  // The payment moves back to the till: 9000 falls to 8500 and 5500 rises to 6000, with the debt
  // untouched.
  expect(await balances(ids.till, ids.debt, sber)).toEqual([8500, 2500, 6000]);
});

const shelfOfCement = async () => {
  const shelves = 'select s.name from assets a join asset_sections s on s.id = a.section_id where a.id = $1';
  return (await scene.rows<{ name: string }>(shelves, ids.cement))[0].name;
};

test.each([true, false])('a card goes along with all of its goods, and comes back (online: %s)', async (isOnline) => {
  const hall = randomUUID();
  await scene.insert('asset_sections', [{ id: hall, name: 'Зал' }]);
  const chat = await scene.openChat();
  await chat.send('сколько у нас цемента?');
  scene.device.isOnline = isOnline;
  // These are all 10 on the card, so the card itself changes its section and no quantity passes to
  // another card.
  await say(chat, 'перемести 10 цемента М500 со склада в зал');
  // Read before the connection returns: the device's own copy must show the new section already.
  const { assets } = await chat.warehouse.loadLocalWarehouse(scene.teamId);
  expect(assets.find(({ id }) => id === ids.cement)?.section_id).toBe(hall);
  scene.device.isOnline = true;
  await chat.flush(scene.teamId);
  expect(await shelfOfCement()).toBe('Зал');
  // With 7 out of 10 the event no longer covers all the goods, so the card is expected back in its
  // old section.
  await scene.rows('update inventory_events set quantity_change = 7');
  expect(await shelfOfCement()).toBe('Склад');
  await scene.rows('update inventory_events set quantity_change = 10');
  const [{ id }] = await scene.rows('select id from inventory_events where event_type = $1', 'transferred');
  await chat.execute('DELETE_INVENTORY_EVENT_DRAFT', { id });
  expect(await shelfOfCement()).toBe('Склад');
});

test.each([
  ['перемести 6 цемента М500 со склада в зал', [4, 6]],
  ['пришло 6 цемента М500 на полку Зал', [10, 6]],
])(
  'whoever brings some goods to a shelf without their card learns how to keep them there: %s',
  async (text, expected) => {
    await scene.insert('asset_sections', [{ id: randomUUID(), name: 'Зал' }]);
    const chat = await scene.openChat();
    await say(chat, text);
    const { messages } = chat.session.thread;
    const told = messages.filter((_, place) => !isToldByCards(messages, place)).at(-1)?.content ?? '';
    expect(told).toContain('На учёте по-прежнему в разделе «Склад»');
    // Follows the assistant's own advice by saying each quoted order in turn. If the advice held
    // no usable order, no second card would exist and the query below would come back empty.
    for (const [, order] of told.matchAll(/(?:скажите|затем) «(.+?)»/g)) await say(chat, order);
    const [{ id }] = await scene.rows<{ id: string }>(
      'select id from assets where name = $1 and id <> $2',
      'Цемент М500',
      ids.cement,
    );
    // Moving 6 out of 10 leaves 4, whereas a delivery of 6 leaves the old 10 alone.
    expect(await balances(ids.cement, id)).toEqual(expected);
  },
);
