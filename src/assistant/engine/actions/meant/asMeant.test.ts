/*
 * Feeds messages in Russian, paired with the actions a model proposed for them, through asMeant
 * and checks that the result follows the words and not the proposal. Most tests are tables: a row
 * gives the text, the proposed call and either the corrected actions or the question to be asked.
 * Rows draw on the stock, sections and tasks declared at the top, which nothing resets between
 * tests, and later tables spread these into wider contexts. The last tests turn to changesLast and
 * stillToDo, which decide whether a short follow-up alters the previous order and which proposed
 * actions remain, and to running time.
 */
import { expect, test } from 'vitest';
import type { Asset, AssetSection, InventoryEvent } from '../../../../core/warehouse/warehouseTypes.ts';
import { asMeant } from './asMeant.ts';
import { changesLast, stillToDo } from './stillToDo.ts';

/**
 * Builds only the fields these tests need and casts the rest away, so the compiler will not report
 * a field that Asset gains later. The unit is 'шт' for every card, accounts and debts included,
 * unless the caller spreads the card and sets `unit` after it, as the flour does. What tells money
 * from goods here is `kind`, not the unit.
 */
const card = (id: string, name: string, quantity: number, section_id: string | null, kind = 'goods') =>
  ({ id, name, quantity, section_id, kind, unit: 'шт', status: 'available' }) as Asset;
/**
 * The quantities and names are part of the expected results. Flour stands at 40, so a proposed
 * balance of 50 after "ещё 10" is read as 10 received. Two trays share one name in different
 * sections, which makes "Спиши 1 поднос" a question, while "из зала" settles it as tray2. There
 * are two accounts so that money without a named account has to be asked about, and the question
 * lists them in this order.
 */
const assets = [
  { ...card('flour', 'Мука ржаная', 40, 'pantry'), unit: 'кг' },
  card('tray', 'Поднос', 6, 'pantry'),
  card('tray2', 'Поднос', 3, 'hall'),
  card('till', 'Касса', 1000, null, 'account'),
  card('safe', 'Сейф', 0, null, 'account'),
  card('debt', 'Долг мельнице', 500, null, 'debt'),
];
/**
 * Section names come back in results: flour lies in `pantry`, so an issue that was proposed as a
 * bare balance is expected to have `source_location` 'Кладовая'. The hall is needed to tell the
 * two trays apart and serves as the destination in the transfer rows.
 */
const sections = [
  { id: 'pantry', name: 'Кладовая' },
  { id: 'hall', name: 'Зал' },
] as AssetSection[];

/**
 * The one open task that rows can hit by accident or on purpose. Its title shares words with
 * several messages: putting off the repairman must change this task, calling him again must be
 * refused as a duplicate, yet "Печь передвинуть бы" only shares the word for the oven and has to
 * stay a new task.
 */
const tasks = [{ id: 'oven', title: 'Вызвать мастера к печи', status: 'todo' }];

/**
 * The two types count differently, and many rows turn on it. EDIT carries `quantity`, the balance
 * afterwards; MOVE carries `quantity_change`, an amount whose direction is in `event_type`. For
 * flour at 40, an EDIT with 15 would say that 15 are left, while 15 received means 55.
 */
const EDIT = 'UPDATE_ASSET_DRAFT';
const MOVE = 'CREATE_INVENTORY_EVENT_DRAFT';
const CREATE = 'CREATE_ASSET_DRAFT';
/**
 * Gives the expected pair of type and payload in the form the assertions compare. The matcher lets
 * further keys through, such as a note or `_to_confirm`; a row that has to pin the whole payload
 * writes out a plain object instead.
 */
const received = (asset_id: string, quantity_change: number) => [
  MOVE,
  expect.objectContaining({ event_type: 'received', asset_id, quantity_change }),
];

// Everything after the payload is the expectation: a string is a fragment of the question, and
// arrays are the resulting actions in order, so a row may expect two, as borrowing into the till
// does (debt up 200, till up 200). Proposed payloads are often wrong on purpose. Trace: "Подвезли
// ещё 10 муки" arrives as a balance of 50, and 50 − 40 gives 10 received. "теперь её 55" names the
// balance itself, so the edit stays, but it needs confirmation because the same message also
// speaks of a delivery.
test.each<[text: string, type: string, payload: Record<string, unknown>, ...meant: unknown[]]>([
  ['Завезли пятнадцать мешков муки', EDIT, { id: 'flour', quantity: 15 }, received('flour', 15)],
  ['Подвезли ещё 10 муки', EDIT, { id: 'flour', quantity: 50 }, received('flour', 10)],
  [
    'Привезли муку, теперь её 55',
    EDIT,
    { id: 'flour', quantity: 55 },
    [EDIT, { id: 'flour', quantity: 55, _to_confirm: true }],
  ],
  ['Муки осталось 12', EDIT, { id: 'flour', quantity: 12 }, [EDIT, { id: 'flour', quantity: 12 }]],
  ['Ржаная мука кончилась', EDIT, { id: 'flour', quantity: 0 }, [EDIT, { id: 'flour', quantity: 0 }]],
  ['Мука почти кончилась', EDIT, { id: 'flour', quantity: 0 }, [EDIT, { id: 'flour', quantity: 0, _to_confirm: true }]],
  ['Приехало десять кило ржаной муки', CREATE, { name: 'Мука ржаная', quantity: 50 }, received('flour', 10)],
  [
    'Забрали 5 кг муки в пекарню',
    EDIT,
    { id: 'flour', quantity: 35 },
    [
      MOVE,
      {
        event_type: 'issued',
        quantity_change: 5,
        asset_id: 'flour',
        source_location: 'Кладовая',
        target_location: 'пекарня',
      },
    ],
  ],
  [
    'Забрали 5 кг муки в торговый отдел',
    EDIT,
    { id: 'flour', quantity: 35 },
    [MOVE, expect.objectContaining({ target_location: 'торговый отдел' })],
  ],
  [
    'Два мешка муки промокли, выбросили',
    EDIT,
    { id: 'flour', quantity: 38 },
    [MOVE, expect.objectContaining({ event_type: 'written_off', quantity_change: 2 })],
  ],
  [
    'Отдай Рустаму два подноса',
    MOVE,
    { event_type: 'received', asset_id: 'flour', quantity_change: 2 },
    [MOVE, expect.objectContaining({ _to_confirm: true })],
  ],
  [
    'Выдали Рустаму два подноса',
    MOVE,
    { event_type: 'received', asset_id: 'flour', quantity_change: 2, target_location: 'Рустам' },
    [MOVE, expect.objectContaining({ event_type: 'issued', target_location: 'Рустам', _to_confirm: true })],
  ],
  [
    'Привезли на стройку 2 кг муки',
    MOVE,
    { event_type: 'issued', asset_id: 'flour', quantity_change: 2, target_location: 'Стройка' },
    [MOVE, expect.objectContaining({ event_type: 'issued', _to_confirm: true })],
  ],
  [
    'Спиши 2 кг муки, отсырела',
    MOVE,
    { event_type: 'issued', asset_id: 'flour', quantity_change: 2 },
    [MOVE, expect.objectContaining({ event_type: 'written_off', note: 'отсырела' })],
  ],
  [
    'Отдали мельнице 200',
    MOVE,
    { event_type: 'received', asset_id: 'debt', quantity_change: 200 },
    'С какого счёта: Касса, Сейф?',
  ],
  [
    'Заняли у мельницы ещё 200 в кассу',
    MOVE,
    { event_type: 'received', asset_id: 'debt', quantity_change: 200 },
    [MOVE, { event_type: 'received', asset_id: 'debt', quantity_change: 200 }],
    [MOVE, { event_type: 'received', asset_id: 'till', quantity_change: 200, _to_confirm: true }],
  ],
  [
    'Мельнице должны ещё 200',
    'PAY_DEBT',
    { debt_asset_id: 'debt', cash_asset_id: 'till', quantity_change: 200 },
    received('debt', 200),
  ],
  [
    'Отдали мельнице 200',
    'PAY_DEBT',
    { debt_asset_id: 'debt', cash_asset_id: 'till', quantity_change: 200 },
    'С какого счёта: Касса, Сейф?',
  ],
  ['Орлова внесла 900 в кассу', CREATE, { name: 'Взносы', quantity: 900, unit: '₽' }, received('till', 900)],
  [
    'Заведи копилку, в ней 900',
    CREATE,
    { name: 'Копилка', quantity: 900, asset_kind: 'cash' },
    [CREATE, { name: 'Копилка', quantity: 900, asset_kind: 'cash', category: 'Касса' }],
  ],
  [
    'Заведи новый счёт «Сборы», пока там пусто',
    CREATE,
    { name: 'Счёт «Сборы»', quantity: 0, unit: '₽' },
    [CREATE, { name: 'Сборы', quantity: 0, unit: '₽', asset_kind: 'cash', category: 'Касса' }],
  ],
  [
    'Должны печнику 2400, запиши новым долгом',
    CREATE,
    { name: 'Печник', quantity: 2400, unit: '₽', asset_kind: 'cash', category: 'Расчёты' },
    [CREATE, { name: 'Печник', quantity: 2400, unit: '₽', asset_kind: 'debt', category: 'Обязательство' }],
  ],
  ['За помол накапало ещё 200, плюсани к долгу', EDIT, { id: 'debt', quantity: 200 }, received('debt', 200)],
  [
    'Запиши аптека 780 из сейфа',
    'CREATE_TASK_DRAFT',
    { title: 'Аптека 780' },
    [MOVE, expect.objectContaining({ event_type: 'issued', asset_id: 'safe', quantity_change: 780 })],
  ],
  [
    'На кассу пришло три взноса по 3000',
    MOVE,
    { event_type: 'received', asset_id: 'till', quantity_change: 3 },
    received('till', 9000),
  ],
  [
    'Мастера пока отложи',
    'CREATE_TASK_DRAFT',
    { title: 'Отложить вызов мастера' },
    ['UPDATE_TASK_DRAFT', { id: 'oven', status: 'blocked' }],
  ],
  ['Мастера пока не надо', 'CREATE_TASK_DRAFT', { title: 'Отложить мастера' }, 'ничего не записываю'],
  [
    'Мастера отмени',
    'CREATE_TASK_DRAFT',
    { title: 'Отменить вызов мастера' },
    'Задача «Вызвать мастера к печи» уже есть.',
  ],
  [
    'Печь передвинуть бы',
    'CREATE_TASK_DRAFT',
    { title: 'Передвинуть печь' },
    ['CREATE_TASK_DRAFT', { title: 'Передвинуть печь' }],
  ],
  [
    'Заплатили мельнице 200 из кассы',
    MOVE,
    { event_type: 'received', asset_id: 'debt', quantity_change: 200 },
    ['PAY_DEBT', { quantity_change: 200, debt_asset_id: 'debt', cash_asset_id: 'till' }],
  ],
  ['Купили 8 кг ржаной муки', CREATE, { name: 'мука ржаная', quantity: 8 }, received('flour', 8)],
  ['Заведи муку ржаную', CREATE, { name: 'Мука ржаная' }, 'Позиция «Мука ржаная» уже есть.'],
  [
    'Поступили подносы на веранду, 4',
    CREATE,
    { name: 'Скатерть', quantity: 4 },
    [CREATE, { name: 'Скатерть', quantity: 4 }],
  ],
  [
    'Спиши 1 поднос',
    MOVE,
    { event_type: 'written_off', asset_id: 'tray', quantity_change: 1 },
    'Какая позиция: Поднос',
  ],
  [
    'Спиши 1 поднос из зала',
    MOVE,
    { event_type: 'written_off', asset_id: 'tray', quantity_change: 1 },
    [MOVE, { event_type: 'written_off', asset_id: 'tray2', quantity_change: 1 }],
  ],
  [
    'Убери 300 из кассы в сейф',
    MOVE,
    {
      event_type: 'issued',
      asset_id: 'till',
      quantity_change: 300,
      source_location: 'Касса',
      target_location: 'Сейф',
    },
    ['TRANSFER_MONEY', { quantity_change: 300, from_asset_id: 'till', to_asset_id: 'safe' }],
  ],
  [
    'Отдали мельнице 200',
    'TRANSFER_MONEY',
    { quantity_change: 200, from_asset_id: 'till', to_asset_id: 'debt' },
    ['PAY_DEBT', { quantity_change: 200, debt_asset_id: 'debt', cash_asset_id: 'till' }],
  ],
  ['Удали эту задачу', 'ARCHIVE_TASKS_BATCH', { ids: ['t'], all: true }, ['ARCHIVE_TASKS_BATCH', { ids: ['t'] }]],
])('«%s» sent as %s', (text, type, payload, ...meant) => {
  // No people and no earlier events are passed in this table, so a recipient named in a message is
  // expected as plain text and not as somebody's full name. One proposed action goes in, though
  // several may come out.
  const { actions, question } = asMeant([{ type, payload }], { text, earlier: '', assets, sections, tasks });
  // Reduces each action to its type and payload, which lets the rows be written as short pairs and
  // keeps any other field of an action out of the comparison.
  const told = actions.map((action) => [action.type, action.payload]);
  // A question and actions exclude each other here: when something is asked, the list must be
  // empty, and when something is written, the question must be exactly null. The question is
  // matched by a fragment, so 'Какая позиция: Поднос' need not spell out the whole sentence.
  if (typeof meant[0] === 'string') expect([told, question]).toEqual([[], expect.stringContaining(meant[0])]);
  else expect([told, question]).toEqual([meant, null]);
});

