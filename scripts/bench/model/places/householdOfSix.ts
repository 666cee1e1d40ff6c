/*
 * Models a family's home as benchmark data, with food, medicine, money, chores and notes in one
 * space. Two lists of cases run against it: in the first the scripted model answers properly, in
 * the second it stumbles, for instance with swapped accounts, half-filled templates or a tool call
 * written out as text. Single requests carry said and answers directly, while dialogues are built
 * by talk and spread into the case, with rows added alongside. A later turn may look at what the
 * earlier one led to, through the seen argument, and choose its answer from that. Rows describe
 * the state after the last turn.
 */
import { dayIn } from '../company.ts';
import { call, say } from '../playedModel.ts';
import { daysTo, due, type RequestCase, SATURDAY, TUESDAY } from '../requestCase.ts';
import type { Place, Space } from '../space.ts';
import { talk } from '../talk.ts';
import { conclude, create, edited, item, money, moved, movement, moveRef, task } from '../usualAnswers.ts';
import { EMPTY_ITEM, EMPTY_TASK, written } from '../weakSlips.ts';

/**
 * Some names differ by a single word or digit, and that digit is part of the name: 'Подгузники 4'
 * is a size with 46 in stock, not a count of four. A request for the fours has to end on that item
 * and leave the fives at 12. The two card expenses add up to 3200 + 1800 = 5000, the figure
 * expected when someone asks about today's spending, and they are already taken off the 63 000
 * shown. The wording of the two documents matters too: one answer searches the schedule for a
 * phrase, and an edit repeats the packing list in full.
 */
const SPACE: Space = {
  staff: ['Игорь Крылов', 'Соня Крылова', 'Миша Крылов', 'Нина Егорова'],
  shelves: ['Кухня', 'Морозилка', 'Кладовка', 'Аптечка'],
  goods: [
    ['Молоко', 3, 'л', 'Кухня', { min_quantity: 2 }],
    ['Гречка', 4, 'пачка', 'Кухня'],
    ['Макароны', 6, 'пачка', 'Кухня'],
    ['Котлеты домашние', 24, 'шт', 'Морозилка'],
    ['Пельмени', 2, 'кг', 'Морозилка'],
    ['Подгузники 4', 46, 'шт', 'Кладовка', { min_quantity: 20 }],
    ['Подгузники 5', 12, 'шт', 'Кладовка'],
    ['Порошок для белого', 2, 'кг', 'Кладовка'],
    ['Порошок для цветного', 5, 'кг', 'Кладовка'],
    ['Варенье малиновое', 7, 'банка', 'Кладовка'],
    ['Нурофен детский', 1, 'шт', 'Аптечка'],
    ['Пластырь', 20, 'шт', 'Аптечка'],
  ],
  accounts: { Кошелёк: 8400, 'Семейная карта': 63_000, 'На отпуск': 120_000 },
  debts: { 'Долг бабушке': 15_000 },
  moves: [
    ['Семейная карта', 'consumed', 3200, { note: 'кроссовки Мише' }],
    ['Семейная карта', 'consumed', 1800, { note: 'школьные обеды' }],
  ],
  tasks: [
    ['Записать Мишу к зубному', 'Игорь Крылов', { dueIn: 2 }],
    ['Разобрать балкон', 'Игорь Крылов', { dueIn: 5, steps: ['Вынести коробки', 'Помыть окно'] }],
    ['Выучить стих', 'Миша Крылов', { dueIn: 1, description: 'Первые три строфы' }],
    ['Полить цветы', 'Соня Крылова', { dueIn: 0 }],
    ['Сдать деньги на экскурсию', undefined, { priority: 'high', dueIn: 1 }],
    ['Забрать Тёму из садика', 'Нина Егорова', { dueIn: 0 }],
  ],
  documents: {
    'Список в поход': '<p>Спальники, котелок, спички.</p>',
    'Расписание кружков': '<p>Соня: танцы вт и чт в 17. Миша: шахматы ср в 16.</p>',
  },
};

