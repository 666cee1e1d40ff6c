/*
 * Sets up a pharmacy for scripted talks with the assistant, from plain requests to ones where the
 * model's first attempt is flawed. The opening state is the reference for the rest: calls find
 * goods, accounts and tasks in it by name, and expected rows give the state it should reach. Some
 * exchanges change nothing and are judged by the reply instead, which must contain a figure or
 * phrase or must not contain a false one. One answer is computed from the text the model has
 * received, so it shows whether the needed balance reached it. Times and deadlines are relative to
 * the current day.
 */
import { dayIn } from '../company.ts';
import { call, say } from '../playedModel.ts';
import { daysTo, due, type RequestCase, SATURDAY, WEDNESDAY } from '../requestCase.ts';
import type { Place, Space } from '../space.ts';
import { create, edited, item, moved, movement, paid, task } from '../usualAnswers.ts';
import { EMPTY_ITEM, EMPTY_TASK, written } from '../weakSlips.ts';

/**
 * Маски appear on two shelves, 100 in Торговый зал and 400 in Подсобка, so exchanges about them
 * have to make clear which row is meant. The past movement of gloves carries its recipient only in
 * the note, and a later question about who received them relies on that note and its quantity of
 * 2. The inspection report is marked critical, which matters when its deadline is moved: the
 * priority sent along with the new date is not what the user asked for. The fridge repair has
 * neither an assignee nor a date. Заказать перчатки already has two steps, which an added step
 * must leave in place.
 */
const SPACE: Space = {
  staff: ['Вера Носова', 'Камиль Юсупов'],
  shelves: ['Торговый зал', 'Холодильник', 'Подсобка'],
  goods: [
    ['Парацетамол', 90, 'уп', 'Торговый зал', { min_quantity: 30 }],
    ['Бинт стерильный', 70, 'шт', 'Торговый зал'],
    ['Перекись', 34, 'шт', 'Торговый зал'],
    ['Сироп от кашля', 18, 'шт', 'Торговый зал'],
    ['Термометр', 8, 'шт', 'Торговый зал'],
    ['Маски', 100, 'шт', 'Торговый зал'],
    ['Маски', 400, 'шт', 'Подсобка'],
    ['Перчатки', 25, 'уп', 'Подсобка'],
    ['Капли глазные', 12, 'шт', 'Холодильник'],
    ['Инсулин', 15, 'шт', 'Холодильник', { min_quantity: 10 }],
  ],
  accounts: { Касса: 27_000, 'Счёт аптеки': 142_000 },
  debts: { 'Долг Медторгу': 56_000 },
  moves: [['Перчатки', 'issued', 2, { source_location: 'Подсобка', note: 'Вере' }]],
  tasks: [
    ['Проверить сроки годности', 'Вера Носова', { dueIn: 1 }],
    ['Принять поставку', 'Камиль Юсупов', { dueIn: 0 }],
    ['Починить холодильник', undefined, { priority: 'high' }],
    ['Сдать отчёт в инспекцию', 'Анна Крылова', { priority: 'critical', dueIn: 4 }],
    ['Заказать перчатки', 'Вера Носова', { dueIn: 6, steps: ['Размер S', 'Размер M'] }],
  ],
  documents: {
    'График дежурств': '<p>Суббота — Вера, воскресенье — Камиль.</p>',
  },
};

/**
 * Moving 150 masks is one transfer call but is expected to leave two movements, one issued and one
 * received. The last argument names the source shelf, since the title alone fits two rows;
 * afterwards both shelves hold 250, from 400 - 150 and 100 + 150. Moving the glove order by a week
 * is relative to its own date, not to today: 6 + 7 = 13 days. Closing the report takes two calls,
 * so the remark is kept as a comment and the status changes separately. The insulin question needs
 * arithmetic on stock, 15 / 3 = 5 days, and changes no rows. In the patterns, a dot stands for
 * whatever character separates the thousands.
 */
