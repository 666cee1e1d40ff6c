import { isBrowserOffline } from '../../../core/offline/connectivity.ts';
import { rowKeyOf } from '../../../core/offline/queueOrder.ts';
import { readLiveMutations } from '../../../core/offline/queueStore.ts';
import { refusalOf } from '../../../core/offline/refusals.ts';
import { inSlices } from '../../../core/records/idSlices.ts';

/** What is known of the record behind a result card. */
export interface CardRecord<Row> {
  /** Null when the backend has no such row; undefined while that is not known. */
  row?: Row | null;
  /** It waits in the offline queue. */
  isQueued?: boolean;
  /** What the server has against it. */
  refusal?: string;
}

export type RecordReader<Row> = (id: string) => Promise<CardRecord<Row>>;

/** The cards of a thread ask all at once, when it opens and when their item moves: they share one read. */
export function readTogether<Row extends { id: string }>(
  readRows: (ids: string[]) => Promise<Row[]>,
): RecordReader<Row> {
  let asked: { ids: Set<string>; records: Promise<ReadonlyMap<string, CardRecord<Row>>> } | null = null;

  async function gather(ids: ReadonlySet<string>) {
    // Everybody who asks within the same step of the page is in time.
    await Promise.resolve();
    asked = null;
    return readRecords([...ids], readRows);
  }

  return async (id) => {
    if (!asked) {
      const ids = new Set<string>();
      asked = { ids, records: gather(ids) };
    }
    asked.ids.add(id);
    return (await asked.records).get(id) ?? {};
  };
}

async function readRecords<Row extends { id: string }>(
  ids: readonly string[],
  readRows: (ids: string[]) => Promise<Row[]>,
): Promise<ReadonlyMap<string, CardRecord<Row>>> {
  const records = new Map<string, CardRecord<Row>>();
  for (const entry of await readLiveMutations()) {
    if (entry.op === 'insert') records.set(rowKeyOf(entry), { isQueued: true, refusal: refusalOf(entry) });
  }
  if (isBrowserOffline()) return records;
  const sent = ids.filter((id) => !records.has(id));
  const found = (await Promise.all(inSlices(sent).map((some) => readRows(some)))).flat();
  const rows = new Map(found.map((row) => [row.id, row]));
  for (const id of sent) records.set(id, { row: rows.get(id) ?? null });
  return records;
}