/**
 * The movement that is already on record when the second table runs. Its 4 is the number that "не
 * 4, а 6" takes back, which is why that row expects a change of event `out` to 6 and no second
 * issue. "Ещё 300 грузчикам" is the opposite case: it was proposed as an edit of this event but
 * must become a new issue, with `flour` taken over from here.
 */
const given = { id: 'out', asset_id: 'flour', quantity_change: 4, event_type: 'issued' } as InventoryEvent;
/**
 * Full names, while the messages use first names, short forms and other cases. Expected payloads
 * carry the full form, so these rows also check that a person is recognised. The order matters in
 * one place: the reminder row proposes `people[0]` as the wrong assignee and expects the other
 * one.
 */
const people = ['Вера Сомова', 'Роман Ким'];
/**
 * A plain object and not a matcher, so it can serve as a proposed payload and as an exact
 * expectation. To turn the direction round, spread it first and set `event_type` after it; in the
 * reverse order the spread would overwrite the new value with 'issued'.
 */
const issued = (asset_id: string, quantity_change: number) => ({ event_type: 'issued', asset_id, quantity_change });

// Each row expects exactly one action or one question, so a case that splits in two belongs in
// another table. Several rows need arithmetic on the words: "2 мешка по 25 кг" is 2 × 25 = 50,
// three trays at 100 each cost 300, and "40 тысяч" proposed as 40 becomes 40 000. Others turn on
// tense and mood: a delivery that is still to come, or a purchase that ought to be made, must not
// change the stock. `_to_confirm` is expected in many rows where the result departs from what was
// proposed.
test.each<[text: string, type: string, payload: Record<string, unknown>, meant: string | unknown[]]>([
  [
    'Вера взяла муки не 4, а 6',
    MOVE,
    issued('flour', 6),
    ['UPDATE_INVENTORY_EVENT_DRAFT', { id: 'out', quantity_change: 6 }],
  ],
  ['Пересчитали муку, её 33', MOVE, issued('flour', 33), [EDIT, { id: 'flour', quantity: 33 }]],
  ['В субботу привезут 20 муки', MOVE, { ...issued('flour', 20), event_type: 'received' }, 'уже произошло'],
  [
    'Мука кончается, надо купить',
    EDIT,
    { id: 'flour', status: 'unavailable' },
    ['CREATE_TASK_DRAFT', { title: 'Купить муку', _to_confirm: true }],
  ],
  [
    'Мука кончается, пусть Вера закажет 50',
    MOVE,
    { ...issued('flour', 50), event_type: 'received' },
    ['CREATE_TASK_DRAFT', { title: 'Заказать муку, 50', assignee_name: 'Вера Сомова', _to_confirm: true }],
  ],
  [
    'Роман забрал 10 муки',
    EDIT,
    { id: 'flour', quantity: 30 },
    [MOVE, expect.objectContaining({ target_location: 'Роман Ким' })],
  ],
  [
    'Привезли ржаную, 5 кг',
    CREATE,
    { name: 'Ржаная', quantity: 5 },
    [MOVE, expect.objectContaining({ asset_id: 'flour', _to_confirm: true })],
  ],
  [
    'Внесла 500 наличкой',
    MOVE,
    { event_type: 'received', asset_name: 'Наличные', quantity_change: 500, asset_kind: 'cash' },
    'На какой счёт: Касса, Сейф?',
  ],
  [
    'Ещё 700 взяли в долг у мельницы',
    'PAY_DEBT',
    { quantity_change: 700, debt_asset_id: 'debt' },
    [MOVE, expect.objectContaining({ event_type: 'received', asset_id: 'debt' })],
  ],
  ['Мастера к печи вызови', 'CREATE_TASK_DRAFT', { title: 'Вызвать мастера к печи' }, 'уже есть'],
  [
    'Мастера к печи вызовем в пятницу',
    'CREATE_TASK_DRAFT',
    { title: 'Вызвать мастера к печи' },
    ['UPDATE_TASK_DRAFT', { id: 'oven', due_date: expect.any(String), _to_confirm: true }],
  ],
  [
    'Максиму проверить поднос',
    'CREATE_TASK_DRAFT',
    { title: 'Проверить', asset_id: 'tray', quantity: 1 },
    ['CREATE_TASK_DRAFT', { title: 'Проверить' }],
  ],
  ['Муки осталось 9 кг', MOVE, issued('flour', 9), [EDIT, { id: 'flour', quantity: 9 }]],
  [
    'Купили муку, 2 мешка по 25 кг',
    MOVE,
    { ...issued('flour', 2), event_type: 'received' },
    [MOVE, { ...issued('flour', 50), event_type: 'received', _to_confirm: true }],
  ],
  ['Намололи 25 кг муки', EDIT, { id: 'flour', quantity: 25 }, 'всего теперь 25'],
  ['Рынок отменяется', 'ARCHIVE_TASKS_BATCH', { all: true }, 'Какие задачи удалить?'],
  ['Спиши два подноса, погнулись', 'CREATE_TASK_DRAFT', { title: 'Списать 2 подноса' }, 'Провести это сейчас'],
  [
    'Продала хлеб на 300, деньги в кассу',
    MOVE,
    issued('till', 300),
    [MOVE, expect.objectContaining({ event_type: 'received', asset_id: 'till' })],
  ],
  [
    'Переложила 200 из кассы в сейф',
    'TRANSFER_MONEY',
    { from_asset_id: 'safe', to_asset_id: 'till', quantity_change: 200 },
    ['TRANSFER_MONEY', { from_asset_id: 'till', to_asset_id: 'safe', quantity_change: 200 }],
  ],
  [
    'Внесла 40 тысяч в кассу',
    MOVE,
    { ...issued('till', 40), event_type: 'received' },
    [MOVE, expect.objectContaining({ quantity_change: 40_000 })],
  ],
  [
    'Вернули мельнице 2 кг муки',
    MOVE,
    { ...issued('flour', 2), event_type: 'received' },
    [MOVE, expect.objectContaining({ _to_confirm: true })],
  ],
  [
    'Муку, 5 кг, поставили в зал',
    MOVE,
    { ...issued('flour', 5), target_location: 'Зал' },
    [MOVE, expect.objectContaining({ event_type: 'transferred' })],
  ],
  [
    'Досыпали 5 кг муки',
    EDIT,
    { id: 'flour', quantity: 45 },
    [MOVE, expect.objectContaining({ event_type: 'received', quantity_change: 5 })],
  ],
  [
    'Отсыпали 3 кг муки Вере',
    MOVE,
    issued('flour', 30),
    [MOVE, expect.objectContaining({ quantity_change: 3, _to_confirm: true })],
  ],
  ['Вера взяла муку', MOVE, issued('flour', 7), 'Какое количество'],
  [
    'Ещё 300 грузчикам',
    'UPDATE_INVENTORY_EVENT_DRAFT',
    { id: 'out', quantity_change: 300 },
    [MOVE, expect.objectContaining({ ...issued('flour', 300), _to_confirm: true })],
  ],
  [
    'Заплатили пекарю 400 из кассы',
    'PAY_DEBT',
    { quantity_change: 400, debt_name: 'Пекарь', cash_asset_id: 'till' },
    [MOVE, expect.objectContaining({ ...issued('till', 400), note: 'Пекарь' })],
  ],
  [
    'Мельнице 200 из кассы',
    MOVE,
    issued('till', 200),
    ['PAY_DEBT', { quantity_change: 200, debt_asset_id: 'debt', cash_asset_id: 'till' }],
  ],
  [
    'За муку отдали 1200 из сейфа',
    MOVE,
    { ...issued('flour', 1200), event_type: 'received' },
    [MOVE, expect.objectContaining({ ...issued('safe', 1200), _to_confirm: true })],
  ],
  ['Наторговали муки на 3400', MOVE, issued('flour', 3400), 'На какой счёт: Касса, Сейф?'],
  [
    'Купили три подноса, по 100, из кассы',
    MOVE,
    issued('till', 100),
    [MOVE, expect.objectContaining({ quantity_change: 300, _to_confirm: true })],
  ],
  ['Один поднос треснул', 'PROPOSE_STATUS_CHANGE', { entity_id: 'tray', proposed_status: 'written_off' }, 'Какая'],
  [
    'Роману вымыть пол',
    'CREATE_TASK_DRAFT',
    { title: 'Вымыть пол', assignee_name: 'Вера Сомова', due_date: '2026-12-30', priority: 'high' },
    ['CREATE_TASK_DRAFT', { title: 'Вымыть пол', assignee_name: 'Роман Ким', _to_confirm: true }],
  ],
  [
    'Вере и Роману убрать зал завтра',
    'CREATE_TASK_DRAFT',
    { title: 'Убрать зал', assignee_name: 'Вера', due_date: '2026-12-30' },
    ['CREATE_TASK_DRAFT', expect.objectContaining({ assignee_name: 'Вера Сомова, Роман Ким', _to_confirm: true })],
  ],
  ['Мастер приехал', 'CREATE_TASK_DRAFT', { title: 'Мастер приехал' }, 'Изменить задачу «Вызвать мастера к печи»'],
  [
    'Мастер был, печь готова',
    'UPDATE_TASK_DRAFT',
    { id: 'oven', title: 'Мастер был, печь готова', status: 'done' },
    ['UPDATE_TASK_DRAFT', { id: 'oven', status: 'done' }],
  ],
  [
    'Ещё надо вызвать электрика',
    'UPDATE_TASK_DRAFT',
    { id: 'oven', title: 'Вызвать электрика' },
    ['CREATE_TASK_DRAFT', expect.objectContaining({ title: 'Вызвать электрика', _to_confirm: true })],
  ],
  [
    'Муку перевесили, её не 40, а 35 кило',
    MOVE,
    { ...issued('flour', 35), event_type: 'received' },
    [EDIT, { id: 'flour', quantity: 35 }],
  ],
  [
    'Рома привёз 4 кг муки',
    MOVE,
    { ...issued('flour', 4), target_location: 'Роман Ким' },
    [MOVE, expect.objectContaining({ event_type: 'received', _to_confirm: true })],
  ],
  [
    'Переложи 200 из кассы в сейф',
    'PAY_DEBT',
    { quantity_change: 200, debt_name: 'Сейф', cash_asset_id: 'till' },
    ['TRANSFER_MONEY', { quantity_change: 200, from_asset_id: 'till', to_asset_id: 'safe' }],
  ],
  ['Завтра привезут 2 скатерти', CREATE, { name: 'Скатерть', quantity: 2 }, 'поставить задачу?'],
  ['Муку не списывай', MOVE, { ...issued('flour', 5), event_type: 'written_off' }, 'ничего не записываю'],
  [
    '5 кг муки просыпали, выбросила',
    MOVE,
    { ...issued('flour', 5), target_location: 'Мусор' },
    [MOVE, expect.objectContaining({ event_type: 'written_off' })],
  ],
  [
    'Гости заплатили нам 400, деньги в кассе',
    MOVE,
    issued('till', 400),
    [MOVE, expect.objectContaining({ event_type: 'received', _to_confirm: true })],
  ],
  [
    'Из кассы 300 на скотч',
    MOVE,
    { event_type: 'issued', quantity_change: 300, asset_name: 'Скотч', source_location: 'Касса' },
    [MOVE, { ...issued('till', 300), note: 'Скотч' }],
  ],
  [
    'Обед 900 налом',
    MOVE,
    { event_type: 'consumed', quantity_change: 900, asset_name: 'Обед' },
    'С какого счёта: Касса, Сейф?',
  ],
  [
    'На бензин 400 из сейфа',
    'TRANSFER_MONEY',
    { quantity_change: 400, from_asset_id: 'safe', to_asset_id: 'till' },
    [MOVE, expect.objectContaining({ ...issued('safe', 400), _to_confirm: true })],
  ],
  [
    'Мельнице отдали 200 из кассы, осталось должны 300',
    EDIT,
    { id: 'debt', quantity: 300 },
    ['PAY_DEBT', { quantity_change: 200, debt_asset_id: 'debt', cash_asset_id: 'till' }],
  ],
  [
    'Мельница дала муку в долг на 120',
    CREATE,
    { name: 'Долг мельнице', quantity: 120, asset_kind: 'debt' },
    [MOVE, expect.objectContaining({ event_type: 'received', asset_id: 'debt', quantity_change: 120 })],
  ],
  [
    '3 кг муки ушло на пироги',
    MOVE,
    issued('till', 3),
    [MOVE, expect.objectContaining({ ...issued('flour', 3), _to_confirm: true })],
  ],
  [
    'Муку вернула мельнице, 2 кг',
    MOVE,
    { ...issued('flour', 2), target_location: 'Мельница' },
    [MOVE, { ...issued('flour', 2), target_location: 'Мельница' }],
  ],
  [
    'Рома вернул нам 3 кг муки',
    MOVE,
    issued('flour', 3),
    [MOVE, expect.objectContaining({ event_type: 'received', _to_confirm: true })],
  ],
  [
    'Напомни Роме просеять муку',
    'CREATE_TASK_DRAFT',
    { title: 'Напомнить Роме просеять муку', assignee_name: people[0] },
    ['CREATE_TASK_DRAFT', { title: 'Просеять муку', assignee_name: 'Роман Ким' }],
  ],
  [
    'С ярмарки вернулось 3 кг муки',
    MOVE,
    issued('flour', 3),
    [MOVE, expect.objectContaining({ event_type: 'received', _to_confirm: true })],
  ],
])('the words know better: «%s» sent as %s', (text, type, payload, meant) => {
  // All rows share the same recorded event and the same people, even where the message mentions
  // neither. A row therefore also shows that an unrelated earlier movement is left alone.
  const known = { text, earlier: '', assets, sections, tasks, people, events: [given] };
  const { actions, question } = asMeant([{ type, payload }], known);
  // The string rows look at the question alone, the others at the actions alone. Wrapping `meant`
  // in an array fixes the number of actions at one, so an extra movement beside the right one
  // fails the row.
  if (typeof meant === 'string') expect(question).toContain(meant);
  else expect(actions.map((action) => [action.type, action.payload])).toEqual([meant]);
});

