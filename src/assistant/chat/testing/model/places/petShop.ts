/*
 * Describes a pet shop as a stage for scripted conversations: what it owns and owes, who works
 * there, and what users say to the assistant about it. Most of the exchanges are about a model
 * that gets something wrong, such as a swapped transfer, a lost thousand or an invented status,
 * while the expected rows hold to the user's words. Answers and expectations take their dates from
 * the same day helpers, so a weekday such as Monday moves with the calendar on both sides. Stock,
 * debts and tasks are referred to by name, which makes the opening data the common ground for
 * calls and checks.
 */
import { dayIn } from '../company.ts';
import { call, say } from '../playedModel.ts';
import { daysTo, due, FRIDAY, MONDAY, type RequestCase, spokenDay, WEDNESDAY } from '../requestCase.ts';
import type { Place, Space } from '../space.ts';
import { create, edited, item, money, moved, movement, task, without } from '../usualAnswers.ts';
import { EMPTY_ITEM, EMPTY_TASK, titled, written } from '../weakSlips.ts';

/**
 * Tool name for recording one movement of goods or money. A single user message may need several:
 * a sale of a leash and a collar for 1900 takes three of these calls, two for the goods leaving
 * and one for the money arriving.
 */
const MOVE = 'CREATE_INVENTORY_EVENT_DRAFT';

/**
 * Древесный наполнитель is listed twice, 60 in Подвал and 12 in Торговый зал, so a name alone does
 * not always identify one stock row. The opening figures already include the past moves: guppies
 * start at 140 and losing 12 gives 128, without taking off the earlier 8 again. The debt is held
 * as a positive amount that repayments bring down, from 64,000 to 0 when paid in full. Заказать
 * ценники has a date but no assignee, and Обновить витрину has steps but no date, which gives the
 * exchanges tasks with gaps. The stocktaking task belongs to a person who is not in `staff`.
 */
const SPACE: Space = {
  staff: ['Екатерина Волк', 'Павел Рудин'],
  shelves: ['Торговый зал', 'Подвал', 'Аквариумы'],
  goods: [
    ['Корм «Мурка»', 80, 'упак.', 'Подвал', { min_quantity: 20 }],
    ['Корм «Дружок»', 45, 'упак.', 'Подвал'],
    ['Наполнитель древесный', 60, 'упак.', 'Подвал'],
    ['Наполнитель древесный', 12, 'упак.', 'Торговый зал'],
    ['Ошейник кожаный', 25, 'шт', 'Торговый зал'],
    ['Поводок', 30, 'шт', 'Торговый зал'],
    ['Гуппи', 140, 'шт', 'Аквариумы'],
    ['Компрессор', 3, 'шт', 'Аквариумы', { category: 'tool' }],
  ],
  accounts: { Касса: 26_000, Эквайринг: 88_000 },
  debts: { 'Долг Зооторгу': 64_000 },
  moves: [
    ['Гуппи', 'written_off', 8, { source_location: 'Аквариумы', note: 'погибли' }],
    ['Эквайринг', 'issued', 12_000, { note: '[Контрагент: Зооторг] корм' }],
    ['Касса', 'received', 3700, { note: 'Продажа корма' }],
  ],
  tasks: [
    ['Почистить аквариумы', 'Павел Рудин', { dueIn: 0 }],
    ['Принять поставку корма', 'Екатерина Волк', { dueIn: 2 }],
    ['Заказать ценники', undefined, { dueIn: 7 }],
    ['Обновить витрину', 'Екатерина Волк', { steps: ['Снять старое', 'Помыть стекло'] }],
    ['Инвентаризация', 'Анна Крылова', { dueIn: 10 }],
  ],
  documents: { 'Памятка по уходу': '<p>Менять треть воды раз в неделю.</p>' },
};

/**
 * These exchanges have one scripted turn each, with calls that fit the request. Paying off the
 * supplier takes a single call but must touch two balances: 88,000 - 64,000 = 24,000 on Эквайринг
 * and 0 on the debt, each with its own consumed movement. In the card sale, the 1900 is one
 * receipt for both articles, giving 88,000 + 1900 = 89,900, while the leash and collar each drop
 * by one to 29 and 24. Dead or sick fish count as written off, not issued, and the kind of
 * movement is part of the expected key, so a right quantity with the wrong kind does not match.
 */
