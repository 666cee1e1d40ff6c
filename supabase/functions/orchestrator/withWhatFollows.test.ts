import { expect, test } from 'vitest';
import { card } from '../../../src/assistant/engine/testing/shop.ts';
import type { Stock } from './records.ts';
import { withWhatFollows } from './withWhatFollows.ts';

const assets = [card('till', 'Касса', '₽'), card('bank', 'Счёт', '₽'), card('honey', 'Мёд')];
const stock = { assets, sections: [], events: [] } as unknown as Stock;

const moved = (event_type: string, asset_id: string, quantity_change: number, more = {}) => ({
  ...{ type: 'CREATE_INVENTORY_EVENT_DRAFT', confidence: 'HIGH', requires_human_confirmation: false },
  payload: { event_type, asset_id, quantity_change, ...more },
});
const paid = moved('issued', 'till', 2000);

test.each<[what: string, movements: ReturnType<typeof moved>[], types: string[]]>([
  ['a sum that leaves one account and comes to another', [paid, moved('received', 'bank', 2000)], ['TRANSFER_MONEY']],
  [
    'one that names the other account',
    [moved('issued', 'till', 2000, { target_location: 'Счёт' })],
    ['TRANSFER_MONEY'],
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
