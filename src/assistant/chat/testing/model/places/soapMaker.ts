/*
 * Sets up a small soap workshop as test data: its starting stock, money, debts, tasks and
 * documents, and phrases a user might say to the assistant about them. SPACE is the state that the
 * two case lists share. A case pairs a phrase with scripted model answers and with what should
 * follow, either as changed rows or as a pattern for the reply. Expected quantities are worked out
 * from SPACE and not from the case before, so the order of cases doesn't matter to the numbers.
 * Item, task and document names tie it all together, because answers and rows refer to records by
 * those exact strings.
 */
import { dayIn } from '../company.ts';
import { call, say } from '../playedModel.ts';
import { daysTo, due, type RequestCase, SATURDAY } from '../requestCase.ts';
import type { Place, Space } from '../space.ts';
import { talk } from '../talk.ts';
import { create, edited, heard, item, money, moved, movement, moveRef, paid, task } from '../usualAnswers.ts';
import { written } from '../weakSlips.ts';

/**
 * Goods are tuples of name, quantity, unit, shelf and optional extras. Quantities and balances
 * already include the listed moves: the card stands at 52_300 with 3200 and 1500 spent from it,
 * and a later 4000 payment is expected to leave 48_300, not less. Notes on those moves matter too,
 * since the spending questions search for «доставка» and «этикетки» and expect 3200 and 1500 back.
 * Task dueIn counts days from today, so the lavender batch at 3, moved one day earlier, must land
 * on due(2). One assignee is absent from staff; that same name is expected when the speaker says
 * «мне».
 */
const SPACE: Space = {
  staff: ['Лариса Чижова', 'Дарья Ежова'],
  shelves: ['Мастерская', 'Ящик на ярмарку', 'Кладовка'],
  goods: [
    ['Мыло лавандовое', 40, 'шт', 'Мастерская'],
    ['Мыло дегтярное', 25, 'шт', 'Мастерская'],
    ['Мыло овсяное с мёдом', 30, 'шт', 'Ящик на ярмарку'],
    ['Бомбочка для ванны', 48, 'шт', 'Ящик на ярмарку'],
    ['Основа прозрачная', 12, 'кг', 'Кладовка', { min_quantity: 5 }],
    ['Основа белая', 8, 'кг', 'Кладовка', { min_quantity: 5 }],
    ['Масло кокосовое', 5, 'кг', 'Кладовка'],
    ['Масло оливковое', 10, 'л', 'Кладовка'],
    ['Масло ши', 2, 'кг', 'Кладовка'],
    ['Отдушка «Лаванда»', 250, 'мл', 'Мастерская'],
    ['Отдушка «Апельсин»', 400, 'мл', 'Мастерская'],
    ['Коробочка крафтовая', 150, 'шт', 'Кладовка'],
    ['Лента джутовая', 60, 'м', 'Кладовка'],
    ['Форма силиконовая', 10, 'шт', 'Мастерская', { category: 'tool' }],
  ],
  accounts: { Наличные: 9400, Карта: 52_300 },
  debts: { 'Долг за основу': 7500 },
  moves: [
    ['Карта', 'consumed', 3200, { note: 'Доставка коробок' }],
    ['Карта', 'consumed', 1500, { note: 'Этикетки' }],
    ['Мыло дегтярное', 'issued', 4, { source_location: 'Мастерская', note: 'на пробу' }],
  ],
  tasks: [
    ['Сварить партию лавандового', 'Дарья Ежова', { dueIn: 3, steps: ['Растопить основу', 'Разлить по формам'] }],
    ['Оплатить место на ярмарке', 'Анна Крылова', { priority: 'high', dueIn: 1 }],
    ['Напечатать этикетки', 'Лариса Чижова', { dueIn: 5, description: 'Размер 5 на 7 см' }],
    ['Сфотографировать новое мыло'],
    ['Собрать ящик на ярмарку', 'Лариса Чижова', { dueIn: 4, steps: ['Ценники', 'Сдача мелочью'] }],
  ],
  documents: {
    'Рецепт дегтярного': '<p>Белая основа 1 кг, дёготь 30 мл.</p>',
    'Список ярмарок': '<p>Городской сад, 12 июня.</p>',
  },
};

/**
 * In rows, a key with a plus, such as '+issued Мыло овсяное с мёдом', describes a newly added
 * record, while a bare name describes the existing one afterwards: 30 − 6 leaves 24 bars, and 9400
 * + 1500 gives 10_900 in cash. A renamed item is still looked up under its old name. Document
 * updates carry the full text, old paragraph included. The monthly sum takes the first seven
 * characters of today's date and adds -01, which relies on dayIn starting with year and month. In
 * the corrected handover, the moveRef label contains the first amount, 5, so both turns must
 * change together; the result is 25 − 3 = 22.
 */
