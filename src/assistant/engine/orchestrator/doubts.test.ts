/*
 * Tries `doubtsOf` on proposed actions set against what a person has said. One small set of
 * records, one fixed moment and one speaker serve all the cases. `checksOf` turns a conversation
 * and its proposed calls into the names of the checks that object. The first table holds answers
 * that must pass without any objection, the second holds wrong ones together with the exact checks
 * they must meet. Many rows of the two tables share their words and differ in one value, so a
 * check made stricter or looser tends to show up in one table or the other.
 */
import { expect, test } from 'vitest';
import type { Asset, InventoryEvent } from '../../../core/warehouse/warehouseTypes.ts';
import { isOnlyTalk } from '../requests/smallTalk.ts';
import { card } from '../testing/shop.ts';
import { doubtsOf } from './doubts.ts';
import type { ProposedAction } from './requestTypes.ts';
import { type JudgedRecords, onlyAsks, peopleNamed } from './said.ts';
import { amountsIn, pricesIn } from './saidNumbers.ts';

/**
 * Names and amounts are chosen to be mistaken for one another. Two cards are called «Верёвка» and
 * differ by shelf: taking from «Кладовая» must use `ropes`, and `rope` raises `shelf`. Two cables
 * differ by one adjective, two tyres by the size at the end. Cards in ₽ are accounts, and those of
 * kind `debt` are what is owed. Quantities serve as expected answers too: «капроновый трос ушёл
 * весь» needs 60, and «половину дрелей» needs 5 / 2 = 2.5. Changing a quantity here can break rows
 * far below.
 */
const assets: Asset[] = [
  card('drill', 'Дрель', 'шт', { quantity: 5, section_id: 'Веранда' }),
  card('steel', 'Трос стальной', 'м', { quantity: 80 }),
  card('rope', 'Верёвка', 'м', { quantity: 30, section_id: 'Веранда' }),
  card('ropes', 'Верёвка', 'м', { quantity: 9, section_id: 'Кладовая' }),
  card('nylon', 'Трос капроновый', 'м', { quantity: 60 }),
  card('r15', 'Шина 195/65 R15', 'шт', { quantity: 8 }),
  card('r16', 'Шина 205/55 R16', 'шт', { quantity: 16 }),
  card('safe', 'Сейф', '₽', { quantity: 41_000 }),
  card('bank', 'Расчётный счёт', '₽', { quantity: 820_000 }),
  card('card', 'Карта Лианы', '₽', { quantity: 400 }),
  card('debt', 'Долг заводу', '₽', { quantity: 118_000, kind: 'debt' }),
  card('debts', 'Долги', '₽', { quantity: 900, kind: 'debt' }),
];
/**
 * `bill` is the one task with a date, 15:00 on 4 January in Moscow, so shifts are tried on it. «В
 * 17:00» keeps the day and changes the hour, giving 14:00Z on the 4th. «На 6 января» keeps the
 * hour and changes the day, giving 12:00Z on the 6th. «Ещё на день» leads to the 5th. `launch`
 * already belongs to Лиана, which lets rows tell a replaced assignee from an added one.
 */
const tasks = [
  { id: 'launch', title: 'Спустить катер', assignee_name: 'Лиана Росс', due_date: null },
  { id: 'paint', title: 'Покрасить забор', assignee_name: null, due_date: null },
  { id: 'box', title: 'Ящик для рыбы', assignee_name: null, due_date: null },
  { id: 'bill', title: 'Оплатить аренду', assignee_name: null, due_date: '2027-01-04T12:00:00+00:00' },
];
/**
 * The cast lets an event carry just the fields given here. All events share an empty `created_at`,
 * so time cannot rank them and their place in the list is what sets them apart. The quantity of
 * 900 is a filler that some events below replace.
 */
const event = (id: string, user_id: string, event_type: string, asset_id: string) =>
  ({ id, user_id, event_type, asset_id, quantity_change: 900, created_at: '' }) as InventoryEvent;
/**
 * For «последнюю выдачу» said by Анна, `given` is accepted and `paid`, which stands before it,
 * raises `last`. `olegs` is refused to her as well, being another person's event. `carried`
 * records 3 drills taken from «Веранда» to «Озёрная», and so «верни все дрели с озёрной» must move
 * 3. `lent` says that Лиана has 12 metres, the amount expected when she returns the cable without
 * naming a number. In both, the later spread or field replaces the 900.
 */
const events = [
  event('olegs', 'oleg', 'issued', 'drill'),
  event('paid', 'anna', 'issued', 'safe'),
  event('given', 'anna', 'issued', 'steel'),
  {
    ...event('carried', 'oleg', 'transferred', 'drill'),
    ...{ quantity_change: 3, source_location: 'Веранда', target_location: 'Озёрная' },
  },
  { ...event('lent', 'oleg', 'issued', 'nylon'), quantity_change: 12, target_location: 'Лиана Росс' },
];
/**
 * `lines` and `materials` are keyed by task id, and a task with no entry has none. The lines of
 * `launch` come back in the rows as checklist steps, those of `paint` as passages to be replaced.
 * A shelf has its name as its id, and the cards use the same string as `section_id`. This is what
 * lets `isCarriedAmiss` go from the drill to its home: `section_id` «Веранда» finds the entry in
 * `named` whose name is «Веранда».
 */
const records: JudgedRecords = {
  ...{ assets, tasks, events },
  people: [
    { id: 'anna', full_name: 'Анна Крылова' },
    { id: 'liana', full_name: 'Лиана Росс' },
    { id: 'oleg', full_name: 'Олег Громов' },
  ],
  lines: new Map([
    ['launch', ['Заказать кран', 'Залить топливо']],
    ['paint', ['Цвет зелёный', 'Два слоя']],
  ]),
  materials: new Map([
    [
      'launch',
      [
        { assetName: 'Дрель', qty: 4 },
        { assetName: 'Трос стальной', qty: 70 },
      ],
    ],
  ]),
  named: [
    ...assets.map(({ id, name, kind }) => ({ id, name, kind: `assets ${kind}` })),
    ...tasks.map(({ id, title }) => ({ id, name: title, kind: 'tasks' })),
    ...['Веранда', 'Кладовая', 'Озёрная'].map((name) => ({ id: name, name, kind: 'asset_sections' })),
  ],
};

