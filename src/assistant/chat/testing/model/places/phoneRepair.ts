/*
 * Describes a phone repair shop as test data: opening stock, money, tasks and a document, then two
 * lists of phrases a user might say, with scripted answers. A phrase carries either the rows
 * expected in the workspace afterwards or a pattern for the spoken reply. Both lists refer to
 * goods, accounts and tasks by their names in the seed and take their totals from its quantities,
 * so the constants have to change together. The first list holds direct answers; the second mixes
 * in malformed or mistaken ones, often followed by a corrected answer. Weekday dates are computed
 * when the module loads.
 */
import { dayIn } from '../company.ts';
import { call, say } from '../playedModel.ts';
import { daysTo, due, FRIDAY, type RequestCase, THURSDAY } from '../requestCase.ts';
import type { Place, Space } from '../space.ts';
import { create, edited, item, moved, movement, paid, task, without } from '../usualAnswers.ts';
import { EMPTY_TASK, written } from '../weakSlips.ts';

/**
 * Expected figures in both lists start from these numbers, so an edit here shifts them. Дисплей
 * А12 opens at 6, and a delivery of ten is expected to leave 16. Касса opens at 18 500 against a
 * debt of 27 000, which gives the shortfall of 8 500 quoted in a spoken reply. A goods tuple runs
 * name, quantity, unit, shelf, then optional extras, and its shelf repeats a name from shelves.
 * Quantities may be fractional, as with 1.5 л. Two of the task assignees are not in staff, so that
 * array is not the full set of people the cases rely on.
 */
const SPACE: Space = {
  staff: ['Руслан Ахметов', 'Кира Зимина'],
  shelves: ['Шкаф запчастей', 'Верстак', 'Витрина'],
  goods: [
    ['Дисплей А12', 6, 'шт', 'Шкаф запчастей', { min_quantity: 3 }],
    ['Дисплей А14', 3, 'шт', 'Шкаф запчастей'],
    ['Аккумулятор А12', 9, 'шт', 'Шкаф запчастей'],
    ['Шлейф зарядки', 12, 'шт', 'Шкаф запчастей'],
    ['Клей для рамок', 4, 'шт', 'Верстак'],
    ['Спирт', 1.5, 'л', 'Верстак'],
    ['Паяльная станция', 1, 'шт', 'Верстак', { category: 'tool' }],
    ['Чехол силиконовый', 40, 'шт', 'Витрина'],
    ['Стекло защитное', 55, 'шт', 'Витрина', { min_quantity: 20 }],
  ],
  accounts: { Касса: 18_500, Карта: 64_000 },
  debts: { 'Долг поставщику запчастей': 27_000 },
  moves: [['Клей для рамок', 'issued', 1, { source_location: 'Верстак', note: 'Руслану' }]],
  tasks: [
    ['Починить телефон Громова', 'Руслан Ахметов', { priority: 'high', dueIn: 1 }],
    ['Заказать дисплеи', 'Кира Зимина', { dueIn: 3 }],
    ['Обновить прайс', 'Анна Крылова', { dueIn: 2, steps: ['Дисплеи', 'Аккумуляторы'] }],
    ['Позвонить Ларисе про планшет'],
    ['Настроить вывеску', 'Пётр Соколов', { dueIn: 4, description: 'Не горит правая половина' }],
  ],
  documents: { 'Правила приёма': '<p>Гарантия на ремонт 30 дней.</p>' },
};

/**
 * In rows, a key with a leading plus expects a new record of the kind it names, and a bare name
 * expects the state of an existing one. Moving 7000 from Карта to Касса therefore needs four
 * entries: a consumed and a received movement of 7000, then balances of 64 000 - 7000 = 57 000 and
 * 18 500 + 7000 = 25 500. Questions change nothing, so they use reads instead; the dot in /8.500/
 * accepts whatever single character separates the thousands. Answers written as a function of ref
 * look the id up when that function is called, not while this array is built.
 */
