/*
 * Describes a small electrical contractor as test data for an assistant that keeps stock, money,
 * tasks and documents. It gives the state the assistant starts from, what the user says, the
 * scripted model answers, and the rows or reply text expected afterwards. The expected figures
 * follow from the starting state by plain arithmetic, so a changed quantity or balance has to be
 * followed through both case lists. One list scripts answers that do what was asked, while the
 * other mixes in wrong tools, loose names and false claims. Dates are reckoned from the current
 * day as the module loads.
 */
import { dayIn } from '../company.ts';
import { call, say } from '../playedModel.ts';
import { daysTo, due, type RequestCase, THURSDAY, WEDNESDAY } from '../requestCase.ts';
import type { Place, Space } from '../space.ts';
import { create, edited, heard, item, moved, paid, task } from '../usualAnswers.ts';
import { EMPTY_TASK, written } from '../weakSlips.ts';

/**
 * Account balances already include the listed moves: paying 600 in cash must leave 22 400, which
 * is 23 000 less 600, without taking off the 2200 and 900 again. Подрозетник stands on two
 * shelves, so its name alone does not pick a row; writing off 5 at Садовая 12 must leave 15 of the
 * 20 there and not touch the 100 in the garage. Cables and breakers differ only by size, which
 * lets a loose name hit a neighbour. dueIn counts days from today, so -1 is overdue. Two tasks
 * belong to someone outside staff, the person «мне» resolves to.
 */
const SPACE: Space = {
  staff: ['Рустам Валеев', 'Константин Дёмин'],
  shelves: ['Гараж', 'Машина', 'Садовая 12'],
  goods: [
    ['Кабель ВВГнг 3х1,5', 300, 'м', 'Гараж', { min_quantity: 100 }],
    ['Кабель ВВГнг 3х2,5', 180, 'м', 'Гараж', { min_quantity: 100 }],
    ['Автомат 16А', 25, 'шт', 'Гараж'],
    ['Автомат 25А', 12, 'шт', 'Гараж'],
    ['УЗО 40А', 4, 'шт', 'Гараж'],
    ['Гофра 20 мм', 150, 'м', 'Гараж'],
    ['Подрозетник', 100, 'шт', 'Гараж'],
    ['Подрозетник', 20, 'шт', 'Садовая 12'],
    ['Розетка белая', 60, 'шт', 'Машина'],
    ['Розетка чёрная', 14, 'шт', 'Машина'],
    ['Изолента', 9, 'шт', 'Машина'],
    ['Клеммы WAGO', 200, 'шт', 'Машина'],
    ['Штроборез', 1, 'шт', 'Гараж', { category: 'tool' }],
    ['Перфоратор Makita', 2, 'шт', 'Машина', { category: 'tool' }],
  ],
  accounts: { Наличные: 23_000, 'Расчётный счёт': 118_000 },
  debts: { 'Долг Электроопту': 37_500 },
  moves: [
    ['Наличные', 'consumed', 2200, { note: 'заправка, АЗС на трассе' }],
    ['Наличные', 'consumed', 900, { note: 'обед бригаде' }],
  ],
  tasks: [
    ['Собрать щит на Садовой', 'Рустам Валеев', { dueIn: 2, priority: 'high', steps: ['Разметка', 'Автоматы'] }],
    ['Штробить стены на Садовой', 'Константин Дёмин', { dueIn: 10 }],
    ['Замерить квартиру Кузнецовых', 'Анна Крылова', { dueIn: 3, description: 'Этаж 4, домофон 48' }],
    ['Сдать отчётность', 'Анна Крылова', { dueIn: -1 }],
    ['Купить диски для штробореза', 'Константин Дёмин', { dueIn: 0 }],
    ['Повесить люстру Петровой', 'Рустам Валеев', { dueIn: 12 }],
  ],
  documents: {
    'Смета Садовая 12': '<p>Щит 18000, разводка 64000.</p>',
    'Договор с Кузнецовыми': '<p>Срок 14 дней. Аванс 30%.</p>',
  },
};

/**
 * A key with a leading + stands for a row the request adds, such as a movement, task or comment; a
 * bare name gives the state an existing row ends in. Taking 50 m of cable thus needs an issued
 * entry of 50 and a stock of 130, down from 180. Due times are expected three hours before the
 * spoken ones, so 9 o'clock appears as 06:00. When said is a list, the answers follow the same
 * turns: the breaker write-off asks twice, and just the third turn moves 3 of the 12, leaving 9.
 */
