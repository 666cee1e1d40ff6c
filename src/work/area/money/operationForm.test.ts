/*
 * Checks what a filled form books, or which message it gives instead. Each case changes a few
 * fields of a fresh expense form, plans it against the same accounts and debts, and compares the
 * movements as short lines of text. Later tests cover rounding between dollars and roubles and the
 * English way of writing numbers.
 */
import { expect, onTestFinished, test } from 'vitest';
import { loadEnglishTexts } from '../../../core/i18n/englishTexts.ts';
import { setLanguage } from '../../../core/i18n/language.ts';
import { newOperationForm, type OperationBooks, type OperationForm, planOperation } from './operationForm.ts';

const accounts = [
  { id: 'till', name: 'Касса', quantity: 9149.7 },
  { id: 'bank', name: 'Банк', quantity: 0 },
];
const debts = [
  { id: 'owed', name: 'Иванов', quantity: 3000 },
  { id: 'paid', name: 'Петров', quantity: 0 },
  { id: 'odd', name: 'Сидоров', quantity: 3003.3 },
];

/**
 * Untouched fields keep the defaults of a new form: an expense from the first account, the till,
 * with the bank as target.
 */
function outcome(fields: Partial<OperationForm>, currency: OperationBooks['currency'] = 'RUB') {
  const form = { ...newOperationForm({ type: 'expense' }, accounts, true), ...fields };
  const planned = planOperation(form, { accounts, debts, currency });
  // Any kind of space in a formatted amount becomes a plain one, so that the expected texts can be
  // typed normally.
  if ('fault' in planned) return planned.fault.replace(/\s/g, ' ');
  return planned.movements.map((one) => `${one.asset_id} ${one.event_type} ${one.quantity_change} ${one.note}`.trim());
}

test.each<[Partial<OperationForm>, string | string[]]>([
  [{ amount: '1 500,50', counterparty: ' ' }, ['till consumed 1500.5']],
  [{ amount: '1,500', type: 'income', counterparty: 'ООО [Лес]' }, ['till received 1500 [Контрагент: ООО [Лес]']],
  [{ amount: '1.500,50' }, 'Укажите корректную сумму'],
  [{ amount: '0' }, 'Укажите корректную сумму'],
  [{ amount: '9149,71' }, 'На счёте «Касса» только 9 149,70 ₽'],
  [{ amount: '5', accountId: 'owed' }, 'Выберите счёт или кассу'],
  [
    { amount: '5', type: 'transfer' },
    ['till consumed 5 [Перевод] Перевод на счёт Банк.', 'bank received 5 [Перевод] Поступление со счёта Касса.'],
  ],
  [{ amount: '5', type: 'transfer', targetId: 'till' }, 'Выберите другой счёт для перевода'],
  [{ amount: '5000', debtId: 'owed' }, ['till consumed 5000', 'owed consumed 3000 [Погашение долга]']],
  [{ amount: '5', debtId: 'paid' }, 'Долг уже погашен. Обновите данные перед оплатой.'],
])('%o', (fields, expected) => expect(outcome(fields)).toEqual(expected));

test('Dollars are stored as roubles, and all that an account shows can be spent', () => {
  expect(outcome({ type: 'income', amount: '10' }, 'USD')).toEqual(['till received 915']);
  // At 91.5 roubles a dollar, 100 would be 9150, more than the till holds. Its 9149.7 is shown as
  // 100 dollars, though, so the whole balance is taken.
  expect(outcome({ amount: '100' }, 'USD')).toEqual(['till consumed 9149.7']);
});

test('A debt that is paid as it is shown is paid in full in every currency', () => {
  // 3003.3 roubles show as 32.82 dollars, which are worth only 3003.03. The debt still goes down
  // by all of it, while a cent less pays just its own worth, 3002.115.
  expect(outcome({ amount: '32,82', debtId: 'odd' }, 'USD')[1]).toContain('odd consumed 3003.3 ');
  expect(outcome({ amount: '32,81', debtId: 'odd' }, 'USD')[1]).toContain('odd consumed 3002.115 ');
});

test('In English a comma parts thousands, and is never booked as a fraction of them', async () => {
  await loadEnglishTexts();
  setLanguage('en');
  // The language is shared by the whole module, so it is put back even if an expectation fails.
  onTestFinished(() => setLanguage('ru'));
  expect(outcome({ amount: '1,500' })).toEqual(['till consumed 1500']);
  expect(outcome({ amount: '1,50' })).toEqual(['till consumed 1.5']);
});
