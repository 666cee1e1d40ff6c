/*
 * Pins down how a query proposed for a spoken question is corrected before it is run, and how a
 * told answer is held against what the query found. The first table sends a question and its
 * proposed query through queryAsAsked, the second splits one search into several calls with
 * askedApart. The last three work on plain result text: whether a reply rests on the list, whether
 * it denies what the list shows, and what the list adds up to. The query tables share one set of
 * records, so a changed name there can move the outcome of many rows.
 */
import { expect, test } from 'vitest';
import { isDenied, isDrawnFrom, spentInAll } from './drawnFrom.ts';
import { queryAsAsked } from './queryAsAsked.ts';
import type { SpokenRecords } from './recordIds.ts';
import { askedApart } from './separateCalls.ts';

/**
 * The names are close on purpose of the rows below: «60» has to pick one bolt out of two,
 * «самсунг» fits both phones and so ends as the shared word «samsung», and «Автотрейду» occurs
 * only in the name of a debt.
 */
const assets = [
  { id: 'oil', name: 'Масло 5w40', kind: 'goods' },
  { id: 'bolt40', name: 'Болт 8х40', kind: 'goods' },
  { id: 'bolt60', name: 'Болт 10х60', kind: 'goods' },
  { id: 'petrol', name: 'Бензин', kind: 'goods' },
  { id: 'till', name: 'Касса', kind: 'account' },
  { id: 'card', name: 'Карта', kind: 'account' },
  { id: 'debt', name: 'Долг Автотрейду', kind: 'debt' },
  { id: 'a52', name: 'Samsung A52', kind: 'goods' },
  { id: 's21', name: 'Samsung S21', kind: 'goods' },
];
/**
 * «Бензин» is both an asset and the note of a payment from the till. That lets «потратили на
 * бензин» end as a search in the journal, while «бензина сожгли» ends at the asset itself.
 */
const events = [
  { asset_id: 'card', note: 'Реклама в газете' },
  { asset_id: 'till', note: 'Бензин' },
  { asset_id: 'petrol', note: '' },
];
const people = [
  { id: 'anna', full_name: 'Анна Крылова' },
  { id: 'marat', full_name: 'Марат Галеев' },
];
/**
 * Анна is the speaker: her name stays as a filter in «Какие у меня задачи?» and is dropped from
 * «Что просрочено?», which names nobody. The cast switches off the type check, so a field that the
 * code starts to read and this object lacks would be undefined at run time, with no error from the
 * compiler.
 */
const records = {
  assets,
  events,
  people,
  speakerId: 'anna',
  sections: [
    { id: 'rack', name: 'Стеллаж' },
    { id: 'a', name: 'А' },
  ],
  tasks: [
    { id: 'lift', title: 'Починить подъёмник' },
    { id: 'permit', title: 'Продлить разрешение на стоянку' },
  ],
  documents: [{ id: 'prices', title: 'Прайс' }],
  earlier: '',
} as unknown as SpokenRecords;

/**
 * These three serve as the proposed query and, spread into the expected one, also fix its entity
 * and operation. STOCK and JOURNAL differ in the entity alone, so a row that goes from one to the
 * other tests the choice between what is there and what has moved.
 */
const TASKS = { entity: 'tasks', operation: 'list' };
const STOCK = { entity: 'assets', operation: 'sum' };
const JOURNAL = { entity: 'inventory_events', operation: 'sum' };

