/*
 * Checks which proposed movements are joined into one action and which payments have to wait
 * behind a transfer. One small stock and the builder `moved` feed both tables. The first compares
 * only the types that `withWhatFollows` returns, in their order; the second looks only at
 * `shown_first`, which `behindTransfers` is expected to set when the account holds too little.
 */
import { expect, test } from 'vitest';
import { card } from '../../../src/assistant/engine/testing/shop.ts';
import type { Stock } from './records.ts';
import { behindTransfers, withWhatFollows } from './withWhatFollows.ts';

/**
 * On the debt the direction turns round: an `issued` movement of it counts as money that comes to
 * it, which is why the loan can be the receiving half of a payment.
 */
const assets = [
  card('till', 'Касса', '₽'),
  card('bank', 'Счёт', '₽'),
  card('honey', 'Мёд'),
  { ...card('loan', 'Долг Игнату', '₽'), kind: 'debt' },
  { ...card('oars', 'Вёсла'), section_id: 'pier' },
  { ...card('oar', 'Весло'), section_id: 'yard' },
];
const stock = {
  assets,
  sections: [
    { id: 'pier', name: 'Причал' },
    { id: 'yard', name: 'Двор' },
  ],
  events: [],
} as unknown as Stock;

const moved = (event_type: string, asset_id: string, quantity_change: number, more = {}) => ({
  ...{ type: 'CREATE_INVENTORY_EVENT_DRAFT', confidence: 'HIGH', requires_human_confirmation: false },
  payload: { event_type, asset_id, quantity_change, ...more },
});
const paid = moved('issued', 'till', 2000);

// One expected type means that the halves were joined, two that both stayed apart. The half-credit
// case names the debt as the other end of 2000, but the debt itself grows by 3000, so nothing is
// paid off.
test.each<[what: string, movements: ReturnType<typeof moved>[], types: string[]]>([
  ['a sum that leaves one account and comes to another', [paid, moved('received', 'bank', 2000)], ['TRANSFER_MONEY']],
  [
    'one that names the other account',
    [moved('issued', 'till', 2000, { target_location: 'Счёт' })],
    ['TRANSFER_MONEY'],
  ],
  ['a payment and what the debt loses by it', [moved('issued', 'loan', 2000), paid], ['PAY_DEBT']],
  [
    'goods that are half paid and half on credit',
    [moved('issued', 'till', 2000, { target_location: 'Долг Игнату' }), moved('received', 'loan', 3000)],
    [paid.type, paid.type],
  ],
  ['what was borrowed', [moved('received', 'loan', 2000), moved('received', 'till', 2000)], [paid.type, paid.type]],
  [
    'goods that leave one shelf for the other',
    [moved('received', 'oar', 2, { source_location: 'Причал' }), moved('issued', 'oars', 2)],
    [paid.type],
  ],
  [
    'goods that were sold here and bought there',
    [moved('issued', 'oars', 2, { target_location: 'Глебу' }), moved('received', 'oar', 2)],
    [paid.type, paid.type],
  ],
  [
    'the right to change and what is seen',
    [
      {
        ...paid,
        type: 'UPDATE_TEAM_ACCESS',
        payload: { member_id: 'gleb', can_edit: false, visible_tabs: ['tasks'] } as never,
      },
    ],
    ['UPDATE_TEAM_ACCESS', 'UPDATE_TEAM_ACCESS'],
  ],
  ['two sums', [paid, moved('received', 'bank', 500)], [paid.type, paid.type]],
  [
    'goods that were sold for it',
    [moved('issued', 'honey', 2000), moved('received', 'bank', 2000)],
    [paid.type, paid.type],
  ],
])('%s', (_what, movements, types) => {
  expect(withWhatFollows(movements as never, stock).map(({ type }) => type)).toEqual(types);
});

test.each([
  ['is there already', 4000, false],
  ['comes only with the transfer', 6000, true],
])('what is paid from money that %s', (_where, amount, waits) => {
  const transfer = { ...paid, type: 'TRANSFER_MONEY', payload: { from_asset_id: 'bank', to_asset_id: 'till' } };
  // The till holds 5000: 4000 is covered, 6000 is not. The transfer needs no amount here, because
  // only its `to_asset_id` is read.
  const [, payment] = behindTransfers([transfer, moved('issued', 'till', amount)] as never, [
    card('till', 'Касса', '₽', { quantity: 5000 }),
  ]);
  expect(payment.shown_first === true).toBe(waits);
});