// `sent` is the one side that the model proposed and `added` the side that has to be derived from
// the text. Either can be missing: for 20 of flour at 900 from the till the goods were sent and
// the payment of 900 is added, while in the next row the payment was sent and the 3 kg are added.
// The last row pairs money with a debt: 200 come into the till and the same 200 go off the debt.
test.each<[text: string, sent: Record<string, unknown>, added: Record<string, unknown>]>([
  ['Привезли 20 муки за 900 из кассы', { ...issued('flour', 20), event_type: 'received' }, issued('till', 900)],
  ['Купила 3 кг ржаной муки, 240 из кассы', issued('till', 240), { ...issued('flour', 3), event_type: 'received' }],
  [
    'Взяли у мельницы 9 кг муки в долг, на 450',
    { ...issued('flour', 9), event_type: 'received' },
    { event_type: 'received', asset_id: 'debt', quantity_change: 450 },
  ],
  ['Продали 5 кг муки, 400 в сейф', issued('flour', 5), { ...issued('safe', 400), event_type: 'received' }],
  ['Мельница отдала 200 из долга, налом', { ...issued('till', 200), event_type: 'received' }, issued('debt', 200)],
])('«%s» moves goods and money: the side that a model forgets is shown for confirmation', (text, payload, added) => {
  const { actions, hints } = asMeant([{ type: MOVE, payload }], { text, earlier: '', assets, sections, tasks });
  // The proposed movement stays first and the derived one follows, whichever of them is goods.
  // toMatchObject accepts further keys inside the objects but still compares the length of the
  // list, so a third action would fail. Only the derived side is required to carry `_to_confirm`,
  // as it is a conclusion from the words and was not proposed.
  expect(actions).toMatchObject([{ payload }, { type: MOVE, payload: { ...added, _to_confirm: true } }]);
  expect(hints).toHaveLength(1);
});

