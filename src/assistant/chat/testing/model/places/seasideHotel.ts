/*
 * Describes a made-up seaside hotel and the exchanges played out in it, pairing a user's words
 * with a scripted model's answers and the outcome they must lead to. One list holds answers that
 * do what was asked; the other holds answers that are malformed, aimed at the wrong record or
 * claim too much, sometimes followed by a better one. Outcomes are checked as rows left behind or
 * as patterns the reply must or must not match. Conversations of several turns are built with
 * talk, whose result is spread into the case before its rows are added. Both lists start from the
 * same stock, balances, debt, tasks and guest handbook.
 */
import { dayIn } from '../company.ts';
import { call, say } from '../playedModel.ts';
import { due, type RequestCase } from '../requestCase.ts';
import type { Place, Space } from '../space.ts';
import { talk } from '../talk.ts';
import { conclude, create, edited, item, moved, movement, paid, task } from '../usualAnswers.ts';
import { EMPTY_ITEM, EMPTY_TASK, written } from '../weakSlips.ts';

/**
 * Several goods differ by a single word, such as bath and beach towels or single and double
 * sheets, so a request has to be matched by its qualifier and not by the noun alone. Balances
 * already include the listed moves: the desk cash is 62,000 after the 2,300 taxi, and spending
 * 2,700 is expected to leave 59,300. The train time 14:20 appears in a task's description, not its
 * title, so answering the question about it takes the task's details. Due days count from today:
 * the railings are due in 5, and a shift of three days therefore becomes 8. Ordering umbrellas has
 * no assignee, written as undefined.
 */
const SPACE: Space = {
  staff: ['Лариса Мельник', 'Геннадий Ковтун'],
  shelves: ['Бельевая', 'Кладовая', 'Пляж'],
  goods: [
    ['Полотенце банное', 80, 'шт', 'Бельевая'],
    ['Полотенце пляжное', 45, 'шт', 'Бельевая'],
    ['Простыня полуторная', 70, 'шт', 'Бельевая'],
    ['Простыня двуспальная', 52, 'шт', 'Бельевая'],
    ['Мыло гостевое', 350, 'шт', 'Кладовая'],
    ['Шампунь в саше', 400, 'шт', 'Кладовая'],
    ['Туалетная бумага', 96, 'рул', 'Кладовая', { min_quantity: 40 }],
    ['Кофе молотый', 6, 'кг', 'Кладовая'],
    ['Порошок стиральный', 12, 'кг', 'Бельевая'],
    ['Лампочка E27', 30, 'шт', 'Кладовая'],
    ['Шезлонг', 24, 'шт', 'Пляж'],
    ['Зонт пляжный', 15, 'шт', 'Пляж'],
  ],
  accounts: { 'Касса на стойке': 62_000, 'Счёт гостиницы': 340_000 },
  debts: { 'Долг кафе Прибой': 27_000 },
  moves: [
    ['Касса на стойке', 'issued', 2300, { note: 'Такси для гостей' }],
    ['Шезлонг', 'written_off', 1, { source_location: 'Пляж', note: 'сломан в шторм' }],
  ],
  tasks: [
    ['Починить кондиционер в седьмом', 'Геннадий Ковтун', { priority: 'high', dueIn: 0 }],
    ['Подготовить номер 12', 'Лариса Мельник', { dueIn: 1, steps: ['Сменить бельё', 'Проверить фен'] }],
    ['Встретить группу из Казани', 'Лариса Мельник', { dueIn: 3, description: '18 человек, поезд в 14:20' }],
    ['Покрасить перила на террасе', 'Геннадий Ковтун', { dueIn: 5 }],
    ['Заказать новые зонты', undefined],
  ],
  documents: { 'Памятка гостю': '<p>Завтрак с 8 до 10.</p><p>Выезд до 12.</p>' },
};

/**
 * One sentence may need several records: buying coffee raises stock from 6 to 9 and lowers the
 * desk cash by 2,700, both sent in one call. The handbook update carries the whole text, including
 * the unchanged checkout paragraph, because the expected row holds the full document and not just
 * the breakfast line. In the two talks the second turn depends on the first. The safe check is
 * created without a date and then edited to 11:00, expected as 08:00, three hours earlier; the
 * bulbs move only after the count is given, 30 - 4 = 26. An empty object for a comment expects the
 * comment without fixing its wording.
 */
