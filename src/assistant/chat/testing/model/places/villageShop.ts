/*
 * Describes a village shop as test data for a chat assistant whose model replies are scripted. It
 * holds a starting workspace, a list of ordinary requests with fitting answers, and a second list
 * in which the scripted model misses or fumbles something. A case pairs what the user says with
 * the answers the model plays, and gives the outcome as changed `rows`, a pattern in `reads`, or
 * both. The cases find things by their exact names in the space, so a rename there has to be
 * carried into the answers and the row keys. Dates are counted from the current day, which keeps
 * the cases valid whenever they run.
 */
import { dayIn } from '../company.ts';
import { call, say } from '../playedModel.ts';
import { daysTo, due, FRIDAY, type RequestCase } from '../requestCase.ts';
import type { Place, Space } from '../space.ts';
import { talk } from '../talk.ts';
import { create, edited, heard, item, money, moved, movement, paid, task } from '../usualAnswers.ts';
import { EMPTY_ITEM, EMPTY_TASK, written } from '../weakSlips.ts';

/**
 * Quantities and balances are the state after `moves`, not before them. Касса has a consumed move
 * of 1200, yet the cases still count from 18,400, and the feed stays at 10 despite the 2 already
 * issued. The move's note «Бензин» is what the petrol question has to find. Several goods differ
 * by one detail, such as fat content, boot size or АА against ААА, so a loose name match can hit
 * the neighbour. `dueIn` counts days from today, and -1 means yesterday. One task belongs to
 * somebody who is not in `staff`; the «напомни мне» case expects that same name, so it is the
 * speaker's.
 */
const SPACE: Space = {
  staff: ['Зинаида Рогова', 'Николай Чуприн'],
  shelves: ['Зал', 'Подсобка', 'Холодильник', 'Морозилка'],
  goods: [
    ['Сахар-песок', 40, 'кг', 'Подсобка', { min_quantity: 20 }],
    ['Сахар-рафинад 500 г', 18, 'шт', 'Зал'],
    ['Молоко «Бурёнка» 2,5%', 24, 'шт', 'Холодильник'],
    ['Молоко «Бурёнка» 3,2%', 12, 'шт', 'Холодильник'],
    ['Хлеб белый', 30, 'шт', 'Зал', { min_quantity: 10 }],
    ['Хлеб ржаной', 20, 'шт', 'Зал'],
    ['Гречка 900 г', 26, 'шт', 'Зал'],
    ['Рис круглый 900 г', 15, 'шт', 'Зал'],
    ['Масло подсолнечное 0,9 л', 32, 'шт', 'Подсобка'],
    ['Пельмени «Дедовы» 800 г', 14, 'шт', 'Морозилка'],
    ['Батарейки АА', 40, 'шт', 'Зал'],
    ['Батарейки ААА', 36, 'шт', 'Зал'],
    ['Сапоги резиновые 42', 3, 'пара', 'Подсобка'],
    ['Сапоги резиновые 43', 2, 'пара', 'Подсобка'],
    ['Комбикорм для кур', 10, 'мешок', 'Подсобка'],
    ['Весы', 1, 'шт', 'Зал', { category: 'tool' }],
  ],
  accounts: { Касса: 18_400, 'Карта магазина': 96_000 },
  debts: { 'Долг хлебозаводу': 14_500, 'Долг молокозаводу': 22_000 },
  moves: [
    ['Касса', 'consumed', 1200, { note: 'Бензин' }],
    ['Комбикорм для кур', 'issued', 2, { source_location: 'Подсобка', note: 'фермеру' }],
  ],
  tasks: [
    ['Сверить остатки', 'Зинаида Рогова', { dueIn: 4, steps: ['Крупы', 'Консервы'] }],
    ['Заказать хлеб', 'Николай Чуприн', { dueIn: 1 }],
    ['Починить холодильник', undefined, { priority: 'high' }],
    ['Поменять ценники', 'Зинаида Рогова', { dueIn: -1 }],
    ['Позвонить на молокозавод', 'Анна Крылова', { dueIn: 0 }],
    ['Привезти газовые баллоны', 'Николай Чуприн', { dueIn: 6 }],
  ],
  documents: {
    'График работы': '<p>Понедельник–пятница с 8 до 20, суббота с 9 до 18.</p>',
    'Тетрадь долгов': '<p>Баба Нюра — 640 ₽.</p><p>Фёдор — 1150 ₽.</p>',
  },
};

