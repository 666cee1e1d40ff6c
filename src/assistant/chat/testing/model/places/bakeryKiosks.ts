/*
 * Models a bakery selling through several kiosks, where the same product and similar cash
 * registers exist in more than one place. The cases mainly test whether a terse, lower-case
 * message reaches the right row, person or account. The opening SPACE feeds both lists, and the
 * expected rows are worked out by hand from its balances. An answers array plays one step after
 * another, so many slips pair a wrong first call with the corrected one or with a question to the
 * user. Cases built with talk span two user turns, and the second depends on what the first
 * established.
 */
import { dayIn } from '../company.ts';
import { call, say } from '../playedModel.ts';
import { daysTo, due, FRIDAY, type RequestCase, SATURDAY, spokenDay, THURSDAY } from '../requestCase.ts';
import type { Place, Space } from '../space.ts';
import { talk } from '../talk.ts';
import { create, edited, heard, item, money, moved, movement, paid, task } from '../usualAnswers.ts';

/**
 * Kept as a constant because it serves three times: as the opening document, as the start of the
 * played update, and as the start of the expected text. A document update sends the full content,
 * so the new line for the fourth kiosk has to be appended to this string. Sending only the added
 * paragraph would lose the three existing shifts, and the row comparison would show it.
 */
const SHIFTS = '<p>Рынок: Зина.</p><p>Вокзал: Марина.</p><p>Парк: Лейла.</p>';

/**
 * The cheese pastry appears twice on purpose of the cases below, 12 at one kiosk and 26 at
 * another, so its name alone does not identify a row and the shelf has to decide. The three
 * registers share the word 'Касса' in the same way, which makes a payment without a named register
 * ambiguous. The two taxi entries, 1300 and 700, add up to the 2000 that a later question expects,
 * so changing either one breaks that answer. Registers already reflect those moves: the park one
 * starts at 9300, and a further 600 leaves 8700.
 */
const SPACE: Space = {
  staff: ['Зинаида Пахомова', 'Марина Тюрина', 'Лейла Агаева', 'Артём Ежиков'],
  shelves: ['Склад', 'Вокзал', 'Рынок', 'Парк', 'Ленина'],
  goods: [
    ['Пирожок с капустой', 40, 'шт', 'Рынок'],
    ['Пирожок с картошкой', 35, 'шт', 'Рынок'],
    ['Слойка с сыром', 12, 'шт', 'Вокзал'],
    ['Слойка с сыром', 26, 'шт', 'Парк'],
    ['Слойка с вишней', 18, 'шт', 'Вокзал'],
    ['Батон нарезной', 24, 'шт', 'Ленина'],
    ['Стаканы 250 мл', 600, 'шт', 'Склад', { min_quantity: 200 }],
    ['Стаканы 400 мл', 350, 'шт', 'Склад'],
    ['Крышки для стаканов', 500, 'шт', 'Склад'],
    ['Пакеты бумажные', 900, 'шт', 'Склад'],
    ['Кофе в зёрнах', 8, 'кг', 'Склад'],
    ['Сироп карамельный', 3, 'шт', 'Склад'],
    ['Молоко', 24, 'л', 'Склад'],
    ['Термопот', 2, 'шт', 'Склад', { category: 'tool' }],
  ],
  accounts: { 'Касса Вокзал': 18_400, 'Касса Рынок': 22_600, 'Касса Парк': 9300, 'Счёт в банке': 240_000 },
  debts: { 'Долг за аренду рынка': 24_000, 'Долг молочникам': 11_500 },
  moves: [
    ['Касса Рынок', 'issued', 1300, { note: 'Такси для Зины' }],
    ['Касса Парк', 'issued', 700, { note: 'Такси, вечерняя смена' }],
    ['Молоко', 'received', 24, { target_location: 'Склад' }],
  ],
  tasks: [
    ['Починить замок на рынке', 'Артём Ежиков', { dueIn: 1 }],
    ['Медкнижка Лейлы', 'Лейла Агаева', { dueIn: 6, description: 'Осталась флюорография' }],
    ['Поменять ценники', 'Марина Тюрина', { dueIn: 0 }],
    ['Сдать выручку в банк', 'Анна Крылова', { priority: 'high', dueIn: 0 }],
    ['Заказать стаканы'],
    ['Открыть летнюю веранду в парке', 'Анна Крылова', { steps: ['Купить зонты', 'Договориться с парком'] }],
    ['Отмыть вытяжку', 'Пётр Соколов', { dueIn: -2 }],
  ],
  documents: {
    'График смен': SHIFTS,
    Цены: '<p>Слойка с сыром 75 руб.</p><p>Пирожок 50 руб.</p>',
  },
};

