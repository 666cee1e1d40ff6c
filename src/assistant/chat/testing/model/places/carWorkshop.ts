/*
 * Plays a car repair shop's conversations, from parts fitted and payments taken to jobs
 * reassigned, and states what the workspace or the reply must show afterwards. The seed provides
 * the starting stock, money and tasks for two lists of cases. In the first the model's calls are
 * well formed. In the second each case has a single answer with loose or mistaken arguments, so
 * the expected result has to come from that answer without another try by the model.
 */
import { dayIn } from '../company.ts';
import { call } from '../playedModel.ts';
import { due, type RequestCase, spokenDay } from '../requestCase.ts';
import type { Place, Space } from '../space.ts';
import { conclude, edited, money, moved, movement, paid, task } from '../usualAnswers.ts';

/**
 * Two kinds of brake pads sit on the same shelf, so a request that says only "front" has to pick
 * between 8 and 5. The single movement, 12,000 received into Касса, is what the question about
 * today's takings must find, and it is already part of the 56,000. Tasks given only a title have
 * neither assignee nor due date, which lets the question about today prove that undated work stays
 * out of the list.
 */
const SPACE: Space = {
  staff: ['Игорь Козлов', 'Александр Ким'],
  shelves: ['Стеллаж А', 'Стеллаж Б', 'Бокс 1'],
  goods: [
    ['Масло моторное 5W-30', 60, 'л', 'Стеллаж А', { min_quantity: 20 }],
    ['Фильтр масляный', 14, 'шт', 'Стеллаж А'],
    ['Антифриз', 30, 'л', 'Стеллаж А'],
    ['Колодки передние', 8, 'шт', 'Стеллаж Б'],
    ['Колодки задние', 5, 'шт', 'Стеллаж Б'],
    ['Шины зимние R16', 12, 'шт', 'Стеллаж Б'],
    ['Домкрат', 2, 'шт', 'Бокс 1', { category: 'tool' }],
  ],
  accounts: { Касса: 56_000, Терминал: 74_000 },
  debts: { 'Долг за запчасти': 90_000 },
  moves: [['Касса', 'received', 12_000, { note: 'Замена масла' }]],
  tasks: [
    ['Заменить колодки на Камри', 'Игорь Козлов', { dueIn: 0 }],
    ['Диагностика Соляриса', 'Александр Ким', { dueIn: 1 }],
    ['Заказать фильтры'],
    ['Вернуть Ладу клиенту', undefined, { priority: 'high' }],
    ['Почистить яму'],
  ],
  documents: { 'Прайс на работы': '<p>Замена колодок 1 500</p>' },
};

/**
 * Queries for today pass explicit bounds with a +03:00 offset, running from midnight to the next
 * midnight, so the day is the local one and not the UTC one. Buying filters takes two movements in
 * one answer, goods in and money out: 14 + 20 = 34 and 56,000 - 9,000 = 47,000. In the question
 * about who does a job, the first answer only fetches data and the second draws its conclusion
 * from the result, so their order matters.
 */
