/*
 * Describes a small grocery warehouse and the Russian requests its people make, as plain data that
 * a model benchmark can replay. One constant holds the starting stock, money, tasks and documents,
 * and two lists of cases work on it. A case pairs what was said with scripted answers, and then
 * states the rows or the reply text that should come out. Answers that need an id are callbacks,
 * because ids are looked up by name with ref or moveRef only when the answer is played. Names
 * therefore tie everything together: the same spelling has to appear in the space, the answers and
 * the expected rows.
 */
import { dayIn } from '../company.ts';
import { call, say } from '../playedModel.ts';
import { daysTo, due, FRIDAY, type RequestCase, THURSDAY, WEDNESDAY } from '../requestCase.ts';
import type { Place, Space } from '../space.ts';
import { talk } from '../talk.ts';
import { create, edited, moved, movement, moveRef, task } from '../usualAnswers.ts';
import { EMPTY_TASK, written } from '../weakSlips.ts';

/**
 * Quantities are the balances a case starts from, with the listed moves already counted: sugar
 * stands at 900 despite the issue of 100, so issuing 40 more must leave 860, not 760. The
 * near-twins (two sugars, two rices, two oils, two milks) make a vague name ambiguous, which the
 * rice dialogue needs. dueIn counts days from today, so -2 makes the reconciliation task overdue,
 * while 4 keeps the freezer count out of the overdue list. The single sugar issue of 100 is also
 * the whole weekly total that one question expects, so another sugar issue here would change that
 * answer.
 */
const SPACE: Space = {
  staff: ['Рустам Назаров', 'Зоя Куприна', 'Виктор Лосев'],
  shelves: ['Сухой склад', 'Холодильная камера', 'Морозилка', 'Рампа'],
  goods: [
    ['Сахар-песок', 900, 'кг', 'Сухой склад', { min_quantity: 300 }],
    ['Сахар-рафинад 500 г', 64, 'шт', 'Сухой склад'],
    ['Гречка', 450, 'кг', 'Сухой склад'],
    ['Рис круглый', 300, 'кг', 'Сухой склад'],
    ['Рис длинный', 175, 'кг', 'Сухой склад'],
    ['Масло подсолнечное 1 л', 180, 'шт', 'Сухой склад', { min_quantity: 60 }],
    ['Масло подсолнечное 5 л', 36, 'шт', 'Сухой склад'],
    ['Сгущёнка «Коровкино»', 96, 'шт', 'Сухой склад'],
    ['Тушёнка говяжья', 144, 'шт', 'Сухой склад', { description: 'Годна до марта' }],
    ['Молоко 2,5%', 80, 'шт', 'Холодильная камера'],
    ['Молоко 3,2%', 120, 'шт', 'Холодильная камера'],
    ['Сыр российский', 42, 'кг', 'Холодильная камера'],
    ['Пельмени 800 г', 75, 'шт', 'Морозилка'],
    ['Минтай', 60, 'кг', 'Морозилка'],
    ['Поддоны', 22, 'шт', 'Рампа', { category: 'tool' }],
    ['Рохля', 2, 'шт', 'Рампа', { category: 'tool' }],
  ],
  accounts: { Касса: 54_000, 'Расчётный счёт': 640_000, 'Карта Рустама': 8000 },
  debts: { 'Долг молокозаводу': 96_000, 'Долг за аренду': 45_000 },
  moves: [
    ['Сахар-песок', 'issued', 100, { source_location: 'Сухой склад', target_location: 'Магазин на Садовой' }],
    ['Молоко 3,2%', 'written_off', 6, { source_location: 'Холодильная камера', note: 'вздулось' }],
    ['Касса', 'issued', 2700, { note: 'Грузчикам за выгрузку' }],
    ['Касса', 'issued', 1900, { note: '[Статья: Топливо] Солярка в газель' }],
  ],
  tasks: [
    [
      'Собрать заказ для столовой',
      'Рустам Назаров',
      { dueIn: 1, steps: ['Гречка, 50 кг', 'Масло 5 л, 4 бутылки', 'Накладная'] },
    ],
    ['Пересчитать морозилку', 'Зоя Куприна', { dueIn: 4, description: 'Пельмени и рыбу отдельно' }],
    ['Починить ворота на рампе', undefined, { priority: 'high' }],
    ['Отвезти просрочку на утилизацию', 'Виктор Лосев', { dueIn: 0 }],
    ['Сверка с молокозаводом', 'Анна Крылова', { dueIn: -2 }],
    ['Заказать стретч-плёнку'],
  ],
  documents: {
    'Прайс для магазинов': '<p>Гречка 78 руб.</p><p>Сахар 62 руб.</p>',
    'Правила приёмки': '<p>1. Проверить сроки.</p><p>2. Взвесить.</p>',
  },
};

