/*
 * Calls the functions that turn stored chat text and action payloads into what a card shows, on
 * literal input and with nothing rendered. splitMessage separates words from cards,
 * isFailureRetold tells whether a failure reason may be left out, describeOperation reads a
 * movement card and proposalFields lists the values of a proposal. Language and book currency are
 * state shared by the whole module, so a test that switches the language also sets Russian back
 * for the tests after it.
 */
import { randomUUID } from 'node:crypto';
import { expect, onTestFinished, test } from 'vitest';
import { loadEnglishTexts } from '../../../core/i18n/englishTexts.ts';
import { setLanguage } from '../../../core/i18n/language.ts';
import { bindBookCurrency, convertCurrency } from '../../../core/money/bookCurrency.ts';
import { formatMoney } from '../../../core/money/formatMoney.ts';
import type { Asset } from '../../../core/warehouse/warehouseTypes.ts';
import { WITHOUT_MODEL } from '../../engine/orchestrator/withoutModel.ts';
import { proposalFields } from './actionFieldText.ts';
import { describeOperation } from './describeOperation.ts';
import { isFailureRetold, splitMessage } from './splitMessage.ts';

/**
 * Without an open link this movement counts as one that did not happen, so splitMessage drops the
 * card; LINKED adds the event link that keeps it.
 */
const CARD = 'Операция · Списание\n−2 шт · АКБ';
const LINKED = `${CARD}\n[[open:event:tmp-1]]`;

// In the second row the linked movement makes splitMessage strip the issue line that the card
// repeats; in the first there is no card, so the same kind of line stays. In the third the
// unlinked card goes, but its failure line is moved to the end of the words.
test.each([
  ['a list that is the answer', 'Остатки:\nАКБ — 4 шт', { text: 'Остатки:\nАКБ — 4 шт' }],
  ['a list that its cards repeat', `Выдаю.\nАКБ — 2 шт → Иванов\n\n${LINKED}`, { text: 'Выдаю.', cards: [LINKED] }],
  [
    'a movement that failed',
    `Записываю.\n\n${CARD}\nне вышло · мало`,
    { text: 'Записываю.\nне вышло · мало', cards: [] },
  ],
])('%s', (_, content, pieces) => {
  expect(splitMessage({ role: 'assistant', content, attachments: null })).toMatchObject(pieces);
});

test('the reason of a failure is told once, by the reply that closes the turn', () => {
  // The captured reason is «На складе 11», without the final full stop, and is looked for as a
  // substring of the closing reply.
  const failed = { role: 'assistant', content: 'Записываю.\nне вышло · На складе 11.', attachments: null } as const;
  const order = { role: 'user', content: 'Выдай 50' } as const;
  const closing = { role: 'assistant', content: 'Ничего не сохранила. На складе 11.' } as const;
  expect(isFailureRetold([failed, closing, order], 0)).toBe(true);
  // The search stops at the next user message. With the order in between, no reply of the same
  // turn is left to look in.
  expect(isFailureRetold([failed, order, closing], 0)).toBe(false);
  // Every reason has to be found later. «Нет «Реле»» is not, so the repeated first reason does not
  // count either.
  const another = { ...failed, content: `${failed.content}\n\n${CARD}\nне вышло · Нет «Реле».` };
  expect(isFailureRetold([another, closing], 0)).toBe(false);
  expect(splitMessage(failed, true).text).toBe('Записываю.');
});

test('a reply that failed no longer says that it is at work', () => {
  const card = 'Задача · Купить перчатки\nне вышло · Нет сети.';
  const failed = { role: 'assistant', content: `Записываю задачу в дела…\n\n${card}`, attachments: null } as const;
  // A task card needs no event link to be shown. Once the failure line is cut, the words are one
  // phrase ending in an ellipsis, which counts as progress and is dropped.
  expect(splitMessage(failed, true)).toEqual({ text: '', stickers: [], cards: [card] });
  expect(splitMessage(failed).text).toBe('Записываю задачу в дела…');
});

test('a write-off that reaches the minimum says so', () => {
  // Quantity equals the minimum, so the mark is due at 3 and not just below it. No record is
  // passed, and the card writes the name in capitals, so the item must be matched by name whatever
  // the case.
  const battery = { id: '1', name: 'акб', quantity: 3, min_quantity: 3, unit: 'шт' } as Asset;
  expect(describeOperation(LINKED, undefined, [battery])).toMatchObject({
    route: 'Склад',
    balance: '3 шт',
    lowMark: '3',
  });
});