// The counterpart of the table above: here nothing may be added, merged or flagged, however much
// the text resembles a case that needs it. 500 taken for 300 of ice and 200 of tea is one
// movement, since the parts make up the total. Money for a taxi, or a bonus, is no repayment even
// though the creditor is named. Lending 300 to a person adds no debt card. When you loosen a rule
// in asMeant, this is the table that shows where it reaches too far.
test.each<[text: string, ...payloads: Record<string, unknown>[]]>([
  ['Взяла из кассы 500 на такси, 200 вернула', issued('till', 500), { ...issued('till', 200), event_type: 'received' }],
  [
    'Из кассы 300 за лёд и 200 за свет, из сейфа 500 на такси',
    issued('till', 300),
    issued('till', 200),
    issued('safe', 500),
  ],
  [
    'Потратили 900: 400 из кассы, 300 из сейфа, 200 из кассы',
    issued('till', 400),
    issued('safe', 300),
    issued('till', 200),
  ],
  ['Дала Вере в долг 300 из кассы', issued('till', 300)],
  ['Взяла из кассы 500: 300 на лёд, 200 на чай', issued('till', 500)],
  ['Отдали Вере 300 из кассы и столько же из сейфа', issued('till', 300), issued('safe', 300)],
  ['Из сейфа 900 на муку', issued('safe', 900)],
  ['Мельнице 200 на такси из кассы', issued('till', 200)],
  ['Мельнице премию 200 из кассы', { ...issued('till', 200), note: 'Премия' }],
  ['Мельница вернула 200 долга налом', { ...issued('till', 200), event_type: 'received' }, issued('debt', 200)],
])('«%s», as it was understood, is written at once', (text, ...payloads) => {
  const sent = payloads.map((payload) => ({ type: MOVE, payload }));
  const { actions, hints } = asMeant(sent, { text, earlier: '', assets, sections, tasks, people });
  // The output must equal the input in content and order. An added `_to_confirm` would be an extra
  // key and fail the comparison, so this also proves that the user is not asked to confirm, and
  // the empty hints that nothing is remarked on.
  expect([actions, hints]).toEqual([sent, []]);
});

/**
 * The incoming twin of `issued`, again a plain object. Unlike `received` above, it holds the
 * payload without the action type and tolerates no further keys.
 */
const came = (asset_id: string, quantity_change: number) => ({ event_type: 'received', asset_id, quantity_change });

// Several calls for one message, with the numbers or accounts mixed up among them. In the first
// row the 200 moves to the account named in its own clause. In the second the flour had been given
// the 900 that was paid and gets its 6 back. In the third 900 is the sum of 500 and 400, so
// booking all three would count the money twice; the total is dropped and the parts stay.
test.each<[text: string, sent: Record<string, unknown>[], meant: Record<string, unknown>[]]>([
  [
    'За лёд 300 из кассы, а за свет 200 ушло из сейфа',
    [issued('till', 300), issued('till', 200)],
    [issued('till', 300), issued('safe', 200)],
  ],
  [
    'Из кассы ушло 900, купила 6 кило муки',
    [issued('till', 900), came('flour', 900)],
    [issued('till', 900), came('flour', 6)],
  ],
  [
    'Собрали 900, в сейф 500, в кассу 400',
    [came('till', 900), came('safe', 500), came('till', 400)],
    [came('safe', 500), came('till', 400)],
  ],
])('each number of «%s» is where it belongs', (text, sent, meant) => {
  const calls = sent.map((payload) => ({ type: MOVE, payload }));
  const { actions, question } = asMeant(calls, { text, earlier: '', assets, sections, tasks, people });
  // Payloads are compared whole, so these corrections must come without `_to_confirm`: each number
  // has a clear place in the sentence. The null shows that the mix-up is settled without a
  // question.
  expect([actions.map(({ payload }) => payload), question]).toEqual([meant, null]);
});

/**
 * The common context for the tables below. The text is a placeholder, so spread this first and set
 * `text` after it; otherwise the message of the row would be overwritten.
 */
const shelves = { text: '', earlier: '', assets, sections, tasks };