// Each row holds the words said, the query proposed for them and the fields that must come out.
// Many rows go in pairs that differ by little: «в кассе» turns the sum into a list while «вместе с
// кассой» keeps it, and «должны» leads to the debt in stock while «выплатили» leads to the journal
// of that same debt. A change that mends one row should be checked against its neighbour.
test.each<[said: string, asked: Record<string, unknown>, meant: Record<string, unknown>]>([
  [
    'Какие задачи у Марата?',
    { ...TASKS, assignee_name: 'Марат', status: 'todo' },
    { status: null, exclude_statuses: ['done'] },
  ],
  ['Чё там у Марата', { ...TASKS, status: 'in_progress, todo' }, { status: null, exclude_statuses: ['done'] }],
  ['Что у меня на этой неделе', { ...TASKS, search: 'на этой неделе' }, { search: null }],
  ['Какие новые задачи?', { ...TASKS, status: 'todo' }, { status: 'todo' }],
  ['Что просрочено?', { ...TASKS, assignee_name: 'Анна' }, { assignee_name: null }],
  [
    'Что у нас просрочено?',
    { ...TASKS, status: 'overdue', search: 'просрочено' },
    { search: null, date_field: 'due_date', to: 'сегодня', exclude_statuses: ['done'] },
  ],
  [
    'Что просрочено?',
    { ...TASKS, date_field: 'due_date', from: '2026-12-28', to: '2026-12-28' },
    { from: null, to: 'сегодня' },
  ],
  ['Какие задачи на сегодня?', { ...TASKS, date_field: 'created_at', from: '2026-12-28' }, { date_field: 'due_date' }],
  ['Какие задачи завели вчера?', { ...TASKS, date_field: 'created_at' }, { date_field: 'created_at' }],
  ['Что сделали вчера?', { ...TASKS, status: 'done', from: '2026-12-27' }, { date_field: 'updated_at' }],
  ['Кто завтра чинит подъёмник?', { ...TASKS, search: 'подъёмник', from: '2026-12-29' }, { from: null }],
  ['Что у Марата по задачам?', { ...TASKS, assignee_name: 'Марат', search: 'задачи Марата' }, { search: null }],
  ['Что там с разрешением?', { entity: 'documents', search: 'разрешение' }, { entity: 'tasks' }],
  ['Какие документы есть?', { entity: 'documents', operation: 'list' }, { search: null }],
  ['Что на стеллаже?', { ...STOCK, operation: 'list', search: 'стеллаж' }, { entity: 'assets', search: null }],
  ['Какой баланс?', { ...STOCK, domain: 'money', search: 'баланс' }, { domain: 'money', search: null }],
  ['Сколько денег?', STOCK, { ...STOCK, domain: 'money' }],
  ['Подъёмник починили?', { ...TASKS, search: 'подъёмник', status: 'done' }, { status: null }],
  ['Что в прайсе?', { ...TASKS, search: 'прайс' }, { entity: 'documents', search: 'Прайс' }],
  ['Что у Марата с прайсом?', { ...TASKS, search: 'прайс', assignee_name: 'Марат' }, { entity: 'tasks' }],
  ['Подъёмник сколько по прайсу?', { entity: 'documents', search: 'подъёмник' }, { entity: 'documents' }],
  ['Что горит на завтра?', { ...TASKS, from: '2026-12-29', search: 'горит' }, { from: '2026-12-29', search: null }],
  ['Есть что-нибудь про крышу?', { ...TASKS, search: 'крыша' }, { search: 'крыш' }],
  ['Какие у меня задачи?', { ...TASKS, assignee_name: 'Анна' }, { assignee_name: 'Анна' }],
  ['Что у Марата?', { ...TASKS, search: 'Марат' }, { assignee_id: 'marat', search: null }],
  ['Что у Марата?', { ...TASKS, search: 'Марат', assignee_name: 'Марат' }, { assignee_name: 'Марат', search: null }],
  ['Кто чинит подъёмник?', { ...TASKS, search: 'чинит подъемник' }, { search: 'Починить подъёмник' }],
  ['Сколько болтов на 60?', { ...STOCK, search: 'болтов 60' }, { operation: 'sum', search: 'Болт 10х60' }],
  ['Сколько масла на стеллаже?', { ...STOCK, search: 'масло' }, { operation: 'list', search: 'Масло 5w40' }],
  ['Сколько денег в кассе?', { ...STOCK, domain: 'money' }, { operation: 'list' }],
  ['Сколько денег вместе с кассой?', { ...STOCK, domain: 'money' }, { operation: 'sum' }],
  ['Сколько мы должны?', { ...STOCK, domain: 'money' }, { ...STOCK, domain: 'debt' }],
  ['Сколько всего должны?', { ...STOCK, domain: 'money', search: 'долг' }, { ...STOCK, domain: 'debt' }],
  ['Сколько на карточке?', { ...STOCK, domain: 'money' }, { operation: 'list' }],
  ['Сколько масла ушло?', { ...STOCK, search: 'масло' }, { ...JOURNAL, asset_id: 'oil' }],
  ['Сколько мы автотрейду должны?', { ...JOURNAL, asset_name: 'автотрейд' }, { ...STOCK, search: 'Долг Автотрейду' }],
  ['Сколько выплатили автотрейду?', { ...JOURNAL, asset_name: 'автотрейд' }, { ...JOURNAL, asset_id: 'debt' }],
  ['Сколько на рекламу ушло?', { ...JOURNAL, search: 'расходы на рекламу' }, { ...JOURNAL, search: 'реклам' }],
  ['Сколько потратили на бензин?', { ...STOCK, domain: 'money', search: 'бензин' }, { ...JOURNAL, search: 'бензин' }],
  ['Сколько ещё платить автотрейду?', { ...STOCK, asset_name: 'автотрейд' }, { ...STOCK, search: 'Долг Автотрейду' }],
  ['Скока автотрейду торчим?', { ...JOURNAL, domain: 'debt', search: 'автотрейд' }, { ...STOCK, domain: 'debt' }],
  ['Сколько с карты ушло на рекламу?', { ...JOURNAL, asset_id: 'card', search: 'реклама' }, { search: 'реклама' }],
  ['Во сколько обошлась реклама?', { ...JOURNAL, event_type: 'received' }, { event_types: ['issued', 'consumed'] }],
  ['Сколько нам заплатили?', { ...JOURNAL, event_type: 'received' }, { event_types: ['received'] }],
  ['Скок самсунгов осталось?', { ...STOCK, search: 'самсунг' }, { ...STOCK, search: 'samsung' }],
  ['Сколько бензина сожгли?', { ...JOURNAL, asset_name: 'бензин' }, { ...JOURNAL, asset_id: 'petrol' }],
  ['Сколько бензина ушло за неделю?', { ...JOURNAL, search: 'бензин', from: '2026-12-21' }, { from: '2026-12-21' }],
  ['Сколько бензина?', { ...STOCK, search: 'бензина', from: '2026-12-01' }, { ...STOCK, search: 'Бензин' }],
  [
    'Что было по кассе?',
    { ...JOURNAL, asset_id: 'till', event_type: 'received' },
    { entity: 'inventory_events', operation: 'sum', asset_id: 'till', domain: null },
  ],
])('«%s» asked as %j', (said, asked, meant) => {
  // The spread copies only the top level: the arrays are the same ones in every row, so a query
  // function that altered them would upset later rows.
  const query = queryAsAsked(asked, { ...records, said });
  // Only the listed fields are compared, so extra ones pass unnoticed. A null in the row is a real
  // demand: the key has to be there and hold null, and a missing key fails.
  expect(query).toMatchObject(meant);
  // Only null leaves a filter out.
  expect(Object.values(query)).not.toContain(undefined);
});