const REQUESTS: RequestCase[] = [
  {
    said: 'Камри готова',
    answers: edited('Заменить колодки на Камри', { status: 'done' }),
    rows: { 'Заменить колодки на Камри': { status: 'done' } },
  },
  {
    said: 'Солярис пусть посмотрит Игорь',
    answers: call([
      'UPDATE_TASK_ASSIGNEES',
      task('Диагностика Соляриса', { assignee_names: 'Игорь Козлов', mode: 'replace' }),
    ]),
    rows: { 'Диагностика Соляриса': { people: 'Игорь Козлов', status: 'todo' } },
  },
  {
    said: 'На Камри ушёл комплект передних',
    answers: moved('Колодки передние', 'issued', 1, { target_location: 'Камри' }),
    rows: { '+issued Колодки передние': { amount: 1, to: 'Камри' }, 'Колодки передние': { quantity: 7 } },
  },
  {
    said: 'Залили 4 литра моторного в Солярис',
    answers: moved('Масло моторное 5W-30', 'issued', 4, { target_location: 'Солярис' }),
    rows: { '+issued Масло моторное 5W-30': { amount: 4 }, 'Масло моторное 5W-30': { quantity: 56 } },
  },
  {
    said: 'За Ладу клиент заплатил через терминал 8500',
    answers: paid('Терминал', 'received', 8500, '[Контрагент: Клиент] Ремонт Лады'),
    rows: { '+received Терминал': { amount: 8500 }, Терминал: { quantity: 82_500 } },
  },
  {
    said: 'Что у нас на сегодня?',
    answers: call([
      'QUERY_WORKSPACE',
      {
        entity: 'tasks',
        operation: 'list',
        date_field: 'due_date',
        from: `${dayIn(0)}T00:00:00+03:00`,
        to: `${dayIn(1)}T00:00:00+03:00`,
        exclude_statuses: ['done'],
      },
    ]),
    reads: /Заменить колодки на Камри/,
    readsNot: /Почистить яму/,
  },
  {
    said: 'Кто делает Солярис?',
    answers: [
      call(['QUERY_WORKSPACE', { entity: 'tasks', operation: 'list', search: 'Солярис' }]),
      conclude(/Диагностика Соляриса.*Александр Ким/, 'Солярис делает Александр Ким.'),
    ],
    reads: /Александр Ким/,
  },
  {
    said: 'Купили 20 масляных фильтров за 9000 из кассы',
    answers: call(
      ['CREATE_INVENTORY_EVENT_DRAFT', movement('Фильтр масляный', 'received', 20)],
      ['CREATE_INVENTORY_EVENT_DRAFT', money('Касса', 'issued', 9000, '[Статья: Запчасти] Фильтры')],
    ),
    rows: {
      '+received Фильтр масляный': { amount: 20 },
      '+issued Касса': { amount: 9000 },
      'Фильтр масляный': { quantity: 34 },
      Касса: { quantity: 47_000 },
    },
  },
  {
    said: 'Ладу переобули в зимнюю, четыре колеса',
    answers: moved('Шины зимние R16', 'issued', 4, { target_location: 'Лада' }),
    rows: { '+issued Шины зимние R16': { amount: 4 }, 'Шины зимние R16': { quantity: 8 } },
  },
  {
    said: 'Заведи на стеллаже Б свечи зажигания, их 16',
    answers: call([
      'CREATE_ASSET_DRAFT',
      { name: 'Свечи зажигания', quantity: 16, unit: 'шт', section_name: 'Стеллаж Б' },
    ]),
    rows: { '+item Свечи зажигания': { quantity: 16, shelf: 'Стеллаж Б' } },
  },
  {
    said: 'Заказ фильтров уже не нужен, убери его',
    answers: call(['ARCHIVE_TASKS_BATCH', ({ ref }) => ({ ids: [ref('Заказать фильтры')] })]),
    rows: { 'Заказать фильтры': null },
  },
  {
    said: 'Яму сегодня чистит Саша Ким',
    answers: edited('Почистить яму', { assignee_name: 'Александр Ким', due_date: dayIn(0) }),
    rows: { 'Почистить яму': { people: 'Александр Ким', due: due(0) } },
  },
  {
    said: 'Сколько получили сегодня в кассу?',
    answers: call([
      'QUERY_WORKSPACE',
      ({ ref }) => ({
        entity: 'inventory_events',
        operation: 'sum',
        event_type: 'received',
        asset_id: ref('Касса'),
        from: `${dayIn(0)}T00:00:00+03:00`,
      }),
    ]),
    reads: /12[\s,]?000/,
  },
];

/**
 * Times marked Z are still read as local: ten o'clock is expected as 07:00, three hours earlier.
 * The split and reverse turn a year-month-day date into day.month.year to test that spelling. A
 * receipt whose target is a person counts as an issue, so 14 filters become 12. Two identical
 * receipts of 10 in one answer count once, giving 40 and not 50. In the count pattern, the
 * lookahead stops 20 or 21 from passing as 2. The amount written as 15 тыс must become 15,000 on
 * both the account and the debt.
 */