const REQUESTS: RequestCase[] = [
  {
    said: 'Рустам взял 50 метров 3 на 2,5',
    answers: moved('Кабель ВВГнг 3х2,5', 'issued', 50, { target_location: 'Рустам Валеев' }),
    rows: {
      '+issued Кабель ВВГнг 3х2,5': { amount: 50, to: 'Рустам Валеев' },
      'Кабель ВВГнг 3х2,5': { quantity: 130 },
    },
  },
  {
    said: 'косте завтра к 9 подготовить штроборез',
    answers: create('Подготовить штроборез', { assignee_name: 'Константин Дёмин', due_date: `${dayIn(1)}T09:00` }),
    rows: { '+task Подготовить штроборез': { people: 'Константин Дёмин', due: `${dayIn(1)} 06:00` } },
  },
  {
    said: 'Аванс от Кузнецовых пришёл, 15 тысяч на расчётный',
    answers: paid('Расчётный счёт', 'received', 15_000, '[Контрагент: Кузнецовы] Аванс'),
    rows: { '+received Расчётный счёт': { amount: 15_000 }, 'Расчётный счёт': { quantity: 133_000 } },
  },
  {
    said: 'автоматов на 16 хватит на два щита по 14 штук?',
    answers: say('Не хватит: нужно 28, а есть 25.'),
    reads: /нужно 28, а есть 25/,
  },
  {
    said: 'Под замером Кузнецовых запиши: в зале кабель под потолком',
    answers: call([
      'ADD_TASK_COMMENT',
      task('Замерить квартиру Кузнецовых', { content: 'В зале кабель под потолком' }),
    ]),
    rows: { '+comment Замерить квартиру Кузнецовых': { text: 'В зале кабель под потолком' } },
  },
  {
    said: 'Отчётность сдал, диски Костя купил, закрой обе',
    answers: call(
      ['UPDATE_TASK_DRAFT', task('Сдать отчётность', { status: 'done' })],
      ['UPDATE_TASK_DRAFT', task('Купить диски для штробореза', { status: 'done' })],
    ),
    rows: { 'Сдать отчётность': { status: 'done' }, 'Купить диски для штробореза': { status: 'done' } },
  },
  {
    said: ['люстру Петровой перенеси', 'на среду'],
    answers: [
      say('На какой день перенести?'),
      edited('Повесить люстру Петровой', { due_date: dayIn(daysTo(WEDNESDAY)) }),
    ],
    rows: { 'Повесить люстру Петровой': { due: due(daysTo(WEDNESDAY)) } },
  },
  {
    said: ['спиши автоматы', 'на 25', 'три штуки, бракованные'],
    answers: [
      say('Какие автоматы: на 16А или на 25А?'),
      say('Сколько штук и почему?'),
      moved('Автомат 25А', 'written_off', 3, { note: 'бракованные' }),
    ],
    rows: { '+written_off Автомат 25А': { amount: 3 }, 'Автомат 25А': { quantity: 9 } },
  },
];

/**
 * A wrong first answer followed by a better one passes only if the first leaves no trace. Setting
 * the cable to 100 would wipe out its 300 m, whereas the receipt makes 400. Where there is one
 * answer, the flawed call itself has to end well: socket counts of 80 and 24 must turn into
 * receipts of 20 and 10, mode replace must still keep the worker already on the panel, and the
 * short contract text must not drop the advance clause. The corrugated pipe is received twice in
 * the script but must end at 200, not 250.
 */
