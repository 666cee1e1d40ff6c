/*
 * Puts the comments of a task and its history into one collapsible section, and also offers the
 * comments alone for use elsewhere. Both exported components load the thread with `useComments`
 * and pass it to `TaskThread`, which sets up the comment list the same way for each. The history
 * is mounted only for people who may edit, so its hook does not run for others.
 */
import { formatDate, MOMENT } from '../../../core/i18n/formats.ts';
import { tx } from '../../../core/i18n/translate.ts';
import { ActivityTimeline } from '../../../ui/cards/ActivityTimeline.tsx';
import { InlineLoader } from '../../../ui/controls/Loader.tsx';
import { CollapsibleSection } from '../../../ui/layout/CollapsibleSection.tsx';
import { CommentThread } from '../comments/CommentThread.tsx';
import { type Comments, useComments } from '../comments/useComments.ts';
import type { TaskCard } from './useTaskCard.ts';
import { useTaskHistory } from './useTaskHistory.ts';

/** What people say about the task and, for those who may change it, what was done to it. */
export function TaskDiscussion({ card }: { card: TaskCard }) {
  // Loaded here and not in `TaskThread`, because the section's summary needs the count as well;
  // with no comments the summary is left out.
  const thread = useComments(card.task.id);
  const count = thread.comments.length;
  return (
    <CollapsibleSection
      title={tx('Обсуждение и история')}
      summary={count > 0 ? tx('Комментарии {n}', { n: count }) : undefined}
    >
      <div className="flex flex-col gap-5">
        <TaskThread card={card} thread={thread} />
        {card.canEdit && <TaskHistory card={card} />}
      </div>
    </CollapsibleSection>
  );
}

/** The same beside the assistant, where the card's own parts may be gone. */
export function TaskComments({ card }: { card: TaskCard }) {
  return <TaskThread card={card} thread={useComments(card.task.id)} />;
}

/**
 * Reading is open to whoever sees the card; `canDiscuss` decides only about writing.
 */
function TaskThread({ card: { task, canDiscuss, peopleOptions }, thread }: { card: TaskCard; thread: Comments }) {
  return (
    <CommentThread
      thread={thread}
      people={peopleOptions}
      entityType="task"
      entityId={task.id}
      entityTitle={task.title}
      workspaceId={task.workspace_id}
      canWrite={canDiscuss}
    />
  );
}

function TaskHistory({ card: { task } }: { card: TaskCard }) {
  // A missing value means the history is not there yet and shows the loader. An empty list is
  // truthy in JavaScript, so it goes to the timeline and does not leave the loader turning.
  const entries = useTaskHistory(task.id);
  return (
    <>
      <dl className="grid grid-cols-2 gap-2 text-small">
        <Moment label={tx('Создана')} value={task.created_at} />
        <Moment label={tx('Обновлена')} value={task.updated_at} />
      </dl>
      {entries ? <ActivityTimeline entries={entries} /> : <InlineLoader />}
    </>
  );
}

/**
 * `value` must be a string that `Date` can parse, as the task's own timestamps are.
 */
function Moment({ label, value }: { label: string; value: string }) {
  return (
    <div>
      <dt className="text-muted">{label}</dt>
      <dd>{formatDate(new Date(value), MOMENT)}</dd>
    </div>
  );
}
