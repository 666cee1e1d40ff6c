/*
 * Models a plant nursery as test data, joining a seeded workspace to phrases, scripted answers and
 * expected outcomes. Its cases lean on goods that share a name or a kind, on sales that touch
 * stock and money together, and on questions whose answer has to be added up from several records.
 * For those questions the script first queries the workspace and then concludes from what came
 * back, so the seeded quantities reach the final reply through the query result. Changes are
 * compared as rows and replies as patterns. The seed, the figures in the answers and the expected
 * totals form one calculation and have to be edited together.
 */
import { dayIn } from '../company.ts';
import { call, say } from '../playedModel.ts';
import { daysTo, due, type RequestCase, spokenDay, THURSDAY } from '../requestCase.ts';
import type { Place, Space } from '../space.ts';
import { conclude, create, edited, item, money, moved, movement, paid, task } from '../usualAnswers.ts';
import { EMPTY_TASK, written } from '../weakSlips.ts';

/**
 * Краска белая is listed twice on purpose-built terms: 12 кг on Склад and 3 кг in Теплица are
 * separate records, so a name alone does not pick one and the cases add the shelf. The two apple
 * varieties stay separate as well, and their 38 and 22 give the 60 a question expects. The past
 * 5400 for firewood feeds another question, so its amount and its note are both relied on. The
 * certificate task needs dueIn 7, because a spoken deadline is built from spokenDay(7), and its
 * two steps must keep their order, since a later case expects a third after them.
 */
const SPACE: Space = {
  staff: ['Зоя Мельникова', 'Егор Тихонов', 'Рашид Салимов'],
  shelves: ['Теплица', 'Поле', 'Склад'],
  goods: [
    ['Туя западная', 120, 'шт', 'Поле', { min_quantity: 30 }],
    ['Яблоня Антоновка', 38, 'шт', 'Поле'],
    ['Яблоня Белый налив', 22, 'шт', 'Поле'],
    ['Гортензия', 45, 'шт', 'Теплица'],
    ['Рассада петунии', 400, 'шт', 'Теплица'],
    ['Торф', 900, 'л', 'Склад', { min_quantity: 200 }],
    ['Горшки 2 л', 350, 'шт', 'Склад'],
    ['Удобрение для хвойных', 14, 'кг', 'Склад'],
    ['Краска белая', 12, 'кг', 'Склад'],
    ['Краска белая', 3, 'кг', 'Теплица'],
    ['Секатор', 5, 'шт', 'Склад', { category: 'tool' }],
  ],
  accounts: { Касса: 41_300, 'Расчётный счёт': 210_000 },
  debts: { 'Долг за торф': 15_500 },
  moves: [
    ['Торф', 'issued', 100, { source_location: 'Склад', target_location: 'Зоя Мельникова' }],
    ['Касса', 'consumed', 5400, { note: 'Дрова для теплицы' }],
    ['Касса', 'received', 12_000, { note: 'Продажа туй' }],
  ],
  tasks: [
    ['Укрыть гортензии', 'Зоя Мельникова', { dueIn: 2 }],
    ['Побелить яблони', 'Егор Тихонов', { dueIn: 5, description: 'Начать с дальнего ряда' }],
    ['Починить полив', 'Рашид Салимов', { priority: 'high', dueIn: 1 }],
    ['Получить сертификат на саженцы', 'Анна Крылова', { dueIn: 7, steps: ['Собрать справки', 'Подать заявление'] }],
    ['Пересадить петунии', undefined],
    ['Отгрузить туи в санаторий', 'Егор Тихонов', { status: 'in_progress', dueIn: 0 }],
  ],
  documents: {
    'Прайс на саженцы': '<p>Туя 900 ₽, яблоня 650 ₽.</p>',
    'Памятка по поливу': '<p>Петунии поливать каждый день.</p>',
  },
};

/**
 * One phrase may require two movements in a single answer. Selling 6 thujas at 900 issues the
 * goods, 120 - 6 = 114, and receives 6 × 900 = 5400, taking Касса from 41 300 to 46 700; leaving
 * out either call would fail half of the rows. Mode add keeps the present assignee, so the
 * whitewashing task expects two names. Paying off the peat debt consumes 15 500 on both sides,
 * leaving the account at 194 500 and the debt at 0, with its row still present. The deadline
 * pattern is built from the same spokenDay(7) as the reply, so the two cannot drift apart.
 */
