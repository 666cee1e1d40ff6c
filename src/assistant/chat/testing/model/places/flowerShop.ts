/*
 * Builds a made-up flower shop for exercising the chat assistant: a starting workspace and two
 * lists of phrases a user might type. A phrase comes with the scripted replies the played model
 * gives, and with the rows or reply text expected once they have been handled. Scripted replies
 * look up records through ref by their visible name, so the names in the workspace, the replies
 * and the expectations must stay identical. Expected balances are worked out by hand from the
 * starting numbers, and relative dates go through the same day helpers on both sides, so the cases
 * do not depend on a fixed calendar day.
 */
import { dayIn } from '../company.ts';
import { call, say } from '../playedModel.ts';
import { daysTo, due, FRIDAY, type RequestCase, spokenDay, THURSDAY, TUESDAY, WEDNESDAY } from '../requestCase.ts';
import type { Place, Space } from '../space.ts';
import { item, money, movement, task } from '../usualAnswers.ts';
import { EMPTY_TASK, written } from '../weakSlips.ts';

/**
 * Starting state that the expected numbers below are calculated from. A good is written as name,
 * quantity, unit, shelf and optional extras. The listed moves are already included in the
 * balances: 12 tulips were written off, yet writing off 20 more is expected to leave 180, which is
 * 200 - 20. The two cash receipts matter on their own, since 4200 + 1900 gives the 6 100 that the
 * question about today's takings must report. The task with dueIn -3 is the overdue one, and its
 * assignee, absent from staff, is the person speaking in the requests.
 */
const SPACE: Space = {
  staff: ['Вера Лисина', 'Роман Дьяков'],
  shelves: ['Холодная витрина', 'Подсобка', 'Зал'],
  goods: [
    ['Розы красные', 120, 'шт', 'Холодная витрина', { min_quantity: 50 }],
    ['Тюльпаны', 200, 'шт', 'Холодная витрина'],
    ['Лента атласная', 30, 'м', 'Подсобка'],
    ['Горшок керамический', 14, 'шт', 'Зал'],
    ['Грунт', 18, 'кг', 'Подсобка'],
    ['Ваза высокая', 6, 'шт', 'Зал'],
    ['Секатор', 3, 'шт', 'Подсобка', { category: 'tool' }],
  ],
  accounts: { Касса: 21_000, 'Карта магазина': 66_000 },
  debts: { 'Долг за аренду': 55_000 },
  moves: [
    ['Касса', 'received', 4200, { note: 'Букеты' }],
    ['Касса', 'received', 1900, { note: 'Вазы' }],
    ['Тюльпаны', 'written_off', 12, { source_location: 'Холодная витрина', note: 'завяли' }],
  ],
  tasks: [
    ['Собрать свадебный букет', 'Вера Лисина', { priority: 'high', dueIn: 2 }],
    ['Оформить витрину', 'Роман Дьяков', { dueIn: 11 }],
    ['Заказать упаковку'],
    ['Починить кондиционер', 'Анна Крылова', { dueIn: -3 }],
  ],
  documents: { 'Прайс букетов': '<p>Букет из 15 роз: 2 900</p>' },
};

/**
 * Tool name shared by the stock and money movements in this place. The amount is given as a
 * positive number and the event type carries the direction: issued 15 takes the roses from 120 to
 * 105, while received 100 takes them to 220. Money goes through the same tool, so a refund of 900
 * from the cash box lowers it from 21 000 to 20 100. Paying a debt normally has its own tool, and
 * the slip that sends a debt through this one depends on that difference.
 */
const MOVE = 'CREATE_INVENTORY_EVENT_DRAFT';

/**
 * Cases where the scripted reply already fits the phrase. In rows, a key starting with a plus
 * stands for a new record, such as a movement of that type or a task, and a bare name stands for a
 * record from the starting state. Cases do not build on each other: taking a secateur home leaves
 * 2, and the next case, returning one, expects 4, both counted from 3. A stock count or a change
 * of shelf edits the good itself, while a sale or delivery is a movement, so counting 12 pots
 * expects just the new quantity.
 */