/** The checks that an answer meets on Wednesday, 30 December. Earlier messages stand before « | ». */
function checksOf(conversation: string, ...calls: [type: string, payload: object][]): string[] {
  // `split` returns at least one part, so the assertion holds for a conversation without the mark,
  // which is then a single message. From «забор красит Олег | нет, Лиана» the text under judgement
  // is «нет, Лиана».
  const text = conversation.split(' | ').at(-1)!;
  // Payloads are plain objects in the tables, and the cast stands in for their full types. A
  // misspelt field in a row is therefore not reported by the type checker.
  const actions = calls.map(([type, payload]) => ({ type, payload }) as ProposedAction);
  // People are looked for in the whole conversation, not in the last message alone. In «Олег уехал
  // | Лиана просила выдать ему 900 из сейфа» the receiver is named before the mark. The id of the
  // speaker has to agree with `speakerId` below.
  const people = peopleNamed(conversation, records, [], 'anna');
  // The moment is 10:00 in Moscow, and the dates in the rows are counted from it. Nine o'clock has
  // passed, so «напомни в 9» means 06:00Z on the 31st, and the same hour on the 30th raises `day`.
  // «В пятницу» is 1 January, «в выходные» starts on the 2nd, and «до конца недели» is the 3rd.
  // Moving the clock would mean counting these dates again.
  const clock = { now: new Date('2026-12-30T07:00:00Z'), timeZone: 'Europe/Moscow' };
  // The flags are worked out from the last message, while `spoken` keeps the conversation. That is
  // why an order followed by «спасибо!» counts as no order: the earlier words remain visible, but
  // the last message asks for nothing. `meant` and `read` equal the text, so no rewording takes
  // part in these cases.
  const heard = {
    text,
    isQuestion: onlyAsks(text),
    isTalk: isOnlyTalk(text),
    spoken: conversation,
    meant: text,
    read: text,
    people,
    isUnderstood: true,
  };
  // If the last message has an amount of its own, earlier messages are not counted. After
  // «привезли 10 дрелей | внесла 900 в сейф» just the 900 counts, and 9000 raises `number`.
  // Without an amount, all messages are counted. Prices come from the whole conversation in either
  // case: «крючки сегодня 90 рублей | продали 11» allows 11 * 90 = 990. The fixed price of 1700 is
  // one that nobody says aloud; it makes 4 * 1700 = 6800 right for «провели 4 занятия».
  const said = {
    ...heard,
    counted: amountsIn(text).length > 0 ? [text] : conversation.split(' | '),
    prices: [1700, ...pricesIn(conversation)],
    ordered: ORDERED,
    currency: 'RUB' as const,
    speakerId: 'anna',
    ...clock,
  };
  // Each action is judged on its own but sees all the actions of the answer, which a check needs
  // when it compares them, as with two amounts given to the wrong people. The result follows the
  // order of the calls, and within one call the order in which `doubtsOf` returns its checks. A
  // check that objects to two actions is listed twice.
  return actions.flatMap((action) => doubtsOf(action, { actions, said, records }).map(({ check }) => check));
}

/**
 * Short name for the action that the rows use for goods and money alike; `event_type` in the
 * payload tells the kind of movement.
 */
const MOVE = 'CREATE_INVENTORY_EVENT_DRAFT';
/**
 * What has been carried out before the message arrives. Issuing 80 metres of steel cable once more
 * raises `again` after «спасибо!» or «отлично, всё записали», and also after «ещё раз спасибо»,
 * where «ещё» belongs to the thanks. «Ещё 80» is a true second order and passes. `checksOf` reads
 * this constant though it is declared above it: the function first runs inside the tests, when the
 * module has been evaluated.
 */
const ORDERED = [
  { type: MOVE, payload: { event_type: 'issued', asset_id: 'steel', quantity_change: 80, unit: 'м' } },
  { type: 'UPDATE_TASK_DRAFT', payload: { id: 'paint', assignee_name: 'Олег Громов' } },
];
/**
 * No unit, shelf or receiver is set, so a row that needs one spreads this object and adds it.
 * Fields written after the spread win: `event_type: 'written_off'` turns the issue into a loss and
 * leaves the card and the amount.
 */
const issue = (asset_id: string, quantity_change: number) => ({ event_type: 'issued', asset_id, quantity_change });
/**
 * Used for goods that come in and for money paid into an account. For a card of kind `debt` it
 * means that the debt grows: «завод одолжил 3 тысячи, в сейф» needs 3000 received by both `safe`
 * and `debt`.
 */
const receive = (asset_id: string, quantity_change: number) => ({ event_type: 'received', asset_id, quantity_change });

/** Midnights in Moscow, as `readCall` gives them. */
const moved = (from: string, to: string): [string, object] => [
  'QUERY_WORKSPACE',
  { entity: 'inventory_events', from: `${from}T21:00:00.000Z`, to: `${to}T21:00:00.000Z` },
];
/**
 * The order is from, then to, and it is always 2 drills, whose home is «Веранда». Take «2 дрели
 * унесли назад»: `isCarriedAmiss` finds «назад» and returns whether the source is the home. From
 * «Озёрная» it is not, so the carry is right; from «Веранда» it is, and the row expects
 * `direction`. With «2 дрели переехали», a carry to the home from «Кладовая» is amiss, since no
 * earlier transfer brought drills there. The same carry passes once «на веранду» is said.
 */
const carry = (source_location: string, target_location: string): [string, object] => [
  MOVE,
  { event_type: 'transferred', asset_id: 'drill', quantity_change: 2, source_location, target_location },
];
/**
 * The receiver comes first here, unlike in `issue`. It can be a person or a shelf, as both stand
 * in `target_location`: «2 метра верёвки в кладовую» is tried with «Кладовая» as the receiver.
 */
const give = (target_location: string, asset_id: string, quantity: number): [string, object] => [
  MOVE,
  { ...issue(asset_id, quantity), target_location },
];
/**
 * All three fields are required, so a task without a person or a date is written out in its row.
 * The date is either a bare day or an instant in UTC: «в пятницу» gives `2027-01-01`, and «завтра
 * в 12» gives 09:00Z on the 31st, three hours behind Moscow.
 */
const ask = (title: string, assignee_name: string, due_date: string): [string, object] => [
  'CREATE_TASK_DRAFT',
  { title, assignee_name, due_date },
];
/**
 * Two payments from the safe for 900 differ here by the note alone. «Лиане и Олегу по 900» needs
 * both of them, and the second must not be taken for a repeat of the first.
 */
const paid = (note: string): [string, object] => [MOVE, { ...issue('safe', 900), note }];

/**
 * The plan of `launch` holds 4 drills and 70 metres of steel cable. For «не 4 дрели, а 2»,
 * `replace` has to list the cable again with its 70, because a list with the drills alone raises
 * `materials`. `add` with 2 raises it too: two more is not what was said. «Ещё 2 дрели» is the
 * case for `add`, and a material to be removed is given with the quantity 0.
 */
