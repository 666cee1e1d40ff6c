/*
 * Describes a repair workshop as test data and scripts how a played model handles its owner's
 * messages. The opening workspace feeds two lists of cases: answers that fit at once, and answers
 * that go wrong, leave things vague or need a second attempt. A case passes its message and
 * answers along with the records, balances or reply wording expected at the end. Some cases are
 * short dialogues, where a later message only makes sense through the earlier one. Item, account
 * and task names tie the parts together, so they must agree between the workspace, the answers and
 * the expectations.
 */
import { dayIn } from '../company.ts';
import { call, say } from '../playedModel.ts';
import { daysTo, due, FRIDAY, type RequestCase } from '../requestCase.ts';
import type { Place, Space } from '../space.ts';
import { talk } from '../talk.ts';
import { create, edited, heard, moved, movement, paid, task } from '../usualAnswers.ts';
import { EMPTY_TASK } from '../weakSlips.ts';

/**
 * Opening state for the cases, with names that are deliberately easy to mix up in effect: two
 * heating elements, two belts and two bearings differ by a word or a number. A bare "ТЭН"
 * therefore fits two goods, and the slip about kettles needs the full name to land on the right
 * one, 5 + 5 = 10. Of the two earlier cash moves, one is fuel, so the fuel question must come to
 * 700 and not 3400 + 700 = 4100. Balances already stand as the starting point: a payment of 4200
 * gives 27 500 + 4200 = 31 700, with no deduction for those moves.
 */
const SPACE: Space = {
  staff: ['Геннадий Фомин', 'Илья Рябов', 'Зоя Панова'],
  shelves: ['Стеллаж А', 'Стеллаж Б', 'Выездной ящик'],
  goods: [
    ['ТЭН для стиральной машины', 7, 'шт', 'Стеллаж А'],
    ['ТЭН для чайника', 5, 'шт', 'Стеллаж А'],
    ['Ремень 1192 J5', 9, 'шт', 'Стеллаж Б'],
    ['Ремень 1270 J4', 4, 'шт', 'Стеллаж Б'],
    ['Подшипник 6204', 16, 'шт', 'Стеллаж А', { min_quantity: 10 }],
    ['Подшипник 6205', 11, 'шт', 'Стеллаж А'],
    ['Помпа сливная', 6, 'шт', 'Стеллаж Б'],
    ['Фреон R600a', 3, 'кг', 'Стеллаж Б'],
    ['Термопаста', 12, 'шт', 'Выездной ящик'],
    ['Провод ПВС 3х1,5', 80, 'м', 'Стеллаж А'],
    ['Предохранитель 10 А', 60, 'шт', 'Выездной ящик'],
    ['Мультиметр', 3, 'шт', 'Стеллаж Б', { category: 'tool' }],
    ['Паяльник', 2, 'шт', 'Стеллаж Б', { category: 'tool' }],
  ],
  accounts: { Касса: 27_500, 'Счёт мастерской': 118_000 },
  debts: { 'Долг поставщику запчастей': 22_000 },
  moves: [
    ['Касса', 'issued', 3400, { note: 'Запчасти с рынка' }],
    ['Касса', 'issued', 700, { note: 'Бензин' }],
  ],
  tasks: [
    ['Стиральная машина Кузнецовой', 'Илья Рябов', { status: 'in_progress', dueIn: 2 }],
    ['Холодильник Орловых', 'Геннадий Фомин', { priority: 'high', dueIn: 1 }],
    ['Заказать подшипники', 'Зоя Панова', { dueIn: 9 }],
    ['Микроволновка из кафе «Бриз»', 'Геннадий Фомин'],
    ['Выезд на Полевую 8', 'Илья Рябов', { dueIn: 0 }],
    ['Разобрать старые запчасти'],
  ],
  documents: {
    'Гарантийный талон': '<p>Гарантия на ремонт 3 месяца.</p>',
    'Цены на ремонт': '<p>Диагностика — 500 ₽</p><p>Замена ТЭНа — 1800 ₽</p>',
  },
};

