/*
 * Checks that what gets booked follows the words of a message rather than the number sent with the
 * action. Each case pairs a Russian message with the actions proposed for it, runs them through
 * asMeant over one small shared warehouse, and compares the actions, hints or question that come
 * back. Cases that use asSaid apply withAmountSaid first and may pretend that a receipt was just
 * carried out; the others call asMeant with a context of their own. The quantities on the cards
 * matter, because halves, wholes and new totals are worked out from them.
 */
import { expect, test } from 'vitest';
import type { Asset, AssetSection, InventoryEvent } from '../../../../core/warehouse/warehouseTypes.ts';
import { asMeant } from './asMeant.ts';
import { withAmountSaid } from './withoutNumber.ts';

const card = (id: string, name: string, quantity: number, unit = 'шт') =>
  ({ id, name, quantity, unit, section_id: 'store', kind: 'goods', status: 'available' }) as Asset;
/**
 * Several names hold numbers of their own (25х100, № 35, 104, 3 л), which must not be taken for
 * counts. The quantities are used too: half of the 60 kg of rice is 30.
 */
const assets = [
  card('oil', 'Масло 10W-30', 15, 'л'),
  card('rice', 'Рис круглый', 60, 'кг'),
  card('juice', 'Сок 0,2', 48),
  card('board', 'Доска 25х100', 200),
  card('screw', 'Саморез № 35', 900),
  card('small', 'Банки 0,5 л', 80),
  card('large', 'Банки 3 л', 70),
  card('drill', 'Дрель', 3),
  card('saw', 'Бензопила', 1),
  card('bear', 'Медведь Потап', 60),
  card('suit', 'Комбинезон 104', 12),
  card('tape', 'Тесьма', 90, 'м'),
  card('tea', 'Чай', 20, 'пачка'),
  card('radio', 'Рация', 8),
  card('rose', 'Розы', 80),
  card('glove', 'Перчатки', 40, 'пар'),
  card('gilt', 'Позолота', 900, 'г'),
  card('remote', 'Пульт от шлагбаума', 23),
];
const sections = [{ id: 'store', name: 'Склад' }] as AssetSection[];

const MOVE = 'CREATE_INVENTORY_EVENT_DRAFT';
const moved = (event_type: string, asset_id: string, quantity_change?: number) => ({
  type: MOVE,
  payload: { event_type, asset_id, quantity_change },
});

/**
 * The receipt that a correction refers to: 12 kg of rice under the id «last», which the expected
 * updates and deletions name.
 */
const before = { id: 'last', event_type: 'received', asset_id: 'rice', quantity_change: 12 } as InventoryEvent;
const asSaid = (text: string, sent: Parameters<typeof withAmountSaid>[0], isNext = false) => {
  // The receipt is a known event either way, but only with isNext does it also count as just
  // carried out.
  const carriedOut = isNext ? [moved('received', 'rice', 12)] : [];
  // The added 12 makes the size of that receipt a number that was heard, though the message itself
  // may not say it.
  const known = { text, heard: `${text} 12`, earlier: '', assets, sections, tasks: [], events: [before], carriedOut };
  return asMeant([withAmountSaid(sent, text, assets)], known);
};

// Three sacks of 20 make 60, and 3 jars yesterday with 5 today make 8, the 3 litres being their
// size. With 60 kg held, «ещё 15, итого 75» was sent as the new total: 60 + 15 = 75, so the
// movement is 15. Two rows send no number at all, and the drill becomes 1 and the rice all of its
// 60.
test.each([
  ['Масло привезли, десять литров', moved('received', 'oil', 10), 10],
  ['Рис привезли, 3 мешка по 20', moved('received', 'rice', 3), 60],
  ['Купили риса, 4 пачки по кило', moved('received', 'rice', 4), 4],
  ['Сока пришло 2 блока по 27', moved('received', 'juice', 27), 54],
  ['Выдали 30 детям по 2 сока', moved('issued', 'juice', 30), 60],
  ['Саморезов №35 взяли сотню', moved('issued', 'screw', 35), 100],
  ['Продали вчера 3 и сегодня 5 банок по 3 литра', moved('issued', 'large', 8), 8],
  ['Одна дрель сгорела, спиши', moved('written_off', 'drill'), 1],
  ['Рис весь отсырел, спиши', moved('written_off', 'rice'), 60],
  ['Половину риса рассыпали', moved('written_off', 'rice', 1), 30],
  ['Риса взяли не 6, а 9 кило', moved('issued', 'rice', 6), 9],
  ['Риса привезли ещё 15, итого 75', moved('received', 'rice', 75), 15],
  ['Комбинезон 104 продали, три штуки', moved('issued', 'suit', 104), 3],
])('«%s»: the amount is what was counted, and no size of the name', (text, sent, quantity_change) => {
  expect(asSaid(text, sent).actions).toMatchObject([{ type: MOVE, payload: { quantity_change } }]);
});