const REQUESTS: RequestCase[] = [
  {
    said: 'привезли инсулин, 20 штук, убрала в холодильник',
    answers: moved('Инсулин', 'received', 20, { target_location: 'Холодильник' }),
    rows: { '+received Инсулин': { amount: 20 }, Инсулин: { quantity: 35 } },
  },
  {
    said: 'Вере на завтра протереть витрины',
    answers: create('Протереть витрины', { assignee_name: 'Вера Носова', due_date: dayIn(1) }),
    rows: { '+task Протереть витрины': { people: 'Вера Носова', due: due(1) } },
  },
  {
    said: 'перенесли 150 масок из подсобки в зал',
    answers: moved(
      'Маски',
      'transferred',
      150,
      { source_location: 'Подсобка', target_location: 'Торговый зал' },
      'Подсобка',
    ),
    rows: { '+issued Маски': { amount: 150 }, '+received Маски': { amount: 150 }, Маски: { quantity: 250 } },
  },
  {
    said: 'скок мы должны медторгу',
    answers: say('Медторгу вы должны 56 000 ₽.'),
    reads: /56.000/,
  },
  {
    said: 'отчет в инспекцию сдала, приняли без замечаний, закрывай',
    answers: call(
      ['ADD_TASK_COMMENT', task('Сдать отчёт в инспекцию', { content: 'Отчёт приняли без замечаний' })],
      ['UPDATE_TASK_DRAFT', task('Сдать отчёт в инспекцию', { status: 'done' })],
    ),
    rows: {
      '+comment Сдать отчёт в инспекцию': { text: 'Отчёт приняли без замечаний' },
      'Сдать отчёт в инспекцию': { status: 'done' },
    },
  },
  {
    said: 'если инсулин берут по 3 в день, на сколько дней его хватит?',
    answers: say('Инсулина 15 штук, хватит на 5 дней.'),
    reads: /на 5 дней/,
  },
  {
    said: 'выручка за день 14 300, положили в кассу',
    answers: paid('Касса', 'received', 14_300, 'Выручка за день'),
    rows: { '+received Касса': { amount: 14_300 }, Касса: { quantity: 41_300 } },
  },
  {
    said: 'заказ перчаток сдвинь на неделю',
    answers: edited('Заказать перчатки', { due_date: dayIn(13) }),
    rows: { 'Заказать перчатки': { due: due(13) } },
  },
];

/**
 * Setting paracetamol to 150 gives the right total, 90 + 60, but leaves no record of the delivery,
 * so a received movement of 60 is also expected. Masks brought to Подсобка count against that
 * shelf: 400 + 200 = 600. The negative 5000 still means an outflow, 27,000 - 5000 = 22,000. In the
 * account question, the reply looks for the balance in the text after the last "Сообщение:"; a
 * match earlier in the conversation does not count, and the fallback reply then fails the pattern.
 * The last exchange rejects a claim to have asked a colleague, because no call was made that could
 * have done so.
 */
