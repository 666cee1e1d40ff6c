import { supabase } from '../../core/backend/client.ts';
import { isUuid, newUuid } from '../../core/records/ids.ts';
import { currentTime } from '../../core/time/currentTime.ts';
import { type CallEvent, type CallOutcome, callEventLine, wholeSeconds } from './callEvents.ts';
import { BASE_MESSAGE_COLUMNS } from './messageTypes.ts';
import { publishStoredMessage } from './publishMessage.ts';

export interface CallRecord {
  conversationId: string;
  callerId: string;
  /** Who writes the record. */
  authorId?: string | null;
  callId?: string | null;
  kind: string;
  outcome: CallOutcome;
  startedAt?: number | string | Date | null;
  durationSec?: number;
}

/** Both sides record a call; the backend keeps the first and refuses the second in these words. */
const ALREADY_RECORDED = /unique|duplicate|already exists/i;

/** Leaves the call's line in the direct chat. Never fails. */
export async function logDirectCallEvent(record: CallRecord): Promise<void> {
  const call: CallEvent = {
    id: isUuid(record.callId) ? record.callId : newUuid(),
    kind: record.kind === 'video' ? 'video' : 'audio',
    outcome: record.outcome,
    callerId: record.callerId,
    startedAt: new Date(record.startedAt ?? currentTime()).toJSON() ?? currentTime().toJSON(),
    durationSec: wholeSeconds(record.durationSec ?? 0),
  };
  const { data, error } = await supabase.rpc('log_dm_call_event', {
    p_call_id: call.id,
    p_conversation_id: record.conversationId,
    p_caller_id: call.callerId,
    p_kind: call.kind,
    p_outcome: call.outcome,
    p_started_at: call.startedAt,
    p_duration_sec: call.durationSec,
  });
  if (data?.id) return publishStoredMessage(data, 'msg');
  if (error && ALREADY_RECORDED.test(error.message)) return;
  console.warn('[call] log_dm_call_event', error?.message);
  if (record.authorId) await insertCallMessage(record.conversationId, record.authorId, call);
}

async function insertCallMessage(conversationId: string, authorId: string, call: CallEvent): Promise<void> {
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

  let answer = await insert({ ...message, call_event_id: call.id });
  const refusal = answer.error?.message ?? '';
  if (ALREADY_RECORDED.test(refusal)) return;
  if (/call_event_id|schema cache|could not find/i.test(refusal)) answer = await insert(message);
  if (answer.data) publishStoredMessage(answer.data, 'msg');
  else console.warn('[call] call history insert', answer.error.message);
}