// Two accounts stay one call that has lost its search, hence the single undefined; an account
// beside goods becomes two calls. The size in «болт 10х60» does not split the name.
test.each([
  ['касса и карта', [undefined]],
  ['бензин, масло', ['бензин', 'масло']],
  ['касса и бензин', ['касса', 'бензин']],
  ['болт 10х60', ['болт 10х60']],
])('«%s» in one search', (search, apart) => {
  const asked = askedApart({ type: 'QUERY_WORKSPACE', given: { ...STOCK, search } }, records);
  // The length of the list counts too, so this also checks how many calls come out, and in which
  // order.
  expect(asked.map(({ given }) => (given as typeof STOCK & { search?: string }).search)).toEqual(apart);
});

/**
 * The two amounts make 900 + 1100 = 2000, a total that the text itself never states. The rows
 * below rely on that.
 */
const SPENT = 'Операции. Записей: 2.\nКасса · Выдача: 900 ₽\nКарта · Расход: 1100 ₽';
// 2000 is accepted as the sum of the list and 2100 is not. The 18 000 comes from the third
// argument below, so alone it does not point to the list. One task retold from a list of one
// counts, but not from a list of two. The row of 100,000 letters would show up a pattern that
// grows slow on long replies.
test.each([
  ['На обеды ушло 2000 ₽.', SPENT, true],
  ['На обеды ушло 2000 ₽, в кассе 18 000.', SPENT, true],
  ['В кассе 18 000.', SPENT, false],
  ['На обеды ушло 2100 ₽.', SPENT, false],
  ['Осталось 300 болтов 10х60.', 'Позиции: 300 шт', true],
  ['Сегодня одно дело: починить подъёмник.', '• Починить подъёмник · срок 28.12', true],
  ['Сегодня одно дело: починить подъёмник.', '• Починить подъёмник\n• Разобрать бокс', false],
  ['Ничего нет.', '• Починить подъёмник', false],
  ['а'.repeat(100_000), SPENT, false],
])('whether «%.60s» needs the list below it', (told, found, isDrawn) => {
  expect(isDrawnFrom(told, found, 'Касса: 18000')).toBe(isDrawn);
});

// A denial counts only against a result above zero: 2 records or 12 tasks contradict it, 0 does
// not, even with other digits in the dates of the heading. «Больше ничего» after a stated sum is
// no denial.
test.each([
  ['Расходов на обеды не нашла.', SPENT, true],
  ['Расходов на обеды не нашла.', 'Операции · за всё время. Записей: 0. Суммы:\n0', false],
  ['На обеды ушло 2000 ₽, больше ничего.', SPENT, false],
  ['Задач нет.', 'Задачи · статус: В работе · за всё время: 12.', true],
  ['Задач нет.', 'Задачи · срок: 21.12.2026 — 29.12.2026 (конец не включён): 0.', false],
])('whether «%s» denies what was found', (told, found, denied) => {
  expect(isDenied(told, found)).toBe(denied);
});

// A total is given for two outgoing rows, 900 + 1100 = 2000. An incoming row among them, or a
// single row, yields none.
test.each([
  [SPENT, 'Всего 2000 ₽.'],
  ['Операции. Записей: 2.\nКасса · Приход: 900 ₽\nКарта · Расход: 1100 ₽', ''],
  ['Операции. Записей: 1.\nКасса · Выдача: 900 ₽', ''],
])('what was spent in all: %s', (found, total) => {
  expect(spentInAll(found)).toBe(total);
});