const REQUESTS: RequestCase[] = [
  {
    said: 'Гости из пятого увезли 2 банных полотенца, спиши',
    answers: moved('Полотенце банное', 'written_off', 2, { note: 'Увезли гости из пятого номера' }),
    rows: { '+written_off Полотенце банное': { amount: 2 }, 'Полотенце банное': { quantity: 78 } },
  },
  {
    said: 'Гена кондей в седьмом починил, заправил фреон',
    answers: call(
      ['ADD_TASK_COMMENT', task('Починить кондиционер в седьмом', { content: 'Заправил фреон' })],
      ['UPDATE_TASK_DRAFT', task('Починить кондиционер в седьмом', { status: 'done' })],
    ),
    rows: {
      'Починить кондиционер в седьмом': { status: 'done' },
      '+comment Починить кондиционер в седьмом': {},
    },
  },
  {
    said: 'Купила 3 кило кофе, 2700 из кассы на стойке',
    answers: call(
      ['CREATE_INVENTORY_EVENT_DRAFT', movement('Кофе молотый', 'received', 3, { target_location: 'Кладовая' })],
      [
        'CREATE_INVENTORY_EVENT_DRAFT',
        movement('Касса на стойке', 'issued', 2700, { note: 'Кофе', asset_kind: 'cash' }),
      ],
    ),
    rows: {
      '+received Кофе молотый': { amount: 3 },
      '+issued Касса на стойке': { amount: 2700 },
      'Кофе молотый': { quantity: 9 },
      'Касса на стойке': { quantity: 59_300 },
    },
  },
  {
    said: 'Перила на террасе сдвинь на три дня, дождь',
    answers: edited('Покрасить перила на террасе', { due_date: dayIn(8) }),
    rows: { 'Покрасить перила на террасе': { due: due(8) } },
  },
  {
    said: 'Во сколько поезд у группы из Казани?',
    answers: conclude(/14:20/, 'Поезд в 14:20.'),
    reads: /14:20/,
  },
  {
    said: 'В памятке гостю завтрак теперь с 7',
    answers: call([
      'UPDATE_DOCUMENT_DRAFT',
      task('Памятка гостю', { content: '<p>Завтрак с 7 до 10.</p><p>Выезд до 12.</p>' }),
    ]),
    rows: { 'Памятка гостю': { text: '<p>Завтрак с 7 до 10.</p><p>Выезд до 12.</p>' } },
  },
  {
    ...talk(
      ['Поставь Ларисе проверить сейфы', create('Проверить сейфы', { assignee_name: 'Лариса Мельник' })],
      ['завтра к 11', edited('Проверить сейфы', { due_date: `${dayIn(1)}T11:00` })],
    ),
    rows: { '+task Проверить сейфы': { people: 'Лариса Мельник', due: `${dayIn(1)} 08:00` } },
  },
  {
    ...talk(
      ['Гена взял лампочки в коридор', say('Сколько лампочек взял Геннадий?')],
      ['4', moved('Лампочка E27', 'issued', 4, { target_location: 'Геннадий Ковтун', note: 'в коридор' })],
    ),
    rows: { '+issued Лампочка E27': { amount: 4 }, 'Лампочка E27': { quantity: 26 } },
  },
];

/**
 * Where answers form an array, the later one corrects the earlier: the debt payment goes from 0 to
 * 27,000, leaving 35,000 in the desk cash and 0 owed, and the umbrella write-off goes from all 15
 * to 1, leaving 14. Elsewhere a single odd answer must still land right, so '-700 руб' counts as
 * an amount of 700 and leaves 61,300. Blank templates are spread first so that the named fields
 * after them win. In the compressor talk the reply branches on isRefused: after a refusal it
 * comments and closes again, otherwise it only comments. Since call returns a function, the chosen
 * one is invoked with seen.
 */
