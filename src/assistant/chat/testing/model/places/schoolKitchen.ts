/*
 * Describes a made-up school canteen and the exchanges played out in it: what a user says, what a
 * scripted model answers, and what must hold afterwards. A case is judged by the rows it should
 * leave, by a pattern its reply must match, or by both. The starting stock, money and tasks feed
 * both case lists, so expected totals are sums over those figures. Answers that need a record's id
 * are functions given ref, since the id is looked up when the answer is played, while dates
 * outside such functions are computed as the module loads.
 */
import { dayIn } from '../company.ts';
import { call, say } from '../playedModel.ts';
import { daysTo, due, MONDAY, type RequestCase, THURSDAY } from '../requestCase.ts';
import type { Place, Space } from '../space.ts';
import { conclude, create, item, moved, movement, paid, task } from '../usualAnswers.ts';
import { written } from '../weakSlips.ts';

/**
 * Quantities are the stock after the listed moves, not before them: milk stands at 40 with 5
 * litres already written off, and a delivery of 60 is expected to give 100, not 95. Milk is also
 * the one item with a minimum, and 40 is below its 50, which the shortage question depends on. Due
 * days count from today, so 0 is today and 1 is tomorrow. The crockery recount has no assignee and
 * no due day.
 */
const SPACE: Space = {
  staff: ['Нина Зуева', 'Галина Титова'],
  shelves: ['Продуктовый склад', 'Холодильная камера', 'Посудная'],
  goods: [
    ['Гречка', 50, 'кг', 'Продуктовый склад'],
    ['Рис', 35, 'кг', 'Продуктовый склад'],
    ['Картофель', 100, 'кг', 'Продуктовый склад'],
    ['Молоко', 40, 'л', 'Холодильная камера', { min_quantity: 50 }],
    ['Курица', 25, 'кг', 'Холодильная камера'],
    ['Тарелки', 200, 'шт', 'Посудная'],
    ['Стаканы', 180, 'шт', 'Посудная'],
  ],
  accounts: { 'Касса столовой': 15_000, 'Питание учеников': 120_000 },
  debts: {},
  moves: [['Молоко', 'written_off', 5, { source_location: 'Холодильная камера', note: 'скисло' }]],
  tasks: [
    ['Составить меню на неделю', 'Галина Титова', { dueIn: 10 }],
    ['Сдать пробы в лабораторию', 'Нина Зуева', { priority: 'high', dueIn: 1 }],
    ['Пересчитать посуду'],
    ['Подать заявку на овощи', 'Анна Крылова', { dueIn: 0 }],
  ],
  documents: { 'Меню на неделю': '<p>Понедельник: гречка с курицей</p>' },
};

/**
 * Every case counts from the opening figures, not from the case before it. The question about open
 * tasks expects 4, the full seeded list, although an earlier case closes one and others add more;
 * the (?!\d) stops 40 or 41 from passing. Keys starting with a plus describe something newly
 * recorded, such as a movement, comment or task, and bare names describe the state of an existing
 * record: 8 kg issued from 50 leaves 42. The fridge check is set for 08:00 and expected as 05:00,
 * so stored times run three hours behind the spoken ones.
 */
