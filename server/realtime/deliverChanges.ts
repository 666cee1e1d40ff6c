/*
 * Takes the changes of one table from the listeners that want them to the messages that are sent.
 * Members are first narrowed by the table's own list of possible readers, if it has one, then the
 * access rules are asked once for all that remain. What ties the steps together is the place, a
 * delivery's index plus one: readers, records and answers all refer to it, so the list must keep
 * its order from `askRules` to the sending. Each long loop pauses between changes.
 */
import { setImmediate as nextTurn } from 'node:timers/promises';
import type { Caller, Database } from '../database/types.ts';
import type { PublishedTable } from './publishedTables.ts';
import type { Member } from './rooms.ts';
import { type RowChange, wantsChange } from './rowBinding.ts';
import type { RowListeners } from './rowListeners.ts';

interface Delivery {
  change: RowChange;
  members: Member[];
}

/** What a reading function takes of one person. Places count the deliveries from 1. */
interface Reader {
  claims: Caller['claims'];
  written: number[];
  deleted: number[];
}

/** Sends each change to the channels that asked for it and whose user may see the row. */
export async function deliverChanges(
  database: Database,
  listeners: RowListeners,
  table: PublishedTable,
  changes: RowChange[],
): Promise<void> {
  const letOthersIn = createBreaks();
  const wanted: Delivery[] = [];
  for (const change of changes) {
    wanted.push({ change, members: listeners.of(change) });
    await letOthersIn();
  }
  const deliveries = await narrow(database, table, wanted.filter(hasMembers), letOthersIn);
  if (deliveries.length === 0) return;
  const { records, seenBy } = await askRules(database, table, deliveries, letOthersIn);

  for (const [index, { change, members }] of deliveries.entries()) {
    const place = index + 1;
    // Written once per change and shared by all its members; only the ids differ from one to the
    // next.
    const text = describeChange(table, change, records[place]);
    for (const member of members) {
      if (!seenBy.get(nameReader(member.caller))?.has(place)) continue;
      // A member may have asked for the same row in several ways. If its bindings 1 and 3 match,
      // the message begins with `{"ids":[1,3]`.
      const ids = member.rows.filter((binding) => wantsChange(binding, change)).map(({ id }) => id);
      member.send('postgres_changes', `{"ids":${JSON.stringify(ids)},"data":${text}}`);
    }
    await letOthersIn();
  }
}

/**
 * In milliseconds.
 */
const LONGEST_WORK = 100;

type Breaks = () => Promise<void>;

/** Thousands of listeners can want thousands of rows. */
function createBreaks(): Breaks {
  let began = performance.now();
  return async () => {
    // Below the limit the promise resolves at once, which lets no input or timers in; only
    // `nextTurn` does. The time counts on across all the loops that share this function.
    if (performance.now() - began < LONGEST_WORK) return;
    await nextTurn();
    began = performance.now();
  };
}

function hasMembers({ members }: Delivery): boolean {
  return members.length > 0;
}

/** Leaves out those who surely can't read a row. For all others the access rules still decide. */
async function narrow(
  database: Database,
  { name, readers }: PublishedTable,
  deliveries: Delivery[],
  letOthersIn: Breaks,
): Promise<Delivery[]> {
  if (!readers || deliveries.length === 0) return deliveries;
  // Ordering by place makes `rows[index]` belong to `deliveries[index]`.
  const { rows } = await database.query<{ people: string[] }>(
    `select to_json(array(select ${readers}(jsonb_populate_record(null::${name}, changed)))) as people
     from jsonb_array_elements($1) with ordinality as list (changed, place) order by place`,
    [JSON.stringify(deliveries.map(({ change }) => change.values))],
  );
  const narrowed: Delivery[] = [];
  for (const [index, { change, members }] of deliveries.entries()) {
    const people = new Set<unknown>(rows[index].people);
    // The service role stays whatever the list says. Anyone else without a `sub` drops out, as a
    // list read from JSON holds no undefined.
    const couldRead = ({ caller }: Member) => caller.role === 'service_role' || people.has(caller.claims.sub);
    narrowed.push({ change, members: members.filter(couldRead) });
    await letOthersIn();
  }
  // Changes left without members go, so places are counted only in the list that results from
  // this.
  return narrowed.filter(hasMembers);
}

/** Reads each row once, and asks the access rules once for each person, however many pages they have open. */
async function askRules(database: Database, table: PublishedTable, deliveries: Delivery[], letOthersIn: Breaks) {
  const readers = await gatherReaders(deliveries, letOthersIn);
  // Written rows are looked up by key. A deleted one is gone, so its kept values go along, with
  // the key taking precedence.
  const changed = deliveries.map(({ change }) =>
    change.type === 'DELETE' ? { ...change.values, ...change.key } : change.key,
  );
  const { rows } = await database.query<{ answer: { records: Record<number, object | null>; seen: number[][] } }>(
    `select ${table.reading}($1, $2) as answer`,
    [JSON.stringify(changed), JSON.stringify([...readers.values()])],
  );
  const { records, seen } = rows[0].answer;
  // `seen` follows the order in which the readers were sent, and a Map keeps its order, so the
  // index finds the name.
  return { records, seenBy: new Map([...readers.keys()].map((name, index) => [name, new Set(seen[index])])) };
}

async function gatherReaders(deliveries: Delivery[], letOthersIn: Breaks): Promise<Map<string, Reader>> {
  const readers = new Map<string, Reader>();
  for (const [index, { change, members }] of deliveries.entries()) {
    for (const { caller } of members) {
      const name = nameReader(caller);
      // The role goes into the claims because the reading function takes it from there.
      const reader = readers.get(name) ?? { claims: { ...caller.claims, role: caller.role }, written: [], deleted: [] };
      readers.set(name, reader);
      const places = change.type === 'DELETE' ? reader.deleted : reader.written;
      // With three pages of one person waiting for the second change, 2 is noted once. Comparing
      // with the last entry is enough, since places only grow.
      if (places.at(-1) !== index + 1) places.push(index + 1);
    }
    await letOthersIn();
  }
  return readers;
}

function nameReader({ role, claims }: Caller): string {
  return `${role} ${claims.sub ?? ''}`;
}

/** Of a deleted row only the key is told, even if another row has taken it since. */
function describeChange({ schema, table, columns }: PublishedTable, change: RowChange, record: object | null): string {
  return JSON.stringify({
    schema,
    table,
    type: change.type,
    commit_timestamp: change.at,
    columns,
    ...(change.type === 'DELETE' ? {} : { record }),
    ...(change.type === 'INSERT' ? {} : { old_record: change.key }),
    errors: null,
  });
}
