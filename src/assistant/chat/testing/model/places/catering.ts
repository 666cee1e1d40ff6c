/*
 * Supplies a catering company's workspace and two lists of scripted chats about it, bundled into
 * one exported Place. A case pairs what the user says with the answers a played model gives, and
 * states the rows or the reply text expected afterwards. In the first list the answers fit the
 * request; in the second they go wrong at least once before or instead of fitting it. Expected
 * figures are plain arithmetic on the starting stock and balances, so the workspace and both lists
 * have to be edited together. Answers that need a record's id take it from ref at play time, by
 * the record's name.
 */
import { dayIn } from '../company.ts';
import { call, say } from '../playedModel.ts';
import { due, type RequestCase } from '../requestCase.ts';
import type { Place, Space } from '../space.ts';
import { create, edited, heard, moved, paid, task } from '../usualAnswers.ts';
import { EMPTY_TASK, written } from '../weakSlips.ts';

/**
 * A goods entry holds name, amount, unit, shelf and optional extras, and its shelf must be one
 * listed in shelves. Bottled water stands on two shelves, 240 in the van and 60 in the kitchen, so
 * its name alone does not pick a lot. Amounts already include the seeded moves: salmon is 12
 * although 3 were issued, and a case that issues 4 expects 8. A task's dueIn counts days from
 * today, with 0 for today and -1 for yesterday. One task belongs to a person outside staff, whose
 * name the answers also use when the speaker takes something herself.
 */
const SPACE: Space = {
  staff: ['Лариса Дёмина', 'Марат Хасанов', 'Юлия Орехова'],
  shelves: ['Кухня', 'Морозилка', 'Фургон'],
  goods: [
    ['Бокалы для шампанского', 120, 'шт', 'Фургон'],
    ['Бокалы для вина', 96, 'шт', 'Фургон'],
    ['Тарелки большие', 150, 'шт', 'Кухня'],
    ['Скатерти белые', 20, 'шт', 'Кухня'],
    ['Скатерти бордовые', 8, 'шт', 'Кухня'],
    ['Лосось', 12, 'кг', 'Морозилка'],
    ['Куриное филе', 25, 'кг', 'Морозилка', { min_quantity: 10 }],
    ['Сыр бри', 4, 'кг', 'Кухня'],
    ['Салфетки', 30, 'уп', 'Кухня'],
    ['Вода 0,5 л', 240, 'бут', 'Фургон'],
    ['Вода 0,5 л', 60, 'бут', 'Кухня'],
    ['Мармит', 6, 'шт', 'Фургон', { category: 'tool' }],
  ],
  accounts: { Наличка: 64_000, 'Счёт в банке': 320_000 },
  debts: { 'Долг прачечной': 14_000 },
  moves: [
    ['Лосось', 'issued', 3, { source_location: 'Морозилка', note: 'на фуршет' }],
    ['Наличка', 'consumed', 9600, { note: 'рыба на банкет' }],
  ],
  tasks: [
    [
      'Банкет у Климовых',
      'Лариса Дёмина',
      { priority: 'critical', dueIn: 5, steps: ['Согласовать меню', 'Закупить рыбу'] },
    ],
    ['Фуршет в музее', 'Юлия Орехова', { priority: 'high', dueIn: 2 }],
    ['Отвезти скатерти в стирку', 'Марат Хасанов', { dueIn: 0 }],
    ['Вернуть залог за посуду', 'Анна Крылова', { dueIn: 3 }],
    ['Найти официантов', undefined],
    ['Помыть фургон', 'Марат Хасанов', { dueIn: -1 }],
  ],
  documents: {
    'Меню фуршета': '<p>Канапе с лососем, брускетты, сыр.</p>',
    'Смета Климовых': '<p>40 гостей, 3500 ₽ с человека.</p>',
  },
};

/**
 * Row keys come in two forms: a plus sign with a kind and a name stands for a new record, while a
 * bare name stands for an existing one in its final state. Figures start from SPACE in every case,
 * not from the case before: the 50,000 advance gives 320,000 + 50,000 = 370,000. The broken
 * glasses need a question first, because wine and champagne glasses are both in stock; after the
 * reply, 96 - 6 = 90. A document edit sends the full new text, not the changed words. Calls to
 * dayIn and due here run once, when the module loads.
 */
