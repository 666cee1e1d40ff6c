/*
 * Saves the decision made on a card as a memory event, with a short title, the reason and a
 * reference to the card.
 */
import { supabase } from '../../backend/client.ts';
import { newUuid } from '../../records/ids.ts';
import { hasAdultContent } from '../../text/adultContent.ts';
import { COMMENT_KIND_LABELS, type CommentKind } from '../commentKinds.ts';

const REASON_MAX = 400;
const TITLE_MAX = 80;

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
  // Without a workspace or a user the note is dropped silently.
  if (!note.workspaceId || !note.userId) return;
  // Trimming comes before the cut, so leading spaces use up none of the 400 characters.
  const description = note.why.trim().slice(0, REASON_MAX);
  const title = `${COMMENT_KIND_LABELS[note.kind]}: ${note.entityTitle}`.slice(0, TITLE_MAX);
  // Checks the shortened texts, exactly as they would be stored; a match skips the insert and the
  // caller is not told.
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
