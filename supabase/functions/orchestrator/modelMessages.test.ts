import { expect, test } from 'vitest';
import { modelMessages } from './modelMessages.ts';

const rows = (name: string, count: number) =>
  Array.from({ length: count }, (_, index) => ({ name: `${name}-${index}` }));
const input = {
  instructions: 'Правила',
  summary: { counts: {}, lists: { people: rows('person', 2), resources: rows('item', 100) } },
  history: ['user', 'assistant', 'user', 'assistant'].map((role, index) => ({ role, content: `${index}`.repeat(500) })),
  message: 'Вопрос',
  pictures: [],
};

test.each([
  ['all fits', 60_000, 4, 'item-99'],
  ['the oldest messages go first', 3400, 2, 'item-99'],
  ['then the ends of the lists', 1000, 0, 'item-30'],
])('%s', (_what, limit, remembered, lastItem) => {
  const messages = modelMessages(input, limit);
  expect(messages).toHaveLength(remembered + 2);
  expect(messages[0].content).toContain(lastItem);
  expect(messages[0].content).toContain('person-1');
  expect(messages.at(-1)?.content).toBe('Вопрос');
  expect(messages.reduce((size, { content }) => size + content.length, 0)).toBeLessThan(limit + 100);
});

test('the question goes whole, even when nothing else finds room', () => {
  const message = 'а'.repeat(5000);
  expect(modelMessages({ ...input, message }, 1000).at(-1)?.content).toBe(message);
});
