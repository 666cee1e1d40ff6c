import { serialize } from 'pg-protocol';
import { rightsOf, TAKE_RIGHTS } from './callerRights.ts';
import type { Caller, Statement } from './types.ts';

/** Requests can word statements without end, and each one that stays prepared takes memory of the database. */
const MOST_KEPT = 100;
const LONGEST_KEPT = 4000;

const DESCRIBE = serialize.describe({ type: 'P' });
const EXECUTE = serialize.execute();
const SYNC = serialize.sync();

/** Where a connection keeps a statement. */
interface Place {
  /** Empty for the one that the next statement takes over. */
  name: string;
  isPrepared: boolean;
}

interface Places {
  rights: Place;
  /** The one unused for longest comes first. */
  statements: Map<string, Place>;
}

const placesByConnection = new WeakMap<object, Places>();

/**
 * Hands `send` the caller's rights and statement in one piece, in Postgres' own protocol. All that comes before a
 * Sync is one transaction: after a failure the rest is skipped and nothing stays. Pages ask the same again and again
 * with other values, so the statement stays prepared on its connection, which nobody else may use meanwhile.
 */
export async function runAs<Connection extends object, Result>(
  caller: Caller,
  { sql, values }: Statement,
  connection: Connection,
  send: (connection: Connection, messages: Buffer) => Promise<Result>,
): Promise<Result> {
  const { rights, statements } = placesOf(connection);
  // Each role has its own: the right to a function that Postgres writes into a plan is asked only while it plans.
  const place = takePlace(statements, `${caller.role} ${sql}`);
  const messages = Buffer.concat([
    ...bind(rights, TAKE_RIGHTS, rightsOf(caller)),
    EXECUTE,
    ...bind(place, sql, values),
    DESCRIBE,
    EXECUTE,
    SYNC,
  ]);
  // A failure does not tell how far the database has come, so both are prepared anew after one.
  rights.isPrepared = place.isPrepared = false;
  const result = await send(connection, messages);
  rights.isPrepared = place.isPrepared = true;
  return result;
}

function placesOf(connection: object): Places {
  const known = placesByConnection.get(connection);
  if (known) return known;
  const places = { rights: { name: 'rights', isPrepared: false }, statements: new Map() };
  placesByConnection.set(connection, places);
  return places;
}

function takePlace(statements: Places['statements'], key: string): Place {
  if (key.length > LONGEST_KEPT) return { name: '', isPrepared: false };
  const place = statements.get(key) ?? { name: freeName(statements), isPrepared: false };
  statements.delete(key);
  statements.set(key, place);
  return place;
}

function freeName(statements: Places['statements']): string {
  if (statements.size < MOST_KEPT) return `statement_${statements.size}`;
  const [[key, { name }]] = statements;
  statements.delete(key);
  return name;
}

function bind({ name, isPrepared }: Place, text: string, values: string[]): Buffer[] {
  const bound = serialize.bind({ statement: name, values });
  return isPrepared ? [bound] : [serialize.close({ type: 'S', name }), serialize.parse({ name, text }), bound];
}