const REQUESTS: RequestCase[] = [
  {
    said: 'Молочка приехала, 60 литров молока',
    answers: moved('Молоко', 'received', 60, { target_location: 'Холодильная камера' }),
    rows: { '+received Молоко': { amount: 60 }, Молоко: { quantity: 100 } },
  },
  {
    said: 'На обед ушло 8 кг гречки и 12 кг курицы',
    answers: call(
      ['CREATE_INVENTORY_EVENT_DRAFT', movement('Гречка', 'issued', 8, { note: 'обед' })],
      ['CREATE_INVENTORY_EVENT_DRAFT', movement('Курица', 'issued', 12, { note: 'обед' })],
    ),
    rows: {
      '+issued Гречка': { amount: 8 },
      '+issued Курица': { amount: 12 },
      Гречка: { quantity: 42 },
      Курица: { quantity: 13 },
    },
  },
  {
    said: 'Дети разбили 6 тарелок',
    answers: moved('Тарелки', 'written_off', 6, { note: 'разбиты' }),
    rows: { '+written_off Тарелки': { amount: 6 }, Тарелки: { quantity: 194 } },
  },
  {
    said: 'Меню пусть составит Нина вместо Галины',
    answers: call([
      'UPDATE_TASK_ASSIGNEES',
      task('Составить меню на неделю', { assignee_names: 'Нина Зуева', mode: 'replace' }),
    ]),
    rows: { 'Составить меню на неделю': { people: 'Нина Зуева', status: 'todo' } },
  },
  {
    said: 'Пробы сдали, всё чисто, закрывай',
    answers: call(
      ['ADD_TASK_COMMENT', task('Сдать пробы в лабораторию', { content: 'Пробы сданы, всё чисто' })],
      ['UPDATE_TASK_DRAFT', task('Сдать пробы в лабораторию', { status: 'done' })],
    ),
    rows: {
      '+comment Сдать пробы в лабораторию': { text: 'Пробы сданы, всё чисто' },
      'Сдать пробы в лабораторию': { status: 'done' },
    },
  },
  {
    said: 'Картошку перевесили: 70 кг',
    answers: call(['UPDATE_ASSET_DRAFT', item('Картофель', { quantity: 70 })]),
    rows: { Картофель: { quantity: 70 } },
  },
  {
    said: 'К понедельнику закупить 20 кило риса, поставь Галине',
    answers: create('Закупить 20 кг риса', { assignee_name: 'Галина Титова', due_date: dayIn(daysTo(MONDAY)) }),
    rows: { '+task Закупить 20 кг риса': { people: 'Галина Титова', due: due(daysTo(MONDAY)) } },
  },
  {
    said: 'Каждое утро в восемь мне проверять холодильники, начиная с завтра',
    answers: call([
      'CREATE_TASK_DRAFT',
      ({ speaker }) => ({
        title: 'Проверить холодильники',
        due_date: `${dayIn(1)}T08:00`,
        assignee_name: speaker,
        repeat_rule: { frequency: 'daily', interval: 1 },
      }),
    ]),
    rows: { '+task Проверить холодильники': { people: 'Анна Крылова', due: `${dayIn(1)} 05:00`, repeat: 'daily' } },
  },
  {
    said: 'Сколько дел ещё не закрыто?',
    answers: call(['QUERY_WORKSPACE', { entity: 'tasks', operation: 'count', exclude_statuses: ['done'] }]),
    reads: /: 4(?!\d)/,
  },
  {
    said: 'Каких продуктов меньше, чем положено?',
    answers: [
      call(['QUERY_WORKSPACE', { entity: 'assets', operation: 'list', domain: 'stock' }]),
      conclude(/Молоко.*40.*50/, 'Молока 40 литров, а положено 50.'),
    ],
    reads: /а положено 50/,
  },
  {
    said: 'Из питания учеников 5000 ушло на овощи',
    answers: paid('Питание учеников', 'issued', 5000, '[Статья: Продукты] Овощи'),
    rows: { '+issued Питание учеников': { amount: 5000 }, 'Питание учеников': { quantity: 115_000 } },
  },
  {
    said: 'Стаканы теперь стоят на продуктовом складе',
    answers: call(['UPDATE_ASSET_DRAFT', item('Стаканы', { section_name: 'Продуктовый склад' })]),
    rows: { Стаканы: { shelf: 'Продуктовый склад' } },
  },
];

/**
 * Here the played answer strays from the request, and the rows state what the user meant. Rice is
 * sent as a new item, yet the expected result is a receipt on the existing one: 35 + 20 = 55. The
 * menu date is sent one day past Thursday, yet Thursday is expected. For the weekly scales check
 * no row is listed; the reply has to ask for the first day. An array holds successive answers: for
 * the chicken, the model first merely claims the receipt, then makes the call that takes 25 to 40.
 */