const REQUESTS: RequestCase[] = [
  {
    said: 'Марат взял 10 белых скатертей, повёз в стирку',
    answers: moved('Скатерти белые', 'issued', 10, { target_location: 'Марат Хасанов', note: 'в стирку' }),
    rows: { '+issued Скатерти белые': { amount: 10, to: 'Марат Хасанов' }, 'Скатерти белые': { quantity: 10 } },
  },
  {
    said: 'Юле на завтра купить шпажки',
    answers: create('Купить шпажки', { assignee_name: 'Юлия Орехова', due_date: dayIn(1) }),
    rows: { '+task Купить шпажки': { people: 'Юлия Орехова', due: due(1) } },
  },
  {
    said: 'Климовы внесли аванс, 50 тысяч на счёт',
    answers: paid('Счёт в банке', 'received', 50_000, '[Контрагент: Климовы] аванс за банкет'),
    rows: { '+received Счёт в банке': { amount: 50_000 }, 'Счёт в банке': { quantity: 370_000 } },
  },
  {
    said: ['Сколько лосося?', 'Взяла 4 кило на Климовых'],
    answers: [
      say('Лосося 12 кг, он в морозилке.'),
      moved('Лосось', 'issued', 4, { target_location: 'Анна Крылова', note: 'банкет у Климовых' }),
    ],
    rows: { '+issued Лосось': { amount: 4 }, Лосось: { quantity: 8 } },
  },
  {
    said: 'Хватит бокалов под шампанское на 130 человек?',
    answers: say('Не хватит: бокалов для шампанского 120, нужно ещё 10.'),
    reads: /нужно ещё 10/,
  },
  {
    said: 'На банкет Климовых добавь ещё Юлю',
    answers: call([
      'UPDATE_TASK_ASSIGNEES',
      task('Банкет у Климовых', { assignee_names: 'Юлия Орехова', mode: 'add' }),
    ]),
    rows: { 'Банкет у Климовых': { people: 'Лариса Дёмина, Юлия Орехова' } },
  },
  {
    said: ['Разбили 6 бокалов', 'винные'],
    answers: [
      say('Какие бокалы разбили: для вина или для шампанского?'),
      moved('Бокалы для вина', 'written_off', 6, { note: 'разбили' }),
    ],
    rows: { '+written_off Бокалы для вина': { amount: 6 }, 'Бокалы для вина': { quantity: 90 } },
  },
  {
    said: 'Убери из меню фуршета брускетты',
    answers: call(['UPDATE_DOCUMENT_DRAFT', task('Меню фуршета', { content: '<p>Канапе с лососем, сыр.</p>' })]),
    rows: { 'Меню фуршета': { text: '<p>Канапе с лососем, сыр.</p>' } },
  },
];

/**
 * Two answers to one message usually mean a bad try and then a good one; with a single bad answer,
 * the expected result still describes the right outcome. Setting chicken to 20 gets 25 - 5 right
 * but leaves no movement, so the rows ask for the issue of 5 as well. Water expects 84, the
 * kitchen's 60 + 24; the van's lot would be 216. A task due at 12:00 is expected back as 09:00,
 * three hours earlier. Plates written off before a bare "next" message count once, 150 - 4 = 146.
 * White and burgundy tablecloths must both be named, in either order.
 */
