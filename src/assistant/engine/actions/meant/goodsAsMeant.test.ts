/*
 * Runs asMeant on messages about goods, each paired with a call that may misread it, and checks
 * what the call becomes. The cases share one stock of cards, places, people and a single task, so
 * expected numbers follow from the quantities on those cards. The first table sends one call per
 * message and the second sends two; the later tests add what was said or carried out before.
 */
import { expect, test } from 'vitest';
import type { Asset, AssetSection, InventoryEvent } from '../../../../core/warehouse/warehouseTypes.ts';
import { asMeant } from './asMeant.ts';

/**
 * The cast lets a card hold just the fields these cases need. Pieces are the default unit; goods
 * in jars or kilos must say so, because messages name them as «банки» or «кило».
 */
const card = (id: string, name: string, quantity: number, section_id: string, unit = 'шт') =>
  ({ id, name, quantity, section_id, unit, kind: 'goods', status: 'available' }) as Asset;
/**
 * Changing a quantity here changes expected movements. An edit sends the new total, and the
 * movement is its difference from the card: bags go from 350 to 400, so 50 are received; lacquer
 * goes from 14 to 11, so 3 are issued; eggs go from 180 to 206, so 26 are received. The two aprons
 * differ only in colour, which makes «фартук» alone ambiguous.
 */
const assets = [
  card('pink', 'Фартук розовый', 9, 'hall'),
  card('blue', 'Фартук синий', 7, 'hall'),
  card('saw', 'Бензопила', 1, 'cellar'),
  card('drill', 'Перфоратор', 2, 'hall'),
  card('tile', 'Плитка', 200, 'cellar'),
  card('lacquer', 'Лак матовый', 14, 'cellar', 'банка'),
  card('sugar', 'Сахар', 30, 'hall', 'кг'),
  card('herring', 'Сельдь', 28, 'hall', 'кг'),
  card('bags', 'Пакеты 30 л', 350, 'hall'),
  card('keys', 'Ключи Соколовых', 1, 'hall'),
  card('egg', 'Яйца', 180, 'cellar'),
  card('egg-box', 'Лоток для яиц', 40, 'cellar'),
];
/**
 * Messages name these places in other case forms or in part, as «на Речную» does for «Речная 8»,
 * and the expected edit gives the full name or the id.
 */
const sections = [
  { id: 'hall', name: 'Цех' },
  { id: 'cellar', name: 'Подвал' },
  { id: 'river', name: 'Речная 8' },
] as AssetSection[];
/**
 * An open task about glass lets a message about glass already ordered close it instead of creating
 * a card.
 */
const tasks = [{ id: 'panes', title: 'Заказать стёкла', status: 'todo' }];
/**
 * Two people share a first name on purpose: a surname in the message has to decide between them.
 * The empty earlier text makes each message stand alone unless a test overrides it.
 */
const known = { earlier: '', assets, sections, tasks, people: ['Роза Галеева', 'Роза Котова', 'Константин Гуров'] };

const EDIT = 'UPDATE_ASSET_DRAFT';
const MOVE = 'CREATE_INVENTORY_EVENT_DRAFT';
const CREATE = 'CREATE_ASSET_DRAFT';
/**
 * Builds the payload of a movement, both as sent and as expected. The last argument adds fields or
 * replaces the three basic ones.
 */
const moved = (event_type: string, asset_id: string, quantity_change: number, more = {}) => ({
  ...{ event_type, asset_id, quantity_change },
  ...more,
});
/**
 * The first of the two namesakes, so a case that expects the other one shows that the surname was
 * heard.
 */
const toRoza = { target_location: 'Роза Галеева' };
const toKostya = { target_location: 'Константин Гуров' };