// Near twins mark the borders. «Наврала» lets 50 replace 60, while «ещё» keeps both receipts. Four
// rolls of 25 metres are 100 because the tape is kept in metres, but 4 packs of tea stay 4 because
// tea is kept in packs. Two sacks named after «20 кило» are the same rice, while «потом ещё 2»
// makes 22.
test.each([
  ['Роз привезли 60, наврала, 50', [moved('received', 'rose', 60), moved('received', 'rose', 50)], [50]],
  ['Роз привезли 60, утром ещё 50', [moved('received', 'rose', 60), moved('received', 'rose', 50)], [60, 50]],
  ['Роз взяли 7, после обеда столько же', [moved('issued', 'rose', 7), moved('issued', 'rose', 7)], [7, 7]],
  ['Роз взяли 7', [moved('issued', 'rose', 7), moved('issued', 'rose', 7)], [7]],
  ['Отряду 5 выдали рацию', [moved('issued', 'radio', 5)], [1]],
  ['Роз выдали отряду 5', [moved('issued', 'rose', 5)], [5]],
  ['Отрезали 80 сантиметров тесьмы', [moved('issued', 'tape', 0.8)], [0.8]],
  ['Тесьма пришла, 4 мотка, в каждом 25 метров', [moved('received', 'tape', 4)], [100]],
  ['Чай пришёл, 4 пачки по 25 пакетиков', [moved('received', 'tea', 4)], [4]],
  ['Роз привезли 30, увяло 5 из 30', [moved('received', 'rose', 30), moved('written_off', 'rose', 5)], [30, 5]],
  ['Тесьмы на 3 подушки ушло 2 метра', [moved('issued', 'tape', 3)], [2]],
  ['Рацию отнесли в 12 кабинет', [moved('issued', 'radio', 12)], [1]],
  ['Взяли розы, 6 штук, и рацию', [moved('issued', 'rose', 6), moved('issued', 'radio', 6)], [6, 1]],
  ['Раздали по 2 розы двенадцати гостям', [moved('issued', 'rose', 12)], [24]],
  ['Увезли в 3 кофейни по 20 роз', [moved('issued', 'rose', 20)], [60]],
  ['Отдали трём школам 60 роз, по 20 каждой', [moved('issued', 'rose', 60)], [60]],
  ['Выдала соседу 12 пар перчаток', [moved('issued', 'glove', 12)], [12]],
  ['Позолоты пришло полтора кило', [moved('received', 'gilt', 1500)], [1500]],
  ['Пяток роз забрала соседка', [moved('issued', 'rose', 5)], [5]],
  ['Взяли 21 розу', [moved('issued', 'rose', 21)], [21]],
  ['Отдала 2 пульта от шлагбаума на 14 участок', [moved('issued', 'remote', 14)], [2]],
  ['Риса взяли 20 кило, два мешка', [moved('issued', 'rice', 2)], [20]],
  ['Риса взяли 20 кило, потом ещё 2', [moved('issued', 'rice', 22)], [22]],
])('«%s»: each number counts what it belongs to', (text, sent, amounts) => {
  // Called without withAmountSaid, heard or carriedOut, so nothing but this message and the cards
  // can explain a number.
  const { actions } = asMeant(sent, { text, earlier: '', assets, sections, tasks: [] });
  expect(actions.map(({ payload }) => payload.quantity_change)).toEqual(amounts);
});

test('«10 роз продала, 3 завяли»: each number went its own way', () => {
  // The 13 that is sent adds up 10 and 3 as one issue; the withered roses have to leave as a
  // write-off of their own.
  const { actions } = asSaid('10 роз продала, 3 завяли', moved('issued', 'rose', 13));
  expect(actions.map(({ payload }) => [payload.event_type, payload.quantity_change])).toEqual([
    ['issued', 10],
    ['written_off', 3],
  ]);
});

