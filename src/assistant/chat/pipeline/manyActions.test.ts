/*
 * Checks what happens to the actions of one answer that exceed what a single turn takes: four of
 * six are booked and the rest wait for «дальше». The usual path is sendSix, some message in
 * between, then goOn, and booked reads the till's movements from the database to show that none is
 * lost or doubled. The expected lists are complete, so they count on a till without movements at
 * the start of a test.
 */
import { expect, test, vi } from 'vitest';
import { calls, words, wordsAndCalls } from '../../../../supabase/functions/_shared/testing/modelPeer.ts';
import { chatScene, ids, type OpenChat } from '../testing/chatScene.ts';

const scene = await chatScene();
type Call = [type: string, payload: object];
const spent = (quantity_change: number, note: string): Call => [
  'CREATE_INVENTORY_EVENT_DRAFT',
  { event_type: 'issued', asset_id: ids.till, quantity_change, target_location: 'Расход', note },
];
const SAID = 'Из кассы: такси 100, обед 200, мыло 300, вода 400, бумага 500, клей 600';
/**
 * Derives the calls from the sentence, so both hold the same sums: «такси 100» becomes spent(100,
 * 'такси'). Each part must be one word and one number, as a longer note would put a word where the
 * sum is read.
 */
const SIX = SAID.slice('Из кассы: '.length)
  .split(', ')
  .map((part) => part.split(' '))
  .map(([note, sum]) => spent(Number(sum), note));

/**
 * Sorted by sum and not by time, which is why an expense of 50 booked late stands first in the
 * expected lists.
 */
const booked = async () =>
  (
    await scene.rows<{ sum: number }>(
      `select quantity_change::int as sum from inventory_events where asset_id = '${ids.till}' order by 1`,
    )
  ).map(({ sum }) => sum);
const sendSix = async (): Promise<OpenChat> => {
  const chat = await scene.openChat();
  scene.model.replies.push(wordsAndCalls('Учла все шесть расходов.', ...SIX));
  await chat.send(SAID);
  return chat;
};
const reopened = async (): Promise<OpenChat> => {
  const chat = await scene.openChat();
  await chat.open();
  return chat;
};

/** What comes after something else was said is shown first. */
async function goOn(chat: OpenChat): Promise<void> {
  await chat.send('дальше');
  // Confirms cards until none is left, as the rest may be booked at once or shown for a decision
  // first.
  while (chat.waiting().length > 0) await chat.answer(true);
}

test('What one answer has no room for is told, and comes with «дальше», also after a reload and another order', async () => {
  const first = await sendSix();
  expect(await booked()).toEqual([100, 200, 300, 400]);
  // The s flag lets the dots run over line breaks, and the closing $ demands that the reminder of
  // the two waiting actions is the last thing said.
  expect(first.transcript()).toMatch(/первые 4 действия из 6\. Напишите «дальше».*Ждут ещё 2: напишите «дальше»\.$/s);
  // The model claims to have taken all six; that must not reach the person while two are still
  // waiting.
  expect(first.transcript()).not.toContain('все шесть');
  const chat = await reopened();
  scene.model.replies.push(calls(spent(50, 'лампа')));
  await chat.send('50 из кассы на лампу');
  await goOn(chat);
  expect(await booked()).toEqual([50, 100, 200, 300, 400, 500, 600]);
  expect(chat.transcript()).not.toMatch(/дальше»\.$/);
  scene.model.replies.push(words('Это всё.'));
  // With nothing left to come, «дальше» is an ordinary message again and the model answers it.
  await chat.send('дальше');
  expect(chat.transcript()).toMatch(/Это всё\.$/);
});

// The last column lists what is booked beyond the six. «Ещё 600 на клей» is a further expense, and
// 600 for a taxi only shares its sum with the waiting glue, so both add another 600.
test.each([
  ['клей 600 запиши', [spent(600, 'клей')], []],
  ['и бумагу с клеем тоже', [spent(500, 'бумага'), spent(600, 'клей')], []],
  ['ещё 600 на клей', [spent(600, 'клей')], [600]],
  ['600 из кассы на такси', [spent(600, 'такси')], [600]],
])('Whoever names what waits has it once: %s', async (said, answer, more) => {
  const chat = await sendSix();
  scene.model.replies.push(calls(...answer), calls(...answer));
  await chat.send(said);
  while (chat.waiting().length > 0) await chat.answer(true);
  scene.model.replies.push(words('Это всё.'));
  await goOn(chat);
  // The second argument prints the conversation when the lists differ.
  expect(await booked(), chat.transcript()).toEqual([100, 200, 300, 400, 500, 600, ...more]);
});

