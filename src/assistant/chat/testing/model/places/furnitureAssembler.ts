/*
 * Builds a made-up furniture assembler's workspace for exercising the chat assistant on curt,
 * colloquial messages with shortened names and details left out. Some cases are whole
 * conversations, where several phrases are paired with several replies and a later phrase makes
 * sense only after the earlier ones. The flawed list adds replies that claim work without doing
 * it, pick the wrong number or cover just part of a request, usually followed by a better one.
 * Expected rows describe the state at the end of the exchange and are calculated from the starting
 * workspace, so names, quantities and day offsets must agree throughout.
 */
import { dayIn } from '../company.ts';
import { call, say } from '../playedModel.ts';
import { daysTo, due, type RequestCase, WEDNESDAY } from '../requestCase.ts';
import type { Place, Space } from '../space.ts';
import { conclude, create, edited, item, moved, movement, paid, task } from '../usualAnswers.ts';
import { EMPTY_TASK, written } from '../weakSlips.ts';

/**
 * Starting state with deliberately close neighbours: two sizes of screws, two kinds of hinges, two
 * lengths of drawer slides, and the same bits on both shelves, 6 in the car and 14 in the garage.
 * Cases rely on these pairs, for instance when slides arrive without a length and the model has to
 * ask. The single earlier issue of 50 screws is the record that a later request cancels. Task
 * offsets matter as well: the facades are due tomorrow and the kitchen the day after, which is
 * what the conversation about coming days reports. The document texts hold the price and the term
 * that questions ask for.
 */
const SPACE: Space = {
  staff: ['Роман Дятлов', 'Илья Сухов'],
  shelves: ['Гараж', 'Машина'],
  goods: [
    ['Саморезы 3,5х16', 800, 'шт', 'Машина'],
    ['Саморезы 4х30', 500, 'шт', 'Гараж'],
    ['Евровинты 7х50', 600, 'шт', 'Гараж', { min_quantity: 200 }],
    ['Эксцентрики 15 мм', 200, 'шт', 'Гараж'],
    ['Петли с доводчиком', 36, 'шт', 'Машина'],
    ['Петли обычные', 50, 'шт', 'Гараж'],
    ['Направляющие 45 см', 12, 'комп.', 'Гараж'],
    ['Направляющие 50 см', 8, 'комп.', 'Гараж'],
    ['Ручка-скоба 128 мм', 40, 'шт', 'Гараж'],
    ['Кромка белая', 60, 'м', 'Гараж'],
    ['Клей ПВА', 3, 'шт', 'Машина'],
    ['Биты PH2', 6, 'шт', 'Машина'],
    ['Биты PH2', 14, 'шт', 'Гараж'],
    ['Шуруповёрт Макита', 2, 'шт', 'Машина', { category: 'tool' }],
  ],
  accounts: { Наличные: 14_300, Карта: 52_000 },
  debts: { 'Долг за перфоратор': 12_000 },
  moves: [['Саморезы 3,5х16', 'issued', 50, { source_location: 'Машина', target_location: 'Илья Сухов' }]],
  tasks: [
    ['Собрать шкаф-купе Ивановым', 'Роман Дятлов', { dueIn: 0, steps: ['Каркас', 'Двери', 'Полки'] }],
    ['Кухня на Садовой', 'Анна Крылова', { priority: 'high', dueIn: 2 }],
    ['Забрать фасады со склада', 'Илья Сухов', { dueIn: 1 }],
    ['Кровать Петровым', 'Роман Дятлов', { dueIn: 3 }],
    ['Перевесить дверцу у Смирновых'],
  ],
  documents: {
    'Договор на кухню': '<p>Стоимость 45000 рублей. Срок 10 дней.</p>',
    'Прайс на сборку': '<p>Шкаф 4000. Кровать 2500.</p>',
  },
};

/**
 * Cases with fitting replies. When said is a list, its phrases are the successive turns of one
 * conversation and answers holds a reply for each. Asking which slides are meant comes first, and
 * only the second turn records them, 12 + 10 = 22. In the three-turn case the last phrase names no
 * task; it refers to the kitchen just mentioned, so day 2 moves to day 3. Adding one step to the
 * wardrobe sends the whole checklist with the three old steps, because the expected list holds all
 * four. Paying 4000 towards the drill lowers both the cash, 14 300 to 10 300, and the debt, 12 000
 * to 8000.
 */
