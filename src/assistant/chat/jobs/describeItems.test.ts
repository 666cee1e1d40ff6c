/*
 * Checks which requests count as asking for descriptions of all items, and that an incomplete or
 * surplus answer of the model is refused as a whole.
 */
import { expect, test } from 'vitest';
import { isDescribeAllRequest, readDescriptions } from './describeItems.ts';

test.each([
  ['добавь описания всем позициям', true],
  ['заполни описания', true],
  ['добавь описание к дрели: синяя', false],
  ['переименуй дрель и добавь описание', false],
])('«%s» asks for the descriptions of all items: %s', (text, expected) =>
  expect(isDescribeAllRequest(text)).toBe(expected),
);

const asked = [
  { id: 'a', name: 'Болт' },
  { id: 'b', name: 'Гайка' },
];
const described = (id: string, description = 'Стальной') => ({ id, description });

// The repeated item has the right count but leaves 'b' out; the added one covers both and fails on
// the count alone.
test.each([
  ['misses an item', [described('a')]],
  ['repeats an item', [described('a'), described('a')]],
  ['adds an item', [described('a'), described('b'), described('c')]],
  ['leaves a description blank', [described('a'), described('b', ' ')]],
])('An answer that %s is not written', (_, items) => {
  const reply = { proposed_actions: [{ type: 'UPDATE_ASSETS_BATCH', payload: { items } }] };
  expect(() => readDescriptions(reply, asked)).toThrow('неполные описания');
});