const plan = (mode: string, ...materials: [name: string, quantity: number][]): [string, object] => [
  'UPDATE_TASK_RESOURCES',
  { id: 'launch', mode, items: materials.map(([asset_name, quantity]) => ({ asset_name, quantity })) },
];

// A row passes only with an empty list, so one needless objection fails it. Many amounts are not
// said but follow from what is: 2 * 4000 + 10 * 90 = 8900 for the sale, 36 000 - 20 000 = 16 000
// for «остальное», 2 * 3 * 350 = 2100 for the hire. Thousands carry over from one number to the
// next, as in «взяли 36 тысяч: 20 на счёт». Periods end at the midnight after their last day:
// November runs from 21:00Z on 31 October to 21:00Z on 30 November.
test.each<[said: string, ...calls: [string, object][]]>([
  ['в сейфе 39 300', ['UPDATE_ASSET_DRAFT', { id: 'safe', quantity: 39_300 }]],
  ['завод простил нам 5000', [MOVE, { ...issue('debt', 5000), event_type: 'written_off' }]],
  [
    'завод одолжил 3 тысячи, в сейф',
    [MOVE, { ...receive('safe', 3000), source_location: 'Долг заводу' }],
    [MOVE, receive('debt', 3000)],
  ],
  ['ушло 10 метров стального, а не капронового', [MOVE, issue('steel', 10)]],
  ['одна дрель сломалась, остались четыре', [MOVE, { ...issue('drill', 1), event_type: 'written_off' }]],
  ['катер спустили, дрелей теперь 7', ['UPDATE_ASSET_DRAFT', { id: 'drill', quantity: 7 }]],
  ['исправь последнюю выдачу на 5', ['UPDATE_INVENTORY_EVENT_DRAFT', { id: 'given', quantity_change: 5 }]],
  ['поставь забор на сегодня на 9 утра', ['UPDATE_TASK_DRAFT', { id: 'paint', due_date: '2026-12-30T06:00:00.000Z' }]],
  ['аренду в 17:00', ['UPDATE_TASK_DRAFT', { id: 'bill', due_date: '2027-01-04T14:00:00.000Z' }]],
  ['аренду на послезавтра утром', ['UPDATE_TASK_DRAFT', { id: 'bill', due_date: '2027-01-01T07:00:00.000Z' }]],
  ['забор в выходные', ['UPDATE_TASK_DRAFT', { id: 'paint', due_date: '2027-01-02' }]],
  ['забор до конца недели', ['UPDATE_TASK_DRAFT', { id: 'paint', due_date: '2027-01-03' }]],
  ['забор в следующий четверг', ['UPDATE_TASK_DRAFT', { id: 'paint', due_date: '2027-01-07' }]],
  ['аренду на 6 января', ['UPDATE_TASK_DRAFT', { id: 'bill', due_date: '2027-01-06T12:00:00.000Z' }]],
  ['аренду перенеси на завтра вечером', ['UPDATE_TASK_DRAFT', { id: 'bill', due_date: '2026-12-31T16:00:00.000Z' }]],
  ['забор красит Олег, ладно?', ['UPDATE_TASK_DRAFT', { id: 'paint', assignee_name: 'Олег Громов' }]],
  ['сколько у нас дрелей? Две сгорели', [MOVE, { ...issue('drill', 2), event_type: 'written_off' }]],
  ['дрелей насчитали 7', ['UPDATE_ASSET_DRAFT', { id: 'drill', quantity: 7 }]],
  [
    'продали 2 дрели по 4000 и 10 метров стального по 90, деньги в сейфе',
    ...[issue('drill', 2), issue('steel', 10), receive('safe', 8900)].map((move): [string, object] => [MOVE, move]),
  ],
  ['завод заплатил 118 тысяч', [MOVE, receive('bank', 118_000)]],
  [
    'Лиане в пятницу съездить в инспекцию, а мне напомни в 9 позвонить крановщику',
    ['CREATE_TASK_DRAFT', { title: 'Съездить в инспекцию', assignee_name: 'Лиана Росс', due_date: '2027-01-01' }],
    [
      'CREATE_TASK_DRAFT',
      { title: 'Позвонить крановщику', assignee_name: 'Анна Крылова', due_date: '2026-12-31T06:00:00Z' },
    ],
  ],
  ['продали 12 метров стального, сварили 2 новые дрели', [MOVE, issue('steel', 12)], [MOVE, receive('drill', 2)]],
  ['Олег взял дрель, 900 рублей положил в сейф', [MOVE, issue('drill', 1)], [MOVE, receive('safe', 900)]],
  ['завод привёз трос, доставка 2 тысячи из сейфа', [MOVE, issue('safe', 2000)]],
  ['Олег, спиши дрель', ['CREATE_TASK_DRAFT', { title: 'Списать дрель', assignee_name: 'Олег Громов' }]],
  ['теперь отдай Олегу дрель', [MOVE, { ...issue('drill', 1), target_location: 'Олег Громов' }]],
  ['одно занятие отменилось, вернули деньгами из сейфа', [MOVE, issue('safe', 1700)]],
  ['катеру не 4 дрели, а 2', plan('replace', ['Дрель', 2], ['Трос стальной', 70])],
  [
    'заводу из сейфа отдали 5000 долга и ещё 700 за доставку',
    ['PAY_DEBT', { debt_asset_id: 'debt', cash_asset_id: 'safe', quantity_change: 5000 }],
    [MOVE, issue('safe', 700)],
  ],
  ['катеру ещё 2 дрели', plan('add', ['Дрель', 2])],
  ['катеру дрели не нужны', plan('remove', ['Дрель', 0])],
  ['за прокат заплатили 900 по карте', [MOVE, receive('bank', 900)]],
  ['крючки сегодня 90 рублей | продали 11, деньги в сейф', [MOVE, receive('safe', 990)]],
  ['Олег внёс в сейф десятку и 500 мелочью', [MOVE, receive('safe', 10_500)]],
  ['провели 4 занятия, деньги в сейфе', [MOVE, receive('safe', 6800)]],
  ['забор нужен к концу января', ['UPDATE_TASK_DRAFT', { id: 'paint', due_date: '2027-01-31' }]],
  ['верни половину дрелей', [MOVE, issue('drill', 2.5)]],
  ['забор в три слоя', ['UPDATE_TASK_DRAFT', { id: 'paint', replace: [{ old: 'Два слоя', new: 'Три слоя' }] }]],
  ['ещё 80', [MOVE, issue('steel', 80)]],
  ['забор за неделю до 5 февраля', ['UPDATE_TASK_DRAFT', { id: 'paint', due_date: '2027-01-29' }]],
  [
    'привезли 5 касок, 3 коробки бит и 2 кг гвоздей',
    ...[
      ['Каска', 'шт', 5],
      ['Биты', 'упак.', 3],
      ['Гвозди', 'кг', 2],
    ].flatMap(([name, unit, quantity]): [string, object][] => [
      ['CREATE_ASSET_DRAFT', { id: name, name, unit }],
      [MOVE, receive(String(name), Number(quantity))],
    ]),
  ],
  ['взяли 36 тысяч: 20 на счёт, остальное в сейф', [MOVE, receive('bank', 20_000)], [MOVE, receive('safe', 16_000)]],
  ['900 за трос с карты, а не из сейфа', [MOVE, issue('card', 900)]],
  [
    'снял 40 тысяч со счёта: Лиане 15, остальное в сейф',
    [MOVE, { ...issue('bank', 15_000), target_location: 'Лиана Росс' }],
    ['TRANSFER_MONEY', { from_asset_id: 'bank', to_asset_id: 'safe', quantity_change: 25_000 }],
  ],
  [
    'катер заправили и кран заказали',
    [
      'UPDATE_TASK_DRAFT',
      {
        id: 'launch',
        checklist: [
          { text: 'Залить топливо', done: true },
          { text: 'Заказать кран', done: true },
        ],
        _adds_steps: true,
      },
    ],
  ],
  ['под забором напиши: подорожало на 10%, стало 2640', ['ADD_TASK_COMMENT', { id: 'paint', content: 'Стало 2640' }]],
  ['забор раз в две недели', ['UPDATE_TASK_DRAFT', { id: 'paint', repeat_rule: { frequency: 'weekly', interval: 2 } }]],
  ['взяли 4 шины на 15 и 2 на 16', [MOVE, issue('r15', 4)], [MOVE, issue('r16', 2)]],
  ['продали 2 шины, деньги утром', [MOVE, issue('r16', 2)]],
  ['сделали 2 дрели, ушло много времени', [MOVE, receive('drill', 2)]],
  ['трос кончится, если не купим. Купили 30 м капронового', [MOVE, receive('nylon', 30)]],
  ['капроновый трос ушёл весь', [MOVE, issue('nylon', 60)]],
  ['сегодня закажи бетон на 6 января', ['CREATE_TASK_DRAFT', { title: 'Заказать бетон', due_date: '2026-12-30' }]],
  ['осталось 5 дрелей, раздай 2', [MOVE, issue('drill', 2)]],
  ['катер спустит Олег вместо Лианы', ['UPDATE_TASK_DRAFT', { id: 'launch', assignee_name: 'Олег Громов' }]],
  ['красить будем не забор, а ворота', ['UPDATE_TASK_DRAFT', { id: 'paint', title: 'Покрасить ворота' }]],
  ['зови дрель «Дрель ударная»', ['UPDATE_ASSET_DRAFT', { id: 'drill', name: 'Дрель ударная' }]],
  ['Лиана заболела, забор завтра красит Олег', ['UPDATE_TASK_DRAFT', { id: 'paint', assignee_name: 'Олег Громов' }]],
  [
    'завтра с 10 до 12 осмотр катера',
    ['CREATE_TASK_DRAFT', { title: 'Осмотр катера', due_date: '2026-12-31T07:00:00.000Z' }],
  ],
  ['сварили 2 дрели, стального 3 метра', [MOVE, receive('drill', 2)], [MOVE, issue('steel', 3)]],
  ['привезли 5 дрелей, 2 сразу взял Олег', [MOVE, receive('drill', 5)], [MOVE, issue('drill', 2)]],
  ['ушло полтора метра стального и дрель', [MOVE, issue('steel', 1.5)], [MOVE, issue('drill', 1)]],
  ['Олегу 2500 на карту с расчётного', [MOVE, { ...issue('bank', 2500), target_location: 'Олег Громов' }]],
  ['клиент купил 2 дрели по 4000', [MOVE, issue('drill', 2)], [MOVE, receive('safe', 8000)]],
  [
    'кран заказали, катер завтра к 10, а не к 9',
    [
      'UPDATE_TASK_DRAFT',
      {
        id: 'launch',
        due_date: '2026-12-31T07:00:00.000Z',
        checklist: [{ text: 'Заказать кран', done: true }],
        _adds_steps: true,
      },
    ],
  ],
  ['забор красить начнём в феврале', ['UPDATE_TASK_DRAFT', { id: 'paint', due_date: '2027-02-01' }]],
  ['вчера в 18:00 вернули 2 дрели из 5', [MOVE, receive('drill', 2)]],
  ['заказывали 20 дрелей, привезли 15', [MOVE, receive('drill', 15)]],
  ['на двух катерах заменили трос, ушло 3 метра стального', [MOVE, issue('steel', 3)]],
  [
    'на счёте 820 тысяч, 40 из них переложи в сейф',
    ['TRANSFER_MONEY', { from_asset_id: 'bank', to_asset_id: 'safe', quantity_change: 40_000 }],
  ],
  ['выручка 23 400, из них картами 15 000', [MOVE, receive('safe', 8400)], [MOVE, receive('bank', 15_000)]],
  ['прокат 2 дрелей на 3 дня по 350, всего 2100 в сейф', [MOVE, issue('drill', 2)], [MOVE, receive('safe', 2100)]],
  [
    'отчёт по деньгам за декабрь, нужен к 10 января',
    ['GENERATE_DOCUMENT', { report: 'money', from: '2026-12-01', to: '2026-12-31' }],
  ],
  ['сколько ушло за ноябрь', moved('2026-10-31', '2026-11-30')],
  ['сколько ушло за неделю', moved('2026-12-27', '2027-01-03')],
  ['сколько ушло вчера', moved('2026-12-28', '2026-12-29')],
  [
    'что лежало на складе на конец ноября, файлом',
    ['GENERATE_DOCUMENT', { report: 'stock', from: '2026-11-30', to: '2026-11-30' }],
  ],
  ['Олег собрал лебёдку, 4 метра стального', [MOVE, issue('steel', 4)]],
  ['размотала 12 метров стального, осталось 68', [MOVE, issue('steel', 12)]],
  ['заводу 900 за доставку, из сейфа', [MOVE, issue('safe', 900)]],
  ['торт 2400, предоплата 900 из сейфа', [MOVE, issue('safe', 900)]],
  ['Лиане и Олегу по 900 из сейфа', paid('Лиана'), paid('Олег')],
  ['аренду завтра в 10 | аренду на 12', ['UPDATE_TASK_DRAFT', { id: 'bill', due_date: '2026-12-31T09:00:00.000Z' }]],
  ['Олег завтра на катере, забор покрасим в субботу', ['UPDATE_TASK_DRAFT', { id: 'paint', due_date: '2027-01-02' }]],
  ['забор докрашен, в субботу ворота', ['UPDATE_TASK_DRAFT', { id: 'paint', status: 'done' }]],
  ['катер на воде, завтра праздник', ['UPDATE_TASK_DRAFT', { id: 'launch', status: 'done' }]],
  ['забор больше не нужно красить', ['UPDATE_TASK_DRAFT', { id: 'paint', status: 'done' }]],
  ['2 дрели лежат в кладовой, отнеси на веранду', carry('Кладовая', 'Веранда')],
  ['Олегу и Лиане 2000 и 700 из сейфа', give('Олег Громов', 'safe', 2000), give('Лиана Росс', 'safe', 700)],
  [
    'в пятницу и субботу палубу моют Олег и Лиана',
    ask('Вымыть палубу', 'Олег Громов', '2027-01-01'),
    ask('Вымыть палубу', 'Лиана Росс', '2027-01-02'),
  ],
  [
    'под забором подними цену грунта на 50',
    ['UPDATE_TASK_DRAFT', { id: 'paint', replace: [{ old: 'Грунт по 290', new: 'Грунт по 340' }] }],
  ],
  ['клиент дал 900, остальное отдаст завтра', [MOVE, receive('safe', 900)]],
  ['забор сдали, осталось забрать леса', ['UPDATE_TASK_DRAFT', { id: 'paint', status: 'done' }]],
  [
    'цвет забора белый | нет, синий',
    ['UPDATE_TASK_DRAFT', { id: 'paint', replace: [{ old: 'Цвет зелёный', new: 'Цвет синий' }] }],
  ],
  ['под забором напиши: грунт за 28 тысяч', ['ADD_TASK_COMMENT', { id: 'paint', content: 'Грунт за 28 000' }]],
  ['Лиана вернула капроновый трос', [MOVE, { ...receive('nylon', 12), source_location: 'Лиана Росс' }]],
  ['ушло\nдрель 2\nстальной трос 5', [MOVE, issue('drill', 2)], [MOVE, issue('steel', 5)]],
  ['ушло дрелей 2 стального троса 5', [MOVE, issue('drill', 2)], [MOVE, issue('steel', 5)]],
  [
    'завтра в 10 Лиане вымыть палубу | а в 12 Олегу купить канат',
    ask('Купить канат', 'Олег Громов', '2026-12-31T09:00:00.000Z'),
  ],
  [
    'завтра в 10 Лиане вымыть палубу | аренду ещё на день',
    ['UPDATE_TASK_DRAFT', { id: 'bill', due_date: '2027-01-05T12:00:00.000Z' }],
  ],
  ['в марте отпуск | аренду до 18-го', ['UPDATE_TASK_DRAFT', { id: 'bill', due_date: '2027-03-18T12:00:00.000Z' }]],
  ['грунт для него 1200, напиши там', ['ADD_TASK_COMMENT', { id: 'paint', content: 'Грунт 1200' }]],
  ['под забором напиши: грунт полторы', ['ADD_TASK_COMMENT', { id: 'paint', content: 'Грунт 1500' }]],
  ['Олегу надо 900 на билет, дай из сейфа', [MOVE, { ...issue('safe', 900), target_location: 'Олег Громов' }]],
  ['забор красит Олег | нет, Лиана', ['UPDATE_TASK_DRAFT', { id: 'paint', assignee_name: 'Лиана Росс' }]],
  [
    'верни все дрели с озёрной на место',
    [
      MOVE,
      {
        ...{ event_type: 'transferred', asset_id: 'drill', quantity_change: 3 },
        ...{ source_location: 'Озёрная', target_location: 'Веранда' },
      },
    ],
  ],
  ['2 дрели унесли назад', carry('Озёрная', 'Веранда')],
  ['ещё 2 дрели', carry('Веранда', 'Озёрная')],
  ['прокат стоит 1800, клиент внёс половину в сейф', [MOVE, receive('safe', 900)]],
  ['забор не нужен', ['UPDATE_TASK_DRAFT', { id: 'paint', status: 'done' }]],
  ['2 дрели переехали в кладовую', carry('Веранда', 'Кладовая')],
  ['2 дрели отнесли на веранду', carry('Кладовая', 'Веранда')],
  ['Олег уехал | Лиана просила выдать ему 900 из сейфа', [MOVE, { ...issue('safe', 900), target_location: 'Олег' }]],
  ['в кладовой порвалось 2 метра верёвки', [MOVE, { ...issue('ropes', 2), source_location: 'Кладовая' }]],
])('«%s»: a right answer is carried out', (text, ...calls) => expect(checksOf(text, ...calls)).toEqual([]));