// The last two items of a row gather into `meant`, one pair of type and payload. The first two
// rows belong together: hours, repetition, checklist and dependency are dropped when the message
// does not speak of them, while "по средам" and "на час" in the second row keep the rule and the
// estimate. A shift counts from the date the task has: `wash` is due on 2027-01-05, so a week more
// is 2027-01-12, with the proposed time of day kept, although the proposed date was 2026-12-30.
test.each<[text: string, type: string, payload: Record<string, unknown>, type: string, payload: object]>([
  [
    'Вере до четверга вымыть окна',
    'CREATE_TASK_DRAFT',
    {
      ...{ title: 'Вымыть окна', assignee_name: 'Вера', due_date: '2026-12-31', estimated_hours: 1 },
      ...{ repeat_rule: { frequency: 'daily' }, checklist: [{ text: 'Вымыть окна' }], depends_on: ['oven'] },
    },
    'CREATE_TASK_DRAFT',
    { title: 'Вымыть окна', assignee_name: 'Вера', due_date: '2026-12-31' },
  ],
  [
    'Вере по средам мыть окна, на час',
    'CREATE_TASK_DRAFT',
    { assignee_name: 'Вера', due_date: '2026-12-30', estimated_hours: 1, repeat_rule: { frequency: 'weekly' } },
    'CREATE_TASK_DRAFT',
    { assignee_name: 'Вера', due_date: '2026-12-30', estimated_hours: 1, repeat_rule: { frequency: 'weekly' } },
  ],
  [
    'Мастера к печи перенеси на среду',
    'UPDATE_TASK_DRAFT',
    { id: 'oven', due_date: '2026-12-30', status: 'in_progress', estimated_hours: 2 },
    'UPDATE_TASK_DRAFT',
    { id: 'oven', due_date: '2026-12-30' },
  ],
  [
    'документ с рецептом назови «Ржаной»',
    'UPDATE_TASK_DRAFT',
    { id: 'oven', title: 'Ржаной' },
    'UPDATE_DOCUMENT_DRAFT',
    { id: 'recipe', title: 'Ржаной', _to_confirm: true },
  ],
  [
    'Раздел про печь назови «Печи»',
    'UPDATE_DOCUMENT_DRAFT',
    { id: 'recipe', title: 'Печи' },
    'UPDATE_DOCUMENT_DRAFT',
    { id: 'recipe', title: 'Печи' },
  ],
  [
    'Запиши к печи: греет неровно',
    'CREATE_TASK_DRAFT',
    { title: 'Греет неровно' },
    'ADD_TASK_COMMENT',
    { id: 'oven', content: 'Греет неровно', _to_confirm: true },
  ],
  [
    'Вере помыть зал',
    'CREATE_TASK_DRAFT',
    { title: 'Вере помыть зал' },
    'CREATE_TASK_DRAFT',
    { title: 'Помыть зал', assignee_name: 'Вера Сомова' },
  ],
  [
    'Мастера к печи начали искать',
    'UPDATE_TASK_DRAFT',
    { id: 'oven', status: 'done' },
    'UPDATE_TASK_DRAFT',
    { id: 'oven', status: 'in_progress', _to_confirm: true },
  ],
  ...[
    'Подносы помыли, в химчистку завтра',
    'Скатерти в химчистку отвезли, подносы в среду',
    'Подносы в химчистку ещё не отвезли',
  ].map((text): [string, string, Record<string, unknown>, string, object] => [
    text,
    'PROPOSE_STATUS_CHANGE',
    { entity_id: 'wash', proposed_status: 'done' },
    'PROPOSE_STATUS_CHANGE',
    { entity_id: 'wash', proposed_status: 'done', _to_confirm: true },
  ]),
  [
    'Подносы в химчистку отвезли, чек у Веры',
    'UPDATE_TASK_DRAFT',
    { id: 'wash', status: 'done' },
    'UPDATE_TASK_DRAFT',
    { id: 'wash', status: 'done' },
  ],
  [
    'Подносы сдвинь ещё на неделю, к десяти',
    'UPDATE_TASK_DRAFT',
    { id: 'wash', due_date: '2026-12-30T07:00:00.000Z' },
    'UPDATE_TASK_DRAFT',
    { id: 'wash', due_date: '2027-01-12T07:00:00.000Z' },
  ],
  [
    'Роме завтра забрать ключи у мастера',
    'UPDATE_TASK_DRAFT',
    { id: 'oven', assignee_name: 'Роман Ким', due_date: '2026-12-29' },
    'UPDATE_TASK_DRAFT',
    { id: 'oven', assignee_name: 'Роман Ким', due_date: '2026-12-29', _to_confirm: true },
  ],
  [
    'Подносы в химчистку пусть Рома везёт',
    'CREATE_TASK_DRAFT',
    { title: 'Сдать подносы в химчистку', assignee_name: 'Роман Ким' },
    'UPDATE_TASK_DRAFT',
    { id: 'wash', assignee_name: 'Роман Ким', _to_confirm: true },
  ],
  [
    'Вере вымыть окна, Роме разобрать шкаф',
    'CREATE_TASK_DRAFT',
    { title: 'Вымыть окна, разобрать шкаф', assignee_name: 'Вера, Роман' },
    'CREATE_TASK_DRAFT',
    { title: 'Вымыть окна, разобрать шкаф', assignee_name: 'Вера, Роман', _to_confirm: true },
  ],
  [
    'Напомни мне отдать Вере ключи',
    'CREATE_TASK_DRAFT',
    { title: 'Отдать Вере ключи', assignee_name: 'Вера' },
    'CREATE_TASK_DRAFT',
    { title: 'Отдать Вере ключи', assignee_name: 'Роман Ким' },
  ],
  [
    'Рома подносы в химчистку отвёз',
    MOVE,
    issued('tray', 1),
    'UPDATE_TASK_DRAFT',
    { id: 'wash', status: 'done', _to_confirm: true },
  ],
  [
    'Запиши к печи: половину починили',
    'UPDATE_TASK_DRAFT',
    { id: 'oven', status: 'done', description: 'Половину починили' },
    'ADD_TASK_COMMENT',
    { id: 'oven', content: 'Половину починили', _to_confirm: true },
  ],
  [
    'В рецепт хлеба впиши тмин',
    'UPDATE_DOCUMENT_DRAFT',
    { id: 'recipe', title: 'Тмин' },
    'UPDATE_DOCUMENT_DRAFT',
    { id: 'recipe', content: 'Тмин', _to_confirm: true },
  ],
  [
    'Имей в виду, у Веры аллергия на муку',
    'CREATE_TASK_DRAFT',
    { title: 'Аллергия у Веры' },
    'REMEMBER_FACT',
    { title: 'Аллергия у Веры', _to_confirm: true },
  ],
  [
    'Поднос сломался, отдали в ремонт',
    EDIT,
    { id: 'tray', status: 'maintenance', section_name: 'Ремонт' },
    EDIT,
    { id: 'tray', status: 'maintenance', _to_confirm: true },
  ],
  [
    'Задачу про мастера переименуй в «Починить печь»',
    'UPDATE_TASK_DRAFT',
    { id: 'oven', status: 'todo' },
    'UPDATE_TASK_DRAFT',
    expect.objectContaining({ id: 'oven', title: 'Починить печь' }),
  ],
  [
    'Ржаную муку назови «Мука обойная»',
    CREATE,
    { name: 'Мука обойная', quantity: 40 },
    EDIT,
    { id: 'flour', name: 'Мука обойная', _to_confirm: true },
  ],
  [
    'Мастер сам отказался, задачу удали',
    'UPDATE_TASK_DRAFT',
    { id: 'oven', status: 'done' },
    'ARCHIVE_TASKS_BATCH',
    { ids: ['oven'], _to_confirm: true },
  ],
  [
    'Клиент вернул долг, 200 в кассу',
    'PAY_DEBT',
    { quantity_change: 200, debt_asset_id: 'debt', cash_asset_id: 'till' },
    MOVE,
    expect.objectContaining({ event_type: 'received', asset_id: 'till', _to_confirm: true }),
  ],
  [
    'к субботе',
    'ADD_TASK_COMMENT',
    { id: 'oven', content: 'К субботе' },
    'ADD_TASK_COMMENT',
    { id: 'oven', content: 'К субботе', _to_confirm: true },
  ],
  [
    'Муку нашли в кладовой',
    'UPDATE_TASK_DRAFT',
    { id: 'oven', status: 'done' },
    'UPDATE_TASK_DRAFT',
    { id: 'oven', status: 'done', _to_confirm: true },
  ],
])('a weak model adds and mixes up: «%s» sent as %s', (text, type, payload, ...meant) => {
  // One tray is taken out so that the word for tray names a single card and no row ends in the
  // question about which one. The added task `wash` mentions the trays as well, which makes rows
  // choose between card and task. `speaker` is who "мне" stands for: in the row about the keys the
  // assignee must become the speaker and not the person who is to receive them.
  const known = {
    ...{ ...shelves, text, people, documents: [{ id: 'recipe', title: 'Рецепт хлеба' }] },
    assets: assets.filter(({ id }) => id !== 'tray2'),
    speaker: 'Роман Ким',
    tasks: [...tasks, { id: 'wash', title: 'Отвезти подносы в химчистку', status: 'todo', due_date: '2027-01-05' }],
  };
  const { actions } = asMeant([{ type, payload }], known);
  expect(actions.map((action) => [action.type, action.payload])).toEqual([meant]);
});

/**
 * Shared by two rows that reach it from different proposals, a fact to remember and a task. Both
 * name the recipe without making clear whether it should be edited or somebody sent to do it.
 */
const INTO_RECIPE = 'Изменить документ «Рецепт хлеба» или поставить задачу?';

// All rows are proposed as a new card, and the third value is the title of the task expected
// instead, or null where the card is right. The word for need is not enough to decide: in "надо
// завести карточку" it is the card that is needed, and "привезли нужный венчик" speaks of
// something already delivered. Where a task results, a stated amount goes into its title, as with
// the two tablecloths.
test.each([
  ['надо купить 2 скатерти', 'Скатерть', 'Купить 2 скатерти'],
  ['закончилась белая глазурь, заказать бы', 'Глазурь белая', 'Заказать белую глазурь'],
  ['нам к пятнице новый венчик нужен', 'Венчик', 'Купить венчик'],
  ['докупи щётки', 'Щётка', 'Докупить щётки'],
  ['надо завести карточку на венчик', 'Венчик', null],
  ['привезли нужный венчик, заведи', 'Венчик', null],
])('goods that are needed are work, and what is there is a card: «%s»', (text, name, title) => {
  const { actions } = asMeant([{ type: CREATE, payload: { name, unit: 'шт' } }], { ...shelves, text });
  // A card has a name and no title, so the fallback to null is what marks an action that stayed a
  // card. The list around it also requires that exactly one action comes out, not a card and a
  // task together.
  expect(actions.map(({ payload }) => payload.title ?? null)).toEqual([title]);
});

test('a question sent as a task is looked up, and an errand stays one', () => {
  // Returns the search words if the action is a lookup and its type otherwise, so one short list
  // tells both outcomes apart.
  const sent = (text: string, title: string) => {
    const { actions } = asMeant([{ type: 'CREATE_TASK_DRAFT', payload: { title } }], { ...shelves, text });
    return actions.map(({ type, payload }) => payload.search ?? type);
  };
  // The message only says "муки", but the search is expected under the full name of the card. In
  // the second message there is a miller to be asked, and the price is nothing the stock could
  // answer, so it remains a task for a person.
  expect(sent('глянь на полке, сколько там муки', 'Посмотреть, сколько муки')).toEqual(['Мука ржаная']);
  expect(sent('узнай у мельника, сколько стоит мука', 'Узнать, сколько стоит мука')).toEqual(['CREATE_TASK_DRAFT']);
});

