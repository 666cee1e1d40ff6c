/*
 * Records an ended call as a message in its conversation. The backend procedure is tried first; if
 * it gives no row and doesn't report a duplicate, the message is inserted directly. A stored row
 * is published, while a duplicate ends the work quietly, because the other side has already left
 * the line.
 */
import { supabase } from '../../core/backend/client.ts';
import type { CallKind } from '../../core/navigation/callContext.ts';
import { type CallEvent, type CallOutcome, callEventLine, wholeSeconds } from './callEvents.ts';
import { BASE_MESSAGE_COLUMNS } from './messageTypes.ts';
import { publishStoredMessage } from './publishMessage.ts';

/** What both sides know of a call. */
export interface CallLogDraft {
  callId: string;
  conversationId: string;
  callerId: string;
  kind: CallKind;
  /**
   * Milliseconds since the epoch; the backend receives them as an ISO string.
   */
  startedAt: number;
}

export interface EndedCall extends CallLogDraft {
  outcome: CallOutcome;
  durationSec: number;
}

/** Both sides record a call; the backend keeps the first and refuses the second in these words. */
const ALREADY_RECORDED = /unique|duplicate|already exists/i;

/** What the procedure `log_dm_call_event` takes. */
export const callLogValues = (call: EndedCall) => ({
  p_call_id: call.callId,
  p_conversation_id: call.conversationId,
  p_caller_id: call.callerId,
  p_kind: call.kind,
  p_outcome: call.outcome,
  p_started_at: new Date(call.startedAt).toISOString(),
  p_duration_sec: wholeSeconds(call.durationSec),
});

/** Leaves the call's line in the direct chat; `authorId` is who records it. Never fails. */
export async function logDirectCallEvent(call: EndedCall & { authorId: string }): Promise<void> {
  const values = callLogValues(call);
  const { data, error } = await supabase.rpc('log_dm_call_event', values);
  // A returned row without an id doesn't count as stored and leads on to the direct insert.
  if (data?.id) return publishStoredMessage(data, 'msg');
  if (error && ALREADY_RECORDED.test(error.message)) return;
  console.warn('[call] log_dm_call_event', error?.message);
  const { callId: id, kind, outcome, callerId } = call;
  // Taken from the values already converted, so both ways of recording carry the same start and
  // the same whole seconds.
  const times = { startedAt: values.p_started_at, durationSec: values.p_duration_sec };
  await insertCallMessage(call.conversationId, call.authorId, { id, kind, outcome, callerId, ...times });
}

async function insertCallMessage(conversationId: string, authorId: string, call: CallEvent): Promise<void> {
  // The call travels as JSON beside an empty text. The preview is worded from the author's point
  // of view, so a caller who records a missed call writes «Нет ответа».
  const message = {
    conversation_id: conversationId,
    author_id: authorId,
    author_name: 'Участник',
    ciphertext: JSON.stringify({ text: '', attachments: [], callEvent: call }),
    nonce: 'plain',
    notify_preview: callEventLine(call, authorId),
  };
  const insert = (row: typeof message & { call_event_id?: string }) =>
    supabase.from('team_chat_messages').insert(row).select(BASE_MESSAGE_COLUMNS).single();

  // The call's id goes into a column of its own first, which gives the backend something to
  // recognise the second record by.
  let answer = await insert({ ...message, call_event_id: call.id });
  const refusal = answer.error?.message ?? '';
  // Must come before the next test: a duplicate error may itself name `call_event_id`, and a retry
  // without that column could then add a second line.
  if (ALREADY_RECORDED.test(refusal)) return;
  // A backend that doesn't know the column gets the same message without it; the id still stands
  // inside the JSON.
  if (/call_event_id|schema cache|could not find/i.test(refusal)) answer = await insert(message);
  if (answer.data) publishStoredMessage(answer.data, 'msg');
  else console.warn('[call] call history insert', answer.error.message);
}