const REQUESTS: RequestCase[] = [
  {
    said: 'Продала на ярмарке 6 овсяных, 1500 наличными',
    answers: call(
      ['CREATE_INVENTORY_EVENT_DRAFT', movement('Мыло овсяное с мёдом', 'issued', 6, { note: 'продажа на ярмарке' })],
      ['CREATE_INVENTORY_EVENT_DRAFT', money('Наличные', 'received', 1500, 'Продажа мыла на ярмарке')],
    ),
    rows: {
      '+issued Мыло овсяное с мёдом': { amount: 6 },
      'Мыло овсяное с мёдом': { quantity: 24 },
      '+received Наличные': { amount: 1500 },
      Наличные: { quantity: 10_900 },
    },
  },
  {
    said: 'Этикетки пусть делает Даша',
    answers: call([
      'UPDATE_TASK_ASSIGNEES',
      task('Напечатать этикетки', { assignee_names: 'Дарья Ежова', mode: 'replace' }),
    ]),
    rows: { 'Напечатать этикетки': { people: 'Дарья Ежова', status: 'todo' } },
  },
  {
    said: 'сколько ушло на доставку в этом месяце?',
    answers: heard(
      /3.?200/,
      'В этом месяце на доставку ушло 3200 ₽.',
      call([
        'QUERY_WORKSPACE',
        {
          entity: 'inventory_events',
          operation: 'sum',
          search: 'доставка',
          event_types: ['issued', 'consumed'],
          from: `${dayIn(0).slice(0, 7)}-01`,
        },
      ]),
    ),
    reads: /3.?200/,
  },
  {
    said: 'Бомбочку для ванны переименуй в Бомбочка с лавандой',
    answers: call(['UPDATE_ASSET_DRAFT', item('Бомбочка для ванны', { name: 'Бомбочка с лавандой' })]),
    rows: { 'Бомбочка для ванны': { name: 'Бомбочка с лавандой' } },
  },
  {
    said: 'в список ярмарок добавь: Соборная площадь, 27 декабря',
    answers: call([
      'UPDATE_DOCUMENT_DRAFT',
      task('Список ярмарок', { content: '<p>Городской сад, 12 июня.</p><p>Соборная площадь, 27 декабря.</p>' }),
    ]),
    rows: { 'Список ярмарок': { text: '<p>Городской сад, 12 июня.</p><p>Соборная площадь, 27 декабря.</p>' } },
  },
  {
    said: 'Сварили 24 лавандовых, прозрачной основы ушло 2 кило',
    answers: call(
      ['CREATE_INVENTORY_EVENT_DRAFT', movement('Мыло лавандовое', 'received', 24)],
      ['CREATE_INVENTORY_EVENT_DRAFT', movement('Основа прозрачная', 'consumed', 2)],
    ),
    rows: {
      '+received Мыло лавандовое': { amount: 24 },
      'Мыло лавандовое': { quantity: 64 },
      '+consumed Основа прозрачная': { amount: 2 },
      'Основа прозрачная': { quantity: 10 },
    },
  },
  {
    ...talk(
      ['что у меня на завтра?', say('На завтра у вас одна задача: оплатить место на ярмарке.')],
      [
        'оплатила, 4000 с карты',
        call(
          ['CREATE_INVENTORY_EVENT_DRAFT', money('Карта', 'issued', 4000, 'Место на ярмарке')],
          ['ADD_TASK_COMMENT', task('Оплатить место на ярмарке', { content: 'Оплачено, 4000 с карты' })],
          ['UPDATE_TASK_DRAFT', task('Оплатить место на ярмарке', { status: 'done' })],
        ),
      ],
    ),
    rows: {
      '+issued Карта': { amount: 4000 },
      Карта: { quantity: 48_300 },
      '+comment Оплатить место на ярмарке': { text: 'Оплачено, 4000 с карты' },
      'Оплатить место на ярмарке': { status: 'done' },
    },
  },
  {
    ...talk(
      ['Дала Ларисе 5 дегтярных', moved('Мыло дегтярное', 'issued', 5, { target_location: 'Лариса Чижова' })],
      [
        'ой, не 5, а 3',
        call([
          'UPDATE_INVENTORY_EVENT_DRAFT',
          (seen) => ({ id: moveRef(seen, 'Выдача Мыло дегтярное: 5'), quantity_change: 3 }),
        ]),
      ],
    ),
    rows: { '+issued Мыло дегтярное': { amount: 3, to: 'Лариса Чижова' }, 'Мыло дегтярное': { quantity: 22 } },
  },
];