test('a transfer leaves the stock as it was, and shows no sign', () => {
  const card = 'Операция · Перемещение\n10 шт · Клей\nсклад → зал\n[[open:event:tmp-1]]';
  expect(describeOperation(card, undefined, []).amount).toBe('10 шт');
});

test('an arrival that waits for the network goes to its shelf, not out of it', () => {
  // The only place on the card is the target here, and the unit takes the plural form that goes
  // with 6.
  const card = 'Операция · Приход\n+6 мешок · Мука ржаная\nКладовая\n[[open:event:tmp-1]]';
  expect(describeOperation(card, undefined, [])).toMatchObject({ amount: '↑ +6 мешков', route: '→ Кладовая' });
});

test('money is stored in roubles and shown in the currency of the books', () => {
  bindBookCurrency('team', 'USD');
  // The balance is below the minimum, yet a cash account is expected to carry no low mark.
  const till = { id: '1', kind: 'account', name: 'Касса', quantity: 91_500, min_quantity: 100_000, unit: '$' } as Asset;
  const places = { source_location: '', target_location: '', note: '' };
  const row = { ...places, workspace_id: 'team', asset_id: '1', asset_name: 'Касса', event_type: 'received' };
  // The row holds roubles, as a stored movement does, so the 50 dollars must survive the way there
  // and back.
  const view = describeOperation(LINKED, { ...row, quantity_change: convertCurrency(50, 'USD', 'RUB') }, [till]);
  expect(view).toMatchObject({
    book: 'cash',
    lowMark: '',
    balance: formatMoney(convertCurrency(91_500, 'RUB', 'USD'), 'USD'),
  });
  expect(view.amount).toContain('50 $');
});

// Values come in a fixed order, not that of the payload: the note is given first and shown last.
// Ids, the silent flag and an empty place give no value, while false and an empty list of sections
// do, since they are what the user agrees to.
test.each([
  [
    {
      note: 'брак',
      unit: 'шт',
      asset_id: randomUUID(),
      target_location: '',
      silent: true,
      asset_name: 'АКБ',
      event_type: 'written_off',
      quantity_change: 2,
    },
    ['Списание', 'АКБ', '2 шт', 'брак'],
  ],
  [
    {
      note: 'аванс',
      unit: '₽',
      asset_name: 'Сейф',
      event_type: 'issued',
      quantity_change: 5000,
      source_location: 'Сейф',
      target_location: 'Рустаму',
    },
    ['Выдача', 'Сейф', '5000 ₽', 'Сейф', 'Рустаму', 'аванс'],
  ],
  [{ asset_name: 'Мука', quantity_change: 3, unit: 'мешок' }, ['Мука', '3 мешка']],
  [{ items: [{}, {}, {}] }, ['Записей: 3']],
  [
    {
      items: [
        { id: randomUUID(), name_match: 'Цемент', quantity: 40, status: 'maintenance' },
        { id: randomUUID(), title_match: 'Смета', archive: true },
      ],
    },
    ['Записей: 2\nЦемент: 40, Сломан\nСмета: В корзину'],
  ],
  [{ title: 'Смета', due_date: '2031-12-29' }, ['Смета', '29.12.2031']],
  [{ member_name: 'Пётр', can_edit: false, visible_tabs: [] }, ['Пётр', 'Запретить', 'Нет открытых разделов']],
])('a proposal shows what the user consents to: %j', (payload, values) => {
  expect(proposalFields(payload).map(({ value }) => value)).toEqual(values);
});

test.each([
  ['меш.', 'bags'],
  ['Рулон', 'rolls'],
  ['упак', 'packs'],
  ['т', 't'],
  ['катушки', 'катушки'],
])('an English card counts in English where the unit is known: %s', async (unit, shown) => {
  await loadEnglishTexts();
  setLanguage('en');
  // Runs even when the assertion fails, so the Russian expectations elsewhere still hold.
  onTestFinished(() => setLanguage('ru'));
  expect(proposalFields({ unit })[0].value).toBe(shown);
});

test('whoever reads English learns why an answer that came late is none', async () => {
  await loadEnglishTexts();
  setLanguage('en');
  onTestFinished(() => setLanguage('ru'));
  // The stored notice stays Russian; splitMessage translates it at each call, so the language set
  // at that moment decides.
  const { text } = splitMessage({ role: 'assistant', content: WITHOUT_MODEL.chat, attachments: null });
  expect(text).toMatch(/^Free conversation is not available yet/);
});
