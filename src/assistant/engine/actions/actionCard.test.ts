/*
 * Pins down the exact text of action cards and the reading of issue lists in replies.
 */
import { expect, test } from 'vitest';
import { parseIssueLine, stripIssueListLines } from '../drafts/issueLines.ts';
import { formatActionCard } from './actionCard.ts';

// An empty id gives the line 'записываю…', a saved one the open link in its place. The priority
// 'normal' is left out, so the second card has no line of details. A type without a card gives
// null.
test.each([
  [
    'CREATE_TASK_DRAFT',
    { title: 'Позвонить поставщику', priority: 'high', due_date: '2026-03-05' },
    '',
    'Задача · Позвонить поставщику\nhigh · до 2026-03-05\nзаписываю…',
  ],
  ['CREATE_TASK_DRAFT', { title: '', priority: 'normal' }, 't1', 'Задача · Новая задача\n[[open:task:t1]]'],
  ['CREATE_MEMORY_DRAFT', { note: 'склад закрыт' }, '', 'Память · склад закрыт\nзаписываю…'],
  [
    'CREATE_INVENTORY_EVENT_DRAFT',
    {
      event_type: 'issued',
      quantity_change: 2,
      asset_name: 'Дрон',
      source_location: 'Склад',
      target_location: 'Иванов',
    },
    'e1',
    'Операция · Выдача\n−2 шт · Дрон\nСклад → Иванов\n[[open:event:e1]]',
  ],
  ['GENERATE_IMAGE', {}, '', null],
])('the card of %s %j', (type, payload, id, card) => expect(formatActionCard({ type, payload, id })).toBe(card));

test('issue lists are read and taken out of a reply', () => {
  expect(parseIssueLine('• Дрон Mavic — 2 шт → Иванов')).toEqual({ name: 'Дрон Mavic', qty: 2, target: 'Иванов' });
  expect(parseIssueLine('выдача 2 шт «АКБ» → «Петров»')).toEqual({ name: 'АКБ', qty: 2, target: 'Петров' });
  expect(parseIssueLine('позиция — 2 шт → Иванов')).toBeNull();
  // 'Остаток — 3 шт' has the same shape as 'АКБ — 4 шт' but must stay, while both headings go
  // along with their items.
  const reply = ['Выдаю:', 'Дрон — 2 шт → Иванов', 'Выдача:', 'АКБ — 4 шт', 'Остаток — 3 шт', '', 'Готово.'];
  expect(stripIssueListLines(reply.join('\n'))).toBe('Остаток — 3 шт\n\nГотово.');
});
