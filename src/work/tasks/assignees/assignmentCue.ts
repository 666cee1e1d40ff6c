import { tx } from '../../../core/i18n/translate.ts';
import type { AssignmentOutcome, AssignmentStatus } from '../../../core/tasks/assignees/assigneeStates.ts';

/** Tells a person how a task stands for them: what they have to do, that all is well, or whom they wait for. */
export interface AssignmentCue {
  tone: 'action' | 'ok' | 'wait';
  /** In the user's language. */
  text: string;
}

interface CueState {
  myStatus: AssignmentStatus | null;
  myOutcome: AssignmentOutcome | null;
  /** How many people have not declined, and how many of them have reported. */
  total: number;
  reported: number;
  status: string;
  canEdit: boolean;
}

export function assigneeCue({ myStatus, myOutcome, total, reported, status, canEdit }: CueState): AssignmentCue | null {
  if (myStatus === 'pending') return { tone: 'action', text: tx('Вам: принять или отказаться') };
  if (myOutcome) {
    const saved = tx(myOutcome === 'done' ? 'Ваш результат сохранён.' : 'Причина сохранена.');
    const count = total > 0 ? ` ${tx('{done} из {total}', { done: reported, total })}.` : '';
    return { tone: myOutcome === 'done' ? 'ok' : 'wait', text: saved + count };
  }
  if (status === 'review') {
    return canEdit
      ? { tone: 'action', text: tx('Все отчитались. Завершите запись ресурсов.') }
      : { tone: 'wait', text: tx('Все отчитались. Завершаем задачу.') };
  }
  if (myStatus === 'accepted' && ['in_progress', 'todo', 'open'].includes(status)) {
    return { tone: 'ok', text: tx('«Завершить» сохранит ваш результат выполнения задачи.') };
  }
  return null;
}

export interface ClosedOutcome {
  key: 'solution' | 'unresolved' | 'blocked';
  /** Russian; translated where it is shown. */
  label: string;
}

/** How a closed task ended, by its status and the kind of its last closing comment. */
export function closedOutcomeLabel(status: string, kind: string | null | undefined): ClosedOutcome {
  if (status === 'blocked') return { key: 'blocked', label: 'Отложено' };
  return kind === 'unresolved' ? { key: 'unresolved', label: 'Не решено' } : { key: 'solution', label: 'Решение' };
}