// The last value is the question, or null where the action may go ahead. The rows about correcting
// the recipe show the line between the two: without a person the request could be meant for the
// assistant itself and is asked about, while with somebody named it is plainly a task. A shelf
// that does not exist is asked about as well and not created on the way, and "Добавь задачу" has
// no content that could be written.
test.each([
  ['Пекарям в рецепт хлеба: соль морская', 'REMEMBER_FACT', { title: 'Соль морская' }, INTO_RECIPE],
  ['Рецепт хлеба исправь, соли 12 г', 'CREATE_TASK_DRAFT', { title: 'Исправить рецепт хлеба' }, INTO_RECIPE],
  ['Не, мастера не удаляй', 'ARCHIVE_TASKS_BATCH', { ids: ['oven'] }, 'Хорошо, ничего не записываю.'],
  ['Вере исправить рецепт хлеба', 'CREATE_TASK_DRAFT', { title: 'Исправить рецепт хлеба' }, null],
  ['Имей в виду, Вера по средам учится', 'REMEMBER_FACT', { title: 'Вера по средам учится' }, null],
  ['Добавь задачу', 'CREATE_TASK_DRAFT', { title: 'Новая задача' }, 'Что нужно сделать?'],
  ['В рецепте хлеба муки теперь 30', EDIT, { id: 'flour', quantity: 30 }, 'Изменить документ «Рецепт хлеба»?'],
  ['Муку переставь на чердак', EDIT, { id: 'flour', section_name: 'Чердак' }, 'Полки «Чердак» нет. Куда положить?'],
])('nothing is written that nobody asked for: «%s» sent as %s', (text, type, payload, question) => {
  const documents = [{ id: 'recipe', title: 'Рецепт хлеба' }];
  const meant = asMeant([{ type, payload }], { ...shelves, text, documents });
  // Only the number of actions is compared, together with the exact question. A question goes with
  // none and null goes with one, the same exclusion that the first table checks.
  expect([meant.actions.length, meant.question]).toEqual([question ? 0 : 1, question]);
});

// `change` holds what the follow-up adds to the task made just before, and null means that it is
// an order of its own. "в пятницу" alone gives only a date, whereas "в пятницу планёрка" names a
// new matter. When only a day is added, the title that was proposed again must not come through,
// or "К субботе" would replace the real title.
test.each<[text: string, payload: Record<string, unknown>, change: object | null]>([
  ['в пятницу', { title: 'Помыть фургон в пятницу', due_date: '2027-01-01' }, { due_date: '2027-01-01' }],
  ['к субботе', { title: 'К субботе', due_date: '2027-01-02' }, { due_date: '2027-01-02' }],
  ['внутри тоже', { title: 'Помыть фургон внутри' }, { title: 'Помыть фургон внутри' }],
  ['в пятницу планёрка', { title: 'Планёрка', due_date: '2027-01-01' }, null],
  ['и зал', { title: 'Помыть зал' }, null],
])('a message that only completes the order before it makes no second task: «%s»', (text, payload, change) => {
  // The previous order as it was carried out, without an id. The expected id `van` is found only
  // in the task list below, under the same title, so the two titles have to stay equal.
  const made = { type: 'CREATE_TASK_DRAFT', payload: { title: 'Помыть фургон', assignee_name: 'Вера Сомова' } };
  const known = { ...shelves, text, people, carriedOut: [made] };
  // `text` is the follow-up alone, while `heard` joins it to the order before it. Both are needed
  // to see the case: alone, "внутри тоже" says nothing about a van, and in the joined text the day
  // or the addition can no longer be told from the first order.
  const { actions } = asMeant([{ type: made.type, payload }], {
    ...{ ...known, heard: `Вере помыть фургон ${text}` },
    tasks: [...tasks, { id: 'van', title: 'Помыть фургон', status: 'todo' }],
  });
  // Where `change` is null the proposal has to pass through untouched, which the whole-object
  // comparison checks. Otherwise the update may contain the id and the added fields and nothing
  // more, so the assignee of the first order is not written again.
  expect(actions).toEqual([
    change ? { type: 'UPDATE_TASK_DRAFT', payload: { id: 'van', ...change } } : { type: made.type, payload },
  ]);
});

const UPDATE_TASK = 'UPDATE_TASK_DRAFT';
const CREATE_TASK = 'CREATE_TASK_DRAFT';
const OFFICE = ['Анна Крылова', 'Вера Лосева', 'Нина Рябова', 'Глеб Носов', 'Марат Юнусов'];
/**
 * The fence already belongs to one of the people in OFFICE. Rows can therefore mention the present
 * assignee as the reason for handing the task over, and must not take that person's absence for a
 * fact about the work.
 */
const FENCE = { id: 'fence', title: 'Покрасить забор', status: 'todo', assignee_name: 'Глеб Носов' };

// `sent` lacks the id, which the test adds on both sides. The rows separate a field from mere
// talk: a date that belongs to a person's absence or a supplier's failure is dropped, but the same
// kind of sentence stays once the user asks for it in the description. The 9:20 row is the reverse
// case, where the time is meant for the description and the proposed due date has to go. Days
// worked out from words are matched by pattern, because they depend on when the test runs.
test.each<[text: string, sent: Record<string, unknown>, meant: object]>([
  // Of whoever leaves a task a reason is told, and neither its day nor its text.
  [
    'Глеб до четверга на учёбе, забор покрасит Марат',
    { assignee_name: 'Марат Юнусов', due_date: '2026-12-31', description: 'Глеб на учёбе до четверга' },
    { assignee_name: 'Марат Юнусов' },
  ],
  [
    'Забор сдвинь на субботу, поставщик краску не довёз',
    { due_date: '2027-01-02', description: 'Поставщик не довёз краску', status: 'blocked' },
    { due_date: '2027-01-02' },
  ],
  ...[
    'Забор отдай Марату, ключи у Веры',
    'Забор отдай Марату и запиши, что ключи у Веры',
    'Забор отдай Марату, допиши в описание: ключи у Веры',
  ].map((text): [string, Record<string, unknown>, object] => {
    // The same object serves as proposal and expectation: the note about the keys must survive
    // whether or not the user says where to write it. Three wordings share it so that the explicit
    // request does not become a condition.
    const sent = { assignee_name: 'Марат Юнусов', description: 'Ключи у Веры' };
    return [text, sent, sent];
  }),
  [
    'Забор отдай Марату, допиши в описание: Глеб в отпуске до 10 января',
    { assignee_name: 'Марат Юнусов', description: 'Глеб в отпуске до 10 января' },
    { assignee_name: 'Марат Юнусов', description: 'Глеб в отпуске до 10 января' },
  ],
  [
    'Забор начнём в 9:20, поправь в описании',
    { description: 'начало в 9:20', due_date: '2026-12-31T06:20:00.000Z' },
    { description: 'начало в 9:20' },
  ],
  // What a small model forgets is said in a clause of its own.
  [
    'Забор отдай Марату, срок пятница, и приоритет ему высокий',
    { assignee_name: 'Марат Юнусов' },
    { assignee_name: 'Марат Юнусов', priority: 'high', due_date: expect.stringMatching(/^\d{4}-\d\d-\d\d$/) },
  ],
  [
    'Забор приоритет низкий и перенеси на 12 января',
    { priority: 'low' },
    { priority: 'low', due_date: expect.stringMatching(/-01-12$/) },
  ],
  ['Забор отдай Марату, в пятницу он в городе', { assignee_name: 'Марат Юнусов' }, { assignee_name: 'Марат Юнусов' }],
])('an edit changes what was said of the task, and nothing else: «%s»', (text, sent, meant) => {
  // The time zone belongs to the row with 9:20: Moscow is three hours ahead of UTC, so the
  // proposed 06:20Z is that very time of day. The test can thus show that the date is dropped for
  // where it was said, and not because the hour fails to match.
  const known = { text, earlier: '', assets, sections, people: OFFICE, tasks: [FENCE], timeZone: 'Europe/Moscow' };
  const { actions } = asMeant([{ type: UPDATE_TASK, payload: { id: 'fence', ...sent } }], known);
  // Compared whole, so neither `_to_confirm` nor a leftover field may appear: leaving out what was
  // not said of the task is expected to happen silently.
  expect(actions).toEqual([{ type: UPDATE_TASK, payload: { id: 'fence', ...meant } }]);
});

const TO_NINA = { assignee_name: 'Нина Рябова' };
const WEEKLY = { frequency: 'weekly', interval: 1 };

