/*
 * Checks which record ids end up in an action's payload when the user's words and the model's
 * reference are weighed together. Each row runs through `withRecordIds` over one shared set of
 * accounts and movements, and the resulting payload is compared with the ids expected.
 */
import { expect, test } from 'vitest';
import { type SpokenRecords, withRecordIds } from './recordIds.ts';
import type { RecordNumbers } from './recordNumbers.ts';

const account = (id: string, name: string) => ({ id, name, kind: 'account' });
const records = {
  ...{ tasks: [], sections: [], documents: [], notes: [], people: [], slang: [], earlier: '', heard: '' },
  assets: [account('anna', 'Карта Анны'), account('vadim', 'Карта Вадима')],
  events: [
    { id: 'roses', asset_name: 'Роза белая', note: 'ресепшен', quantity_change: 25 },
    { id: 'taxi', asset_name: 'Карта Анны', note: 'такси до базы', quantity_change: 1500 },
  ],
} as unknown as SpokenRecords;
/**
 * Any other string gives undefined, so the account names in the transfer row have to be resolved
 * by name.
 */
const numbers = { idOf: (number: string) => ({ о1: 'taxi', о2: 'roses' })[number] } as RecordNumbers;

// «о2» stands for the roses throughout: «такси» in the words moves the expected id to `taxi`,
// while «с карты Анны» keeps `roses`, although the taxi movement bears that account's name.
test.each<[said: string, type: string, given: object, meant: object]>([
  ['такси было 1200, а не 1500', 'UPDATE_INVENTORY_EVENT_DRAFT', { id: 'о2' }, { id: 'taxi' }],
  ['отмени запись про такси', 'DELETE_INVENTORY_EVENT_DRAFT', { id: 'о2' }, { id: 'taxi' }],
  ['отмени последнюю запись', 'DELETE_INVENTORY_EVENT_DRAFT', { id: 'о2' }, { id: 'roses' }],
  ['ой, с карты Анны', 'UPDATE_INVENTORY_EVENT_DRAFT', { id: 'о2' }, { id: 'roses' }],
  [
    'скинула Вадиму на карту со своей',
    'TRANSFER_MONEY',
    { from_asset_id: 'Карта Анны', to_asset_id: 'Карта Вадима' },
    { from_asset_id: 'anna', to_asset_id: 'vadim' },
  ],
])('«%s» is about the records that it names', (said, type, given, meant) => {
  const called = new Set(Object.values(given));
  const { payload } = withRecordIds({ type, payload: { ...given } }, numbers, { ...records, said, called });
  // Matches a subset: further payload fields would not fail a row.
  expect(payload).toMatchObject(meant);
});
