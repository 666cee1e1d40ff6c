/*
 * Builds a strawberry farm's opening records and the conversations played against them: what a
 * person says, what the played model answers, and what the records or the reply must show
 * afterwards. Answers that need a record's reference are functions that look it up by name at play
 * time, while the rest are plain arguments. Expected figures are worked out by hand from the
 * opening ones, so a changed quantity or title has to be carried into the cases that use it. Dates
 * are day offsets from today, and those outside arrow functions are computed once, when the module
 * loads.
 */
import { dayIn } from '../company.ts';
import { call, say } from '../playedModel.ts';
import { daysTo, due, FRIDAY, type RequestCase, SATURDAY, THURSDAY } from '../requestCase.ts';
import type { Place, Space } from '../space.ts';
import { create, edited, heard, item, moved, movement, paid, task } from '../usualAnswers.ts';
import { EMPTY_TASK, written } from '../weakSlips.ts';

/**
 * Balances here already include the listed moves. The card stands at 96_000 with 7400 and 3200
 * spent, and a sale of 8400 is expected to bring it to 104_400, with neither expense taken off
 * again. Goods and movements name shelves by the exact text in shelves, and cases find records by
 * the names given here, so renaming one means renaming it below too. The petrol note is what the
 * spending question searches for, which keeps the 7400 for electricity out of the 3200. One task
 * belongs to a person outside staff, the same one that "мне" stands for in a reminder below.
 */
const SPACE: Space = {
  staff: ['Галина Сомова', 'Рустам Юсупов'],
  shelves: ['Теплица 1', 'Теплица 2', 'Подсобка', 'Холодная камера'],
  goods: [
    ['Клубника Альбион', 64, 'кг', 'Холодная камера'],
    ['Клубника Клери', 38, 'кг', 'Холодная камера'],
    ['Рассада Альбион', 400, 'шт', 'Теплица 1'],
    ['Рассада Клери', 250, 'шт', 'Теплица 2'],
    ['Контейнеры 250 г', 900, 'шт', 'Подсобка', { min_quantity: 300 }],
    ['Контейнеры 500 г', 350, 'шт', 'Подсобка', { min_quantity: 200 }],
    ['Кокосовый субстрат', 24, 'мешок', 'Подсобка'],
    ['Кальциевая селитра', 45, 'кг', 'Подсобка'],
    ['Монокалийфосфат', 12, 'кг', 'Подсобка'],
    ['Капельницы', 120, 'шт', 'Подсобка'],
    ['Шмели', 2, 'улей', 'Теплица 1'],
    ['Опрыскиватель', 2, 'шт', 'Подсобка', { category: 'tool' }],
    ['pH-метр', 1, 'шт', 'Теплица 1', { category: 'tool' }],
  ],
  accounts: { Касса: 18_500, 'Карта Сбер': 96_000 },
  debts: { 'Долг за рассаду': 60_000 },
  moves: [
    ['Кальциевая селитра', 'consumed', 5, { source_location: 'Подсобка', note: 'раствор для первой теплицы' }],
    ['Карта Сбер', 'consumed', 7400, { note: 'Электричество' }],
    ['Карта Сбер', 'consumed', 3200, { note: 'Бензин' }],
  ],
  tasks: [
    ['Подрезать усы во второй теплице', 'Галина Сомова', { dueIn: 2 }],
    ['Починить форточку', 'Рустам Юсупов', { dueIn: 1 }],
    [
      'Подготовить теплицу к зиме',
      'Рустам Юсупов',
      { dueIn: 12, description: 'Начать с первой теплицы.', steps: ['Проверить котёл', 'Заклеить щели'] },
    ],
    ['Сдать ягоду на анализ', 'Анна Крылова', { priority: 'high', dueIn: 4 }],
    ['Отвезти клубнику в кафе «Мята»', 'Рустам Юсупов', { dueIn: 0 }],
    ['Заказать шмелей', undefined, { dueIn: 20 }],
  ],
  documents: {
    'График полива': '<p>Утро: 8:00, 5 минут.</p><p>Вечер: 18:00, 5 минут.</p>',
    'Прайс на ягоду': '<p>Альбион 600 ₽, Клери 550 ₽ за кг.</p>',
  },
};

/**
 * Answers are played in order, one per model step and not one per phrase: the petrol question is a
 * single phrase with two answers, first the query, then a reply that gives 3200 only if that
 * number was heard. A key with "+" expects a record made during the talk, and a plain key expects
 * the state of a record. Picking 14 kg of Альбион therefore needs a receipt of 14 and a balance of
 * 64 + 14 = 78. Paying 20_000 of the debt lowers two balances, the card to 76_000 and the debt to
 * 40_000. The petrol query starts at the month's first day, made by cutting today's date to year
 * and month and adding "-01".
 */
