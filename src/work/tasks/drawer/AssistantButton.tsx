import { Suspense, useState } from 'react';
import { LazyGuardianChat } from '../../../assistant/chat/card/LazyGuardianChat.tsx';
import { tx } from '../../../core/i18n/translate.ts';
import { formatTaskContext, readTaskContext } from '../../../core/tasks/description/taskContext.ts';
import { TASK_STATUS_LABELS } from '../../../core/tasks/taskVocabulary.ts';
import { Logo } from '../../../ui/controls/Logo.tsx';
import { TaskComments } from './TaskDiscussion.tsx';
import type { TaskCard } from './useTaskCard.ts';

/** The way to the assistant, who knows the task that is talked about. */
export function AssistantButton({ card }: { card: TaskCard }) {
  const [isOpen, setIsOpen] = useState(false);
  const { task, canEdit, canDiscuss } = card;
  return (
    <>
      <button
        type="button"
        disabled={!canDiscuss}
        onClick={() => setIsOpen(true)}
        className="flex min-h-12 w-full items-center justify-between gap-2 px-3 text-left font-semibold -outline-offset-2 disabled:text-muted"
      >
        {tx(canDiscuss ? 'Обсудить с Dudedu' : 'Duroz недоступна')}
        {canDiscuss && <Logo size={20} alt="" />}
      </button>
      {isOpen && (
        <Suspense>
          <LazyGuardianChat
            entityType="task"
            entityId={task.id}
            entityTitle={task.title}
            entityContext={describeForAssistant(card)}
            canEdit={canEdit}
            canChat={canDiscuss}
            comments={<TaskComments card={card} />}
            onClose={() => setIsOpen(false)}
          />
        </Suspense>
      )}
    </>
  );
}

/** The assistant reads Russian. */
const describeForAssistant = ({ task, edit }: TaskCard): string =>
  [
    `Задача: ${task.title}`,
    edit.stored.description && `Описание: ${edit.stored.description}`,
    formatTaskContext(readTaskContext(task.description)),
    `Статус: ${TASK_STATUS_LABELS[task.status] ?? task.status}`,
  ]
    .filter(Boolean)
    .join('\n');
