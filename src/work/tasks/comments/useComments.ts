import { useCallback, useEffect, useRef, useState } from 'react';
import { useLiveRefresh } from '../../../core/live/useLiveRefresh.ts';
import { dedupeById } from '../../../core/records/dedupeById.ts';
import { type CardComment, loadComments } from '../../../core/tasks/comments.ts';

/** The comments of a card, kept fresh while it is open. */
export function useComments(entityType: string, entityId: string) {
  const [comments, setComments] = useState<readonly CardComment[]>([]);
  const [state, setState] = useState<'loading' | 'ready' | 'failed'>('loading');
  const newestLoad = useRef(0);

  const load = useCallback(async () => {
    const number = ++newestLoad.current;
    try {
      const loaded = await loadComments({ entityType, entityId });
      if (number !== newestLoad.current) return;
      setComments(loaded);
      setState('ready');
    } catch {
      if (number === newestLoad.current) setState((present) => (present === 'ready' ? present : 'failed'));
    }
  }, [entityType, entityId]);

  useEffect(() => {
    setComments([]);
    setState('loading');
    void load();
    return () => {
      newestLoad.current++;
    };
  }, [load]);
  useLiveRefresh({
    channelName: `card-comments-${entityType}-${entityId}`,
    tables: [{ table: 'comments', filter: `entity_id=eq.${entityId}` }],
    onRefresh: load,
  });

  const append = (comment: CardComment) => setComments((present) => dedupeById([...present, comment]));
  return { comments, state, append, reload: load };
}
