import { FinalRefusal } from '../backend/answerOf.ts';
import { sessionUserId } from '../backend/session.ts';
import { ERROR_CODE_MESSAGES, hasCyrillic } from '../errors/errorCodes.ts';
import { isNetworkFailure } from '../errors/networkFailure.ts';
import { emit } from '../events/windowEvents.ts';
import { translateSentence } from '../i18n/sentences.ts';
import { tx } from '../i18n/translate.ts';
import { isBrowserOffline } from './connectivity.ts';
import { itemsMovedBy, movesUnknownItems, orderQueuedMutations, rowKeyOf } from './queueOrder.ts';
import {
  getQueuedMutation,
  isLiveMutation,
  type OfflineMutation,
  queueOwner,
  readLiveMutations,
  updateQueuedMutation,
} from './queueStore.ts';
import { replayQueuedDelete } from './replayDelete.ts';
import { replayQueuedInsert } from './replayInsert.ts';
import { replayQueuedUpdate } from './replayUpdate.ts';
import { withTabLock } from './tabLock.ts';

export interface FlushCounts {
  ok: number;
  fail: number;
  conflict: number;
  merged: number;
}

const CONFLICT_MESSAGE = 'Конфликт: пока вы были офлайн, кто-то уже изменил эту запись. Серверная версия сохранена.';

const nothingSent = (): FlushCounts => ({ ok: 0, fail: 0, conflict: 0, merged: 0 });

let isRunning = false;
const askedMeanwhile = new Set<string>();

/**
 * Sends what waits for a workspace (for all, when none is named), one write after the other. Asked during a run it
 * answers zeros at once, and the queue is gone through once more afterwards.
 */
export async function flushOfflineQueue(workspaceId: string): Promise<FlushCounts> {
  if (isBrowserOffline()) return nothingSent();
  if (isRunning) {
    askedMeanwhile.add(workspaceId);
    return nothingSent();
  }
  isRunning = true;
  try {
    return await withFlushLock(() => replayQueue(workspaceId));
  } finally {
    isRunning = false;
    const [next] = askedMeanwhile;
    if (next !== undefined) {
      askedMeanwhile.delete(next);
      flushOfflineQueue(next).catch(() => undefined);
    }
  }
}

/** Every tab wakes when the connection returns; only one of them may send. */
export const withFlushLock = <Result>(work: () => Promise<Result>) => withTabLock('doroz-offline-flush', work);

/** Sends the edits that wait for a row before its card is saved: after that they would undo it. False when they still wait. */
export async function sendEditsOf(rowId: string, workspaceId: string): Promise<boolean> {
  const isWaiting = async () => {
    const waiting = await readLiveMutations(workspaceId).catch(() => []);
    // What the server has refused holds nobody up.
    return waiting.some((entry) => entry.op === 'update' && entry.rowId === rowId && entry.status !== 'error');
  };
  if (!(await isWaiting())) return true;
  await withFlushLock(() => replayQueue(workspaceId));
  return !(await isWaiting());
}

/** One lost request may be that request's fault; after the second in a row the network is taken for gone. */
const LOST_REQUESTS_LIMIT = 2;

async function replayQueue(workspaceId: string): Promise<FlushCounts> {
  const counts = nothingSent();
  const owner = await queueOwner();
  const refused: BlockedRows = { written: new Set(), referredTo: new Set() };
  const unsure: BlockedRows = { written: new Set(), referredTo: new Set() };
  const waiting = orderQueuedMutations(await readLiveMutations());
  // Where it isn't known whose balance a correction changes, no write of the stock may overtake another.
  const isStockInOrder = waiting.some(movesUnknownItems);
  let lostRequests = 0;

  for (const { id } of waiting.filter((entry) => !workspaceId || entry.workspaceId === workspaceId)) {
    const entry = await getQueuedMutation(id);
    // Another tab may have sent it, or the user taken it back.
    if (!entry || !isLiveMutation(entry)) continue;
    if (isHeldUp(entry, unsure)) {
      blockItems(entry, unsure);
      continue;
    }
    if (isHeldUp(entry, refused)) {
      block(entry, refused);
      continue;
    }
    // Without its owner's session the backend answers as to a stranger, for whom every row is gone.
    if ((await sessionUserId()) !== owner) break;
    const result = await replayEntry(entry);
    if (result === 'lost') {
      // Nobody knows yet whether it arrived.
      blockItems(entry, unsure);
      lostRequests += 1;
      if (lostRequests === LOST_REQUESTS_LIMIT || (isStockInOrder && entry.table !== 'tasks')) break;
      continue;
    }
    lostRequests = 0;
    counts[result] += 1;
    if (result === 'fail') block(entry, refused);
  }
  emit('doroz-offline-queue', { workspaceId, flushed: true, ...counts });
  return counts;
}

