/*
 * Turns an untrusted call record into a checked `CallEvent`, and such an event into a line of text
 * for one viewer. The parser refuses a record without a known outcome and kind, which lets the
 * label table be indexed afterwards without a fallback.
 */
import { tx } from '../../core/i18n/translate.ts';
import type { CallKind } from '../../core/navigation/callContext.ts';
import { formatClock } from '../../ui/voice/formatClock.ts';

/**
 * One list serves both as the source of the type and as the check at run time, so a new outcome
 * also demands its labels below.
 */
export const CALL_OUTCOMES = ['completed', 'missed', 'declined', 'cancelled', 'failed', 'busy'] as const;

export type CallOutcome = (typeof CALL_OUTCOMES)[number];

/** The record of a finished call in the history of a direct chat. */
export interface CallEvent {
  id: string;
  kind: CallKind;
  outcome: CallOutcome;
  callerId: string;
  startedAt: string;
  durationSec: number;
}

export function parseCallEvent(value: unknown): CallEvent | undefined {
  if (typeof value !== 'object' || value === null) return undefined;
  // Later fields may be spelled in camel case or snake case. A missing one becomes an empty string
  // or zero and doesn't reject the record.
  const record = value as Record<string, unknown>;
  // Case is ignored, and the listed spelling is returned: "Missed" gives "missed".
  const outcome = CALL_OUTCOMES.find((known) => known === asText(record.outcome).toLowerCase());
  if (!outcome || (record.kind !== 'audio' && record.kind !== 'video')) return undefined;
  return {
    id: asText(record.id),
    kind: record.kind,
    outcome,
    callerId: asText(record.callerId || record.caller_id),
    startedAt: asText(record.startedAt ?? record.started_at),
    durationSec: wholeSeconds(Number(asText(record.durationSec ?? record.duration_sec))),
  };
}

/** `String` throws on an object that brings a `toString` of its own, and the record comes from another member. */
function asText(value: unknown): string {
  // An invalid date gives null from `toJSON`, hence the empty string.
  if (value instanceof Date) return value.toJSON() ?? '';
  return typeof value === 'string' || typeof value === 'number' ? String(value) : '';
}

/**
 * 65.9 gives 65, -3 gives 0, and NaN or infinity gives 0.
 */
export const wholeSeconds = (seconds: number): number =>
  Number.isFinite(seconds) ? Math.max(0, Math.floor(seconds)) : 0;

/**
 * Shared by missed, cancelled and busy calls: to the person called, all three are a call they
 * didn't take.
 */
const MISSED = { audio: 'Пропущенный звонок', video: 'Пропущенный видеозвонок' };
const FAILED = { audio: 'Соединение не удалось установить', video: 'Соединение не удалось установить' };

const CALL_LABELS: Record<CallOutcome, Record<'outgoing' | 'incoming', Record<CallKind, string>>> = {
  completed: {
    outgoing: { audio: 'Исходящий звонок', video: 'Исходящий видеозвонок' },
    incoming: { audio: 'Входящий звонок', video: 'Входящий видеозвонок' },
  },
  missed: { outgoing: { audio: 'Нет ответа', video: 'Нет ответа' }, incoming: MISSED },
  declined: {
    outgoing: { audio: 'Звонок отклонён', video: 'Видеозвонок отклонён' },
    incoming: { audio: 'Отклонённый звонок', video: 'Отклонённый видеозвонок' },
  },
  cancelled: { outgoing: { audio: 'Звонок отменён', video: 'Видеозвонок отменён' }, incoming: MISSED },
  busy: { outgoing: { audio: 'Занято', video: 'Занято' }, incoming: MISSED },
  failed: { outgoing: FAILED, incoming: FAILED },
};

function callEventLabel({ outcome, kind, callerId }: CallEvent, viewerId?: string | null): string {
  // A viewer who is unknown or isn't the caller reads the incoming wording.
  return tx(CALL_LABELS[outcome][viewerId && viewerId === callerId ? 'outgoing' : 'incoming'][kind]);
}

/** «Исходящий звонок · 1:05» */
export function callEventLine(call: CallEvent, viewerId?: string | null): string {
  const label = callEventLabel(call, viewerId);
  // A completed call of zero seconds shows its label alone.
  return call.outcome === 'completed' && call.durationSec > 0 ? `${label} · ${formatClock(call.durationSec)}` : label;
}