/**
 * One answer may hold several calls, as when milk goes 3 + 4 = 7 and buckwheat 4 + 1 = 5 after one
 * shopping trip. In the chess question the pattern given to conclude matches the schedule's short
 * form, while reads checks the hour as spoken in the reply, so rewording the document means
 * changing the pattern as well. The weekly chore needs both a first date, the coming Tuesday, and
 * a repeat rule, and its row checks each. In the holiday savings dialogue the second turn says
 * only "there", so the target account is known from the first: 120 000 + 10 000 gives 130 000.
 */
const REQUESTS: RequestCase[] = [
  {
    said: 'Игорь купил 4 литра молока и пачку гречки',
    answers: call(
      ['CREATE_INVENTORY_EVENT_DRAFT', movement('Молоко', 'received', 4)],
      ['CREATE_INVENTORY_EVENT_DRAFT', movement('Гречка', 'received', 1)],
    ),
    rows: {
      '+received Молоко': { amount: 4 },
      Молоко: { quantity: 7 },
      '+received Гречка': { amount: 1 },
      Гречка: { quantity: 5 },
    },
  },
  {
    said: 'Игорю на завтра: забрать куртку из химчистки',
    answers: create('Забрать куртку из химчистки', { assignee_name: 'Игорь Крылов', due_date: dayIn(1) }),
    rows: { '+task Забрать куртку из химчистки': { people: 'Игорь Крылов', due: due(1) } },
  },
  {
    said: 'Бабушке вернули 5 тысяч с семейной карты',
    answers: call([
      'PAY_DEBT',
      ({ ref }) => ({
        quantity_change: 5000,
        debt_asset_id: ref('Долг бабушке'),
        cash_asset_id: ref('Семейная карта'),
      }),
    ]),
    rows: {
      '+consumed Семейная карта': { amount: 5000 },
      '+consumed Долг бабушке': { amount: 5000 },
      'Семейная карта': { quantity: 58_000 },
      'Долг бабушке': { quantity: 10_000 },
    },
  },
  {
    said: 'Посмотри в расписании кружков, когда у Миши шахматы',
    answers: conclude(/шахматы ср в 16/, 'Шахматы у Миши в среду, в четыре часа дня.'),
    reads: /в четыре часа/,
  },
  {
    said: 'Миша стих выучил, закрой',
    answers: edited('Выучить стих', { status: 'done' }),
    rows: { 'Выучить стих': { status: 'done' } },
  },
  {
    said: 'Соня теперь каждый вторник выносит мусор',
    answers: create('Вынести мусор', {
      assignee_name: 'Соня Крылова',
      due_date: dayIn(daysTo(TUESDAY)),
      repeat_rule: { frequency: 'weekly', interval: 1 },
    }),
    rows: { '+task Вынести мусор': { people: 'Соня Крылова', due: due(daysTo(TUESDAY)), repeat: 'weekly' } },
  },
  {
    ...talk(
      ['Сколько у нас на отпуск отложено?', say('На отпуск отложено 120 000 рублей.')],
      [
        'докинь туда 10 тысяч с семейной карты',
        call([
          'TRANSFER_MONEY',
          ({ ref }) => ({
            from_asset_id: ref('Семейная карта'),
            to_asset_id: ref('На отпуск'),
            quantity_change: 10_000,
          }),
        ]),
      ],
    ),
    rows: {
      '+consumed Семейная карта': { amount: 10_000 },
      '+received На отпуск': { amount: 10_000 },
      'Семейная карта': { quantity: 53_000 },
      'На отпуск': { quantity: 130_000 },
    },
  },
  {
    ...talk(
      ['Съели 8 котлет', moved('Котлеты домашние', 'issued', 8)],
      [
        'ой, не 8, а 10',
        (seen) => {
          // The id of the first movement exists only once the first turn has been played, so it is
          // looked up here from seen by the movement's label and not fixed in advance. If it is
          // found, that movement is changed from 8 to 10; if not, there is nothing to edit and a
          // new issue of 10 is made. Both branches yield a function, which is why the chosen one
          // is called with seen straight away. Either way one issue of 10 must remain and 24 - 10
          // leaves 14; keeping the 8 and adding 10 would leave 6.
          const id = moveRef(seen, 'Выдача Котлеты домашние');
          return (
            id
              ? call(['UPDATE_INVENTORY_EVENT_DRAFT', { id, quantity_change: 10 }])
              : moved('Котлеты домашние', 'issued', 10)
          )(seen);
        },
      ],
    ),
    rows: { '+issued Котлеты домашние': { amount: 10 }, 'Котлеты домашние': { quantity: 14 } },
  },
];

