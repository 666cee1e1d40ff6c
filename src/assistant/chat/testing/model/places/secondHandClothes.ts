/*
 * Describes a made-up second-hand clothes shop and the exchanges played out in it, from a user's
 * request through a scripted model's answers to the records or reply that must result. Goods,
 * tills, debts and tasks are seeded once, and both case lists compute their expected figures from
 * that seed. The first list plays answers that carry out the request, the second plays ones that
 * misread it, use odd field names or invent facts, often with a corrected answer after them. When
 * said is an array, the user speaks in several turns, and a later turn can refer to what an
 * earlier one created.
 */
import { dayIn } from '../company.ts';
import { call, say } from '../playedModel.ts';
import { daysTo, due, FRIDAY, type RequestCase, WEDNESDAY } from '../requestCase.ts';
import type { Place, Space } from '../space.ts';
import { conclude, create, edited, heard, item, money, moved, movement, paid, task, without } from '../usualAnswers.ts';
import { EMPTY_ITEM, EMPTY_TASK, written } from '../weakSlips.ts';

/**
 * T-shirts are listed twice, 130 in the hall and 60 in the back room, so a name alone does not
 * identify a stock row; the shelf is needed as well. Women's and men's coats, two sneaker sizes
 * and two bag sizes likewise sit side by side and need their qualifier. The two taxi moves add up
 * to 900 + 650 = 1,550, the sum that the question about the month expects, while the 7,200 of
 * takings must stay out of it. Small bags stand at 90 under a minimum of 100, and hangers at 200
 * are well above their 50. A dueIn of -1 makes the lamp task a day overdue.
 */
const SPACE: Space = {
  staff: ['Полина Чернова', 'Игорь Мельник', 'Дарья Фролова'],
  shelves: ['Зал', 'Подсобка', 'Витрина'],
  goods: [
    ['Джинсы женские', 42, 'шт', 'Зал'],
    ['Джинсы мужские', 27, 'шт', 'Зал'],
    ['Куртки детские', 18, 'шт', 'Зал'],
    ['Пальто женские', 9, 'шт', 'Зал'],
    ['Пальто мужские', 4, 'шт', 'Зал'],
    ['Свитера', 33, 'шт', 'Зал'],
    ['Футболки', 130, 'шт', 'Зал'],
    ['Футболки', 60, 'шт', 'Подсобка'],
    ['Кроссовки 38', 3, 'пара', 'Витрина'],
    ['Кроссовки 42', 5, 'пара', 'Витрина'],
    ['Вещи на вес', 85, 'кг', 'Подсобка'],
    ['Вешалки', 200, 'шт', 'Подсобка', { min_quantity: 50 }],
    ['Пакеты большие', 350, 'шт', 'Подсобка'],
    ['Пакеты маленькие', 90, 'шт', 'Подсобка', { min_quantity: 100 }],
    ['Отпариватель', 1, 'шт', 'Подсобка', { category: 'tool' }],
  ],
  accounts: { Касса: 21_400, Терминал: 63_000, Сейф: 50_000 },
  debts: { 'Долг поставщику': 88_000, 'Аренда магазина': 35_000 },
  moves: [
    ['Касса', 'received', 7200, { note: 'Выручка' }],
    ['Касса', 'consumed', 900, { note: 'Такси' }],
    ['Касса', 'consumed', 650, { note: 'Такси' }],
  ],
  tasks: [
    ['Разобрать новый завоз', 'Полина Чернова', { dueIn: 1, steps: ['Отобрать брак', 'Отпарить', 'Ценники'] }],
    ['Распродажа пальто', 'Дарья Фролова', { priority: 'high', dueIn: 5 }],
    ['Поменять лампу в примерочной', 'Игорь Мельник', { dueIn: -1 }],
    ['Заказать пакеты', 'Дарья Фролова', { dueIn: 3, description: 'Маленьких 500, с логотипом' }],
    ['Вымыть витрину'],
  ],
  documents: {
    'Правила обмена': '<p>Меняем в течение 14 дней.</p>',
    'Скидки по дням': '<p>Вторник 20%, четверг 30%.</p>',
  },
};