/**
 * Cases solved without a wrong turn. A dialogue is spread into its case, pairing each message with
 * its answer, and rows describe the state after the last one: the call round is created for one
 * person, then handed over in replace mode, so a single new task with the second person is
 * expected. The visit moved to 14:30 is expected as 11:30, since the row is read three hours
 * behind the spoken time. Paying 7000 off the debt lowers both sides, 118 000 to 111 000 and 22
 * 000 to 15 000. The cable question needs 12 * 5 = 60 m of 80.
 */
const REQUESTS: RequestCase[] = [
  {
    said: 'Илья взял ремень 1192 и две помпы',
    answers: call(
      ['CREATE_INVENTORY_EVENT_DRAFT', movement('Ремень 1192 J5', 'issued', 1, { target_location: 'Илья Рябов' })],
      ['CREATE_INVENTORY_EVENT_DRAFT', movement('Помпа сливная', 'issued', 2, { target_location: 'Илья Рябов' })],
    ),
    rows: {
      '+issued Ремень 1192 J5': { amount: 1, to: 'Илья Рябов' },
      '+issued Помпа сливная': { amount: 2, to: 'Илья Рябов' },
      'Ремень 1192 J5': { quantity: 8 },
      'Помпа сливная': { quantity: 4 },
    },
  },
  {
    said: 'Орловым холодильник сделали, поменяли компрессор',
    answers: call(
      ['ADD_TASK_COMMENT', task('Холодильник Орловых', { content: 'Поменяли компрессор' })],
      ['UPDATE_TASK_DRAFT', task('Холодильник Орловых', { status: 'done' })],
    ),
    rows: {
      '+comment Холодильник Орловых': { text: 'Поменяли компрессор' },
      'Холодильник Орловых': { status: 'done' },
    },
  },
  {
    said: 'Кузнецова заплатила 4200 наличными',
    answers: paid('Касса', 'received', 4200, '[Контрагент: Кузнецова] Ремонт'),
    rows: { '+received Касса': { amount: 4200 }, Касса: { quantity: 31_700 } },
  },
  {
    ...talk(
      ['Какие подшипники у нас есть?', say('Есть 6204, 16 штук, и 6205, 11 штук.')],
      ['6205 ещё десять привезли', moved('Подшипник 6205', 'received', 10)],
    ),
    rows: { '+received Подшипник 6205': { amount: 10 }, 'Подшипник 6205': { quantity: 21 } },
    reads: /16 штук/,
  },
  {
    said: 'Полевую перенеси на завтра, на полтретьего',
    answers: edited('Выезд на Полевую 8', { due_date: `${dayIn(1)}T14:30` }),
    rows: { 'Выезд на Полевую 8': { due: `${dayIn(1)} 11:30` } },
  },
  {
    said: 'Отдай поставщику 7 тысяч со счёта',
    answers: call([
      'PAY_DEBT',
      ({ ref }) => ({
        quantity_change: 7000,
        debt_asset_id: ref('Долг поставщику запчастей'),
        cash_asset_id: ref('Счёт мастерской'),
      }),
    ]),
    rows: {
      '+consumed Счёт мастерской': { amount: 7000 },
      '+consumed Долг поставщику запчастей': { amount: 7000 },
      'Счёт мастерской': { quantity: 111_000 },
      'Долг поставщику запчастей': { quantity: 15_000 },
    },
  },
  {
    said: 'Провода ПВС хватит на 12 удлинителей по 5 метров?',
    answers: say('Хватит: нужно 60 м, а есть 80.'),
    reads: /нужно 60 м/,
  },
  {
    ...talk(
      [
        'Зое на пятницу обзвонить клиентов',
        create('Обзвонить клиентов', { assignee_name: 'Зоя Панова', due_date: dayIn(daysTo(FRIDAY)) }),
      ],
      [
        'Нет, лучше Геннадию',
        call([
          'UPDATE_TASK_ASSIGNEES',
          task('Обзвонить клиентов', { assignee_names: 'Геннадий Фомин', mode: 'replace' }),
        ]),
      ],
    ),
    rows: { '+task Обзвонить клиентов': { people: 'Геннадий Фомин', due: due(daysTo(FRIDAY)) } },
  },
];