const REQUESTS: RequestCase[] = [
  {
    said: 'Продали 15 роз',
    answers: call([MOVE, movement('Розы красные', 'issued', 15)]),
    rows: { '+issued Розы красные': { amount: 15 }, 'Розы красные': { quantity: 105 } },
  },
  {
    said: 'Завяло 20 тюльпанов',
    answers: call([MOVE, movement('Тюльпаны', 'written_off', 20, { note: 'завяли' })]),
    rows: { '+written_off Тюльпаны': { amount: 20 }, Тюльпаны: { quantity: 180 } },
  },
  {
    said: 'Приехали розы, сотня красных',
    answers: call([MOVE, movement('Розы красные', 'received', 100)]),
    rows: { '+received Розы красные': { amount: 100 }, 'Розы красные': { quantity: 220 } },
  },
  {
    said: 'Витриной займётся Вера, к четвергу',
    answers: call([
      'UPDATE_TASK_DRAFT',
      task('Оформить витрину', { assignee_name: 'Вера Лисина', due_date: dayIn(daysTo(THURSDAY)) }),
    ]),
    rows: { 'Оформить витрину': { people: 'Вера Лисина', due: due(daysTo(THURSDAY)), status: 'todo' } },
  },
  {
    said: 'Перенеси букет на день раньше',
    answers: call(['UPDATE_TASK_DRAFT', task('Собрать свадебный букет', { due_date: dayIn(1) })]),
    rows: { 'Собрать свадебный букет': { due: due(1) } },
  },
  {
    said: 'Хватит сегодняшней выручки на ленты за 7000?',
    answers: [
      call([
        'QUERY_WORKSPACE',
        ({ ref }) => ({ entity: 'inventory_events', operation: 'sum', event_type: 'received', asset_id: ref('Касса') }),
      ]),
      ({ text }) => say(/6[\s,]?100/.test(text) ? 'Нет, сегодня пришло 6 100.' : 'Не вижу.')({ text } as never),
    ],
    reads: /сегодня пришло 6 100/,
  },
  {
    said: 'За аренду отдали 20 тысяч с карты магазина',
    answers: call([
      'PAY_DEBT',
      ({ ref }) => ({
        quantity_change: 20_000,
        debt_asset_id: ref('Долг за аренду'),
        cash_asset_id: ref('Карта магазина'),
      }),
    ]),
    rows: {
      '+consumed Карта магазина': { amount: 20_000 },
      '+consumed Долг за аренду': { amount: 20_000 },
      'Карта магазина': { quantity: 46_000 },
      'Долг за аренду': { quantity: 35_000 },
    },
  },
  {
    said: 'Пять ваз поставили в подсобку, теперь все там',
    answers: call(['UPDATE_ASSET_DRAFT', item('Ваза высокая', { section_name: 'Подсобка' })]),
    rows: { 'Ваза высокая': { shelf: 'Подсобка' } },
  },
  {
    said: 'Кто оформляет витрину?',
    // The reply is chosen from the text the model is given, so the case passes only if that text
    // really links the task to its assignee. The dot in the pattern does not match a line break,
    // which means title and name have to stand on one line in that order. Otherwise the fallback
    // sentence is said, and as it lacks the name, the reads check fails. The function made by say
    // is called at once with text alone, without the ref or speaker other replies use, hence the
    // cast.
    answers: ({ text }) =>
      say(/Оформить витрину.*Роман Дьяков/.test(text) ? 'Витрину оформляет Роман.' : 'Не вижу.')({ text } as never),
    reads: /Роман/,
  },
  {
    said: 'Кондиционер починили ещё вчера',
    answers: call(['UPDATE_TASK_DRAFT', task('Починить кондиционер', { status: 'done' })]),
    rows: { 'Починить кондиционер': { status: 'done' } },
  },
  {
    said: 'Ромка взял секатор домой',
    answers: call([MOVE, movement('Секатор', 'issued', 1, { target_location: 'Роман Дьяков' })]),
    rows: { '+issued Секатор': { amount: 1, to: 'Роман Дьяков' }, Секатор: { quantity: 2 } },
  },
  {
    said: 'Роман вернул секатор',
    answers: call([MOVE, movement('Секатор', 'received', 1, { source_location: 'Роман Дьяков' })]),
    rows: { '+received Секатор': { amount: 1 }, Секатор: { quantity: 4 } },
  },
  {
    said: 'Упаковку заказала, ждём в среду. Поставь мне её встретить',
    answers: call(
      ['UPDATE_TASK_DRAFT', task('Заказать упаковку', { status: 'done' })],
      [
        'CREATE_TASK_DRAFT',
        ({ speaker }) => ({ title: 'Встретить упаковку', due_date: dayIn(daysTo(WEDNESDAY)), assignee_name: speaker }),
      ],
    ),
    rows: {
      'Заказать упаковку': { status: 'done' },
      '+task Встретить упаковку': { people: 'Анна Крылова', due: due(daysTo(WEDNESDAY)) },
    },
  },
  {
    said: 'Накануне пятницы напомни мне снять кассу',
    answers: call([
      'CREATE_TASK_DRAFT',
      ({ speaker }) => ({ title: 'Снять кассу', due_date: dayIn(daysTo(FRIDAY) - 1), assignee_name: speaker }),
    ]),
    rows: { '+task Снять кассу': { people: 'Анна Крылова', due: due(daysTo(FRIDAY) - 1) } },
  },
  {
    said: 'Забрали у поставщика 50 тюльпанов',
    answers: call([MOVE, movement('Тюльпаны', 'received', 50)]),
    rows: { '+received Тюльпаны': { amount: 50 }, Тюльпаны: { quantity: 250 } },
  },
  {
    said: 'Увези на свадьбу 40 роз и 10 метров ленты',
    answers: call(
      [MOVE, movement('Розы красные', 'issued', 40, { target_location: 'Свадьба' })],
      [MOVE, movement('Лента атласная', 'issued', 10, { target_location: 'Свадьба' })],
    ),
    rows: {
      '+issued Розы красные': { amount: 40 },
      '+issued Лента атласная': { amount: 10 },
      'Розы красные': { quantity: 80 },
      'Лента атласная': { quantity: 20 },
    },
  },
  {
    said: 'Клиент вернул вазу, отдали ему 900 из кассы',
    answers: call(
      [MOVE, movement('Ваза высокая', 'received', 1)],
      [MOVE, money('Касса', 'issued', 900, 'Возврат за вазу')],
    ),
    rows: {
      '+received Ваза высокая': { amount: 1 },
      '+issued Касса': { amount: 900 },
      'Ваза высокая': { quantity: 7 },
      Касса: { quantity: 20_100 },
    },
  },
  {
    said: 'Купили грунта 10 кг за 1200 с карты',
    answers: call(
      [MOVE, movement('Грунт', 'received', 10)],
      [MOVE, money('Карта магазина', 'issued', 1200, '[Статья: Закупка] Грунт')],
    ),
    rows: {
      '+received Грунт': { amount: 10 },
      '+issued Карта магазина': { amount: 1200 },
      Грунт: { quantity: 28 },
      'Карта магазина': { quantity: 64_800 },
    },
  },
  {
    said: 'Горшков по факту 12',
    answers: call(['UPDATE_ASSET_DRAFT', item('Горшок керамический', { quantity: 12 })]),
    rows: { 'Горшок керамический': { quantity: 12 } },
  },
  {
    said: 'Добавь к букету заметку: без лилий',
    answers: call(['UPDATE_TASK_DRAFT', task('Собрать свадебный букет', { description: 'Без лилий' })]),
    rows: { 'Собрать свадебный букет': { text: 'Без лилий' } },
  },
];

