/*
 * Derives a call's outcome and length from its phase and `liveAt`; once it has been live, either
 * side's hangup makes it completed.
 */
import type { CallOutcome } from '../../messaging/data/callEvents.ts';
import { type CallView, isRingingOut } from './call.ts';

type Progress = Pick<CallView, 'phase' | 'liveAt'>;

export function outcomeOfOwnHangup({ phase, liveAt }: Progress): CallOutcome {
  if (liveAt !== null) return 'completed';
  return isRingingOut(phase) ? 'cancelled' : 'declined';
}

export function outcomeOfTheirHangup({ phase, liveAt }: Progress): CallOutcome {
  if (liveAt !== null) return 'completed';
  return isRingingOut(phase) ? 'missed' : 'cancelled';
}

export function secondsTalked({ liveAt }: Progress): number {
  // A clock set back during the call gives 0, not a negative length.
  return liveAt === null ? 0 : Math.max(0, Math.round((Date.now() - liveAt) / 1000));
}
