import { expect, test } from 'vitest';
import { isOftenCorrected, noteAnswer, wasCorrected } from './modelRecord.ts';

const after = (model: string, ...corrected: boolean[]): boolean => {
  const service = { address: 'http://models', key: '', model };
  for (const one of corrected) noteAnswer(service, one);
  return isOftenCorrected(service);
};

test('a model is known by its last 20 answers', () => {
  const right = Array<boolean>(18).fill(false);
  expect(after('good', true, ...right, false, true)).toBe(false);
  expect(after('weak', true, false, true)).toBe(true);
  // It has got better since, and another one has no part in it.
  expect(after('weak', ...right, false)).toBe(false);
  expect(after('new')).toBe(false);
});

test('marks and places that the checks add correct nothing', () => {
  const sent = [{ type: 'CREATE_TASK_DRAFT', payload: { title: 'Купить хлеб', due_date: '2030-05-07' } }];
  expect(
    wasCorrected(sent, [{ ...sent[0], payload: { ...sent[0].payload, _to_confirm: true, target_location: 'Кухня' } }]),
  ).toBe(false);
  expect(wasCorrected(sent, [{ ...sent[0], payload: { title: 'Купить хлеб' } }])).toBe(true);
});