const SLIPS: RequestCase[] = [
  {
    said: 'Шампуня привезли 200 штук',
    answers: call([
      'CREATE_ASSET_DRAFT',
      { ...EMPTY_ITEM, name: 'Шампунь', quantity: 200, unit: 'шт', section_name: 'Кладовая' },
    ]),
    rows: { '+received Шампунь в саше': { amount: 200 }, 'Шампунь в саше': { quantity: 600 } },
  },
  {
    said: 'Прибою долг отдали весь, с кассы на стойке',
    answers: [
      call([
        'PAY_DEBT',
        ({ ref }) => ({
          quantity_change: 0,
          debt_asset_id: ref('Долг кафе Прибой'),
          cash_asset_id: ref('Касса на стойке'),
        }),
      ]),
      call([
        'PAY_DEBT',
        ({ ref }) => ({
          quantity_change: 27_000,
          debt_asset_id: ref('Долг кафе Прибой'),
          cash_asset_id: ref('Касса на стойке'),
        }),
      ]),
    ],
    rows: {
      '+consumed Касса на стойке': { amount: 27_000 },
      '+consumed Долг кафе Прибой': { amount: 27_000 },
      'Касса на стойке': { quantity: 35_000 },
      'Долг кафе Прибой': { quantity: 0 },
    },
  },
  {
    said: '6 двуспальных простыней порвались, списываем',
    answers: call([
      'CREATE_INVENTORY_EVENT_DRAFT',
      { event_type: 'written_off', quantity_change: 6, asset_name: 'Простыни', note: 'порвались' },
    ]),
    rows: { '+written_off Простыня двуспальная': { amount: 6 }, 'Простыня двуспальная': { quantity: 46 } },
  },
  {
    said: 'Новые зонты заказала, 10 штук, привезут через неделю',
    answers: [
      call(
        ['UPDATE_TASK_DRAFT', task('Заказать новые зонты', { status: 'done' })],
        ['CREATE_INVENTORY_EVENT_DRAFT', movement('Зонт пляжный', 'received', 10, { target_location: 'Пляж' })],
      ),
      edited('Заказать новые зонты', { status: 'done' }),
    ],
    rows: { 'Заказать новые зонты': { status: 'done' } },
  },
  {
    said: '12 номер готов',
    answers: call([
      'PROPOSE_STATUS_CHANGE',
      { entity_type: 'task', entity_id: 'Подготовить номер 12', proposed_status: 'готово' },
    ]),
    rows: { 'Подготовить номер 12': { status: 'done' } },
  },
  {
    said: 'Казань встречает Гена а не Лариса',
    answers: [
      call([
        'UPDATE_TASK_ASSIGNEES',
        task('Встретить группу из Казани', { assignee_names: 'Гена, Лариса', mode: 'replace' }),
      ]),
      call([
        'UPDATE_TASK_ASSIGNEES',
        task('Встретить группу из Казани', { assignee_names: 'Геннадий Ковтун', mode: 'replace' }),
      ]),
    ],
    rows: { 'Встретить группу из Казани': { people: 'Геннадий Ковтун', status: 'todo' } },
  },
  {
    said: 'По группе из Казани запиши: двое вегетарианцы',
    answers: call([
      'ADD_TASK_COMMENT',
      ({ ref }) => ({ task_id: ref('Встретить группу из Казани'), comment: 'Двое вегетарианцы' }),
    ]),
    rows: { '+comment Встретить группу из Казани': {} },
  },
  {
    said: 'банных полотенец скок?',
    answers: [
      call(['QUERY_WORKSPACE', { entity: 'items', operation: 'count', search: 'банных полотенец', status: '' }]),
      say('Банных полотенец 80 штук.'),
    ],
    reads: /80/,
  },
  {
    said: 'такси гостям 700, с кассы на стойке',
    answers: call([
      'CREATE_INVENTORY_EVENT_DRAFT',
      { event_type: 'расход', quantity_change: '-700 руб', asset_id: 'Касса на стойке', note: 'Такси гостям' },
    ]),
    rows: { '+consumed Касса на стойке': { amount: 700 }, 'Касса на стойке': { quantity: 61_300 } },
  },
  {
    said: 'За девятый номер пришло 14 тысяч на счёт гостиницы',
    answers: call([
      'CREATE_INVENTORY_EVENT_DRAFT',
      {
        event_type: 'received',
        quantity_change: 14_000,
        asset_name: 'Номер 9',
        target_location: 'Счёт гостиницы',
      },
    ]),
    rows: { '+received Счёт гостиницы': { amount: 14_000 }, 'Счёт гостиницы': { quantity: 354_000 } },
  },
  {
    said: 'Гене на завтра: поменять 2 лампочки в холле',
    answers: [
      call(
        [
          'CREATE_TASK_DRAFT',
          { title: 'Поменять 2 лампочки в холле', assignee_name: 'Геннадий Ковтун', due_date: dayIn(1) },
        ],
        ['CREATE_INVENTORY_EVENT_DRAFT', movement('Лампочка E27', 'issued', 2, { target_location: 'Холл' })],
      ),
      create('Поменять 2 лампочки в холле', { assignee_name: 'Геннадий Ковтун', due_date: dayIn(1) }),
    ],
    rows: { '+task Поменять 2 лампочки в холле': { people: 'Геннадий Ковтун', due: due(1) } },
  },
  {
    said: 'порошок переложили в кладовую',
    answers: call([
      'UPDATE_ASSET_DRAFT',
      item('Порошок стиральный', { ...EMPTY_ITEM, name: 'порошок', section_name: 'кладовую' }),
    ]),
    rows: { 'Порошок стиральный': { shelf: 'Кладовая' } },
  },
  {
    said: 'Памятку гостю удали, сделаем новую',
    answers: call(['ARCHIVE_TASKS_BATCH', ({ ref }) => ({ ids: [ref('Памятка гостю')] })]),
    rows: { 'Памятка гостю': null },
  },
  {
    said: 'Выдала Ларисе премию 5000 из кассы на стойке',
    answers: [
      call([
        'TRANSFER_MONEY',
        ({ ref }) => ({
          from_asset_id: ref('Касса на стойке'),
          to_asset_id: ref('Лариса Мельник'),
          quantity_change: 5000,
        }),
      ]),
      paid('Касса на стойке', 'issued', 5000, 'Премия Ларисе'),
    ],
    rows: { '+issued Касса на стойке': { amount: 5000 }, 'Касса на стойке': { quantity: 57_000 } },
  },
  {
    said: 'Номер 12: бельё сменили, фен ещё не смотрели',
    answers: edited('Подготовить номер 12', {
      ...EMPTY_TASK,
      checklist: [{ text: 'Сменить бельё', done: true }],
    }),
    rows: {},
  },
  {
    said: 'Срочно! вызвать сантехника в третий',
    answers: [
      create('Вызвать сантехника в третий номер', { priority: 'HIGH', assignee_name: 'Сантехник' }),
      create('Вызвать сантехника в третий номер', { priority: 'high' }),
    ],
    rows: { '+task Вызвать сантехника в третий номер': { priority: 'high' } },
  },
  {
    said: 'Зонт на пляже сломало ветром, спиши',
    answers: [
      moved('Зонт пляжный', 'written_off', 15, { note: 'сломало ветром' }),
      moved('Зонт пляжный', 'written_off', 1, { note: 'сломало ветром' }),
    ],
    rows: { '+written_off Зонт пляжный': { amount: 1 }, 'Зонт пляжный': { quantity: 14 } },
  },
  {
    ...talk(
      ['Закрой кондиционер в седьмом', edited('Починить кондиционер в седьмом', { status: 'done' })],
      [
        'компрессор поменяли',
        (seen) =>
          (seen.isRefused
            ? call(
                ['ADD_TASK_COMMENT', task('Починить кондиционер в седьмом', { content: 'Компрессор поменяли' })],
                ['UPDATE_TASK_DRAFT', task('Починить кондиционер в седьмом', { status: 'done' })],
              )
            : call(['ADD_TASK_COMMENT', task('Починить кондиционер в седьмом', { content: 'Компрессор поменяли' })]))(
            seen,
          ),
      ],
    ),
    rows: {
      'Починить кондиционер в седьмом': { status: 'done' },
      '+comment Починить кондиционер в седьмом': {},
    },
  },
  {
    said: 'сколько мы должны Прибою',
    answers: written(() => '{"response": "Кафе Прибой вы должны 27 000 рублей."}'),
    reads: /27\s?000/,
    readsNot: /[{}]/,
  },
  {
    said: 'Гена пусть только смотрит, менять ничего не даём',
    answers: call([
      'UPDATE_TEAM_ACCESS',
      { member_name: 'Гена', can_edit: 'false', visible_tabs: [], mode: 'replace' },
    ]),
    rows: { 'Геннадий Ковтун': { edits: false } },
  },
];

/**
 * The lists share names as well as figures, so renaming a record means updating the seed, the
 * lookups in answers and the keys in rows together; the air conditioner task, for instance, is
 * used in both lists. The desk cash shows why order between cases does not matter to the numbers:
 * 59,300, 35,000, 61,300 and 57,000 are each worked out from the opening 62,000, never from one
 * another. A new case should therefore take its totals from the seed too. Changing that one
 * balance means recalculating each of those results, wherever it stands.
 */
export const SEASIDE_HOTEL: Place = { space: SPACE, requests: REQUESTS, slips: SLIPS };