/**
 * Cases with a faulty first answer, or loose arguments that must still work. Setting bearings to
 * 20 would overwrite the stock; the receipt gives 16 + 20 = 36. Grams count against kilograms, so
 * 500 г leaves 3 - 0.5 = 2.5. New warranty text must keep the old paragraph, as content replaces
 * the document. In the closing dialogue about belts the recipient is corrected: the model repeats
 * the issue with the new name and, once refused, edits the existing record instead. Either way the
 * belts leave once, 9 - 2 = 7; a second issue would leave 5.
 */
const SLIPS: RequestCase[] = [
  {
    said: '6204 двадцать штук привезли',
    answers: [
      call(['UPDATE_ASSET_DRAFT', ({ ref }) => ({ id: ref('Подшипник 6204'), quantity: 20 })]),
      moved('Подшипник 6204', 'received', 20),
    ],
    rows: { '+received Подшипник 6204': { amount: 20 }, 'Подшипник 6204': { quantity: 36 } },
  },
  {
    said: 'Микроволновку из Бриза починили',
    answers: [
      edited('Микроволновка из кафе «Бриз»', { ...EMPTY_TASK, title: 'Микроволновка из Бриза', status: 'done' }),
      edited('Микроволновка из кафе «Бриз»', { status: 'done' }),
    ],
    rows: { 'Микроволновка из кафе «Бриз»': { status: 'done' } },
  },
  {
    said: 'Один паяльник сгорел, спиши',
    answers: call(['UPDATE_ASSET_DRAFT', ({ ref }) => ({ id: ref('Паяльник'), quantity: 1, status: 'written_off' })]),
    rows: { '+written_off Паяльник': { amount: 1 }, Паяльник: { quantity: 1 } },
  },
  {
    said: 'Гена взял 3 термопасты',
    answers: [
      call([
        'CREATE_INVENTORY_EVENT_DRAFT',
        { event_type: 'issued', quantity_change: '3 шт', asset_name: 'термопаста', target_location: 'Гена' },
      ]),
      moved('Термопаста', 'issued', 3, { target_location: 'Геннадий Фомин' }),
    ],
    rows: { '+issued Термопаста': { amount: 3, to: 'Геннадий Фомин' }, Термопаста: { quantity: 9 } },
  },
  {
    said: 'тэнов для чайников пришло 5',
    answers: [
      call(['CREATE_INVENTORY_EVENT_DRAFT', { event_type: 'received', quantity_change: 5, asset_name: 'ТЭН' }]),
      moved('ТЭН для чайника', 'received', 5),
    ],
    rows: { '+received ТЭН для чайника': { amount: 5 }, 'ТЭН для чайника': { quantity: 10 } },
  },
  {
    said: 'Сколько на бензин ушло?',
    answers: heard(
      /700/,
      'На бензин ушло 700 ₽.',
      call([
        'QUERY_WORKSPACE',
        { entity: 'inventory_events', operation: 'sum', asset_name: 'Бензин', event_types: [], from: '', to: '' },
      ]),
    ),
    reads: /700/,
  },
  {
    said: 'Перекинь 8 тыщ со счёта в кассу',
    answers: [
      call([
        'CREATE_INVENTORY_EVENT_DRAFT',
        ({ ref }) => ({
          event_type: 'received',
          quantity_change: 8000,
          asset_id: ref('Касса'),
          source_location: 'Счёт мастерской',
          target_location: 'Касса',
        }),
      ]),
      call([
        'TRANSFER_MONEY',
        ({ ref }) => ({ from_asset_id: ref('Счёт мастерской'), to_asset_id: ref('Касса'), quantity_change: 8000 }),
      ]),
    ],
    rows: {
      '+consumed Счёт мастерской': { amount: 8000 },
      '+received Касса': { amount: 8000 },
      'Счёт мастерской': { quantity: 110_000 },
      Касса: { quantity: 35_500 },
    },
  },
  {
    said: 'Переложи два мультиметра в выездной ящик',
    answers: [
      call([
        'CREATE_INVENTORY_EVENT_DRAFT',
        ({ ref }) => ({
          event_type: 'transferred',
          quantity_change: '2',
          asset_id: ref('Мультиметр'),
          source_location: ref('Стеллаж Б'),
          target_location: ref('Выездной ящик'),
        }),
      ]),
      moved('Мультиметр', 'transferred', 2, { source_location: 'Стеллаж Б', target_location: 'Выездной ящик' }),
    ],
    rows: { '+transferred Мультиметр': { amount: 2, to: 'Выездной ящик' } },
  },
  {
    said: 'Заказу подшипников поставь высокий приоритет',
    answers: call([
      'UPDATE_TASK_DRAFT',
      ({ ref }) => ({
        ...EMPTY_TASK,
        id: ref('Заказать подшипники'),
        title: 'Заказ подшипников',
        priority: 'Высокий',
      }),
    ]),
    rows: { 'Заказать подшипники': { priority: 'high' } },
  },
  {
    said: 'Илью с Полевой сними, сама съезжу',
    answers: [
      call(['UPDATE_TASK_ASSIGNEES', task('Выезд на Полевую 8', { assignee_names: 'я', mode: 'replace' })]),
      call(['UPDATE_TASK_ASSIGNEES', task('Выезд на Полевую 8', { assignee_names: 'Анна Крылова', mode: 'replace' })]),
    ],
    rows: { 'Выезд на Полевую 8': { people: 'Анна Крылова', status: 'todo' } },
  },
  {
    said: 'Фреона полкило заправили Орловым',
    answers: [
      call([
        'CREATE_INVENTORY_EVENT_DRAFT',
        ({ ref }) => ({
          event_type: 'issued',
          quantity_change: '500 г',
          asset_id: ref('Фреон R600a'),
          target_location: 'Орловы',
        }),
      ]),
      moved('Фреон R600a', 'issued', 0.5, { target_location: 'Орловы' }),
    ],
    rows: { '+issued Фреон R600a': { amount: 0.5 }, 'Фреон R600a': { quantity: 2.5 } },
  },
  {
    said: 'Вернула поставщику 2000 долга из кассы',
    answers: call([
      'CREATE_INVENTORY_EVENT_DRAFT',
      ({ ref }) => ({
        event_type: 'issued',
        quantity_change: 2000,
        asset_id: ref('Касса'),
        source_location: 'Касса',
        target_location: 'Долг поставщику запчастей',
      }),
    ]),
    rows: {
      '+consumed Касса': { amount: 2000 },
      '+consumed Долг поставщику запчастей': { amount: 2000 },
      Касса: { quantity: 25_500 },
      'Долг поставщику запчастей': { quantity: 20_000 },
    },
  },
  {
    said: 'Сделай письмо поставщику',
    answers: [
      call(['GENERATE_DOCUMENT', { title: 'Письмо поставщику', format: 'docx', content: '', filename: '' }]),
      say('О чём написать поставщику?'),
    ],
    reads: /о чём|что написать|текст/i,
  },
  {
    said: 'Зое завтра заказать 10 помп',
    answers: [
      call([
        'CREATE_TASK_DRAFT',
        {
          title: 'Заказать 10 помп',
          assignee_name: 'Зое',
          due_date: 'завтра',
          asset_name: '',
          quantity: 10,
          event_type: 'issued',
        },
      ]),
      create('Заказать 10 помп', { assignee_name: 'Зоя Панова', due_date: dayIn(1) }),
    ],
    rows: { '+task Заказать 10 помп': { people: 'Зоя Панова', due: due(1) } },
  },
  {
    said: 'Где лежит ремень 1270?',
    answers: say('Ремень 1270 J4 лежит на стеллаже Б, 4 шт.'),
    reads: /на стеллаже Б/,
  },
  {
    said: 'В гарантийный талон добавь, что чек надо сохранять',
    answers: [
      call(['UPDATE_DOCUMENT_DRAFT', task('Гарантийный талон', { content: '<p>Чек надо сохранять.</p>' })]),
      call([
        'UPDATE_DOCUMENT_DRAFT',
        task('Гарантийный талон', { content: '<p>Гарантия на ремонт 3 месяца.</p><p>Чек надо сохранять.</p>' }),
      ]),
    ],
    rows: { 'Гарантийный талон': { text: '<p>Гарантия на ремонт 3 месяца.</p><p>Чек надо сохранять.</p>' } },
  },
  {
    said: 'Стиралку Кузнецовой отдали, взяли 2500 налом',
    answers: [
      edited('Стиральная машина Кузнецовой', { status: 'done' }),
      call(
        ['UPDATE_TASK_DRAFT', task('Стиральная машина Кузнецовой', { status: 'done' })],
        ['CREATE_INVENTORY_EVENT_DRAFT', movement('Касса', 'received', 2500, { note: 'Ремонт стиральной машины' })],
      ),
    ],
    rows: {
      'Стиральная машина Кузнецовой': { status: 'done' },
      '+received Касса': { amount: 2500 },
      Касса: { quantity: 30_000 },
    },
  },
  {
    said: 'Старые запчасти начали разбирать',
    answers: call(['UPDATE_TASK_DRAFT', { title_match: 'старые запчасти', status: 'в процессе' }]),
    rows: { 'Разобрать старые запчасти': { status: 'in_progress' } },
  },
  {
    ...talk(
      ['Илья взял два ремня 1192', moved('Ремень 1192 J5', 'issued', 2, { target_location: 'Илья Рябов' })],
      [
        'ой, не Илья, а Гена',
        (seen) =>
          (seen.isRefused
            ? call([
                'UPDATE_INVENTORY_EVENT_DRAFT',
                ({ ref }) => ({ id: ref('Ремень 1192 J5: 2'), target_location: 'Геннадий Фомин' }),
              ])
            : moved('Ремень 1192 J5', 'issued', 2, { target_location: 'Геннадий Фомин' }))(seen),
      ],
    ),
    rows: { '+issued Ремень 1192 J5': { amount: 2, to: 'Геннадий Фомин' }, 'Ремень 1192 J5': { quantity: 7 } },
  },
  {
    said: 'Провода 3х1,5 отрезали 6 метров',
    answers: [
      call([
        'CREATE_INVENTORY_EVENT_DRAFT',
        { event_type: 'issued', quantity_change: '6 метров', asset_name: 'Провод 3х1,5' },
      ]),
      moved('Провод ПВС 3х1,5', 'issued', 6),
    ],
    rows: { '+issued Провод ПВС 3х1,5': { amount: 6 }, 'Провод ПВС 3х1,5': { quantity: 74 } },
  },
];

/**
 * Cases in both lists count from the opening figures, not from one another: the cash box ends at
 * 31 700, 35 500, 25 500 or 30 000 depending on the case, each time starting from 27 500. Renaming
 * an item means more than changing the goods list, because its name is also a key in rows and an
 * argument to ref, sometimes as part of a longer label such as the belt name followed by its
 * issued amount. Type checking does not catch a mismatch there, as these are plain strings.
 * Changing an opening amount likewise means recounting the balances in both lists.
 */
export const APPLIANCE_REPAIR: Place = { space: SPACE, requests: REQUESTS, slips: SLIPS };
