import { type Begin, FairTurns } from './fairTurns.ts';
import type { Caller, Database, Statements } from './types.ts';

/** An opening page sends some twenty requests. */
const WAITING_OF_PERSON = 500;
/** Of all visitors without an account together. */
const WAITING_OF_VISITORS = 300;

const turnAway = () =>
  Object.assign(new Error('Too many requests are waiting already. Try again later'), { code: '53300' });

export interface SharedDatabase extends Database {
  /** One transaction with all rights, which waits and counts as one of the caller's. */
  onBehalfOf<Result>(caller: Caller, work: (statements: Statements) => Promise<Result>): Promise<Result>;
  /** Long work of the server itself, such as reading a long text: others wait for it as they do for statements. */
  workFor<Result>(caller: Caller, work: () => Result): Promise<Result>;
}

/** Whoever costs much waits longer, not the others. All visitors together are one person. */
export function takingTurns(database: Database, atOnce: number): SharedDatabase {
  const turns = new FairTurns(atOnce);
  const inTurn = <Result>({ role, claims }: Caller, work: (onBegin?: Begin) => Promise<Result>) => {
    if (role === 'service_role') return work();
    const isVisitor = role === 'anon';
    const room = { mostWaiting: isVisitor ? WAITING_OF_VISITORS : WAITING_OF_PERSON, turnAway };
    return turns.run(isVisitor ? role : String(claims.sub), room, work);
  };

  return {
    ...database,
    asCaller: (caller, work) => inTurn(caller, (onBegin) => database.asCaller(caller, beginning(work, onBegin))),
    onBehalfOf: (caller, work) => inTurn(caller, (onBegin) => database.transaction(beginning(work, onBegin))),
    queryAs: (caller, statement) => inTurn(caller, (onBegin) => database.queryAs(caller, statement, onBegin)),
    workFor: (caller, work) =>
      inTurn(caller, async (onBegin) => {
        onBegin?.('server');
        return work();
      }),
  };
}

function beginning<Result>(work: (statements: Statements) => Promise<Result>, onBegin?: () => void): typeof work {
  return (statements) => {
    onBegin?.();
    return work(statements);
  };
}
