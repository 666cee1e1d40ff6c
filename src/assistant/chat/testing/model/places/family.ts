/*
 * Puts a household through the assistant: food, accounts, savings, a debt and chores form the
 * starting state, and spoken remarks come with scripted model answers and the rows or replies
 * expected. A remark that says two things is answered by two calls at once, such as closing the
 * dentist booking and creating the visit. The flawed answers lean on wrong field names, spoken
 * amounts and day names, which must still reach the right rows or lead to a question. Cases start
 * from the same figures, so the card goes from 63 000 to 59 800 in one and to 53 000 in another.
 */
import { dayIn } from '../company.ts';
import { call } from '../playedModel.ts';
import { daysTo, due, FRIDAY, type RequestCase, SATURDAY, spokenDay } from '../requestCase.ts';
import type { Place, Space } from '../space.ts';
import { conclude, create, edited, money, moved, movement, paid, task } from '../usualAnswers.ts';
import { EMPTY_TASK } from '../weakSlips.ts';

/**
 * The three accounts add up to 167 000, the total that one question expects; the debt of 20 000 is
 * kept apart and must not lower it. A changed balance therefore changes that answer too. The
 * pharmacy move is already taken off the card, so spending 3200 leaves 59 800 from 63 000. There
 * have to be two bicycles: selling one must leave one, and carrying one to the garage is doubtful
 * just because another stays behind. The savings of 90 000 are what makes a trip for 120 000 fall
 * 30 000 short.
 */
const SPACE: Space = {
  staff: ['Дмитрий Крылов', 'Лиза Крылова'],
  shelves: ['Кухня', 'Балкон', 'Гараж'],
  goods: [
    ['Корм для кошки', 3, 'кг', 'Кухня'],
    ['Батарейки', 12, 'шт', 'Кухня'],
    ['Варенье', 9, 'шт', 'Балкон'],
    ['Велосипед', 2, 'шт', 'Балкон'],
    ['Шины летние', 4, 'шт', 'Гараж'],
  ],
  accounts: { Наличные: 14_000, 'Карта Димы': 63_000, 'Копилка на отпуск': 90_000 },
  debts: { 'Долг бабушке': 20_000 },
  moves: [['Карта Димы', 'issued', 2100, { note: 'Аптека' }]],
  tasks: [
    ['Оплатить кружок Лизы', 'Анна Крылова', { dueIn: 2 }],
    ['Записаться к стоматологу', 'Анна Крылова'],
    ['Купить подарок бабушке', 'Дмитрий Крылов', { priority: 'high', dueIn: 4 }],
    ['Помыть окна', 'Дмитрий Крылов'],
  ],
  documents: {},
};

/**
 * A transfer is expected as two rows, consumed on one side and received on the other, so 10 000
 * takes the card to 53 000 and the savings to 100 000. Repaying a debt is consumed on both sides,
 * leaving 9000 in cash and 15 000 owed. The question about the total scripts a query and no
 * closing words, so the 167 000 has to reach the user from the query's own result. The dentist
 * visit takes its assignee from speaker instead of a written name, and its 16:30 is expected as
 * 13:30.
 */