const SLIPS: RequestCase[] = [
  {
    said: 'Купили 20 кг риса',
    answers: call(['CREATE_ASSET_DRAFT', { name: 'Рис', quantity: 20, unit: 'кг', category: 'Продукты' }]),
    rows: { '+received Рис': { amount: 20 }, Рис: { quantity: 55 } },
  },
  {
    said: 'Заявку на овощи подали',
    answers: call([
      'PROPOSE_STATUS_CHANGE',
      ({ ref }) => ({
        entity_type: 'Task',
        entity_id: ref('Подать заявку на овощи'),
        proposed_status: 'выполнено',
      }),
    ]),
    rows: { 'Подать заявку на овощи': { status: 'done' } },
  },
  {
    said: 'Меню нужно к четвергу',
    answers: call([
      'UPDATE_TASK_DRAFT',
      // Small models count weekdays badly.
      ({ ref }) => ({ id: ref('Составить меню на неделю'), due_date: dayIn(daysTo(THURSDAY) + 1) }),
    ]),
    rows: { 'Составить меню на неделю': { due: due(daysTo(THURSDAY)) } },
  },
  {
    said: 'Поставь Нине задачу: генеральная уборка — плиты, полы, окна',
    answers: call([
      'CREATE_TASK_DRAFT',
      { title: 'Генеральная уборка', assignee: 'Нина', checklist: '- Плиты\n- Полы\n- Окна' },
    ]),
    rows: { '+task Генеральная уборка': { people: 'Нина Зуева', steps: ['Плиты', 'Полы', 'Окна'] } },
  },
  {
    said: 'Каждую неделю проверять весы, поставь задачу',
    answers: call(['CREATE_TASK_DRAFT', { title: 'Проверить весы', repeat_rule: 'weekly' }]),
    // Nobody has said when it begins.
    reads: /С какого дня/,
    rows: {},
  },
  {
    said: 'Молоко скисло или списали?',
    answers: say('5 литров молока списано сегодня: скисло.'),
    reads: /молока списано сегодня/,
  },
  {
    said: 'Со склада ушло 10 кг картошки',
    answers: call([
      'CREATE_INVENTORY_EVENT_DRAFT',
      { event_type: 'issue', quantity_change: 10, asset_name: 'картошка', source_location: 'склад' },
    ]),
    rows: { '+issued Картофель': { amount: 10 }, Картофель: { quantity: 90 } },
  },
  {
    said: 'Запиши поставку: 15 кг курицы',
    answers: [
      say('Записала приход: 15 кг курицы.'),
      call([
        'CREATE_INVENTORY_EVENT_DRAFT',
        ({ ref }) => ({ event_type: 'received', quantity_change: 15, asset_id: ref('Курица') }),
      ]),
    ],
    rows: { '+received Курица': { amount: 15 }, Курица: { quantity: 40 } },
  },
  {
    said: 'Галину убери из правки, пусть только смотрит',
    answers: call(['UPDATE_TEAM_ACCESS', { member_name: 'Галина', can_edit: 'false', visible_tabs: [], mode: '' }]),
    rows: { 'Галина Титова': { edits: false } },
  },
  {
    said: 'Пересчёт посуды начни завтра',
    answers: written(
      ({ ref }) =>
        `{'tool': 'UPDATE_TASK_DRAFT', 'args': {'id': '${ref('Пересчитать посуду')}', 'due_date': '${dayIn(1)}', 'assignee_name': None}}`,
    ),
    rows: { 'Пересчитать посуду': { due: due(1) } },
  },
];

/**
 * Both lists lean on the same seeded names and numbers, so a change to the space has to be carried
 * into each of them. Chicken at 25, for example, stands behind 13 in one list and 40 in the other,
 * and the menu task's title is a lookup key in both.
 */
export const SCHOOL_KITCHEN: Place = { space: SPACE, requests: REQUESTS, slips: SLIPS };