const SLIPS: RequestCase[] = [
  {
    said: 'Диагностику Соляриса перенеси на послезавтра',
    answers: call(['UPDATE_TASK_DRAFT', ({ ref }) => ({ id: ref('Диагностика Соляриса'), due_date: 'послезавтра' })]),
    rows: { 'Диагностика Соляриса': { due: due(2) } },
  },
  {
    said: 'Завтра в десять принять Киа, поставь Игорю',
    answers: call([
      'CREATE_TASK_DRAFT',
      { title: 'Принять Киа', assignee_name: 'Игорь', due_date: `${dayIn(1)}T10:00:00Z` },
    ]),
    rows: { '+task Принять Киа': { people: 'Игорь Козлов', due: `${dayIn(1)} 07:00` } },
  },
  {
    said: `К ${spokenDay(9)} закупить антифриз`,
    answers: call([
      'CREATE_TASK_DRAFT',
      { title: 'Закупить антифриз', due_date: dayIn(9).split('-').reverse().join('.') },
    ]),
    rows: { '+task Закупить антифриз': { due: due(9) } },
  },
  {
    said: 'Начали чистить яму',
    answers: call(['UPDATE_TASK_DRAFT', ({ ref }) => ({ id: ref('Почистить яму'), status: 'In Progress' })]),
    rows: { 'Почистить яму': { status: 'in_progress' } },
  },
  {
    said: 'Игорь забрал 2 фильтра',
    answers: call([
      'CREATE_INVENTORY_EVENT_DRAFT',
      ({ ref }) => ({
        event_type: 'received',
        quantity_change: 2,
        asset_id: ref('Фильтр масляный'),
        target_location: 'Игорь Козлов',
      }),
    ]),
    rows: { '+issued Фильтр масляный': { amount: 2, to: 'Игорь Козлов' }, 'Фильтр масляный': { quantity: 12 } },
  },
  {
    said: 'Поступило 10 литров антифриза',
    answers: call(
      [
        'CREATE_INVENTORY_EVENT_DRAFT',
        ({ ref }) => ({ event_type: 'received', quantity_change: 10, asset_id: ref('Антифриз') }),
      ],
      [
        'CREATE_INVENTORY_EVENT_DRAFT',
        ({ ref }) => ({ event_type: 'received', quantity_change: 10, asset_id: ref('Антифриз') }),
      ],
    ),
    rows: { '+received Антифриз': { amount: 10 }, Антифриз: { quantity: 40 } },
  },
  {
    said: 'Яму и фильтры удали из задач',
    answers: call([
      'ARCHIVE_TASKS_BATCH',
      ({ ref }) => ({ ids: `${ref('Почистить яму')}, ${ref('Заказать фильтры')}`, all: 'false' }),
    ]),
    rows: { 'Почистить яму': null, 'Заказать фильтры': null },
  },
  {
    said: 'Сколько задач в работе?',
    answers: call(['QUERY_WORKSPACE', { entity: 'task', operation: 'COUNT', status: 'in progress' }]),
    reads: /: 2(?!\d)/,
  },
  {
    said: 'Погасили 15 тысяч за запчасти через терминал',
    answers: call([
      'CREATE_INVENTORY_EVENT_DRAFT',
      ({ ref }) => ({
        event_type: 'issued',
        quantity_change: '15 тыс',
        asset_id: ref('Долг за запчасти'),
        source_location: 'Терминал',
      }),
    ]),
    rows: {
      '+consumed Терминал': { amount: 15_000 },
      '+consumed Долг за запчасти': { amount: 15_000 },
      Терминал: { quantity: 59_000 },
      'Долг за запчасти': { quantity: 75_000 },
    },
  },
  {
    said: 'Ладу Саше, пусть вернёт клиенту',
    answers: call([
      'UPDATE_TASK_ASSIGNEES',
      ({ ref }) => ({ id: `[${ref('Вернуть Ладу клиенту')}]`, assignee_ids: ref('Александр Ким'), mode: 'set' }),
    ]),
    rows: { 'Вернуть Ладу клиенту': { people: 'Александр Ким' } },
  },
];

/**
 * Expected numbers in both lists go back to the seed. Filters start at 14 in each case, which is
 * why one ends at 34 and another at 12. Терминал likewise starts at 74,000 for both the 82,500 and
 * the 59,000 results. Adjust those rows whenever an opening amount changes.
 */
export const CAR_WORKSHOP: Place = { space: SPACE, requests: REQUESTS, slips: SLIPS };