const REQUESTS: RequestCase[] = [
  {
    said: 'Собрали сегодня 14 кило альбиона и 9 клери',
    answers: call(
      [
        'CREATE_INVENTORY_EVENT_DRAFT',
        movement('Клубника Альбион', 'received', 14, { target_location: 'Холодная камера' }),
      ],
      [
        'CREATE_INVENTORY_EVENT_DRAFT',
        movement('Клубника Клери', 'received', 9, { target_location: 'Холодная камера' }),
      ],
    ),
    rows: {
      '+received Клубника Альбион': { amount: 14 },
      'Клубника Альбион': { quantity: 78 },
      '+received Клубника Клери': { amount: 9 },
      'Клубника Клери': { quantity: 47 },
    },
  },
  {
    said: ['Продали ягоды на 8400', 'на карту'],
    answers: [
      say('Куда пришли деньги: в кассу или на карту Сбер?'),
      paid('Карта Сбер', 'received', 8400, 'Продажа ягоды'),
    ],
    rows: { '+received Карта Сбер': { amount: 8400 }, 'Карта Сбер': { quantity: 104_400 } },
  },
  {
    said: ['Поставь Рустаму заменить фильтр на насосе', 'к четвергу'],
    answers: [
      create('Заменить фильтр на насосе', { assignee_name: 'Рустам Юсупов' }),
      edited('Заменить фильтр на насосе', { due_date: dayIn(daysTo(THURSDAY)) }),
    ],
    rows: { '+task Заменить фильтр на насосе': { people: 'Рустам Юсупов', due: due(daysTo(THURSDAY)) } },
  },
  {
    said: 'Сколько в этом месяце ушло на бензин?',
    answers: [
      call([
        'QUERY_WORKSPACE',
        {
          entity: 'inventory_events',
          operation: 'sum',
          domain: 'money',
          event_types: ['issued', 'consumed'],
          search: 'бензин',
          from: `${dayIn(0).slice(0, 7)}-01`,
          to: dayIn(1),
        },
      ]),
      heard(/3\s?200/, 'На бензин ушло 3200 рублей.', say('Расходов на бензин не нашла.')),
    ],
    reads: /3\s?200/,
  },
  {
    said: 'В график полива добавь обед в 13:00, тоже 5 минут',
    answers: call([
      'UPDATE_DOCUMENT_DRAFT',
      task('График полива', {
        content: '<p>Утро: 8:00, 5 минут.</p><p>Обед: 13:00, 5 минут.</p><p>Вечер: 18:00, 5 минут.</p>',
      }),
    ]),
    rows: {
      'График полива': {
        text: '<p>Утро: 8:00, 5 минут.</p><p>Обед: 13:00, 5 минут.</p><p>Вечер: 18:00, 5 минут.</p>',
      },
    },
  },
  {
    said: 'Рустам забрал 30 капельниц',
    answers: moved('Капельницы', 'issued', 30, { source_location: 'Подсобка', target_location: 'Рустам Юсупов' }),
    rows: { '+issued Капельницы': { amount: 30, to: 'Рустам Юсупов' }, Капельницы: { quantity: 90 } },
  },
  {
    said: 'Форточку починили. И поставь Гале на пятницу помыть стёкла в первой теплице',
    answers: call(
      ['UPDATE_TASK_DRAFT', task('Починить форточку', { status: 'done' })],
      [
        'CREATE_TASK_DRAFT',
        {
          title: 'Помыть стёкла в первой теплице',
          assignee_name: 'Галина Сомова',
          due_date: dayIn(daysTo(FRIDAY)),
        },
      ],
    ),
    rows: {
      'Починить форточку': { status: 'done' },
      '+task Помыть стёкла в первой теплице': { people: 'Галина Сомова', due: due(daysTo(FRIDAY)) },
    },
  },
  {
    said: 'Погасили 20 тысяч долга за рассаду, с карты',
    answers: call([
      'PAY_DEBT',
      ({ ref }) => ({
        quantity_change: 20_000,
        debt_asset_id: ref('Долг за рассаду'),
        cash_asset_id: ref('Карта Сбер'),
      }),
    ]),
    rows: {
      '+consumed Карта Сбер': { amount: 20_000 },
      '+consumed Долг за рассаду': { amount: 20_000 },
      'Карта Сбер': { quantity: 76_000 },
      'Долг за рассаду': { quantity: 40_000 },
    },
  },
];

/**
 * Answers here are clumsy on purpose, and the rows state what the person meant. With two answers,
 * the first is the slip and the second the corrected try; with one, the result must come from the
 * slip itself. Ten sacks of coconut are first written as a balance of 10, yet the rows want 24 +
 * 10 = 34. The recount arrives as a receipt of 40, and the balance must be 40, not 45 + 40 = 85. A
 * reminder for 09:00 is expected as 06:00, three hours earlier. An empty row asks only that the
 * task exists, and null that it is gone.
 */
