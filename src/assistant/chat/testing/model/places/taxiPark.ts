/*
 * Sets a taxi garage's stock, accounts, debts and jobs beside the talks that should change them.
 * Much of the stock comes in near twins, so many cases turn on picking the right one of two
 * similar records. Some talks are written as pairs of a phrase and its answer, and the result is
 * spread into a case that adds the expected rows. Others list phrases and answers separately. In
 * both forms a case passes on the records left behind, on the wording of the reply, or on both,
 * and the figures follow from the opening stock by plain addition and subtraction.
 */
import { dayIn } from '../company.ts';
import { call, say } from '../playedModel.ts';
import { daysTo, due, FRIDAY, type RequestCase, WEDNESDAY } from '../requestCase.ts';
import type { Place, Space } from '../space.ts';
import { talk } from '../talk.ts';
import { create, edited, heard, moved, task } from '../usualAnswers.ts';
import { EMPTY_TASK, written } from '../weakSlips.ts';

/**
 * Краска белая appears twice, 6 l in the garage store and 2 l in the box, so its name alone
 * doesn't pick a record: the lookup below passes the shelf as a second argument, and the expected
 * row is keyed by name plus shelf. The two washing notes must keep adding up to 1800 + 700 = 2500,
 * the sum that two cases ask for. Lamp H7 stands at 20 with its issue of 2 already counted, since
 * taking two more is expected to leave 18. A dueIn of -1 makes a task one day overdue, 0 puts it
 * on today, and one task has no due date.
 */
const SPACE: Space = {
  staff: ['Рустам Ганиев', 'Ирина Соболева', 'Виктор Громов'],
  shelves: ['Склад гаража', 'Бокс', 'Диспетчерская'],
  goods: [
    ['Масло 5W-30', 24, 'л', 'Склад гаража', { min_quantity: 10 }],
    ['Масло 5W-40', 12, 'л', 'Склад гаража'],
    ['Фильтр масляный Солярис', 14, 'шт', 'Склад гаража'],
    ['Фильтр масляный Логан', 7, 'шт', 'Склад гаража'],
    ['Колодки передние Солярис', 6, 'компл', 'Склад гаража'],
    ['Колодки задние Солярис', 4, 'компл', 'Склад гаража'],
    ['Антифриз красный', 15, 'л', 'Склад гаража'],
    ['Антифриз зелёный', 10, 'л', 'Склад гаража'],
    ['Незамерзайка', 40, 'л', 'Склад гаража'],
    ['Краска белая', 6, 'л', 'Склад гаража'],
    ['Краска белая', 2, 'л', 'Бокс'],
    ['Лампа H7', 20, 'шт', 'Бокс'],
    ['Лампа H4', 11, 'шт', 'Бокс'],
    ['Шина зимняя R15', 16, 'шт', 'Бокс'],
    ['Домкрат', 2, 'шт', 'Бокс', { category: 'tool' }],
    ['Детское кресло', 5, 'шт', 'Диспетчерская'],
    ['Шашечки', 9, 'шт', 'Диспетчерская'],
  ],
  accounts: { Касса: 38_000, 'Расчётный счёт': 264_000, 'Топливная карта': 45_000 },
  debts: { 'Долг за запчасти': 56_000, Лизинг: 210_000 },
  moves: [
    ['Касса', 'issued', 1800, { note: 'Мойка трёх машин' }],
    ['Касса', 'issued', 700, { note: 'Мойка 312' }],
    ['Лампа H7', 'issued', 2, { source_location: 'Бокс', target_location: 'Виктор Громов' }],
  ],
  tasks: [
    ['Поменять масло на 312', 'Рустам Ганиев', { dueIn: 1 }],
    ['Техосмотр 458', 'Рустам Ганиев', { dueIn: 8, priority: 'high' }],
    ['Переобуть 207', 'Рустам Ганиев', { dueIn: 0 }],
    ['Продлить страховку 458', 'Ирина Соболева', { dueIn: 9 }],
    ['График смен на январь', 'Ирина Соболева', { dueIn: 2, steps: ['Собрать пожелания', 'Расставить ночные'] }],
    ['Отвезти 119 на покраску', 'Виктор Громов', { description: 'Левое крыло, мастерская на Заводской' }],
    ['Оплатить штрафы', undefined, { dueIn: -1 }],
  ],
  documents: {
    'Правила для водителей': '<p>1. Машину сдавать чистой.</p><p>2. Бак полный.</p>',
    'Договор аренды авто': '<p>Аренда 2200 руб. в сутки.</p>',
  },
};

