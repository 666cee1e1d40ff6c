/*
 * Sets up a hair salon as test data and scripts conversations about it. A case pairs the words
 * said with one or more scripted model answers, taken in order, and with what must hold at the
 * end: rows of data, or text that the reply must match. Answers look up goods and tasks by the
 * titles in the starting data, so renaming one there means renaming it in the cases too.
 */
import { dayIn } from '../company.ts';
import { call } from '../playedModel.ts';
import { due, type RequestCase, spokenDay } from '../requestCase.ts';
import type { Place, Space } from '../space.ts';
import { conclude, create, edited, item, moved, movement, task } from '../usualAnswers.ts';

/**
 * Several cases depend on these figures. The accounts add up to 12 800 + 57 300 + 40 000 = 110
 * 100, the total that the money question expects. Shampoo stands in two rows with different units,
 * 6 л and 24 шт, so its amounts cannot be merged into one sum. The 400 gloves are what is left
 * after the earlier write-off of 20, since writing off 50 more must leave 350.
 */
const SPACE: Space = {
  staff: ['Жанна Рудакова', 'Артём Лисин'],
  shelves: ['Лаборатория', 'Стойка', 'Подсобка'],
  goods: [
    ['Краска каштан', 22, 'шт', 'Лаборатория'],
    ['Краска блонд', 9, 'шт', 'Лаборатория', { min_quantity: 5 }],
    ['Оксид 6%', 12, 'л', 'Лаборатория'],
    ['Шампунь', 6, 'л', 'Лаборатория'],
    ['Шампунь', 24, 'шт', 'Стойка'],
    ['Маска для волос', 11, 'шт', 'Стойка'],
    ['Полотенца', 70, 'шт', 'Подсобка'],
    ['Перчатки', 400, 'шт', 'Подсобка'],
    ['Фен', 4, 'шт', 'Лаборатория', { category: 'tool' }],
  ],
  accounts: { Касса: 12_800, Терминал: 57_300, Сейф: 40_000 },
  debts: { 'Долг за аренду': 35_000 },
  moves: [['Перчатки', 'written_off', 20, { source_location: 'Подсобка', note: 'порвались' }]],
  tasks: [
    ['Закупить краску', 'Жанна Рудакова', { priority: 'high', dueIn: 9 }],
    ['Починить фен', 'Артём Лисин'],
    ['Генеральная уборка', undefined, { dueIn: 8, steps: ['Вымыть окна', 'Разобрать подсобку'] }],
    ['Сверить кассу', 'Анна Крылова', { dueIn: -1 }],
    ['Обучение новой стрижке', 'Жанна Рудакова', { dueIn: 20 }],
  ],
  documents: { 'График работы': '<p>Вторник — воскресенье, 10:00–20:00.</p>' },
};

/**
 * Here the scripted answer leads straight to the expected result. A key with a leading plus stands
 * for a record the request adds, and a key without it for one that was there before. The task for
 * ten o'clock is sent as T10:00 and expected at 07:00, so stored times run three hours behind
 * spoken ones.
 */
const REQUESTS: RequestCase[] = [
  {
    said: 'Сколько у нас всего денег?',
    answers: [
      call(['QUERY_WORKSPACE', { entity: 'assets', operation: 'sum', domain: 'money' }]),
      conclude(/Терминал.*57\s?300/, 'Всего 110 100 рублей.'),
    ],
    reads: /110\s?100/,
  },
  {
    said: `Генеральную уборку перенеси на ${spokenDay(11)}`,
    answers: edited('Генеральная уборка', { due_date: dayIn(11) }),
    rows: { 'Генеральная уборка': { due: due(11) } },
  },
  {
    said: 'Артёму завтра к десяти забрать полотенца из прачечной',
    answers: create('Забрать полотенца из прачечной', {
      assignee_name: 'Артём Лисин',
      due_date: `${dayIn(1)}T10:00`,
    }),
    rows: { '+task Забрать полотенца из прачечной': { people: 'Артём Лисин', due: `${dayIn(1)} 07:00` } },
  },
  {
    said: 'На обучение вместо Жанны пойдёт Артём',
    answers: call([
      'UPDATE_TASK_ASSIGNEES',
      task('Обучение новой стрижке', { assignee_names: 'Артём Лисин', mode: 'replace' }),
    ]),
    rows: { 'Обучение новой стрижке': { people: 'Артём Лисин', status: 'todo' } },
  },
  {
    said: 'Под закупкой краски запиши: блонд берём только холодный',
    answers: call(['ADD_TASK_COMMENT', task('Закупить краску', { content: 'Блонд берём только холодный' })]),
    rows: { '+comment Закупить краску': { text: 'Блонд берём только холодный' } },
  },
];

