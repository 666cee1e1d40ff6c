/*
 * Supplies a dormitory floor as data for the played chat model, with everyday requests and an
 * empty list of slips. Single messages come first, then conversations built by talk, where a later
 * message leans on an earlier one through a pronoun, a bare number or a change of mind. Each case
 * gives scripted answers and what should come of them, either rows of the workspace or a pattern
 * for the reply. Cases count from the same starting space, so money spent in one is still there in
 * the next. Several replies quote starting figures, so the space and those texts must change
 * together.
 */
import { dayIn } from '../company.ts';
import { call, say } from '../playedModel.ts';
import { daysTo, due, type RequestCase, THURSDAY, WEDNESDAY } from '../requestCase.ts';
import type { Place, Space } from '../space.ts';
import { talk } from '../talk.ts';
import { conclude, create, edited, heard, money, moved, movement, moveRef, paid, task } from '../usualAnswers.ts';

/**
 * The number of tasks on a given date matters. Just one is overdue, with dueIn -1, so the request
 * to delete overdue tasks names a single id; just one is due today, and a reply says so outright.
 * Another task with either date would mean changing those cases. Общак is 7300 with the three
 * moves already inside it, since a receipt of 1400 is expected to give 8700. Notes matter as well:
 * the pizza query searches for the stem пицц, and among these moves only the 900 one has it. An
 * assignee may be absent from staff, as on the New Year list.
 */
const SPACE: Space = {
  staff: ['Валерия Зотова', 'Артём Климов', 'Софья Юдина'],
  shelves: ['Кухня', 'Кладовка'],
  goods: [
    ['Средство для посуды', 5, 'шт', 'Кухня', { min_quantity: 2 }],
    ['Губки', 18, 'шт', 'Кухня'],
    ['Чай', 4, 'пачка', 'Кухня'],
    ['Сахар', 3, 'кг', 'Кухня'],
    ['Туалетная бумага', 32, 'рулон', 'Кладовка', { min_quantity: 12 }],
    ['Мешки для мусора', 60, 'шт', 'Кладовка'],
    ['Лампочки', 9, 'шт', 'Кладовка'],
    ['Пылесос', 1, 'шт', 'Кладовка', { category: 'tool' }],
    ['Утюг', 2, 'шт', 'Кладовка', { category: 'tool' }],
  ],
  accounts: { Общак: 7300, 'Карта этажа': 4100 },
  debts: { 'Долг Артёму за чайник': 1800 },
  moves: [
    ['Общак', 'issued', 900, { note: 'Пицца на собрание' }],
    ['Общак', 'issued', 350, { note: 'Губки и мешки' }],
    ['Общак', 'received', 3000, { note: 'Взносы за ноябрь' }],
  ],
  tasks: [
    ['Помыть кухню', 'Артём Климов', { dueIn: 0 }],
    ['Вынести мусор', 'Софья Юдина', { dueIn: 1 }],
    ['Собрать взносы', 'Валерия Зотова', { dueIn: 5 }],
    ['Починить душ', undefined, { priority: 'high', dueIn: 2 }],
    ['Список продуктов на Новый год', 'Анна Крылова', { steps: ['Мандарины', 'Гирлянда'] }],
    ['Сдать постельное бельё', undefined, { dueIn: -1 }],
  ],
  documents: {
    'Правила этажа': '<p>1. После 23:00 тихо.</p><p>2. Посуду моем сразу.</p>',
    'График дежурств': '<p>Понедельник: Артём. Вторник: Соня.</p>',
  },
};

/**
 * talk takes message and answer pairs, keeping each reply beside its message; the spread brings
 * the conversation and the keys after it add the check. In the cake case moveRef finds the new
 * move by its text, amount 300 included, and changes it to 500, so 7300 - 500 = 6800 is expected;
 * a second movement would leave 6500. The checklist is sent whole, old items first, as the row
 * lists all four. Moving the dues a week gives 5 + 7 = 12 days. The pattern with 7300 and 4100
 * needs both replies in order, and [\s\S] crosses line breaks, which a dot would not.
 */
