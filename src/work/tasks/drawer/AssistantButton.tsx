/*
 * Offers the assistant for a task in two separately placed pieces, a button and the chat itself,
 * which share the open flag in card.talk. The button sets it, the chat clears it on closing. The
 * chat also receives a short text about the task and the task's comments.
 */
import { Suspense } from 'react';
import { LazyGuardianChat } from '../../../assistant/chat/card/LazyGuardianChat.tsx';
import { tx } from '../../../core/i18n/translate.ts';
import { formatTaskContext, readTaskContext } from '../../../core/tasks/description/taskContext.ts';
import { TASK_STATUS_LABELS } from '../../../core/tasks/taskVocabulary.ts';
import { Logo } from '../../../ui/controls/Logo.tsx';
import { TaskComments } from './TaskDiscussion.tsx';
import type { TaskCard } from './useTaskCard.ts';

/** The way to the assistant, who knows the task that is talked about. */
export function AssistantButton({ card }: { card: TaskCard }) {
  const { canDiscuss, talk } = card;
  // Without canDiscuss the button stays visible but disabled, with another label and no logo.
  return (
    <button
      type="button"
      disabled={!canDiscuss}
      onClick={() => talk.setOpen(true)}
      className="flex min-h-12 w-full items-center justify-between gap-2 px-3 text-left font-semibold -outline-offset-2 disabled:text-muted"
    >
      {tx(canDiscuss ? 'Обсудить с Dudedu' : 'Duroz недоступна')}
      {canDiscuss && <Logo size={20} alt="" />}
    </button>
  );
}

/** Beside the card, whose parts change when the assistant closes or postpones the task. */
export function AssistantTalk({ card }: { card: TaskCard }) {
  const { task, canEdit, canDiscuss, talk } = card;
  // Leaves before the lazy chat is rendered, so nothing of it is needed until the flag is set.
  if (!talk.isOpen) return null;
  // Suspense has no fallback, so nothing is shown here while the chat loads. The context takes its
  // description from edit.stored, not from the form, so text still being typed isn't passed on;
  // empty parts are filtered out and leave no blank lines.
  return (
    <Suspense>
      <LazyGuardianChat
        entityType="task"
        entityId={task.id}
        entityTitle={task.title}
        entityContext={describeForAssistant(card)}
        canEdit={canEdit}
        canChat={canDiscuss}
        comments={<TaskComments card={card} />}
        onClose={() => talk.setOpen(false)}
      />
    </Suspense>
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
