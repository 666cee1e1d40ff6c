/*
 * Describes a bakery workspace and the conversations played against it, as plain data exported as
 * one Place. SPACE gives the opening stock, money, debts, tasks and documents. Each case then
 * pairs what the user says with the played model's answers, and with the outcome as changed rows,
 * as text the reply must contain, or both. REQUESTS holds answers that already fit the workspace,
 * while SLIPS holds malformed or misdirected ones whose expected outcome is still what the user
 * meant. Each case counts from the opening figures, not from the case before it: yeast starts at 6
 * both where it ends at 5 and where it ends at 7.5.
 */
import { dayIn } from '../company.ts';
import { call } from '../playedModel.ts';
import { daysTo, due, FRIDAY, type RequestCase, WEDNESDAY } from '../requestCase.ts';
import type { Place, Space } from '../space.ts';
import { conclude, create, edited, moved, paid, task } from '../usualAnswers.ts';
import { EMPTY_TASK, written } from '../weakSlips.ts';

/**
 * Goods are listed as name, quantity, unit and shelf, with optional extras last. The quantities
 * are balances that already include the entries in moves: sugar is 25 although 5 kg were issued,
 * and writing off 2 later gives 23, not 18. dueIn counts days from today, so -1 is overdue and 0
 * is due today. Names act as keys for the ref, task and rows lookups below, so renaming an item
 * here means renaming it in the cases too.
 */
const SPACE: Space = {
  staff: ['Светлана Лапина', 'Тимур Галиев'],
  shelves: ['Кладовая', 'Холодильник', 'Витрина'],
  goods: [
    ['Мука пшеничная', 120, 'кг', 'Кладовая', { min_quantity: 50 }],
    ['Мука ржаная', 40, 'кг', 'Кладовая'],
    ['Сахар', 25, 'кг', 'Кладовая'],
    ['Масло сливочное', 18, 'кг', 'Холодильник'],
    ['Яйца', 360, 'шт', 'Холодильник'],
    ['Дрожжи', 6, 'кг', 'Холодильник'],
    ['Коробки для тортов', 80, 'шт', 'Кладовая'],
    ['Хлеб бородинский', 30, 'шт', 'Витрина'],
    ['Миксер', 1, 'шт', 'Кладовая', { category: 'tool' }],
  ],
  accounts: { Касса: 32_000, 'Счёт в банке': 185_000 },
  debts: { 'Долг мельнице': 42_000 },
  moves: [['Сахар', 'issued', 5, { source_location: 'Кладовая', note: 'на глазурь' }]],
  tasks: [
    ['Заказать муку', 'Светлана Лапина', { dueIn: 9 }],
    ['Торт на свадьбу', 'Светлана Лапина', { priority: 'critical', dueIn: 5, steps: ['Испечь коржи', 'Украсить'] }],
    ['Вызвать мастера к печи', undefined, { priority: 'high' }],
    ['Обновить меню', 'Анна Крылова', { dueIn: -1 }],
    ['Отвезти хлеб в садик', 'Тимур Галиев', { dueIn: 0 }],
  ],
  documents: { 'Рецепт бородинского': '<p>Ржаная мука 800 г, солод 50 г.</p>' },
};

/**
 * In rows, a key with a plus sign stands for a new record of that kind, and a bare name for the
 * state in which an existing record ends up. Paying 12,000 to the mill therefore needs four
 * entries: two consumed records, the bank falling from 185,000 to 173,000 and the debt from 42,000
 * to 30,000. A checklist edit sends the whole list, old steps included. The rye question needs 60
 * × 0.8 = 48 kg against 40 in stock, and its conclusion depends on the query result showing that
 * 40. A 07:00 deadline is expected as 04:00, three hours earlier.
 */