// The last column is either a string, part of the question to be asked when nothing may be done,
// or a pair of type and payload for the one action expected. A payload lists only the fields that
// matter to its case.
test.each<[text: string, type: string, payload: Record<string, unknown>, meant: string | unknown[]]>([
  // A name is no kind of goods.
  ['Роза взяла фартук', MOVE, moved('issued', 'pink', 1, toRoza), 'Фартук розовый, Фартук синий'],
  ['Роза взяла розовый фартук', MOVE, moved('issued', 'pink', 1, toRoza), [MOVE, moved('issued', 'pink', 1, toRoza)]],
  // Of two namesakes the one is meant whose surname stands there, and keys are one thing as long as there is one.
  [
    'Розе Котовой отдали 3 плитки',
    MOVE,
    moved('issued', 'tile', 3, toRoza),
    [MOVE, { target_location: 'Роза Котова' }],
  ],
  [
    'Роза Котова взяла у меня 3 плитки',
    MOVE,
    moved('issued', 'tile', 3, toKostya),
    [MOVE, { target_location: 'Роза Котова' }],
  ],
  ['Отдала Косте ключи Соколовых', MOVE, moved('issued', 'keys', 1, toKostya), [MOVE, moved('issued', 'keys', 1)]],
  ['забрала из типографии ещё 50 пакетов', EDIT, { id: 'bags', quantity: 400 }, [MOVE, moved('received', 'bags', 50)]],
  ['ушло 3 банки лака, купила соседка', EDIT, { id: 'lacquer', quantity: 11 }, [MOVE, moved('issued', 'lacquer', 3)]],
  [
    'на Лесную ушло 3 плитки',
    MOVE,
    moved('written_off', 'tile', 3, { target_location: 'Лесная 9' }),
    [MOVE, { event_type: 'issued' }],
  ],
  ['Принесла из сарая 26 яиц', EDIT, { id: 'egg', quantity: 206 }, [MOVE, moved('received', 'egg', 26)]],
  ['На заказ 1049 ушла плитка', MOVE, moved('issued', 'tile', 1), [MOVE, moved('issued', 'tile', 1)]],
  ['Засолили сельдь, вышло 4 кг', MOVE, moved('received', 'herring', 4), [MOVE, moved('received', 'herring', 4)]],
  ['банку лака извели', EDIT, { id: 'lacquer', quantity: 13 }, [EDIT, { quantity: 13, _to_confirm: true }]],
  [
    'Бензопила сломалась, Костя повёз её в ремонт',
    MOVE,
    moved('issued', 'saw', 1, { target_location: 'Ремонт' }),
    ['PROPOSE_STATUS_CHANGE', { entity_id: 'saw', proposed_status: 'maintenance', _to_confirm: true }],
  ],
  [
    'Косте дали бензопилу на ремонт крыши',
    MOVE,
    moved('issued', 'saw', 1, toKostya),
    [MOVE, moved('issued', 'saw', 1)],
  ],
  // Where it lies now is a shelf, and what belongs to it may lie there without it.
  ['Бензопилу закинули на Речную', EDIT, { id: 'saw', description: 'На Речной' }, [EDIT, { section_name: 'Речная 8' }]],
  [
    'Плитка стоит в цехе',
    EDIT,
    { id: 'tile', description: 'стоит в цехе', section_name: 'Цех', status: 'in_use' },
    [EDIT, { id: 'tile', section_name: 'Цех' }],
  ],
  [
    'У бензопилы чехол в цехе',
    EDIT,
    { id: 'saw', description: 'Чехол в цехе' },
    [EDIT, { id: 'saw', description: 'Чехол в цехе' }],
  ],
  [
    'Плитка стоит в цехе у окна',
    EDIT,
    { id: 'tile', description: 'стоит в цехе у окна' },
    [EDIT, { id: 'tile', description: 'стоит в цехе у окна' }],
  ],
  [
    'Бензопила лежит в цехе, отметь, что она занята',
    EDIT,
    { id: 'saw', section_name: 'Цех', status: 'in_use' },
    [EDIT, { id: 'saw', section_name: 'Цех', status: 'in_use' }],
  ],
  [
    'Бензопила записана в подвал по ошибке, она на Речной',
    MOVE,
    moved('transferred', 'saw', 1, { source_location: 'Подвал', target_location: 'Речная 8' }),
    [EDIT, { id: 'saw', section_id: 'river' }],
  ],
  [
    'Две банки лака переставила в цех',
    EDIT,
    { id: 'lacquer', section_name: 'Цех' },
    [MOVE, moved('transferred', 'lacquer', 2, { target_location: 'Цех' })],
  ],
  [
    'Позвали мастера, он взял 3 кило сахара для бензопилы',
    MOVE,
    moved('issued', 'saw', 3),
    [MOVE, moved('issued', 'sugar', 3)],
  ],
  ['Фартуки синие убрала в шкаф 3 в цехе', EDIT, { id: 'blue', section_name: 'Цех' }, [EDIT, { section_name: 'Цех' }]],
  // Who has it, has got it, and who broke it, has not.
  [
    'Костя одолжил бензопилу до среды',
    EDIT,
    { id: 'saw', status: 'in_use', description: 'У Кости до среды' },
    [MOVE, moved('issued', 'saw', 1, toKostya)],
  ],
  ['Приладили к воротам один перфоратор', EDIT, { id: 'drill', status: 'in_use' }, [MOVE, moved('issued', 'drill', 1)]],
  [
    'Костя опрокинул 2 банки лака',
    MOVE,
    moved('issued', 'lacquer', 2, { ...toKostya, note: 'опрокинул' }),
    [MOVE, moved('written_off', 'lacquer', 2, { _to_confirm: true })],
  ],
  [
    'Костя прожёг фартук синий',
    MOVE,
    moved('issued', 'blue', 1, { ...toKostya, note: 'прожёг' }),
    [MOVE, moved('written_off', 'blue', 1, { _to_confirm: true })],
  ],
  [
    'Роза выдала Косте 3 банки лака',
    MOVE,
    moved('issued', 'lacquer', 3, toRoza),
    [MOVE, moved('issued', 'lacquer', 3, toKostya)],
  ],
  [
    'Лак, 2 банки, из подвала унесли в цех',
    MOVE,
    moved('transferred', 'lacquer', 2, { source_location: 'Цех', target_location: 'Подвал' }),
    [MOVE, moved('transferred', 'lacquer', 2, { source_location: 'Подвал', target_location: 'Цех' })],
  ],
  ['Костя достал 3 банки лака', MOVE, moved('issued', 'lacquer', 3, toKostya), [MOVE, moved('issued', 'lacquer', 3)]],
  [
    'Роза сдала в подвал 5 плиток, остались лишние',
    MOVE,
    moved('issued', 'tile', 5, { source_location: 'Роза Галеева' }),
    [MOVE, moved('received', 'tile', 5)],
  ],
  // More of something means that it is there.
  [
    'Сахарку ещё 10 кило взяли',
    CREATE,
    { name: 'Сахарок', quantity: 10, unit: 'кг' },
    [MOVE, moved('received', 'sugar', 10)],
  ],
  [
    'Селёдки ещё 12 кило привезли',
    CREATE,
    { name: 'Селёдка', quantity: 12, unit: 'кг' },
    [MOVE, moved('received', 'herring', 12)],
  ],
  [
    'Пришли 15 розовых фартучков',
    CREATE,
    { name: 'Фартучки розовые', quantity: 15 },
    [MOVE, moved('received', 'pink', 15)],
  ],
  [
    'Купили 100 пакетов на 30 литров',
    CREATE,
    { name: 'Пакеты на 30 литров', quantity: 100 },
    [MOVE, moved('received', 'bags', 100)],
  ],
  ['Купили 100 пакетов на 60 литров', CREATE, { name: 'Пакеты 60 л', quantity: 100 }, [CREATE, { quantity: 100 }]],
  [
    'Заведи стаканы 200 мл, десять штук, они в цехе',
    CREATE,
    { name: 'Стаканы 200 мл (десять штук)' },
    [CREATE, { name: 'Стаканы 200 мл', quantity: 10 }],
  ],
  ['Ещё привезли 5 мешков гипса', CREATE, { name: 'Гипс', quantity: 5 }, [CREATE, { name: 'Гипс' }]],
  [
    'Стёкла заказала, 4 штуки',
    CREATE,
    { name: 'Стёкла', quantity: 4 },
    ['UPDATE_TASK_DRAFT', { id: 'panes', status: 'done' }],
  ],
])('«%s» sent as %s', (text, type, payload, meant) => {
  const { actions, question } = asMeant([{ type, payload }], { ...known, text });
  // A question has to replace the action: with two aprons on the cards, «Роза взяла фартук» must
  // leave no action at all and name both aprons.
  if (typeof meant === 'string') expect([actions, question]).toEqual([[], expect.stringContaining(meant)]);
  else expect(actions.map((action) => [action.type, action.payload])).toMatchObject([meant]);
  // The partial match above would let a leftover description pass. When the sent edit already
  // names a section, no resulting action may describe the place a second time, so «стоит в цехе»
  // has to be gone once the section is set.
  if (type === EDIT && payload.section_name)
    expect(actions.flatMap((one) => one.payload.description ?? [])).toEqual([]);
});