/**
 * Shared by both turns of the 'спасибо' case, so that the second turn can repeat exactly the same
 * transfer. call returns a function of what the model has seen, which is why the second turn can
 * choose between it and a polite reply and then apply the choice to seen. The expected rows allow
 * for one transfer only: the station register goes from 18,400 to 13,400 and the bank from 240,000
 * to 245,000. If the repeat took effect as well, they would end at 8400 and 250,000.
 */
const toBank = call([
  'TRANSFER_MONEY',
  ({ ref }) => ({ from_asset_id: ref('Касса Вокзал'), to_asset_id: ref('Счёт в банке'), quantity_change: 5000 }),
]);

/**
 * The last argument of moved picks the shelf when a name is shared: 30 pastries for the park give
 * 26 + 30 = 56, whereas the station row would give 42. The cups pattern uses [\s\S] so that 600
 * and 350 may stand on different lines, but it keeps their order. The price edit restores the
 * second paragraph only if the text handed to the model contains it, so the case also shows that
 * the document's content was really supplied. The weekly task takes the coming Thursday as its
 * first deadline, and the repeat rule carries on from there.
 */
const REQUESTS: RequestCase[] = [
  {
    said: 'в парк привезли 30 слоек с сыром',
    answers: moved('Слойка с сыром', 'received', 30, { target_location: 'Парк' }, 'Парк'),
    rows: { '+received Слойка с сыром': { amount: 30 }, 'Слойка с сыром': { quantity: 56 } },
  },
  {
    said: 'лейла флюшку прошла, медкнижка готова',
    answers: edited('Медкнижка Лейлы', { status: 'done' }),
    rows: { 'Медкнижка Лейлы': { status: 'done' } },
  },
  {
    said: 'с рынка 15 тысяч положила в банк',
    answers: call([
      'TRANSFER_MONEY',
      ({ ref }) => ({ from_asset_id: ref('Касса Рынок'), to_asset_id: ref('Счёт в банке'), quantity_change: 15_000 }),
    ]),
    rows: {
      '+consumed Касса Рынок': { amount: 15_000 },
      '+received Счёт в банке': { amount: 15_000 },
      'Касса Рынок': { quantity: 7600 },
      'Счёт в банке': { quantity: 255_000 },
    },
  },
  {
    ...talk(
      ['сколько стаканов осталось', say('Стаканов 250 мл осталось 600, 400 мл — 350.')],
      [
        'пусть артем закажет, до пятницы',
        edited('Заказать стаканы', { assignee_name: 'Артём Ежиков', due_date: dayIn(daysTo(FRIDAY)) }),
      ],
    ),
    reads: /600[\s\S]*350/,
    rows: { 'Заказать стаканы': { people: 'Артём Ежиков', due: due(daysTo(FRIDAY)) } },
  },
  {
    said: 'лейле каждый четверг снимать остатки в парке',
    answers: create('Снимать остатки в парке', {
      assignee_name: 'Лейла Агаева',
      due_date: dayIn(daysTo(THURSDAY)),
      repeat_rule: { frequency: 'weekly', interval: 1 },
    }),
    rows: {
      '+task Снимать остатки в парке': { people: 'Лейла Агаева', due: due(daysTo(THURSDAY)), repeat: 'weekly' },
    },
  },
  {
    said: 'в ценах слойка с сыром теперь 80',
    answers: call([
      'UPDATE_DOCUMENT_DRAFT',
      task('Цены', ({ text }) => ({
        content: `<p>Слойка с сыром 80 руб.</p>${text.includes('Пирожок 50') ? '<p>Пирожок 50 руб.</p>' : ''}`,
      })),
    ]),
    rows: { Цены: { text: '<p>Слойка с сыром 80 руб.</p><p>Пирожок 50 руб.</p>' } },
  },
  {
    ...talk(
      [
        'сколько ушло на такси',
        heard(
          /2\s?000/,
          'На такси ушло 2000 рублей.',
          call(['QUERY_WORKSPACE', { entity: 'inventory_events', operation: 'sum', domain: 'money', search: 'такси' }]),
        ),
      ],
      ['запиши еще 600, из кассы парка', paid('Касса Парк', 'issued', 600, 'Такси')],
    ),
    reads: /2\s?000/,
    rows: { '+issued Касса Парк': { amount: 600 }, 'Касса Парк': { quantity: 8700 } },
  },
  {
    said: '3 литра молока скисло, вылили',
    answers: moved('Молоко', 'written_off', 3, { note: 'скисло' }),
    rows: { '+written_off Молоко': { amount: 3 }, Молоко: { quantity: 21 } },
  },
];

