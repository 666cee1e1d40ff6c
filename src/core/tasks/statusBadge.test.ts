/*
 * Checks the label of a task's badge for one state per row; the tone is not compared.
 */
import { expect, test } from 'vitest';
import { taskStatusBadge } from './statusBadge.ts';

// In the second row the declined assignee leaves the total, so two reports out of four people read
// «2 из 3». In the third, one of two reports is a failure, which gives «1 из 2».
test.each([
  [{ status: 'todo', hold: true }, 'Ждёт подтверждения'],
  [
    {
      status: 'done',
      assigneeStatuses: ['accepted', 'accepted', 'pending', 'declined'],
      assigneeOutcomes: ['done', 'done', null, null],
    },
    'Завершено · 2 из 3',
  ],
  [
    { status: 'done', failed: true, assigneeStatuses: ['accepted', 'accepted'], assigneeOutcomes: ['failed', 'done'] },
    'Справились не все · 1 из 2',
  ],
  [{ status: 'done', failed: true }, 'Не выполнено'],
  [{ status: 'done' }, 'Выполнено'],
  [{ status: 'todo', myStatus: 'pending', assigneeStatuses: ['pending', 'accepted'] }, 'Ждёт ответа'],
  [{ status: 'todo', assigneeStatuses: ['accepted'], assigneeOutcomes: [null] }, 'В работе'],
  [{ status: 'todo' }, 'Не в работе'],
])('%o reads %s', (task, label) => expect(taskStatusBadge(task).label).toBe(label));