const REQUESTS: RequestCase[] = [
  {
    said: 'Артём кухню помыл',
    answers: edited('Помыть кухню', { status: 'done' }),
    rows: { 'Помыть кухню': { status: 'done' } },
  },
  { said: 'кто сегодня моет кухню?', answers: say('Сегодня кухню моет Артём.'), reads: /моет Артём/ },
  {
    said: 'Скинулись по 200 рублей, нас семеро, всё в общаке',
    answers: paid('Общак', 'received', 1400, 'Взносы: 7 человек по 200'),
    rows: { '+received Общак': { amount: 1400 }, Общак: { quantity: 8700 } },
  },
  {
    said: 'Купила 10 губок за 340 из общака',
    answers: call(
      ['CREATE_INVENTORY_EVENT_DRAFT', movement('Губки', 'received', 10)],
      ['CREATE_INVENTORY_EVENT_DRAFT', money('Общак', 'issued', 340, 'Губки, 10 шт')],
    ),
    rows: {
      '+received Губки': { amount: 10 },
      Губки: { quantity: 28 },
      '+issued Общак': { amount: 340 },
      Общак: { quantity: 6960 },
    },
  },
  {
    said: 'Поставь Соне на завтра вынести ёлку',
    answers: create('Вынести ёлку', { assignee_name: 'Софья Юдина', due_date: dayIn(1) }),
    rows: { '+task Вынести ёлку': { people: 'Софья Юдина', due: due(1) } },
  },
  {
    said: 'душ опять течёт, пусть Пётр им займётся',
    answers: edited('Починить душ', { assignee_name: 'Пётр Соколов' }),
    rows: { 'Починить душ': { people: 'Пётр Соколов' } },
  },
  {
    said: 'Отдали Артёму за чайник 800 с карты этажа',
    answers: call([
      'PAY_DEBT',
      ({ ref }) => ({
        quantity_change: 800,
        debt_asset_id: ref('Долг Артёму за чайник'),
        cash_asset_id: ref('Карта этажа'),
      }),
    ]),
    rows: {
      '+consumed Карта этажа': { amount: 800 },
      '+consumed Долг Артёму за чайник': { amount: 800 },
      'Карта этажа': { quantity: 3300 },
      'Долг Артёму за чайник': { quantity: 1000 },
    },
  },
  {
    said: 'Напиши объявление на дверь: в субботу в 12 общая уборка, быть всем',
    answers: say('Внимание, этаж! В субботу в 12:00 общая уборка. Приходят все!'),
    reads: /общая уборка\. Приходят все/,
  },
  {
    said: 'В новогодний список добавь оливки и сок',
    answers: edited('Список продуктов на Новый год', {
      checklist: [{ text: 'Мандарины' }, { text: 'Гирлянда' }, { text: 'Оливки' }, { text: 'Сок' }],
    }),
    rows: { 'Список продуктов на Новый год': { steps: ['Мандарины', 'Гирлянда', 'Оливки', 'Сок'] } },
  },
  {
    said: 'Сколько мы на пиццу потратили?',
    answers: heard(
      /900/,
      'На пиццу ушло 900 рублей.',
      call([
        'QUERY_WORKSPACE',
        {
          entity: 'inventory_events',
          operation: 'sum',
          domain: 'money',
          event_types: ['issued', 'consumed'],
          search: 'пицц',
        },
      ]),
    ),
    reads: /900/,
  },
  {
    said: 'взяла две лампочки в коридор',
    answers: moved('Лампочки', 'issued', 2, { target_location: 'Коридор' }),
    rows: { '+issued Лампочки': { amount: 2 }, Лампочки: { quantity: 7 } },
  },
  {
    said: 'Бельё сдали ещё вчера',
    answers: edited('Сдать постельное бельё', { status: 'done' }),
    rows: { 'Сдать постельное бельё': { status: 'done' } },
  },
  {
    said: 'Напомни мне завтра в семь вечера купить сахар',
    answers: create('Купить сахар', { assignee_name: 'Анна Крылова', due_date: `${dayIn(1)}T19:00` }),
    rows: { '+task Купить сахар': { people: 'Анна Крылова', due: `${dayIn(1)} 16:00` } },
  },
  {
    said: 'Что в правилах этажа про шум?',
    answers: conclude(/После 23:00 тихо/, 'После 23:00 должно быть тихо.'),
    reads: /должно быть тихо/,
  },
  {
    said: 'Перекинь полторы тыщи с карты этажа в общак',
    answers: call([
      'TRANSFER_MONEY',
      ({ ref }) => ({ quantity_change: 1500, from_asset_id: ref('Карта этажа'), to_asset_id: ref('Общак') }),
    ]),
    rows: {
      '+consumed Карта этажа': { amount: 1500 },
      '+received Общак': { amount: 1500 },
      'Карта этажа': { quantity: 2600 },
      Общак: { quantity: 8800 },
    },
  },
  {
    said: 'Сбор взносов сдвигаем на неделю',
    answers: edited('Собрать взносы', { due_date: dayIn(12) }),
    rows: { 'Собрать взносы': { due: due(12) } },
  },
  {
    said: 'Туалетки хватит на две недели, если в день уходит 3 рулона?',
    answers: say('Нет: нужно 42 рулона, а есть 32.'),
    reads: /нужно 42/,
  },
  {
    said: 'Один утюг сгорел, выкинули',
    answers: moved('Утюг', 'written_off', 1, { note: 'Сгорел' }),
    rows: { '+written_off Утюг': { amount: 1 }, Утюг: { quantity: 1 } },
  },
  {
    said: 'Лера собрала все взносы, 2100, положила в общак, её задачу закрывай',
    answers: call(
      ['CREATE_INVENTORY_EVENT_DRAFT', money('Общак', 'received', 2100, 'Взносы')],
      ['UPDATE_TASK_DRAFT', task('Собрать взносы', { status: 'done' })],
    ),
    rows: { '+received Общак': { amount: 2100 }, Общак: { quantity: 9400 }, 'Собрать взносы': { status: 'done' } },
  },
  {
    said: 'Мусор теперь выносим каждую неделю',
    answers: edited('Вынести мусор', { repeat_rule: { frequency: 'weekly' } }),
    rows: { 'Вынести мусор': { repeat: 'weekly' } },
  },
  {
    said: 'придумай смешное название для чата нашего этажа',
    answers: say('Может, «Чайник всегда занят»?'),
    reads: /Чайник всегда занят/,
  },
  {
    said: 'Короче, мусор Соня вынесла, кухню Артём не успел, перенеси ему на завтра, и ещё купили 2 кило сахара за 180 с карты',
    answers: call(
      ['UPDATE_TASK_DRAFT', task('Вынести мусор', { status: 'done' })],
      ['UPDATE_TASK_DRAFT', task('Помыть кухню', { due_date: dayIn(1) })],
      ['CREATE_INVENTORY_EVENT_DRAFT', movement('Сахар', 'received', 2)],
      ['CREATE_INVENTORY_EVENT_DRAFT', money('Карта этажа', 'issued', 180, 'Сахар, 2 кг')],
    ),
    rows: {
      'Вынести мусор': { status: 'done' },
      'Помыть кухню': { due: due(1) },
      '+received Сахар': { amount: 2 },
      Сахар: { quantity: 5 },
      '+issued Карта этажа': { amount: 180 },
      'Карта этажа': { quantity: 3920 },
    },
  },
  {
    said: 'Удали все просроченные задачи',
    answers: call(['ARCHIVE_TASKS_BATCH', ({ ref }) => ({ ids: [ref('Сдать постельное бельё')] })]),
    rows: { 'Сдать постельное бельё': null },
  },
  {
    ...talk(['Сколько в общаке?', say('В общаке 7300 рублей.')], ['а на карте?', say('На карте этажа 4100 рублей.')]),
    reads: /7300[\s\S]*4100/,
  },
  {
    ...talk(
      [
        'Артёму на среду: купить гирлянду',
        create('Купить гирлянду', { assignee_name: 'Артём Климов', due_date: dayIn(daysTo(WEDNESDAY)) }),
      ],
      [
        'а Соне на четверг мандарины',
        create('Купить мандарины', { assignee_name: 'Софья Юдина', due_date: dayIn(daysTo(THURSDAY)) }),
      ],
    ),
    rows: {
      '+task Купить гирлянду': { people: 'Артём Климов', due: due(daysTo(WEDNESDAY)) },
      '+task Купить мандарины': { people: 'Софья Юдина', due: due(daysTo(THURSDAY)) },
    },
  },
  {
    ...talk(
      ['Взяла 300 рублей из общака на тортик', paid('Общак', 'issued', 300, 'Тортик')],
      [
        'нет, 500 вышло',
        call([
          'UPDATE_INVENTORY_EVENT_DRAFT',
          (seen) => ({ id: moveRef(seen, 'Выдача Общак: 300'), quantity_change: 500 }),
        ]),
      ],
    ),
    rows: { '+issued Общак': { amount: 500 }, Общак: { quantity: 6800 } },
  },
  {
    ...talk(
      ['Мешки для мусора взяла', say('Сколько мешков вы взяли?')],
      ['штук десять', moved('Мешки для мусора', 'issued', 10)],
    ),
    rows: { '+issued Мешки для мусора': { amount: 10 }, 'Мешки для мусора': { quantity: 50 } },
  },
  {
    ...talk(
      ['Глянь график дежурств, кто во вторник?', conclude(/Вторник: Соня/, 'Во вторник дежурит Соня.')],
      ['а в понедельник?', conclude(/Понедельник: Артём/, 'В понедельник дежурит Артём.')],
    ),
    reads: /понедельник дежурит Артём/,
  },
  {
    ...talk(
      ['Поставь задачу разморозить холодильник', create('Разморозить холодильник')],
      ['это срочно', edited('Разморозить холодильник', { priority: 'high' })],
      ['и пусть Артём сделает', edited('Разморозить холодильник', { assignee_name: 'Артём Климов' })],
    ),
    rows: { '+task Разморозить холодильник': { priority: 'high', people: 'Артём Климов' } },
  },
  {
    ...talk(
      ['Купили 3 пачки чая, 270 рублей', say('Из каких денег: общак или карта этажа?')],
      [
        'общак',
        call(
          ['CREATE_INVENTORY_EVENT_DRAFT', movement('Чай', 'received', 3)],
          ['CREATE_INVENTORY_EVENT_DRAFT', money('Общак', 'issued', 270, 'Чай, 3 пачки')],
        ),
      ],
    ),
    rows: {
      '+received Чай': { amount: 3 },
      Чай: { quantity: 7 },
      '+issued Общак': { amount: 270 },
      Общак: { quantity: 7030 },
    },
  },
  {
    ...talk(
      ['Устала я сегодня', say('Отдохните, вы заслужили. Может, чаю?')],
      ['посоветуй кино на вечер', say('Возьмите лёгкую комедию, под неё хорошо отдыхать.')],
    ),
    reads: /лёгкую комедию/,
  },
  {
    ...talk(
      [
        'Напиши коменданту, что душ течёт вторую неделю',
        say('Здравствуйте! У нас на этаже вторую неделю течёт душ. Помогите, пожалуйста, с ремонтом.'),
      ],
      [
        'построже',
        say('Здравствуйте. Душ на этаже течёт вторую неделю. Требуем устранить неисправность в ближайшие дни.'),
      ],
    ),
    reads: /Требуем устранить/,
  },
  {
    ...talk(
      ['Какие задачи сегодня?', say('Сегодня одна задача: помыть кухню, её делает Артём.')],
      [
        'отдай её Лере',
        call([
          'UPDATE_TASK_ASSIGNEES',
          task('Помыть кухню', ({ ref }) => ({ assignee_ids: [ref('Валерия Зотова')], mode: 'replace' })),
        ]),
      ],
      ['спасибо!', say('Пожалуйста!')],
    ),
    rows: { 'Помыть кухню': { people: 'Валерия Зотова', status: 'todo' } },
  },
];

export const DORMITORY_FLOOR: Place = { space: SPACE, requests: REQUESTS, slips: [] };
