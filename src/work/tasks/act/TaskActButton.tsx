/*
 * Shows one of three things for a task's act: a note that the documents section is closed to this
 * user, a button that opens the act, or a status line with an optional button to create it. The
 * state of the act and the creation come from `useCompletedWorkAct`; access is decided first.
 */
import FileCheck from 'lucide-react/icons/file-check';
import { tx } from '../../../core/i18n/translate.ts';
import { openDocumentSource } from '../../../core/navigation/openRequests.ts';
import type { Task } from '../../../core/tasks/taskTypes.ts';
import { sectionAllowed, useVisibleTabs } from '../../../core/workspace/visibleTabs.ts';
import { Button } from '../../../ui/controls/Button.tsx';
import { taskSourceMessage } from './saveCompletedWorkAct.ts';
import { useCompletedWorkAct } from './useCompletedWorkAct.ts';

interface TaskActButtonProps {
  task: Task;
  canCreate: boolean;
}

/**
 * Has a text for each state but `ready`, which returns before the lookup.
 */
const NOTICE_TEXTS = {
  loading: 'Проверяем акт…',
  error: 'Не удалось проверить доступность акта.',
  missing: 'Акт пока недоступен.',
};

/** Opens the completed-work act of a finished task, or makes it when it is missing. */
export function TaskActButton({ task, canCreate }: TaskActButtonProps) {
  const { state, isCreating, create } = useCompletedWorkAct(task);
  const { visibleTabs, loading } = useVisibleTabs();
  // The refusal waits until the tabs are known, so that a user with access doesn't see it flash
  // by.
  if (!loading && !sectionAllowed(visibleTabs, 'documents')) {
    return <p className="text-muted text-small">{tx('Акт хранится в Документах. Этот раздел вам пока не открыли.')}</p>;
  }
  if (state === 'ready') {
    return (
      <Button variant="secondary" onClick={() => openDocumentSource(taskSourceMessage(task.id))}>
        <FileCheck size={18} aria-hidden />
        {tx('Открыть акт')}
      </Button>
    );
  }
  // Creation is offered after a failed check as well as for a missing act, but not while the check
  // is still running.
  return (
    <div className="flex flex-wrap items-center gap-3">
      <p role="status" className="min-w-0 flex-1 text-muted text-small">
        {tx(NOTICE_TEXTS[state])}
      </p>
      {canCreate && state !== 'loading' && (
        <Button variant="secondary" disabled={isCreating} onClick={create}>
          {tx(isCreating ? 'Создаём акт…' : 'Создать акт')}
        </Button>
      )}
    </div>
  );
}
