/*
 * Holds the data for playing a courier service against scripted model answers: a starting stock,
 * money and task list, and cases that say something in Russian, give the model's replies and state
 * what must come out. A case is judged by rows, the records that should differ afterwards, or by
 * reads, a pattern for the text the person gets. In rows a key with a plus names a new record, a
 * bare name an existing one, and null one that is gone. The cases start from the same figures and
 * do not build on one another.
 */
import { dayIn } from '../company.ts';
import { call, say } from '../playedModel.ts';
import { daysTo, due, FRIDAY, MONDAY, type RequestCase, WEDNESDAY } from '../requestCase.ts';
import type { Place, Space } from '../space.ts';
import { create, edited, heard, money, moved, movement, paid, task } from '../usualAnswers.ts';
import { EMPTY_TASK, written } from '../weakSlips.ts';

/**
 * Goods are name, quantity, unit and shelf, with optional extras, and the shelves they name are
 * those listed above them. Account figures already include the moves: 2000 spent from Карта is
 * expected to leave 72000, which is 74000 less 2000 and not also less 2300. The fuel moves sit on
 * different accounts and differ in the capital of Бензин, so the total of 4000 (2300 + 1700) needs
 * both, while 500 for parking stays out. The high priority on the notary task matters to the case
 * that closes it. A task with undefined has no assignee.
 */
const SPACE: Space = {
  staff: ['Руслан Юсупов', 'Дина Котова', 'Павел Сомов'],
  shelves: ['Гараж', 'Офис'],
  goods: [
    ['Самокат', 6, 'шт', 'Гараж', { category: 'tool' }],
    ['Термосумка', 14, 'шт', 'Офис', { category: 'tool' }],
    ['Пакеты курьерские', 900, 'шт', 'Офис', { min_quantity: 200 }],
    ['Коробки малые', 150, 'шт', 'Офис'],
    ['Коробки большие', 60, 'шт', 'Офис'],
    ['Скотч', 40, 'рулон', 'Офис'],
    ['Дождевик', 10, 'шт', 'Офис'],
    ['Масло моторное', 9, 'л', 'Гараж'],
    ['Омывайка', 25, 'л', 'Гараж'],
  ],
  accounts: { Касса: 26_000, Карта: 74_000 },
  debts: { 'Долг автосервису': 18_000 },
  moves: [
    ['Карта', 'consumed', 2300, { note: 'Бензин, Руслан' }],
    ['Касса', 'consumed', 1700, { note: 'бензин для «Ларгуса»' }],
    ['Карта', 'consumed', 500, { note: 'Парковка' }],
  ],
  tasks: [
    ['Отвезти документы нотариусу', 'Руслан Юсупов', { priority: 'high', dueIn: 0 }],
    ['Забрать посылки на Садовой', 'Павел Сомов', { dueIn: 0, steps: ['Садовая, 5', 'Садовая, 18'] }],
    ['Поменять резину', 'Руслан Юсупов', { dueIn: 3 }],
    ['Найти курьера на выходные', 'Дина Котова', { dueIn: 4, description: 'С личной машиной' }],
    ['Сдать отчёт аптеке', 'Анна Крылова', { dueIn: 9 }],
    ['Купить зарядку для самокатов', undefined],
  ],
  documents: {
    Тарифы: '<p>По городу 350 ₽, за город 700 ₽.</p>',
    'Памятка курьеру': '<p>Позвонить за 15 минут. Взять подпись.</p>',
  },
};