// `meant` lists what remains beside the title. The speaker as assignee is dropped in two rows
// because the message gives the work to nobody, and in the second of them the date goes too. "По
// средам" makes a weekly rule, even in place of a proposed daily one, but only when it is the work
// that repeats: a colleague on duty on Wednesdays, or a schedule drawn up for each Wednesday,
// makes none. "Шатается" joins the title since it is what is wrong with the table, while "люди
// ждут" only gives the reason for hurry.
test.each<[text: string, sent: Record<string, unknown>, meant: object]>([
  ['разложить журналы, дело терпит', { title: 'Разложить журналы', priority: 'low' }, { priority: 'low' }],
  [
    'надо завтра вызвать электрика',
    { title: 'Вызвать электрика', due_date: '2026-12-28', assignee_name: 'Анна Крылова' },
    { due_date: '2026-12-28' },
  ],
  [
    'надо вызвать электрика, важно',
    { title: 'Вызвать электрика', priority: 'high', due_date: '2026-12-28', assignee_name: 'Анна Крылова' },
    { priority: 'high' },
  ],
  [
    'по средам мыть бокс',
    { title: 'Мыть бокс', due_date: '2026-12-30' },
    { due_date: '2026-12-30', repeat_rule: WEEKLY },
  ],
  [
    'по средам мыть бокс',
    { title: 'Мыть бокс', due_date: '2026-12-30', priority: 'high', repeat_rule: { frequency: 'daily', interval: 1 } },
    { due_date: '2026-12-30', repeat_rule: WEEKLY },
  ],
  ['Нине купить торт, она по средам дежурит', { title: 'Купить торт', ...TO_NINA }, TO_NINA],
  ['составить график на каждую среду', { title: 'Составить график на каждую среду' }, {}],
  [
    'Нине стол у входа, шатается',
    { title: 'Стол у входа', ...TO_NINA },
    { title: 'Стол у входа, шатается', ...TO_NINA },
  ],
  ['Нине касса, люди ждут', { title: 'Касса', ...TO_NINA }, TO_NINA],
])('a new task holds what was said of it, and nothing else: «%s»', (text, sent, meant) => {
  const known = { text, earlier: '', assets, sections, people: OFFICE, speaker: 'Анна Крылова', tasks };
  const { actions } = asMeant([{ type: CREATE_TASK, payload: sent }], known);
  // The proposed title goes in first and `meant` is spread over it, so rows leave the title out
  // unless it has to change, as in the one about the table at the entrance.
  expect(actions).toEqual([{ type: CREATE_TASK, payload: { title: sent.title, ...meant } }]);
});

// The proposal picks card `a` both times, and the stock would cover 20 from either card. Only the
// words can therefore justify the choice: "тетрадей" fits both names equally well and leads to the
// question, while "в клетку" fits one of them.
test('goods that the words name no better than others are asked for', () => {
  const paper = [card('a', 'Тетрадь в клетку', 200, 'hall'), card('b', 'Тетрадь в линейку', 150, 'hall')];
  const sold = (text: string) =>
    asMeant([{ type: MOVE, payload: issued('a', 20) }], { text, earlier: '', assets: paper, sections, tasks });
  expect(sold('Продали 20 тетрадей')).toMatchObject({
    actions: [],
    question: 'Какая позиция: Тетрадь в клетку, Тетрадь в линейку?',
  });
  expect(sold('Продали 20 тетрадей в клетку').actions).toMatchObject([{ payload: { asset_id: 'a' } }]);
});

test('amounts that a picture shows are nobody’s invention', () => {
  // The 7 does not occur in the text. With a picture it may have been read from there and is
  // accepted; without one it has no source, so the amount is asked for. The flag is the sole
  // difference between the two calls.
  const read = (hasPictures: boolean) =>
    asMeant([{ type: MOVE, payload: issued('flour', 7) }], {
      ...{ text: 'Запиши по накладной муку', earlier: '', assets, sections, tasks },
      hasPictures,
    }).question;
  expect([read(true), read(false)]).toEqual([null, 'Какое количество записать?']);
});

test('each of several things has the number that stands before it, and none has its price', () => {
  const plate = card('plate', 'Тарелка', 30, 'hall');
  // The position of a number picks the card: the first belongs to the plates and the second to the
  // trays, so at most two can be passed. The result lists the booked amounts in the same order.
  const booked = (text: string, ...quantities: number[]) =>
    asMeant(
      quantities.map((quantity, at) => ({ type: MOVE, payload: issued(['plate', 'tray'][at], quantity) })),
      { text, earlier: '', assets: [plate, card('tray', 'Поднос', 6, 'hall')], sections, tasks },
    ).actions.map(({ payload }) => payload.quantity_change);
  expect(booked('Продали 3 тарелки и поднос', 3, 3)).toEqual([3, 1]);
  expect(booked('Тарелки и подносы по 3 разбились', 3, 3)).toEqual([3, 3]);
  expect(booked('Продали тарелку за 300 и поднос за 700', 1, 1)).toEqual([1, 1]);
});

/**
 * A second stock with names that are easily confused: two lamps that differ in one digit and two
 * jars that differ in volume. Feed and sand are kept in kilograms, so 500 g has to become 0.5 and
 * half a tonne 500. The balances count too: "Пакеты все промокли" means all 90, and 850 of sand
 * less the 100 used gives the 750 that the model proposed as the movement.
 */
const barn = [
  { ...card('feed', 'Комбикорм стартовый', 320, 'pantry'), unit: 'кг' },
  { ...card('sand', 'Песок речной', 850, 'pantry'), unit: 'кг' },
  card('lamp4', 'Лампа H4', 11, 'pantry'),
  card('lamp7', 'Лампа H7', 20, 'pantry'),
  card('bag', 'Пакет подарочный', 90, 'pantry'),
  card('shears', 'Ножницы', 6, 'pantry'),
  card('gloves', 'Перчатки', 30, 'pantry'),
  card('jar1', 'Банка 1 л', 60, 'pantry'),
  card('jar3', 'Банка 3 л', 60, 'pantry'),
  card('till', 'Касса', 1000, null, 'account'),
];
/**
 * Returns a whole call, type included, where `issued` and `came` return the payload alone. `more`
 * is spread last, so it can add a field such as the unit of the half tonne or replace one of the
 * first three.
 */
const moved = (event_type: string, asset_id: string, quantity_change: number, more = {}) => ({
  type: MOVE,
  payload: { event_type, asset_id, quantity_change, ...more },
});

// Expected pairs hold the kind of movement and the amount, in the order of the result. For 12 bags
// at 540 the model booked 540 bags received; the outcome is 540 issued as money, followed by 12
// received. Where sand and scissors had swapped numbers, 12 and 8 go back to the noun they stand
// before, but "соответственно" assigns 10 and 15 by order. A pair of gloves is one unit of that
// card. A lamp with no type named is asked about, although the model had picked one.
test.each<[text: string, calls: ReturnType<typeof moved>[], meant: string | [type: string, amount: number][]]>([
  [
    'Ножниц 5 привезли, а пакетов 10 забрала столовая',
    [moved('received', 'shears', 5), moved('received', 'bag', 10)],
    [
      ['received', 5],
      ['issued', 10],
    ],
  ],
  [
    'Ушло 12 кг песка и 8 ножниц',
    [moved('issued', 'sand', 8), moved('issued', 'shears', 12)],
    [
      ['issued', 12],
      ['issued', 8],
    ],
  ],
  [
    'Песок и корм привезли, 10 и 15 кг соответственно',
    [moved('received', 'sand', 10), moved('received', 'feed', 15)],
    [
      ['received', 10],
      ['received', 15],
    ],
  ],
  ['Продали пару перчаток', [moved('issued', 'gloves', 1)], [['issued', 1]]],
  ['На кассу ушло 500 г корма', [moved('issued', 'feed', 500)], [['issued', 0.5]]],
  ['Песка использовали 100 кило, осталось 750', [moved('issued', 'sand', 750)], [['issued', 100]]],
  ['Привезли полтонны песка', [moved('received', 'sand', 0.5, { unit: 'т' })], [['received', 500]]],
  ['Пришло 6 ламп аш четыре', [moved('received', 'lamp4', 17)], [['received', 6]]],
  ['Пакеты все промокли, спиши', [moved('written_off', 'bag', 1)], [['written_off', 90]]],
  ['Одни ножницы сломались, спиши', [moved('written_off', 'shears', 6)], [['written_off', 1]]],
  ['Отдали Роману полторы штуки из кассы', [moved('issued', 'till', 1500)], [['issued', 1500]]],
  [
    'Купили 12 пакетов за 540 рублей из кассы',
    [moved('received', 'bag', 12), moved('issued', 'bag', 540)],
    [
      ['received', 12],
      ['issued', 540],
    ],
  ],
  [
    'взяли 12 пакетов за 540, из кассы',
    [moved('issued', 'till', 540)],
    [
      ['issued', 540],
      ['received', 12],
    ],
  ],
  ['Лампу чинили на 21 500 из кассы', [moved('issued', 'till', 21500)], [['issued', 21500]]],
  [
    'Привезли 12 пакетов за 540',
    [moved('received', 'bag', 540)],
    [
      ['issued', 540],
      ['received', 12],
    ],
  ],
  ['Вера взяла подарочные пакеты', [moved('issued', 'bag', 1)], 'Какое количество'],
  ['Роман взял 4 лампы', [moved('issued', 'lamp7', 4)], 'Какая позиция: Лампа H4, Лампа H7?'],
])('what is said of each thing: «%s»', (text, calls, meant) => {
  const { actions, question } = asMeant(calls, { text, earlier: '', assets: barn, sections, tasks, people });
  if (typeof meant === 'string') expect(question).toContain(meant);
  else expect(actions.map(({ payload }) => [payload.event_type, payload.quantity_change])).toEqual(meant);
});