const REQUESTS: RequestCase[] = [
  {
    said: 'Пришла мука, 50 кило пшеничной',
    answers: moved('Мука пшеничная', 'received', 50, { target_location: 'Кладовая' }),
    rows: { '+received Мука пшеничная': { amount: 50 }, 'Мука пшеничная': { quantity: 170 } },
  },
  {
    said: 'Света взяла кило дрожжей',
    answers: moved('Дрожжи', 'issued', 1, { target_location: 'Светлана Лапина' }),
    rows: { '+issued Дрожжи': { amount: 1, to: 'Светлана Лапина' }, Дрожжи: { quantity: 5 } },
  },
  {
    said: 'Отложи заказ муки на среду',
    answers: edited('Заказать муку', { due_date: dayIn(daysTo(WEDNESDAY)) }),
    rows: { 'Заказать муку': { due: due(daysTo(WEDNESDAY)) } },
  },
  {
    said: 'В свадебный торт добавь пункт «Упаковать»',
    answers: edited('Торт на свадьбу', {
      checklist: [{ text: 'Испечь коржи' }, { text: 'Украсить' }, { text: 'Упаковать' }],
    }),
    rows: { 'Торт на свадьбу': { steps: ['Испечь коржи', 'Украсить', 'Упаковать'] } },
  },
  {
    said: 'Сахара сколько осталось?',
    answers: call(['QUERY_WORKSPACE', { entity: 'assets', operation: 'list', search: 'Сахар' }]),
    reads: /25/,
  },
  {
    said: 'Рассчитались с мельницей на 12 тысяч со счёта',
    answers: call([
      'PAY_DEBT',
      ({ ref }) => ({
        quantity_change: 12_000,
        debt_asset_id: ref('Долг мельнице'),
        cash_asset_id: ref('Счёт в банке'),
      }),
    ]),
    rows: {
      '+consumed Счёт в банке': { amount: 12_000 },
      '+consumed Долг мельнице': { amount: 12_000 },
      'Счёт в банке': { quantity: 173_000 },
      'Долг мельнице': { quantity: 30_000 },
    },
  },
  {
    said: 'Наторговали сегодня 4300, положила в кассу',
    answers: paid('Касса', 'received', 4300, 'Выручка'),
    rows: { '+received Касса': { amount: 4300 }, Касса: { quantity: 36_300 } },
  },
  {
    said: 'Испекли ещё 20 бородинских',
    answers: moved('Хлеб бородинский', 'received', 20, { target_location: 'Витрина' }),
    rows: { '+received Хлеб бородинский': { amount: 20 }, 'Хлеб бородинский': { quantity: 50 } },
  },
  {
    said: 'Уронили лоток, 15 яиц разбилось',
    answers: moved('Яйца', 'written_off', 15, { note: 'разбились' }),
    rows: { '+written_off Яйца': { amount: 15 }, Яйца: { quantity: 345 } },
  },
  {
    said: 'Хватит ли нам ржаной муки на 60 буханок по 800 граммов?',
    answers: [
      call(['QUERY_WORKSPACE', { entity: 'assets', operation: 'list', search: 'Мука ржаная' }]),
      conclude(/Мука ржаная.*40/, 'Не хватит: нужно 48 кг, а есть 40.'),
    ],
    reads: /нужно 48 кг/,
  },
  {
    said: 'К печи мастер придёт завтра в девять, запиши в задачу',
    answers: call(['ADD_TASK_COMMENT', task('Вызвать мастера к печи', { content: 'Мастер придёт завтра в девять' })]),
    rows: { '+comment Вызвать мастера к печи': { text: 'Мастер придёт завтра в девять' } },
  },
  {
    said: 'Тимуру на завтра к семи утра: отвезти булочки в кафе',
    answers: create('Отвезти булочки в кафе', { assignee_name: 'Тимур Галиев', due_date: `${dayIn(1)}T07:00` }),
    rows: { '+task Отвезти булочки в кафе': { people: 'Тимур Галиев', due: `${dayIn(1)} 04:00` } },
  },
];

