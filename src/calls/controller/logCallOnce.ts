/*
 * Logs a call's outcome, at most once per call id on a line.
 */
import type { CallOutcome } from '../../messaging/data/callEvents.ts';
import { logDirectCallEvent } from '../../messaging/data/callLog.ts';
import type { CallLine, CallLogDraft } from './call.ts';

export function logCallOnce(line: CallLine, record: CallLogDraft, outcome: CallOutcome, durationSec: number): void {
  if (!record.callerId || line.loggedCallIds.has(record.callId)) return;
  // Marked before the write starts, so a second ending meanwhile writes nothing.
  line.loggedCallIds.add(record.callId);
  void logDirectCallEvent({ ...record, authorId: line.userId, outcome, durationSec });
}