test('a new card is called by its name, and its number is counted', () => {
  // This card is kept in metres, so 50 m is how much there is, and the number moves from the name
  // to the quantity.
  const sent = { type: 'CREATE_ASSET_DRAFT', payload: { name: 'Гофра, 50 м', quantity: 0, unit: 'м' } };
  expect(asSaid('Заведи гофру, 50 метров', sent).actions).toMatchObject([{ payload: { name: 'Гофра', quantity: 50 } }]);
  // Kept in pieces, the same 50 m is the length of one hose and 2 is the count, so the card stays
  // as it was sent.
  const hose = { type: 'CREATE_ASSET_DRAFT', payload: { name: 'Шланг 50 м', quantity: 2, unit: 'шт' } };
  expect(asSaid('Заведи шланг 50 метров, 2 штуки', hose).actions).toMatchObject([hose]);
});

// A message may tell a state instead of a movement: «было 60, стало 45» sets the card to 45 and
// does not issue 45, a recount of the boards sets 150, and a saw under repair changes its status.
// Words for a size also choose the card: «трёхлитровых» leads to the 3-litre jars although the
// small ones were sent.
test.each([
  ['Трёхлитровых банок взяла 6', moved('issued', 'small', 6), MOVE, { asset_id: 'large' }],
  ['Маленьких банок взяла 6', moved('issued', 'large', 6), MOVE, { asset_id: 'small' }],
  ['Риса было 60, стало 45', moved('issued', 'rice', 45), 'UPDATE_ASSET_DRAFT', { quantity: 45 }],
  [
    'Доску 25 на 100 пересчитали, по факту 150',
    moved('written_off', 'board', 150),
    'UPDATE_ASSET_DRAFT',
    { quantity: 150 },
  ],
  // A movement that is still to be confirmed is put right, and nothing is counted.
  [
    'Ой, 15, дед перемерил',
    { type: MOVE, payload: { event_type: 'issued', asset_id: 'tape', quantity_change: 15, _replaces: true } },
    MOVE,
    { quantity_change: 15 },
  ],
  [
    'Комбинезонов насчитали 9',
    { type: 'CREATE_ASSET_DRAFT', payload: { name: 'Комбинезоны', quantity: 9 } },
    'UPDATE_ASSET_DRAFT',
    { id: 'suit', quantity: 9 },
  ],
  ['Бензопила в ремонте', moved('written_off', 'saw', 1), 'PROPOSE_STATUS_CHANGE', { proposed_status: 'maintenance' }],
  [
    'Медведя переименуй в «Медведь Потап большой»',
    { type: 'CREATE_ASSET_DRAFT', payload: { name: 'Медведь Потап большой', quantity: 60 } },
    'UPDATE_ASSET_DRAFT',
    { id: 'bear', name: 'Медведь Потап большой' },
  ],
  [
    'Тираж медведя приехал, 500 штук',
    { type: 'CREATE_ASSET_DRAFT', payload: { name: 'Тираж медведя', quantity: 500 } },
    'CREATE_ASSET_DRAFT',
    { _to_confirm: true },
  ],
])('«%s» is about what is there', (text, sent, type, payload) => {
  expect(asSaid(text, sent).actions).toMatchObject([{ type, payload }]);
});

// The booked receipt is changed or deleted, and no second movement is added. In the second row the
// action sent even names the oil, yet it is the receipt of rice that becomes 15.
test.each([
  [
    'Риса пришло 10, а не 12',
    moved('received', 'rice', 10),
    'UPDATE_INVENTORY_EVENT_DRAFT',
    { id: 'last', quantity_change: 10 },
  ],
  ['Ошиблась, 15', moved('received', 'oil', 15), 'UPDATE_INVENTORY_EVENT_DRAFT', { id: 'last', quantity_change: 15 }],
  ['Не, отмени, завтра привезут', moved('issued', 'rice', 12), 'DELETE_INVENTORY_EVENT_DRAFT', { id: 'last' }],
])('after a receipt «%s» changes that one', (text, sent, type, payload) => {
  const [{ payload: changed, ...action }, ...others] = asSaid(text, sent, true).actions;
  // The confirmation flag is left out of the comparison. The other fields must match exactly, so a
  // leftover asset_id would fail the test.
  const { _to_confirm: _, ...fields } = changed;
  expect([action.type, fields, others]).toEqual([type, payload, []]);
});

