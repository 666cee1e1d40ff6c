import { lineOfEach } from '../waitingLine.ts';
import type { Caller, Database } from './types.ts';

/** An opening page sends some twenty requests. */
const WAITING_OF_PERSON = 500;
/** Of all visitors without an account together. */
const WAITING_OF_VISITORS = 300;

const turnAway = () =>
  Object.assign(new Error('Too many requests are waiting already. Try again later'), { code: '53300' });

/** However much somebody asks for, only `atOnce` of his statements stand before those of others, and one of all visitors. */
export function takingTurns(database: Database, atOnce: number): Database {
  const lineOf = lineOfEach((role) =>
    role === 'anon'
      ? { atOnce: 1, mostWaiting: WAITING_OF_VISITORS, turnAway }
      : { atOnce, mostWaiting: WAITING_OF_PERSON, turnAway },
  );
  const inTurn = <Result>(caller: Caller, work: () => Promise<Result>): Promise<Result> =>
    caller.role === 'service_role' ? work() : lineOf(caller).run(work);

  return {
    ...database,
    asCaller: (caller, work) => inTurn(caller, () => database.asCaller(caller, work)),
    queryAs: (caller, statement) => inTurn(caller, () => database.queryAs(caller, statement)),
  };
}
