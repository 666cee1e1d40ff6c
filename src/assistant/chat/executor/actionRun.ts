import { answerOf } from '../../../core/backend/answerOf.ts';
import { supabase } from '../../../core/backend/client.ts';
import { isBrowserOffline } from '../../../core/offline/connectivity.ts';
import { isUuid, UUID_PATTERN } from '../../../core/records/ids.ts';
import { uuidOfName } from '../../../core/records/uuidOfName.ts';
import { trimText } from '../../../core/text/normalizeText.ts';
import type { PendingAction } from '../../engine/actions/chatRecords.ts';
import type { ActionPayload, ActionRecord } from '../../engine/orchestrator/requestTypes.ts';
import type { ChatSession } from '../chatSession.ts';

/** One action being carried out. The workspace is the one in which it began, wherever the user goes meanwhile. */
export interface ActionRun {
  session: ChatSession;
  action: PendingAction;
  payload: ActionPayload;
  /** The stored action; another one than `action` while a step of it is carried out. */
  stored: PendingAction;
  workspaceId: string;
  userId: string;
  isTeam: boolean;
  /** The assistant's message that carries the action. */
  messageId: string | null;
}

/** Gives what it did, or nothing when there is nothing to tell. Fails with the text to show. */
export type Executor = (run: ActionRun) => Promise<ActionRecord | undefined>;

/**
 * The id of a row that the action is about to write. It follows from the action's id and stays in the payload, so a
 * second run, on whichever device, meets the row of the first instead of writing another.
 */
export async function newRowId({ action, payload }: ActionRun, key: string): Promise<string> {
  if (!UUID_PATTERN.test(trimText(payload[key]))) payload[key] = await uuidOfName(`${action.id}:${key}`);
  return trimText(payload[key]);
}

/** What a second run has to know of this one, also after a reload or on another device. Kept before the write. */
export async function keepInPayload({ stored, payload }: ActionRun, fields: ActionPayload): Promise<void> {
  Object.assign(payload, fields);
  if (!isUuid(stored.id) || isBrowserOffline()) return;
  await answerOf(supabase.from('pending_actions').update({ payload: stored.payload }).eq('id', stored.id));
}

interface Creation {
  id: string;
  offline: boolean;
}

/** A creation that fails because an earlier run has written its row is no failure. */
export async function createOnce(
  { workspaceId }: ActionRun,
  row: { table: string; id: string },
  create: () => Promise<Creation>,
): Promise<Creation> {
  try {
    return await create();
  } catch (failure) {
    if (isBrowserOffline()) throw failure;
    const stored = await answerOf(
      supabase.from(row.table).select('id').eq('id', row.id).eq('workspace_id', workspaceId),
    );
    if (stored.length === 0) throw failure;
    return { id: row.id, offline: false };
  }
}
