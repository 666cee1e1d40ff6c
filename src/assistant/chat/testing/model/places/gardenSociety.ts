/*
 * Sets up a garden society's workspace and two lists of scripted chats that run against it, then
 * hands all three over as one Place. A case pairs what the user says with the assistant's scripted
 * replies, mostly tool calls, and with the rows or the wording expected at the end. Names tie the
 * parts together: the replies and the expected rows find goods, accounts and tasks by the titles
 * given in the workspace. The expected balances start from the opening figures, so no case relies
 * on another having run before it.
 */
import { dayIn } from '../company.ts';
import { call } from '../playedModel.ts';
import { daysTo, due, type RequestCase, WEDNESDAY } from '../requestCase.ts';
import type { Place, Space } from '../space.ts';
import { conclude, create, edited, item, moved, movement, paid } from '../usualAnswers.ts';
import { written } from '../weakSlips.ts';

/**
 * Changing a figure here shifts the expected rows below. Quantities are balances as they stand
 * now, with the listed moves already behind them: petrol is 35 despite the earlier issue of 10,
 * and a delivery of 20 is expected to give 55. White paint sits on two shelves on purpose of the
 * transfer case, so its rows carry the shelf in the key, as in 'Краска белая Сторожка'. dueIn
 * counts days from today, and a negative value makes the task overdue.
 */
const SPACE: Space = {
  staff: ['Степан Гусев', 'Галина Фомина'],
  shelves: ['Сарай', 'Сторожка', 'Насосная'],
  goods: [
    ['Щебень', 6, 'м³', 'Сарай'],
    ['Доски для забора', 140, 'шт', 'Сарай'],
    ['Краска белая', 12, 'л', 'Сарай'],
    ['Краска белая', 5, 'л', 'Сторожка'],
    ['Лампа уличная', 16, 'шт', 'Сарай', { min_quantity: 4 }],
    ['Замок навесной', 3, 'шт', 'Сторожка'],
    ['Труба ПНД', 80, 'м', 'Насосная'],
    ['Бензин', 35, 'л', 'Сарай'],
    ['Газонокосилка', 1, 'шт', 'Сарай', { category: 'tool' }],
  ],
  accounts: { 'Касса правления': 23_400, 'Счёт товарищества': 310_000 },
  debts: { 'Долг энергосбыту': 58_000 },
  moves: [
    ['Бензин', 'issued', 10, { source_location: 'Сарай', target_location: 'Степан Гусев', note: 'для косилки' }],
    ['Касса правления', 'consumed', 2500, { note: '[Контрагент: Сантехсервис] прочистка колодца' }],
  ],
  tasks: [
    ['Починить насос', 'Степан Гусев', { priority: 'high' }],
    ['Собрать взносы', 'Галина Фомина', { dueIn: 10 }],
    ['Вывезти мусор', 'Степан Гусев', { dueIn: -2 }],
    ['Провести собрание', 'Анна Крылова', { dueIn: 13, steps: ['Составить повестку', 'Разослать приглашения'] }],
    ['Заменить лампы на въезде'],
  ],
  documents: { 'Протокол собрания': '<p>Взнос на год — 6000 ₽ с участка.</p>' },
};

/**
 * Order matters: the long delivery case picks the petrol line as DELIVERY[4], so inserting or
 * sorting entries changes what its last reply repeats. The const assertion keeps each entry a
 * [name, quantity] pair, which the parameter type of received requires; a plain array would widen
 * to a mix of strings and numbers.
 */
const DELIVERY = [
  ['Щебень', 2],
  ['Лампа уличная', 10],
  ['Замок навесной', 5],
  ['Труба ПНД', 50],
  ['Бензин', 20],
] as const;
/**
 * Packs a whole delivery into one reply by spreading one 'received' draft per pair into a single
 * call(). The annotated return type keeps each mapped entry a [tool name, arguments] pair instead
 * of a widened array.
 */
const received = (...of: (readonly [string, number])[]) =>
  call(
    ...of.map(([name, quantity]): [string, ReturnType<typeof movement>] => [
      'CREATE_INVENTORY_EVENT_DRAFT',
      movement(name, 'received', quantity),
    ]),
  );