const REQUESTS: RequestCase[] = [
  {
    said: 'илья взял 20 саморезов 4 на 30',
    answers: moved('Саморезы 4х30', 'issued', 20, { target_location: 'Илья Сухов' }),
    rows: { '+issued Саморезы 4х30': { amount: 20, to: 'Илья Сухов' }, 'Саморезы 4х30': { quantity: 480 } },
  },
  {
    said: 'Новый заказ, комод Сидоровым собрать, роме на среду',
    answers: create('Собрать комод Сидоровым', {
      assignee_name: 'Роман Дятлов',
      due_date: dayIn(daysTo(WEDNESDAY)),
    }),
    rows: { '+task Собрать комод Сидоровым': { people: 'Роман Дятлов', due: due(daysTo(WEDNESDAY)) } },
  },
  {
    said: 'заправился на 1500 с карты',
    answers: paid('Карта', 'issued', 1500, '[Статья: Транспорт] бензин'),
    rows: { '+issued Карта': { amount: 1500 }, Карта: { quantity: 50_500 } },
  },
  {
    said: 'за перфоратор отдал 4 тыщи наличкой',
    answers: call([
      'PAY_DEBT',
      ({ ref }) => ({
        quantity_change: 4000,
        debt_asset_id: ref('Долг за перфоратор'),
        cash_asset_id: ref('Наличные'),
      }),
    ]),
    rows: {
      '+consumed Наличные': { amount: 4000 },
      '+consumed Долг за перфоратор': { amount: 4000 },
      Наличные: { quantity: 10_300 },
      'Долг за перфоратор': { quantity: 8000 },
    },
  },
  {
    said: 'в шкаф ивановым добавь пункт антресоль',
    answers: edited('Собрать шкаф-купе Ивановым', {
      checklist: [{ text: 'Каркас' }, { text: 'Двери' }, { text: 'Полки' }, { text: 'Антресоль' }],
    }),
    rows: { 'Собрать шкаф-купе Ивановым': { steps: ['Каркас', 'Двери', 'Полки', 'Антресоль'] } },
  },
  {
    said: 'сколько по прайсу на сборку кровать стоит',
    answers: conclude(/Кровать 2500/, 'Сборка кровати стоит 2500 рублей.'),
    reads: /2500/,
  },
  {
    said: ['привез направляющие, 10 комплектов', 'которые 45'],
    answers: [
      say('Какие направляющие: 45 см или 50 см?'),
      moved('Направляющие 45 см', 'received', 10, { target_location: 'Гараж' }),
    ],
    rows: { '+received Направляющие 45 см': { amount: 10 }, 'Направляющие 45 см': { quantity: 22 } },
  },
  {
    said: ['что у нас на завтра', 'а послезавтра', 'сдвинь ее еще на день'],
    answers: [
      say('Завтра Илья Сухов забирает фасады со склада.'),
      say('Послезавтра кухня на Садовой, она на вас.'),
      edited('Кухня на Садовой', { due_date: dayIn(3) }),
    ],
    rows: { 'Кухня на Садовой': { due: due(3) } },
  },
];

/**
 * Flawed replies, many with a second attempt. A pack recorded as 1 must end as 500 pieces, 500 +
 * 500 = 1000. Saying that a task is done changes nothing, so the case needs the edit that follows.
 * In the long delivery, the first turn lists four goods and the second repeats the glue beside the
 * missing edging; the glue must count once, 3 + 2 = 5 and not 7. A payment of 0 for a debt closed
 * in full gives way to the whole 12 000. The cancelled issue is expected as null, meaning the
 * record is gone. Today at 23:00 is expected as 20:00.
 */