// Both calls are sent in the same direction although the message tells them apart. Of the tiles,
// 40 stay issued while the 6 cracked ones are written off. In the exchange, 30 tiles go out and 6
// jars come in, received into the cellar where the lacquer card already lies, with a confirmation
// asked.
test.each<[text: string, sent: object[], meant: object[]]>([
  [
    'Поменялись с соседями: мы им 30 плиток, они нам 6 банок лака',
    [
      moved('issued', 'tile', 30, { target_location: 'Соседи' }),
      moved('issued', 'lacquer', 6, { target_location: 'Соседи' }),
    ],
    [moved('issued', 'tile', 30), moved('received', 'lacquer', 6, { target_location: 'Подвал', _to_confirm: true })],
  ],
  [
    'Из плитки 40 раздали, 6 треснуло, выкинули',
    [moved('issued', 'tile', 40, { target_location: 'Гости' }), moved('issued', 'tile', 6, { note: 'треснуло' })],
    [moved('issued', 'tile', 40), moved('written_off', 'tile', 6)],
  ],
])('each part goes its own way: «%s»', (text, sent, meant) => {
  // Each call gets its own copy of the payload, so the table rows stay as written whatever happens
  // to the calls.
  const calls = sent.map((payload) => ({ type: MOVE, payload: { ...payload } }));
  // Results are compared in the order sent and their number must agree, so a call that is merged,
  // dropped or moved fails the case.
  expect(asMeant(calls, { ...known, text }).actions.map(({ payload }) => payload)).toMatchObject(meant);
});