const REQUESTS: RequestCase[] = [
  {
    said: 'руслан взял дождевик',
    answers: moved('Дождевик', 'issued', 1, { target_location: 'Руслан Юсупов' }),
    rows: { '+issued Дождевик': { amount: 1, to: 'Руслан Юсупов' }, Дождевик: { quantity: 9 } },
  },
  {
    said: 'резину перекинь на Павла',
    answers: edited('Поменять резину', { assignee_name: 'Павел Сомов' }),
    rows: { 'Поменять резину': { people: 'Павел Сомов', status: 'todo' } },
  },
  {
    said: 'за бензин сколько вышло?',
    answers: [
      call(['QUERY_WORKSPACE', { entity: 'inventory_events', operation: 'sum', domain: 'money', search: 'бензин' }]),
      heard(/2[\s,]?300/, 'За бензин вышло 4000 ₽.', say('За бензин ничего не платили.')),
    ],
    reads: /(?<!\d)4[\s,]?000(?!\d)/,
  },
  {
    said: 'зарядку для самокатов купили',
    answers: edited('Купить зарядку для самокатов', { status: 'done' }),
    rows: { 'Купить зарядку для самокатов': { status: 'done' } },
  },
  {
    said: 'заправили ларгус на 2000 с карты',
    answers: paid('Карта', 'issued', 2000, '[Статья: Топливо] Заправка «Ларгуса»'),
    rows: { '+issued Карта': { amount: 2000 }, Карта: { quantity: 72_000 } },
  },
  {
    said: 'добавь в памятку курьеру: не оставлять посылку у двери',
    answers: call([
      'UPDATE_DOCUMENT_DRAFT',
      task('Памятка курьеру', {
        content: '<p>Позвонить за 15 минут. Взять подпись. Не оставлять посылку у двери.</p>',
      }),
    ]),
    rows: {
      'Памятка курьеру': { text: '<p>Позвонить за 15 минут. Взять подпись. Не оставлять посылку у двери.</p>' },
    },
  },
  {
    said: 'больших коробок хватит на 75 заказов?',
    answers: say('Нет: больших коробок 60, не хватает 15.'),
    reads: /не хватает 15/,
  },
  {
    said: 'каждый понедельник Дине сверять остатки',
    answers: create('Сверять остатки', {
      assignee_name: 'Дина Котова',
      due_date: dayIn(daysTo(MONDAY)),
      repeat_rule: { frequency: 'weekly', interval: 1 },
    }),
    rows: { '+task Сверять остатки': { people: 'Дина Котова', due: due(daysTo(MONDAY)), repeat: 'weekly' } },
  },
];

/**
 * Scripted answers here go wrong in form or meaning, often with a right one next in the array, and
 * rows tell them apart. Issuing 6 rolls of tape would leave 34 of 40, not the counted 6; setting
 * small boxes to 120 hits the total but is not the expected issue. A lone odd call, such as '8
 * 000' with empty ids, is expected to work as it stands: 74000 - 8000 = 66000. The tape message
 * followed by raincoats must store the tape once, giving 60, not 80. The reminder sends 15:00 and
 * expects 12:00 in the row.
 */
