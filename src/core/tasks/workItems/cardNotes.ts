import { supabase } from '../../backend/client.ts';
import { newUuid } from '../../records/ids.ts';
import { uuidOfName } from '../../records/uuidOfName.ts';
import { hasAdultContent } from '../../text/adultContent.ts';
import { COMMENT_KIND_LABELS, type CommentKind } from '../commentKinds.ts';

const REASON_MAX = 400;
const TITLE_MAX = 80;
const FAILURE_REASON_MAX = 200;
const DUPLICATE_KEY = '23505';

export interface CardNote {
  workspaceId: string | null | undefined;
  userId: string | null | undefined;
  entityType: string;
  entityId: string;
  entityTitle: string;
  kind: CommentKind;
  why: string;
}

/** Leaves what was decided on a card in the assistant's memory; the card itself does not depend on it. */
export async function saveCardNote(note: CardNote): Promise<void> {
  if (!note.workspaceId || !note.userId) return;
  const description = note.why.trim().slice(0, REASON_MAX);
  const title = `${COMMENT_KIND_LABELS[note.kind]}: ${note.entityTitle}`.slice(0, TITLE_MAX);
  if (hasAdultContent(`${title}\n${description}`)) return;
  await supabase.from('memory_events').insert({
    id: newUuid(),
    event_type: 'card_note',
    title,
    description,
    note: `${note.entityType}:${note.entityId}`,
    workspace_id: note.workspaceId,
    user_id: note.userId,
  });
}

/** Says on the task why an assignee did not manage it. */
export async function postUnresolvedReason(failure: {
  workspaceId: string | null | undefined;
  taskId: string;
  userId: string | null | undefined;
  authorName: string | null | undefined;
  title: string;
  reason: string;
}): Promise<void> {
  const { workspaceId, taskId, userId, title } = failure;
  const reason = failure.reason.trim().slice(0, FAILURE_REASON_MAX);
  if (!reason || !workspaceId) return;
  // Whoever has to report again, because an answer got lost, says it once.
  const id = await uuidOfName(`unresolved:${taskId}:${userId}:${reason}`);
  const { error } = await supabase.from('comments').insert({
    id,
    entity_type: 'task',
    entity_id: taskId,
    author_id: userId || null,
    author_name: failure.authorName || 'Исполнитель',
    content: reason,
    kind: 'unresolved',
    workspace_id: workspaceId,
  });
  if (error?.code === DUPLICATE_KEY) return;
  await saveCardNote({
    workspaceId,
    userId,
    entityType: 'task',
    entityId: taskId,
    entityTitle: title,
    kind: 'unresolved',
    why: reason,
  });
}