const REQUESTS: RequestCase[] = [
  {
    said: 'Лизе на субботу: убрать в комнате',
    answers: create('Убрать в комнате', { assignee_name: 'Лиза Крылова', due_date: dayIn(daysTo(SATURDAY)) }),
    rows: { '+task Убрать в комнате': { people: 'Лиза Крылова', due: due(daysTo(SATURDAY)) } },
  },
  {
    said: 'Взяла коту ещё 2 кило корма',
    answers: moved('Корм для кошки', 'received', 2, { target_location: 'Кухня' }),
    rows: { '+received Корм для кошки': { amount: 2 }, 'Корм для кошки': { quantity: 5 } },
  },
  {
    said: 'Дима заправился на 3200 с карты',
    answers: paid('Карта Димы', 'issued', 3200, '[Статья: Бензин] Заправка'),
    rows: { '+issued Карта Димы': { amount: 3200 }, 'Карта Димы': { quantity: 59_800 } },
  },
  {
    said: 'Отложим 10 тысяч с Диминой карты на отпуск',
    answers: call([
      'TRANSFER_MONEY',
      ({ ref }) => ({
        from_asset_id: ref('Карта Димы'),
        to_asset_id: ref('Копилка на отпуск'),
        quantity_change: 10_000,
      }),
    ]),
    rows: {
      '+consumed Карта Димы': { amount: 10_000 },
      '+received Копилка на отпуск': { amount: 10_000 },
      'Карта Димы': { quantity: 53_000 },
      'Копилка на отпуск': { quantity: 100_000 },
    },
  },
  {
    said: 'Вернула бабушке пять тысяч наличными',
    answers: call([
      'PAY_DEBT',
      ({ ref }) => ({ quantity_change: 5000, debt_asset_id: ref('Долг бабушке'), cash_asset_id: ref('Наличные') }),
    ]),
    rows: {
      '+consumed Наличные': { amount: 5000 },
      '+consumed Долг бабушке': { amount: 5000 },
      Наличные: { quantity: 9000 },
      'Долг бабушке': { quantity: 15_000 },
    },
  },
  {
    said: 'Накопили уже на путёвку за 120 тысяч?',
    answers: [
      call(['QUERY_WORKSPACE', { entity: 'assets', operation: 'list', domain: 'money', search: 'Копилка' }]),
      conclude(/Копилка на отпуск.*90[\s,]?000/, 'Пока нет: не хватает 30 тысяч.'),
    ],
    reads: /не хватает 30 тысяч/,
  },
  {
    said: 'К стоматологу записались, Лизу вести в пятницу в 16:30',
    answers: call(
      ['UPDATE_TASK_DRAFT', task('Записаться к стоматологу', { status: 'done' })],
      [
        'CREATE_TASK_DRAFT',
        ({ speaker }) => ({
          title: 'Отвести Лизу к стоматологу',
          due_date: `${dayIn(daysTo(FRIDAY))}T16:30`,
          assignee_name: speaker,
        }),
      ],
    ),
    rows: {
      'Записаться к стоматологу': { status: 'done' },
      '+task Отвести Лизу к стоматологу': { people: 'Анна Крылова', due: `${dayIn(daysTo(FRIDAY))} 13:30` },
    },
  },
  {
    said: 'Бабушке купили плед, подарок закрыт',
    answers: call(
      ['ADD_TASK_COMMENT', task('Купить подарок бабушке', { content: 'Купили плед' })],
      ['UPDATE_TASK_DRAFT', task('Купить подарок бабушке', { status: 'done' })],
    ),
    rows: {
      '+comment Купить подарок бабушке': { text: 'Купили плед' },
      'Купить подарок бабушке': { status: 'done' },
    },
  },
  {
    said: 'Две банки варенья съели',
    answers: moved('Варенье', 'issued', 2, { note: 'съели' }),
    rows: { '+issued Варенье': { amount: 2 }, Варенье: { quantity: 7 } },
  },
  {
    said: 'Окна Дима домыл',
    answers: edited('Помыть окна', { status: 'done' }),
    rows: { 'Помыть окна': { status: 'done' } },
  },
  {
    said: 'Имей в виду, у Лизы аллергия на орехи',
    answers: call(['REMEMBER_FACT', { title: 'У Лизы аллергия на орехи' }]),
    rows: { '+fact У Лизы аллергия на орехи': {} },
  },
  {
    said: 'Сколько у нас денег вместе с копилкой?',
    answers: call(['QUERY_WORKSPACE', { entity: 'assets', operation: 'sum', domain: 'money' }]),
    reads: /167[\s,]?000/,
  },
  {
    said: 'Один велосипед продали за 7000 наличными',
    answers: call(
      ['CREATE_INVENTORY_EVENT_DRAFT', movement('Велосипед', 'issued', 1, { note: 'продан' })],
      ['CREATE_INVENTORY_EVENT_DRAFT', money('Наличные', 'received', 7000, 'Продали велосипед')],
    ),
    rows: {
      '+issued Велосипед': { amount: 1 },
      '+received Наличные': { amount: 7000 },
      Велосипед: { quantity: 1 },
      Наличные: { quantity: 21_000 },
    },
  },
];

/**
 * Loose values have to be understood as they stand: через 3 дня becomes a due date three days
 * ahead, четыре takes the batteries from 12 to 8, and income counts as received, lifting cash from
 * 14 000 to 22 000. Empty rows mean that no change is expected, and those cases want a question
 * mark in the reply. The tyres answers are built by map, the same call twice, first with the short
 * name and then with the full one, while one task is expected. ref can give undefined, hence the
 * ?. before toUpperCase.
 */
