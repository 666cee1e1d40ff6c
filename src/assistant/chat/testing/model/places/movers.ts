/*
 * Sets up a played workspace for a furniture-moving firm and scripts the conversations held over
 * it. The space seeds staff, shelves, stock, money, debts, tasks and documents; every case then
 * pairs what a user says with the model answers to play and with the rows or reply text expected
 * afterwards. One list holds answers that go straight to the goal, the other answers that are
 * badly formed, incomplete or wrong at first. Both lists lean on the seed by exact item name and
 * by quantity, so the three constants have to change together. Due dates are counted from the
 * current day through helpers, not written out.
 */
import { dayIn } from '../company.ts';
import { call, say } from '../playedModel.ts';
import { daysTo, due, type RequestCase, SATURDAY, THURSDAY } from '../requestCase.ts';
import type { Place, Space } from '../space.ts';
import { create, edited, heard, moved, moveRef, paid } from '../usualAnswers.ts';
import { EMPTY_ITEM, written } from '../weakSlips.ts';

/**
 * Goods are tuples of name, quantity, unit, shelf and optional extras, and each shelf named there
 * also stands in `shelves`. Account balances already include the seeded moves: cash is 27 000 with
 * the 3500 fuel expense counted, which is why a later 800 payment is expected to leave 26 200. The
 * sofa task passes `undefined` as assignee to keep its options in the third slot. Some entries are
 * near twins on purpose of the cases below: two box sizes make "коробок" ambiguous, and two kinds
 * of straps hold 16 and 6. Just one task has `dueIn: 0`, which the replies about today's work rely
 * on.
 */
const SPACE: Space = {
  staff: ['Руслан Ахметов', 'Степан Лыков', 'Виктор Гущин'],
  shelves: ['Газель', 'Фургон', 'Гараж'],
  goods: [
    ['Ремни стяжные 5 м', 16, 'шт', 'Газель'],
    ['Ремни такелажные', 6, 'шт', 'Фургон'],
    ['Стрейч-плёнка 500 мм', 22, 'рул', 'Гараж', { min_quantity: 5 }],
    ['Пупырка', 150, 'м', 'Гараж'],
    ['Скотч широкий', 48, 'шт', 'Гараж', { min_quantity: 12 }],
    ['Коробки 60х40х40', 120, 'шт', 'Гараж'],
    ['Коробки 40х30х30', 90, 'шт', 'Гараж'],
    ['Пледы для мебели', 30, 'шт', 'Фургон'],
    ['Перчатки', 40, 'пара', 'Гараж'],
    ['Тележка', 3, 'шт', 'Фургон', { category: 'tool' }],
    ['Шуруповёрт', 2, 'шт', 'Газель', { category: 'tool' }],
    ['Антифриз', 10, 'л', 'Гараж'],
  ],
  accounts: { Наличка: 27_000, 'Карта Сбер': 94_000 },
  debts: { 'Долг за резину': 36_000 },
  moves: [
    ['Наличка', 'consumed', 3500, { note: 'Солярка' }],
    ['Карта Сбер', 'consumed', 2000, { note: 'Мойка фургона' }],
  ],
  tasks: [
    ['Переезд Климовых', 'Руслан Ахметов', { dueIn: 2, steps: ['Разобрать шкаф', 'Упаковать посуду'] }],
    ['Перевезти пианино', 'Степан Лыков', { priority: 'high', dueIn: 9 }],
    ['Пройти техосмотр', 'Виктор Гущин', { dueIn: 8 }],
    ['Поменять масло в Газели', 'Виктор Гущин', { dueIn: 0 }],
    ['Вывезти старый диван', undefined, { dueIn: 1 }],
  ],
  documents: {
    'Прайс на переезды': '<p>Газель с двумя грузчиками: 1800 ₽ в час.</p>',
    'Договор перевозки': '<p>1. Перевозчик отвечает за груз.</p>',
  },
};

/**
 * Expected quantities are worked out from the seed, not from the case before: gloves 40 - 4 = 36,
 * card 94 000 - 4200 = 89 800, large boxes 120 - 30 = 90. A key with a plus sign stands for a new
 * movement or task, a bare key for the item itself. Where `said` is an array, the answers line up
 * with its turns, so the box question must precede the movement. A document update carries the
 * whole body, old paragraph included, because the expected text equals the content sent. The
 * Thursday move is answered with 10:00 but expected as 07:00, three hours earlier.
 */