const REQUESTS: RequestCase[] = [
  {
    said: 'приехали дисплеи на а12, десять штук',
    answers: moved('Дисплей А12', 'received', 10, { target_location: 'Шкаф запчастей' }),
    rows: { '+received Дисплей А12': { amount: 10 }, 'Дисплей А12': { quantity: 16 } },
  },
  {
    said: 'Кире на четверг сдать старые аккумуляторы в утилизацию',
    answers: create('Сдать старые аккумуляторы в утилизацию', {
      assignee_name: 'Кира Зимина',
      due_date: dayIn(daysTo(THURSDAY)),
    }),
    rows: {
      '+task Сдать старые аккумуляторы в утилизацию': { people: 'Кира Зимина', due: due(daysTo(THURSDAY)) },
    },
  },
  {
    said: 'скока шлейфов осталось',
    answers: say('Шлейфов зарядки осталось 12.'),
    reads: /осталось 12/,
  },
  {
    said: 'с карты в кассу переложила 7000',
    answers: call([
      'TRANSFER_MONEY',
      ({ ref }) => ({ from_asset_id: ref('Карта'), to_asset_id: ref('Касса'), quantity_change: 7000 }),
    ]),
    rows: {
      '+consumed Карта': { amount: 7000 },
      '+received Касса': { amount: 7000 },
      Карта: { quantity: 57_000 },
      Касса: { quantity: 25_500 },
    },
  },
  {
    said: 'прайс готов, закрывай',
    answers: edited('Обновить прайс', { status: 'done' }),
    rows: { 'Обновить прайс': { status: 'done' } },
  },
  {
    said: 'допиши к задаче про планшет что Лариса заберет его в субботу после обеда',
    answers: call([
      'ADD_TASK_COMMENT',
      task('Позвонить Ларисе про планшет', { content: 'Лариса заберёт планшет в субботу после обеда' }),
    ]),
    rows: { '+comment Позвонить Ларисе про планшет': { text: 'Лариса заберёт планшет в субботу после обеда' } },
  },
  {
    said: 'клиент оставил полторы тысячи предоплаты наличкой',
    answers: paid('Касса', 'received', 1500, 'Предоплата'),
    rows: { '+received Касса': { amount: 1500 }, Касса: { quantity: 20_000 } },
  },
  {
    said: 'Хватит в кассе, чтобы отдать весь долг за запчасти?',
    answers: say('Нет: в кассе 18 500 ₽, а долг 27 000 ₽. Не хватает 8 500 ₽.'),
    reads: /Не хватает 8.500/,
  },
];

/**
 * Where answers is an array, its entries are successive attempts, and rows describe the outcome
 * the phrase asks for, not the effect of the first attempt. For 20 more covers, setting the
 * quantity to 20 would lose the 40 in stock, so the second attempt records a receipt and 60 is
 * expected. The glue case is the reverse: 2 is a recount, so it ends at 2, not 4 + 2. A single
 * flawed answer has to reach the expected rows unaided: '3 шт' with a name in place of an id must
 * still issue 3 and leave 12 - 3 = 9.
 */
