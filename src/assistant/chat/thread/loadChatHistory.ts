/*
 * Brings a thread in step with the stored rows, by a full load or one inserted row at a time. A
 * load shows the device's snapshot if the thread is empty, sends unsent messages, then reads the
 * newest rows with their proposals and merges them in. Loads queue on `thread.lastLoad`, and a
 * load drops what it read once `thread.generation` has moved on, as it does when the history is
 * cleared.
 */
import { supabase } from '../../../core/backend/client.ts';
import { tx } from '../../../core/i18n/translate.ts';
import { isBrowserOffline } from '../../../core/offline/connectivity.ts';
import { getSnapshot } from '../../../core/offline/snapshots.ts';
import { dedupeById } from '../../../core/records/dedupeById.ts';
import { groupBy } from '../../../core/records/groupBy.ts';
import { fetchAllQueryRows } from '../../../core/records/pagedReads.ts';
import { readPendingActions } from '../../engine/actions/chatRecords.ts';
import type { ChatSession } from '../chatSession.ts';
import type { AssistantThread, ThreadMessage } from './assistantThread.ts';
import { fromWholeTurn, mergeFreshMessages, messageOfRow, placeAnswers } from './mergeMessages.ts';
import { storeUnsentMessages } from './storeMessage.ts';

const HISTORY_LENGTH = 50;
/** A network that gives no answer keeps nobody from the greeting and its examples. */
const PATIENCE_MS = 4000;

/** Brings the thread in step with the backend; an empty one shows the device's copy first. Never rejects. */
export function loadChatHistory({ thread, setError }: Pick<ChatSession, 'thread' | 'setError'>): Promise<void> {
  if (!thread.isKnown) setTimeout(() => thread.markKnown(), PATIENCE_MS);
  // Chained on the previous load, so that two never read and merge at once. The catch also keeps
  // the chain from staying rejected, which would make later loads skip their work.
  const loading = thread.lastLoad
    .then(() => load(thread))
    .catch(() => {
      if (thread.messages.length === 0) setError(tx('Не удалось загрузить чат'));
    })
    .then(() => thread.markKnown());
  thread.lastLoad = loading;
  return loading;
}

async function load(thread: AssistantThread): Promise<void> {
  if (!thread.workspaceId) return;
  const { generation } = thread;
  if (thread.messages.length === 0) {
    const kept = (await getSnapshot<ThreadMessage[]>(thread.snapshotKey))?.data ?? [];
    // The thread was cleared while the snapshot was read, so the old copy must not come back.
    if (generation !== thread.generation) return;
    if (kept.length > 0) thread.update((messages) => dedupeById([...kept, ...messages]));
  }
  if (isBrowserOffline() || thread.isHeld) return;
  await storeUnsentMessages(thread);

  // Holds objects, not ids. A message added or replaced by a new object during the read is missing
  // from it, as is one whose write is under way, so the merge keeps the local one.
  const settled = new Set(thread.messages.filter(({ id }) => !thread.writing.includes(id)));
  const fresh = await readNewestMessages(thread);
  if (!fresh || generation !== thread.generation || thread.isHeld) return;
  thread.update((messages) => mergeFreshMessages(messages, fresh, (message) => !settled.has(message)));
}

/** Null when the backend refused: the thread then stays as it is shown. */
async function readNewestMessages({ workspaceId, userId }: AssistantThread): Promise<ThreadMessage[] | null> {
  const { data: rows } = await supabase
    .from('chat_messages')
    .select(
      'id, role, content, mode, proposed_actions, attachments, workspace_id, entity_id, created_at, answers, word_not_found',
    )
    .match({ workspace_id: workspaceId, user_id: userId })
    .is('entity_id', null)
    .order('created_at', { ascending: false })
    .limit(HISTORY_LENGTH);
  // No rows is an answer too: the empty list lets the merge drop what was deleted elsewhere, while
  // null changes nothing.
  if (!rows?.length) return rows && [];

  const actions = await fetchAllQueryRows(() =>
    supabase
      .from('pending_actions')
      .select(
        'id, type, payload, shown_first, status, result, message, confidence, message_id, workspace_id, created_at',
      )
      .match({ workspace_id: workspaceId, user_id: userId })
      .in(
        'message_id',
        rows.map(({ id }) => id),
      )
      .order('created_at')
      .order('id'),
  ).catch(() => null);
  // Without their rows, waiting proposals would vanish from the screen.
  if (!actions) return null;
  const byMessage = groupBy(readPendingActions(actions), ({ message_id }) => message_id);
  const messages = rows.toReversed().flatMap((row) => messageOfRow(row, byMessage.get(row.id)) ?? []);
  // A full page of 50 may begin in the middle of a turn. With 49 rows or fewer nothing older was
  // left out, so a greeting before the first order stays.
  return rows.length < HISTORY_LENGTH ? messages : fromWholeTurn(messages);
}

/** A row that the realtime channel delivered. */
export function takeArrivedRow(session: Pick<ChatSession, 'thread' | 'setError'>, row: Record<string, unknown>): void {
  const { thread } = session;
  // A message that the thread already holds, such as one written here, is dropped by its id.
  if (row.workspace_id !== thread.workspaceId || row.entity_id || thread.isHeld || thread.find(String(row.id))) return;
  // The channel leaves out the long fields of a large row.
  if (typeof row.content !== 'string') return void loadChatHistory(session);
  const message = messageOfRow(row);
  if (message) thread.update((messages) => placeAnswers([...messages, message]));
}