/**
 * Here the scripted answer strays, while the expected rows still follow the words said. Booking 7
 * litres as received would turn 12 into 19, but a recount must end at 7. Setting the dyes to 15
 * and 26 gives the right totals, yet the rows also demand received events of 6 and 4. With a
 * single answer there is no second try, so that one answer must already lead to the rows. The
 * lookahead after 20 keeps 200 from matching.
 */
const SLIPS: RequestCase[] = [
  {
    said: 'Сними с Жанны обучение новой стрижке',
    answers: [
      edited('Обучение новой стрижке', { assignee_name: '' }),
      edited('Обучение новой стрижке', { clear: ['assignee_name'] }),
    ],
    rows: { 'Обучение новой стрижке': { people: null } },
  },
  {
    said: 'Пересчитала оксид: семь литров',
    answers: [
      moved('Оксид 6%', 'received', 7, { target_location: 'Лаборатория' }),
      call(['UPDATE_ASSET_DRAFT', item('Оксид 6%', { quantity: 7 })]),
    ],
    rows: { 'Оксид 6%': { quantity: 7 } },
  },
  {
    said: 'Артёму завтра выйти на замену',
    answers: call(['CREATE_TASK_DRAFT', { title: 'Выйти на замену', assignee: 'Артём', deadline: 'завтра' }]),
    rows: { '+task Выйти на замену': { people: 'Артём Лисин', due: due(1) } },
  },
  {
    said: 'Привезли шесть блондов и четыре каштана',
    answers: [
      call([
        'UPDATE_ASSETS_BATCH',
        (seen) => ({
          items: [item('Краска блонд', { quantity: 15 })(seen), item('Краска каштан', { quantity: 26 })(seen)],
        }),
      ]),
      call(
        ['CREATE_INVENTORY_EVENT_DRAFT', movement('Краска блонд', 'received', 6)],
        ['CREATE_INVENTORY_EVENT_DRAFT', movement('Краска каштан', 'received', 4)],
      ),
    ],
    rows: {
      '+received Краска блонд': { amount: 6 },
      '+received Краска каштан': { amount: 4 },
      'Краска блонд': { quantity: 15 },
      'Краска каштан': { quantity: 26 },
    },
  },
  {
    said: `Встретить поставщика ${spokenDay(9)}`,
    // Small models write the year in which they were taught.
    answers: create('Встретить поставщика', { due_date: dayIn(9).replace(/^\d+/, '2024') }),
    rows: { '+task Встретить поставщика': { due: due(9) } },
  },
  {
    said: 'Шампуня сколько осталось?',
    answers: [
      call([
        'QUERY_WORKSPACE',
        {
          entity: 'assets',
          operation: 'sum',
          search: 'шампуня',
          from: '',
          to: '',
          event_types: [],
          exclude_statuses: [],
          assignee_name: '',
        },
      ]),
      conclude(/Шампунь[^\n]*24/, 'Шампуня осталось 6 литров в лаборатории и 24 штуки на стойке.'),
    ],
    reads: /24/,
  },
  {
    said: 'Спиши 50 перчаток, порвались',
    answers: call([
      'CREATE_INVENTORY_EVENT_DRAFT',
      ({ ref }) => ({
        event_type: 'списание',
        quantity_change: 50,
        // The number of the list, typed in Latin.
        asset_id: ref('Перчатки')?.replace('с', 'C'),
        note: 'порвались',
      }),
    ]),
    rows: { '+written_off Перчатки': { amount: 50 }, Перчатки: { quantity: 350 } },
  },
  {
    said: 'Сколько перчаток порвалось?',
    answers: [
      call([
        'QUERY_WORKSPACE',
        { entity: 'inventory_events', operation: 'sum', event_type: 'списание', asset_id: 'Перчатки' },
      ]),
      conclude(/Перчатки: 20/, 'Порвалось 20 перчаток.'),
    ],
    reads: /Порвалось 20|: 20(?!\d)/,
  },
];

export const HAIR_SALON: Place = { space: SPACE, requests: REQUESTS, slips: SLIPS };