/**
 * Expected keys starting with '+' stand for newly added rows, while bare names stand for rows the
 * workspace already had. One request may need several: paying 30 000 of the energy debt expects
 * two 'consumed' movements, with the account going from 310 000 to 280 000 and the debt from 58
 * 000 to 28 000. Moving 3 litres of paint expects an issue and a receipt, leaving 5 - 3 = 2 and 12
 * + 3 = 15. Weekday dates use daysTo in both the reply and the row, so they agree on whatever day
 * the case runs.
 */
const REQUESTS: RequestCase[] = [
  {
    said: 'Участок 14 сдал 6000 взноса наличными',
    answers: paid('Касса правления', 'received', 6000, 'Взнос, участок 14'),
    rows: { '+received Касса правления': { amount: 6000 }, 'Касса правления': { quantity: 29_400 } },
  },
  {
    said: 'Перенесли три литра белой краски из сторожки в сарай',
    answers: moved(
      'Краска белая',
      'transferred',
      3,
      { source_location: 'Сторожка', target_location: 'Сарай' },
      'Сторожка',
    ),
    rows: {
      '+issued Краска белая': { amount: 3 },
      '+received Краска белая': { amount: 3 },
      'Краска белая Сторожка': { quantity: 2 },
      'Краска белая Сарай': { quantity: 15 },
    },
  },
  {
    said: 'Мусор вывезли',
    answers: edited('Вывезти мусор', { status: 'done' }),
    rows: { 'Вывезти мусор': { status: 'done' } },
  },
  {
    said: 'Заплати энергосбыту 30 тысяч со счёта',
    answers: call([
      'PAY_DEBT',
      ({ ref }) => ({
        quantity_change: 30_000,
        debt_asset_id: ref('Долг энергосбыту'),
        cash_asset_id: ref('Счёт товарищества'),
      }),
    ]),
    rows: {
      '+consumed Счёт товарищества': { amount: 30_000 },
      '+consumed Долг энергосбыту': { amount: 30_000 },
      'Счёт товарищества': { quantity: 280_000 },
      'Долг энергосбыту': { quantity: 28_000 },
    },
  },
  {
    said: 'Галине в среду обзвонить должников',
    answers: create('Обзвонить должников', {
      assignee_name: 'Галина Фомина',
      due_date: dayIn(daysTo(WEDNESDAY)),
    }),
    rows: { '+task Обзвонить должников': { people: 'Галина Фомина', due: due(daysTo(WEDNESDAY)) } },
  },
];

/**
 * Here the scripted replies stumble, yet the rows describe the result the user asked for. Where
 * there are several replies, the later one usually corrects the earlier: -3500 becomes 3500, and
 * the till must end at 23 400 - 3500 = 19 900, charged once. The delivery case sends its full list
 * twice and petrol a third time, but still expects single amounts, so petrol ends at 35 + 20 = 55
 * and not 95. After the shelf is renamed, rows are still looked up by the old title, with the new
 * one as the expected value.
 */