// In each row a movement of 40 tiles was just carried out, and the model answers the next message
// with the opposite one. If the message says that the entry itself was mistaken, the entry is to
// be deleted; if the goods really went back or on to somebody, the second movement stands.
test.each([
  ['убери запись, это соседу привезли', 'received', 'DELETE_INVENTORY_EVENT_DRAFT'],
  ['зря записала, он не взял', 'issued', 'DELETE_INVENTORY_EVENT_DRAFT'],
  ['раздали их соседям', 'received', MOVE],
  ['он их обратно принёс', 'issued', MOVE],
])('what is taken back has not gone the other way: «%s»', (text, event_type, type) => {
  // The movement already carried out. It appears below both as a stored event and as an executed
  // call.
  const last = moved(event_type, 'tile', 40);
  // Direction is the only difference between the two: in the first row 40 were received and the
  // call now issues 40.
  const opposite = event_type === 'issued' ? 'received' : 'issued';
  // The heard text holds the earlier message as well, since «убери запись» or «раздали их» names
  // no goods of its own.
  const { actions } = asMeant([{ type: MOVE, payload: moved(opposite, 'tile', 40) }], {
    ...{ ...known, text, heard: `Плитка, 40 штук. ${text}` },
    events: [{ id: 'last', ...last } as InventoryEvent],
    carriedOut: [{ type: MOVE, payload: last }],
  });
  // Only the type is checked: it alone tells a deletion from a second movement.
  expect(actions.map((action) => action.type)).toEqual([type]);
});

// «И сахара 6 кило» has no verb, so the direction comes from the message before it, «привезли
// плитку». The issue that was sent turns into a receipt, and because this is inferred it must be
// confirmed.
test('a message that only goes on keeps the way that goods went before', () => {
  const payload = moved('issued', 'sugar', 6);
  const { actions } = asMeant([{ type: MOVE, payload }], {
    ...known,
    text: 'и сахара 6 кило',
    earlier: 'привезли плитку',
  });
  expect(actions.map((action) => [action.payload.event_type, action.payload._to_confirm])).toEqual([
    ['received', true],
  ]);
});