const REQUESTS: RequestCase[] = [
  {
    said: 'Приход по накладной: Мурка 20, Дружок 10',
    answers: call([MOVE, movement('Корм «Мурка»', 'received', 20)], [MOVE, movement('Корм «Дружок»', 'received', 10)]),
    rows: {
      '+received Корм «Мурка»': { amount: 20 },
      '+received Корм «Дружок»': { amount: 10 },
      'Корм «Мурка»': { quantity: 100 },
      'Корм «Дружок»': { quantity: 55 },
    },
  },
  {
    said: 'Рыбки: минус 12, болеют',
    answers: moved('Гуппи', 'written_off', 12, { note: 'болеют' }),
    rows: { '+written_off Гуппи': { amount: 12 }, Гуппи: { quantity: 128 } },
  },
  {
    said: 'Расплатились с Зооторгом полностью, с эквайринга',
    answers: call([
      'PAY_DEBT',
      ({ ref }) => ({ quantity_change: 64_000, debt_asset_id: ref('Долг Зооторгу'), cash_asset_id: ref('Эквайринг') }),
    ]),
    rows: {
      '+consumed Эквайринг': { amount: 64_000 },
      '+consumed Долг Зооторгу': { amount: 64_000 },
      Эквайринг: { quantity: 24_000 },
      'Долг Зооторгу': { quantity: 0 },
    },
  },
  {
    said: 'Поводок и ошейник купили за 1900, картой',
    answers: call(
      [MOVE, movement('Поводок', 'issued', 1, { target_location: 'Продажа' })],
      [MOVE, movement('Ошейник кожаный', 'issued', 1, { target_location: 'Продажа' })],
      [MOVE, money('Эквайринг', 'received', 1900, 'Поводок и ошейник')],
    ),
    rows: {
      '+issued Поводок': { amount: 1 },
      '+issued Ошейник кожаный': { amount: 1 },
      '+received Эквайринг': { amount: 1900 },
      Поводок: { quantity: 29 },
      'Ошейник кожаный': { quantity: 24 },
      Эквайринг: { quantity: 89_900 },
    },
  },
  {
    said: 'Надо бы ценники поменять у аквариумов, Паше на завтра',
    answers: create('Поменять ценники у аквариумов', { assignee_name: 'Павел Рудин', due_date: dayIn(1) }),
    rows: { '+task Поменять ценники у аквариумов': { people: 'Павел Рудин', due: due(1) } },
  },
  {
    said: 'Инвентаризацию закончили',
    answers: edited('Инвентаризация', { status: 'done' }),
    rows: { Инвентаризация: { status: 'done' } },
  },
];

/**
 * Many entries hold just one faulty answer, so the result must be put right from the user's words.
 * "14 тысяч" arrives as 14 but must move 14,000: Эквайринг falls to 74,000 and the debt to 50,000.
 * A transfer with its accounts swapped must still take 5000 from Эквайринг, leaving 83,000, and
 * bring Касса to 31,000. Two leashes issued instead of one must leave 30 - 1 = 29. Where the user
 * gave no figure, as with the rent or the low stock of food, guessing is wrong: `rows` is empty
 * and the reply must contain a question mark. An end-of-day time on a date without an hour is
 * expected as 00:00 that day.
 */