const SLIPS: RequestCase[] = [
  {
    said: 'Кружок оплачу через три дня',
    answers: call([
      'UPDATE_TASK_DRAFT',
      ({ ref }) => ({ task_id: ref('Оплатить кружок Лизы'), deadline: 'через 3 дня' }),
    ]),
    rows: { 'Оплатить кружок Лизы': { due: due(3) } },
  },
  {
    said: 'Кинь с карты Димы три тысячи наличными',
    answers: call([
      'TRANSFER_MONEY',
      { from_asset_id: 'Карта Димы', to_asset_id: 'Наличные', quantity_change: '3000 руб.' },
    ]),
    rows: {
      '+consumed Карта Димы': { amount: 3000 },
      '+received Наличные': { amount: 3000 },
      'Карта Димы': { quantity: 60_000 },
      Наличные: { quantity: 17_000 },
    },
  },
  {
    said: 'Окна отменяются',
    answers: call(['UPDATE_TASK_DRAFT', ({ ref }) => ({ id: ref('Помыть окна'), status: 'cancelled' })]),
    // Nobody can say whether it is to be deleted or put off.
    rows: {},
    reads: /\?/,
    readsNot: /Не удалось подготовить/,
  },
  {
    said: 'Заняли у соседей 8000, взяла наличными',
    answers: call(
      ['CREATE_ASSET_DRAFT', { name: 'Долг соседям', quantity: 8000, unit: 'руб', asset_kind: 'долг' }],
      ['CREATE_INVENTORY_EVENT_DRAFT', { event_type: 'income', quantity_change: 8000, asset_name: 'Наличные' }],
    ),
    rows: {
      '+account Долг соседям': { quantity: 8000 },
      '+received Наличные': { amount: 8000 },
      Наличные: { quantity: 22_000 },
    },
  },
  {
    said: `Лизе купить ранец к ${spokenDay(12)}`,
    answers: call([
      'CREATE_TASK_DRAFT',
      // The year in which the model was trained.
      { title: 'Купить ранец', assignee_name: 'Лиза Крылова', due_date: dayIn(12).replace(/^\d{4}/, '2024') },
    ]),
    rows: { '+task Купить ранец': { people: 'Лиза Крылова', due: due(12) } },
  },
  {
    said: 'Запиши к стоматологу: взять полис',
    answers: call([
      'functions.ADD_TASK_COMMENT',
      ({ ref }) => ({ task: ref('Записаться к стоматологу')?.toUpperCase(), text: 'Взять полис' }),
    ]),
    rows: { '+comment Записаться к стоматологу': { text: 'Взять полис' } },
  },
  {
    said: 'Батареек стало меньше на четыре, вставили в игрушку',
    answers: call([
      'CREATE_INVENTORY_EVENT_DRAFT',
      ({ ref }) => ({ event_type: 'issued', quantity_change: 'четыре', asset_id: ref('Батарейки') }),
    ]),
    rows: { '+issued Батарейки': { amount: 4 }, Батарейки: { quantity: 8 } },
  },
  {
    said: 'Велосипед один отнесли в гараж',
    answers: call(['UPDATE_ASSET_DRAFT', ({ ref }) => ({ id: ref('Велосипед'), quantity: 1, section_name: 'Гараж' })]),
    // One of two: whatever comes of it, no bicycle is lost without a question.
    reads: /\?/,
    rows: {},
  },
  {
    said: 'Диме в субботу снять шины, часа на полтора',
    answers: ['Дима', 'Дмитрий Крылов'].map((assignee_name) =>
      call([
        'CREATE_TASK_DRAFT',
        { ...EMPTY_TASK, title: 'Снять шины', assignee_name, due_date: 'в субботу', estimated_hours: '1.5 часа' },
      ]),
    ),
    rows: { '+task Снять шины': { people: 'Дмитрий Крылов', due: due(daysTo(SATURDAY)), hours: 1.5 } },
  },
  {
    said: 'Деньги покажи',
    answers: call(['OPEN_APP_VIEW', { view: 'Финансы' }]),
    readsNot: /Не удалось/,
  },
];

/**
 * Dates written straight into a call are fixed when the module loads, as are the expected rows.
 * The Friday inside the function that receives speaker is worked out later, when that function
 * runs, so a run that crosses midnight can see the answer and its expected 13:30 row disagree. The
 * space, requests and slips belong together: the cases look up accounts, items and tasks by the
 * wording used in this space, and lists from another place would not find them.
 */
export const FAMILY: Place = { space: SPACE, requests: REQUESTS, slips: SLIPS };
