import { answerOf } from '../../../core/backend/answerOf.ts';
import { supabase } from '../../../core/backend/client.ts';
import { ERROR_CODE_MESSAGES } from '../../../core/errors/errorCodes.ts';
import { tx } from '../../../core/i18n/translate.ts';
import { isBrowserOffline } from '../../../core/offline/connectivity.ts';
import { withTabLock } from '../../../core/offline/tabLock.ts';
import { deviceValues } from '../../../core/storage/storedValues.ts';
import { buildActionResult } from '../../engine/actions/actionResults.ts';
import type { ActionRecord } from '../../engine/orchestrator/requestTypes.ts';
import type { ChatSession } from '../chatSession.ts';

/**
 * An action that this device has claimed ("confirmed") is this device's to end. How it ends is noted here before it is
 * sent, so that neither a reload nor a lost request leaves a row that looks under way for ever.
 */
export interface ActionEnding {
  status: 'done' | 'failed' | 'pending';
  result: ActionRecord;
  /** Set while it is unknown whose claim the row holds: the `started_at` of ours. */
  claimedAt?: string;
}

const keyPrefix = (userId: string): string => `doroz.ending.v1.${userId}.`;
const lockName = (actionId: string): string => `doroz-action:${actionId}`;

/** The card offers the action again. A second run meets what the first has written. */
export const offeredAgain = (marker: ActionRecord, error: string): ActionEnding => ({
  status: 'pending',
  result: { ...buildActionResult({ previous: marker, ok: false, error }), awaiting_client: true },
  claimedAt: String(marker.started_at),
});

/**
 * Wraps the claim of an action and its run; `marker` is the result that the claim writes, with its `started_at`. The work
 * ends with `endAction`, or with `forgetAction` when somebody else has the action. If the page dies first, the next one
 * offers the action again.
 */
export function whileClaimed<Result>(
  userId: string,
  actionId: string,
  marker: ActionRecord,
  work: () => Promise<Result>,
): Promise<Result> {
  return withTabLock(lockName(actionId), () => {
    deviceValues.writeJson(keyPrefix(userId) + actionId, offeredAgain(marker, tx(ERROR_CODE_MESSAGES.network_error)));
    return work();
  });
}

export const forgetAction = (userId: string, actionId: string): void =>
  deviceValues.remove(keyPrefix(userId) + actionId);

/** Never rejects. Tells whether the backend has the ending yet; if not, `settleActions` sends it later. */
export async function endAction(userId: string, actionId: string, ending: ActionEnding): Promise<boolean> {
  deviceValues.writeJson(keyPrefix(userId) + actionId, ending);
  return sendEnding(userId, actionId, ending).then(
    () => true,
    () => false,
  );
}

/** Ends what an earlier page or a broken connection has left open, and says so when it did not succeed. */
export async function settleActions(session: ChatSession): Promise<void> {
  const prefix = keyPrefix(session.userId);
  for (const key of deviceValues.keys())
    if (key.startsWith(prefix)) await settleAction(session, key.slice(prefix.length));
}

export async function settleAction(session: ChatSession, actionId: string): Promise<void> {
  const { userId, thread } = session;
  if (isBrowserOffline()) return;
  // A tab that still runs the action holds its lock, and leaves nothing to read.
  await withTabLock(lockName(actionId), async () => {
    const ending = deviceValues.readJson(keyPrefix(userId) + actionId) as ActionEnding | undefined;
    if (!ending || !(await sendEnding(userId, actionId, ending).catch(() => false))) return;
    thread.patchAction(actionId, { status: ending.status, result: ending.result });
    if (ending.result.error) session.setError(String(ending.result.error));
  });
}

/**
 * The row, if it holds the claim with this `started_at`. A browser sends a request again by itself when its connection
 * breaks, and the repetition of a claim finds nothing left to claim.
 */
export async function readClaim(id: string, startedAt: unknown): Promise<{ payload: unknown } | null> {
  const claimed = supabase.from('pending_actions').select('payload,result').match({ id, status: 'confirmed' });
  const [row] = await answerOf(claimed.returns<{ payload: unknown; result: ActionRecord | null }[]>());
  return startedAt && row?.result?.started_at === startedAt ? row : null;
}

/** Whether the row was still ours to end. */
async function sendEnding(userId: string, id: string, { status, result, claimedAt }: ActionEnding): Promise<boolean> {
  const isOurs = !claimedAt || (await readClaim(id, claimedAt)) !== null;
  const ending = supabase.from('pending_actions').update({ status, result }).match({ id, status: 'confirmed' });
  const ended = isOurs ? await answerOf(ending.select('id')) : [];
  forgetAction(userId, id);
  return ended.length > 0;
}