const REQUESTS: RequestCase[] = [
  {
    said: 'продали 6 туй по 900, деньги в кассу',
    answers: call(
      ['CREATE_INVENTORY_EVENT_DRAFT', movement('Туя западная', 'issued', 6, { target_location: 'Покупатель' })],
      ['CREATE_INVENTORY_EVENT_DRAFT', money('Касса', 'received', 5400, 'Продажа туй')],
    ),
    rows: {
      '+issued Туя западная': { amount: 6 },
      'Туя западная': { quantity: 114 },
      '+received Касса': { amount: 5400 },
      Касса: { quantity: 46_700 },
    },
  },
  {
    said: 'гортензии укрыли',
    answers: edited('Укрыть гортензии', { status: 'done' }),
    rows: { 'Укрыть гортензии': { status: 'done' } },
  },
  { said: 'кто у нас полив чинит?', answers: say('Полив чинит Рашид Салимов.'), reads: /Рашид/ },
  {
    said: 'на побелку яблонь поставь ещё Рашида в помощь',
    answers: call(['UPDATE_TASK_ASSIGNEES', task('Побелить яблони', { assignee_names: 'Рашид Салимов', mode: 'add' })]),
    rows: { 'Побелить яблони': { people: 'Егор Тихонов, Рашид Салимов' } },
  },
  {
    said: 'купили дров на 3 тысячи, из кассы',
    answers: paid('Касса', 'issued', 3000, 'Дрова'),
    rows: { '+issued Касса': { amount: 3000 }, Касса: { quantity: 38_300 } },
  },
  {
    said: 'горшки пересчитали, их 320',
    answers: call(['UPDATE_ASSET_DRAFT', item('Горшки 2 л', { quantity: 320 })]),
    rows: { 'Горшки 2 л': { quantity: 320 } },
  },
  {
    said: 'закрой долг за торф с расчётного счёта',
    answers: call([
      'PAY_DEBT',
      ({ ref }) => ({
        quantity_change: 15_500,
        debt_asset_id: ref('Долг за торф'),
        cash_asset_id: ref('Расчётный счёт'),
      }),
    ]),
    rows: {
      '+consumed Расчётный счёт': { amount: 15_500 },
      '+consumed Долг за торф': { amount: 15_500 },
      'Расчётный счёт': { quantity: 194_500 },
      'Долг за торф': { quantity: 0 },
    },
  },
  {
    said: 'когда крайний срок по сертификату?',
    answers: say(`Сертификат нужно получить до ${spokenDay(7)}.`),
    reads: new RegExp(spokenDay(7)),
  },
];

/**
 * Moving 4 кг of paint between records that share a name takes an issue and a receipt: 12 - 4 = 8
 * on Склад and 3 + 4 = 7 in Теплица, with the shelf appended to the row key to separate them. When
 * an id and a name disagree, as with the apple trees, the rows follow the phrase: Белый налив
 * drops from 22 to 17. The conclude patterns use the s flag so a match can span line breaks, and
 * accept 60 or the parts 38 and 22 in either order. A null row means the record should be gone,
 * while due: null means an empty date.
 */