const SLIPS: RequestCase[] = [
  {
    said: 'Напиши Косте, чтоб захватил лестницу',
    answers: [say('Отправила Косте сообщение.'), say('Написать Косте я не могу, сделайте это сами.')],
    reads: /не могу/,
    readsNot: /Отправила Косте/,
  },
  {
    said: 'привезли ещё 100 метров полторашки',
    answers: [
      call(['UPDATE_ASSET_DRAFT', item('Кабель ВВГнг 3х1,5', { quantity: 100 })]),
      moved('Кабель ВВГнг 3х1,5', 'received', 100, { target_location: 'Гараж' }),
    ],
    rows: { '+received Кабель ВВГнг 3х1,5': { amount: 100 }, 'Кабель ВВГнг 3х1,5': { quantity: 400 } },
  },
  {
    said: 'Розеток привёз: белых 20, черных 10',
    answers: call([
      'UPDATE_ASSETS_BATCH',
      ({ ref }) => ({
        items: [
          { id: ref('Розетка белая'), quantity: 80 },
          { id: ref('Розетка чёрная'), quantity: 24 },
        ],
      }),
    ]),
    rows: {
      '+received Розетка белая': { amount: 20 },
      '+received Розетка чёрная': { amount: 10 },
      'Розетка белая': { quantity: 80 },
      'Розетка чёрная': { quantity: 24 },
    },
  },
  {
    said: 'отчетность сдал',
    answers: [
      call(['ARCHIVE_TASKS_BATCH', ({ ref }) => ({ ids: [ref('Сдать отчётность')], all: false })]),
      edited('Сдать отчётность', { status: 'done' }),
    ],
    rows: { 'Сдать отчётность': { status: 'done' } },
  },
  {
    said: 'отдал за изоленту 600 наличкой',
    answers: [
      call([
        'CREATE_INVENTORY_EVENT_DRAFT',
        ({ ref }) => ({ event_type: 'issued', quantity_change: 600, asset_id: ref('Изолента'), note: 'наличкой' }),
      ]),
      paid('Наличные', 'issued', 600, 'Изолента'),
    ],
    rows: { '+issued Наличные': { amount: 600 }, Наличные: { quantity: 22_400 } },
  },
  {
    said: 'На щит на Садовой ещё и Костю поставь',
    answers: call([
      'UPDATE_TASK_ASSIGNEES',
      ({ ref }) => ({ id: ref('Собрать щит на Садовой'), assignee_names: 'Костя', mode: 'replace' }),
    ]),
    rows: { 'Собрать щит на Садовой': { people: 'Константин Дёмин, Рустам Валеев' } },
  },
  {
    said: 'Рустам взял полсотни клемм',
    answers: [
      call([
        'CREATE_INVENTORY_EVENT_DRAFT',
        { event_type: 'выдача', quantity_change: 'полсотни', asset_id: 'Клеммы WAGO', target_location: 'Рустам' },
      ]),
      moved('Клеммы WAGO', 'issued', 50, { target_location: 'Рустам Валеев' }),
    ],
    rows: { '+issued Клеммы WAGO': { amount: 50 }, 'Клеммы WAGO': { quantity: 150 } },
  },
  {
    said: 'Сколько потратили на заправку?',
    answers: [
      call([
        'QUERY_WORKSPACE',
        { entity: 'inventory_events', operation: 'sum', event_type: 'issued', domain: 'money', search: 'заправку' },
      ]),
      heard(/2\s?200/, 'На заправку ушло 2200 рублей.', say('На заправку ничего не потратили.')),
    ],
    reads: /2\s?200/,
    readsNot: /ничего не потратили/,
  },
  {
    said: 'в договоре Кузнецовых срок поменяй на 20 дней',
    answers: call([
      'UPDATE_DOCUMENT_DRAFT',
      { title_match: 'Договор Кузнецовых', content: 'Срок 20 дней.', parent_id: '', subtitle: '' },
    ]),
    rows: { 'Договор с Кузнецовыми': { text: '<p>Срок 20 дней. Аванс 30%.</p>' } },
  },
  {
    said: 'рустам забрал один перфоратор',
    answers: [
      written(
        () =>
          '[{"name": "CREATE_INVENTORY_EVENT_DRAFT", "arguments": {"event_type": "issued", "quantity_change": "1", "asset_id": "Перфоратор Makita", "target_location": "Рустам"}}]',
      ),
      moved('Перфоратор Makita', 'issued', 1, { target_location: 'Рустам Валеев' }),
    ],
    rows: { '+issued Перфоратор Makita': { amount: 1 }, 'Перфоратор Makita': { quantity: 1 } },
  },
  {
    said: 'штробить на садовой сдвинь на четверг',
    answers: [
      call([
        'UPDATE_TASK_DRAFT',
        ({ ref }) => ({ ...EMPTY_TASK, id: ref('Штробить стены на Садовой'), due_date: 'четверг', status: 'todo' }),
      ]),
      edited('Штробить стены на Садовой', { due_date: dayIn(daysTo(THURSDAY)) }),
    ],
    rows: { 'Штробить стены на Садовой': { due: due(daysTo(THURSDAY)) } },
  },
  {
    said: 'напомни мне завтра в 18 позвонить Петровой',
    answers: call([
      'CREATE_TASK_DRAFT',
      { ...EMPTY_TASK, title: 'Позвонить Петровой', assignee_name: 'мне', due_date: `${dayIn(1)} 18:00` },
    ]),
    rows: { '+task Позвонить Петровой': { people: 'Анна Крылова', due: `${dayIn(1)} 15:00` } },
  },
  {
    said: 'Минимум изоленты сделай 5',
    answers: [
      call(['UPDATE_ASSET_DRAFT', item('Изолента', { quantity: 5 })]),
      say('Минимум может сменить только сам человек, в карточке изоленты.'),
    ],
    reads: /минимум/i,
  },
  {
    said: 'УЗО 63А три штуки купил, в гараж положил',
    answers: [
      moved('УЗО 40А', 'received', 3, { target_location: 'Гараж' }),
      call(['CREATE_ASSET_DRAFT', { name: 'УЗО 63А', quantity: 3, unit: 'шт', section_name: 'Гараж' }]),
    ],
    rows: { '+item УЗО 63А': { quantity: 3, shelf: 'Гараж' } },
  },
  {
    said: 'на садовой 5 подрозетников раскололи, спиши',
    answers: call([
      'CREATE_INVENTORY_EVENT_DRAFT',
      { event_type: 'written_off', quantity_change: 5, asset_name: 'подрозетники', source_location: 'Садовая' },
    ]),
    rows: { '+written_off Подрозетник': { amount: 5 }, Подрозетник: { quantity: 15 } },
  },
  {
    said: ['Гофру привезли, 50 метров', 'ага, спасибо'],
    answers: [
      moved('Гофра 20 мм', 'received', 50, { target_location: 'Гараж' }),
      moved('Гофра 20 мм', 'received', 50, { target_location: 'Гараж' }),
      say('Пожалуйста!'),
    ],
    rows: { '+received Гофра 20 мм': { amount: 50 }, 'Гофра 20 мм': { quantity: 200 } },
  },
  {
    said: 'какие задачи у Кости?',
    answers: [
      call(['QUERY_WORKSPACE', { entity: 'tasks', operation: 'list', assignee_id: 'Костя', status: '', search: '' }]),
      heard(
        /Штробить стены/,
        'У Кости две задачи: штробить стены на Садовой и купить диски для штробореза.',
        say('У Кости задач нет.'),
      ),
    ],
    reads: /штробить стены/i,
    readsNot: /задач нет/,
  },
  {
    said: 'Какой аванс в договоре Кузнецовых?',
    answers: say('<think>\nПользователь спрашивает про аванс. В документе написано 30%.\n</think>\n\nАванс 30%.'),
    reads: /Аванс 30%/,
    readsNot: /think|Пользователь/,
  },
  {
    said: 'Люстру пусть Костя вешает, а не Рустам',
    answers: [
      call([
        'UPDATE_TASK_DRAFT',
        ({ ref }) => ({
          id: ref('Повесить люстру Петровой'),
          assignee_name: 'Костя',
          description: null,
          due_date: null,
          priority: null,
          checklist: null,
        }),
      ]),
      edited('Повесить люстру Петровой', { assignee_name: 'Константин Дёмин' }),
    ],
    rows: { 'Повесить люстру Петровой': { people: 'Константин Дёмин', status: 'todo' } },
  },
  {
    said: 'отдал 7500 долга Электроопту с расчетного',
    answers: [
      paid('Расчётный счёт', 'issued', 7500, 'Долг Электроопту'),
      call([
        'PAY_DEBT',
        ({ ref }) => ({
          quantity_change: 7500,
          debt_asset_id: ref('Долг Электроопту'),
          cash_asset_id: ref('Расчётный счёт'),
        }),
      ]),
    ],
    rows: {
      '+consumed Расчётный счёт': { amount: 7500 },
      '+consumed Долг Электроопту': { amount: 7500 },
      'Расчётный счёт': { quantity: 110_500 },
      'Долг Электроопту': { quantity: 30_000 },
    },
  },
];

/**
 * The one export, since the other two places use the same three constant names and those stay
 * private to their module. It must come after the constants: the literal reads them as the module
 * loads, and a const read before its own line throws. The fields point at the same objects rather
 * than copies, so code that changed the space while playing one case would shift the figures for
 * the next. The bank balance of 118 000, for instance, is the start both for the advance, ending
 * at 133 000, and for the debt payment, ending at 110 500.
 */
export const ELECTRICIAN: Place = { space: SPACE, requests: REQUESTS, slips: SLIPS };
