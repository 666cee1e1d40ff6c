/*
 * Decides whether a task may be closed by looking for proof among its comments. The query narrows
 * the comments to likely ones, then each row is checked for real content, and the returned state
 * tells a missing proof from a failed query.
 */
import type { SupabaseClient } from '@supabase/supabase-js';

export interface EvidenceCheck {
  allowed: boolean;
  state: 'not_required' | 'present' | 'missing' | 'query_error';
}

const SOLUTION_MIN = 3;
const COMMENTS_MAX = 100;

interface Proof {
  kind: string | null;
  content: string | null;
  attachments: { url?: unknown }[] | null;
}

export interface ClosedTask {
  taskId: string;
  priority: string | null | undefined;
  actorId?: string | null;
}

/** An important task closes only with a solution or an attachment on it; with an actor, with the actor's own. */
export async function findSolutionEvidence(backend: SupabaseClient, task: ClosedTask): Promise<EvidenceCheck> {
  if (task.priority !== 'high' && task.priority !== 'critical') return { allowed: true, state: 'not_required' };
  let query = backend
    .from('comments')
    .select('kind,content,attachments')
    .eq('entity_type', 'task')
    .eq('entity_id', task.taskId)
    .or('kind.eq.solution,attachments.neq.[]');
  // A blank actor id sets no filter, so anybody's comment can serve as proof.
  if (task.actorId?.trim()) query = query.eq('author_id', task.actorId.trim());

  const { data, error } = await query.order('created_at', { ascending: false }).limit(COMMENTS_MAX).returns<Proof[]>();
  // A failed query refuses the closing, under its own state, so the caller can tell it from
  // missing proof.
  if (error) return { allowed: false, state: 'query_error' };
  return data.some(isProof) ? { allowed: true, state: 'present' } : { allowed: false, state: 'missing' };
}

function isProof({ kind, content, attachments }: Proof): boolean {
  // «ок» has two characters and is too short, but such a comment can still pass through an
  // attachment below.
  if (kind === 'solution' && (content ?? '').trim().length >= SOLUTION_MIN) return true;
  const files = Array.isArray(attachments) ? attachments : [];
  return files.some((file) => typeof file?.url === 'string' && file.url.trim() !== '');
}