const SLIPS: RequestCase[] = [
  {
    said: 'перенесли 4 кг белой краски со склада в теплицу',
    answers: [
      call([
        'CREATE_INVENTORY_EVENT_DRAFT',
        movement('Краска белая', 'transferred', 4, { source_location: 'Склад', target_location: 'Теплица' }, 'Склад'),
      ]),
      call(
        [
          'CREATE_INVENTORY_EVENT_DRAFT',
          movement('Краска белая', 'issued', 4, { target_location: 'Теплица' }, 'Склад'),
        ],
        [
          'CREATE_INVENTORY_EVENT_DRAFT',
          movement('Краска белая', 'received', 4, { source_location: 'Склад' }, 'Теплица'),
        ],
      ),
    ],
    rows: {
      '+issued Краска белая': { amount: 4 },
      '+received Краска белая': { amount: 4 },
      'Краска белая Склад': { quantity: 8 },
      'Краска белая Теплица': { quantity: 7 },
    },
  },
  {
    said: 'спиши 50 штук рассады петунии, помёрзла',
    answers: call(['UPDATE_ASSET_DRAFT', item('Рассада петунии', { quantity: 350, description: 'помёрзла' })]),
    rows: { '+written_off Рассада петунии': { amount: 50 }, 'Рассада петунии': { quantity: 350 } },
  },
  {
    said: 'скока петуний осталось',
    answers: [say('Сейчас проверю остаток петуний на складе!'), say('Осталось 400 штук рассады петунии.')],
    reads: /400/,
  },
  {
    said: 'гортензии будем укрывать в четверг, поменяй срок',
    answers: [
      edited('Укрыть гортензии', { priority: 'normal', due_date: `${dayIn(daysTo(THURSDAY))} 00:00:00` }),
      edited('Укрыть гортензии', { due_date: dayIn(daysTo(THURSDAY)) }),
    ],
    rows: { 'Укрыть гортензии': { due: due(daysTo(THURSDAY)) } },
  },
  {
    said: 'в сертификат добавь шаг оплатить пошлину',
    answers: edited('Получить сертификат на саженцы', { checklist: 'Оплатить пошлину' }),
    rows: {
      'Получить сертификат на саженцы': { steps: ['Собрать справки', 'Подать заявление', 'Оплатить пошлину'] },
    },
  },
  {
    said: 'Егору завтра в 8 утра полить туи',
    answers: [
      call([
        'CREATE_TASK_DRAFT',
        ({ ref }) => ({
          ...EMPTY_TASK,
          title: 'Полить туи',
          assignee_name: ref('Егор Тихонов') ?? 'Егор',
          due_date: `${dayIn(1)} 08:00`,
        }),
      ]),
      create('Полить туи', { assignee_name: 'Егор Тихонов', due_date: `${dayIn(1)}T08:00` }),
    ],
    rows: { '+task Полить туи': { people: 'Егор Тихонов', due: `${dayIn(1)} 05:00` } },
  },
  {
    said: 'пришел торф 300 л',
    answers: [
      call([
        'CREATE_ASSET_DRAFT',
        { name: 'Торф', category: 'материал', quantity: 300, unit: 'л', section_name: 'Склад', min_quantity: 0 },
      ]),
      moved('Торф', 'received', 300),
    ],
    rows: { '+received Торф': { amount: 300 }, Торф: { quantity: 1200 } },
  },
  {
    said: 'удали прайс на саженцы, он старый',
    answers: call(['UPDATE_DOCUMENTS_BATCH', { items: [{ id: 'Прайс на саженцы', title: '', archive: 'true' }] }]),
    rows: { 'Прайс на саженцы': null },
  },
  {
    said: 'белого налива продали 5 штук',
    answers: [
      call([
        'CREATE_INVENTORY_EVENT_DRAFT',
        ({ ref }) => ({
          event_type: 'issued',
          quantity_change: 5,
          asset_id: ref('Яблоня Антоновка'),
          asset_name: 'Яблоня Белый налив',
          note: 'Продажа',
        }),
      ]),
      moved('Яблоня Белый налив', 'issued', 5, { note: 'Продажа' }),
    ],
    rows: { '+issued Яблоня Белый налив': { amount: 5 }, 'Яблоня Белый налив': { quantity: 17 } },
  },
  {
    said: 'Егор туи в санаторий отгрузил, отметь задачу',
    answers: [
      call(
        ['UPDATE_TASK_DRAFT', task('Отгрузить туи в санаторий', { status: 'done' })],
        [
          'CREATE_INVENTORY_EVENT_DRAFT',
          movement('Туя западная', 'issued', 0, { target_location: 'санаторий', note: '' }),
        ],
      ),
      edited('Отгрузить туи в санаторий', { status: 'done' }),
    ],
    rows: { 'Отгрузить туи в санаторий': { status: 'done' } },
  },
  {
    said: 'выдала Рашиду секатор',
    answers: call([
      'CREATE_INVENTORY_EVENT_DRAFT',
      { event_type: 'выдача', quantity_change: '1', asset_id: 'Секатор', target_location: 'Рашид Салимов' },
    ]),
    rows: { '+issued Секатор': { amount: 1, to: 'Рашид Салимов' }, Секатор: { quantity: 4 } },
  },
  {
    said: 'полив починили, поменяли насос. закрой задачу',
    answers: [
      edited('Починить полив', { status: 'done', description: 'Поменяли насос' }),
      call(
        ['ADD_TASK_COMMENT', task('Починить полив', { content: 'Поменяли насос' })],
        ['UPDATE_TASK_DRAFT', task('Починить полив', { status: 'done' })],
      ),
    ],
    rows: { '+comment Починить полив': {}, 'Починить полив': { status: 'done' } },
  },
  {
    said: 'яблонь всего сколько?',
    answers: [
      call(['QUERY_WORKSPACE', { entity: 'assets', operation: 'sum', domain: 'stock', search: 'яблонь' }]),
      conclude(/яблонь всего.*(?:60|38.*22|22.*38)/s, 'Всего 60 яблонь.'),
    ],
    reads: /60/,
  },
  {
    said: 'отдали заказчику 10 гортензий',
    answers: moved('Гортензия', 'transferred', 10, { source_location: 'Теплица', target_location: 'Заказчик' }),
    rows: { '+issued Гортензия': { amount: 10 }, Гортензия: { quantity: 35 } },
  },
  {
    said: 'сколько потратили на дрова',
    answers: [
      call([
        'QUERY_WORKSPACE',
        { entity: 'inventory_events', operation: 'sum', event_type: 'issued', domain: 'stock', search: 'дрова' },
      ]),
      conclude(/потратили на дрова.*5\s?400/s, 'На дрова потратили 5400 рублей.'),
    ],
    reads: /5\s?400/,
  },
  {
    said: 'туя теперь 1000 а не 900, поправь в прайсе на саженцы',
    answers: [
      call(['UPDATE_DOCUMENT_DRAFT', task('Прайс на саженцы', { content: 'Туя 1000 ₽' })]),
      call(['UPDATE_DOCUMENT_DRAFT', task('Прайс на саженцы', { content: '<p>Туя 1000 ₽, яблоня 650 ₽.</p>' })]),
    ],
    rows: { 'Прайс на саженцы': { text: '<p>Туя 1000 ₽, яблоня 650 ₽.</p>' } },
  },
  {
    said: 'напиши под задачей с гортензиями что лутрасил в теплице',
    answers: written(
      ({ ref }) =>
        `<think>\nНужно добавить комментарий к задаче про гортензии.\n</think>\n\n<tool_call>\n{"name": "ADD_TASK_COMMENT", "arguments": {"id": "${ref('Укрыть гортензии')}", "title_match": "", "content": "Лутрасил в теплице"}}\n</tool_call>`,
    ),
    rows: { '+comment Укрыть гортензии': { text: 'Лутрасил в теплице' } },
  },
  {
    said: 'пересадку петуний отдай Зое, приоритет высокий',
    answers: [
      edited('Пересадить петунии', { ...EMPTY_TASK, priority: 'Высокий', assignee_name: 'Зое' }),
      edited('Пересадить петунии', { priority: 'high', assignee_name: 'Зоя Мельникова' }),
    ],
    rows: { 'Пересадить петунии': { priority: 'high', people: 'Зоя Мельникова' } },
  },
  {
    said: 'убери срок у сертификата, не горит',
    answers: [
      edited('Получить сертификат на саженцы', { due_date: '' }),
      edited('Получить сертификат на саженцы', { clear: ['due_date'] }),
    ],
    rows: { 'Получить сертификат на саженцы': { due: null } },
  },
  {
    said: 'а у меня какие задачи?',
    answers: call([
      'QUERY_WORKSPACE',
      { entity: 'tasks', operation: 'list', status: '', exclude_statuses: [], assignee_id: '', assignee_name: 'я' },
    ]),
    reads: /Получить сертификат/,
    readsNot: /Починить полив/,
  },
];

/**
 * The figure 5400 occurs twice for unrelated reasons: it is the takings from 6 thujas at 900 and
 * also the past spending on firewood. Changing the sale therefore must not change the firewood
 * question, and the other way round. Earlier movements are already reflected in the opening stock:
 * Торф starts at 900 despite 100 issued before, so a delivery of 300 is expected to give 1200, not
 * 1100. The last question checks both sides of a filter, requiring the certificate task in the
 * reply and ruling out the watering repair, so those two tasks have to keep different assignees in
 * the seed.
 */
export const PLANT_NURSERY: Place = { space: SPACE, requests: REQUESTS, slips: SLIPS };