/**
 * Cases where the model's reply is flawed but the expectation still follows what the person said.
 * A delivery of 60 tulips arrives as issued and must end as received, 200 + 60 = 260. A sale of 3
 * pots arrives as a new quantity of 11 and must still leave an issued movement of 3. Tomorrow at
 * 8:00 is expected as 05:00, three hours earlier than spoken. There is a single scripted reply per
 * case, so the result has to come from that one. Where the phrase leaves something open, rows is
 * empty and reads expects a question back.
 */
const SLIPS: RequestCase[] = [
  {
    said: 'Витрину перенеси на вторник',
    answers: call(['UPDATE_TASK_DRAFT', ({ ref }) => ({ id: ref('Оформить витрину'), due_date: 'вторник' })]),
    rows: { 'Оформить витрину': { due: due(daysTo(TUESDAY)) } },
  },
  {
    said: 'Отложи заказ упаковки',
    answers: call(['CREATE_TASK_DRAFT', { title: 'Отложить заказ упаковки', priority: 'medium' }]),
    rows: { 'Заказать упаковку': { status: 'blocked' } },
  },
  {
    said: 'Внесли за аренду 10 000 с карты',
    answers: call([
      MOVE,
      ({ ref }) => ({ event_type: 'received', quantity_change: 10_000, asset_id: ref('Долг за аренду') }),
    ]),
    rows: {
      '+consumed Карта магазина': { amount: 10_000 },
      '+consumed Долг за аренду': { amount: 10_000 },
      'Карта магазина': { quantity: 56_000 },
      'Долг за аренду': { quantity: 45_000 },
    },
  },
  {
    said: 'Кондиционер сделали',
    answers: call(['UPDATE_TASK', ({ ref }) => ({ taskId: ref('Починить кондиционер'), newStatus: 'Finished' })]),
    rows: { 'Починить кондиционер': { status: 'done' } },
  },
  {
    said: 'Привезли 60 тюльпанов',
    answers: call([MOVE, ({ ref }) => ({ event_type: 'issued', quantity_change: 60, asset_id: ref('Тюльпаны') })]),
    rows: { '+received Тюльпаны': { amount: 60 }, Тюльпаны: { quantity: 260 } },
  },
  {
    said: 'Продали 3 горшка',
    answers: call(['UPDATE_ASSET_DRAFT', ({ ref }) => ({ id: ref('Горшок керамический'), quantity: 11 })]),
    rows: { '+issued Горшок керамический': { amount: 3 }, 'Горшок керамический': { quantity: 11 } },
  },
  {
    said: 'Вере завтра к 8 утра принять поставку',
    answers: call([
      'CREATE_TASK_DRAFT',
      { title: 'Принять поставку', assignee_name: 'Вера', due_date: 'завтра в 8:00' },
    ]),
    rows: { '+task Принять поставку': { people: 'Вера Лисина', due: `${dayIn(1)} 05:00` } },
  },
  {
    said: 'Срочно закажи ленту, поставь задачу Роману',
    answers: call([
      'CREATE_TASK_DRAFT',
      { ...EMPTY_TASK, title: 'Заказать ленту', assignee_name: 'Роман', priority: 'URGENT', status: 'open' },
    ]),
    rows: { '+task Заказать ленту': { people: 'Роман Дьяков', priority: 'high' } },
  },
  {
    said: 'Выкинули две вазы, треснули',
    answers: call([
      MOVE,
      ({ ref }) => ({ event_type: 'issued', quantity_change: 2, asset_id: ref('Ваза высокая'), note: 'треснули' }),
    ]),
    rows: { '+written_off Ваза высокая': { amount: 2 }, 'Ваза высокая': { quantity: 4 } },
  },
  {
    said: 'Каждый месяц платить за аренду, напоминай мне',
    answers: call([
      'CREATE_TASK_DRAFT',
      ({ speaker }) => ({
        title: 'Заплатить за аренду',
        assignee: speaker,
        repeat_rule: { frequency: 'каждый месяц' },
      }),
    ]),
    reads: /С какого дня/,
    rows: {},
  },
  {
    said: 'Какие задачи просрочены?',
    answers: call([
      'QUERY_WORKSPACE',
      {
        entity: 'tasks',
        operation: 'list',
        date_field: 'due_date',
        to: `${dayIn(0)}T00:00:00`,
        exclude_statuses: ['completed'],
      },
    ]),
    reads: /Починить кондиционер/,
    readsNot: /Оформить витрину/,
  },
  {
    said: 'Купить мишуру, поставь на завтра',
    answers: written(() => '```python\nprint(CREATE_TASK_DRAFT(title="Купить мишуру", due_date="tomorrow"))\n```'),
    rows: { '+task Купить мишуру': { due: due(1) } },
  },
  {
    said: 'Задача на пятницу: сдать кассу',
    answers: call(['CREATE_TASK_DRAFT', { title: 'Сдать кассу', due_date: `${dayIn(daysTo(FRIDAY) - 1)}T00:00:00Z` }]),
    rows: { '+task Сдать кассу': { due: due(daysTo(FRIDAY)) } },
  },
  {
    said: `Роману отчёт к ${spokenDay(20)}`,
    answers: call([
      'CREATE_TASK_DRAFT',
      { title: 'Подготовить отчёт', assignee_name: 'Роман Дьяков', due_date: dayIn(20).replace(/^\d{4}/, '2023') },
    ]),
    rows: { '+task Подготовить отчёт': { people: 'Роман Дьяков', due: due(20) } },
  },
  {
    said: 'Букет пока в стадии обсуждения',
    answers: call([
      'UPDATE_TASK_DRAFT',
      ({ ref }) => ({ id: ref('Собрать свадебный букет'), status: 'in discussion' }),
    ]),
    reads: /\?/,
    readsNot: /Не удалось подготовить/,
    rows: {},
  },
  {
    said: 'Переведи 5 тысяч из кассы на карту магазина',
    answers: call(['TRANSFER_MONEY', { from: 'Касса', to: 'Карта магазина', amount: '5 тысяч' }]),
    rows: {
      '+consumed Касса': { amount: 5000 },
      '+received Карта магазина': { amount: 5000 },
      Касса: { quantity: 16_000 },
      'Карта магазина': { quantity: 71_000 },
    },
  },
  {
    said: 'Ещё 3 секатора купили',
    answers: call(['CREATE_ASSET_DRAFT', { name: 'Секаторы', quantity: 3, unit: 'штук', category: 'Инструмент' }]),
    rows: { '+received Секатор': { amount: 3 }, Секатор: { quantity: 6 } },
  },
  {
    said: 'Сколько роз списали за неделю?',
    answers: call([
      'QUERY_WORKSPACE',
      { entity: 'movements', operation: 'total', event_type: 'write_off', asset_name: 'тюльпаны' },
    ]),
    reads: /12/,
  },
  {
    said: 'Витрину веди ты, то есть я сама',
    answers: call([
      'UPDATE_TASK_ASSIGNEES',
      ({ ref, speaker }) => ({ id: ref('Оформить витрину'), assignee_names: [speaker], mode: 'заменить' }),
    ]),
    rows: { 'Оформить витрину': { people: 'Анна Крылова', status: 'todo' } },
  },
  {
    said: 'Убери срок у витрины',
    answers: call([
      'UPDATE_TASK_DRAFT',
      ({ ref }) => ({ id: ref('Оформить витрину'), due_date: null, clear: 'due_date' }),
    ]),
    rows: { 'Оформить витрину': { due: null } },
  },
];

/**
 * Joins the workspace with both lists, which share the same starting state. Changing a starting
 * quantity therefore means recalculating expectations in both: the 200 tulips stand behind 180 and
 * 250 in the ordinary requests and behind 260 in the slips. Renaming a good or task is just as
 * wide, because the name is repeated in ref lookups, row keys and some reply patterns. The cash
 * box and the shop card feed several cases too, for example 66 000 becomes 46 000, 64 800, 56 000
 * or 71 000 depending on the request.
 */
export const FLOWER_SHOP: Place = { space: SPACE, requests: REQUESTS, slips: SLIPS };
