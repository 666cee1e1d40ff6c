import { WaitingLine } from '../waitingLine.ts';
import type { Caller, Database } from './types.ts';

/** An opening page sends some twenty requests. */
const WAITING_OF_PERSON = 500;
/** Of all visitors without an account together. */
const WAITING_OF_VISITORS = 300;
const REMEMBERED = 1000;

const turnAway = () =>
  Object.assign(new Error('Too many requests are waiting already. Try again later'), { code: '53300' });

/** However much somebody asks for, only `atOnce` of his statements stand before those of others, and one of all visitors. */
export function takingTurns(database: Database, atOnce: number): Database {
  const lines = new Map<string, WaitingLine>();

  function lineOf({ role, claims }: Caller): WaitingLine {
    const name = role === 'anon' ? role : String(claims.sub);
    const known = lines.get(name);
    if (known) return known;
    if (lines.size >= REMEMBERED) for (const [name, { isEmpty }] of lines) if (isEmpty) lines.delete(name);
    const line = new WaitingLine(
      role === 'anon'
        ? { atOnce: 1, mostWaiting: WAITING_OF_VISITORS, turnAway }
        : { atOnce, mostWaiting: WAITING_OF_PERSON, turnAway },
    );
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
