import { supabase } from '../../../core/backend/client.ts';
import { useLoader } from '../../../core/live/useLoader.ts';
import { COMMENT_KINDS, type CommentKind } from '../../../core/tasks/commentKinds.ts';
import { isClosedTaskStatus } from '../../../core/tasks/workItems/workflow.ts';

interface ClosingComment {
  kind: CommentKind | null;
  content: string;
}

/**
 * The last word that people left on a closed task. When those who had it have done it in the end, the reason why it
 * failed before is none.
 */
export function useClosingComment(taskId: string, status: string, hasPeople: boolean): ClosingComment | null {
  const isClosed = isClosedTaskStatus(status);
  const kinds = COMMENT_KINDS.filter((kind) => !(hasPeople && status === 'done' && kind === 'unresolved'));
  const comment = useLoader({
    key: isClosed ? `closing-${taskId}-${status}-${kinds.length}` : null,
    read: () => readLastComment(taskId, kinds),
  });
  return comment.data ?? null;
}

async function readLastComment(taskId: string, kinds: readonly CommentKind[]): Promise<ClosingComment | null> {
  const { data } = await supabase
    .from('comments')
    .select('kind,content')
    .eq('entity_type', 'task')
    .eq('entity_id', taskId)
    .in('kind', [...kinds])
    .order('created_at', { ascending: false })
    .limit(1)
    .returns<ClosingComment[]>();
  return data?.[0] ?? null;
}
