import type { Caller, Database } from '../database/types.ts';
import type { PublishedTable } from './publishedTables.ts';
import type { Member, Rooms } from './rooms.ts';
import { type RowChange, wantsChange } from './rowBinding.ts';

interface Delivery {
  change: RowChange;
  member: Member;
  ids: number[];
}

/** Answers a function that takes the triggers' messages. What comes during a delivery goes out together after it. */
export function startRowChanges(database: Database, rooms: Rooms, tables: PublishedTable[]): (message: string) => void {
  let waiting: RowChange[] = [];
  let isBusy = false;

  async function deliverAll(): Promise<void> {
    isBusy = true;
    while (waiting.length > 0) {
      const changes = waiting;
      waiting = [];
      for (const table of tables) {
        const own = changes.filter((change) => change.schema === table.schema && change.table === table.table);
        // A failure costs these changes; pages also ask by themselves from time to time.
        await deliver(database, rooms, table, own).catch((error: Error) =>
          console.error(`Changes of ${table.name} were not told: ${error.message}`),
        );
      }
    }
    isBusy = false;
  }

  return (message) => {
    waiting.push(JSON.parse(message));
    if (!isBusy) void deliverAll();
  };
}

async function deliver(database: Database, rooms: Rooms, table: PublishedTable, changes: RowChange[]): Promise<void> {
  const deliveries = changes.flatMap((change) => chooseMembers(rooms, change));
  // Whoever could see a deleted row can't be asked any more, so all learn its key and nothing else.
  const written = deliveries.filter(({ change }) => change.type !== 'DELETE');
  const records = await readRecords(database, table, written);

  const texts = new Map<RowChange, string>();
  for (const { change, member, ids } of deliveries) {
    const record = change.type === 'DELETE' ? null : records(change, member.caller);
    if (record === undefined) continue;
    const text = texts.get(change) ?? describeChange(table, change, record);
    texts.set(change, text);
    member.send('postgres_changes', `{"ids":${JSON.stringify(ids)},"data":${text}}`);
  }
}

function chooseMembers(rooms: Rooms, change: RowChange): Delivery[] {
  const chosen: Delivery[] = [];
  for (const member of rooms.everybody()) {
    const ids = member.rows.filter((binding) => wantsChange(binding, change)).map(({ id }) => id);
    if (ids.length > 0) chosen.push({ change, member, ids });
  }
  return chosen;
}

type ReadRecord = (change: RowChange, reader: Caller) => object | undefined;

/** Reads each row once, and asks the access rules once for each person, however many pages he has open. */
async function readRecords(database: Database, table: PublishedTable, deliveries: Delivery[]): Promise<ReadRecord> {
  if (deliveries.length === 0) return () => undefined;
  const changes = [...new Set(deliveries.map(({ change }) => change))];
  const readers = new Map(deliveries.map(({ member: { caller } }) => [nameReader(caller), caller]));
  const { rows } = await database.query<{ answer: { records: Record<number, object> | null; seen: number[][] } }>(
    'select realtime.read_rows($1, $2, $3) as answer',
    [
      table.name,
      JSON.stringify(changes.map(({ key }) => key)),
      JSON.stringify([...readers.values()].map(({ claims, role }) => ({ ...claims, role }))),
    ],
  );
  const { records, seen } = rows[0].answer;
  const positions = new Map(changes.map((change, position) => [change, position]));
  const seenBy = new Map([...readers.keys()].map((name, index) => [name, new Set(seen[index])]));
  return (change, reader) => {
    const position = positions.get(change) ?? -1;
    return seenBy.get(nameReader(reader))?.has(position) ? records?.[position] : undefined;
  };
}

function nameReader({ role, claims }: Caller): string {
  return `${role} ${claims.sub ?? ''}`;
}

function describeChange({ schema, table, columns }: PublishedTable, change: RowChange, record: object | null): string {
  return JSON.stringify({
    schema,
    table,
    type: change.type,
    commit_timestamp: change.at,
    columns,
    ...(record ? { record } : {}),
    ...(change.type === 'INSERT' ? {} : { old_record: change.key }),
    errors: null,
  });
}