/**
 * Where answers is an array, the first entry misreads the phrase and the last one fits the rows:
 * 700 is wrong for coconut oil kept in kilograms, while 0.7 leaves 5 − 0.7 = 4.3. With a single
 * answer, the rows show what its loose arguments should come to. A 'transferred' move of 10_000
 * becomes two records, consumed on the card (42_300) and received in cash (19_400); «На проверке»
 * becomes review; a one-item checklist is added after the existing steps. Null expects the
 * archived task to be gone. The last readsNot rejects т or ч followed by a digit, so references
 * put into the answer must not reach the reader.
 */
const SLIPS: RequestCase[] = [
  {
    said: 'продала 3 лавандовых мыла',
    answers: [moved('Отдушка «Лаванда»', 'issued', 3), moved('Мыло лавандовое', 'issued', 3)],
    rows: { '+issued Мыло лавандовое': { amount: 3 }, 'Мыло лавандовое': { quantity: 37 } },
  },
  {
    said: 'Лариса вернула 2 силиконовые формы',
    answers: [
      moved('Форма силиконовая', 'issued', 2, { target_location: 'Лариса Чижова' }),
      moved('Форма силиконовая', 'received', 2, { source_location: 'Лариса Чижова' }),
    ],
    rows: { '+received Форма силиконовая': { amount: 2 }, 'Форма силиконовая': { quantity: 12 } },
  },
  {
    said: 'заплатила за этикетки 1800 картой',
    answers: [
      call([
        'CREATE_INVENTORY_EVENT_DRAFT',
        { event_type: 'issued', quantity_change: 1800, asset_name: 'Этикетки', note: 'оплата картой' },
      ]),
      paid('Карта', 'issued', 1800, 'Этикетки'),
    ],
    rows: { '+issued Карта': { amount: 1800 }, Карта: { quantity: 50_500 } },
  },
  {
    said: 'Сняла с карты 10 тыщ наличкой',
    answers: call([
      'CREATE_INVENTORY_EVENT_DRAFT',
      {
        event_type: 'transferred',
        quantity_change: 10_000,
        asset_name: 'Карта',
        source_location: 'Карта',
        target_location: 'Наличные',
      },
    ]),
    rows: {
      '+consumed Карта': { amount: 10_000 },
      '+received Наличные': { amount: 10_000 },
      Карта: { quantity: 42_300 },
      Наличные: { quantity: 19_400 },
    },
  },
  {
    said: 'джутовой ленты осталось 40 метров',
    answers: [
      moved('Лента джутовая', 'received', 40),
      call(['UPDATE_ASSET_DRAFT', item('Лента джутовая', { quantity: 40 })]),
    ],
    rows: { 'Лента джутовая': { quantity: 40 } },
  },
  {
    said: 'Купила 3 кг глицерина',
    answers: [
      call(['CREATE_INVENTORY_EVENT_DRAFT', { event_type: 'received', quantity_change: 3, asset_name: 'Глицерин' }]),
      call(['CREATE_ASSET_DRAFT', { name: 'Глицерин', quantity: 3, unit: 'кг' }]),
    ],
    rows: { '+item Глицерин': { quantity: 3, unit: 'кг' } },
  },
  {
    said: 'В рецепте дегтярного исправь: дёгтя не 30, а 25 мл',
    answers: [
      call(['UPDATE_DOCUMENT_DRAFT', task('Рецепт дегтярного', { content: '<p>дёготь 25 мл</p>' })]),
      call([
        'UPDATE_DOCUMENT_DRAFT',
        task('Рецепт дегтярного', { content: '<p>Белая основа 1 кг, дёготь 25 мл.</p>' }),
      ]),
    ],
    rows: { 'Рецепт дегтярного': { text: '<p>Белая основа 1 кг, дёготь 25 мл.</p>' } },
  },
  {
    said: 'в сборы ящика на ярмарку добавь термос',
    answers: edited('Собрать ящик на ярмарку', { checklist: ['Термос'] }),
    rows: { 'Собрать ящик на ярмарку': { steps: ['Ценники', 'Сдача мелочью', 'Термос'] } },
  },
  {
    said: 'этикетки отправь на проверку',
    answers: edited('Напечатать этикетки', { status: 'На проверке' }),
    rows: { 'Напечатать этикетки': { status: 'review' } },
  },
  {
    said: 'Кокосового масла ушло 700 грамм',
    answers: [moved('Масло кокосовое', 'consumed', 700), moved('Масло кокосовое', 'consumed', 0.7)],
    rows: { '+consumed Масло кокосовое': { amount: 0.7 }, 'Масло кокосовое': { quantity: 4.3 } },
  },
  {
    said: 'скок я потратила на этикетки',
    answers: heard(
      /1.?500/,
      'На этикетки потрачено 1500 ₽.',
      call([
        'QUERY_WORKSPACE',
        {
          entity: 'inventory_events',
          operation: 'sum',
          search: 'этикетки',
          event_type: 'issued',
          event_types: [],
          from: '',
          to: '',
          asset_id: '',
        },
      ]),
    ),
    reads: /1.?500/,
  },
  {
    said: 'напомни мне завтра позвонить в типографию',
    answers: create('Позвонить в типографию', { assignee_name: 'мне', due_date: 'завтра' }),
    rows: { '+task Позвонить в типографию': { people: 'Анна Крылова', due: due(1) } },
  },
  {
    said: 'удали задачу про фото мыла',
    answers: call(['ARCHIVE_TASKS_BATCH', ({ ref }) => ({ ids: [ref('Сфотографировать новое мыло')], all: true })]),
    rows: { 'Сфотографировать новое мыло': null },
  },
  {
    said: 'Сделали 30 бомбочек, 30 коробочек на них ушло',
    answers: [
      moved('Бомбочка для ванны', 'received', 30),
      call(
        ['CREATE_INVENTORY_EVENT_DRAFT', movement('Бомбочка для ванны', 'received', 30)],
        ['CREATE_INVENTORY_EVENT_DRAFT', movement('Коробочка крафтовая', 'consumed', 30)],
      ),
    ],
    rows: {
      '+received Бомбочка для ванны': { amount: 30 },
      'Бомбочка для ванны': { quantity: 78 },
      '+consumed Коробочка крафтовая': { amount: 30 },
      'Коробочка крафтовая': { quantity: 120 },
    },
  },
  {
    said: 'Долг за основу закрыла полностью, с карты',
    answers: [
      call(['PAY_DEBT', { quantity_change: 0, debt_name: 'Долг за основу', cash_name: 'карта', note: '' }]),
      call(['PAY_DEBT', { quantity_change: 7500, debt_name: 'Долг за основу', cash_name: 'карта' }]),
    ],
    rows: {
      '+consumed Карта': { amount: 7500 },
      '+consumed Долг за основу': { amount: 7500 },
      Карта: { quantity: 44_800 },
      'Долг за основу': { quantity: 0 },
    },
  },
  {
    said: 'Ларисе задача закупиться, пунктами: щёлочь, перчатки, пергамент',
    answers: create('Закупиться', { assignee_name: 'Лариса', checklist: 'щёлочь, перчатки, пергамент' }),
    rows: { '+task Закупиться': { people: 'Лариса Чижова', steps: ['щёлочь', 'перчатки', 'пергамент'] } },
  },
  {
    said: 'Апельсиновая отдушка испортилась, 50 мл вылила',
    answers: written(
      ({ ref }) =>
        `\`\`\`json\n{"name": "CREATE_INVENTORY_EVENT_DRAFT", "parameters": {"event_type": "written_off", "quantity_change": "50", "asset_id": "${ref('Отдушка «Апельсин»')}", "note": "испортилась"}}\n\`\`\``,
    ),
    rows: { '+written_off Отдушка «Апельсин»': { amount: 50 }, 'Отдушка «Апельсин»': { quantity: 350 } },
  },
  {
    ...talk(
      ['Даше в субботу сварить овсяное', say('Какой приоритет поставить задаче?')],
      ['обычный', create('Сварить овсяное', { assignee_name: 'Даша', due_date: 'суббота', priority: 'обычный' })],
    ),
    rows: { '+task Сварить овсяное': { people: 'Дарья Ежова', due: due(daysTo(SATURDAY)) } },
  },
  {
    said: 'варку лавандового перенеси на день раньше',
    answers: [
      edited('Сварить партию лавандового', { due_date: dayIn(4) }),
      edited('Сварить партию лавандового', { due_date: dayIn(2) }),
    ],
    rows: { 'Сварить партию лавандового': { due: due(2) } },
  },
  {
    said: 'кто у нас этикетками занимается?',
    answers: written(
      ({ ref }) => `Этикетками (${ref('Напечатать этикетки')}) занимается Лариса Чижова (${ref('Лариса Чижова')}).`,
    ),
    reads: /занимается Лариса Чижова/,
    readsNot: /[тч]\d/,
  },
];

/**
 * Requests and slips stay in separate fields, so a new case has to go into the list that suits its
 * answers. Both depend on the same space, and changing a starting figure there means recalculating
 * the rows built on it. With 150 craft boxes, using 30 leaves 120; starting from 160 would require
 * 130. The jute ribbon case is an exception, because its accepted answer sets the quantity to 40
 * outright, whatever the stock was before. Renaming a record is wider still: its name also appears
 * in row keys, in ref lookups and in moveRef labels.
 */
export const SOAP_MAKER: Place = { space: SPACE, requests: REQUESTS, slips: SLIPS };