/**
 * A plain key in `rows` is an existing entry with its new values, and a key starting with `+` is
 * an entry the request adds. Buckwheat goes from 26 to 46 and gains a received move of 20. One
 * PAY_DEBT call yields two consumed moves: the card falls from 96,000 to 91,000 and the debt from
 * 14,500 to 9500. Answers that need an id are functions, because `ref` looks it up when the answer
 * is played. A document update carries the whole text, so the old paragraph is repeated before the
 * Sunday one. In the trip dialogue the second turn edits the task just created, leaving one task
 * due in two days.
 */
const REQUESTS: RequestCase[] = [
  {
    said: 'привезли двадцать пачек гречки, поставила в зал',
    answers: moved('Гречка 900 г', 'received', 20, { target_location: 'Зал' }),
    rows: { '+received Гречка 900 г': { amount: 20 }, 'Гречка 900 г': { quantity: 46 } },
  },
  {
    said: 'Фермер забрал три мешка комбикорма',
    answers: moved('Комбикорм для кур', 'issued', 3, { target_location: 'Фермер' }),
    rows: { '+issued Комбикорм для кур': { amount: 3, to: 'Фермер' }, 'Комбикорм для кур': { quantity: 7 } },
  },
  {
    said: 'батареек сколько у нас',
    answers: say('Батареек АА 40 штук, ААА 36 штук.'),
    reads: /АА 40 штук, ААА 36/,
  },
  {
    ...talk(
      ['Холодильник починили', say('Чем закончился ремонт? Запишу итог и закрою задачу.')],
      [
        'мастер поменял реле, взял 3 тысячи из кассы',
        call(
          ['ADD_TASK_COMMENT', task('Починить холодильник', { content: 'Мастер поменял реле' })],
          ['UPDATE_TASK_DRAFT', task('Починить холодильник', { status: 'done' })],
          ['CREATE_INVENTORY_EVENT_DRAFT', money('Касса', 'issued', 3000, 'Ремонт холодильника')],
        ),
      ],
    ),
    rows: {
      '+comment Починить холодильник': { text: 'Мастер поменял реле' },
      'Починить холодильник': { status: 'done' },
      '+issued Касса': { amount: 3000 },
      Касса: { quantity: 15_400 },
    },
  },
  {
    said: 'в график работы допиши воскресенье с 10 до 15',
    answers: call([
      'UPDATE_DOCUMENT_DRAFT',
      ({ ref }) => ({
        id: ref('График работы'),
        content: '<p>Понедельник–пятница с 8 до 20, суббота с 9 до 18.</p><p>Воскресенье с 10 до 15.</p>',
      }),
    ]),
    rows: {
      'График работы': {
        text: '<p>Понедельник–пятница с 8 до 20, суббота с 9 до 18.</p><p>Воскресенье с 10 до 15.</p>',
      },
    },
  },
  {
    ...talk(
      [
        'Коле завтра съездить в район за накладными',
        create('Съездить в район за накладными', { assignee_name: 'Николай Чуприн', due_date: dayIn(1) }),
      ],
      ['не завтра, послезавтра', edited('Съездить в район за накладными', { due_date: dayIn(2) })],
    ),
    rows: { '+task Съездить в район за накладными': { people: 'Николай Чуприн', due: due(2) } },
  },
  {
    said: 'отдали хлебозаводу 5 тыщ с карты',
    answers: call([
      'PAY_DEBT',
      ({ ref }) => ({
        quantity_change: 5000,
        debt_asset_id: ref('Долг хлебозаводу'),
        cash_asset_id: ref('Карта магазина'),
      }),
    ]),
    rows: {
      '+consumed Карта магазина': { amount: 5000 },
      '+consumed Долг хлебозаводу': { amount: 5000 },
      'Карта магазина': { quantity: 91_000 },
      'Долг хлебозаводу': { quantity: 9500 },
    },
  },
  {
    said: 'Выручка за сегодня 12 350, всё в кассе',
    answers: paid('Касса', 'received', 12_350, 'Выручка'),
    rows: { '+received Касса': { amount: 12_350 }, Касса: { quantity: 30_750 } },
  },
];

/**
 * Where `answers` is a list, the first entry is usually the fumble and the next one the model's
 * second attempt. For the 3,2% milk it first sets the stock to 10, then records a delivery of 10,
 * and `rows` expect 12 + 10 = 22. Where the wrong answer stands alone, `rows` still describe what
 * the user meant: the electrician's 2500 is played as received but expected as issued, leaving
 * 15,900. The oil delivery comes twice in one answer and counts once, 32 + 12 = 44. Nine in the
 * morning is expected as 06:00, three hours earlier. A `null` row means the entry should be gone.
 */