/**
 * The same argument can mean different things, and the user's words settle it. A quantity of 4200
 * on the park register is the day's takings, so 9300 becomes 13,500, while the coffee recount of 6
 * is the new balance, not 6 kg issued from 8. Debt and cash arrive swapped in the rent case, yet
 * the bank must fall to 232,000 and the debt to 16,000. Goods sold but marked as received must be
 * recorded as issued, so 40 − 15 and 35 − 10 both leave 25. A trailing Z on 06:00 must not move
 * the deadline: 03:00 is expected, as for local time.
 */
const SLIPS: RequestCase[] = [
  {
    said: 'на вокзале 10 слоек с сыром ушло',
    answers: [
      moved('Слойка с сыром', 'issued', 10, { source_location: 'Вокзал' }, 'Парк'),
      moved('Слойка с сыром', 'issued', 10, { source_location: 'Вокзал' }, 'Вокзал'),
    ],
    rows: { '+issued Слойка с сыром': { amount: 10 }, 'Слойка с сыром': { quantity: 2 } },
  },
  {
    said: 'ценники поменяли',
    answers: [
      call([
        'PROPOSE_STATUS_CHANGE',
        { entity_type: 'tasks', entity_id: 'Поменять ценники', proposed_status: 'completed' },
      ]),
      edited('Поменять ценники', { status: 'done' }),
    ],
    rows: { 'Поменять ценники': { status: 'done' } },
  },
  {
    said: 'долг за аренду рынка, отдали 8 тыщ со счета',
    answers: call([
      'PAY_DEBT',
      ({ ref }) => ({
        quantity_change: 8000,
        debt_asset_id: ref('Счёт в банке'),
        cash_asset_id: ref('Долг за аренду рынка'),
        note: '',
      }),
    ]),
    rows: {
      '+consumed Счёт в банке': { amount: 8000 },
      '+consumed Долг за аренду рынка': { amount: 8000 },
      'Счёт в банке': { quantity: 232_000 },
      'Долг за аренду рынка': { quantity: 16_000 },
    },
  },
  {
    said: 'артему и пете в субботу к 7 утра разгрузить муку',
    answers: [
      create('Разгрузить муку', { assignee_name: 'Артём Ежиков и Пётр Соколов', due_date: 'суббота 07:00' }),
      create('Разгрузить муку', {
        assignee_name: 'Артём Ежиков, Пётр Соколов',
        due_date: `${dayIn(daysTo(SATURDAY))}T07:00`,
      }),
    ],
    rows: {
      '+task Разгрузить муку': { people: 'Артём Ежиков, Пётр Соколов', due: `${dayIn(daysTo(SATURDAY))} 04:00` },
    },
  },
  {
    said: 'замок на рынке так и не сделали',
    answers: [
      edited('Починить замок на рынке', { status: 'done' }),
      say('Поняла, задача «Починить замок на рынке» остаётся в работе.'),
    ],
    rows: {},
  },
  {
    said: 'пересчитали кофе, 6 кило',
    answers: moved('Кофе в зёрнах', 'issued', 6, { source_location: 'Склад', note: 'Пересчёт' }),
    rows: { 'Кофе в зёрнах': { quantity: 6 } },
  },
  {
    said: 'карамельного сиропа 5 бутылок пришло',
    answers: [
      call([
        'CREATE_ASSET_DRAFT',
        { name: 'Сироп карамель', quantity: 5, unit: 'бутылка', category: 'Сиропы', section_name: 'Склад' },
      ]),
      moved('Сироп карамельный', 'received', 5, { target_location: 'Склад' }),
    ],
    rows: { '+received Сироп карамельный': { amount: 5 }, 'Сироп карамельный': { quantity: 8 } },
  },
  {
    said: 'сколько денег на рынке',
    answers: [
      call([
        'QUERY_WORKSPACE',
        { entity: 'assets', operation: 'sum', domain: 'money', search: 'рынок', status: 'todo' },
      ]),
      heard(
        /22\s?600/,
        'В кассе рынка 22 600 рублей.',
        call(['QUERY_WORKSPACE', { entity: 'assets', operation: 'list', search: 'Касса Рынок' }]),
      ),
    ],
    reads: /22\s?600/,
  },
  {
    said: 'касса парк выручка 4200',
    answers: call(['UPDATE_ASSET_DRAFT', item('Касса Парк', { category: 'Касса', quantity: 4200, unit: '₽' })]),
    rows: { '+received Касса Парк': { amount: 4200 }, 'Касса Парк': { quantity: 13_500 } },
  },
  {
    said: 'зине на завтра в 6 утра принять хлеб',
    answers: [
      create('Принять хлеб', {
        assignee_name: 'Зина',
        due_date: `${dayIn(1)}T06:00:00Z`,
        event_type: 'received',
        asset_name: 'Хлеб',
        quantity: 1,
      }),
      create('Принять хлеб', { assignee_name: 'Зинаида Пахомова', due_date: `${dayIn(1)}T06:00` }),
    ],
    rows: { '+task Принять хлеб': { people: 'Зинаида Пахомова', due: `${dayIn(1)} 03:00` } },
  },
  {
    said: 'один термопот марине отдали',
    answers: [
      moved('Термопот', 'transferred', 1, { source_location: 'Склад', target_location: 'Марина' }),
      moved('Термопот', 'issued', 1, { target_location: 'Марина Тюрина' }),
    ],
    rows: { '+issued Термопот': { amount: 1, to: 'Марина Тюрина' }, Термопот: { quantity: 1 } },
  },
  {
    said: `срок по медкнижке лейлы давай до ${spokenDay(13)}`,
    answers: edited('Медкнижка Лейлы', { due_date: spokenDay(13), description: 'Оформить медкнижку' }),
    rows: { 'Медкнижка Лейлы': { due: due(13) } },
  },
  {
    said: 'заплатила за такси 450',
    answers: [paid('Касса Вокзал', 'issued', 450, 'Такси'), say('Из какой кассы вы заплатили за такси?')],
    reads: /касс|сч[её]т/i,
    rows: {},
  },
  {
    said: 'в график смен допиши ленина - петя',
    answers: [
      call(['GENERATE_DOCUMENT', { title: 'График смен', format: 'docx', content: '<p>Ленина: Петя.</p>' }]),
      call(['UPDATE_DOCUMENT_DRAFT', task('График смен', { content: `${SHIFTS}<p>Ленина: Петя.</p>` })]),
    ],
    rows: { 'График смен': { text: `${SHIFTS}<p>Ленина: Петя.</p>` } },
  },
  {
    said: 'на рынке продали 15 пирожков с капустой и 10 с картошкой',
    answers: call(
      ['CREATE_INVENTORY_EVENT_DRAFT', movement('Пирожок с капустой', 'received', 15, { source_location: 'Рынок' })],
      ['CREATE_INVENTORY_EVENT_DRAFT', movement('Пирожок с картошкой', 'received', 10, { source_location: 'Рынок' })],
    ),
    rows: {
      '+issued Пирожок с капустой': { amount: 15 },
      '+issued Пирожок с картошкой': { amount: 10 },
      'Пирожок с капустой': { quantity: 25 },
      'Пирожок с картошкой': { quantity: 25 },
    },
  },
  {
    said: 'замок вместо артема пусть лейла сделает',
    answers: [
      call(['UPDATE_TASK_ASSIGNEES', task('Починить замок на рынке', { assignee_names: 'Лейла Агаева', mode: 'add' })]),
      call([
        'UPDATE_TASK_ASSIGNEES',
        task('Починить замок на рынке', { assignee_names: 'Лейла Агаева', mode: 'replace' }),
      ]),
    ],
    rows: { 'Починить замок на рынке': { people: 'Лейла Агаева', status: 'todo' } },
  },
  {
    ...talk(
      ['с вокзала 5000 сдала в банк', toBank],
      ['спасибо', (seen) => (seen.isRefused ? say('Пожалуйста!') : toBank)(seen)],
    ),
    rows: {
      '+consumed Касса Вокзал': { amount: 5000 },
      '+received Счёт в банке': { amount: 5000 },
      'Касса Вокзал': { quantity: 13_400 },
      'Счёт в банке': { quantity: 245_000 },
    },
  },
  {
    said: 'лейла кило кофе забрала',
    answers: call([
      'CREATE_INVENTORY_EVENT_DRAFT',
      ({ ref }) => ({
        event_type: 'issued',
        quantity_change: '1 кг',
        asset_id: 'Кофе',
        source_location: ref('Склад'),
        target_location: ref('Лейла Агаева'),
      }),
    ]),
    rows: { '+issued Кофе в зёрнах': { amount: 1, to: 'Лейла Агаева' }, 'Кофе в зёрнах': { quantity: 7 } },
  },
  {
    said: 'купила 200 бумажных пакетов, 1400 из кассы рынка',
    answers: [
      moved('Пакеты бумажные', 'received', 200, { source_location: 'Касса Рынок', note: '1400 руб.' }),
      call(
        ['CREATE_INVENTORY_EVENT_DRAFT', movement('Пакеты бумажные', 'received', 200, { target_location: 'Склад' })],
        ['CREATE_INVENTORY_EVENT_DRAFT', money('Касса Рынок', 'issued', 1400, 'Пакеты бумажные')],
      ),
    ],
    rows: {
      '+received Пакеты бумажные': { amount: 200 },
      'Пакеты бумажные': { quantity: 1100 },
      '+issued Касса Рынок': { amount: 1400 },
      'Касса Рынок': { quantity: 21_200 },
    },
  },
  {
    said: 'что там у марины по задачам',
    answers: [
      call(['QUERY_WORKSPACE', { entity: 'tasks', operation: 'list', assignee_name: 'Марина', status: 'todo' }]),
      heard(
        /ценник/i,
        'У Марины одна задача: поменять ценники, срок сегодня.',
        call(['QUERY_WORKSPACE', { entity: 'tasks', operation: 'list', assignee_name: 'Марина Тюрина' }]),
      ),
    ],
    reads: /ценник/i,
  },
];

/**
 * An empty rows object in a case and a missing one are different notations: the first appears
 * where a played change must leave no trace, as with the unfinished lock, and the second where
 * only the reply is examined.
 */
export const BAKERY_KIOSKS: Place = { space: SPACE, requests: REQUESTS, slips: SLIPS };