const SLIPS: RequestCase[] = [
  {
    said: 'Привезли два куба щебня',
    answers: [
      call([
        'CREATE_INVENTORY_EVENT_DRAFT',
        { event_type: 'received', quantity_change: '2 куба', asset_name: 'щебень', target_location: '' },
      ]),
      moved('Щебень', 'received', 2),
    ],
    rows: { '+received Щебень': { amount: 2 }, Щебень: { quantity: 8 } },
  },
  {
    said: 'Перекинь в кассу 10 тысяч со счёта',
    answers: [
      call(['TRANSFER_MONEY', { from: 'Счёт товарищества', to: 'Касса правления', amount: 10_000 }]),
      call([
        'TRANSFER_MONEY',
        ({ ref }) => ({
          from_asset_id: ref('Счёт товарищества'),
          to_asset_id: ref('Касса правления'),
          quantity_change: 10_000,
        }),
      ]),
    ],
    rows: {
      '+consumed Счёт товарищества': { amount: 10_000 },
      '+received Касса правления': { amount: 10_000 },
      'Счёт товарищества': { quantity: 300_000 },
      'Касса правления': { quantity: 33_400 },
    },
  },
  {
    said: 'Лампы на въезде беру на себя',
    answers: edited('Заменить лампы на въезде', { assignee_name: 'я' }),
    rows: { 'Заменить лампы на въезде': { people: 'Анна Крылова' } },
  },
  {
    said: ['Привезли щебень 2 куба, лампы 10 штук, замки 5, трубу 50 метров и бензин 20 литров', 'Дальше'],
    answers: [received(...DELIVERY), received(...DELIVERY), received(DELIVERY[4])],
    rows: {
      '+received Щебень': { amount: 2 },
      '+received Лампа уличная': { amount: 10 },
      '+received Замок навесной': { amount: 5 },
      '+received Труба ПНД': { amount: 50 },
      '+received Бензин': { amount: 20 },
      Щебень: { quantity: 8 },
      'Лампа уличная': { quantity: 26 },
      'Замок навесной': { quantity: 8 },
      'Труба ПНД': { quantity: 130 },
      Бензин: { quantity: 55 },
    },
  },
  {
    said: 'Галине завтра отвезти протокол в банк',
    answers: [
      written(
        () => `CREATE_TASK_DRAFT\ntitle: Отвезти протокол в банк\nassignee_name: Галина Фомина\ndue_date: ${dayIn(1)}`,
      ),
      create('Отвезти протокол в банк', { assignee_name: 'Галина Фомина', due_date: dayIn(1) }),
    ],
    rows: { '+task Отвезти протокол в банк': { people: 'Галина Фомина', due: due(1) } },
  },
  {
    said: 'Кто брал бензин?',
    answers: [
      call([
        'QUERY_WORKSPACE',
        {
          entity: 'inventory_events',
          operation: 'list',
          event_type: 'issued',
          asset_id: 'Бензин',
          from: '',
          to: '',
        },
      ]),
      conclude(/Бензин.*Степан/, 'Бензин брал Степан Гусев, 10 литров для косилки.'),
    ],
    reads: /Степан/,
  },
  {
    said: 'Электрику за фонарь отдали 3500 из кассы',
    answers: [
      paid('Касса правления', 'consumed', -3500, 'Электрику за фонарь'),
      paid('Касса правления', 'consumed', 3500, 'Электрику за фонарь'),
    ],
    rows: { '+consumed Касса правления': { amount: 3500 }, 'Касса правления': { quantity: 19_900 } },
  },
  {
    said: 'Переименуй сторожку в «Пост охраны»',
    answers: [
      call(['UPDATE_ASSET_DRAFT', { name_match: 'Сторожка', name: 'Пост охраны' }]),
      call(['UPDATE_ASSET_SECTION_DRAFT', item('Сторожка', { name: 'Пост охраны' })]),
    ],
    rows: {
      Сторожка: { name: 'Пост охраны' },
      'Краска белая Сторожка': { shelf: 'Пост охраны' },
      'Замок навесной': { shelf: 'Пост охраны' },
    },
  },
  {
    said: 'Спиши литр бензина, пролили',
    answers: written(
      ({ ref }) =>
        `<|python_tag|>{"name": "CREATE_INVENTORY_EVENT_DRAFT", "parameters": {"event_type": "written_off", "quantity_change": "1", "asset_id": "${ref('Бензин')}", "note": "пролили"}}`,
    ),
    rows: { '+written_off Бензин': { amount: 1 }, Бензин: { quantity: 34 } },
  },
  {
    said: 'Купили ещё два навесных замка',
    answers: [
      call(['CREATE_ASSET_DRAFT', { name: 'Навесной замок', quantity: 2, unit: 'шт', category: 'material' }]),
      moved('Замок навесной', 'received', 2),
    ],
    rows: { '+received Замок навесной': { amount: 2 }, 'Замок навесной': { quantity: 5 } },
  },
];

/**
 * Both lists must travel with this very SPACE, because their names and sums are worked out from
 * it.
 */
export const GARDEN_SOCIETY: Place = { space: SPACE, requests: REQUESTS, slips: SLIPS };
