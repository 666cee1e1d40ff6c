/*
 * Pins down the exact words that people read in the history: the one-line summary, the filter an
 * entry falls under, the list of details and the titles. The expected texts include signs, spaces
 * and plural forms, so a change in number formatting or in the unit words fails here too.
 */
import { expect, test } from 'vitest';
import { loadEnglishTexts } from '../i18n/englishTexts.ts';
import { activityActionLabel } from './activityLabels.ts';
import { activityDetailItems, activityDomain, activitySummary, activityTitle } from './describeActivity.ts';

/**
 * A stock entry by default. `more` is spread last and replaces top-level fields such as the type
 * or title, while `details` is always given whole.
 */
const entry = (details: Record<string, unknown>, more = {}) => ({
  entity_type: 'inventory_event',
  action: 'updated',
  title: 'Кабель',
  details,
  ...more,
});

// The unit or a tag in the note makes an entry money even when its type is a stock event, but a
// title with the word "счёт" does not. Money out has a true minus sign and a write-off a plain
// hyphen. The thousands in 12 500,50 are parted by a no-break space.
test.each([
  [entry({ event_type: 'received', quantity: 1.5, unit: 'кг' }), 'Приход: +1,5 кг', 'inventory_event'],
  [entry({ event_type: 'issued', quantity_change: -6, unit: 'ящик' }), 'Выдача: 6 ящиков', 'inventory_event'],
  [entry({ event_type: 'written_off', quantity_change: -5, note: 'брак' }), 'Списание: -5 шт. брак', 'inventory_event'],
  [
    entry({ finance_kind: 'expense', kind: 'finance', quantity_change: -1500, note: 'такси' }),
    'Расход: −1500 ₽ (такси)',
    'expense',
  ],
  [entry({ finance_kind: 'expense', unit: '₽', quantity_change: -12500.5 }), 'Расход: −12\u00a0500,50 ₽', 'expense'],
  [
    entry({ finance_kind: 'income', quantity: 5, unit: '₽', note: '[Статья: Подарки] [Контрагент: Анна] на свадьбу' }),
    'Доход: +5 ₽ (Подарки · Анна · на свадьбу)',
    'income',
  ],
  [entry({ event_type: 'transferred', unit: '₽', quantity_change: 10 }), 'Перевод: 10 ₽', 'transfer'],
  [entry({ kind: 'finance' }, { title: 'Сбер' }), 'Финансы: Сбер', 'finance'],
  [
    entry({}, { entity_type: 'task', action: 'created', title: 'Оплатить счёт' }),
    'Создание записи Оплатить счёт',
    'task',
  ],
  [
    entry({ event_type: 'received', quantity_change: 5 }, { title: 'Бланк счёта' }),
    'Приход: +5 шт.',
    'inventory_event',
  ],
  [entry({ field: 'quantity', new_value: 7 }), 'Остаток изменён на 7', 'inventory_event'],
  [entry({ files: {}, note: '' }), '—', 'inventory_event'],
])('history line %#', (line, summary, domain) => {
  expect(activitySummary(line, 'ru')).toBe(summary);
  expect(activityDomain(line)).toBe(domain);
});

test('details are worded by the field that changed, unknown and empty ones stay hidden', async () => {
  // `secret` has no label, the note is empty and `files` is an object, so only two of the five
  // fields are left.
  expect(activityDetailItems({ field: 'status', value: 'review', secret: 'x', note: '', files: {} }, 'ru')).toEqual([
    { label: 'Поле', value: 'Статус' },
    { label: 'Новое значение', value: 'На проверке' },
  ]);
  expect(activityDetailItems({ field: 'estimated_hours', value: 1.5 }, 'ru')[0].value).toBe('Длительность, часы');
  // Only the start is compared, because `dueText` may add something after the time.
  expect(activityDetailItems({ field: 'due_date', value: '05.03.2026 18:00' }, 'ru')[1].value).toMatch(
    /^05\.03\.2026 18:00/,
  );
  // Units are translated through `tx`, so the English texts must be there before "кг" can become
  // "kg".
  await loadEnglishTexts();
  const values = (language: 'ru' | 'en') =>
    activityDetailItems({ quantity: 1.125, unit: 'кг' }, language).map(({ value }) => value);
  expect([values('ru'), values('en')]).toEqual([
    ['1,125', 'кг'],
    ['1.125', 'kg'],
  ]);
  // A priority that is not in the table gets a general word, so the raw code never shows.
  expect(activityDetailItems({ field: 'priority', value: 'odd' }, 'en')[1]).toEqual({
    label: 'New value',
    value: 'Other',
  });
});

test('codes of actions don’t reach people', () => {
  // The first code is unknown and gets the general title, the second has a name of its own.
  expect(activityTitle({ entity_type: 'doroz', title: 'SOME_NEW_ACTION' }, 'ru')).toBe('Действие Dudov');
  expect(activityTitle({ entity_type: 'doroz', title: 'CREATE_TASK_DRAFT' }, 'ru')).toBe('Создать задачу');
  expect(activityActionLabel('some_code')).toBe('Событие');
});
