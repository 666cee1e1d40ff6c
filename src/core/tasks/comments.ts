import { supabase } from '../backend/client.ts';
import { decodeAttachments } from '../files/decodeAttachments.ts';
import type { FileAttachment } from '../files/fileAttachment.ts';
import { dedupeById } from '../records/dedupeById.ts';
import { insertRow } from '../records/insertRow.ts';
import { fetchAllPages } from '../records/pagedReads.ts';
import { currentTime } from '../time/currentTime.ts';
import { notifyWorkspaceMembers } from '../workspace/notifyMembers.ts';
import { cleanAttachments } from './cardThread.ts';
import type { CommentKind } from './commentKinds.ts';
import { saveCardNote } from './workItems/cardNotes.ts';

/** The card on which people write to each other. */
export interface CommentedCard {
  entityType: string;
  entityId: string;
  entityTitle: string;
  workspaceId: string;
}

export interface CardComment {
  id: string;
  author_id: string | null;
  author_name: string;
  content: string;
  /** The assistant's lines have none. */
  kind: CommentKind | null;
  attachments: FileAttachment[];
  created_at: string;
}

/** The comments of a card, the oldest first. */
export async function loadComments({ entityType, entityId }: Pick<CommentedCard, 'entityType' | 'entityId'>) {
  const rows = await fetchAllPages<CardComment>((first, last) =>
    supabase
      .from('comments')
      .select('id,author_id,author_name,content,kind,attachments,created_at')
      .eq('entity_type', entityType)
      .eq('entity_id', entityId)
      .order('created_at')
      .order('id')
      .range(first, last)
      .returns<CardComment[]>(),
  );
  return dedupeById(rows).map((row) => ({ ...row, attachments: decodeAttachments(row.attachments) }));
}

export interface NewComment {
  /** Made by the sender, who repeats a send without an answer under the same id. */
  id: string;
  kind: CommentKind;
  content: string;
  attachments: readonly FileAttachment[];
  author: { id: string | null; name: string };
}

/** Writes a comment, leaves what it says in the assistant's memory and tells the others. */
export async function sendComment(card: CommentedCard, comment: NewComment): Promise<CardComment> {
  const { entityType, entityId, entityTitle, workspaceId } = card;
  const { kind, author } = comment;
  const row = {
    id: comment.id,
    author_id: author.id,
    author_name: author.name,
    content: comment.content.trim(),
    kind,
    attachments: cleanAttachments(comment.attachments),
  };
  await insertRow('comments', { ...row, entity_type: entityType, entity_id: entityId, workspace_id: workspaceId });

  const note = { workspaceId, userId: author.id, entityType, entityId, entityTitle, kind, why: row.content };
  const notice = { title: 'Новый комментарий', body: `${author.name}: «${entityTitle}»`, entityType, entityId };
  // The comment stands whether or not these two arrive.
  Promise.all([saveCardNote(note), notifyWorkspaceMembers({ ...notice, workspaceId, type: 'comment' })]).catch(
    (failure) => console.error('After a comment:', failure),
  );
  return { ...row, created_at: currentTime().toISOString() };
}