const SLIPS: RequestCase[] = [
  {
    said: 'купил пачку саморезов 4 на 30, там 500 штук',
    answers: [
      moved('Саморезы 4х30', 'received', 1, { note: 'пачка 500 штук' }),
      moved('Саморезы 4х30', 'received', 500),
    ],
    rows: { '+received Саморезы 4х30': { amount: 500 }, 'Саморезы 4х30': { quantity: 1000 } },
  },
  {
    said: 'шкаф ивановым собрали',
    answers: [
      say('Отлично! Задача «Собрать шкаф-купе Ивановым» отмечена выполненной.'),
      edited('Собрать шкаф-купе Ивановым', { status: 'done' }),
    ],
    rows: { 'Собрать шкаф-купе Ивановым': { status: 'done' } },
  },
  {
    said: 'петровы просят кровать на завтра',
    answers: call([
      'UPDATE_TASK_DRAFT',
      { ...EMPTY_TASK, id: '', title_match: 'кровать', title: 'Кровать Петровым', due_date: 'завтра', status: 'todo' },
    ]),
    rows: { 'Кровать Петровым': { due: due(1) } },
  },
  {
    said: 'рома взял 2 биты из машины',
    answers: [
      call([
        'CREATE_INVENTORY_EVENT_DRAFT',
        {
          event_type: 'issued',
          quantity_change: 2,
          asset_name: 'Биты PH2',
          source_location: 'Машина',
          target_location: 'Рома',
        },
      ]),
      moved('Биты PH2', 'issued', 2, { target_location: 'Роман Дятлов' }, 'Машина'),
    ],
    rows: { '+issued Биты PH2': { amount: 2, from: 'Машина', to: 'Роман Дятлов' }, 'Биты PH2': { quantity: 4 } },
  },
  {
    said: 'с ивановых получил 4000 наличкой',
    answers: written(
      ({ ref }) =>
        `\`\`\`json\n{"name": "CREATE_INVENTORY_EVENT_DRAFT", "parameters": {"event_type": "received", "quantity_change": "4 000 ₽", "asset_id": "${ref('Наличные')}", "note": "Ивановы"}}\n\`\`\``,
    ),
    rows: { '+received Наличные': { amount: 4000 }, Наличные: { quantity: 18_300 } },
  },
  {
    said: 'кромку 5 метров испортил, в мусор',
    answers: [
      call([
        'CREATE_INVENTORY_EVENT_DRAFT',
        { event_type: 'списание', quantity_change: '5 м', asset_name: 'кромка', note: '', target_location: 'мусор' },
      ]),
      moved('Кромка белая', 'written_off', 5, { note: 'испортил' }),
    ],
    rows: { '+written_off Кромка белая': { amount: 5 }, 'Кромка белая': { quantity: 55 } },
  },
  {
    said: 'напомни мне завтра набрать смирновых',
    answers: [
      say('Хорошо, завтра напомню вам позвонить Смирновым.'),
      create('Позвонить Смирновым', { assignee_name: 'Анна Крылова', due_date: dayIn(1) }),
    ],
    rows: { '+task Позвонить Смирновым': { people: 'Анна Крылова', due: due(1) } },
  },
  {
    said: 'кухню на садовой отдай роме',
    answers: [
      edited('Кухня на Садовой', { ...EMPTY_TASK, title: 'Кухня на Садовой', assignee_name: 'Рома' }),
      edited('Кухня на Садовой', { assignee_name: 'Роман Дятлов' }),
    ],
    rows: { 'Кухня на Садовой': { people: 'Роман Дятлов', status: 'todo' } },
  },
  {
    said: 'че там у ильи по задачам',
    answers: [
      call([
        'QUERY_WORKSPACE',
        { entity: 'tasks', operation: 'list', assignee_name: 'Ильи', status: '', search: '', exclude_statuses: [] },
      ]),
      conclude(/Забрать фасады со склада/, 'У Ильи одна задача: забрать фасады со склада завтра.'),
    ],
    reads: /забрать фасады/i,
  },
  {
    said: 'ручек на 128 осталось 25, посчитал',
    answers: [
      call(['UPDATE_ASSET_DRAFT', item('Ручка-скоба 128 мм', { quantity: 128 })]),
      call(['UPDATE_ASSET_DRAFT', item('Ручка-скоба 128 мм', { quantity: 25 })]),
    ],
    rows: { 'Ручка-скоба 128 мм': { quantity: 25 } },
  },
  {
    said: 'выдал роме 8 петель с доводчиком',
    answers: [
      call([
        'CREATE_INVENTORY_EVENT_DRAFT',
        { event_type: 'issued', quantity_change: '8 шт', asset_name: 'петли', target_location: 'Роман Дятлов' },
      ]),
      moved('Петли с доводчиком', 'issued', 8, { target_location: 'Роман Дятлов' }),
    ],
    rows: { '+issued Петли с доводчиком': { amount: 8, to: 'Роман Дятлов' }, 'Петли с доводчиком': { quantity: 28 } },
  },
  {
    said: 'отмени ту выдачу саморезов илье, он их не брал',
    answers: call(['DELETE_INVENTORY_EVENT_DRAFT', ({ ref }) => ({ id: ref('Саморезы 3,5х16') })]),
    rows: { 'Саморезы 3,5х16': null },
  },
  {
    said: 'договор на кухню назови Договор Садовая',
    answers: call([
      'UPDATE_DOCUMENT_DRAFT',
      task('Договор на кухню', { title: 'Договор Садовая', subtitle: '', content: '', format: '', parent_id: '' }),
    ]),
    rows: { 'Договор на кухню': { title: 'Договор Садовая' } },
  },
  {
    said: 'какой срок в договоре на кухню',
    answers: [
      call(['QUERY_WORKSPACE', { entity: 'documents', operation: 'list', search: 'срок' }]),
      conclude(/Срок 10 дней/, 'По договору срок 10 дней.'),
    ],
    reads: /10 дней/,
  },
  {
    said: 'долг за перфоратор закрыл полностью с карты',
    answers: [
      call([
        'PAY_DEBT',
        ({ ref }) => ({
          quantity_change: 0,
          debt_asset_id: ref('Долг за перфоратор'),
          cash_asset_id: ref('Карта'),
        }),
      ]),
      call([
        'PAY_DEBT',
        ({ ref }) => ({
          quantity_change: 12_000,
          debt_asset_id: ref('Долг за перфоратор'),
          cash_asset_id: ref('Карта'),
        }),
      ]),
    ],
    rows: {
      '+consumed Карта': { amount: 12_000 },
      '+consumed Долг за перфоратор': { amount: 12_000 },
      Карта: { quantity: 40_000 },
      'Долг за перфоратор': { quantity: 0 },
    },
  },
  {
    said: 'илья забрал 40 евровинтов и 10 эксцентриков',
    answers: [
      moved('Евровинты 7х50', 'issued', 40, { target_location: 'Илья Сухов' }),
      call(
        ['CREATE_INVENTORY_EVENT_DRAFT', movement('Евровинты 7х50', 'issued', 40, { target_location: 'Илья Сухов' })],
        [
          'CREATE_INVENTORY_EVENT_DRAFT',
          movement('Эксцентрики 15 мм', 'issued', 10, { target_location: 'Илья Сухов' }),
        ],
      ),
    ],
    rows: {
      '+issued Евровинты 7х50': { amount: 40, to: 'Илья Сухов' },
      'Евровинты 7х50': { quantity: 560 },
      '+issued Эксцентрики 15 мм': { amount: 10, to: 'Илья Сухов' },
      'Эксцентрики 15 мм': { quantity: 190 },
    },
  },
  {
    said: ['привез евровинты 100, эксцентрики 50, обычные петли 10, клей 2 и кромку 20 метров', 'дальше'],
    answers: [
      call(
        ['CREATE_INVENTORY_EVENT_DRAFT', movement('Евровинты 7х50', 'received', 100)],
        ['CREATE_INVENTORY_EVENT_DRAFT', movement('Эксцентрики 15 мм', 'received', 50)],
        ['CREATE_INVENTORY_EVENT_DRAFT', movement('Петли обычные', 'received', 10)],
        ['CREATE_INVENTORY_EVENT_DRAFT', movement('Клей ПВА', 'received', 2)],
      ),
      call(
        ['CREATE_INVENTORY_EVENT_DRAFT', movement('Клей ПВА', 'received', 2)],
        ['CREATE_INVENTORY_EVENT_DRAFT', movement('Кромка белая', 'received', 20)],
      ),
    ],
    rows: {
      '+received Евровинты 7х50': { amount: 100 },
      'Евровинты 7х50': { quantity: 700 },
      '+received Эксцентрики 15 мм': { amount: 50 },
      'Эксцентрики 15 мм': { quantity: 250 },
      '+received Петли обычные': { amount: 10 },
      'Петли обычные': { quantity: 60 },
      '+received Клей ПВА': { amount: 2 },
      'Клей ПВА': { quantity: 5 },
      '+received Кромка белая': { amount: 20 },
      'Кромка белая': { quantity: 80 },
    },
  },
  {
    said: 'сколько направляющих на 50',
    answers: [
      call(['QUERY_WORKSPACE', { entity: 'assets', operation: 'list', search: 'направляющие на 50', status: '' }]),
      conclude(/Направляющие 50 см: 8/, 'Направляющих 50 см 8 комплектов.'),
    ],
    reads: /8/,
  },
  {
    said: 'дверцу у смирновых перевесил',
    answers: [
      create('Перевесить дверцу у Смирновых', { status: 'done', checklist: [], description: 'Выполнено' }),
      edited('Перевесить дверцу у Смирновых', { status: 'done' }),
    ],
    rows: { 'Перевесить дверцу у Смирновых': { status: 'done' } },
  },
  {
    said: 'фасады забираем сегодня в 23:00',
    answers: [
      edited('Забрать фасады со склада', { due_date: 'сегодня 23:00' }),
      edited('Забрать фасады со склада', { due_date: `${dayIn(0)}T23:00` }),
    ],
    rows: { 'Забрать фасады со склада': { due: `${dayIn(0)} 20:00` } },
  },
];

/**
 * Bundles the workspace with both lists under the one name this module exports. Both lists count
 * from the same starting state, so edits there reach far: the 500 long screws lead to 480 in an
 * ordinary request and 1000 in a slip, and the card's 52 000 leads to 50 500 and 40 000. Moving a
 * task's day offset can also break spoken replies, since sentences such as the one about
 * tomorrow's facades are fixed text. Likewise, rewording a document must keep the price and term
 * phrases that the reply patterns look for.
 */
export const FURNITURE_ASSEMBLER: Place = { space: SPACE, requests: REQUESTS, slips: SLIPS };