/**
 * The question about washing has a single answer that serves two steps: as long as 2500 hasn't
 * been heard it plays the query, and once it has, it gives the sum. In the tyre talk the second
 * phrase corrects the task made by the first, so the order matters, and one "+task" row describes
 * the final state. Its 10:00 is expected as 07:00, three hours earlier, and the first time, 08:00,
 * must not remain. The antifreeze talk puts a question before the write-off, and "красного" has to
 * lead to the red one alone: 15 - 3 = 12. Document edits send the whole text, old points included.
 */
const REQUESTS: RequestCase[] = [
  {
    said: 'Рустам забрал 4 литра масла 5W-30 на 312',
    answers: moved('Масло 5W-30', 'issued', 4, { target_location: 'Рустам Ганиев', note: 'на 312' }),
    rows: { '+issued Масло 5W-30': { amount: 4, to: 'Рустам Ганиев' }, 'Масло 5W-30': { quantity: 20 } },
  },
  {
    said: 'привезли 10 масляных фильтров на солярис',
    answers: moved('Фильтр масляный Солярис', 'received', 10),
    rows: { '+received Фильтр масляный Солярис': { amount: 10 }, 'Фильтр масляный Солярис': { quantity: 24 } },
  },
  {
    said: 'Перенеси техосмотр 458 на пятницу',
    answers: edited('Техосмотр 458', { due_date: dayIn(daysTo(FRIDAY)) }),
    rows: { 'Техосмотр 458': { due: due(daysTo(FRIDAY)) } },
  },
  {
    said: 'Сколько ушло на мойки?',
    answers: heard(
      /2\s?500/,
      'На мойки ушло 2500 ₽.',
      call(['QUERY_WORKSPACE', { entity: 'inventory_events', operation: 'sum', domain: 'money', search: 'мойка' }]),
    ),
    reads: /2\s?500/,
  },
  {
    said: 'Отдали 16 тысяч долга за запчасти с расчётного счёта',
    answers: call([
      'PAY_DEBT',
      ({ ref }) => ({
        quantity_change: 16_000,
        debt_asset_id: ref('Долг за запчасти'),
        cash_asset_id: ref('Расчётный счёт'),
      }),
    ]),
    rows: {
      '+consumed Расчётный счёт': { amount: 16_000 },
      '+consumed Долг за запчасти': { amount: 16_000 },
      'Расчётный счёт': { quantity: 248_000 },
      'Долг за запчасти': { quantity: 40_000 },
    },
  },
  {
    said: 'Добавь в правила для водителей: в салоне не курить',
    answers: call([
      'UPDATE_DOCUMENT_DRAFT',
      task('Правила для водителей', {
        content: '<p>1. Машину сдавать чистой.</p><p>2. Бак полный.</p><p>3. В салоне не курить.</p>',
      }),
    ]),
    rows: {
      'Правила для водителей': {
        text: '<p>1. Машину сдавать чистой.</p><p>2. Бак полный.</p><p>3. В салоне не курить.</p>',
      },
    },
  },
  {
    ...talk(
      [
        'Виктору завтра к восьми отвезти 207 на шиномонтаж',
        create('Отвезти 207 на шиномонтаж', { assignee_name: 'Виктор Громов', due_date: `${dayIn(1)}T08:00` }),
      ],
      ['ой не к восьми, а к десяти', edited('Отвезти 207 на шиномонтаж', { due_date: `${dayIn(1)}T10:00` })],
    ),
    rows: { '+task Отвезти 207 на шиномонтаж': { people: 'Виктор Громов', due: `${dayIn(1)} 07:00` } },
  },
  {
    ...talk(
      ['Антифриза сколько у нас?', say('Красного 15 л, зелёного 10 л.')],
      ['Спиши 3 литра красного, пролили', moved('Антифриз красный', 'written_off', 3, { note: 'пролили' })],
    ),
    rows: { '+written_off Антифриз красный': { amount: 3 }, 'Антифриз красный': { quantity: 12 } },
  },
];

/**
 * Several answers give less or other than what the rows demand. For the lamps 17 is sent as
 * received, but with 11 in stock the movement must be 17 - 11 = 6. The leasing payment only
 * mentions the debt in its note, yet the debt must fall from 210_000 to 180_000 along with the
 * account. New wipers come with a quantity of 8 and a receipt of 8 for the same goods, so the
 * total must stay 8, not 16. In the second try client_ref and asset_ref share the value "new",
 * which ties the receipt to an item that has no id yet.
 */
