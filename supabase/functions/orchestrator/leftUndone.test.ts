/*
 * Checks that asking about optional task details is objected to, while questions about a quantity
 * or a suggested assignee pass.
 */
import { expect, test } from 'vitest';
import { leftUndone } from './leftUndone.ts';
import type { WorkspaceRecords } from './records.ts';

test.each([
  ['завтра съездить на склад за болтами', 'Кому поручить эту задачу и какой приоритет поставить?', true],
  ['напомни завтра полить цветы', 'Во сколько напомнить?', true],
  ['выдать Пете перчатки', 'Сколько пар выдать?', false],
  ['кому поручить отвезти болты?', 'Может быть, Пете? Поставить ему задачу?', false],
])('«%s», answered with «%s»: whether the model asks for what nobody has to say', (said, answer, isTooMuch) => {
  // With no records and `isTrue` set, the later checks stay silent, since each answer here
  // contains a question mark.
  const problems = leftUndone(said, answer, true, { tasks: [], assets: [] } as unknown as WorkspaceRecords);
  expect(problems.join()).toEqual(isTooMuch ? expect.stringContaining('не обязательны') : '');
});
