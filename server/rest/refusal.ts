import { DISK_FULL } from '../database/roomOnDisk.ts';
import type { Caller } from '../database/types.ts';
import { NO_ROOM } from '../failure.ts';

/** Answered to the client as it stands. */
export class Refusal extends Error {
  constructor(
    readonly status: number,
    readonly code: string,
    message: string,
    readonly details?: string,
    readonly hint?: string,
  ) {
    super(message);
  }
}

export function malformed(what: string, text: string): Refusal {
  return new Refusal(400, 'PGRST100', `"failed to parse ${what} (${text.slice(0, 200)})" (line 1, column 1)`);
}

export function tooIntricate(most: string): Refusal {
  return new Refusal(400, '54000', `A request takes at most ${most}`);
}

/** Classes of database errors that are nobody's fault but the server's. The first fitting line counts. */
const STATUS: [RegExp, number][] = [
  [/^(08|53|57P0)/, 503],
  [/^(0L|0P|28)/, 403],
  [/^2350[35]$/, 409],
  [/^25006$/, 405],
  [/^(42883|42P01)$/, 404],
  [/^P0001$/, 400],
  [/^(09|25|2D|38|39|3B|40|55|57|58|F0|HV|P0|XX|42P17)/, 500],
];

interface DatabaseError {
  code: string;
  message: string;
  detail?: string;
  hint?: string;
}

function isDatabaseError(error: unknown): error is DatabaseError {
  return error instanceof Error && /^[0-9A-Z]{5}$/.test((error as Partial<DatabaseError>).code ?? '');
}

/** What the database refused, in the form that the client library reads; undefined for faults of another kind. */
export function refusalOf(error: unknown, caller?: Caller): Refusal | undefined {
  if (error instanceof Refusal) return error;
  if (!isDatabaseError(error)) return undefined;
  const { code, message, detail, hint } = error;
  if (code === DISK_FULL) return new Refusal(503, code, NO_ROOM, message);
  return new Refusal(statusOf(code, caller), code, message, detail, hint);
}

function statusOf(code: string, caller?: Caller): number {
  if (code === '42501') return caller?.role === 'anon' ? 401 : 403;
  return STATUS.find(([pattern]) => pattern.test(code))?.[1] ?? 400;
}