/**
 * In rows, a key with a plus names a record the case adds, such as a movement, task or comment,
 * and a bare key names an existing one after the change. amount is the size of the movement and
 * quantity the balance left: milk 120 + 60 gives 180. A checklist edit repeats the three old steps
 * with the new one, since the row expects all four in order. In the condensed milk dialogue the
 * second turn edits the first write-off through moveRef instead of adding another, so 96 - 2
 * leaves 94; two separate write-offs would leave 82.
 */
const REQUESTS: RequestCase[] = [
  {
    said: 'рустам увёз 40 кг сахарного песка на садовую',
    answers: moved('Сахар-песок', 'issued', 40, {
      source_location: 'Сухой склад',
      target_location: 'Магазин на Садовой',
    }),
    rows: { '+issued Сахар-песок': { amount: 40 }, 'Сахар-песок': { quantity: 860 } },
  },
  {
    said: 'Приехал молокозавод: молоко 3,2 — 60 штук, 2,5 — 40',
    answers: call(
      ['CREATE_INVENTORY_EVENT_DRAFT', movement('Молоко 3,2%', 'received', 60)],
      ['CREATE_INVENTORY_EVENT_DRAFT', movement('Молоко 2,5%', 'received', 40)],
    ),
    rows: {
      '+received Молоко 3,2%': { amount: 60 },
      '+received Молоко 2,5%': { amount: 40 },
      'Молоко 3,2%': { quantity: 180 },
      'Молоко 2,5%': { quantity: 120 },
    },
  },
  {
    said: 'Зое на среду — посчитать поддоны на рампе',
    answers: create('Посчитать поддоны на рампе', {
      assignee_name: 'Зоя Куприна',
      due_date: dayIn(daysTo(WEDNESDAY)),
    }),
    rows: { '+task Посчитать поддоны на рампе': { people: 'Зоя Куприна', due: due(daysTo(WEDNESDAY)) } },
  },
  {
    said: 'масла в литрушках сколько у нас?',
    answers: say('Масла подсолнечного по литру 180 штук.'),
    reads: /180/,
  },
  {
    said: 'Ворота на рампе починили, поменяли петлю. Закрывай',
    answers: call(
      ['ADD_TASK_COMMENT', task('Починить ворота на рампе', { content: 'Починили, поменяли петлю' })],
      ['UPDATE_TASK_DRAFT', task('Починить ворота на рампе', { status: 'done' })],
    ),
    rows: { '+comment Починить ворота на рампе': {}, 'Починить ворота на рампе': { status: 'done' } },
  },
  {
    said: 'в заказ столовой ещё пункт: тушёнка, 10 банок',
    answers: edited('Собрать заказ для столовой', {
      checklist: ['Гречка, 50 кг', 'Масло 5 л, 4 бутылки', 'Накладная', 'Тушёнка, 10 банок'].map((text) => ({ text })),
    }),
    rows: {
      'Собрать заказ для столовой': {
        steps: ['Гречка, 50 кг', 'Масло 5 л, 4 бутылки', 'Накладная', 'Тушёнка, 10 банок'],
      },
    },
  },
  {
    ...talk(
      ['Пришло 100 кг риса', say('Какой рис пришёл: круглый или длинный?')],
      ['круглый', moved('Рис круглый', 'received', 100)],
    ),
    rows: { '+received Рис круглый': { amount: 100 }, 'Рис круглый': { quantity: 400 } },
  },
  {
    ...talk(
      ['спиши 12 банок сгущёнки, вздулись', moved('Сгущёнка «Коровкино»', 'written_off', 12, { note: 'вздулись' })],
      [
        'ой не 12, а 2',
        call([
          'UPDATE_INVENTORY_EVENT_DRAFT',
          (seen) => ({ id: moveRef(seen, 'Списание Сгущёнка'), quantity_change: 2 }),
        ]),
      ],
    ),
    rows: { '+written_off Сгущёнка «Коровкино»': { amount: 2 }, 'Сгущёнка «Коровкино»': { quantity: 94 } },
  },
];