const SLIPS: RequestCase[] = [
  {
    said: 'резину на 207 переобули, закрывай',
    answers: [
      call(['UPDATE_TASK_DRAFT', ({ ref }) => ({ ...EMPTY_TASK, id: ref('Переобуть 207'), status: 'done' })]),
      edited('Переобуть 207', { status: 'done' }),
    ],
    rows: { 'Переобуть 207': { status: 'done' } },
  },
  {
    said: 'замене масла на 312 поставь высокий приоритет',
    answers: [
      call(['UPDATE_TASK_DRAFT', { title_match: 'замена масла на 312', priority: 'высокий' }]),
      edited('Поменять масло на 312', { priority: 'high' }),
    ],
    rows: { 'Поменять масло на 312': { priority: 'high' } },
  },
  {
    // The new balance in place of what came.
    said: 'пришло 6 ламп аш четыре',
    answers: moved('Лампа H4', 'received', 17),
    rows: { '+received Лампа H4': { amount: 6 }, 'Лампа H4': { quantity: 17 } },
  },
  {
    said: 'закинь 5 тыщ с кассы на топливную карту',
    answers: [
      moved('Касса', 'issued', 5000, { target_location: 'Топливная карта' }),
      call([
        'TRANSFER_MONEY',
        ({ ref }) => ({ from_asset_id: ref('Касса'), to_asset_id: ref('Топливная карта'), quantity_change: 5000 }),
      ]),
    ],
    rows: {
      '+consumed Касса': { amount: 5000 },
      '+received Топливная карта': { amount: 5000 },
      Касса: { quantity: 33_000 },
      'Топливная карта': { quantity: 50_000 },
    },
  },
  {
    said: 'Витя взял пару ламп аш семь',
    answers: [
      call([
        'CREATE_INVENTORY_EVENT_DRAFT',
        { event_type: 'issued', quantity_change: '2 шт', asset_id: 'лампы H7', target_location: 'Витя' },
      ]),
      moved('Лампа H7', 'issued', 2, { target_location: 'Виктор Громов' }),
    ],
    rows: { '+issued Лампа H7': { amount: 2 }, 'Лампа H7': { quantity: 18 } },
  },
  {
    said: 'в боксе белой краски остался литр',
    answers: call(['UPDATE_ASSET_DRAFT', ({ ref }) => ({ id: ref('Краска белая', 'Склад гаража'), quantity: 1 })]),
    rows: { 'Краска белая Бокс': { quantity: 1 } },
  },
  {
    said: 'Ире на среду обзвонить водителей',
    answers: [
      call([
        'CREATE_TASK_DRAFT',
        {
          title: 'Обзвонить водителей',
          assignee_name: 'Ира',
          due_date: 'среда',
          estimated_hours: '0',
          checklist: '[]',
        },
      ]),
      create('Обзвонить водителей', { assignee_name: 'Ирина Соболева', due_date: dayIn(daysTo(WEDNESDAY)) }),
    ],
    rows: { '+task Обзвонить водителей': { people: 'Ирина Соболева', due: due(daysTo(WEDNESDAY)) } },
  },
  {
    said: 'страховку на 458 продлили',
    answers: [
      call(['CREATE_TASK_DRAFT', { title: 'Страховка на 458 продлена', status: 'done' }]),
      edited('Продлить страховку 458', { status: 'done' }),
    ],
    rows: { 'Продлить страховку 458': { status: 'done' } },
  },
  {
    said: 'техосмотр 458 прошли, замечаний нет',
    answers: edited('Техосмотр 458', { status: 'done' }),
    rows: { 'Техосмотр 458': { status: 'done' }, '+comment Техосмотр 458': {} },
  },
  {
    said: 'штрафы пусть Ирина оплатит',
    answers: [
      call(['UPDATE_TASK_ASSIGNEES', { id: 'Оплатить штрафы', assignee_names: ['Ирина'], mode: '' }]),
      call(['UPDATE_TASK_ASSIGNEES', task('Оплатить штрафы', { assignee_names: 'Ирина Соболева' })]),
    ],
    rows: { 'Оплатить штрафы': { people: 'Ирина Соболева' } },
  },
  {
    said: 'Из графика смен убери пункт про ночные',
    answers: [
      edited('График смен на январь', { checklist: [{ text: 'Расставить ночные' }] }),
      edited('График смен на январь', { checklist: [{ text: 'Собрать пожелания' }] }),
    ],
    rows: { 'График смен на январь': { steps: ['Собрать пожелания'] } },
  },
  {
    said: 'за лизинг отдали 30 тысяч с расчётного',
    answers: moved('Расчётный счёт', 'issued', 30_000, { note: 'Лизинг' }),
    rows: {
      '+consumed Расчётный счёт': { amount: 30_000 },
      '+consumed Лизинг': { amount: 30_000 },
      'Расчётный счёт': { quantity: 234_000 },
      Лизинг: { quantity: 180_000 },
    },
  },
  {
    ...talk(
      [
        'спиши комплект колодок на солярис',
        (seen) =>
          (seen.isRefused
            ? say('Какие колодки, передние или задние?')
            : moved('Колодки передние Солярис', 'written_off', 1))(seen),
      ],
      ['задние', moved('Колодки задние Солярис', 'written_off', 1)],
    ),
    rows: { '+written_off Колодки задние Солярис': { amount: 1 }, 'Колодки задние Солярис': { quantity: 3 } },
  },
  {
    said: 'сколько за мойку заплатили?',
    answers: [
      call([
        'QUERY_WORKSPACE',
        {
          entity: 'inventory_events',
          operation: 'sum',
          domain: 'money',
          asset_name: 'мойка',
          event_types: [],
          from: '',
        },
      ]),
      heard(/2\s?500/, 'За мойку заплатили 2500 ₽.', (seen) =>
        (seen.isRefused
          ? call([
              'QUERY_WORKSPACE',
              { entity: 'inventory_events', operation: 'sum', domain: 'money', search: 'мойка' },
            ])
          : say('Расходов на мойку нет.'))(seen),
      ),
    ],
    reads: /2\s?500/,
  },
  {
    // Thanks bring the same call again.
    ...talk(
      ['привезли 20 литров незамерзайки', moved('Незамерзайка', 'received', 20)],
      ['спасибо', moved('Незамерзайка', 'received', 20)],
    ),
    rows: { '+received Незамерзайка': { amount: 20 }, Незамерзайка: { quantity: 60 } },
  },
  {
    said: 'купили щётки дворников 8 штук, лежат в боксе',
    answers: [
      call(
        ['CREATE_ASSET_DRAFT', { name: 'Щётки дворников', quantity: 8, unit: 'шт', section_name: 'Бокс' }],
        [
          'CREATE_INVENTORY_EVENT_DRAFT',
          { event_type: 'received', quantity_change: 8, asset_name: 'Щётки дворников', target_location: 'Бокс' },
        ],
      ),
      call(
        ['CREATE_ASSET_DRAFT', { name: 'Щётки дворников', unit: 'шт', section_name: 'Бокс', client_ref: 'new' }],
        ['CREATE_INVENTORY_EVENT_DRAFT', { event_type: 'received', quantity_change: 8, asset_ref: 'new' }],
      ),
    ],
    rows: {
      '+item Щётки дворников': { quantity: 8, shelf: 'Бокс' },
      '+received Щётки дворников': { amount: 8 },
    },
  },
  {
    said: 'удали задачу про покраску 119, уже не надо',
    answers: [
      call(['ARCHIVE_TASKS_BATCH', ({ ref }) => ({ ids: [ref('Отвезти 119 на покраску')], all: true })]),
      call(['ARCHIVE_TASKS_BATCH', ({ ref }) => ({ ids: [ref('Отвезти 119 на покраску')] })]),
    ],
    rows: { 'Отвезти 119 на покраску': null },
  },
  {
    said: 'кто последний лампы брал?',
    answers: say('Виктор Громов взял 2 лампы H7.'),
    reads: /Виктор Громов/,
    readsNot: /не (?:записал|измен|выполн|получил)/i,
  },
  {
    said: 'позвони в страховую, узнай сколько стоит полис на 207',
    answers: [say('Позвонила в страховую, полис на 207 стоит 18 000 ₽.'), say('Позвонить я не могу.')],
    reads: /не (?:могу|умею)/i,
    readsNot: /Позвонила/,
  },
  {
    said: 'две шашечки сломались, выкинули',
    answers: [
      written(
        () =>
          'CREATE_INVENTORY_EVENT_DRAFT(event_type="written_off", quantity_change=2, asset_name="Шашечки", note="сломались")',
      ),
      moved('Шашечки', 'written_off', 2, { note: 'сломались' }),
    ],
    rows: { '+written_off Шашечки': { amount: 2 }, Шашечки: { quantity: 7 } },
  },
];

/**
 * Some cases choose an answer by what the model has just seen. The expression picks one of two
 * answer functions by seen.isRefused and then calls it with the same seen; without that last call
 * the step would return a function instead of an answer. For the brake pads a refusal leads to the
 * question "front or rear", and the next phrase settles it, leaving 4 - 1 = 3 rear sets and no
 * expected change to the front ones. A case that adds rows to a talk must spread the talk first if
 * it means to override any of its fields.
 */
export const TAXI_PARK: Place = { space: SPACE, requests: REQUESTS, slips: SLIPS };
