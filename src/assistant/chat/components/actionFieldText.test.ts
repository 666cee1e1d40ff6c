import { expect, test } from 'vitest';
import { ACTIONS } from '../../engine/actions/table/actions.ts';
import { proposalFields } from './actionFieldText.ts';

test('every field that somebody may have to agree to has a name', () => {
  const fields = Object.values(ACTIONS)
    .filter(({ changesRecords }) => changesRecords)
    // `clear` only says which of the others are emptied.
    .flatMap(({ schema }) => Object.keys(schema.fields).filter((field) => field !== 'clear'));
  const unnamed = [...new Set(fields)].filter((field) =>
    proposalFields({ [field]: 'да' }).some(({ label }) => label === 'Дополнительная информация'),
  );
  expect(unnamed).toEqual([]);
});

test('a proposal shows what its lists hold', () => {
  const steps = [{ text: 'Снять мерки', done: true }, { text: 'Раскроить' }];
  const payload = { title: 'Штаны', checklist: steps, serial_numbers: ['A1', 'B2'] };
  expect(proposalFields(payload).map(({ label, value }) => `${label}: ${value}`)).toEqual([
    'Название: Штаны',
    'Шаги задачи: ✓ Снять мерки; Раскроить',
    'Серийные номера: A1, B2',
  ]);
});