// The cards say nothing of large or small, they give one and three litres, so the size has to be
// understood by comparing the two. The proposal is already right, and the test holds it unchanged:
// the small jars must not turn the 20 into a doubtful number, which a hint would show.
test('each number has its own size: «20 больших банок и 10 маленьких»', () => {
  const text = 'Взяли 20 больших банок и 10 маленьких';
  const calls = [moved('issued', 'jar3', 20), moved('issued', 'jar1', 10)];
  const { actions, hints } = asMeant(calls, { text, earlier: '', assets: barn, sections, tasks, people });
  expect([actions.map(({ payload }) => payload.asset_id), hints]).toEqual([['jar3', 'jar1'], []]);
});

// The batch carries balances, but the message speaks of what arrived. Bags stand at 90 and feed at
// 320, so taking 20 and 300 as new balances would lower both. The expected movements have the
// stated amounts themselves, not the differences from the stock.
test('a batch of new balances is what has come of each', () => {
  const items = [
    { id: 'bag', quantity: 20 },
    { id: 'feed', quantity: 300 },
  ];
  const text = 'Пришло 20 подарочных пакетов и 300 кг стартового комбикорма';
  const known = { text, earlier: '', assets: barn, sections, tasks };
  const { actions } = asMeant([{ type: 'UPDATE_ASSETS_BATCH', payload: { items } }], known);
  expect(actions.map(({ payload }) => payload.quantity_change)).toEqual([20, 300]);
});

// The parameter is the kind of movement that a model may use for the receiving account. All three
// must merge with the issue from the till, or the 200 would be booked as two separate movements
// and, for 'issued', would leave both accounts.
test.each(['received', 'transferred', 'issued'])(
  'money out of one account and %s into another is one transfer',
  (into) => {
    const side = (event_type: string, asset_id: string) => ({
      type: MOVE,
      payload: { event_type, asset_id, quantity_change: 200 },
    });
    // This name hides the helper `moved` within the callback, so the two calls are built with
    // `side`.
    const moved = { text: 'Переложила 200 из кассы в сейф', earlier: '', assets, sections, tasks };
    // The receiving side is passed first on purpose: which account is the source has to follow
    // from the movements and the words, not from the order of the calls.
    expect(asMeant([side(into, 'safe'), side('issued', 'till')], moved).actions).toMatchObject([
      { type: 'TRANSFER_MONEY', payload: { from_asset_id: 'till', to_asset_id: 'safe', quantity_change: 200 } },
    ]);
  },
);

test('what a movement does is no task as well, unless it is still to be done', () => {
  const out = {
    type: MOVE,
    payload: { event_type: 'issued', asset_id: 'flour', quantity_change: 2, target_location: 'Зал' },
  };
  const task = { type: 'CREATE_TASK_DRAFT', payload: { title: 'Выдать муку', due_date: '2027-01-02' } };
  // Gives only the types, so the first case can require that the movement stands alone. The second
  // also contains a movement that took place, hence the looser check that the task is among the
  // results: "завтра опять" makes it further work and not an echo of the issue.
  const typesOf = (text: string) =>
    asMeant([out, task], { text, earlier: '', assets, sections, tasks }).actions.map(({ type }) => type);
  expect(typesOf('Выдай 2 кг ржаной муки в зал')).toEqual([MOVE]);
  expect(typesOf('Выдали 2 кг ржаной муки в зал, завтра опять выдать муку')).toContain('CREATE_TASK_DRAFT');
});

test('a debtor is known in whatever case he is named', () => {
  // The debt card has the name in the genitive and capitalised, while the message has it in the
  // nominative and in small letters. Once they are matched, the receipt stays as proposed and 700
  // is issued from the debt card, which takes what is owed from 2000 to 1300.
  const payload = { ...issued('till', 700), event_type: 'received' };
  const owed = [...assets, card('owed', 'Долг Ветрова', 2000, null, 'debt')];
  const known = { text: 'ветров вернул 700 долга налом', earlier: '', assets: owed, sections, tasks };
  expect(asMeant([{ type: MOVE, payload }], known).actions).toMatchObject([
    { payload },
    { payload: issued('owed', 700) },
  ]);
});

// Neither message contains the word for debt, so the card has to be found by the rest of its name.
// The note in the second row even calls the payment a purchase, and still the existing debt
// decides. The shared stock holds another debt, to the mill, so picking the first debt in the list
// would fail.
test.each([
  ['погасили текстиль-опту 300 из кассы', 'Долг Текстиль-опту', 'Погашение долга Текстиль-опту'],
  ['за печь 300 отдали из кассы', 'Долг за печь', 'Покупка печи'],
])('«%s» pays off «%s»', (text, name, note) => {
  const payload = { ...issued('till', 300), note };
  const owed = [...assets, card('cloth', name, 600, null, 'debt')];
  const { actions } = asMeant([{ type: MOVE, payload }], { text, earlier: '', assets: owed, sections, tasks });
  expect(actions).toMatchObject([{ type: 'PAY_DEBT', payload: { debt_asset_id: 'cloth', cash_asset_id: 'till' } }]);
});

// Both calls take the same 200 from the same till. Kept together they would bring it from 1000 to
// 600, where only 200 were paid. The repayment is the one to keep because it also reduces the
// debt; the note on the expense does not make it a separate payment.
test('a payment with its expense beside it is booked once', () => {
  const paid = { type: 'PAY_DEBT', payload: { quantity_change: 200, debt_asset_id: 'debt', cash_asset_id: 'till' } };
  const expense = { type: MOVE, payload: { ...issued('till', 200), note: 'Помол' } };
  const known = { text: 'Мельнице отдали 200 из кассы', earlier: '', assets, sections, tasks };
  expect(asMeant([paid, expense], known).actions).toEqual([paid]);
});

test.each([
  [true, ['20', '20 штук', 'больших', 'в пятницу', 'ой, 20', 'ошиблась, там 20', 'не Вере, а Роману']],
  [false, ['ещё 20', 'и лейку', 'съела яблоко', 'спиши чашку', 'спасибо', 'дальше', 'не надо']],
])('a message that only completes or corrects the one before changes it: %s', (isChange, texts) => {
  // Filters for the texts that were judged wrongly and expects none, so a failure prints the
  // offending messages themselves and not just a boolean. The order before is the same for all of
  // them: "20" replaces its 10, while "ещё 20" asks for more and is no correction.
  expect(texts.filter((text) => changesLast(text, 'Отдай Вере 10 чашек') !== isChange)).toEqual([]);
});

// The tray appears among the proposals, the actions done and the fourth argument. The reply "три"
// gives no new order, so the repeated tray is dropped and the flour remains. "Ещё один" asks for
// another, and the very same call must then be kept although it equals one already done.
test('after the answer to a question only what it was about is left to do', () => {
  const [tray, flour] = [issued('tray', 1), issued('flour', 3)].map((payload) => ({ type: MOVE, payload }));
  expect(stillToDo([tray, flour], 'три', [tray], [tray])).toEqual([flour]);
  expect(stillToDo([tray], 'ещё один', [tray], [tray])).toEqual([tray]);
});

test('after «дальше» nothing is booked a second time, and a new order may repeat an old one', () => {
  const payload = { event_type: 'received', asset_id: 'flour', quantity_change: 5 };
  // The recorded action has an extra `asset_name`, so a repeat cannot be recognised by comparing
  // payloads whole. The tray in the second proposal has the same kind and amount but another card,
  // and that is enough to make it new. With "ещё 5" in the message both proposals stay, the
  // repeated one too.
  const done = [{ type: MOVE, payload: { ...payload, asset_name: 'Мука ржаная' } }];
  const again = [
    { type: MOVE, payload },
    { type: MOVE, payload: { ...payload, asset_id: 'tray' } },
  ];
  expect(stillToDo(again, 'дальше', done)).toEqual([again[1]]);
  expect(stillToDo(again, 'привезли ещё 5 муки', done)).toEqual(again);
});

// A thousand cards share the word for flour, and the text repeats it 1500 times in about 19 500
// characters, so work done for every pairing of word and card adds up quickly. Only the time
// counts here and the result is ignored. The limit of ten seconds leaves room for a slow machine;
// a new step in asMeant that goes over all cards for each word is what this test would catch.
test('a pasted conversation about one of many kinds is read in seconds', () => {
  const kinds = Array.from({ length: 1000 }, (_, at) => card(`flour${at}`, `Мука сорт ${at}`, 5, 'pantry'));
  const text = 'вернули муку '.repeat(1500);
  const begun = performance.now();
  asMeant([{ type: MOVE, payload: { event_type: 'received', asset_id: 'flour1', quantity_change: 5 } }], {
    text,
    earlier: '',
    assets: kinds,
    sections,
    tasks,
  });
  // It takes one, or half a minute.
  expect(performance.now() - begun).toBeLessThan(10_000);
});
