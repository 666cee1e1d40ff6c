import { readCachedSession } from '../../core/auth/restoreSession.ts';
import { supabase } from '../../core/backend/client.ts';
import type { Database, Tables } from '../../core/backend/databaseTypes.ts';
import { readSettings } from '../../core/backend/settings.ts';
import { isNetworkFailure } from '../../core/errors/networkFailure.ts';
import { isBrowserOffline, onConnectivityChange } from '../../core/offline/connectivity.ts';
import type { CallOutcome } from '../../messaging/data/callEvents.ts';
import { type CallLogDraft, callLogValues, type EndedCall } from '../../messaging/data/callLog.ts';

/** How a call stands, by the backend's word and clock. Without `answered_at` and `ended_at` it is ringing. */
export type CallRow = Tables['dm_calls']['Row'];

const RETRY_MS = 1000;
const OFFLINE_RETRY_MS = 30_000;
/** A network that is being changed can swallow a request; it is safe to repeat. */
const ANSWER_LIMIT_MS = 8000;

/**
 * Rings the other person of the chat. Gives the backend's words if it refuses. Repeated after the caller has given up,
 * it would ring for nobody and end the caller's next call.
 */
export async function placeCall(record: CallLogDraft, isWanted: () => boolean): Promise<string | null> {
  const { callId, conversationId, kind, startedAt } = record;
  const values = {
    p_conversation_id: conversationId,
    p_kind: kind,
    p_started_at: new Date(startedAt).toISOString(),
    p_call_id: callId,
  };
  return (await ask('ring_dm_call', values, isWanted)).refusal;
}

/** The calls that ring for the user, and the named one. */
export const loadCalls = async (callId: string | null = null): Promise<CallRow[]> =>
  (await ask('my_dm_calls', { p_call_id: callId })).data ?? [];

export const loadCall = async (callId: string): Promise<CallRow | undefined> =>
  (await loadCalls(callId)).find(({ id }) => id === callId);

/** Takes the call for this device. It has it if the row names it: another device may have been faster. */
export const takeCall = async (callId: string, deviceId: string): Promise<CallRow | undefined> =>
  (await ask('answer_dm_call', { p_call_id: callId, p_device_id: deviceId })).data?.[0];

/** Ends the call for everybody, unless another device has it: then the row says that it goes on. */
export const finishCall = async (id: string, deviceId: string, outcome: CallOutcome): Promise<CallRow | undefined> =>
  (await ask('end_dm_call', { p_call_id: id, p_device_id: deviceId, p_outcome: outcome })).data?.[0];

/** For a page that is being closed: this request starts at once and outlives it. Also records the call. */
export function finishCallWithPage(deviceId: string, call: EndedCall): void {
  const { backendUrl, anonKey } = readSettings();
  const session = readCachedSession();
  if (!session) return;
  const headers = {
    apikey: anonKey,
    Authorization: `Bearer ${session.access_token}`,
    'Content-Type': 'application/json',
  };
  const body = JSON.stringify({ ...callLogValues(call), p_device_id: deviceId });
  fetch(`${backendUrl}/rest/v1/rpc/log_dm_call_event`, { method: 'POST', keepalive: true, headers, body }).catch(
    () => undefined,
  );
}

type Procedures = Database['public']['Functions'];
type CallProcedure = 'ring_dm_call' | 'my_dm_calls' | 'answer_dm_call' | 'end_dm_call';

interface Answer<Data> {
  data: Data | null;
  refusal: string | null;
}

/** Asks until there is an answer, through every break of the network, or until nobody wants it. */
async function ask<Name extends CallProcedure>(
  procedure: Name,
  values: Procedures[Name]['Args'],
  isWanted = () => true,
): Promise<Answer<Procedures[Name]['Returns']>> {
  for (;;) {
    const { data, error } = await supabase
      .rpc<string>(procedure, values)
      .abortSignal(AbortSignal.timeout(ANSWER_LIMIT_MS));
    if (!error) return { data: data as Procedures[Name]['Returns'], refusal: null };
    if (!isNetworkFailure(error)) {
      console.warn(`[call] ${procedure}`, error.message);
      return { data: null, refusal: error.message };
    }
    await nextChance();
    if (!isWanted()) return { data: null, refusal: null };
  }
}

function nextChance(): Promise<void> {
  return new Promise((resolve) => {
    const go = () => {
      clearTimeout(timer);
      stopWatching();
      resolve();
    };
    const timer = setTimeout(go, isBrowserOffline() ? OFFLINE_RETRY_MS : RETRY_MS);
    const stopWatching = onConnectivityChange(go);
  });
}