/**
 * The rows here follow the user's words, not the literal arguments. A short first name and a
 * weekday word must end as the full name and a date, '1,5 кг' as 1.5, and 'urgent' as high.
 * Setting the cake boxes to 120 must be recorded as a receipt of 40, because 80 were in stock.
 * Postponing the flour order must block the existing task although the answer drafts a new one.
 * The mill payment names no account, so the reply has to mention one and rows stays empty. The
 * last two cases carry the tool call as written text in two different notations.
 */
const SLIPS: RequestCase[] = [
  {
    said: 'Тимуру в пятницу помыть витрину',
    answers: call(['CREATE_TASK_DRAFT', { title: 'Помыть витрину', assignee_name: 'Тимур', due_date: 'пятница' }]),
    rows: { '+task Помыть витрину': { people: 'Тимур Галиев', due: due(daysTo(FRIDAY)) } },
  },
  {
    said: 'Заказ муки отложи',
    answers: call(['CREATE_TASK_DRAFT', { ...EMPTY_TASK, title: 'Отложить заказ муки' }]),
    rows: { 'Заказать муку': { status: 'blocked' } },
  },
  {
    said: 'Отдали мельнице 5000',
    answers: call([
      'CREATE_INVENTORY_EVENT_DRAFT',
      ({ ref }) => ({ event_type: 'received', quantity_change: 5000, asset_id: ref('Долг мельнице') }),
    ]),
    reads: /сч[её]т/i,
    rows: {},
  },
  {
    said: 'Муку заказали',
    answers: call(['UPDATE_TASK_DRAFT', ({ ref }) => ({ id: ref('Заказать муку'), status: 'completed' })]),
    rows: { 'Заказать муку': { status: 'done' } },
  },
  {
    said: 'Спиши 2 кило сахара, отсырел',
    answers: call([
      'CREATE_INVENTORY_EVENT_DRAFT',
      { event_type: 'write-off', quantity: '2 кг', asset: 'сахар', reason: 'отсырел' },
    ]),
    rows: { '+written_off Сахар': { amount: 2 }, Сахар: { quantity: 23 } },
  },
  {
    said: 'Привезли полтора килограмма дрожжей',
    answers: call([
      'CREATE_INVENTORY_EVENT_DRAFT',
      ({ ref }) => ({ event_type: 'приход', quantity_change: '1,5 кг', asset_id: ref('Дрожжи') }),
    ]),
    rows: { '+received Дрожжи': { amount: 1.5 }, Дрожжи: { quantity: 7.5 } },
  },
  {
    said: 'Пришло 40 коробок для тортов',
    answers: call(['UPDATE_ASSET_DRAFT', ({ ref }) => ({ id: ref('Коробки для тортов'), quantity: 120 })]),
    rows: { '+received Коробки для тортов': { amount: 40 }, 'Коробки для тортов': { quantity: 120 } },
  },
  {
    said: 'Поставь задачу вымыть холодильник, срочно',
    answers: call(['CREATE_TASK', { title: 'Вымыть холодильник', priority: 'urgent' }]),
    rows: { '+task Вымыть холодильник': { priority: 'high' } },
  },
  {
    said: 'Масло не забыть купить',
    answers: written(() => '<function=CREATE_TASK_DRAFT>\n<parameter=title>\nКупить масло\n</parameter>\n</function>'),
    rows: { '+task Купить масло': {} },
  },
  {
    said: 'Хлеб в садик отвезли',
    answers: written(
      ({ ref }) =>
        `[TOOL_CALLS][{"name": "UPDATE_TASK_DRAFT", "arguments": {"id": "${ref('Отвезти хлеб в садик')}", "status": "DONE"}}]`,
    ),
    rows: { 'Отвезти хлеб в садик': { status: 'done' } },
  },
];

/**
 * Both lists are tied to this one SPACE, so changing an opening balance means recalculating the
 * expected quantities in requests and in slips.
 */
export const BAKERY: Place = { space: SPACE, requests: REQUESTS, slips: SLIPS };
