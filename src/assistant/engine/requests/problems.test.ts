/*
 * Checks how talk about something broken is told apart from orders: which texts report a problem,
 * which proposed actions nobody asked for, and which actions concern problem records. A last table
 * covers the neighbouring command that clears the whole task board.
 */
import { expect, test } from 'vitest';
import { parseArchiveAllTasks } from './archiveAllTasks.ts';
import { isProblemAction, isProblemText, isTaskActionOnProblemText } from './problems.ts';

// Denials such as «без проблем» must not count, nor may a text that orders a task, even if it says
// what broke.
test.each([
  ['у нас проблема с принтером', true],
  ['the scanner is broken', true],
  ['без проблем', false],
  ['проблем нет', false],
  ['это не проблема', false],
  ['not a problem', false],
  ['создай задачу: принтер сломался', false],
])('«%s» tells of a problem: %s', (text, tells) => expect(isProblemText(text)).toBe(tells));

test('a told problem makes no task, an ordered task does', () => {
  // The type is written unlike the upper-case names in the code on purpose of the check: it has to
  // be normalized before it is compared.
  const task = { type: 'create-task-draft', payload: {} };
  expect(isTaskActionOnProblemText('сломался сканер', task)).toBe(true);
  expect(isTaskActionOnProblemText('создай задачу: сломался сканер', task)).toBe(false);
  const status = { type: 'PROPOSE_STATUS_CHANGE', payload: { entity_type: 'Task' } };
  expect(isTaskActionOnProblemText('сломался сканер', status)).toBe(true);
});

// Whole words of the type count, so PROBLEMATIC_DATA is none. In the payload the first filled key
// wins, which is why entity_type «task» hides the table «problems».
test.each([
  ['CREATE_PROBLEM_DRAFT', {}, true],
  ['UPDATE_TASK_DRAFT', { entity_type: 'Problems' }, true],
  ['PROBLEMATIC_DATA', {}, false],
  ['UPDATE_TASK_DRAFT', { entity_type: 'task', table: 'problems' }, false],
])('%s with %j concerns problem records: %s', (type, payload, concerns) => {
  expect(isProblemAction({ type, payload })).toBe(concerns);
});

// Clearing needs the board or all tasks as its object. «Всегда», «список гостей» or «доску» inside
// the name of a single task must not widen the order, and neither may a person or a status that
// narrows it.
test.each([
  ['удали все задачи', true],
  ['Удали, пожалуйста, все задачи!', true],
  ['заархивируй все задачи', true],
  ['очисти рабочий стол', true],
  ['убери стол', false],
  ['очисти доску', true],
  ['очисти список задач', true],
  ['удали задачу про склад', false],
  ['закрой все проблемы', false],
  ['удали задачу составить список гостей', false],
  ['удали задачу, она всегда мешает', false],
  ['удали все задачи Семёна', false],
  ['закрой все выполненные задачи', false],
  ['удали задачу покрасить доску', false],
])('«%s» clears the whole board: %s', (text, clears) => {
  expect(parseArchiveAllTasks(text)).toEqual(clears ? { tasks: true } : null);
});
