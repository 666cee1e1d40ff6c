/*
 * Checks when a short reply means the whole issue list above, and which lines of such a list are
 * read as entries.
 */
import { expect, test } from 'vitest';
import { isCommitIssueListPhrase, parseIssueList } from './issueList.ts';

test.each([
  ['все', true],
  ['зафиксируй', true],
  ['проведи то что выше', true],
  ['всё, Duroz', true],
  ['всё, Duroz!', false],
  ['внеси 2 шт', false],
  ['проведи «Дрон»', false],
  ['', false],
])('«%s» records the list above: %s', (text, commits) => expect(isCommitIssueListPhrase(text)).toBe(commits));

test('the lines of an issue list', () => {
  // Two of the five lines count: the heading has no dash, the total has no colon, and in «**3**
  // шт» the asterisks stand between number and unit.
  const list = [
    'Готовлю выдачу:',
    '1. **Иванов** — Дрон Mavic: 2 шт',
    '- Петров — Саморезы: 1 000 шт',
    'Орлова — Розетка: **3** шт',
    'Итого — всё.',
  ];
  expect(parseIssueList(list.join('\n'))).toEqual([
    { target: 'Иванов', assetHint: 'Дрон Mavic', qty: 2 },
    { target: 'Петров', assetHint: 'Саморезы', qty: 1000 },
  ]);
});
