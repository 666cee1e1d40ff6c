/*
 * Checks which messages of a conversation are kept for the model and how a sticker is written out.
 */
import { expect, test } from 'vitest';
import { compactHistory } from './compactHistory.ts';

test('the last forty messages that say something', () => {
  // Five of the fifty messages are blank. Of the other 45, the last forty begin at №6.
  const messages = Array.from({ length: 50 }, (_, index) => ({
    role: 'user',
    content: index % 10 === 0 ? ' ' : `№${index}`,
  }));
  const history = compactHistory(messages);
  expect(history).toHaveLength(40);
  expect(history[0].content).toBe('№6');
  expect(history.at(-1)?.content).toBe('№49');
});

test('a sticker is told by its name', () => {
  expect(compactHistory([{ role: 'user', content: '[[doroz:done]]' }])).toEqual([{ role: 'user', content: 'Готово' }]);
});