/** What did not get through in this run, and so holds up later writes. */
interface BlockedRows {
  /** No further write of these rows. */
  written: Set<unknown>;
  /** Nothing that refers to these rows: they don't exist on the server, or not yet as expected. */
  referredTo: Set<unknown>;
}

function block(entry: OfflineMutation, blocked: BlockedRows): void {
  blocked.written.add(rowKeyOf(entry));
  if (entry.op === 'insert') blocked.referredTo.add(rowKeyOf(entry));
}

/** Later movements, edits and deletions of the same items would be counted before it, or take it for somebody else's. */
function blockItems(entry: OfflineMutation, blocked: BlockedRows): void {
  for (const row of [rowKeyOf(entry), ...itemsMovedBy(entry)]) {
    blocked.written.add(row);
    blocked.referredTo.add(row);
  }
}

function isHeldUp(entry: OfflineMutation, blocked: BlockedRows): boolean {
  const rows = [rowKeyOf(entry), entry.dependsOnRowId];
  const references = [...itemsMovedBy(entry), entry.payload.section_id];
  return (
    rows.some((row) => row && blocked.written.has(row)) || references.some((row) => row && blocked.referredTo.has(row))
  );
}

const REPLAYS = { insert: replayQueuedInsert, update: replayQueuedUpdate, delete: replayQueuedDelete };

async function replayEntry(entry: OfflineMutation): Promise<keyof FlushCounts | 'lost'> {
  await updateQueuedMutation(entry.id, { status: 'syncing', error: undefined });
  try {
    const result = await REPLAYS[entry.op](entry);
    if (result === 'conflict') {
      const error = 'Серверная версия новее — локальный патч не применён';
      await updateQueuedMutation(entry.id, { status: 'conflict', error });
      announceRefusal(entry, CONFLICT_MESSAGE);
    } else {
      await updateQueuedMutation(entry.id, { status: 'done' });
    }
    return result;
  } catch (failure) {
    // The entry stays `syncing`: the server may have taken it, and the next try finds out.
    if (isNetworkFailure(failure)) return 'lost';
    const message = failure instanceof Error ? failure.message : '';
    const status = isFinal(failure, entry) ? 'conflict' : 'error';
    await updateQueuedMutation(entry.id, { status, error: message || 'sync failed' });
    announceRefusal(entry, refusalText(failure, message), status === 'conflict');
    return 'fail';
  }
}

/** What the database refuses of a task is marked in the list until its author mends it, takes it back or may send it. */
const isFinal = (failure: unknown, { table }: OfflineMutation): boolean =>
  failure instanceof FinalRefusal && !(table === 'tasks' && 'code' in failure);

/** By the database's error code. */
const KNOWN_REFUSALS: Record<string, string> = {
  '42501': ERROR_CODE_MESSAGES.permission_denied,
  '23505': 'Такая запись уже есть.',
};

/** The refusal's own reason. A kind guessed from its words may be another one. */
function refusalText(failure: unknown, message: string): string {
  if (hasCyrillic(message)) return translateSentence(message);
  const known = KNOWN_REFUSALS[(failure as { code?: string } | null)?.code ?? ''];
  if (known) return tx(known);
  return message ? `${tx('Ошибка синхронизации')}: ${message}` : tx('Ошибка синхронизации');
}

/** The frame shows the message. */
function announceRefusal(entry: OfflineMutation, message: string, isFinal = true): void {
  const { workspaceId, table, rowId, op, addedQuantity } = entry;
  const payload = { ...entry.payload, ...(addedQuantity && { quantity_change: addedQuantity }) };
  const fields = op === 'update' ? Object.keys(payload).filter((field) => field !== 'updated_at') : undefined;
  const detail = { workspaceId, table, rowId, ...(fields && { fields }), payload, message, isFinal };
  emit('doroz-sync-conflict', detail);
}
