/*
 * Checks that questions, stock lookups and stock commands stay apart for the same text, since a
 * lookup must not be taken for an operation.
 */
import { expect, test } from 'vitest';
import { isQuestion } from './questions.ts';
import { isStockInfoRequest, isStockMoveCommand, isStockMoveRequest } from './stockMove.ts';

test.each([
  ['выдай две дрели', 'command'],
  ['спиши брак', 'command'],
  ['полный список в пдф', ''],
  ['отправь карточку повторно', ''],
  ['сколько дрелей на складе', 'question info'],
  ['ну вчера?', 'question info'],
  ['как провести списание', 'question'],
])('«%s»: %s', (text, kinds) => {
  const kind = [
    isQuestion(text) && 'question',
    isStockInfoRequest(text) && 'info',
    isStockMoveCommand(text) && 'command',
  ];
  // Joined in the order of the list above, so a text that fits two kinds reads «question info».
  expect(kind.filter(Boolean).join(' ')).toBe(kinds);
  expect(isStockMoveRequest(text)).toBe(kinds === 'command');
});
