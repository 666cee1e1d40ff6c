import { expect, test } from 'vitest';
import { pickImageQuery } from '../requests/imageQuery.ts';
import { filterProposedActions, pendingActionsToConfirm } from './actionFilters.ts';
import { readPendingActions } from './chatRecords.ts';

const proposals = (...types: string[]) => types.map((type) => ({ type, payload: {} }));
const kept = (actions: { type: string }[]) => actions.map(({ type }) => type);

test('only the actions that fit the conversation go on, four at most', () => {
  const tasks = proposals('CREATE_PROBLEM_DRAFT', ...Array(6).fill('CREATE_TASK_DRAFT'), 'GENERATE_IMAGE');
  expect(filterProposedActions(tasks)).toHaveLength(4);
  expect(kept(filterProposedActions(tasks, { actionMode: 'discuss' }))).toEqual(['GENERATE_IMAGE']);
  expect(kept(filterProposedActions(tasks, { adultTopic: true }))).toEqual(['GENERATE_IMAGE']);
  expect(filterProposedActions(tasks, { message: 'сломался сканер' })).toHaveLength(1);
  const card = proposals('UPDATE_TASK_DRAFT', 'CREATE_TASK_DRAFT');
  expect(kept(filterProposedActions(card, { contextType: 'card' }))).toEqual(['UPDATE_TASK_DRAFT']);
  expect(filterProposedActions(null)).toEqual([]);
});

test('the stored proposals that still wait for the user', () => {
  const rows = readPendingActions([
    { id: '1', type: 'QUERY_WORKSPACE' },
    { id: '2', type: 'ARCHIVE_TASKS_BATCH', payload: null, confidence: 'SURE' },
    { id: '3', type: 'ARCHIVE_TASKS_BATCH', message: 'сломался сканер' },
    { id: '4', type: 'CREATE_TASK_DRAFT', result: { awaiting_client: true } },
    { id: '5', type: 'ARCHIVE_TASKS_BATCH', status: 'done' },
    { id: '6' },
    'мусор',
  ]);
  expect(pendingActionsToConfirm(rows).map(({ id }) => id)).toEqual(['2', '4']);
  expect(rows[1]).toMatchObject({ payload: {}, confidence: 'MEDIUM', status: 'pending', result: null });
});

test.each([
  ['ещё раз', ['нарисуй кота'], 'собака', 'собака'],
  ['ещё раз', ['нарисуй кота', 'спасибо'], '', 'кота'],
  ['ещё раз', [], '', 'ещё раз'],
  ['нарисуй кота в шляпе', ['нарисуй пса'], 'собака', 'кота в шляпе'],
])('«%s» after %j asks for «%s»', (text, earlier, last, query) => {
  expect(pickImageQuery(text, earlier, last)).toBe(query);
});
