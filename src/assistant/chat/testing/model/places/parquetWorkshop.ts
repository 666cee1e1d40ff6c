/*
 * Sets up a parquet workshop as test data and plays two groups of requests against it: ordinary
 * ones, and ones where the scripted model often stumbles. Both groups start from the same stock,
 * accounts, debts, tasks and documents, and both state the outcome in `rows` or `reads`. In the
 * second group a faulty call is either followed by a better one, or stands alone and is still
 * expected to end in the right record. The array form of `answers` therefore has two uses: one
 * answer per spoken turn when `said` is also an array, or successive attempts at a single request.
 */
import { dayIn } from '../company.ts';
import { call, say } from '../playedModel.ts';
import { daysTo, due, type RequestCase, SATURDAY, THURSDAY, WEDNESDAY } from '../requestCase.ts';
import type { Place, Space } from '../space.ts';
import { conclude, create, edited, heard, item, money, moved, movement, paid } from '../usualAnswers.ts';
import { EMPTY_ITEM, EMPTY_TASK, written } from '../weakSlips.ts';

/**
 * Several entries exist to be confused with each other. Matte and glossy varnish make a bare
 * request for varnish ambiguous, three grits of sanding discs differ by one number, and the two
 * petrol expenses share a note, so the amount has to tell them apart. Those expenses also fix the
 * petrol answer: 2300 + 1700 = 4000. The earlier issue of 2 cans backs the reply about who took
 * the matte varnish, and the 11 in stock is what remains after it, since issuing 3 more is
 * expected to leave 8. The order of `steps` matters, because a later case compares the whole list.
 */
const SPACE: Space = {
  staff: ['Егор Самойлов', 'Наталья Зимина', 'Рустам Юсупов'],
  shelves: ['Цех', 'Склад', 'Фургон'],
  goods: [
    ['Паркет дуб натур 70×420', 64, 'м²', 'Склад', { min_quantity: 20 }],
    ['Паркет дуб рустик 90×600', 38, 'м²', 'Склад'],
    ['Паркет ясень 70×420', 15, 'м²', 'Склад'],
    ['Клей двухкомпонентный', 14, 'ведро', 'Склад', { min_quantity: 5 }],
    ['Клей ПВА', 9, 'кг', 'Цех'],
    ['Лак матовый 5 л', 11, 'банка', 'Склад'],
    ['Лак глянцевый 5 л', 6, 'банка', 'Склад'],
    ['Масло с воском', 8, 'банка', 'Склад'],
    ['Круги шлифовальные P40', 30, 'шт', 'Фургон'],
    ['Круги шлифовальные P80', 45, 'шт', 'Фургон'],
    ['Круги шлифовальные P120', 12, 'шт', 'Фургон'],
    ['Плинтус дубовый 2,4 м', 26, 'шт', 'Склад'],
    ['Шпатлёвка под дуб', 6, 'кг', 'Цех'],
    ['Барабанная шлифмашина', 1, 'шт', 'Цех', { category: 'tool' }],
    ['Болгарка', 2, 'шт', 'Фургон', { category: 'tool' }],
  ],
  accounts: { Касса: 48_500, 'Счёт в банке': 264_000 },
  debts: { 'Долг лесопилке': 75_000, 'Аренда цеха': 40_000 },
  moves: [
    ['Лак матовый 5 л', 'issued', 2, { source_location: 'Склад', target_location: 'Егор Самойлов' }],
    ['Касса', 'consumed', 2300, { note: 'Бензин' }],
    ['Касса', 'consumed', 1700, { note: 'Бензин' }],
  ],
  tasks: [
    ['Циклевать полы у Воронцовых', 'Егор Самойлов', { dueIn: 2, steps: ['Снять плинтус', 'Отциклевать', 'Лак'] }],
    ['Уложить ёлочку в кафе', 'Рустам Юсупов', { priority: 'high', dueIn: 6 }],
    ['Замер на Садовой', 'Наталья Зимина', { dueIn: 1 }],
    ['Заказать плинтус', undefined, { description: 'Ширина 80 мм, под масло' }],
    ['Отдать шлифмашину в ремонт', 'Егор Самойлов', { dueIn: -1 }],
  ],
  documents: {
    'Прайс на работы': '<p>Укладка ёлочкой 1800 ₽ за метр.</p><p>Циклёвка 650 ₽ за метр.</p>',
    'Памятка клиенту': '<p>Первую неделю не мыть пол.</p>',
  },
};