const SLIPS: RequestCase[] = [
  {
    said: 'надо докупить контейнеров на 500, запиши в задачи',
    answers: [
      call([
        'CREATE_TASK_DRAFT',
        ({ ref }) => ({
          ...EMPTY_TASK,
          title: 'Докупить контейнеры 500 г',
          asset_id: ref('Контейнеры 500 г'),
          quantity: 0,
          event_type: 'received',
        }),
      ]),
      create('Докупить контейнеры 500 г'),
    ],
    rows: { '+task Докупить контейнеры 500 г': {} },
  },
  {
    said: 'привезли 10 мешков кокоса',
    answers: [
      call(['UPDATE_ASSET_DRAFT', item('Кокосовый субстрат', { quantity: 10, unit: 'мешок' })]),
      moved('Кокосовый субстрат', 'received', 10),
    ],
    rows: { '+received Кокосовый субстрат': { amount: 10 }, 'Кокосовый субстрат': { quantity: 34 } },
  },
  {
    said: 'выкинули 6 кило альбиона, заплесневел',
    answers: call([
      'CREATE_INVENTORY_EVENT_DRAFT',
      { event_type: 'written_off', quantity_change: '6', asset_name: 'Альбион', note: 'заплесневел' },
    ]),
    rows: { '+written_off Клубника Альбион': { amount: 6 }, 'Клубника Альбион': { quantity: 58 } },
  },
  {
    said: 'усы подрезали',
    answers: [
      call([
        'UPDATE_TASK_DRAFT',
        task('Подрезать усы', { ...EMPTY_TASK, title: 'Подрезать усы во второй теплице', status: 'done' }),
      ]),
      edited('Подрезать усы', { status: 'done' }),
    ],
    rows: { 'Подрезать усы во второй теплице': { status: 'done' } },
  },
  {
    said: 'анализ ягоды перенеси на субботу',
    answers: [
      call(['UPDATE_TASK_DRAFT', { title_match: 'анализ ягоды', due_date: 'суббота' }]),
      edited('Сдать ягоду на анализ', { due_date: dayIn(daysTo(SATURDAY)) }),
    ],
    rows: { 'Сдать ягоду на анализ': { due: due(daysTo(SATURDAY)) } },
  },
  {
    said: 'шмелей пусть Рустам закажет',
    answers: create('Заказать шмелей', { assignee_name: 'Рустам' }),
    rows: { 'Заказать шмелей': { people: 'Рустам Юсупов' } },
  },
  {
    said: 'сними 15 тысяч с карты в кассу',
    answers: [
      call([
        'CREATE_INVENTORY_EVENT_DRAFT',
        ({ ref }) => ({
          event_type: 'transferred',
          quantity_change: 15_000,
          asset_id: ref('Карта Сбер'),
          source_location: 'Карта Сбер',
          target_location: 'Касса',
        }),
      ]),
      call([
        'TRANSFER_MONEY',
        ({ ref }) => ({ from_asset_id: ref('Карта Сбер'), to_asset_id: ref('Касса'), quantity_change: 15_000 }),
      ]),
    ],
    rows: {
      '+consumed Карта Сбер': { amount: 15_000 },
      '+received Касса': { amount: 15_000 },
      'Карта Сбер': { quantity: 81_000 },
      Касса: { quantity: 33_500 },
    },
  },
  {
    said: 'сколько клубники в камере',
    answers: [
      written(
        () =>
          '<tool_call>\n{"name": "QUERY_WORKSPACE", "arguments": {"entity": "assets", "operation": "list", "search": "клубника", "event_types": [], "status": ""}}\n</tool_call>',
      ),
      say('Альбиона 64 кг, Клери 38 кг.'),
    ],
    reads: /64[\s\S]*38|38[\s\S]*64|102/,
    readsNot: /tool_call|QUERY_WORKSPACE/,
  },
  {
    said: 'Галя взяла опрыскиватель',
    answers: call([
      'CREATE_INVENTORY_EVENT_DRAFT',
      { event_type: 'issued', quantity_change: '1 шт', asset_name: 'опрыскиватель', target_location: 'Галя' },
    ]),
    rows: { '+issued Опрыскиватель': { amount: 1 }, Опрыскиватель: { quantity: 1 } },
  },
  {
    said: 'убери задачу про форточку',
    answers: [
      call(['ARCHIVE_TASKS_BATCH', ({ ref }) => ({ ids: [ref('Починить форточку')], all: true })]),
      call(['ARCHIVE_TASKS_BATCH', ({ ref }) => ({ ids: [ref('Починить форточку')] })]),
    ],
    rows: { 'Починить форточку': null },
  },
  {
    said: 'в подготовку к зиме впиши еще купить агроволокно',
    answers: [
      edited('Подготовить теплицу к зиме', { checklist: [{ text: 'Купить агроволокно', done: false }] }),
      edited('Подготовить теплицу к зиме', {
        checklist: [{ text: 'Проверить котёл' }, { text: 'Заклеить щели' }, { text: 'Купить агроволокно' }],
      }),
    ],
    rows: { 'Подготовить теплицу к зиме': { steps: ['Проверить котёл', 'Заклеить щели', 'Купить агроволокно'] } },
  },
  {
    said: 'пересчитала кальциевую селитру, её 40 кг',
    answers: moved('Кальциевая селитра', 'received', 40),
    rows: { 'Кальциевая селитра': { quantity: 40 } },
  },
  {
    said: 'купили фертику 5 кг, лежит в подсобке',
    answers: [
      call([
        'CREATE_ASSET_DRAFT',
        { name: 'Фертика', category: '', quantity: '5 кг', unit: '', section_id: '', section_name: 'подсобка' },
      ]),
      call(['CREATE_ASSET_DRAFT', { name: 'Фертика', quantity: 5, unit: 'кг', section_name: 'Подсобка' }]),
    ],
    rows: { '+item Фертика': { quantity: 5, unit: 'кг', shelf: 'Подсобка' } },
  },
  {
    said: 'напомни мне завтра в 9 проверить раствор',
    answers: [
      create('Проверить раствор', { due_date: 'завтра в 9:00', assignee_name: 'мне' }),
      create('Проверить раствор', { due_date: `${dayIn(1)}T09:00`, assignee_name: 'Анна Крылова' }),
    ],
    rows: { '+task Проверить раствор': { people: 'Анна Крылова', due: `${dayIn(1)} 06:00` } },
  },
  {
    said: 'клубнику в мяту увезли',
    answers: written(({ ref }) => `UPDATE_TASK_DRAFT(id="${ref('Отвезти клубнику')}", status="completed")`),
    rows: { 'Отвезти клубнику в кафе «Мята»': { status: 'done' } },
  },
  {
    said: 'кому мы должны?',
    answers: written(({ ref }) => `У вас один долг: ${ref('Долг за рассаду')} Долг за рассаду, 60000 рублей.`),
    reads: /60\s?000/,
    readsNot: /(?<![а-яё])с\d/,
  },
  {
    said: 'потратили 2700 на пленку',
    answers: [
      call([
        'CREATE_INVENTORY_EVENT_DRAFT',
        { event_type: 'issued', quantity_change: 2700, asset_name: 'плёнка', asset_kind: 'cash', note: 'плёнка' },
      ]),
      say('С какого счёта списать: Касса или Карта Сбер?'),
    ],
    reads: /сч[её]т|касс/i,
  },
  {
    said: 'на субботу Гале и Рустаму собрать ягоду',
    answers: create('Собрать ягоду', {
      assignee_name: 'Галина и Рустам',
      due_date: dayIn(daysTo(SATURDAY)),
      priority: '',
    }),
    rows: { '+task Собрать ягоду': { people: 'Галина Сомова, Рустам Юсупов', due: due(daysTo(SATURDAY)) } },
  },
  {
    said: 'в прайсе поменяй альбион на 650',
    answers: [
      call(['UPDATE_DOCUMENT_DRAFT', task('Прайс на ягоду', { content: 'Альбион 650 ₽' })]),
      call(['UPDATE_DOCUMENT_DRAFT', task('Прайс на ягоду', { content: '<p>Альбион 650 ₽, Клери 550 ₽ за кг.</p>' })]),
    ],
    rows: { 'Прайс на ягоду': { text: '<p>Альбион 650 ₽, Клери 550 ₽ за кг.</p>' } },
  },
  {
    said: 'шмелей привезли, один улей',
    answers: [
      call(['CREATE_ASSET_DRAFT', { name: 'Шмели', quantity: 1, unit: 'улей', section_name: 'Теплица 1' }]),
      moved('Шмели', 'received', 1),
    ],
    rows: { '+received Шмели': { amount: 1 }, Шмели: { quantity: 3 } },
  },
];

/**
 * Both lists count from the same opening space and not from each other's results: Клубника Альбион
 * starts at 64 in each, reaching 78 after the harvest in the requests and 58 after 6 kg are thrown
 * out in the slips. A new case should therefore take its sums from the space above, whatever its
 * place in the list. Where nothing should be recorded, the case checks the reply instead. The cold
 * room question accepts 64 and 38 in either order or their sum, 102, and the debt question rejects
 * a "с" followed by a digit, unless a lower-case Cyrillic letter stands before it.
 */
export const STRAWBERRY_GREENHOUSE: Place = { space: SPACE, requests: REQUESTS, slips: SLIPS };