/**
 * Uses the numbering of JavaScript's Date.getDay, where the week starts with Sunday as 0 and
 * Saturday is 6. It is handed to daysTo in the same way as the imported weekdays, so it has to
 * follow the numbering they use. The stocktaking case needs it: the first turn sets Friday and the
 * second moves the task to Sunday. Both the played answer and the expected due day go through
 * daysTo with this value, so a wrong number here would shift the two together and the case would
 * still agree with itself.
 */
const SUNDAY = 0;

/**
 * A sale or purchase is two movements, one for goods and one for money: two pairs of jeans take
 * stock from 27 to 25 while the terminal goes from 63,000 to 64,800. A transfer is a single call
 * yet leaves two rows, consumed on the till and received in the safe, giving 6,400 and 65,000.
 * Spending on a purchase is expected as issued instead, so the kinds are not interchangeable in
 * row keys. The stocktaking names people in one order in the answer, but the row expects them
 * sorted alphabetically. The hanger case checks both the first turn's reply and the second turn's
 * write-off, 200 - 5 = 195.
 */
const REQUESTS: RequestCase[] = [
  {
    said: 'Продали двое мужских джинсов, 1800 на терминал',
    answers: call(
      ['CREATE_INVENTORY_EVENT_DRAFT', movement('Джинсы мужские', 'issued', 2, { target_location: 'Покупатель' })],
      ['CREATE_INVENTORY_EVENT_DRAFT', money('Терминал', 'received', 1800, '[Статья: Продажи] Джинсы мужские')],
    ),
    rows: {
      '+issued Джинсы мужские': { amount: 2 },
      '+received Терминал': { amount: 1800 },
      'Джинсы мужские': { quantity: 25 },
      Терминал: { quantity: 64_800 },
    },
  },
  {
    said: 'Полина с завозом не успевает, сдвинь на среду',
    answers: edited('Разобрать новый завоз', { due_date: dayIn(daysTo(WEDNESDAY)) }),
    rows: { 'Разобрать новый завоз': { due: due(daysTo(WEDNESDAY)) } },
  },
  {
    said: 'какие у нас скидки по дням?',
    answers: conclude(/четверг 30%/, 'Во вторник 20%, в четверг 30%.'),
    reads: /в четверг 30%/,
  },
  {
    said: ['Вешалок сколько?', 'пять сломались, выкинули'],
    answers: [say('Вешалок 200.'), moved('Вешалки', 'written_off', 5, { note: 'сломались' })],
    rows: { '+written_off Вешалки': { amount: 5 }, Вешалки: { quantity: 195 } },
    reads: /Вешалок 200/,
  },
  {
    said: 'Переложила 15 тысяч из кассы в сейф',
    answers: call([
      'TRANSFER_MONEY',
      ({ ref }) => ({ from_asset_id: ref('Касса'), to_asset_id: ref('Сейф'), quantity_change: 15_000 }),
    ]),
    rows: {
      '+consumed Касса': { amount: 15_000 },
      '+received Сейф': { amount: 15_000 },
      Касса: { quantity: 6400 },
      Сейф: { quantity: 65_000 },
    },
  },
  {
    said: 'Игорю в задачу про лампу напиши: цоколь маленький, E14',
    answers: call(['ADD_TASK_COMMENT', task('Поменять лампу в примерочной', { content: 'Цоколь маленький, E14' })]),
    rows: { '+comment Поменять лампу в примерочной': { text: 'Цоколь маленький, E14' } },
  },
  {
    said: 'Взяли ещё 40 кило вещей на вес за 6000 из кассы',
    answers: call(
      ['CREATE_INVENTORY_EVENT_DRAFT', movement('Вещи на вес', 'received', 40, { target_location: 'Подсобка' })],
      ['CREATE_INVENTORY_EVENT_DRAFT', money('Касса', 'issued', 6000, '[Статья: Закупка] Вещи на вес')],
    ),
    rows: {
      '+received Вещи на вес': { amount: 40 },
      '+issued Касса': { amount: 6000 },
      'Вещи на вес': { quantity: 125 },
      Касса: { quantity: 15_400 },
    },
  },
  {
    said: ['Даше, Полине и Игорю поставь инвентаризацию на пятницу', 'нет, лучше в воскресенье'],
    answers: [
      create('Инвентаризация', {
        assignee_name: 'Дарья Фролова, Полина Чернова, Игорь Мельник',
        due_date: dayIn(daysTo(FRIDAY)),
      }),
      edited('Инвентаризация', { due_date: dayIn(daysTo(SUNDAY)) }),
    ],
    rows: {
      '+task Инвентаризация': {
        people: 'Дарья Фролова, Игорь Мельник, Полина Чернова',
        due: due(daysTo(SUNDAY)),
      },
    },
  },
];