/**
 * Answers here are clumsy, yet rows still state what the speaker meant. An array gives successive
 * answers, often a flawed one and then a better one; a lone answer has to lead to the rows by
 * itself, as with '8 шт' and a loose name, where 120 - 8 gives 112. The pallet case issues 17, but
 * 17 is what remains of 22, so the row wants 17 and not 5. Rent is tried as 45 and then 45 000,
 * and only the latter clears the debt. After the thanks, an unrefused repeat of the buckwheat
 * receipt must not count twice: 450 + 200 is 650.
 */
const SLIPS: RequestCase[] = [
  {
    said: 'минтая 15 кило отдали в столовую',
    answers: [
      // A Latin letter in place of the Cyrillic one.
      call([
        'CREATE_INVENTORY_EVENT_DRAFT',
        ({ ref }) => ({
          event_type: 'issued',
          quantity_change: 15,
          asset_id: ref('Минтай')?.replace('с', 'c'),
          target_location: 'Столовая',
        }),
      ]),
      moved('Минтай', 'issued', 15, { target_location: 'Столовая' }),
    ],
    rows: { '+issued Минтай': { amount: 15 }, Минтай: { quantity: 45 } },
  },
  {
    said: 'морозилку пересчитаем в четверг, перенеси',
    answers: [
      edited('Пересчитать морозилку', {
        title: 'Пересчитать морозилку',
        description: 'не указано',
        priority: 'normal',
        due_date: 'четверг',
        assignee_name: 'не указано',
        checklist: [],
      }),
      edited('Пересчитать морозилку', { due_date: dayIn(daysTo(THURSDAY)) }),
    ],
    rows: { 'Пересчитать морозилку': { due: due(daysTo(THURSDAY)) } },
  },
  {
    said: 'молока 3,2 прокисло 8 штук, спиши',
    answers: call([
      'CREATE_INVENTORY_EVENT_DRAFT',
      { event_type: 'written_off', quantity_change: '8 шт', asset_name: 'молоко 3,2', reason: 'прокисло' },
    ]),
    rows: { '+written_off Молоко 3,2%': { amount: 8 }, 'Молоко 3,2%': { quantity: 112 } },
  },
  {
    said: 'За аренду рассчитались, 45 тысяч с расчётного ушло',
    answers: [45, 45_000].map((quantity_change) =>
      call([
        'PAY_DEBT',
        ({ ref }) => ({
          quantity_change,
          debt_asset_id: ref('Долг за аренду'),
          cash_asset_id: ref('Расчётный счёт'),
        }),
      ]),
    ),
    rows: {
      '+consumed Расчётный счёт': { amount: 45_000 },
      '+consumed Долг за аренду': { amount: 45_000 },
      'Расчётный счёт': { quantity: 595_000 },
      'Долг за аренду': { quantity: 0 },
    },
  },
  {
    said: 'на рустама завтра к 8 утра встретить фуру с крупой',
    answers: [
      create('Встретить фуру с крупой', { assignee_name: 'Рустам', due_date: `${dayIn(1)}T08:00:00Z` }),
      create('Встретить фуру с крупой', { assignee_name: 'Рустам Назаров', due_date: `${dayIn(1)}T08:00` }),
    ],
    rows: { '+task Встретить фуру с крупой': { people: 'Рустам Назаров', due: `${dayIn(1)} 05:00` } },
  },
  {
    said: 'пересчитала поддоны, их 17 осталось',
    answers: moved('Поддоны', 'issued', 17, { source_location: 'Рампа' }),
    rows: { Поддоны: { quantity: 17 } },
  },
  {
    said: 'В правила приёмки добавь третьим: сфотографировать накладную',
    answers: [
      call([
        'UPDATE_DOCUMENT_DRAFT',
        task('Правила приёмки', { content: '<p>3. Сфотографировать накладную.</p>', format: 'docx' }),
      ]),
      call([
        'UPDATE_DOCUMENT_DRAFT',
        task('Правила приёмки', {
          content: '<p>1. Проверить сроки.</p><p>2. Взвесить.</p><p>3. Сфотографировать накладную.</p>',
        }),
      ]),
    ],
    rows: {
      'Правила приёмки': {
        text: '<p>1. Проверить сроки.</p><p>2. Взвесить.</p><p>3. Сфотографировать накладную.</p>',
      },
    },
  },
  {
    said: 'сгущёнка приехала, ещё 48 банок',
    answers: [
      call([
        'CREATE_ASSET_DRAFT',
        { name: 'Сгущёнка', category: 'material', quantity: 48, unit: 'банка', section_name: 'Сухой склад' },
      ]),
      moved('Сгущёнка «Коровкино»', 'received', 48),
    ],
    rows: { '+received Сгущёнка «Коровкино»': { amount: 48 }, 'Сгущёнка «Коровкино»': { quantity: 144 } },
  },
  {
    said: 'витя просрочку отвёз',
    answers: call([
      'PROPOSE_STATUS_CHANGE',
      ({ ref }) => ({
        entity_type: 'задача',
        entity_id: ref('Отвезти просрочку на утилизацию'),
        proposed_status: 'Выполнена',
      }),
    ]),
    rows: { 'Отвезти просрочку на утилизацию': { status: 'done' } },
  },
  {
    said: 'перекинь рустаму на карту 3000 из кассы',
    answers: [
      moved('Касса', 'issued', 3000, { source_location: 'Касса', target_location: 'Карта Рустама' }),
      call([
        'TRANSFER_MONEY',
        ({ ref }) => ({ from_asset_id: ref('Касса'), to_asset_id: ref('Карта Рустама'), quantity_change: 3000 }),
      ]),
    ],
    rows: {
      '+consumed Касса': { amount: 3000 },
      '+received Карта Рустама': { amount: 3000 },
      Касса: { quantity: 51_000 },
      'Карта Рустама': { quantity: 11_000 },
    },
  },
  {
    said: 'сколько песка сахарного отдали за неделю?',
    answers: [
      // Today is part of the week.
      call([
        'QUERY_WORKSPACE',
        {
          entity: 'inventory_events',
          operation: 'sum',
          event_type: 'issued',
          asset_name: 'Сахар-песок',
          from: dayIn(-7),
          to: dayIn(0),
        },
      ]),
      say('За неделю отдали 100 кг сахара-песка.'),
    ],
    reads: /100/,
  },
  {
    said: 'стретч-плёнку пусть виктор завтра закажет',
    answers: create('Заказать стретч-плёнку', { assignee_name: 'Виктор Лосев', due_date: dayIn(1) }),
    rows: { 'Заказать стретч-плёнку': { people: 'Виктор Лосев', due: due(1) } },
  },
  {
    said: 'гречка теперь по 84, поправь прайс',
    answers: [
      call(['UPDATE_DOCUMENT_DRAFT', task('Прайс для магазинов', { content: '<p>Гречка 84 руб.</p>' })]),
      call([
        'UPDATE_DOCUMENT_DRAFT',
        task('Прайс для магазинов', { content: '<p>Гречка 84 руб.</p><p>Сахар 62 руб.</p>' }),
      ]),
    ],
    rows: { 'Прайс для магазинов': { text: '<p>Гречка 84 руб.</p><p>Сахар 62 руб.</p>' } },
  },
  {
    said: 'зоя взяла 10 пачек пельменей, и 2 тыщи из кассы на такси ушло',
    answers: [
      written(({ ref }) =>
        [
          'Записываю:',
          `{"name": "CREATE_INVENTORY_EVENT_DRAFT", "arguments": {"event_type": "issued", "quantity_change": 10, "asset_id": "${ref('Пельмени 800 г')}", "target_location": "Зоя Куприна"}}`,
          `{"name": "CREATE_INVENTORY_EVENT_DRAFT", "arguments": {"event_type": "issued", "quantity_change": 2000, "asset_id": "${ref('Касса')}", "note": "Такси"}}`,
        ].join('\n'),
      ),
      call(
        ['CREATE_INVENTORY_EVENT_DRAFT', movement('Пельмени 800 г', 'issued', 10, { target_location: 'Зоя Куприна' })],
        ['CREATE_INVENTORY_EVENT_DRAFT', movement('Касса', 'issued', 2000, { note: 'Такси' })],
      ),
    ],
    rows: {
      '+issued Пельмени 800 г': { amount: 10 },
      '+issued Касса': { amount: 2000 },
      'Пельмени 800 г': { quantity: 65 },
      Касса: { quantity: 52_000 },
    },
  },
  {
    said: 'пятилитрового масла 12 штук выдали столовой',
    answers: call([
      'CREATE_INVENTORY_EVENT_DRAFT',
      ({ ref }) => ({
        event_type: 'issued',
        quantity_change: 12,
        asset_id: `${ref('Масло подсолнечное 5 л')} Масло подсолнечное 5 л: 36 шт, Сухой склад`,
        target_location: 'Столовая',
      }),
    ]),
    rows: { '+issued Масло подсолнечное 5 л': { amount: 12 }, 'Масло подсолнечное 5 л': { quantity: 24 } },
  },
  {
    said: 'огнетушители проверить до пятницы, запиши на виктора',
    answers: [
      call([
        'CREATE_TASK_DRAFT',
        ({ ref }) => ({
          ...EMPTY_TASK,
          title: 'Проверить огнетушители',
          priority: 'medium',
          due_date: dayIn(daysTo(FRIDAY)).split('-').reverse().join('.'),
          assignee_name: ref('Виктор Лосев'),
        }),
      ]),
      create('Проверить огнетушители', { due_date: dayIn(daysTo(FRIDAY)), assignee_name: 'Виктор Лосев' }),
    ],
    rows: { '+task Проверить огнетушители': { people: 'Виктор Лосев', due: due(daysTo(FRIDAY)) } },
  },
  {
    ...talk(
      ['привезли 200 кг гречки', moved('Гречка', 'received', 200, { target_location: 'Сухой склад' })],
      [
        'спасибо',
        (seen) =>
          (seen.isRefused ? say('Пожалуйста!') : moved('Гречка', 'received', 200, { target_location: 'Сухой склад' }))(
            seen,
          ),
      ],
    ),
    rows: { '+received Гречка': { amount: 200 }, Гречка: { quantity: 650 } },
  },
  {
    ...talk(
      ['сыр заплесневел, 5 кг в утиль', say('Списать 5 кг сыра российского по причине плесени?')],
      ['да', moved('Сыр российский', 'written_off', 5, { note: 'заплесневел' })],
    ),
    rows: { '+written_off Сыр российский': { amount: 5 }, 'Сыр российский': { quantity: 37 } },
  },
  {
    said: 'сверку с молокозаводом отдай зое',
    answers: [
      call([
        'UPDATE_TASK_ASSIGNEES',
        task('Сверка с молокозаводом', { assignee_ids: ['Зоя Куприна'], assignee_names: '', mode: 'add' }),
      ]),
      call([
        'UPDATE_TASK_ASSIGNEES',
        task('Сверка с молокозаводом', { assignee_names: 'Зоя Куприна', mode: 'replace' }),
      ]),
    ],
    rows: { 'Сверка с молокозаводом': { people: 'Зоя Куприна', status: 'todo' } },
  },
  {
    said: 'чё у нас просрочено по задачам?',
    answers: [
      call(['QUERY_WORKSPACE', { entity: 'tasks', operation: 'list', status: 'просрочена' }]),
      call([
        'QUERY_WORKSPACE',
        { entity: 'tasks', operation: 'list', date_field: 'due_date', to: dayIn(0), exclude_statuses: ['done'] },
      ]),
    ],
    reads: /Сверка с молокозаводом/,
    readsNot: /Пересчитать морозилку/,
  },
];

/**
 * Both lists count from the same starting space, and no case builds on the result of another. The
 * cash box shows it: 54 000 less 3000 for the card gives 51 000 in one case, and less 2000 for a
 * taxi gives 52 000 in the next that touches it. Cases can thus be added or reordered freely, but
 * a changed starting quantity has to be carried into the rows of both lists. Dates written outside
 * callbacks are worked out once, when this module loads; the fire extinguisher date sits in a
 * callback and is worked out when that answer is played.
 */
export const GROCERY_WAREHOUSE: Place = { space: SPACE, requests: REQUESTS, slips: SLIPS };