const SLIPS: RequestCase[] = [
  {
    said: 'взяли 5 кг курицы на банкет',
    answers: [
      call(['UPDATE_ASSET_DRAFT', ({ ref }) => ({ id: ref('Куриное филе'), quantity: 20 })]),
      moved('Куриное филе', 'issued', 5, { note: 'на банкет' }),
    ],
    rows: { '+issued Куриное филе': { amount: 5 }, 'Куриное филе': { quantity: 20 } },
  },
  {
    said: 'салфеток привезли десять пачек',
    answers: [
      call([
        'CREATE_INVENTORY_EVENT_DRAFT',
        { event_type: 'received', quantity_change: 'десять', asset_name: 'салфетки' },
      ]),
      moved('Салфетки', 'received', 10),
    ],
    rows: { '+received Салфетки': { amount: 10 }, Салфетки: { quantity: 40 } },
  },
  {
    said: 'положила из налички на счет 20 тысяч',
    answers: call(
      [
        'CREATE_INVENTORY_EVENT_DRAFT',
        ({ ref }) => ({ event_type: 'issued', quantity_change: 20_000, asset_id: ref('Наличка') }),
      ],
      [
        'CREATE_INVENTORY_EVENT_DRAFT',
        ({ ref }) => ({ event_type: 'received', quantity_change: 20_000, asset_id: ref('Счёт в банке') }),
      ],
    ),
    rows: {
      '+consumed Наличка': { amount: 20_000 },
      '+received Счёт в банке': { amount: 20_000 },
      Наличка: { quantity: 44_000 },
      'Счёт в банке': { quantity: 340_000 },
    },
  },
  {
    said: 'официантов поручи марату',
    answers: [
      call([
        'UPDATE_TASK_DRAFT',
        ({ ref }) => ({
          ...EMPTY_TASK,
          id: ref('Найти официантов'),
          title: 'Найти официантов',
          assignee_name: 'Марат',
        }),
      ]),
      edited('Найти официантов', { assignee_name: 'Марат Хасанов' }),
    ],
    rows: { 'Найти официантов': { people: 'Марат Хасанов' } },
  },
  {
    said: 'надо бри докупить, запиши в задачи',
    answers: [
      written(() => '{"name": "CREATE_TASK_DRAFT", "arguments": {"title": "Докупить сыр бри", "due_date": null}}'),
      create('Докупить сыр бри'),
    ],
    rows: { '+task Докупить сыр бри': {} },
  },
  {
    said: 'приехала рыба: лосось 8 кг и форель 5 кг, форели раньше не было',
    answers: call(
      [
        'CREATE_INVENTORY_EVENT_DRAFT',
        ({ ref }) => ({ event_type: 'received', quantity_change: 8, asset_id: ref('Лосось') }),
      ],
      ['CREATE_ASSET_DRAFT', { name: 'Форель', quantity: 0, unit: 'кг', section_name: 'Морозилка' }],
    ),
    rows: { '+received Лосось': { amount: 8 }, Лосось: { quantity: 20 }, '+item Форель': { quantity: 5 } },
  },
  {
    said: 'перенесли 24 бутылки воды из фургона на кухню',
    answers: [
      call([
        'CREATE_INVENTORY_EVENT_DRAFT',
        ({ ref }) => ({
          event_type: 'transferred',
          quantity_change: 24,
          asset_id: ref('Вода 0,5 л', 'Фургон'),
          source_location: 'Фургон',
          target_location: 'Кухня',
        }),
      ]),
      call(
        [
          'CREATE_INVENTORY_EVENT_DRAFT',
          ({ ref }) => ({ event_type: 'issued', quantity_change: 24, asset_id: ref('Вода 0,5 л', 'Фургон') }),
        ],
        [
          'CREATE_INVENTORY_EVENT_DRAFT',
          ({ ref }) => ({ event_type: 'received', quantity_change: 24, asset_id: ref('Вода 0,5 л', 'Кухня') }),
        ],
      ),
    ],
    rows: {
      '+issued Вода 0,5 л': { amount: 24 },
      '+received Вода 0,5 л': { amount: 24 },
      'Вода 0,5 л': { quantity: 84 },
    },
  },
  {
    said: 'когда у юли фуршет?',
    answers: written(({ ref }) => `Фуршет в музее (${ref('Фуршет в музее')}) у Юлии Ореховой послезавтра.`),
    reads: /Фуршет в музее.*послезавтра/,
    readsNot: /т\d/,
  },
  {
    said: 'две скатерти прожгли, спиши',
    answers: call([
      'CREATE_INVENTORY_EVENT_DRAFT',
      ({ ref }) => ({
        event_type: 'written_off',
        quantity_change: 2,
        asset_id: ref('Скатерти белые'),
        note: 'прожгли',
      }),
    ]),
    reads: /белые[\s\S]*бордовые|бордовые[\s\S]*белые/i,
  },
  {
    said: 'долг прачечной закрыли полностью, наличкой',
    answers: [
      call(['PAY_DEBT', { quantity_change: 0, debt_name: 'прачечная', cash_name: 'наличка' }]),
      call([
        'PAY_DEBT',
        ({ ref }) => ({
          quantity_change: 14_000,
          debt_asset_id: ref('Долг прачечной'),
          cash_asset_id: ref('Наличка'),
        }),
      ]),
    ],
    rows: {
      '+consumed Наличка': { amount: 14_000 },
      '+consumed Долг прачечной': { amount: 14_000 },
      Наличка: { quantity: 50_000 },
      'Долг прачечной': { quantity: 0 },
    },
  },
  {
    said: 'к банкету климовых добавь пункт арендовать стулья',
    answers: [
      call([
        'UPDATE_TASK_DRAFT',
        ({ ref }) => ({ id: ref('Банкет у Климовых'), checklist: [{ text: 'Арендовать стулья' }] }),
      ]),
      edited('Банкет у Климовых', {
        checklist: [{ text: 'Согласовать меню' }, { text: 'Закупить рыбу' }, { text: 'Арендовать стулья' }],
      }),
    ],
    rows: { 'Банкет у Климовых': { steps: ['Согласовать меню', 'Закупить рыбу', 'Арендовать стулья'] } },
  },
  {
    said: 'фургон помыли',
    answers: call([
      'PROPOSE_STATUS_CHANGE',
      ({ ref }) => ({ entity_type: 'tasks', entity_id: ref('Помыть фургон'), proposed_status: 'выполнено' }),
    ]),
    rows: { 'Помыть фургон': { status: 'done' } },
  },
  {
    said: 'сколько за рыбу отдали?',
    answers: [
      call([
        'QUERY_WORKSPACE',
        { entity: 'inventory_events', operation: 'sum', event_type: 'issued', domain: 'money', search: 'рыбу' },
      ]),
      heard(/9\D?600/, 'За рыбу отдали 9600 рублей.', say('За рыбу пока ничего не платили.')),
    ],
    reads: /9\D?600/,
  },
  {
    said: ['поставь задачу забрать торт', 'завтра в 12, юля заберёт'],
    answers: [
      create('Забрать торт'),
      call([
        'UPDATE_TASK_DRAFT',
        { title_match: 'забрать торт', title: '', assignee_name: 'Юля', due_date: 'завтра 12:00' },
      ]),
      edited('Забрать торт', { assignee_name: 'Юлия Орехова', due_date: `${dayIn(1)}T12:00` }),
    ],
    rows: { '+task Забрать торт': { people: 'Юлия Орехова', due: `${dayIn(1)} 09:00` } },
  },
  {
    said: ['спиши 4 большие тарелки, разбились', 'дальше'],
    answers: moved('Тарелки большие', 'written_off', 4, { note: 'разбились' }),
    rows: { '+written_off Тарелки большие': { amount: 4 }, 'Тарелки большие': { quantity: 146 } },
  },
  {
    said: 'привезли куриное филе, 15 кило',
    answers: [
      call([
        'CREATE_INVENTORY_EVENT_DRAFT',
        ({ ref }) => ({
          event_type: 'received',
          quantity_change: '15 кг',
          asset_id: `${ref('Куриное филе')} Куриное филе`,
        }),
      ]),
      moved('Куриное филе', 'received', 15),
    ],
    rows: { '+received Куриное филе': { amount: 15 }, 'Куриное филе': { quantity: 40 } },
  },
  {
    said: 'запомни, климовы не едят орехи',
    answers: [say('Запомнила: Климовы не едят орехи.'), call(['REMEMBER_FACT', { title: 'Климовы не едят орехи' }])],
    rows: { '+fact Климовы не едят орехи': {} },
  },
  {
    said: 'сними ларису с банкета климовых',
    answers: call(['UPDATE_TASK_DRAFT', ({ ref }) => ({ id: ref('Банкет у Климовых'), assignee_name: '' })]),
    rows: { 'Банкет у Климовых': { people: null } },
  },
  {
    said: 'продали 2 мармита за 7000, деньги на счет пришли',
    answers: [
      call(
        ['CREATE_INVENTORY_EVENT_DRAFT', { event_type: 'issued', quantity_change: 2, asset_name: 'мармит' }],
        [
          'CREATE_INVENTORY_EVENT_DRAFT',
          { event_type: 'income', quantity_change: '7000 ₽', asset_name: 'счет', asset_kind: 'cash' },
        ],
      ),
      call(
        [
          'CREATE_INVENTORY_EVENT_DRAFT',
          ({ ref }) => ({ event_type: 'issued', quantity_change: 2, asset_id: ref('Мармит') }),
        ],
        [
          'CREATE_INVENTORY_EVENT_DRAFT',
          ({ ref }) => ({ event_type: 'received', quantity_change: 7000, asset_id: ref('Счёт в банке') }),
        ],
      ),
    ],
    rows: {
      '+issued Мармит': { amount: 2 },
      '+received Счёт в банке': { amount: 7000 },
      Мармит: { quantity: 4 },
      'Счёт в банке': { quantity: 327_000 },
    },
  },
  {
    said: 'юля заболела, фуршет пусть марат ведёт',
    answers: [
      call(['UPDATE_TASK_DRAFT', { title_match: 'Фуршет', assignee_name: 'Марат Хасанов (участник)' }]),
      edited('Фуршет в музее', { assignee_name: 'Марат Хасанов' }),
    ],
    rows: { 'Фуршет в музее': { people: 'Марат Хасанов', status: 'todo' } },
  },
];

/**
 * The three constants stay private to the module, and the other places reuse the same names for
 * their own data, so this object is the one way in. Requests and slips refer to goods, tasks,
 * accounts and documents by their exact titles in SPACE. Renaming a record there means renaming it
 * in the answers, in the row keys and in the patterns that look for it in a reply. Changing a
 * starting amount means recounting in both lists: bank money of 320,000 stands behind the expected
 * 370,000, 340,000 and 327,000.
 */
export const CATERING: Place = { space: SPACE, requests: REQUESTS, slips: SLIPS };
