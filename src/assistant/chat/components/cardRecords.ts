import { rowKeyOf } from '../../../core/offline/queueOrder.ts';
import { readLiveMutations } from '../../../core/offline/queueStore.ts';
import { refusalOf } from '../../../core/offline/refusals.ts';
import { inSlices } from '../../../core/records/idSlices.ts';
import { orFromDevice } from '../executor/findRecord.ts';

/** What is known of the record behind a result card. */
export interface CardRecord<Row> {
  /** Null when the backend has no such row; undefined while that is not known. */
  row?: Row | null;
  /** It waits in the offline queue. */
  isQueued?: boolean;
  /** What the server has against it. */
  refusal?: string;
}

export type RecordReader<Row> = (id: string, workspaceId?: string) => Promise<CardRecord<Row>>;

interface RowSource<Row> {
  readRows: (ids: string[]) => Promise<Row[]>;
  /** For rows that the server doesn't have yet, or can't be asked about. */
  readOnDevice: (workspaceId: string, ids: string[]) => Promise<Row[]>;
}

/** The cards of a thread ask all at once, when it opens and when their item moves: they share one read. */
export function readTogether<Row extends { id: string }>(source: RowSource<Row>): RecordReader<Row> {
  /** By space. */
  const asked = new Map<string, { ids: Set<string>; records: Promise<ReadonlyMap<string, CardRecord<Row>>> }>();

  async function gather(workspaceId: string, ids: ReadonlySet<string>) {
    // Everybody who asks within the same step of the page is in time.
    await Promise.resolve();
    asked.delete(workspaceId);
    return readRecords(source, workspaceId, [...ids]);
  }

  return async (id, workspaceId = '') => {
    let together = asked.get(workspaceId);
    if (!together) {
      const ids = new Set<string>();
      together = { ids, records: gather(workspaceId, ids) };
      asked.set(workspaceId, together);
    }
    together.ids.add(id);
    return (await together.records).get(id) ?? {};
  };
}

async function readRecords<Row extends { id: string }>(
  { readRows, readOnDevice }: RowSource<Row>,
  workspaceId: string,
  ids: readonly string[],
): Promise<ReadonlyMap<string, CardRecord<Row>>> {
  const records = new Map<string, CardRecord<Row>>();
  for (const entry of await readLiveMutations()) {
    if (entry.op === 'insert') records.set(rowKeyOf(entry), { isQueued: true, refusal: refusalOf(entry) });
  }
  const sent = ids.filter((id) => !records.has(id));
  const found = await orFromDevice(
    async () => (await Promise.all(inSlices(sent).map((some) => readRows(some)))).flat(),
    async () => null,
  );
  if (found) for (const id of sent) records.set(id, { row: null });
  const unread = ids.filter((id) => records.get(id)?.row === undefined);
  const onDevice = unread.length > 0 ? await readOnDevice(workspaceId, unread) : [];
  for (const row of [...(found ?? []), ...onDevice]) {
    records.set(row.id, { ...records.get(row.id), row });
  }
  return records;
}
