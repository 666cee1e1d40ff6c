/*
 * Shows a card's comments with their loading state, and below them either the composer or a note
 * that the person may not write. The comments come from the caller as a thread object; a comment
 * sent from the composer is handed to that thread's append function, so the list can grow without
 * a reload.
 */
import { tx } from '../../../core/i18n/translate.ts';
import type { AssigneeCandidate } from '../../../core/tasks/assignees/assigneeMatching.ts';
import type { CommentedCard } from '../../../core/tasks/comments.ts';
import { InlineLoader } from '../../../ui/controls/Loader.tsx';
import { CommentComposer } from './CommentComposer.tsx';
import { CommentItem } from './CommentItem.tsx';
import type { Comments } from './useComments.ts';

interface CommentThreadProps extends CommentedCard {
  thread: Comments;
  people: readonly AssigneeCandidate[];
  canWrite: boolean;
}

/** What people have written on a card, and the place to add to it. */
export function CommentThread({ thread, people, canWrite, ...card }: CommentThreadProps) {
  const { comments, state, append, reload } = thread;
  // The list is drawn in every state, so comments already there stay visible during loading or
  // after a failure. The "no comments yet" text waits for the ready state, since an empty list
  // before that proves nothing.
  return (
    <section className="flex flex-col gap-3">
      <h3 className="font-semibold">
        {tx('Комментарии')}
        {comments.length > 0 && <span className="font-normal text-muted"> ({comments.length})</span>}
      </h3>
      {state === 'loading' && <InlineLoader />}
      {state === 'failed' && (
        <button type="button" onClick={reload} className="min-h-11 text-left text-accent-text text-small">
          {tx('Не удалось загрузить комментарии. Повторить')}
        </button>
      )}
      {state === 'ready' && comments.length === 0 && (
        <p className="text-muted text-small">{tx('Пока нет комментариев')}</p>
      )}
      <ul className="flex flex-col gap-3">
        {comments.map((comment) => (
          <CommentItem key={comment.id} comment={comment} people={people} />
        ))}
      </ul>
      {canWrite ? (
        <CommentComposer card={card} onSent={append} />
      ) : (
        <p className="rounded-control bg-sunken px-3.5 py-3 text-muted text-small">
          {tx('У вас нет прав для написания комментариев')}
        </p>
      )}
    </section>
  );
}
