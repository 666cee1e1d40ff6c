import { expect, test } from 'vitest';
import { isOftenWrong, noteAnswer } from './modelRecord.ts';

const after = (model: string, ...back: boolean[]): boolean => {
  const service = { address: 'http://models', key: '', model };
  for (const one of back) noteAnswer(service, one);
  return isOftenWrong(service);
};

test('a model is known by its last 20 answers', () => {
  const right = Array<boolean>(18).fill(false);
  expect(after('good', true, ...right, false, true)).toBe(false);
  expect(after('weak', true, false, true)).toBe(true);
  // It has got better since, and another one has no part in it.
  expect(after('weak', ...right, false)).toBe(false);
  expect(after('new')).toBe(false);
});