/**
 * Where `said` and `answers` are both arrays, they pair up by position, and the second turn builds
 * on the first. The underlay task is created and then found by its title, so one new task must end
 * up with the assignee, tomorrow's date and high priority together. The measuring visit is sent as
 * 11:00 but expected at 08:00, so the stored time runs three hours behind the spoken one. The
 * price question needs the document text first: its pattern matches the 650 paragraph, and 40 ×
 * 650 gives 26,000. The advance takes the bank account from 264,000 to 294,000.
 */
const REQUESTS: RequestCase[] = [
  {
    said: 'Егор забрал 3 банки матового лака к Воронцовым',
    answers: moved('Лак матовый 5 л', 'issued', 3, { source_location: 'Склад', target_location: 'Егор Самойлов' }),
    rows: { '+issued Лак матовый 5 л': { amount: 3 }, 'Лак матовый 5 л': { quantity: 8 } },
  },
  {
    said: 'Машина с лесопилки пришла: 24 метра рустика и 10 ясеня',
    answers: call(
      ['CREATE_INVENTORY_EVENT_DRAFT', movement('Паркет дуб рустик 90×600', 'received', 24)],
      ['CREATE_INVENTORY_EVENT_DRAFT', movement('Паркет ясень 70×420', 'received', 10)],
    ),
    rows: {
      '+received Паркет дуб рустик 90×600': { amount: 24 },
      '+received Паркет ясень 70×420': { amount: 10 },
      'Паркет дуб рустик 90×600': { quantity: 62 },
      'Паркет ясень 70×420': { quantity: 25 },
    },
  },
  {
    said: 'замер на садовой переносится на среду в 11',
    answers: edited('Замер на Садовой', { due_date: `${dayIn(daysTo(WEDNESDAY))}T11:00` }),
    rows: { 'Замер на Садовой': { due: `${dayIn(daysTo(WEDNESDAY))} 08:00` } },
  },
  {
    said: 'Допиши в прайс: шлифовка лестницы 900 за ступень',
    answers: call([
      'UPDATE_DOCUMENT_DRAFT',
      ({ ref }) => ({
        id: ref('Прайс на работы'),
        content:
          '<p>Укладка ёлочкой 1800 ₽ за метр.</p><p>Циклёвка 650 ₽ за метр.</p><p>Шлифовка лестницы 900 ₽ за ступень.</p>',
      }),
    ]),
    rows: {
      'Прайс на работы': {
        text: '<p>Укладка ёлочкой 1800 ₽ за метр.</p><p>Циклёвка 650 ₽ за метр.</p><p>Шлифовка лестницы 900 ₽ за ступень.</p>',
      },
    },
  },
  {
    said: 'по прайсу циклёвка 40 метров сколько выйдет?',
    answers: conclude(/Циклёвка 650/, 'Циклёвка 40 метров выйдет 26 000 ₽.'),
    reads: /26 000/,
  },
  {
    said: ['Рустаму на завтра: забрать подложку с рынка', 'подними срочность, без неё не начнут'],
    answers: [
      create('Забрать подложку с рынка', { assignee_name: 'Рустам Юсупов', due_date: dayIn(1) }),
      edited('Забрать подложку с рынка', { priority: 'high' }),
    ],
    rows: { '+task Забрать подложку с рынка': { people: 'Рустам Юсупов', due: due(1), priority: 'high' } },
  },
  {
    said: ['Двухкомпонентного клея сколько осталось?', 'Спиши два ведра, засохли'],
    answers: [
      say('Осталось 14 вёдер двухкомпонентного клея.'),
      moved('Клей двухкомпонентный', 'written_off', 2, { note: 'засохли' }),
    ],
    rows: { '+written_off Клей двухкомпонентный': { amount: 2 }, 'Клей двухкомпонентный': { quantity: 12 } },
    reads: /14 вёдер/,
  },
  {
    said: 'Клиент с Садовой скинул аванс 30 тысяч на счёт',
    answers: paid('Счёт в банке', 'received', 30_000, '[Статья: Аванс] [Контрагент: Клиент с Садовой]'),
    rows: { '+received Счёт в банке': { amount: 30_000 }, 'Счёт в банке': { quantity: 294_000 } },
  },
];