test.each<[said: string, ...answers: ReturnType<typeof calls>[]]>([
  ['бумагу не записывай', words('Хорошо, бумагу не записываю.')],
  ['бумагу не записывай, а ещё вода 50 из кассы', calls(spent(50, 'вода'))],
])('«%s» may call off what waits, so it is shown first', async (said, ...answers) => {
  const chat = await sendSix();
  scene.model.replies.push(...answers);
  await chat.send(said);
  // Compared with itself later rather than with a fixed list, because one of the rows books an
  // expense of its own.
  const before = await booked();
  await chat.send('дальше');
  // The paper and the glue come as cards and not as bookings, since the person may have meant to
  // drop one.
  expect(chat.waiting()).toHaveLength(2);
  expect(await booked()).toEqual(before);
});

test('Two pages that ask for it at once get each action once', async () => {
  await sendSix();
  // Both pages are open before either asks, so both have seen the same two actions waiting.
  const pages = [await reopened(), await reopened()];
  await Promise.all(pages.map((page) => page.send('дальше')));
  expect(await booked()).toEqual([100, 200, 300, 400, 500, 600]);
});

test('It waits in its own space, and not for a cleared chat', async () => {
  const chat = await sendSix();
  const elsewhere = await scene.openChat({ workspaceId: scene.personalId });
  scene.model.replies.push(words('Что рассказать?'));
  await elsewhere.send('дальше');
  expect(elsewhere.transcript()).toMatch(/Что рассказать\?$/);
  const { clearChatHistory } = await import('../thread/clearChatHistory.ts');
  await clearChatHistory(chat.session);
  scene.model.replies.push(words('Что рассказать?'));
  await chat.send('дальше');
  // Neither the other workspace nor the cleared chat may have released the remaining 500 and 600.
  expect(await booked()).toEqual([100, 200, 300, 400]);
});

// The corrected glue is booked as 700 in place of the waiting 600. In the second row SIX.slice(4)
// is the paper and the glue, just the two that wait.
test.each<[said: string, answer: Call[], all: number[]]>([
  ['клей не 600, а 700', [spent(700, 'клей')], [100, 200, 300, 400, 500, 700]],
  ['бумага 500 и клей 600 из кассы', SIX.slice(4), [100, 200, 300, 400, 500, 600]],
])('«%s» before it has come is booked once', async (said, answer, all) => {
  const chat = await sendSix();
  scene.model.replies.push(calls(...answer));
  await chat.send(said);
  scene.model.replies.push(words('Это всё.'));
  await goOn(chat);
  expect(await booked(), chat.transcript()).toEqual(all);
});

test('A doubted answer is shown card by card, the rest as well', async () => {
  const chat = await scene.openChat();
  // Adds a change to a task that the sentence never mentions, which casts doubt on the answer as a
  // whole.
  const doubted = calls(...SIX, ['UPDATE_TASK_DRAFT', { id: ids.fence, due_date: '2031-05-05' }]);
  scene.model.replies.push(doubted, doubted);
  await chat.send(SAID);
  expect(chat.waiting()).toHaveLength(4);
  await chat.send('дальше');
  // Seven actions, four shown at first and three more now; none is booked without a yes.
  expect(chat.waiting()).toHaveLength(7);
  expect(await booked()).toEqual([]);
});

test('A long waybill: each of its goods comes once, whoever makes their cards', async () => {
  const goods = ['Гвозди', 'Молоток', 'Пила', 'Лопата', 'Ведро'];
  const received = (fields: object, quantity_change: number): Call => [
    'CREATE_INVENTORY_EVENT_DRAFT',
    { event_type: 'received', quantity_change, target_location: 'Склад', ...fields },
  ];
  const text = ['Название;Количество', 'Цемент М500;5', ...goods.map((name) => `${name};3`), 'Кабель ВВГ 3*2,5;100'];
  const chat = await scene.openChat();
  // Twelve actions for seven lines: one for the cement, a card and a receipt for each of five new
  // goods, one for the cable. A receipt finds its new card by asset_ref, which repeats the
  // client_ref. The cable stands last, far beyond the first four.
  scene.model.replies.push(
    calls(
      received({ asset_id: ids.cement }, 5),
      ...goods.flatMap((name): Call[] => [
        ['CREATE_ASSET_DRAFT', { name, client_ref: name }],
        received({ asset_ref: name }, 3),
      ]),
      received({ asset_id: ids.cable }, 100),
    ),
  );
  const file = { url: 'a.csv', name: 'a.csv', type: 'text/csv', text: text.join('\n') };
  chat.session.setState({ attachments: [file] });
  await chat.send('Привезли по накладной');
  await vi.waitFor(() => expect(chat.transcript()).toMatch(/Готово: добавлено позиций/), 5000);
  await chat.send('дальше');
  const stock = await scene.rows<{ name: string; quantity: number }>(
    `select name, quantity::int from assets where kind = 'goods' and quantity > 0`,
  );
  expect(chat.transcript()).not.toContain('остатки не изменены');
  expect(Object.fromEntries(stock.map(({ name, quantity }) => [name, quantity]))).toEqual({
    ...Object.fromEntries(goods.map((name) => [name, 3])),
    ...{ 'Цемент М500': 15, 'Кабель ВВГ 3*2,5': 200 },
  });
  // The object above merges rows of the same name, so only this count would reveal a second card.
  expect(stock).toHaveLength(7);
});