const SLIPS: RequestCase[] = [
  {
    said: 'ценники можно до пятницы',
    answers: [
      edited('Поменять ценники', { ...EMPTY_TASK, due_date: dayIn(daysTo(FRIDAY)) }),
      edited('Поменять ценники', { due_date: dayIn(daysTo(FRIDAY)) }),
    ],
    rows: { 'Поменять ценники': { due: due(daysTo(FRIDAY)) } },
  },
  {
    said: 'молоко 3,2 привезли, десять штук',
    answers: [
      call(['UPDATE_ASSET_DRAFT', item('Молоко «Бурёнка» 3,2%', { quantity: 10 })]),
      moved('Молоко «Бурёнка» 3,2%', 'received', 10),
    ],
    rows: { '+received Молоко «Бурёнка» 3,2%': { amount: 10 }, 'Молоко «Бурёнка» 3,2%': { quantity: 22 } },
  },
  {
    said: 'сапоги 43 размер пришли еще 4 пары',
    answers: call([
      'CREATE_INVENTORY_EVENT_DRAFT',
      { event_type: 'received', quantity_change: '4 пары', asset_id: 'Сапоги резиновые 43' },
    ]),
    rows: { '+received Сапоги резиновые 43': { amount: 4 }, 'Сапоги резиновые 43': { quantity: 6 } },
  },
  {
    said: 'Завезли рис круглый, 30 пачек',
    answers: [
      call(['CREATE_ASSET_DRAFT', { name: 'Рис круглый', category: 'Продукты', quantity: 30, unit: 'пачка' }]),
      moved('Рис круглый 900 г', 'received', 30),
    ],
    rows: { '+received Рис круглый 900 г': { amount: 30 }, 'Рис круглый 900 г': { quantity: 45 } },
  },
  {
    said: 'Поставь Зине на завтра полки протереть',
    answers: [
      written(
        () =>
          '```json\n{"name": "CREATE_TASK_DRAFT", "parameters": {"title": "Протереть полки", "assignee_name": "Зина", "due_date": "завтра"}}\n```',
      ),
      create('Протереть полки', { assignee_name: 'Зинаида Рогова', due_date: dayIn(1) }),
    ],
    rows: { '+task Протереть полки': { people: 'Зинаида Рогова', due: due(1) } },
  },
  {
    said: 'переложила 8 тысяч из кассы на карту',
    answers: moved('Касса', 'transferred', 8000, { source_location: 'Касса', target_location: 'Карта магазина' }),
    rows: {
      '+consumed Касса': { amount: 8000 },
      '+received Карта магазина': { amount: 8000 },
      Касса: { quantity: 10_400 },
      'Карта магазина': { quantity: 104_000 },
    },
  },
  {
    said: 'две буханки белого заплесневели, выкинула',
    answers: [
      say('Записала: списано 2 буханки белого хлеба.'),
      moved('Хлеб белый', 'written_off', 2, { note: 'Заплесневели' }),
    ],
    rows: { '+written_off Хлеб белый': { amount: 2 }, 'Хлеб белый': { quantity: 28 } },
  },
  {
    said: 'батарейки ААА учителю отдала, 4 штуки',
    answers: [
      moved('Батарейки АА:', 'issued', 4, { target_location: 'учитель' }),
      moved('Батарейки ААА', 'issued', 4, { target_location: 'учитель' }),
    ],
    rows: { '+issued Батарейки ААА': { amount: 4 }, 'Батарейки ААА': { quantity: 32 } },
  },
  {
    said: 'сколько на бензин ушло?',
    answers: heard(
      /1\s?200/,
      'На бензин ушло 1200 рублей.',
      call(['QUERY_WORKSPACE', { entity: 'inventory_events', operation: 'sum', asset_name: 'бензин' }]),
    ),
    reads: /1\s?200/,
  },
  {
    said: 'пельмени переложи в холодильник',
    answers: [
      call([
        'UPDATE_ASSET_DRAFT',
        item('Пельмени «Дедовы» 800 г', { ...EMPTY_ITEM, section_name: 'Холодильник', status: 'available' }),
      ]),
      call(['UPDATE_ASSET_DRAFT', item('Пельмени «Дедовы» 800 г', { section_name: 'Холодильник' })]),
    ],
    rows: { 'Пельмени «Дедовы» 800 г': { shelf: 'Холодильник' } },
  },
  {
    ...talk(
      ['ржаного привезли 15', moved('Хлеб ржаной', 'received', 15)],
      ['ой нет, 25', moved('Хлеб ржаной', 'received', 25)],
    ),
    rows: { '+received Хлеб ржаной': { amount: 25 }, 'Хлеб ржаной': { quantity: 45 } },
  },
  {
    said: 'запиши к баллонам, что кладовщик там с двух часов',
    answers: [
      call([
        'ADD_COMMENT',
        ({ ref }) => ({ task_id: ref('Привезти газовые баллоны'), comment: 'Кладовщик там с двух часов' }),
      ]),
      call(['ADD_TASK_COMMENT', task('Привезти газовые баллоны', { content: 'Кладовщик там с двух часов' })]),
    ],
    rows: { '+comment Привезти газовые баллоны': { text: 'Кладовщик там с двух часов' } },
  },
  {
    said: 'молокозаводу отдали 6 тысяч',
    answers: [
      call(['PAY_DEBT', ({ ref }) => ({ quantity_change: 6000, debt_asset_id: ref('Долг молокозаводу') })]),
      say('С какого счёта заплатили: из кассы или с карты магазина?'),
    ],
    reads: /сч[её]т|касс|карт/i,
  },
  {
    said: 'в сверку остатков добавь пункт молочка',
    answers: [
      written(({ ref }) => `UPDATE_TASK_DRAFT(id="${ref('Сверить остатки')}", checklist=["Молочка"])`),
      edited('Сверить остатки', { checklist: [{ text: 'Крупы' }, { text: 'Консервы' }, { text: 'Молочка' }] }),
    ],
    rows: { 'Сверить остатки': { steps: ['Крупы', 'Консервы', 'Молочка'] } },
  },
  {
    said: 'Электрику заплатили 2500 из кассы',
    answers: paid('Касса', 'received', 2500, 'Электрик'),
    rows: { '+issued Касса': { amount: 2500 }, Касса: { quantity: 15_900 } },
  },
  {
    said: 'пришло 12 бутылок масла',
    answers: [
      call(
        ['CREATE_INVENTORY_EVENT_DRAFT', movement('Масло подсолнечное 0,9 л', 'received', 12)],
        [
          'CREATE_INVENTORY_EVENT_DRAFT',
          { event_type: 'received', quantity_change: 12, asset_name: 'Масло подсолнечное' },
        ],
      ),
      moved('Масло подсолнечное 0,9 л', 'received', 12),
    ],
    rows: { '+received Масло подсолнечное 0,9 л': { amount: 12 }, 'Масло подсолнечное 0,9 л': { quantity: 44 } },
  },
  {
    said: 'напомни мне завтра в 9 узнать насчёт мороженого',
    answers: [
      create('Узнать насчёт мороженого', { assignee_name: 'я', due_date: `${dayIn(1)} 9:00` }),
      create('Узнать насчёт мороженого', { assignee_name: 'Анна Крылова', due_date: `${dayIn(1)}T09:00` }),
    ],
    rows: { '+task Узнать насчёт мороженого': { people: 'Анна Крылова', due: `${dayIn(1)} 06:00` } },
  },
  {
    said: 'удали задачи про ценники и про баллоны',
    answers: call([
      'ARCHIVE_TASKS_BATCH',
      ({ ref }) => ({ ids: [ref('Поменять ценники'), ref('Привезти газовые баллоны')], all: true }),
    ]),
    rows: { 'Поменять ценники': null, 'Привезти газовые баллоны': null },
  },
  {
    said: 'весы барахлят, отдали в ремонт',
    answers: [
      written(
        ({ ref }) =>
          `<tool_call>\n{"name": "PROPOSE_STATUS_CHANGE", "arguments": "{\\"entity_type\\": \\"asset\\", \\"entity_id\\": \\"${ref('Весы')}\\", \\"proposed_status\\": \\"maintenance\\"}"}\n</tool_call>`,
      ),
      call([
        'PROPOSE_STATUS_CHANGE',
        ({ ref }) => ({ entity_type: 'asset', entity_id: ref('Весы'), proposed_status: 'maintenance' }),
      ]),
    ],
    rows: { Весы: { status: 'maintenance' } },
  },
  {
    said: 'Сколько мы молокозаводу должны?',
    answers: written(({ ref }) => `Долг молокозаводу (${ref('Долг молокозаводу')}): 22000 руб.`),
    reads: /22\s?000/,
    readsNot: /с\d/,
  },
];

/**
 * Both lists start from the same untouched space, and no case builds on another. The repair leaves
 * 15,400 in Касса and the day's takings leave 30,750, both counted from 18,400. Changing that
 * opening balance therefore also shifts the 10,400 after the transfer to the card and the 15,900
 * after the electrician. The card's 96,000 feeds 91,000 and 104,000 in the same way. The bread
 * debt, the stock counts and the petrol note have dependants too, so search both lists for a name
 * before touching its figure.
 */
export const VILLAGE_SHOP: Place = { space: SPACE, requests: REQUESTS, slips: SLIPS };
