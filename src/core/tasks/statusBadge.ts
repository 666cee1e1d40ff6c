/*
 * Reduces a task's status, the user's own answer and the answers of its assignees to one
 * translated label with a tone. The counts are worked out first, then the conditions run from top
 * to bottom and the first match returns, so their order is part of the result.
 */
import { tx } from '../i18n/translate.ts';
import { TASK_STATUS_LABELS, type TaskStatus } from './taskVocabulary.ts';

export interface StatusBadge {
  label: string;
  tone: 'warning' | 'success' | 'muted' | 'accent';
}

export interface StatusBadgeInput {
  status: TaskStatus | string;
  /** A change of the task waits for confirmation. */
  hold?: boolean;
  /** An assignee reported a failure, or the task carries a failure note. */
  failed?: boolean;
  myStatus?: string | null;
  myOutcome?: string | null;
  assigneeStatuses?: readonly (string | null)[];
  assigneeOutcomes?: readonly (string | null)[];
}

/** What a task's chip says in the user's language; the first line that fits. */
export function taskStatusBadge(task: StatusBadgeInput): StatusBadge {
  const { status, assigneeStatuses = [], assigneeOutcomes = [] } = task;
  // A null outcome is a person who has not reported. People who declined stay out of the total,
  // while a pending one still counts.
  const reported = assigneeOutcomes.filter(Boolean).length;
  const total = assigneeStatuses.filter((answer) => answer !== 'declined').length;
  const badge = (label: string, tone: StatusBadge['tone']): StatusBadge => ({ label: tx(label), tone });
  // With a total of 0 the count is left off and the plain label remains.
  const badgeWithProgress = (label: string, tone: StatusBadge['tone'], done = reported): StatusBadge => ({
    label: [tx(label), total > 0 && tx('{done} из {total}', { done, total })].filter(Boolean).join(' · '),
    tone,
  });

  // Stands before the check for `done`, so a finished task with a held change still reads as
  // waiting.
  if (task.hold || status === 'awaiting_confirm') return badge('Ждёт подтверждения', 'warning');
  if (status === 'done') {
    // Applies only when no assignee has reported; otherwise the counts below tell how many
    // managed.
    if (task.failed && reported === 0) return badge('Не выполнено', 'muted');
    const managed = assigneeOutcomes.filter((outcome) => outcome === 'done').length;
    // Any reported outcome other than `done` makes `managed` the smaller number, and that number
    // replaces `reported` in the text.
    if (managed < reported) return badgeWithProgress('Справились не все', 'warning', managed);
    return total > 0 ? badgeWithProgress('Завершено', 'success') : badge('Выполнено', 'success');
  }
  if (status === 'blocked')
    return reported > 0 ? badgeWithProgress('Не выполнено', 'warning') : badge('Отложено', 'warning');
  if (status === 'review') return badge('Завершаем ресурсы', 'warning');
  if (task.myStatus === 'pending') return badge('Ждёт ответа', 'warning');
  // Once everybody in the total has reported, this no longer matches and the later lines decide.
  if (task.myOutcome && reported < total) return badgeWithProgress('Ваш ответ принят', 'accent');
  if (status === 'in_progress' || task.myStatus === 'accepted' || assigneeStatuses.includes('accepted')) {
    return reported > 0 ? badgeWithProgress('В работе', 'accent') : badge('В работе', 'accent');
  }
  // Reached only when nobody has accepted, because one accepted assignee already matched above.
  if (assigneeStatuses.includes('pending')) return badge('Ждёт ответа', 'warning');
  return badge(TASK_STATUS_LABELS.todo, 'muted');
}

export const finishTaskLabel = (): string => tx('Завершить');
