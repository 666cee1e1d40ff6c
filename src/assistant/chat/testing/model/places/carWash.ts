/*
 * Describes a car wash workspace and the conversations played against it, with scripted model
 * replies on one side and expected records, balances or reply text on the other. Straightforward
 * requests come first, followed by cases where the model picks a wrong tool, leaves out a value,
 * repeats work or formats its arguments loosely. Both lists take their starting numbers from the
 * same seed, which is exported along with them. The seed deliberately holds one item name on two
 * shelves, so some cases turn on choosing the right shelf as well as the right amount.
 */
import { dayIn } from '../company.ts';
import { call, say } from '../playedModel.ts';
import { daysTo, due, type RequestCase, SATURDAY } from '../requestCase.ts';
import type { Place, Space } from '../space.ts';
import { create, edited, heard, item, moved, movement, paid, task } from '../usualAnswers.ts';
import { EMPTY_ITEM, EMPTY_TASK, written } from '../weakSlips.ts';

/**
 * Губки appears twice, with 20 in the first box and 12 in the second, so the name alone does not
 * identify the stock and cases about sponges must also give a shelf. The vacuum repair is booked
 * as 2,600 against Карта and mentions the vacuum only in its note. Looking up movements of the
 * item Пылесос therefore does not lead to that payment. The 900 for the shift's lunch is likewise
 * explained only by its note. Balances already include both payments: the two accounts are
 * expected to total 88,400, which is simply 21,400 + 67,000.
 */
const SPACE: Space = {
  staff: ['Руслан Ахметов', 'Ксения Дубова'],
  shelves: ['Подсобка', 'Первый бокс', 'Второй бокс'],
  goods: [
    ['Автошампунь', 40, 'л', 'Подсобка', { min_quantity: 15 }],
    ['Воск жидкий', 12, 'л', 'Подсобка'],
    ['Чернитель шин', 8, 'л', 'Подсобка'],
    ['Микрофибра', 55, 'шт', 'Подсобка'],
    ['Ароматизаторы', 90, 'шт', 'Подсобка'],
    ['Губки', 20, 'шт', 'Первый бокс'],
    ['Губки', 12, 'шт', 'Второй бокс'],
    ['Пылесос', 2, 'шт', 'Первый бокс', { category: 'tool' }],
  ],
  accounts: { Касса: 21_400, Карта: 67_000 },
  debts: { 'Долг за воду': 15_600 },
  moves: [
    ['Карта', 'consumed', 2600, { note: 'ремонт пылесоса' }],
    ['Касса', 'consumed', 900, { note: 'обед смены' }],
  ],
  tasks: [
    ['Заменить фильтр во втором боксе', 'Руслан Ахметов', { priority: 'high', dueIn: 2 }],
    ['Заказать автошампунь', 'Ксения Дубова', { dueIn: 4 }],
    ['Помыть машины таксопарка', 'Руслан Ахметов', { dueIn: 1, steps: ['Камри', 'Две Лады'] }],
    ['Сдать показания счётчиков', 'Анна Крылова', { dueIn: -1 }],
    ['Покрасить ворота', undefined, { description: 'Краска стоит в гараже' }],
  ],
  documents: { Прайс: '<p>Кузов — 500 ₽, комплекс — 1200 ₽.</p>' },
};

