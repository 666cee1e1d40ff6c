import { useLoader } from '../../../core/live/useLoader.ts';
import { dedupeById } from '../../../core/records/dedupeById.ts';
import { type CardComment, loadComments } from '../../../core/tasks/comments.ts';

export type Comments = ReturnType<typeof useComments>;

/** The comments of a card, kept fresh while it is open. */
export function useComments(entityType: string, entityId: string) {
  const { data, isLoading, reload, change } = useLoader({
    key: `card-comments-${entityType}-${entityId}`,
    read: () => loadComments({ entityType, entityId }),
    tables: [{ table: 'comments', filter: `entity_id=eq.${entityId}` }],
  });
  const state = data ? 'ready' : isLoading ? 'loading' : 'failed';
  const append = (comment: CardComment) => change((shown = []) => dedupeById([...shown, comment]));
  return { comments: data ?? [], state, append, reload };
}