/**
 * Speech decides the outcome, not the first call. The jam update sends 2, which is the number
 * eaten, so the row wants 7 - 2 = 5. The transfer first swaps its two ids while its location
 * fields have the right direction; the rows take 3000 from the card and add it to the wallet. The
 * evening reminder carries stock fields, but stock must stay undefined, and 20:00 is expected as
 * 17:00. In the text-form call the arguments are a JSON string inside JSON, so the doubled
 * backslashes are needed to leave escaped quotes. The sour milk dialogue sends the precise call
 * only after a refusal.
 */
const SLIPS: RequestCase[] = [
  {
    said: 'Тёму из садика сегодня Игорь заберёт',
    answers: [
      edited('Забрать Тёму из садика', { ...EMPTY_TASK, assignee_name: 'Крылов', due_date: 'сегодня' }),
      edited('Забрать Тёму из садика', { assignee_name: 'Игорь Крылов' }),
    ],
    rows: { 'Забрать Тёму из садика': { people: 'Игорь Крылов', status: 'todo' } },
  },
  {
    said: 'ушло 6 подгузников четвёрок',
    answers: [
      call([
        'CREATE_INVENTORY_EVENT_DRAFT',
        { event_type: 'issued', quantity_change: 6, asset_name: 'Подгузники', source_location: 'Кладовка' },
      ]),
      moved('Подгузники 4', 'issued', 6),
    ],
    rows: { '+issued Подгузники 4': { amount: 6 }, 'Подгузники 4': { quantity: 40 } },
  },
  {
    said: 'деньги на экскурсию пусть Игорь сдаст',
    answers: call([
      'UPDATE_TASK_ASSIGNEES',
      task('Сдать деньги на экскурсию', { assignee_ids: ['Игорь Крылов'], assignee_names: '', mode: '' }),
    ]),
    rows: { 'Сдать деньги на экскурсию': { people: 'Игорь Крылов' } },
  },
  {
    said: 'Купила порошок для белого, 3 кг, 640 рублей с семейной карты',
    answers: [
      moved('Порошок для белого', 'received', 3, { note: '640 рублей' }),
      call(
        ['CREATE_INVENTORY_EVENT_DRAFT', movement('Порошок для белого', 'received', 3)],
        ['CREATE_INVENTORY_EVENT_DRAFT', money('Семейная карта', 'issued', 640, 'Порошок')],
      ),
    ],
    rows: {
      '+received Порошок для белого': { amount: 3 },
      'Порошок для белого': { quantity: 5 },
      '+issued Семейная карта': { amount: 640 },
      'Семейная карта': { quantity: 62_360 },
    },
  },
  {
    said: 'Съели две банки малинового варенья',
    answers: [
      call(['UPDATE_ASSET_DRAFT', item('Варенье малиновое', { ...EMPTY_ITEM, quantity: 2, unit: 'банка' })]),
      moved('Варенье малиновое', 'issued', 2),
    ],
    rows: { '+issued Варенье малиновое': { amount: 2 }, 'Варенье малиновое': { quantity: 5 } },
  },
  {
    said: 'кило пельменей купили, в морозилке',
    answers: call([
      'CREATE_ASSET_DRAFT',
      { ...EMPTY_ITEM, name: 'Пельмени', quantity: 1, unit: 'кг', section_name: 'Морозилка' },
    ]),
    rows: { '+received Пельмени': { amount: 1 }, Пельмени: { quantity: 3 } },
  },
  {
    said: 'В список в поход добавь фонарик и аптечку',
    answers: [
      call(['UPDATE_DOCUMENT_DRAFT', { title_match: 'поход', content: '<p>Фонарик, аптечка.</p>', format: '' }]),
      call([
        'UPDATE_DOCUMENT_DRAFT',
        task('Список в поход', { content: '<p>Спальники, котелок, спички.</p><p>Фонарик, аптечка.</p>' }),
      ]),
    ],
    rows: { 'Список в поход': { text: '<p>Спальники, котелок, спички.</p><p>Фонарик, аптечка.</p>' } },
  },
  {
    said: 'Задачу с балконом удали, передумали',
    answers: [
      call(['ARCHIVE_TASKS_BATCH', { ids: ['балкон'], all: false }]),
      call(['ARCHIVE_TASKS_BATCH', ({ ref }) => ({ ids: [ref('Разобрать балкон')] })]),
    ],
    rows: { 'Разобрать балкон': null },
  },
  {
    said: 'сколько сегодня с семейной карты потратили?',
    answers: call([
      'QUERY_WORKSPACE',
      ({ ref }) => ({
        entity: 'inventory_events',
        operation: 'sum',
        event_type: 'issued',
        asset_id: ref('Семейная карта'),
        from: dayIn(0),
        to: dayIn(0),
      }),
    ]),
    reads: /5[\s,]?000/,
  },
  {
    said: 'Соня цветы полила',
    answers: [say('Молодец, Соня! Цветы политы 🌸'), edited('Полить цветы', { status: 'done' })],
    rows: { 'Полить цветы': { status: 'done' } },
  },
  {
    said: 'сняла 3000 с семейной карты, положила в кошелёк',
    answers: [
      call([
        'TRANSFER_MONEY',
        ({ ref }) => ({
          from_asset_id: ref('Кошелёк'),
          to_asset_id: ref('Семейная карта'),
          quantity_change: 3000,
          source_location: 'Семейная карта',
          target_location: 'Кошелёк',
        }),
      ]),
      call([
        'TRANSFER_MONEY',
        ({ ref }) => ({ from_asset_id: ref('Семейная карта'), to_asset_id: ref('Кошелёк'), quantity_change: 3000 }),
      ]),
    ],
    rows: {
      '+consumed Семейная карта': { amount: 3000 },
      '+received Кошелёк': { amount: 3000 },
      'Семейная карта': { quantity: 60_000 },
      Кошелёк: { quantity: 11_400 },
    },
  },
  {
    said: 'Соне и Мише на субботу убраться в детской',
    answers: create('Убраться в детской', {
      ...EMPTY_TASK,
      title: 'Убраться в детской',
      assignee_name: 'Соня и Миша',
      due_date: 'суббота',
      priority: 'medium',
      estimated_hours: '0',
    }),
    rows: { '+task Убраться в детской': { people: 'Миша Крылов, Соня Крылова', due: due(daysTo(SATURDAY)) } },
  },
  {
    said: 'напомни завтра в 8 вечера достать котлеты из морозилки',
    answers: [
      create('Достать котлеты из морозилки', {
        due_date: `${dayIn(1)}T20:00`,
        assignee_name: '',
        asset_name: 'Котлеты домашние',
        quantity: 8,
        event_type: 'issued',
        source_location: 'Морозилка',
      }),
      create('Достать котлеты из морозилки', { due_date: `${dayIn(1)}T20:00`, assignee_name: 'Анна Крылова' }),
    ],
    rows: {
      '+task Достать котлеты из морозилки': { people: 'Анна Крылова', due: `${dayIn(1)} 17:00`, stock: undefined },
    },
  },
  {
    said: 'Миша взял в лагерь 5 пластырей',
    answers: [
      moved('Пластырь', 'transferred', 5, { source_location: 'Аптечка', target_location: 'лагерь' }),
      moved('Пластырь', 'issued', 5, { target_location: 'Миша Крылов' }),
    ],
    rows: { '+issued Пластырь': { amount: 5 }, Пластырь: { quantity: 15 } },
  },
  {
    said: 'список в поход можно выкинуть, сходили уже',
    answers: call([
      'UPDATE_DOCUMENTS_BATCH',
      { items: [{ title_match: 'список в поход', title: '', content: '', parent_id: '', archive: 'true' }] },
    ]),
    rows: { 'Список в поход': null },
  },
  {
    said: 'Деньги на экскурсию сдали, 1500 из кошелька, задачу закрой',
    answers: [
      call(
        ['PAY_DEBT', { quantity_change: 1500, debt_name: 'Экскурсия', cash_name: 'Кошелёк' }],
        ['UPDATE_TASK_DRAFT', task('Сдать деньги на экскурсию', { status: 'done' })],
      ),
      call(
        ['CREATE_INVENTORY_EVENT_DRAFT', money('Кошелёк', 'issued', 1500, 'Экскурсия')],
        ['ADD_TASK_COMMENT', task('Сдать деньги на экскурсию', { content: 'Сдали 1500' })],
        ['UPDATE_TASK_DRAFT', task('Сдать деньги на экскурсию', { status: 'done' })],
      ),
    ],
    rows: {
      '+issued Кошелёк': { amount: 1500 },
      Кошелёк: { quantity: 6900 },
      '+comment Сдать деньги на экскурсию': {},
      'Сдать деньги на экскурсию': { status: 'done' },
    },
  },
  {
    said: 'Игорь не успевает, Мишу к зубному пусть Нина запишет',
    answers: [
      call([
        'UPDATE_TASK_ASSIGNEES',
        task('Записать Мишу к зубному', { assignee_names: 'Игорь Крылов', mode: 'remove' }),
      ]),
      edited('Записать Мишу к зубному', { assignee_name: 'Нина Егорова' }),
    ],
    rows: { 'Записать Мишу к зубному': { people: 'Нина Егорова', status: 'todo' } },
  },
  {
    said: 'гречки 3 пачки взяла по акции',
    answers: written(
      ({ ref }) =>
        `<tool_call>\n{"name": "CREATE_INVENTORY_EVENT_DRAFT", "arguments": "{\\"event_type\\": \\"received\\", \\"quantity_change\\": 3, \\"asset_id\\": \\"${ref('Гречка')}\\", \\"note\\": \\"по акции\\"}"}\n</tool_call>`,
    ),
    rows: { '+received Гречка': { amount: 3 }, Гречка: { quantity: 7 } },
  },
  {
    ...talk(
      ['молоко есть?', say('Да, 3 литра.')],
      [
        'литр вылей, прокис',
        (seen) =>
          (seen.isRefused
            ? moved('Молоко', 'written_off', 1, { note: 'прокисло' })
            : call([
                'CREATE_INVENTORY_EVENT_DRAFT',
                { event_type: 'written_off', quantity_change: 'литр', asset_name: 'молоко', reason: 'прокисло' },
              ]))(seen),
      ],
    ),
    rows: { '+written_off Молоко': { amount: 1 }, Молоко: { quantity: 2 } },
  },
  {
    said: 'Запомни: у Сони аллергия на орехи',
    answers: [
      call(['REMEMBER_FACT', { fact: 'У Сони аллергия на орехи' }]),
      call(['REMEMBER_FACT', { title: 'У Сони аллергия на орехи' }]),
    ],
    rows: { '+fact У Сони аллергия на орехи': {} },
  },
];

/**
 * Cases in both lists start from the one space given here and do not pass results on. The family
 * card shows this: from 63 000 it ends at 58 000 after the debt payment, 53 000 after the savings
 * transfer, 62 360 after the washing powder and 60 000 after the cash withdrawal, each time
 * counted from the start. A changed balance therefore touches several rows at once. The same holds
 * for tasks: the excursion task is still open and unassigned when a second case closes it, though
 * an earlier one gives it to somebody.
 */
export const HOUSEHOLD_OF_SIX: Place = { space: SPACE, requests: REQUESTS, slips: SLIPS };
