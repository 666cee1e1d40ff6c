/*
 * Checks through asMeant what becomes of proposed actions once the words are taken into account.
 * The first table follows a movement that was just carried out and expects a correction, a
 * deletion or a second movement. The second has no earlier movement and checks how spoken payments
 * and debts end up in the payloads.
 */
import { expect, test } from 'vitest';
import type { Asset, InventoryEvent } from '../../../../core/warehouse/warehouseTypes.ts';
import { asMeant } from './asMeant.ts';

/**
 * Each item holds 9000, which is also the amount sent and expected where the debt to тётя Валя is
 * closed in full.
 */
const item = (id: string, name: string, kind: string) => ({ id, name, kind, quantity: 9000, unit: 'шт' }) as Asset;
const assets = [
  item('card', 'Карта', 'account'),
  item('till', 'Касса', 'account'),
  item('debt', 'Долг тёте Вале', 'debt'),
  item('stone', 'Стела', 'goods'),
];
const MOVE = 'CREATE_INVENTORY_EVENT_DRAFT';
const records = { assets, sections: [], tasks: [], earlier: '' };

const engraver = { event_type: 'issued', quantity_change: 5400, asset_id: 'card', note: 'Гравёр' };
const stones = { event_type: 'received', quantity_change: 3, asset_id: 'stone' };
/**
 * The same three stelae going the other way: sent after the receipt, this can mean a cancellation
 * or a real issue, and the text decides.
 */
const back = { ...stones, event_type: 'issued' };

// In the last column, fields mean that the earlier event is updated with them, an empty object
// means that it is deleted, and null means that the movement stays a new one. «Вру, 4500» sends
// 900, the difference from 5400, and still expects the spoken 4500.
test.each<[text: string, last: object, sent: object, change: object | null]>([
  ['поправка: 4500', engraver, { quantity_change: 4500 }, { quantity_change: 4500 }],
  ['не на 5400, на 4500', engraver, { quantity_change: 4500 }, { quantity_change: 4500 }],
  ['а, нет, это мы из кассы платили', engraver, { asset_id: 'till' }, { asset_id: 'till' }],
  ['не, 4500', engraver, { quantity_change: 4500 }, { quantity_change: 4500 }],
  ['не, ошиблась, 4500', engraver, { quantity_change: 4500 }, { quantity_change: 4500 }],
  ['вру, 4500', engraver, { quantity_change: 900 }, { quantity_change: 4500 }],
  ['исправь на 4500', engraver, { quantity_change: 4500 }, { quantity_change: 4500 }],
  ['не с карты, из кассы', engraver, { asset_id: 'till' }, { asset_id: 'till' }],
  ['всё-таки из кассы', engraver, { asset_id: 'till' }, { asset_id: 'till' }],
  ['вчера 4500', engraver, { quantity_change: 4500 }, null],
  ['нет, ещё 300 за такси', engraver, { quantity_change: 300, note: 'Такси' }, null],
  ['верни как было, это не нам', stones, back, {}],
  ['не туда записала', stones, back, {}],
  ['сразу отвезли соседям', stones, back, null],
])('«%s» after a movement', (text, last, sent, change) => {
  // The last movement has to stand both in events, which gives its id, and in carriedOut, which
  // marks it as just done; movementPutRight needs the two together.
  const known = {
    ...{
      ...records,
      text,
      heard: `За гравёра 5400 с карты, привезли 3 стелы, ${text}`,
      events: [{ id: 'last', ...last } as InventoryEvent],
    },
    carriedOut: [{ type: MOVE, payload: { ...last } }],
  };
  // The row's sent fields are laid over the last movement, so a row names only what differs and
  // the note stays the same unless it is given.
  const { actions } = asMeant([{ type: MOVE, payload: { ...last, ...sent } }], known);
  const type =
    change && (Object.keys(change).length > 0 ? 'UPDATE_INVENTORY_EVENT_DRAFT' : 'DELETE_INVENTORY_EVENT_DRAFT');
  // An array of one also proves that no second action comes beside the correction. For a deletion
  // only the type and the id are compared.
  expect(actions).toEqual([
    type
      ? { type, payload: expect.objectContaining({ id: 'last', ...change }) }
      : expect.objectContaining({ type: MOVE }),
  ]);
});

test.each<[text: string, proposed: [type: string, payload: object][], meant: object[]]>([
  [
    'за новый замок отдали 1800 из кассы',
    [['CREATE_ASSET_DRAFT', { name: 'Замок', quantity: 1 }]],
    [{ event_type: 'issued', quantity_change: 1800, asset_id: 'till' }],
  ],
  [
    'за три замка отдали 1800 из кассы',
    [
      ['CREATE_ASSET_DRAFT', { name: 'Замок', quantity: 3 }],
      [MOVE, { event_type: 'issued', quantity_change: 1800, asset_id: 'till', note: 'Замок' }],
    ],
    [{ name: 'Замок' }, { quantity_change: 1800 }],
  ],
  [
    'вернула тёте Вале 1500 с карты',
    [[MOVE, { event_type: 'issued', quantity_change: 1500, asset_id: 'card', note: 'вернула тёте Вале' }]],
    [{ debt_asset_id: 'debt', cash_asset_id: 'card' }],
  ],
  [
    'вернула Вале 1500 долга с карты',
    [[MOVE, { event_type: 'issued', quantity_change: 1500, asset_id: 'card', note: 'Возврат долга Вале' }]],
    [{ debt_asset_id: 'debt', cash_asset_id: 'card' }],
  ],
  [
    'долг тёте Вале закрыли полностью, с карты',
    [[MOVE, { event_type: 'issued', quantity_change: 9000, asset_id: 'card', note: 'Погашение долга' }]],
    [{ debt_asset_id: 'debt', cash_asset_id: 'card', quantity_change: 9000 }],
  ],
])('«%s» is what was paid', (text, proposed, meant) => {
  // Payloads are copied, so that a change to their top-level fields would not reach the table.
  const { actions } = asMeant(
    proposed.map(([type, payload]) => ({ type, payload: { ...payload } })),
    { ...records, text },
  );
  // Only payloads are compared, not types, but their number and order must match: in the first row
  // the new card has to give way to a single payment of 1800.
  expect(actions.map(({ payload }) => payload)).toEqual(meant.map((one) => expect.objectContaining(one)));
});