const REQUESTS: RequestCase[] = [
  {
    said: 'ксюше на завтра заказать новые коврики',
    answers: create('Заказать новые коврики', { assignee_name: 'Ксения Дубова', due_date: dayIn(1) }),
    rows: { '+task Заказать новые коврики': { people: 'Ксения Дубова', due: due(1) } },
  },
  {
    said: 'канистра треснула, 3 литра шампуня вытекло',
    answers: moved('Автошампунь', 'written_off', 3, { source_location: 'Подсобка', note: 'треснула канистра' }),
    rows: { '+written_off Автошампунь': { amount: 3 }, Автошампунь: { quantity: 37 } },
  },
  { said: 'касса и карта вместе сколько?', answers: say('Вместе 88 400 ₽.'), reads: /88.?400/ },
  {
    said: 'за сегодня в кассу упало 8700',
    answers: paid('Касса', 'received', 8700, 'Выручка за день'),
    rows: { '+received Касса': { amount: 8700 }, Касса: { quantity: 30_100 } },
  },
  {
    said: 'губок привезли 30 штук, положили в первый бокс',
    answers: moved('Губки', 'received', 30, { target_location: 'Первый бокс' }, 'Первый бокс'),
    rows: { '+received Губки': { amount: 30 }, Губки: { quantity: 50 } },
  },
  {
    said: 'в прайс добавь мотоцикл 400 рублей',
    answers: call([
      'UPDATE_DOCUMENT_DRAFT',
      task('Прайс', { content: '<p>Кузов — 500 ₽, комплекс — 1200 ₽.</p><p>Мотоцикл — 400 ₽.</p>' }),
    ]),
    rows: { Прайс: { text: '<p>Кузов — 500 ₽, комплекс — 1200 ₽.</p><p>Мотоцикл — 400 ₽.</p>' } },
  },
  {
    said: 'запиши к фильтру что нужен на десять дюймов',
    answers: call(['ADD_TASK_COMMENT', task('Заменить фильтр во втором боксе', { content: 'Нужен на десять дюймов' })]),
    rows: { '+comment Заменить фильтр во втором боксе': { text: 'Нужен на десять дюймов' } },
  },
  {
    said: 'руслан приболел, таксопарк пусть ксения возьмёт',
    answers: call([
      'UPDATE_TASK_ASSIGNEES',
      task('Помыть машины таксопарка', { assignee_names: 'Ксения Дубова', mode: 'replace' }),
    ]),
    rows: { 'Помыть машины таксопарка': { people: 'Ксения Дубова', status: 'todo' } },
  },
];

/**
 * Several cases guard against applying things twice or in the wrong sense. The invoice is sent
 * again in full after an attempt lacking the quantity of the new item, yet tyre dressing must end
 * at 8 + 6 = 14, not 20. A recount to 5 litres sets the stock; treating it as a receipt would give
 * 13. Creating a task that already exists, when the user says it is finished, must mark the
 * existing one done. The checklist is sent first as one new point and then as the full list, and
 * must end with three steps, none repeated.
 */
