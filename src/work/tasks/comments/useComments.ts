/*
 * Loads one task's comments, reduces the loader's flags to a single state word and lets a caller
 * show a new comment without reloading.
 */
import { useLoader } from '../../../core/live/useLoader.ts';
import { dedupeById } from '../../../core/records/dedupeById.ts';
import { type CardComment, loadComments } from '../../../core/tasks/comments.ts';

export type Comments = ReturnType<typeof useComments>;

/** The comments of a task, kept fresh while it is open. */
export function useComments(taskId: string) {
  const { data, isLoading, reload, change } = useLoader({
    key: `card-comments-task-${taskId}`,
    read: () => loadComments({ entityType: 'task', entityId: taskId }),
    tables: [{ table: 'comments', filter: `entity_id=eq.${taskId}` }],
  });
  // Data is tested first, so a reload over an already shown list stays 'ready'; 'failed' means no
  // data and no load running.
  const state = data ? 'ready' : isLoading ? 'loading' : 'failed';
  // Merging by id keeps one entry if the same comment is already in the list.
  const append = (comment: CardComment) => change((shown = []) => dedupeById([...shown, comment]));
  return { comments: data ?? [], state, append, reload };
}