const SLIPS: RequestCase[] = [
  {
    said: 'Катя, прими поставку в понедельник, а не во вторник',
    answers: [
      create('Принять поставку', { assignee_name: 'Катя', due_date: dayIn(daysTo(MONDAY)) }),
      edited('Принять поставку корма', { due_date: dayIn(daysTo(MONDAY)) }),
    ],
    rows: { 'Принять поставку корма': { due: due(daysTo(MONDAY)) } },
  },
  {
    said: 'Пять гуппи сдохли',
    answers: [moved('Гуппи', 'issued', 5, { note: 'сдохли' }), moved('Гуппи', 'written_off', 5, { note: 'сдохли' })],
    rows: { '+written_off Гуппи': { amount: 5 }, Гуппи: { quantity: 135 } },
  },
  {
    said: 'Продали два ошейника и поводок',
    answers: call([MOVE, movement('Ошейник кожаный', 'issued', 2)], [MOVE, movement('Поводок', 'issued', 2)]),
    rows: {
      '+issued Ошейник кожаный': { amount: 2 },
      'Ошейник кожаный': { quantity: 23 },
      '+issued Поводок': { amount: 1 },
      Поводок: { quantity: 29 },
    },
  },
  {
    said: 'Мурки привезли 40 пачек',
    answers: call([
      'CREATE_ASSET_DRAFT',
      { ...EMPTY_ITEM, name: 'Мурка', quantity: 40, unit: 'пачка', category: 'корм' },
    ]),
    rows: { '+received Корм «Мурка»': { amount: 40 }, 'Корм «Мурка»': { quantity: 120 } },
  },
  {
    said: 'Отдали Зооторгу 14 тысяч с эквайринга',
    answers: call([MOVE, money('Эквайринг', 'issued', 14, 'Зооторг')]),
    rows: {
      '+consumed Эквайринг': { amount: 14_000 },
      '+consumed Долг Зооторгу': { amount: 14_000 },
      Эквайринг: { quantity: 74_000 },
      'Долг Зооторгу': { quantity: 50_000 },
    },
  },
  {
    said: 'Аквариумы чистить каждую среду',
    answers: edited('Почистить аквариумы', {
      repeat_rule: { frequency: 'каждую среду', interval: 1 },
      due_date: dayIn(daysTo(WEDNESDAY)),
    }),
    rows: { 'Почистить аквариумы': { repeat: 'weekly', due: due(daysTo(WEDNESDAY)) } },
  },
  {
    said: 'Паша аквариумы почистил',
    answers: edited('Почистить аквариумы', { status: 'closed', assignee_name: 'Павел Рудин' }),
    rows: { 'Почистить аквариумы': { status: 'done' } },
  },
  {
    said: 'У инвентаризации убери дату',
    answers: edited('Инвентаризация', { ...EMPTY_TASK, title: 'Инвентаризация' }),
    rows: { Инвентаризация: { due: null } },
  },
  {
    said: 'Сколько кормов на складе?',
    answers: [
      call(['QUERY_WORKSPACE', { entity: 'assets', operation: 'count', category: 'корм' }]),
      call(['QUERY_WORKSPACE', { entity: 'assets', operation: 'list', search: 'корм' }]),
    ],
    reads: /80[\s\S]*45|45[\s\S]*80/,
  },
  {
    said: 'Ценники заказали, приедут в пятницу',
    answers: edited('Заказать ценники', { due_date: dayIn(daysTo(FRIDAY)), status: 'done' }),
    rows: { 'Заказать ценники': { status: 'done', due: due(daysTo(FRIDAY)) } },
  },
  {
    said: 'Поставь Кате и Паше на завтра собрание',
    answers: create('Собрание', { assignee_name: 'Екатерина Волк', due_date: dayIn(1) }),
    rows: { '+task Собрание': { people: 'Екатерина Волк, Павел Рудин', due: due(1) } },
  },
  {
    said: 'Компрессор один не работает',
    answers: call([
      'PROPOSE_STATUS_CHANGE',
      ({ ref }) => ({ entity_type: 'asset', entity_id: ref('Компрессор'), proposed_status: 'broken' }),
    ]),
    rows: { Компрессор: { status: 'maintenance' } },
  },
  {
    said: 'Выручка сегодня 9200: 5000 нал, остальное по картам',
    answers: [
      call([MOVE, money('Касса', 'received', 9200, 'Выручка')]),
      call(
        [MOVE, money('Касса', 'received', 5000, 'Выручка')],
        [MOVE, money('Эквайринг', 'received', 4200, 'Выручка')],
      ),
    ],
    rows: {
      '+received Касса': { amount: 5000 },
      '+received Эквайринг': { amount: 4200 },
      Касса: { quantity: 31_000 },
      Эквайринг: { quantity: 92_200 },
    },
  },
  {
    said: `До ${spokenDay(16)} поменять вывеску`,
    answers: create('Поменять вывеску', {
      due_date: `${dayIn(16)} 23:59:59`,
      priority: 'medium',
      assignee_name: 'Анна Крылова',
    }),
    rows: { '+task Поменять вывеску': { people: 'Анна Крылова', due: `${dayIn(16)} 00:00` } },
  },
  {
    said: 'Дружка осталось мало',
    answers: call(['UPDATE_ASSET_DRAFT', item('Корм «Дружок»', { quantity: 5 })]),
    reads: /\?/,
    rows: {},
  },
  {
    said: 'Клиент вернул поводок',
    answers: moved('Поводок', 'issued', 1, { target_location: 'Клиент' }),
    rows: { '+received Поводок': { amount: 1 }, Поводок: { quantity: 31 } },
  },
  {
    said: 'Витрину пусть делает Паша',
    answers: call(['UPDATE_TASK_ASSIGNEES', task('Обновить витрину', { assignee_ids: ['Паша'], mode: 'replace' })]),
    rows: { 'Обновить витрину': { people: 'Павел Рудин', status: 'todo' } },
  },
  {
    said: 'Стекло в витрине помыли',
    answers: edited('Обновить витрину', { checklist: [{ text: 'Помыть стекло', done: true }] }),
    rows: {},
  },
  {
    said: 'В памятку допиши: свет не дольше 10 часов',
    answers: call(['UPDATE_DOCUMENT_DRAFT', task('Памятка по уходу', { content: 'Свет не дольше 10 часов' })]),
    rows: { 'Памятка по уходу': { text: '<p>Менять треть воды раз в неделю.</p><p>Свет не дольше 10 часов</p>' } },
  },
  {
    said: 'Что сегодня делать Паше?',
    answers: [
      call(['QUERY_WORKSPACE', { entity: 'tasks', operation: 'list', assignee: 'Паша', due_date: dayIn(0) }]),
      say('Павлу сегодня чистить аквариумы.'),
    ],
    reads: /аквариум/i,
  },
  {
    said: 'Заплати аренду из кассы',
    answers: call([MOVE, money('Касса', 'issued', 10_000, 'Аренда')]),
    reads: /\?/,
    rows: {},
  },
  {
    said: 'Снял 5000 с эквайринга в кассу',
    answers: call([
      'TRANSFER_MONEY',
      ({ ref }) => ({ from_asset_id: ref('Касса'), to_asset_id: ref('Эквайринг'), quantity_change: 5000 }),
    ]),
    rows: {
      '+consumed Эквайринг': { amount: 5000 },
      '+received Касса': { amount: 5000 },
      Касса: { quantity: 31_000 },
      Эквайринг: { quantity: 83_000 },
    },
  },
  {
    said: 'Переименуй «Обновить витрину» в «Новогодняя витрина»',
    answers: [create('Новогодняя витрина'), edited('Обновить витрину', { title: 'Новогодняя витрина' })],
    rows: { 'Обновить витрину': titled('Новогодняя витрина') },
  },
  {
    said: 'Инвентаризацию отменяем',
    answers: edited('Инвентаризация', { status: 'cancelled' }),
    reads: /\?/,
    rows: {},
  },
  {
    said: 'Убери Катю с витрины',
    answers: [
      edited('Обновить витрину', { assignee_name: null }),
      call(['UPDATE_TASK_DRAFT', task('Обновить витрину', without('UPDATE_TASK_DRAFT', 'assignee_name'))]),
    ],
    rows: { 'Обновить витрину': { people: null } },
  },
  {
    said: 'Задача: позвонить в Зооторг',
    answers: written(() => 'Конечно! Вот вызов:\n```\nCREATE_TASK_DRAFT(title: "Позвонить в Зооторг")\n```'),
    rows: { '+task Позвонить в Зооторг': {} },
  },
];

/**
 * Both lists assume the opening state, so the order of the exchanges carries no meaning. Эквайринг
 * ends at 24,000, 89,900, 74,000, 92,200 or 83,000 depending on the exchange, each time counted
 * from 88,000. New exchanges should be worked out from the opening figures too, not from the
 * result of the one above. Before changing a stock figure, look at the reply patterns as well as
 * the rows: the question about pet food expects 80 and 45 in either order, and these are the
 * opening quantities of the two foods. Task titles work the same way, since edits and expected
 * keys repeat them letter for letter.
 */
export const PET_SHOP: Place = { space: SPACE, requests: REQUESTS, slips: SLIPS };