const SLIPS: RequestCase[] = [
  {
    said: 'микрофибру привезли, сто штук',
    answers: [
      call(['UPDATE_ASSET_DRAFT', item('Микрофибра', { quantity: 155 })]),
      moved('Микрофибра', 'received', 100, { target_location: 'Подсобка' }),
    ],
    rows: { '+received Микрофибра': { amount: 100 }, Микрофибра: { quantity: 155 } },
  },
  {
    said: 'сдвинь заказ шампуня на субботу',
    answers: [
      edited('Заказать автошампунь', { ...EMPTY_TASK, due_date: dayIn(daysTo(SATURDAY)) }),
      edited('Заказать автошампунь', { due_date: dayIn(daysTo(SATURDAY)) }),
    ],
    rows: { 'Заказать автошампунь': { due: due(daysTo(SATURDAY)) } },
  },
  {
    said: 'жидкий воск теперь лежит в первом боксе',
    answers: call(['UPDATE_ASSET_DRAFT', item('Воск жидкий', { ...EMPTY_ITEM, section_id: 'Первый бокс' })]),
    rows: { 'Воск жидкий': { shelf: 'Первый бокс' } },
  },
  {
    said: 'три губки из второго бокса выкинули, порвались',
    answers: [
      call([
        'CREATE_INVENTORY_EVENT_DRAFT',
        {
          event_type: 'written_off',
          quantity_change: 3,
          asset_name: 'Губки',
          source_location: 'Второй бокс',
          note: 'порвались',
        },
      ]),
      moved('Губки', 'written_off', 3, { source_location: 'Второй бокс', note: 'порвались' }, 'Второй бокс'),
    ],
    rows: { '+written_off Губки': { amount: 3 }, Губки: { quantity: 9 } },
  },
  {
    said: 'кинь 10 тысяч с карты в кассу',
    answers: [
      call(
        ['CREATE_INVENTORY_EVENT_DRAFT', movement('Карта', 'issued', 10_000, { target_location: 'Касса' })],
        ['CREATE_INVENTORY_EVENT_DRAFT', movement('Касса', 'received', 10_000, { source_location: 'Карта' })],
      ),
      call([
        'TRANSFER_MONEY',
        ({ ref }) => ({ from_asset_id: ref('Карта'), to_asset_id: ref('Касса'), quantity_change: 10_000 }),
      ]),
    ],
    rows: {
      '+consumed Карта': { amount: 10_000 },
      '+received Касса': { amount: 10_000 },
      Карта: { quantity: 57_000 },
      Касса: { quantity: 31_400 },
    },
  },
  {
    said: 'выдали ксюше 4 микрофибры',
    answers: call(['UPDATE_ASSET_DRAFT', item('Микрофибра', { quantity: 51 })]),
    rows: { '+issued Микрофибра': { amount: 4 }, Микрофибра: { quantity: 51 } },
  },
  {
    said: 'сколько за ремонт пылесоса отдали?',
    answers: [
      call([
        'QUERY_WORKSPACE',
        { entity: 'inventory_events', operation: 'sum', event_type: 'consumed', asset_name: 'Пылесос' },
      ]),
      heard(/2.?600/, 'За ремонт пылесоса отдали 2600 ₽.', say('За ремонт пылесоса ничего не платили.')),
    ],
    reads: /2.?600/,
  },
  {
    said: 'ворота покрасили',
    answers: [
      written(
        ({ ref }) =>
          `\`\`\`json\n{"name": "PROPOSE_STATUS_CHANGE", "parameters": {"entity_type": "task", "entity_id": "${ref('Покрасить ворота')}", "proposed_status": "completed"}}\n\`\`\``,
      ),
      edited('Покрасить ворота', { status: 'done' }),
    ],
    rows: { 'Покрасить ворота': { status: 'done' } },
  },
  {
    said: 'показания счетчиков сдала',
    answers: create('Сдать показания счётчиков', { ...EMPTY_TASK, title: 'Сдать показания счётчиков' }),
    rows: { 'Сдать показания счётчиков': { status: 'done' } },
  },
  {
    said: 'руслану проверить компрессор, там часа на два',
    answers: [
      call([
        'CREATE_TASK_DRAFT',
        ({ ref }) => ({
          ...EMPTY_TASK,
          title: 'Проверить компрессор',
          assignee_name: ref('Руслан Ахметов'),
          estimated_hours: '2 часа',
        }),
      ]),
      create('Проверить компрессор', { assignee_name: 'Руслан Ахметов', estimated_hours: 2 }),
    ],
    rows: { '+task Проверить компрессор': { people: 'Руслан Ахметов', hours: 2 } },
  },
  {
    said: 'спасибо, выручила',
    answers: [call(['REMEMBER_FACT', { title: 'Анна благодарит за помощь' }]), say('Пожалуйста!')],
    rows: {},
  },
  {
    said: 'долг за воду закрываем с карты полностью',
    answers: call(['PAY_DEBT', { quantity_change: '15600', debt_name: 'вода', cash_name: 'карта', note: '' }]),
    rows: {
      '+consumed Карта': { amount: 15_600 },
      '+consumed Долг за воду': { amount: 15_600 },
      Карта: { quantity: 51_400 },
      'Долг за воду': { quantity: 0 },
    },
  },
  {
    said: 'к таксопарку добавь ещё газель',
    answers: [
      edited('Помыть машины таксопарка', { checklist: ['Газель'] }),
      edited('Помыть машины таксопарка', {
        checklist: [{ text: 'Камри' }, { text: 'Две Лады' }, { text: 'Газель' }],
      }),
    ],
    rows: { 'Помыть машины таксопарка': { steps: ['Камри', 'Две Лады', 'Газель'] } },
  },
  {
    said: 'пришла накладная: чернитель шин 6 литров, ароматизаторы 50, сгоны для воды 10 штук',
    answers: [
      call(
        ['CREATE_INVENTORY_EVENT_DRAFT', movement('Чернитель шин', 'received', 6, { target_location: 'Подсобка' })],
        ['CREATE_INVENTORY_EVENT_DRAFT', movement('Ароматизаторы', 'received', 50, { target_location: 'Подсобка' })],
        ['CREATE_ASSET_DRAFT', { name: 'Сгоны для воды', unit: 'шт', section_name: 'Подсобка' }],
      ),
      call(
        ['CREATE_INVENTORY_EVENT_DRAFT', movement('Чернитель шин', 'received', 6, { target_location: 'Подсобка' })],
        ['CREATE_INVENTORY_EVENT_DRAFT', movement('Ароматизаторы', 'received', 50, { target_location: 'Подсобка' })],
        ['CREATE_ASSET_DRAFT', { name: 'Сгоны для воды', quantity: 10, unit: 'шт', section_name: 'Подсобка' }],
      ),
    ],
    rows: {
      '+received Чернитель шин': { amount: 6 },
      'Чернитель шин': { quantity: 14 },
      '+received Ароматизаторы': { amount: 50 },
      Ароматизаторы: { quantity: 140 },
      '+item Сгоны для воды': { quantity: 10, unit: 'шт' },
    },
  },
  {
    said: 'удали из задач ворота и показания',
    answers: call(['ARCHIVE_TASKS_BATCH', { ids: ['Покрасить ворота', 'Сдать показания счётчиков'], all: false }]),
    rows: { 'Покрасить ворота': null, 'Сдать показания счётчиков': null },
  },
  {
    said: 'фильтр во втором боксе поменяли, напор хороший',
    answers: [
      edited('Заменить фильтр во втором боксе', { status: 'done' }),
      call(
        ['ADD_TASK_COMMENT', task('Заменить фильтр во втором боксе', { content: 'Фильтр поменяли, напор хороший' })],
        ['UPDATE_TASK_DRAFT', task('Заменить фильтр во втором боксе', { status: 'done' })],
      ),
    ],
    rows: {
      '+comment Заменить фильтр во втором боксе': {},
      'Заменить фильтр во втором боксе': { status: 'done' },
    },
  },
  {
    said: 'воска сколько осталось',
    answers: [
      call(['QUERY_WORKSPACE', { entity: 'assets', operation: 'sum', domain: 'money', search: 'воск' }]),
      heard(/Воск жидкий/, 'Воска осталось 12 литров.', say('Воска не осталось.')),
    ],
    reads: /12 л/,
  },
  {
    said: 'продали 12 ароматизаторов, 1800 пришло на карту',
    answers: call(
      [
        'CREATE_INVENTORY_EVENT_DRAFT',
        { event_type: 'issued', quantity_change: '12', asset_name: 'ароматизаторы', target_location: 'покупатели' },
      ],
      [
        'CREATE_INVENTORY_EVENT_DRAFT',
        { event_type: 'received', quantity_change: '1 800 ₽', asset_name: 'карту', note: 'продажа ароматизаторов' },
      ],
    ),
    rows: {
      '+issued Ароматизаторы': { amount: 12 },
      Ароматизаторы: { quantity: 78 },
      '+received Карта': { amount: 1800 },
      Карта: { quantity: 68_800 },
    },
  },
  {
    said: 'пересчитали чернитель, осталось 5 литров',
    answers: [
      moved('Чернитель шин', 'received', 5, { target_location: 'Подсобка' }),
      call(['UPDATE_ASSET_DRAFT', item('Чернитель шин', { quantity: 5 })]),
    ],
    rows: { 'Чернитель шин': { quantity: 5 } },
  },
  {
    said: 'куда делись 900 рублей из кассы?',
    answers: say('900 ₽ списаны из кассы на обед смены.'),
    reads: /на обед смены/,
  },
];

/**
 * Cases are independent of one another, since each expected balance is counted from the seed.
 * Карта opens at 67,000 and ends at 57,000 after the transfer, 51,400 after paying the water debt
 * and 68,800 after the air freshener sale; none of these builds on another. A change to that
 * opening amount touches all three, and the spoken total of 88,400 too. Transfers and debt
 * payments are expected as two movements, one for each side, with consumed on the paying account.
 * Paying the debt in full leaves its row at 0 instead of removing it, unlike archived tasks, which
 * are expected as null.
 */
export const CAR_WASH: Place = { space: SPACE, requests: REQUESTS, slips: SLIPS };