const REQUESTS: RequestCase[] = [
  {
    said: 'Выдал Степану 4 пары перчаток',
    answers: moved('Перчатки', 'issued', 4, { source_location: 'Гараж', target_location: 'Степан Лыков' }),
    rows: { '+issued Перчатки': { amount: 4, to: 'Степан Лыков' }, Перчатки: { quantity: 36 } },
  },
  {
    said: 'Заправились на 4200 с карты',
    answers: paid('Карта Сбер', 'issued', 4200, 'Заправка'),
    rows: { '+issued Карта Сбер': { amount: 4200 }, 'Карта Сбер': { quantity: 89_800 } },
  },
  {
    said: 'Пианино переносится на субботу, клиент попросил',
    answers: edited('Перевезти пианино', { due_date: dayIn(daysTo(SATURDAY)) }),
    rows: { 'Перевезти пианино': { due: due(daysTo(SATURDAY)) } },
  },
  {
    said: 'Что сегодня у Вити?',
    answers: say('У Виктора Гущина сегодня одна задача: поменять масло в Газели.'),
    reads: /поменять масло в Газели/,
  },
  {
    said: 'Взяли Фроловых, переезд в четверг в 10 утра, поедут Руслан и Степан',
    answers: create('Переезд Фроловых', {
      assignee_name: 'Руслан Ахметов, Степан Лыков',
      due_date: `${dayIn(daysTo(THURSDAY))}T10:00`,
    }),
    rows: {
      '+task Переезд Фроловых': {
        people: 'Руслан Ахметов, Степан Лыков',
        due: `${dayIn(daysTo(THURSDAY))} 07:00`,
      },
    },
  },
  {
    said: 'В прайс допиши: подъём пианино 5000',
    answers: call([
      'UPDATE_DOCUMENT_DRAFT',
      ({ ref }) => ({
        id: ref('Прайс на переезды'),
        content: '<p>Газель с двумя грузчиками: 1800 ₽ в час.</p><p>Подъём пианино: 5000 ₽.</p>',
      }),
    ]),
    rows: {
      'Прайс на переезды': {
        text: '<p>Газель с двумя грузчиками: 1800 ₽ в час.</p><p>Подъём пианино: 5000 ₽.</p>',
      },
    },
  },
  {
    said: ['На Климовых ушло 30 коробок', 'больших'],
    answers: [
      say('Каких коробок: 60х40х40 или 40х30х30?'),
      moved('Коробки 60х40х40', 'issued', 30, { source_location: 'Гараж', target_location: 'Переезд Климовых' }),
    ],
    rows: { '+issued Коробки 60х40х40': { amount: 30 }, 'Коробки 60х40х40': { quantity: 90 } },
  },
  {
    said: ['Диван вывезли', 'За свалку отдали 800 наличкой'],
    answers: [edited('Вывезти старый диван', { status: 'done' }), paid('Наличка', 'issued', 800, 'Свалка')],
    rows: {
      'Вывезти старый диван': { status: 'done' },
      '+issued Наличка': { amount: 800 },
      Наличка: { quantity: 26_200 },
    },
  },
];

/**
 * With one `said` and several answers, the later answer is the corrected attempt; a lone answer
 * must reach the rows despite its flaws. Setting bubble wrap to 110 has to yield an issue of 150 -
 * 110 = 40, and -2 of antifreeze an amount of 2. The film receipt comes with a quantity update to
 * 32, yet 22 + 10 must count once, not end at 42. Claiming the oil task is done changes nothing,
 * so an edit follows. The lookarounds around 6 reject the 16 of the other straps. `readsNot` keeps
 * calls written as plain text out of the reply, even with the last closing tag absent.
 */