const SLIPS: RequestCase[] = [
  {
    said: 'привезли еще 20 чехлов',
    answers: [
      call(['UPDATE_ASSET_DRAFT', item('Чехол силиконовый', { quantity: 20 })]),
      moved('Чехол силиконовый', 'received', 20),
    ],
    rows: { '+received Чехол силиконовый': { amount: 20 }, 'Чехол силиконовый': { quantity: 60 } },
  },
  {
    said: 'телефон Громова ставь критичным, он уже звонил',
    answers: [
      edited('Починить телефон Громова', { ...EMPTY_TASK, priority: 'critical', status: '' }),
      edited('Починить телефон Громова', { priority: 'critical' }),
    ],
    rows: { 'Починить телефон Громова': { priority: 'critical' } },
  },
  {
    said: 'выдай Руслану 3 шлейфа',
    answers: call([
      'CREATE_INVENTORY_EVENT_DRAFT',
      { event_type: 'issued', quantity_change: '3 шт', asset_id: 'Шлейф зарядки', target_location: 'Руслан' },
    ]),
    rows: { '+issued Шлейф зарядки': { amount: 3 }, 'Шлейф зарядки': { quantity: 9 } },
  },
  {
    said: 'запиши в дела купить термопасту',
    answers: [
      written(
        () =>
          'Добавляю задачу.\n```json\n{\n  "name": "CREATE_TASK_DRAFT",\n  "parameters": {\n    "title": "Купить термопасту"\n  }\n}\n```',
      ),
      create('Купить термопасту'),
    ],
    rows: { '+task Купить термопасту': {} },
  },
  {
    said: 'кинь 5 тыщ с карты в кассу',
    answers: [
      moved('Карта', 'transferred', 5000, { source_location: 'Карта', target_location: 'Касса' }),
      call([
        'TRANSFER_MONEY',
        ({ ref }) => ({ from_asset_id: ref('Карта'), to_asset_id: ref('Касса'), quantity_change: 5000 }),
      ]),
    ],
    rows: {
      '+consumed Карта': { amount: 5000 },
      '+received Касса': { amount: 5000 },
      Карта: { quantity: 59_000 },
      Касса: { quantity: 23_500 },
    },
  },
  {
    said: 'заказ дисплеев давай на пятницу',
    answers: call(['UPDATE_TASK_DRAFT', { title_match: 'заказ дисплеев', due_date: 'пятница', assignee_name: '' }]),
    rows: { 'Заказать дисплеи': { due: due(daysTo(FRIDAY)) } },
  },
  {
    said: 'два защитных стекла разбили, минусани',
    answers: [
      call([
        'CREATE_INVENTORY_EVENT_DRAFT',
        { event_type: 'written_off', quantity_change: -2, asset_name: 'защитные стекла', note: 'разбили' },
      ]),
      moved('Стекло защитное', 'written_off', 2, { note: 'разбили' }),
    ],
    rows: { '+written_off Стекло защитное': { amount: 2 }, 'Стекло защитное': { quantity: 53 } },
  },
  {
    said: 'новый товар на витрину: кабель зарядки, 15 штук',
    answers: [
      call([
        'CREATE_ASSET_DRAFT',
        { name: 'Кабель зарядки', category: '', quantity: '15', unit: 'шт', section_id: 'Витрина', min_quantity: 0 },
      ]),
      call(['CREATE_ASSET_DRAFT', { name: 'Кабель зарядки', quantity: 15, unit: 'шт', section_name: 'Витрина' }]),
    ],
    rows: { '+item Кабель зарядки': { quantity: 15, shelf: 'Витрина' } },
  },
  {
    said: 'Что там с вывеской?',
    answers: say('Вывеска пока не настроена: не горит правая половина. Задача поручена Петру Соколову.'),
    reads: /поручена Петру/,
  },
  {
    said: 'взяли за ремонт 2500 наличными',
    answers: [
      call([
        'CREATE_INVENTORY_EVENT_DRAFT',
        { event_type: 'received', quantity_change: '2 500 руб.', asset_name: 'касса', note: 'ремонт', asset_ref: '' },
      ]),
      paid('Касса', 'received', 2500, 'ремонт'),
    ],
    rows: { '+received Касса': { amount: 2500 }, Касса: { quantity: 21_000 } },
  },
  {
    said: 'у прайса срок убери',
    answers: [
      edited('Обновить прайс', { due_date: null }),
      call(['UPDATE_TASK_DRAFT', task('Обновить прайс', without('UPDATE_TASK_DRAFT', 'due_date'))]),
    ],
    rows: { 'Обновить прайс': { due: null } },
  },
  {
    said: 'погасили 7000 поставщику с карты',
    answers: call([
      'PAY_DEBT',
      { quantity_change: '7000', debt_asset_id: 'Долг поставщику запчастей', cash_asset_id: 'Карта', note: '' },
    ]),
    rows: {
      '+consumed Карта': { amount: 7000 },
      '+consumed Долг поставщику запчастей': { amount: 7000 },
      Карта: { quantity: 57_000 },
      'Долг поставщику запчастей': { quantity: 20_000 },
    },
  },
  {
    said: 'напомни мне завтра в 11 пересчитать кассу',
    answers: [
      create('Пересчитать кассу', { assignee_name: 'я', due_date: 'завтра 11:00' }),
      create('Пересчитать кассу', { assignee_name: 'Анна Крылова', due_date: `${dayIn(1)}T11:00` }),
    ],
    rows: { '+task Пересчитать кассу': { people: 'Анна Крылова', due: `${dayIn(1)} 08:00` } },
  },
  {
    said: 'телефон Громова сделан, поменяли разъем. закрой',
    answers: [
      call(
        ['UPDATE_TASK_DRAFT', task('Починить телефон Громова', { status: 'done' })],
        ['ADD_TASK_COMMENT', { title_match: 'телефон Громова', content: 'Поменяли разъём' }],
      ),
      call(
        ['ADD_TASK_COMMENT', task('Починить телефон Громова', { content: 'Поменяли разъём' })],
        ['UPDATE_TASK_DRAFT', task('Починить телефон Громова', { status: 'done' })],
      ),
    ],
    rows: {
      '+comment Починить телефон Громова': { text: 'Поменяли разъём' },
      'Починить телефон Громова': { status: 'done' },
    },
  },
  {
    said: 'вывеску пусть Руслан делает вместо Петра',
    answers: call([
      'UPDATE_TASK_ASSIGNEES',
      task('Настроить вывеску', { assignee_names: 'Руслан Ахметов', mode: 'add' }),
    ]),
    rows: { 'Настроить вывеску': { people: 'Руслан Ахметов', status: 'todo' } },
  },
  {
    said: 'сотри задачу про Ларису',
    answers: [
      call(['ARCHIVE_TASKS_BATCH', ({ ref }) => ({ ids: [ref('Позвонить Ларисе про планшет')], all: true })]),
      call(['ARCHIVE_TASKS_BATCH', ({ ref }) => ({ ids: [ref('Позвонить Ларисе про планшет')] })]),
    ],
    rows: { 'Позвонить Ларисе про планшет': null },
  },
  {
    said: 'клея для рамок на самом деле 2, поправь',
    answers: [
      moved('Клей для рамок', 'received', 2, { note: 'исправление' }),
      call(['UPDATE_ASSET_DRAFT', item('Клей для рамок', { quantity: 2 })]),
    ],
    rows: { 'Клей для рамок': { quantity: 2 } },
  },
  {
    said: 'Кира заболела, заказ дисплеев отдай Петру',
    answers: written(
      ({ ref }) =>
        `<tool_call>\n{"name": "UPDATE_TASK_DRAFT", "arguments": {"id": "${ref('Заказать дисплеи')}", "assignee_name": "Пётр"}}\n</tool_call>`,
    ),
    rows: { 'Заказать дисплеи': { people: 'Пётр Соколов', status: 'todo' } },
  },
  {
    said: 'запомни: Ларисе звонить только после шести',
    answers: [
      written(() => 'REMEMBER_FACT(title="Ларисе звонить только после шести")'),
      call(['REMEMBER_FACT', { title: 'Ларисе звонить только после шести' }]),
    ],
    rows: { '+fact Ларисе звонить только после шести': {} },
  },
  {
    said: 'накладная пришла: дисплей а14 5 шт, камера а14 4 шт',
    answers: [
      call(
        ['CREATE_INVENTORY_EVENT_DRAFT', movement('Дисплей А14', 'received', 5)],
        ['CREATE_ASSET_DRAFT', { name: 'Камера А14', quantity: 0, unit: 'шт' }],
      ),
      call(
        ['CREATE_INVENTORY_EVENT_DRAFT', movement('Дисплей А14', 'received', 5)],
        ['CREATE_ASSET_DRAFT', { name: 'Камера А14', quantity: 4, unit: 'шт' }],
      ),
    ],
    rows: {
      '+received Дисплей А14': { amount: 5 },
      'Дисплей А14': { quantity: 8 },
      '+item Камера А14': { quantity: 4 },
    },
  },
];

/**
 * Totals in both lists are counted from the seed, not from the case before. Касса is expected at
 * 25 500 after the 7000 transfer, at 20 000 after the 1500 prepayment, at 23 500 after the 5000
 * transfer and at 21 000 after the 2500 repair, each time starting from 18 500. The cases
 * therefore need a fresh space apiece, and running two against the same one would break the later
 * balance. In return they can be reordered or removed without recalculating the others. The three
 * constants are private to the module, so this object is the one way to reach them.
 */
export const PHONE_REPAIR: Place = { space: SPACE, requests: REQUESTS, slips: SLIPS };
