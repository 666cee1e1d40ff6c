import { supabase } from '../../../core/backend/client.ts';
import { useLoader } from '../../../core/live/useLoader.ts';
import { COMMENT_KINDS, type CommentKind } from '../../../core/tasks/commentKinds.ts';

interface ClosingComment {
  kind: CommentKind | null;
  content: string;
}

/** The last word that people left on a closed task. */
export function useClosingComment(taskId: string, status: string): ClosingComment | null {
  const isClosed = status === 'done' || status === 'blocked';
  return (
    useLoader({ key: isClosed ? `closing-${taskId}-${status}` : null, read: () => readLastComment(taskId) }).data ??
    null
  );
}

async function readLastComment(taskId: string): Promise<ClosingComment | null> {
  const { data } = await supabase
    .from('comments')
    .select('kind,content')
    .eq('entity_type', 'task')
    .eq('entity_id', taskId)
    .in('kind', [...COMMENT_KINDS])
    .order('created_at', { ascending: false })
    .limit(1)
    .returns<ClosingComment[]>();
  return data?.[0] ?? null;
}