/**
 * Final figures show which reading of a faulty call is wanted. A delivery sent as an item update
 * with quantity 12 must become a receipt, 6 + 12 = 18, not a stock of 12. A plain bank payment
 * naming the sawmill must also reduce the debt, 75,000 − 20,000 = 55,000. An audit sets the
 * counted 61 instead of adding it. Creating the cork item with 20 already records its receipt, so
 * a second movement would double it. Checklists and documents are replaced whole, so the corrected
 * call resends the old entries. The petrol deletion takes its reference from the visible text,
 * with `m` letting `^` match at each line.
 */
const SLIPS: RequestCase[] = [
  {
    said: 'Замер на Садовой отдай Рустаму',
    answers: [
      call([
        'UPDATE_TASK_DRAFT',
        ({ ref }) => ({
          ...EMPTY_TASK,
          id: ref('Замер на Садовой'),
          title: 'Замер на Садовой',
          assignee_name: 'Рустам',
        }),
      ]),
      edited('Замер на Садовой', { assignee_name: 'Рустам Юсупов' }),
    ],
    rows: { 'Замер на Садовой': { people: 'Рустам Юсупов', status: 'todo' } },
  },
  {
    said: 'плинтус дубовый переложи в фургон',
    answers: [
      call([
        'UPDATE_ASSET_DRAFT',
        ({ ref }) => ({
          ...EMPTY_ITEM,
          id: ref('Плинтус дубовый'),
          section_id: 'Фургон',
          description: 'null',
          status: 'available',
        }),
      ]),
      call(['UPDATE_ASSET_DRAFT', item('Плинтус дубовый', { section_name: 'Фургон' })]),
    ],
    rows: { 'Плинтус дубовый 2,4 м': { shelf: 'Фургон' } },
  },
  {
    said: 'Привезли 12 банок глянцевого',
    answers: call(['UPDATE_ASSET_DRAFT', item('Лак глянцевый', { quantity: 12, unit: 'банка' })]),
    rows: { '+received Лак глянцевый 5 л': { amount: 12 }, 'Лак глянцевый 5 л': { quantity: 18 } },
  },
  {
    said: 'Списали 6 кругов p80, стёрлись',
    answers: [
      call(['UPDATE_ASSET_DRAFT', item('Круги шлифовальные P80', { quantity: 39, status: 'written_off' })]),
      moved('Круги шлифовальные P80', 'written_off', 6, { note: 'стёрлись' }),
    ],
    rows: { '+written_off Круги шлифовальные P80': { amount: 6 }, 'Круги шлифовальные P80': { quantity: 39 } },
  },
  {
    said: 'Рустам взял болгарку',
    answers: [
      call([
        'CREATE_INVENTORY_EVENT_DRAFT',
        { event_type: 'выдача', quantity_change: 'одна', asset_id: 'Болгарка', target_location: 'Рустам' },
      ]),
      moved('Болгарка', 'issued', 1, { target_location: 'Рустам Юсупов' }),
    ],
    rows: { '+issued Болгарка': { amount: 1 }, Болгарка: { quantity: 1 } },
  },
  {
    said: 'надо купить валики и кюветы',
    answers: written(() => 'CREATE_TASK_DRAFT: {"title": "Купить валики и кюветы", "priority": "normal"}'),
    rows: { '+task Купить валики и кюветы': {} },
  },
  {
    said: 'плинтус заказала',
    answers: [
      say('Отлично, отметила: плинтус заказан.'),
      call([
        'PROPOSE_STATUS_CHANGE',
        ({ ref }) => ({ entity_type: 'task', entity_id: ref('Заказать плинтус'), proposed_status: 'done' }),
      ]),
    ],
    rows: { 'Заказать плинтус': { status: 'done' } },
  },
  {
    said: 'Скока на бензин потратили?',
    answers: heard(
      /4\s?000/,
      'На бензин потратили 4000 ₽.',
      call([
        'QUERY_WORKSPACE',
        {
          entity: 'inventory_events',
          operation: 'sum',
          event_type: 'issued',
          search: 'бензин',
          from: '',
          to: '',
          status: '',
        },
      ]),
    ),
    reads: /4\s?000/,
  },
  {
    said: 'Отдали лесопилке 20 тыщ долга с банковского счёта',
    answers: call([
      'CREATE_INVENTORY_EVENT_DRAFT',
      money('Счёт в банке', 'issued', 20_000, '[Статья: Долг] [Контрагент: Лесопилка]'),
    ]),
    rows: {
      '+consumed Счёт в банке': { amount: 20_000 },
      '+consumed Долг лесопилке': { amount: 20_000 },
      'Счёт в банке': { quantity: 244_000 },
      'Долг лесопилке': { quantity: 55_000 },
    },
  },
  {
    said: 'у воронцовых добавь пункт прибить плинтус',
    answers: [
      edited('Циклевать полы у Воронцовых', { checklist: ['Прибить плинтус'] }),
      edited('Циклевать полы у Воронцовых', {
        checklist: ['Снять плинтус', 'Отциклевать', 'Лак', 'Прибить плинтус'].map((text) => ({ text })),
      }),
    ],
    rows: { 'Циклевать полы у Воронцовых': { steps: ['Снять плинтус', 'Отциклевать', 'Лак', 'Прибить плинтус'] } },
  },
  {
    said: 'Ёлочку в кафе закрывай',
    answers: [
      edited('Уложить ёлочку в кафе', { status: 'done' }),
      say('С каким итогом закрыть задачу «Уложить ёлочку в кафе»?'),
    ],
    reads: /итог/i,
  },
  {
    said: 'Поставь Егору и Рустаму на субботу уборку цеха',
    answers: call([
      'CREATE_TASK_DRAFT',
      { title: 'Уборка цеха', assignee_name: ['Егор', 'Рустам'], due_date: 'суббота', priority: 'обычный' },
    ]),
    rows: { '+task Уборка цеха': { people: 'Егор Самойлов, Рустам Юсупов', due: due(daysTo(SATURDAY)) } },
  },
  {
    said: 'кто брал матовый лак?',
    answers: say('Матовый лак выдан Егору Самойлову, 2 банки.'),
    reads: /выдан Егору/,
  },
  {
    said: 'Бензин на 1700 отмени, это Егор из своих платил',
    answers: [
      call(['DELETE_INVENTORY_EVENT_DRAFT', { id: 'Расход Касса: 1700' }]),
      call([
        'DELETE_INVENTORY_EVENT_DRAFT',
        ({ text }) => ({ id: /^(о\d+) Расход Касса: 1700/m.exec(text)?.[1] ?? 'Бензин' }),
      ]),
    ],
    // The movement and its account have one name.
    rows: { Касса: null },
  },
  {
    said: 'Дуб натур пересчитали, 61 метр',
    answers: call([
      'CREATE_INVENTORY_EVENT_DRAFT',
      movement('Паркет дуб натур', 'audited', 61, { note: 'Пересчёт', source_location: '', target_location: '' }),
    ]),
    rows: { 'Паркет дуб натур 70×420': { quantity: 61 } },
  },
  {
    said: 'клея пва купили 5 кг, 1200 из кассы',
    answers: [
      moved('Клей ПВА', 'received', 5, { note: 'Куплено за 1200' }),
      call(
        ['CREATE_INVENTORY_EVENT_DRAFT', movement('Клей ПВА', 'received', 5)],
        ['CREATE_INVENTORY_EVENT_DRAFT', money('Касса', 'issued', 1200, 'Клей ПВА')],
      ),
    ],
    rows: {
      '+received Клей ПВА': { amount: 5 },
      '+issued Касса': { amount: 1200 },
      'Клей ПВА': { quantity: 14 },
      Касса: { quantity: 47_300 },
    },
  },
  {
    said: 'Памятку клиенту дополни: коврики на резине не класть',
    answers: [
      call([
        'UPDATE_DOCUMENT_DRAFT',
        ({ ref }) => ({
          id: ref('Памятка клиенту'),
          title: 'Памятка клиенту',
          subtitle: '',
          content: 'Коврики на резине не класть.',
        }),
      ]),
      call([
        'UPDATE_DOCUMENT_DRAFT',
        ({ ref }) => ({
          id: ref('Памятка клиенту'),
          content: '<p>Первую неделю не мыть пол.</p><p>Коврики на резине не класть.</p>',
        }),
      ]),
    ],
    rows: { 'Памятка клиенту': { text: '<p>Первую неделю не мыть пол.</p><p>Коврики на резине не класть.</p>' } },
  },
  {
    said: 'Наташе напомни в четверг позвонить Воронцовым насчет лака',
    answers: call([
      'CREATE_TASK_DRAFT',
      {
        title: 'Позвонить Воронцовым насчёт лака',
        assignee_name: 'Наташа',
        due_date: 'четверг',
        estimated_hours: '0',
        repeat_rule: {},
        depends_on: [''],
      },
    ]),
    rows: { '+task Позвонить Воронцовым насчёт лака': { people: 'Наталья Зимина', due: due(daysTo(THURSDAY)) } },
  },
  {
    said: 'Привезли пробку техническую, 20 листов, лежит на складе',
    answers: [
      call([
        'CREATE_INVENTORY_EVENT_DRAFT',
        {
          event_type: 'received',
          quantity_change: 20,
          asset_name: 'Пробка техническая',
          target_location: 'Склад',
          unit: 'лист',
        },
      ]),
      call([
        'CREATE_ASSET_DRAFT',
        { name: 'Пробка техническая', quantity: 20, unit: 'лист', section_name: 'Склад', category: 'material' },
      ]),
    ],
    rows: {
      '+item Пробка техническая': { quantity: 20, shelf: 'Склад' },
      '+received Пробка техническая': { amount: 20 },
    },
  },
  {
    said: 'выдали Наталье банку лака',
    answers: [
      moved('Лак матовый', 'issued', 1, { target_location: 'Наталья Зимина' }),
      say('Какой лак выдали: матовый или глянцевый?'),
    ],
    reads: /матовый.*глянцевый|глянцевый.*матовый/is,
  },
];

/**
 * Keeps the two lists apart, so ordinary requests can be played without the stumbling ones
 * although both rely on the same `SPACE`. A change to an opening amount therefore has to be
 * followed through both: the cash balance of 48,500 stands behind the 47,300 expected after the
 * glue purchase, and the 264,000 in the bank stands behind 294,000 in one list and 244,000 in the
 * other. Those last two are separate outcomes from the same start, not steps in a running total.
 * Cases with `reads` alone end in a question or an answer, so they state no expected record.
 */
export const PARQUET_WORKSHOP: Place = { space: SPACE, requests: REQUESTS, slips: SLIPS };