// Each row sends the whole stock, 12 suits or 60 kg, as moved. The first two messages name no
// amount, so the user is asked for one; the last does say 12, but of suits that still hang there,
// so nothing is booked.
test.each([
  ['Сдали комбинезоны', moved('issued', 'suit', 12), 'Какое количество записать?'],
  ['Спиши рис', moved('written_off', 'rice', 60), 'Какое количество записать?'],
  ['Комбинезоны никто не забирал, все 12 висят', moved('issued', 'suit', 12), 'Хорошо, ничего не записываю.'],
])('«%s»: nothing moves that nobody says has moved', (text, sent, question) => {
  expect(asSaid(text, sent)).toMatchObject({ actions: [], question });
});

// «Вернули» alone does not tell who gave the goods back to whom. The first two rows keep the
// direction that was sent; in the third, 900 paid out of the till means that the suit came in, so
// «issued» turns into «received». All three must wait for the user.
test.each([
  ['Вернули 2 комбинезона', 'issued', 'issued'],
  ['2 комбинезона вернули фабрике', 'received', 'received'],
  ['Вернули комбинезон, отдала 900 из кассы', 'issued', 'received'],
])('goods come back either way, and «%s» is shown first', (text, sent, event_type) => {
  // The helper makes goods, so the kind is set after the spread to turn the till into an account
  // of money.
  const till = { ...card('till', 'Касса', 5000, '₽'), kind: 'account' } as Asset;
  const known = { text, earlier: '', assets: [...assets, till], sections, tasks: [] };
  const [returned] = asMeant([moved(sent, 'suit', text.includes('2') ? 2 : 1)], known).actions;
  expect(returned.payload).toMatchObject({ event_type, _to_confirm: true });
});

test('several kinds in one breath are each booked by themselves', () => {
  const text = 'Банки 0,5 и 3 литра побились, по 4 штуки';
  // Without an id the name «Банки» fits two cards, and 8 is the 4 of each added together.
  const sent = { type: MOVE, payload: { event_type: 'written_off', asset_name: 'Банки', quantity_change: 8 } };
  const { actions } = asSaid(text, sent);
  // Sorted, because the order in which the two cards are booked does not matter here.
  expect(actions.map(({ payload }) => [payload.asset_id, payload.quantity_change]).toSorted()).toEqual([
    ['large', 4],
    ['small', 4],
  ]);
});

test('a new task does not swallow the count that stands beside it', () => {
  // Only the task is sent; the 7 kg that are left come back as a second action, an update of the
  // card that waits for confirmation.
  const task = { type: 'CREATE_TASK_DRAFT', payload: { title: 'Купить рис' } };
  expect(asSaid('Риса осталось 7 кг, поставь задачу купить', task).actions).toMatchObject([
    task,
    { type: 'UPDATE_ASSET_DRAFT', payload: { id: 'rice', quantity: 7, _to_confirm: true } },
  ]);
});

test('«не Вера, а Роман» corrects who has got it', () => {
  const people = ['Вера Сомова', 'Роман Ким'];
  const first = { event_type: 'issued', asset_id: 'rice', quantity_change: 4, target_location: 'Вера Сомова' };
  // Spreading the issue over the receipt keeps the id «last» but makes it 4 kg handed to the first
  // person.
  const known = { assets, sections, tasks: [], people, events: [{ ...before, ...first } as InventoryEvent] };
  // The same movement with another recipient: booked as it stands, it would take the 4 kg out
  // twice, so an update of the first one is expected.
  const sent = { type: MOVE, payload: { ...first, target_location: 'Роман Ким' } };
  const said = { text: 'не Вера, а Роман', earlier: 'Вера взяла 4 кило риса', heard: 'Вера взяла 4 кило риса' };
  const carriedOut = [{ type: MOVE, payload: first }];
  expect(asMeant([sent], { ...known, ...said, carriedOut }).actions).toMatchObject([
    { type: 'UPDATE_INVENTORY_EVENT_DRAFT', payload: { id: 'last', target_location: 'Роман Ким' } },
  ]);
});

// A need, a wish and an order move no stock. No action may be left, and exactly one hint has to
// point to creating a task instead.
test.each([
  ['На зиму понадобится 5 кг риса', moved('issued', 'rice', 5)],
  ['Хочу 5 кг риса забрать', moved('issued', 'rice', 5)],
  ['Риса заказали 40 кило', moved('received', 'rice', 40)],
])('«%s»: nothing has come yet', (text, sent) => {
  const { actions, hints } = asSaid(text, sent);
  expect([actions, hints]).toEqual([[], [expect.stringContaining('CREATE_TASK_DRAFT')]]);
});
