import { WaitingLine } from '../waitingLine.ts';
import type { Caller, Database } from './types.ts';

/** Statements that stand before those of others. An opening page sends some twenty requests. */
const OF_PERSON = { atOnce: 6, mostWaiting: 500 };
/** All visitors without an account together. */
const OF_VISITORS = { atOnce: 1, mostWaiting: 300 };
const REMEMBERED = 1000;

const turnAway = () =>
  Object.assign(new Error('Too many requests are waiting already. Try again later'), { code: '53300' });

/** However much one of them asks for, the statements of all others come in between. */
export function takingTurns(database: Database): Database {
  const lines = new Map<string, WaitingLine>();

  function lineOf({ role, claims }: Caller): WaitingLine {
    const name = role === 'anon' ? role : String(claims.sub);
    const known = lines.get(name);
    if (known) return known;
    if (lines.size >= REMEMBERED) for (const [name, { isEmpty }] of lines) if (isEmpty) lines.delete(name);
    const line = new WaitingLine({ ...(role === 'anon' ? OF_VISITORS : OF_PERSON), turnAway });
    lines.set(name, line);
    return line;
  }

  const inTurn = <Result>(caller: Caller, work: () => Promise<Result>): Promise<Result> =>
    caller.role === 'service_role' ? work() : lineOf(caller).run(work);

  return {
    ...database,
    asCaller: (caller, work) => inTurn(caller, () => database.asCaller(caller, work)),
    queryAs: (caller, statement) => inTurn(caller, () => database.queryAs(caller, statement)),
  };
}