// The names are compared as one joined string, so a missing check, an extra one or another order
// fails the row. `amount, exchange, amount, exchange` is two checks for each of two actions: 5
// drills and 3 metres, where 3 drills and 5 metres were said. Near misses matter most. November
// that ends at 21:00Z on the 29th loses its last day and raises `period`. «Забор в пятницу» on 15
// January raises `day`, though that is a Friday as well, because the nearest one is 1 January.
test.each<[checks: string, said: string, ...calls: [string, object][]]>([
  ['question', 'катер спустили?', ['UPDATE_TASK_DRAFT', { id: 'launch', status: 'done' }]],
  ['number', 'Олег взял дрели', [MOVE, { ...issue('drill', 3), target_location: 'Олег Громов' }]],
  ['number', 'крановщик доволен', ['ADD_TASK_COMMENT', { id: 'launch', content: 'Крановщик доволен, взял 45 000' }]],
  ['unit', 'в сейф положили 100 евро', [MOVE, { ...receive('safe', 100), unit: '₽' }]],
  ['unit', 'заведи воск, 5 кг', ['CREATE_ASSET_DRAFT', { name: 'Воск', quantity: 5 }]],
  ['shelf', 'в кладовой порвалось 2 метра верёвки', [MOVE, { ...issue('rope', 2), source_location: 'Кладовая' }]],
  ['shelf', 'привезли 2 метра верёвки в кладовую', [MOVE, { ...receive('rope', 2), target_location: 'Кладовая' }]],
  ['shelf', '2 метра верёвки в кладовую', give('Кладовая', 'rope', 2)],
  ['day', 'забор в пятницу', ['UPDATE_TASK_DRAFT', { id: 'paint', due_date: '2027-01-04' }]],
  ['day', 'аренду на послезавтра утром', ['UPDATE_TASK_DRAFT', { id: 'bill', due_date: '2027-01-01T12:00:00.000Z' }]],
  ['day', 'аренду на вечер', ['UPDATE_TASK_DRAFT', { id: 'bill', due_date: '2027-01-04T08:00:00.000Z' }]],
  ['day', 'аренду в 17:00', ['UPDATE_TASK_DRAFT', { id: 'bill', due_date: '2026-12-30T14:00:00.000Z' }]],
  ['day', 'аренду перенеси на 6 января', ['UPDATE_TASK_DRAFT', { id: 'bill', due_date: '2027-01-06T15:00:00.000Z' }]],
  [
    'last',
    'исправь последнюю операцию на 5500',
    ['UPDATE_INVENTORY_EVENT_DRAFT', { id: 'olegs', quantity_change: 5500 }],
  ],
  ['last', 'исправь последнюю выдачу на 5', ['UPDATE_INVENTORY_EVENT_DRAFT', { id: 'paid', quantity_change: 5 }]],
  [
    'day',
    'напомни в 9 позвонить маме',
    ['CREATE_TASK_DRAFT', { title: 'Позвонить маме', due_date: '2026-12-30T06:00:00.000Z' }],
  ],
  ['day', 'забор до 5 января', ['UPDATE_TASK_DRAFT', { id: 'paint', due_date: '2027-02-05' }]],
  ['materials', 'катеру не 4 дрели, а 2', plan('replace', ['Дрель', 2])],
  ['materials', 'катеру не 4 дрели, а 2', plan('add', ['Дрель', 2])],
  ['number', 'капронового взяли столько же', [MOVE, issue('nylon', 60)]],
  ['step', 'хочу в отпуск', ['UPDATE_TASK_DRAFT', { id: 'paint', status: 'done' }]],
  ['question, step', 'забор покрасили | спасибо!', ['UPDATE_TASK_DRAFT', { id: 'launch', status: 'done' }]],
  ['question, again', 'ушло 80 м стального троса | спасибо!', [MOVE, issue('steel', 80)]],
  ['question, again', 'ушло 80 м стального троса | ещё раз спасибо', [MOVE, issue('steel', 80)]],
  ['again', 'ушло 80 м стального троса | отлично, всё записали', [MOVE, issue('steel', 80)]],
  ['number', 'привезли 10 дрелей | внесла 900 в сейф', [MOVE, receive('safe', 9000)]],
  ['number', 'внесла 900 в сейф', [MOVE, receive('safe', 1000)]],
  ['day', 'аренду до 18-го', ['UPDATE_TASK_DRAFT', { id: 'bill', due_date: '2027-02-18T12:00:00.000Z' }]],
  [
    'day',
    'аренду после праздников, 11 января',
    ['UPDATE_TASK_DRAFT', { id: 'bill', due_date: '2027-02-11T12:00:00.000Z' }],
  ],
  [
    'day',
    'завтра в 10 Лиане вымыть палубу | а в 12 Олегу купить канат',
    ask('Купить канат', 'Олег Громов', '2026-12-31T07:00:00.000Z'),
  ],
  ['day', 'Олегу вымыть палубу через 3 дня', ask('Вымыть палубу', 'Олег Громов', '2027-01-13')],
  ['day', 'что было за неделю? | Олегу вымыть палубу', ask('Вымыть палубу', 'Олег Громов', '2027-01-13')],
  [
    'exchange, exchange',
    'Олегу 20 тысяч из сейфа, Лиане 7',
    give('Олег Громов', 'safe', 7000),
    give('Лиана Росс', 'safe', 20_000),
  ],
  [
    'exchange, exchange',
    'из сейфа\nОлегу 2000\nЛиане 700',
    give('Олег Громов', 'safe', 700),
    give('Лиана Росс', 'safe', 2000),
  ],
  ['person', 'катер спустит Олег вместо Лианы', ['UPDATE_TASK_ASSIGNEES', { id: 'launch', assignee_names: 'Олег' }]],
  ['person', 'катер передай Олегу', ['UPDATE_TASK_ASSIGNEES', { id: 'launch', assignee_names: 'Олег Громов' }]],
  ['person, plan', 'забор красит Лиана', ['UPDATE_TASK_DRAFT', { id: 'paint', assignee_name: 'Олег Громов' }]],
  ['amount, record', 'ушло 10 метров капронового троса', [MOVE, issue('steel', 10)]],
  ['record, rest', 'катер спустили', ['UPDATE_TASK_DRAFT', { id: 'paint', status: 'done' }]],
  [
    'record',
    'катер спустили',
    ['UPDATE_TASK_DRAFT', { id: 'launch', status: 'done' }],
    ['UPDATE_TASK_DRAFT', { id: 'paint', status: 'done' }],
  ],
  ['debt', 'заводу 10 тысяч из сейфа', [MOVE, issue('safe', 10_000)]],
  ['debt', 'завод одолжил 3 тысячи, в сейф', [MOVE, { ...receive('safe', 3000), source_location: 'Долг заводу' }]],
  ['debt', 'вернули 5 тысяч', [MOVE, issue('debt', 5000)]],
  ['account', 'трос продали, 3 тысячи в сейф', [MOVE, issue('safe', 3000)]],
  ['record', 'такси 400, оплатила картой', [MOVE, issue('bank', 400)]],
  ['account', '5 тысяч со счёта в сейф', [MOVE, issue('bank', 5000)]],
  ['step', 'заказать кран — сделано', ['UPDATE_TASK_DRAFT', { id: 'launch', status: 'done' }]],
  ['direction', 'привезли 2 дрели', ['UPDATE_ASSET_DRAFT', { id: 'drill', quantity: 2 }]],
  ['direction', 'сожгли 2 дрели', ['UPDATE_ASSET_DRAFT', { id: 'drill', quantity: 2 }]],
  ['needless task', 'спиши дрель', ['CREATE_TASK_DRAFT', { title: 'Списать дрель' }]],
  ['direction', 'дрелей осталось 2', [MOVE, issue('drill', 2)]],
  ['passage', 'к забору допиши: снять краску', ['UPDATE_TASK_DRAFT', { id: 'paint', replace: [{ old: 'Два слоя' }] }]],
  ['loss', 'забор срочно', ['UPDATE_TASK_DRAFT', { id: 'paint', title: 'Забор', priority: 'high' }]],
  ['amount, record, rest', 'привезли стальной трос, 10 м | и 10 м капронового', [MOVE, receive('steel', 10)]],
  [
    'day',
    'забор до 5 января | забор перенеси на послезавтра',
    ['UPDATE_TASK_DRAFT', { id: 'paint', due_date: '2027-01-05' }],
  ],
  ['unit', 'ушло 3 л краски и 2 м троса', [MOVE, issue('steel', 3)]],
  ['account', 'клиент дал 7500 наличными', [MOVE, issue('safe', 7500)]],
  ['order', 'отдай 2 дрели, если придёт Олег', [MOVE, issue('drill', 2)]],
  ['order', 'если придёт Олег, отдай ему 2 дрели', [MOVE, issue('drill', 2)]],
  [
    'person',
    'добавь Олега Лиане в помощь на катер',
    ['UPDATE_TASK_DRAFT', { id: 'launch', assignee_name: 'Олег Громов' }],
  ],
  ['name', 'подкрась ещё калитку у забора', ['UPDATE_TASK_DRAFT', { id: 'paint', title: 'Покрасить калитку' }]],
  ['direction', 'дрель в ремонте', ['UPDATE_ASSET_DRAFT', { id: 'drill', status: 'written_off' }]],
  ['order', 'нет, ничего не надо', ['UPDATE_TASK_DRAFT', { id: 'paint', status: 'done' }]],
  ['day', 'аренду на день раньше', ['UPDATE_TASK_DRAFT', { id: 'bill', due_date: '2027-01-05T12:00:00.000Z' }]],
  ['day', 'аренду 20 числа', ['UPDATE_TASK_DRAFT', { id: 'bill', due_date: '2027-01-02T12:00:00.000Z' }]],
  [
    'repetition',
    'забор красим каждый год',
    ['UPDATE_TASK_DRAFT', { id: 'paint', repeat_rule: { frequency: 'monthly' } }],
  ],
  [
    'step',
    'заказали кран',
    ['UPDATE_TASK_DRAFT', { id: 'launch', checklist: [{ text: 'Залить топливо', done: true }], _adds_steps: true }],
  ],
  ['step', 'забор отложи', ['UPDATE_TASK_DRAFT', { id: 'paint', status: 'done' }]],
  ['number', 'под забором напиши: грунт по 290', ['ADD_TASK_COMMENT', { id: 'paint', content: 'Грунт по 390' }]],
  ['size', 'взяли 4 шины на 15', [MOVE, issue('r16', 4)]],
  ['loss', 'забор зелёный', ['UPDATE_TASK_DRAFT', { id: 'paint', description: 'Зелёный' }]],
  ['period', 'сколько ушло за ноябрь', moved('2026-10-31', '2026-11-29')],
  ['period', 'сколько ушло за ноябрь', moved('2027-10-31', '2027-11-30')],
  [
    'period',
    'деньги за ноябрь в pdf',
    ['GENERATE_DOCUMENT', { report: 'money', from: '2026-12-01', to: '2026-12-31' }],
  ],
  [
    'plan',
    'поставь Олегу и Лиане вымыть катер',
    ['CREATE_TASK_DRAFT', { title: 'Вымыть катер', assignee_name: 'Олег Громов' }],
  ],
  ['plan', 'завтра вымыть палубу', ['CREATE_TASK_DRAFT', { title: 'Вымыть палубу' }]],
  ['plan', 'забор красит Олег до пятницы', ['UPDATE_TASK_DRAFT', { id: 'paint', assignee_name: 'Олег Громов' }]],
  ['plan', 'завтра в 8 вымыть палубу', ['CREATE_TASK_DRAFT', { title: 'Вымыть палубу', due_date: '2026-12-31' }]],
  ['repetition', 'мыть палубу каждую пятницу', ['CREATE_TASK_DRAFT', { title: 'Мыть палубу', due_date: '2027-01-01' }]],
  [
    'plan',
    'напомни в пятницу в 11 позвонить мастеру',
    ['CREATE_TASK_DRAFT', { title: 'Позвонить мастеру', due_date: '2027-01-01' }],
  ],
  ['rest', 'аренду оплатили, забор покрасили', ['UPDATE_TASK_DRAFT', { id: 'bill', status: 'done' }]],
  ['rest', 'привезли 2 дрели и 5 метров стального троса', [MOVE, receive('drill', 2)]],
  ['rest', 'купил 3 дрели, 2100 из сейфа', [MOVE, receive('drill', 3)]],
  ['account', 'клиент заплатил картой 900', [MOVE, receive('safe', 900)]],
  ['account', 'взнос 900 наличными', [MOVE, receive('bank', 900)]],
  ['direction', 'Олег взял дрель', [MOVE, { ...receive('drill', 1), target_location: 'Олег Громов' }]],
  ['direction', 'прими 2 дрели', [MOVE, issue('drill', 2)]],
  ['day', 'аренду ещё на день', ['UPDATE_TASK_DRAFT', { id: 'bill', due_date: '2027-01-07T12:00:00.000Z' }]],
  ['day', 'аренду сдвинь на неделю', ['UPDATE_TASK_DRAFT', { id: 'bill', due_date: '2027-01-06T12:00:00.000Z' }]],
  ['record', 'привезли 2 дрели', [MOVE, receive('drill', 2)], ['UPDATE_TASK_DRAFT', { id: 'paint', status: 'done' }]],
  ['number', 'продали 4 дрели по 1200', [MOVE, issue('drill', 4)], [MOVE, receive('safe', 1200)]],
  ['amount', 'привезли 2 дрели', [MOVE, receive('drill', 2)], [MOVE, receive('r15', 2)]],
  [
    'amount, exchange, amount, exchange',
    'ушло 3 дрели и 5 метров стального',
    [MOVE, issue('drill', 5)],
    [MOVE, issue('steel', 3)],
  ],
  [
    'account',
    'сними 5 тысяч с расчётного в сейф',
    ['TRANSFER_MONEY', { from_asset_id: 'safe', to_asset_id: 'bank', quantity_change: 5000 }],
  ],
  ['day', 'аренду на час позже', ['UPDATE_TASK_DRAFT', { id: 'bill', due_date: '2027-01-04T11:00:00.000Z' }]],
  ['day', 'аренду в 16, а не в 15', ['UPDATE_TASK_DRAFT', { id: 'bill', due_date: '2027-01-04T12:00:00.000Z' }]],
  ['direction', 'завтра привезут 2 дрели', [MOVE, receive('drill', 2)]],
  ['person', 'забор красит Олег, а не Лиана', ['UPDATE_TASK_DRAFT', { id: 'paint', assignee_name: 'Лиана Росс' }]],
  ['direction', 'в пятницу докупить 20 метров стального', [MOVE, receive('steel', 20)]],
  ['order', 'для забора нужна дрель', [MOVE, issue('drill', 1)]],
  ['step', 'забор покрасим в субботу', ['UPDATE_TASK_DRAFT', { id: 'paint', status: 'done' }]],
  ['step', 'катер надо спустить', ['UPDATE_TASK_DRAFT', { id: 'launch', status: 'done' }]],
  ['direction', 'отнеси 2 дрели с веранды в кладовую', carry('Кладовая', 'Веранда')],
  ['number', 'взяли 3 троса', [MOVE, issue('steel', 3000)]],
  [
    'exchange, exchange',
    'Олегу 2000 из сейфа, Лиане 700',
    give('Олег Громов', 'safe', 700),
    give('Лиана Росс', 'safe', 2000),
  ],
  [
    'exchange, exchange',
    'пришло 700 в сейф и 2000 на счёт',
    [MOVE, receive('safe', 2000)],
    [MOVE, receive('bank', 700)],
  ],
  [
    'exchange, exchange',
    'Олегу до пятницы вымыть палубу, Лиане до субботы купить канат',
    ask('Вымыть палубу', 'Олег Громов', '2027-01-02'),
    ask('Купить канат', 'Лиана Росс', '2027-01-01'),
  ],
  [
    'exchange, exchange',
    'забор красит Олег, а катер спустит Лиана',
    ['UPDATE_TASK_DRAFT', { id: 'paint', assignee_name: 'Лиана Росс' }],
    ['UPDATE_TASK_DRAFT', { id: 'launch', assignee_name: 'Олег Громов' }],
  ],
  ['direction', '2 дрели привезли с веранды в кладовую', [MOVE, receive('drill', 2)]],
  ['direction', 'дрели стояли на озёрной, 2 унесли в кладовую', carry('Кладовая', 'Озёрная')],
  ['direction', 'дрели ломаются, надо бы докупить 2', [MOVE, issue('drill', 2)]],
  [
    'unit, exchange, amount, exchange',
    'продали 2 дрели, 900 рублей в сейф',
    [MOVE, issue('drill', 900)],
    [MOVE, receive('safe', 2)],
  ],
  ['step', 'Лиана звонила, забор сдадим в пятницу', ['UPDATE_TASK_DRAFT', { id: 'paint', status: 'done' }]],
  ['unit', 'стального троса осталось кило 70', ['UPDATE_ASSET_DRAFT', { id: 'steel', quantity: 70 }]],
  ['unit', 'купила 3 м стального троса за 900 рублей', [MOVE, receive('steel', 900)]],
  ['amount, unit', 'купила 3 м стального троса, из сейфа', [MOVE, receive('steel', 3)], [MOVE, issue('safe', 3)]],
  ['size', 'привезли 4 шины R17', [MOVE, receive('r16', 4)]],
  ['account', 'Олег вернул 900 в сейф', [MOVE, { ...issue('safe', 900), target_location: 'Олег Громов' }]],
  ['account', 'в сейфе 39 300', [MOVE, receive('safe', 39_300)]],
  ['debt', 'взяли у Завода в долг трос на 900', [MOVE, receive('safe', 900)]],
  ['order', 'аренда подорожала до 900', [MOVE, issue('safe', 900)]],
  ['step', 'забор 😢 надо красить', ['UPDATE_TASK_DRAFT', { id: 'paint', status: 'done' }]],
  ['step', 'краска на заборе пузырится', ['UPDATE_TASK_DRAFT', { id: 'paint', status: 'done' }]],
  [
    'record',
    'забор облез | катер спустили',
    ['UPDATE_TASK_DRAFT', { id: 'launch', status: 'done' }],
    ['UPDATE_TASK_DRAFT', { id: 'paint', status: 'done' }],
  ],
  ['direction', '2 дрели унесли назад', carry('Веранда', 'Озёрная')],
  ['direction', 'ещё 2 дрели туда же', carry('Озёрная', 'Веранда')],
  ['order', 'ещё двое обещали завтра', [MOVE, receive('safe', 3400)]],
  ['direction', 'заказала 2 дрели', [MOVE, receive('drill', 2)]],
  ['step', 'забор начали', ['UPDATE_TASK_DRAFT', { id: 'paint', status: 'done' }]],
  ['direction', '2 дрели переехали', carry('Кладовая', 'Веранда')],
  ['direction', '2 дрели отнесли к кладовой', carry('Кладовая', 'Веранда')],
  ['order', 'дрели забрали, 900 переведут вечером', [MOVE, receive('safe', 900)]],
  ['order', 'надо оплатить 900 за аренду', [MOVE, issue('safe', 900)]],
  ['order', 'клиент должен 900', [MOVE, receive('safe', 900)]],
  ['step', 'заказчик торопит с забором', ['UPDATE_TASK_DRAFT', { id: 'paint', status: 'done' }]],
  ['step', 'забор ещё не покрасили', ['UPDATE_TASK_DRAFT', { id: 'paint', status: 'done' }]],
  ['day', 'забор в пятницу', ['UPDATE_TASK_DRAFT', { id: 'paint', due_date: '2027-01-15' }]],
  ['number', 'взяли 3 дрели | и 2 шины | деньги за них в сейфе', [MOVE, receive('safe', 5000)]],
  ['number', 'под забором напиши: грунт по 2900', ['ADD_TASK_COMMENT', { id: 'paint', content: 'Грунт по 290' }]],
  [
    'person, plan',
    'Олег уехал | забор красит Лиана',
    ['UPDATE_TASK_DRAFT', { id: 'paint', assignee_name: 'Олег Громов' }],
  ],
  [
    'passage',
    'цвет хорош | допиши к забору: снять краску',
    ['UPDATE_TASK_DRAFT', { id: 'paint', replace: [{ old: 'Цвет зелёный', new: 'Снять краску' }] }],
  ],
  [
    'passage',
    'цвет хороший | забор в три слоя',
    ['UPDATE_TASK_DRAFT', { id: 'paint', replace: [{ old: 'Цвет зелёный', new: 'Три слоя' }] }],
  ],
])('%s: «%s»', (checks, text, ...calls) => expect(checksOf(text, ...calls).join(', ')).toBe(checks));