/**
 * A corrected answer must replace the first, not add to it: the coat sale names 2,700 twice, yet
 * the till should reach 24,100, not 26,800. A hanger recount sent as a receipt of 180 would give
 * 380, while the count itself, 180, is expected. For the monthly taxi sum, slice(0, 8) keeps the
 * year, month and trailing hyphen of today's date, and adding 01 gives the first of the month. In
 * the debts reply the s flag lets the pattern span lines, and readsNot rejects a Cyrillic с
 * directly followed by a digit unless a lowercase Cyrillic letter precedes it.
 */
const SLIPS: RequestCase[] = [
  {
    said: 'большие пакеты перенеси в зал',
    answers: [
      call([
        'UPDATE_ASSETS_BATCH',
        ({ ref }) => ({
          items: [{ ...EMPTY_ITEM, id: ref('Пакеты большие') }],
          section_name: 'Зал',
          move_zero_stock: true,
          create_if_missing: false,
        }),
      ]),
      call(['UPDATE_ASSET_DRAFT', item('Пакеты большие', { section_name: 'Зал' })]),
    ],
    rows: { 'Пакеты большие': { shelf: 'Зал' } },
  },
  {
    said: 'Продали женское пальто за 2700, деньги в кассе',
    answers: [
      paid('Касса', 'received', 2700, 'Продажа: пальто женское'),
      call(
        ['CREATE_INVENTORY_EVENT_DRAFT', movement('Пальто женские', 'issued', 1, { target_location: 'Покупатель' })],
        ['CREATE_INVENTORY_EVENT_DRAFT', money('Касса', 'received', 2700, 'Продажа: пальто женское')],
      ),
    ],
    rows: {
      '+issued Пальто женские': { amount: 1 },
      '+received Касса': { amount: 2700 },
      'Пальто женские': { quantity: 8 },
      Касса: { quantity: 24_100 },
    },
  },
  {
    said: 'Лампу Игорь поменял',
    answers: call([
      'UPDATE_TASK_DRAFT',
      { ...EMPTY_TASK, id: 'Поменять лампу', status: 'выполнено', assignee_name: 'Игорь Мельник' },
    ]),
    rows: { 'Поменять лампу в примерочной': { status: 'done' } },
  },
  {
    said: 'Полине на завтра отпарить мужские пальто',
    answers: [
      call([
        'CREATE_TASK_DRAFT',
        ({ ref }) => ({
          title: 'Отпарить мужские пальто',
          assignee_name: 'Полина Чернова',
          due_date: dayIn(1),
          asset_id: ref('Пальто мужские'),
          quantity: 4,
          event_type: 'issued',
        }),
      ]),
      create('Отпарить мужские пальто', { assignee_name: 'Полина Чернова', due_date: dayIn(1) }),
    ],
    rows: { '+task Отпарить мужские пальто': { people: 'Полина Чернова', due: due(1), stock: undefined } },
  },
  {
    said: 'сколько осталось маленьких пакетов',
    answers: [
      say('Осталось 90 маленьких пакетов. Я заказала ещё 500.'),
      say('Осталось 90 маленьких пакетов, это меньше минимума.'),
    ],
    reads: /90/,
    readsNot: /заказала/,
  },
  {
    said: 'За такси ещё 480 с кассы',
    answers: call([
      'CREATE_INVENTORY_EVENT_DRAFT',
      {
        event_type: 'issued',
        quantity_change: '480 руб.',
        asset_id: 'Касса',
        asset_kind: 'cash',
        unit: 'руб',
        note: '[Статья: …] [Контрагент: …] такси',
      },
    ]),
    rows: { '+issued Касса': { amount: 480 }, Касса: { quantity: 20_920 } },
  },
  {
    said: 'Скок на такси ушло за месяц',
    answers: heard(
      /1\s?550/,
      'На такси за месяц ушло 1550 ₽.',
      call([
        'QUERY_WORKSPACE',
        {
          entity: 'inventory_events',
          operation: 'sum',
          date_field: 'created_at',
          from: `${dayIn(0).slice(0, 8)}01`,
          to: dayIn(1),
          asset_name: 'Такси',
          event_types: [],
        },
      ]),
    ),
    reads: /1\s?550/,
  },
  {
    said: 'Поставщику отдали 30 тысяч долга из сейфа',
    answers: [
      call([
        'PAY_DEBT',
        ({ ref }) => ({
          quantity_change: 30_000,
          debt_asset_id: ref('Сейф'),
          cash_asset_id: ref('Долг поставщику'),
          note: '',
        }),
      ]),
      call([
        'PAY_DEBT',
        ({ ref }) => ({
          quantity_change: 30_000,
          debt_asset_id: ref('Долг поставщику'),
          cash_asset_id: ref('Сейф'),
        }),
      ]),
    ],
    rows: {
      '+consumed Сейф': { amount: 30_000 },
      '+consumed Долг поставщику': { amount: 30_000 },
      Сейф: { quantity: 20_000 },
      'Долг поставщику': { quantity: 58_000 },
    },
  },
  {
    said: 'Заведи новую полку Аксессуары, туда 12 сумок',
    answers: call(['CREATE_ASSET_DRAFT', { name: 'Сумки', quantity: 12, unit: 'шт', section_name: 'Аксессуары' }]),
    rows: { '+shelf Аксессуары': {}, '+item Сумки': { quantity: 12, shelf: 'Аксессуары' } },
  },
  {
    said: 'витрину вымыть пусть полина в пятницу',
    answers: [
      call(['CREATE_TASK_DRAFT', { title: 'Вымыть витрину', assignee_name: 'Полина', due_date: 'пятница' }]),
      edited('Вымыть витрину', { assignee_name: 'Полина Чернова', due_date: dayIn(daysTo(FRIDAY)) }),
    ],
    rows: { 'Вымыть витрину': { people: 'Полина Чернова', due: due(daysTo(FRIDAY)) } },
  },
  {
    said: 'Продали пару кроссовок 42 за 1500, на терминал',
    answers: [
      call(
        [
          'CREATE_INVENTORY_EVENT_DRAFT',
          { event_type: 'issued', quantity_change: 1, asset_name: 'Кроссовки', target_location: 'покупатель' },
        ],
        [
          'CREATE_INVENTORY_EVENT_DRAFT',
          { event_type: 'received', quantity_change: '1500', asset_name: 'терминал', note: 'Кроссовки 42' },
        ],
      ),
      call(
        ['CREATE_INVENTORY_EVENT_DRAFT', movement('Кроссовки 42', 'issued', 1, { target_location: 'покупатель' })],
        ['CREATE_INVENTORY_EVENT_DRAFT', money('Терминал', 'received', 1500, 'Кроссовки 42')],
      ),
    ],
    rows: {
      '+issued Кроссовки 42': { amount: 1 },
      '+received Терминал': { amount: 1500 },
      'Кроссовки 42': { quantity: 4 },
      Терминал: { quantity: 64_500 },
    },
  },
  {
    said: 'свитера пришли, 40 штук',
    answers: call([
      'CREATE_INVENTORY_EVENT_DRAFT',
      { event_type: 'incoming', quantity: '+40', asset: 'Свитера', location: 'Зал' },
    ]),
    rows: { '+received Свитера': { amount: 40 }, Свитера: { quantity: 73 } },
  },
  {
    said: 'что там по долгам',
    answers: [
      written(
        ({ ref }) =>
          `${ref('Долг поставщику')} Долг поставщику: 88000 ₽\n${ref('Аренда магазина')} Аренда магазина: 35000 ₽`,
      ),
      say('Поставщику должны 88 000 ₽, за аренду магазина 35 000 ₽.'),
    ],
    reads: /88\s?000.*35\s?000/s,
    readsNot: /(?<![а-яё])с\d/,
  },
  {
    said: 'Напомни мне завтра в 10 встретить поставщика',
    answers: [
      call([
        'CREATE_TASK_DRAFT',
        { title: 'Встретить поставщика', assignee_name: 'я', due_date: `${dayIn(1)}T10:00:00Z`, priority: 'medium' },
      ]),
      create('Встретить поставщика', { assignee_name: 'Анна Крылова', due_date: `${dayIn(1)}T10:00` }),
    ],
    rows: { '+task Встретить поставщика': { people: 'Анна Крылова', due: `${dayIn(1)} 07:00` } },
  },
  {
    said: 'Привезли мужские куртки, 14 штук, раньше таких не было',
    answers: [
      moved('Куртки детские', 'received', 14, { target_location: 'Зал' }),
      call(['CREATE_ASSET_DRAFT', { name: 'Куртки мужские', quantity: 14, unit: 'шт', section_name: 'Зал' }]),
    ],
    rows: { '+item Куртки мужские': { quantity: 14 } },
  },
  {
    said: 'Распродажу пальто перенеси на среду',
    answers: call([
      'UPDATE_TASK_DRAFT',
      ({ ref }) => ({
        ...EMPTY_TASK,
        id: `${ref('Распродажа пальто')} Распродажа пальто`,
        title: 'Распродажа пальто',
        due_date: 'среда',
      }),
    ]),
    rows: { 'Распродажа пальто': { due: due(daysTo(WEDNESDAY)) } },
  },
  {
    said: 'Пересчитала вешалки, их 180',
    answers: [
      moved('Вешалки', 'received', 180, { note: 'Пересчёт' }),
      call(['UPDATE_ASSET_DRAFT', item('Вешалки', { quantity: 180 })]),
    ],
    rows: { Вешалки: { quantity: 180 } },
  },
  {
    said: 'В заказ пакетов добавь пункт скотч',
    answers: edited('Заказать пакеты', { checklist: 'Скотч' }),
    rows: { 'Заказать пакеты': { steps: ['Скотч'] } },
  },
  {
    said: 'убери срок у пакетов',
    answers: [
      edited('Заказать пакеты', { ...EMPTY_TASK, due_date: '' }),
      call(['UPDATE_TASK_DRAFT', task('Заказать пакеты', without('UPDATE_TASK_DRAFT', 'due_date'))]),
    ],
    rows: { 'Заказать пакеты': { due: null } },
  },
  {
    said: ['Сколько в кассе?', 'а если аренду отдать, хватит?'],
    answers: [
      say('В кассе 21 400 ₽.'),
      call([
        'PAY_DEBT',
        ({ ref }) => ({
          quantity_change: 35_000,
          debt_asset_id: ref('Аренда магазина'),
          cash_asset_id: ref('Касса'),
        }),
      ]),
      say('Не хватит: в кассе 21 400 ₽, а за аренду должны 35 000 ₽.'),
    ],
    reads: /не хватит/i,
  },
];

/**
 * Seeded facts reach into reply patterns as well as rows, so a change to the space may need edits
 * in places that hold no row for the record. Another taxi move, for example, would alter the 1,550
 * found in both the scripted reply and its pattern. The till balance works the same way: paying
 * the rent is judged by the words "не хватит", which hold because 21,400 is less than 35,000, and
 * a till raised past the rent would turn that answer around. Adding a similarly named item can
 * also make a request ambiguous that now has one match.
 */
export const SECOND_HAND_CLOTHES: Place = { space: SPACE, requests: REQUESTS, slips: SLIPS };