const SLIPS: RequestCase[] = [
  {
    said: 'вите напомни завтра страховку продлить',
    answers: [
      create('Продлить страховку', { assignee_name: 'Витя', due_date: dayIn(1), estimated_hours: 0 }),
      create('Продлить страховку', { assignee_name: 'Виктор Гущин', due_date: dayIn(1) }),
    ],
    rows: { '+task Продлить страховку': { people: 'Виктор Гущин', due: due(1) } },
  },
  {
    said: 'на климовых ещё степана поставь',
    answers: [
      edited('Переезд Климовых', { assignee_name: 'Степан Лыков' }),
      call([
        'UPDATE_TASK_ASSIGNEES',
        ({ ref }) => ({ id: ref('Переезд Климовых'), assignee_names: 'Степан Лыков', mode: 'add' }),
      ]),
    ],
    rows: { 'Переезд Климовых': { people: 'Руслан Ахметов, Степан Лыков' } },
  },
  {
    said: 'выдал руслану 40 метров пупырки',
    answers: call(['UPDATE_ASSET_DRAFT', ({ ref }) => ({ id: ref('Пупырка'), quantity: 110 })]),
    rows: { '+issued Пупырка': { amount: 40 }, Пупырка: { quantity: 110 } },
  },
  {
    said: 'долг за резину закрыли весь, с карты',
    answers: [
      call(['PAY_DEBT', { quantity_change: '36000 руб', debt_name: 'резина', cash_name: 'карта' }]),
      call([
        'PAY_DEBT',
        ({ ref }) => ({
          quantity_change: 36_000,
          debt_asset_id: ref('Долг за резину'),
          cash_asset_id: ref('Карта Сбер'),
        }),
      ]),
    ],
    rows: {
      '+consumed Карта Сбер': { amount: 36_000 },
      '+consumed Долг за резину': { amount: 36_000 },
      'Карта Сбер': { quantity: 58_000 },
      'Долг за резину': { quantity: 0 },
    },
  },
  {
    said: 'масло в газели поменяли',
    answers: [
      say('Отлично! Отметила задачу «Поменять масло в Газели» как выполненную.'),
      edited('Поменять масло в Газели', { status: 'done' }),
    ],
    rows: { 'Поменять масло в Газели': { status: 'done' } },
  },
  {
    said: 'ремней такелажных скока у нас',
    answers: [
      call([
        'QUERY_WORKSPACE',
        {
          entity: 'assets',
          operation: 'sum',
          search: 'ремней такелажных',
          from: '',
          to: '',
          status: '',
          event_types: [],
          domain: 'stock',
        },
      ]),
      heard(/(?<!\d)6(?!\d)/, 'Такелажных ремней 6 штук.', say('Такелажных ремней нет.')),
    ],
    reads: /(?<!\d)6(?!\d)/,
  },
  {
    said: 'перчатки все в фургон переложили',
    answers: call([
      'UPDATE_ASSET_DRAFT',
      ({ ref }) => ({ ...EMPTY_ITEM, id: ref('Перчатки'), section_id: 'Фургон', status: 'available' }),
    ]),
    rows: { Перчатки: { shelf: 'Фургон' } },
  },
  {
    said: 'степану важная задача забрать ключи у климовых',
    answers: [
      create('Забрать ключи у Климовых', { assignee_name: 'Степану', priority: 'важная', due_date: 'null' }),
      create('Забрать ключи у Климовых', { assignee_name: 'Степан Лыков', priority: 'high' }),
    ],
    rows: { '+task Забрать ключи у Климовых': { people: 'Степан Лыков', priority: 'high' } },
  },
  {
    said: 'мойку фургона убери, её не было',
    answers: [
      call(['DELETE_INVENTORY_EVENT_DRAFT', { id: 'Мойка фургона' }]),
      call(['DELETE_INVENTORY_EVENT_DRAFT', (seen) => ({ id: moveRef(seen, 'Расход Карта Сбер') })]),
    ],
    // The account and its movement bear one name.
    rows: { 'Карта Сбер': null },
  },
  {
    said: 'скока налички осталось',
    answers: [
      written(() => 'QUERY_WORKSPACE(entity="assets", operation="list", search="Наличка")'),
      heard(/27\s?000/, 'Наличными 27 000 ₽.', say('Наличных нет.')),
    ],
    reads: /27\s?000/,
    readsNot: /QUERY_WORKSPACE/,
  },
  {
    said: 'солярка вышла не 3500, а 3800',
    answers: [
      paid('Наличка', 'issued', 3800, 'Солярка'),
      call([
        'UPDATE_INVENTORY_EVENT_DRAFT',
        (seen) => ({ id: moveRef(seen, 'Расход Наличка'), quantity_change: 3800 }),
      ]),
    ],
    // The account, 26 700 now, and its movement bear one name.
    rows: { Наличка: { amount: 3800 } },
  },
  {
    said: 'задачу про пианино удали, клиент отказался',
    answers: call(['ARCHIVE_TASKS_BATCH', ({ ref }) => ({ ids: ref('Перевезти пианино'), all: false })]),
    rows: { 'Перевезти пианино': null },
  },
  {
    said: 'привезли ещё один шурик',
    answers: [
      call(['CREATE_ASSET_DRAFT', { name: 'Шуруповёрт', category: 'tool', quantity: 1, unit: 'шт' }]),
      moved('Шуруповёрт', 'received', 1, { target_location: 'Газель' }),
    ],
    rows: { '+received Шуруповёрт': { amount: 1 }, Шуруповёрт: { quantity: 3 } },
  },
  {
    said: 'стрейча 10 рулонов пришло',
    answers: [
      call(
        [
          'CREATE_INVENTORY_EVENT_DRAFT',
          ({ ref }) => ({ event_type: 'received', quantity_change: 10, asset_id: ref('Стрейч-плёнка 500 мм') }),
        ],
        ['UPDATE_ASSET_DRAFT', ({ ref }) => ({ id: ref('Стрейч-плёнка 500 мм'), quantity: 32 })],
      ),
      moved('Стрейч-плёнка 500 мм', 'received', 10),
    ],
    rows: { '+received Стрейч-плёнка 500 мм': { amount: 10 }, 'Стрейч-плёнка 500 мм': { quantity: 32 } },
  },
  {
    said: 'антифриза 2 литра витя взял',
    answers: call([
      'CREATE_INVENTORY_EVENT_DRAFT',
      { event_type: 'issued', quantity_change: -2, asset_name: 'антифриза', target_location: 'Витя' },
    ]),
    rows: { '+issued Антифриз': { amount: 2 }, Антифриз: { quantity: 8 } },
  },
  {
    said: 'в описание пианино добавь 4 этаж без лифта',
    answers: [
      edited('Перевезти пианино', {
        title: 'Перевезти пианино',
        description: '4 этаж без лифта',
        priority: '',
        status: '',
        checklist: [],
        clear: [],
      }),
      edited('Перевезти пианино', { description: '4 этаж без лифта' }),
    ],
    rows: { 'Перевезти пианино': { text: '4 этаж без лифта' } },
  },
  {
    said: 'какие задачи на сегодня',
    answers: [
      call(['QUERY_WORKSPACE', { entity: 'tasks', date_field: 'due_date', from: dayIn(0), to: dayIn(0) }]),
      heard(/Поменять масло|: 1\./, 'На сегодня одна задача: поменять масло в Газели.', say('На сегодня задач нет.')),
    ],
    reads: /поменять масло/i,
  },
  {
    said: 'пианино пока на паузу, степан на больничном',
    answers: call([
      'PROPOSE_STATUS_CHANGE',
      ({ ref }) => ({ entity_type: 'task', entity_id: ref('Перевезти пианино'), proposed_status: 'on_hold' }),
    ]),
    rows: { 'Перевезти пианино': { status: 'blocked' } },
  },
  {
    said: 'руслан взял 5000 налички на солярку',
    answers: [
      call([
        'CREATE_INVENTORY_EVENT_DRAFT',
        {
          event_type: 'transferred',
          quantity_change: 5000,
          asset_name: 'Наличка',
          source_location: 'Наличка',
          target_location: 'Руслан Ахметов',
          note: 'солярка',
        },
      ]),
      paid('Наличка', 'issued', 5000, 'Солярка, Руслан Ахметов'),
    ],
    rows: { '+consumed Наличка': { amount: 5000 }, Наличка: { quantity: 22_000 } },
  },
  {
    said: 'завтра перезвонить фролову, и маленьких коробок 20 привезли',
    answers: written(
      ({ ref }) =>
        `<tool_call>\n{"name": "CREATE_TASK_DRAFT", "arguments": {"title": "Перезвонить Фролову", "due_date": "${dayIn(1)}"}}\n</tool_call>\n<tool_call>\n{"name": "CREATE_INVENTORY_EVENT_DRAFT", "arguments": {"event_type": "received", "quantity_change": 20, "asset_id": "${ref('Коробки 40х30х30')}"}}`,
    ),
    rows: {
      '+task Перезвонить Фролову': { due: due(1) },
      '+received Коробки 40х30х30': { amount: 20 },
      'Коробки 40х30х30': { quantity: 110 },
    },
    readsNot: /tool_call/,
  },
];

/**
 * Both lists share the one space, so a changed seed value has to be carried into the cases of
 * either list. Raising the small boxes from 90 to 100, for example, turns the expected 110 after a
 * delivery of 20 into 120, and a different cash balance breaks the pattern for 27 000 as well as
 * the sums after payments. Renaming an item also means renaming it in the `ref` lookups, the row
 * keys and the `moveRef` texts, which are plain strings that the type checker won't tie to the
 * seed. The constants stay private to the module; other code reaches them through this object
 * alone.
 */
export const MOVERS: Place = { space: SPACE, requests: REQUESTS, slips: SLIPS };