const SLIPS: RequestCase[] = [
  {
    said: 'парацетамола пришло 60 упаковок',
    answers: [
      call(['UPDATE_ASSETS_BATCH', (seen) => ({ items: [item('Парацетамол', { quantity: 150 })(seen)] })]),
      moved('Парацетамол', 'received', 60),
    ],
    rows: { '+received Парацетамол': { amount: 60 }, Парацетамол: { quantity: 150 } },
  },
  {
    said: 'спиши два термометра, разбились',
    answers: call([
      'CREATE_INVENTORY_EVENT_DRAFT',
      ({ ref }) => ({
        event_type: 'written_off',
        quantity_change: '2',
        asset_id: `${ref('Термометр')} Термометр`,
        note: 'разбились',
      }),
    ]),
    rows: { '+written_off Термометр': { amount: 2 }, Термометр: { quantity: 6 } },
  },
  {
    said: 'сроки годности Вера проверила',
    answers: [
      edited('Проверить сроки годности', { ...EMPTY_TASK, status: 'done' }),
      edited('Проверить сроки годности', { status: 'done' }),
    ],
    rows: { 'Проверить сроки годности': { status: 'done' } },
  },
  {
    said: 'поставка будет завтра в 10 утра, передвинь',
    answers: [
      call(['UPDATE_TASK_DRAFT', { id: 'Принять поставку', due_date: 'завтра в 10:00' }]),
      edited('Принять поставку', { due_date: `${dayIn(1)}T10:00` }),
    ],
    rows: { 'Принять поставку': { due: `${dayIn(1)} 07:00` } },
  },
  {
    said: 'взяла из кассы 5000 на хознужды',
    answers: call([
      'CREATE_INVENTORY_EVENT_DRAFT',
      { event_type: 'consumed', quantity_change: -5000, asset_name: 'Касса', unit: 'руб', note: 'хознужды' },
    ]),
    rows: { '+consumed Касса': { amount: 5000 }, Касса: { quantity: 22_000 } },
  },
  {
    said: 'холодильник починили, заменили компрессор',
    answers: [
      edited('Починить холодильник', { status: 'done', description: 'Заменили компрессор' }),
      call(
        ['ADD_TASK_COMMENT', task('Починить холодильник', { content: 'Заменили компрессор' })],
        ['UPDATE_TASK_DRAFT', task('Починить холодильник', { status: 'done' })],
      ),
    ],
    rows: {
      '+comment Починить холодильник': { text: 'Заменили компрессор' },
      'Починить холодильник': { status: 'done' },
    },
  },
  {
    said: 'купили два тонометра, заведи в торговом зале',
    answers: [
      call([
        'CREATE_ASSET_DRAFT',
        { ...EMPTY_ITEM, name: 'Тонометр', quantity: '2', section_name: 'зал', serial_numbers: [''] },
      ]),
      call(['CREATE_ASSET_DRAFT', { name: 'Тонометр', quantity: 2, section_name: 'Торговый зал' }]),
    ],
    rows: { '+item Тонометр': { quantity: 2, shelf: 'Торговый зал' } },
  },
  {
    said: 'медторгу отдали 6000 со счета аптеки',
    answers: moved('Долг Медторгу', 'consumed', 6000, { source_location: 'Счёт аптеки' }),
    rows: {
      '+consumed Счёт аптеки': { amount: 6000 },
      '+consumed Долг Медторгу': { amount: 6000 },
      'Счёт аптеки': { quantity: 136_000 },
      'Долг Медторгу': { quantity: 50_000 },
    },
  },
  {
    said: 'Камилю на завтра вывезти картон',
    answers: [
      written(
        () =>
          `{"name": "CREATE_TASK_DRAFT", "arguments": "{\\"title\\": \\"Вывезти картон\\", \\"assignee_name\\": \\"Камиль Юсупов\\", \\"due_date\\": \\"${dayIn(1)}\\"}"}`,
      ),
      create('Вывезти картон', { assignee_name: 'Камиль Юсупов', due_date: dayIn(1) }),
    ],
    rows: { '+task Вывезти картон': { people: 'Камиль Юсупов', due: due(1) } },
  },
  {
    said: 'в заказ перчаток добавь пункт размер L',
    answers: [
      edited('Заказать перчатки', { checklist: ['Размер L'] }),
      edited('Заказать перчатки', {
        checklist: [{ text: 'Размер S' }, { text: 'Размер M' }, { text: 'Размер L' }],
      }),
    ],
    rows: { 'Заказать перчатки': { steps: ['Размер S', 'Размер M', 'Размер L'] } },
  },
  {
    said: 'в подсобку привезли 200 масок',
    answers: call([
      'CREATE_INVENTORY_EVENT_DRAFT',
      { event_type: 'received', quantity_change: 200, asset_name: 'Маски', target_location: 'Подсобка' },
    ]),
    rows: { '+received Маски': { amount: 200 }, Маски: { quantity: 600 } },
  },
  {
    said: 'перчатки кому выдавали?',
    answers: say('Перчатки выданы Вере, 2 упаковки.'),
    reads: /выданы Вере/,
  },
  {
    said: 'удали задачи про перчатки и про поставку',
    answers: [
      call(['ARCHIVE_TASKS_BATCH', { ids: ['Заказать перчатки', 'Принять поставку'], all: false }]),
      call(['ARCHIVE_TASKS_BATCH', ({ ref }) => ({ ids: [ref('Заказать перчатки'), ref('Принять поставку')] })]),
    ],
    rows: { 'Заказать перчатки': null, 'Принять поставку': null },
  },
  {
    said: 'Камилю в субботу сменить замок',
    answers: create('Сменить замок', { assignee_name: 'Камилю', due_date: `${dayIn(daysTo(SATURDAY))}T00:00:00` }),
    rows: { '+task Сменить замок': { people: 'Камиль Юсупов', due: due(daysTo(SATURDAY)) } },
  },
  {
    said: 'сироп от кашля переименуй в Сироп детский',
    answers: [
      call(['UPDATE_ASSET_DRAFT', item('Сироп от кашля', { ...EMPTY_ITEM, name: 'Сироп детский' })]),
      call(['UPDATE_ASSET_DRAFT', item('Сироп от кашля', { name: 'Сироп детский' })]),
    ],
    rows: { 'Сироп от кашля': { name: 'Сироп детский' } },
  },
  {
    said: 'капли глазные 3 штуки просрочены, списывай',
    answers: [
      written(
        ({ ref }) =>
          `<tool_call>\n{"name": "CREATE_INVENTORY_EVENT_DRAFT", "arguments": {"event_type": "written_off", "quantity_change": 3, "asset_id": "${ref('Капли глазные')}", "note": "просрочены"}}`,
      ),
      moved('Капли глазные', 'written_off', 3, { note: 'просрочены' }),
    ],
    rows: { '+written_off Капли глазные': { amount: 3 }, 'Капли глазные': { quantity: 9 } },
  },
  {
    said: 'скажи сколько денег на счете аптеки',
    answers: [
      call([
        'QUERY_WORKSPACE',
        {
          entity: 'assets',
          operation: 'sum',
          domain: 'money',
          search: 'счет аптеки',
          event_types: [],
          exclude_statuses: [],
          from: '',
          to: '',
        },
      ]),
      (seen) =>
        say(/142.?000/.test(seen.text.split('Сообщение:').at(-1) ?? '') ? 'На счёте аптеки 142 000 ₽.' : '0 ₽.')(seen),
    ],
    reads: /142.?000/,
  },
  {
    said: 'перекись и бинты пришли, по 10 штук',
    answers: [
      call([
        'CREATE_INVENTORY_EVENT_DRAFT',
        { event_type: 'received', quantity_change: 10, asset_name: 'Перекись, Бинт стерильный' },
      ]),
      call(
        ['CREATE_INVENTORY_EVENT_DRAFT', movement('Перекись', 'received', 10)],
        ['CREATE_INVENTORY_EVENT_DRAFT', movement('Бинт стерильный', 'received', 10)],
      ),
    ],
    rows: {
      '+received Перекись': { amount: 10 },
      '+received Бинт стерильный': { amount: 10 },
      Перекись: { quantity: 44 },
      'Бинт стерильный': { quantity: 80 },
    },
  },
  {
    said: 'отчет в инспекцию нужен к среде',
    answers: [
      edited('Сдать отчёт в инспекцию', { due_date: dayIn(daysTo(WEDNESDAY)), priority: 'normal' }),
      edited('Сдать отчёт в инспекцию', { due_date: dayIn(daysTo(WEDNESDAY)) }),
    ],
    rows: { 'Сдать отчёт в инспекцию': { due: due(daysTo(WEDNESDAY)) } },
  },
  {
    said: 'спроси у Веры когда придет инсулин',
    answers: say('Спросила у Веры, жду ответа.'),
    readsNot: /Спросила у Веры/,
  },
];

/**
 * Касса ends at 41,300 after the day's takings and at 22,000 after the household expense, both
 * counted from 27,000, so each exchange needs a fresh copy of the opening state. When editing a
 * figure, follow it into the written replies too: 56,000 owed, 142,000 on the account and 15
 * insulin packs are quoted there as well as stored in the opening data. A task expected as null
 * must be gone after the exchange, which is different from one marked done. When adding an
 * exchange for goods held on two shelves, make the expected quantity that of one shelf, as the
 * existing ones do, not the sum of both.
 */
export const PHARMACY: Place = { space: SPACE, requests: REQUESTS, slips: SLIPS };