const SLIPS: RequestCase[] = [
  {
    said: 'пакетов курьерских привезли 500',
    answers: [say('Записала приход: пакеты курьерские, 500 шт.'), moved('Пакеты курьерские', 'received', 500)],
    rows: { '+received Пакеты курьерские': { amount: 500 }, 'Пакеты курьерские': { quantity: 1400 } },
  },
  {
    said: 'Паше на сегодня: забрать посылку с Мира, 3',
    answers: [
      create('Забрать посылку с Мира, 3', { assignee_name: 'Паша', due_date: 'сегодня' }),
      create('Забрать посылку с Мира, 3', { assignee_name: 'Павел Сомов', due_date: dayIn(0) }),
    ],
    rows: { '+task Забрать посылку с Мира, 3': { people: 'Павел Сомов', due: due(0) } },
  },
  {
    // An important task waits for its conclusion.
    said: 'документы нотариусу отвезли',
    answers: edited('Отвезти документы нотариусу', { status: 'done' }),
    reads: /Чем закончилась/,
  },
  {
    said: 'масла моторного полтора литра ушло в ларгус',
    answers: [
      call([
        'CREATE_INVENTORY_EVENT_DRAFT',
        { event_type: 'issued', quantity_change: '1,5', asset_id: 'Масло моторное', target_location: 'Ларгус' },
      ]),
      moved('Масло моторное', 'issued', 1.5, { target_location: 'Ларгус' }),
    ],
    rows: { '+issued Масло моторное': { amount: 1.5 }, 'Масло моторное': { quantity: 7.5 } },
  },
  {
    said: 'закинь на карту 4000 из кассы',
    answers: [
      call([
        'TRANSFER_MONEY',
        ({ ref }) => ({ from_asset_id: ref('Карта'), to_asset_id: ref('Касса'), quantity_change: 4000 }),
      ]),
      call([
        'TRANSFER_MONEY',
        ({ ref }) => ({ from_asset_id: ref('Касса'), to_asset_id: ref('Карта'), quantity_change: 4000 }),
      ]),
    ],
    rows: {
      '+consumed Касса': { amount: 4000 },
      '+received Карта': { amount: 4000 },
      Касса: { quantity: 22_000 },
      Карта: { quantity: 78_000 },
    },
  },
  {
    said: 'автосервису вернули 8 тысяч с карты',
    answers: call([
      'PAY_DEBT',
      {
        quantity_change: '8 000',
        debt_asset_id: '',
        debt_name: 'автосервис',
        cash_asset_id: '',
        cash_name: 'карта',
        note: '',
      },
    ]),
    rows: {
      '+consumed Карта': { amount: 8000 },
      '+consumed Долг автосервису': { amount: 8000 },
      Карта: { quantity: 66_000 },
      'Долг автосервису': { quantity: 10_000 },
    },
  },
  {
    said: 'скотч пересчитали, осталось 6 рулонов',
    answers: [
      moved('Скотч', 'issued', 6, { note: 'пересчёт' }),
      call(['UPDATE_ASSET_DRAFT', ({ ref }) => ({ id: ref('Скотч'), quantity: 6 })]),
    ],
    rows: { Скотч: { quantity: 6 } },
  },
  {
    said: 'пришли коробки: малых 100, больших 50',
    answers: [
      call([
        'CREATE_INVENTORY_EVENT_DRAFT',
        {
          event_type: 'received',
          items: [
            { asset_name: 'Коробки малые', quantity: 100 },
            { asset_name: 'Коробки большие', quantity: 50 },
          ],
        },
      ]),
      call(
        ['CREATE_INVENTORY_EVENT_DRAFT', movement('Коробки малые', 'received', 100)],
        ['CREATE_INVENTORY_EVENT_DRAFT', movement('Коробки большие', 'received', 50)],
      ),
    ],
    rows: {
      '+received Коробки малые': { amount: 100 },
      '+received Коробки большие': { amount: 50 },
      'Коробки малые': { quantity: 250 },
      'Коробки большие': { quantity: 110 },
    },
  },
  {
    said: 'омывайки 5 литров залили',
    answers: written(
      ({ ref }) =>
        `Записываю расход.\n<tool_call>\n{"name": "CREATE_INVENTORY_EVENT_DRAFT", "arguments": {"event_type": "consumed", "quantity_change": 5, "asset_id": "${ref('Омывайка')}"}}\n</tool_call>`,
    ),
    rows: { '+consumed Омывайка': { amount: 5 }, Омывайка: { quantity: 20 } },
  },
  {
    said: 'по курьеру на выходные запиши: звонил Артём, согласен',
    answers: [
      call(['ADD_TASK_COMMENT', { title: 'Найти курьера на выходные', content: 'Звонил Артём, согласен' }]),
      call(['ADD_TASK_COMMENT', task('Найти курьера на выходные', { content: 'Звонил Артём, согласен' })]),
    ],
    rows: { '+comment Найти курьера на выходные': { text: 'Звонил Артём, согласен' } },
  },
  {
    said: ['скотча пришло 20 рулонов', 'и дождевиков 4'],
    answers: [
      moved('Скотч', 'received', 20),
      call(
        ['CREATE_INVENTORY_EVENT_DRAFT', movement('Скотч', 'received', 20)],
        ['CREATE_INVENTORY_EVENT_DRAFT', movement('Дождевик', 'received', 4)],
      ),
      moved('Дождевик', 'received', 4),
    ],
    rows: {
      '+received Скотч': { amount: 20 },
      '+received Дождевик': { amount: 4 },
      Скотч: { quantity: 60 },
      Дождевик: { quantity: 14 },
    },
  },
  {
    said: 'кому поручен отчет аптеке?',
    answers: say('Отчёт аптеке поручен Анне Крыловой.'),
    reads: /поручен Анне Крыловой/,
  },
  {
    said: 'удали все задачи кроме отчёта аптеке',
    answers: [
      call(['ARCHIVE_TASKS_BATCH', { all: true }]),
      call([
        'ARCHIVE_TASKS_BATCH',
        ({ ref }) => ({
          ids: [
            ref('Отвезти документы нотариусу'),
            ref('Забрать посылки на Садовой'),
            ref('Поменять резину'),
            ref('Найти курьера на выходные'),
            ref('Купить зарядку для самокатов'),
          ],
        }),
      ]),
    ],
    rows: {
      'Отвезти документы нотариусу': null,
      'Забрать посылки на Садовой': null,
      'Поменять резину': null,
      'Найти курьера на выходные': null,
      'Купить зарядку для самокатов': null,
    },
  },
  {
    said: 'тариф за город теперь 800',
    answers: call([
      'UPDATE_DOCUMENT_DRAFT',
      task('Тарифы', {
        title: '',
        subtitle: '',
        content: '<p>По городу 350 ₽, за город 800 ₽.</p>',
        format: '',
        parent_id: '',
        parent_title: '',
      }),
    ]),
    rows: { Тарифы: { text: '<p>По городу 350 ₽, за город 800 ₽.</p>' } },
  },
  {
    said: 'дине дай только смотреть',
    answers: call([
      'UPDATE_TEAM_ACCESS',
      { member_name: 'Дина', can_edit: 'false', visible_tabs: [], mode: 'replace' },
    ]),
    rows: { 'Дина Котова': { edits: false } },
  },
  {
    said: 'термосумок докупили 4',
    answers: [
      call(['CREATE_ASSET_DRAFT', { name: 'Термосумки', category: 'tool', quantity: 4, unit: 'шт' }]),
      moved('Термосумка', 'received', 4),
    ],
    rows: { '+received Термосумка': { amount: 4 }, Термосумка: { quantity: 18 } },
  },
  {
    said: 'резину поменяли, 6 тысяч с карты',
    answers: call(
      ['UPDATE_TASK_DRAFT', task('Поменять резину', { ...EMPTY_TASK, status: 'done' })],
      ['CREATE_INVENTORY_EVENT_DRAFT', money('Карта', 'issued', 6000, 'Замена резины')],
    ),
    rows: { 'Поменять резину': { status: 'done' }, '+issued Карта': { amount: 6000 }, Карта: { quantity: 68_000 } },
  },
  {
    said: 'напомни мне в среду в 15 позвонить в аптеку',
    answers: call([
      'CREATE_TASK_DRAFT',
      ({ ref }) => ({
        title: 'Позвонить в аптеку',
        due_date: `${dayIn(daysTo(WEDNESDAY))} 15:00`,
        assignee_name: ref('Анна Крылова'),
      }),
    ]),
    rows: {
      '+task Позвонить в аптеку': { people: 'Анна Крылова', due: `${dayIn(daysTo(WEDNESDAY))} 12:00` },
    },
  },
  {
    said: 'дина взяла 30 малых коробок',
    answers: [
      call(['UPDATE_ASSETS_BATCH', ({ ref }) => ({ items: [{ id: ref('Коробки малые'), quantity: 120 }] })]),
      moved('Коробки малые', 'issued', 30, { target_location: 'Дина Котова' }),
    ],
    rows: { '+issued Коробки малые': { amount: 30 }, 'Коробки малые': { quantity: 120 } },
  },
  {
    said: 'отчёт аптеке перенеси на пятницу',
    answers: [
      // A weekday counted one day short.
      edited('Сдать отчёт аптеке', { due_date: dayIn(daysTo(FRIDAY) - 1) }),
      edited('Сдать отчёт аптеке', { due_date: dayIn(daysTo(FRIDAY)) }),
    ],
    rows: { 'Сдать отчёт аптеке': { due: due(daysTo(FRIDAY)) } },
  },
];

/**
 * The constants above are private to the module, so this object is the one way to reach them.
 * Cases point at goods, accounts, tasks and people by name as plain text, and the compiler does
 * not link those strings to SPACE: a renamed record has to be renamed in both lists as well, in
 * the answers and in the row keys. The same goes for amounts. Raising Скотч from 40 to 50 would
 * turn the expected 60 after a delivery of 20 into 70, and starting big boxes at 80 would leave
 * nothing short for 75 orders.
 */
export const COURIERS: Place = { space: SPACE, requests: REQUESTS, slips: SLIPS };
