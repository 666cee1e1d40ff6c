/*
 * Looks up the ids that proposed actions name and gives back, as keys, those that were not found.
 * The ids are grouped by kind, and the kinds are looked up side by side: in a whole list of rows
 * where one is at hand, else by queries within the caller's workspace.
 */
import type { NamedRecord } from '../../../src/assistant/engine/actions/namedRecords.ts';
import type { RecordKind } from '../../../src/assistant/engine/actions/table/actionSpec.ts';
import { UUID_PATTERN } from '../../../src/core/records/ids.ts';
import { readPeople, type Stock } from './records.ts';
import type { Conversation } from './reply.ts';

/** The address of a request holds no more ids than this. */
const IDS_AT_ONCE = 100;

/** Those of the named records that the caller's space does not have, or that the caller may not see. */
export async function missingRecords(
  conversation: Conversation,
  named: readonly NamedRecord[],
  stock: Stock,
): Promise<ReadonlySet<string>> {
  const kinds = [...new Set(named.map(({ kind }) => kind))];
  const missing = await Promise.all(
    kinds.map(async (kind) => {
      const ids = [...new Set(named.filter((record) => record.kind === kind).map(({ id }) => id))];
      const found = await findIds(conversation, kind, ids, stock);
      return ids.filter((id) => !found.has(id)).map((id) => keyOf({ kind, id }));
    }),
  );
  return new Set(missing.flat());
}

/**
 * Whoever checks the returned set has to build its key with this: id 5 of tasks is «tasks 5», so
 * equal ids of two kinds stay apart.
 */
export const keyOf = ({ kind, id }: NamedRecord): string => `${kind} ${id}`;

async function findIds(
  conversation: Conversation,
  kind: RecordKind,
  ids: readonly string[],
  stock: Stock,
): Promise<ReadonlySet<string>> {
  const known = { assets: stock.assets, asset_sections: stock.sections } as Partial<
    Record<RecordKind, { id: string }[]>
  >;
  const rows = kind === 'people' ? await readPeople(conversation) : known[kind];
  // An empty list is an answer too: it is truthy, so no query follows and the ids count as
  // missing.
  if (rows) return new Set(rows.map(({ id }) => id));

  const { caller, access } = conversation;
  const found = new Set<string>();
  // An id of another shape is never queried and so counts as missing.
  const wanted = ids.filter((id) => UUID_PATTERN.test(id));
  // 250 ids go as 100, 100 and 50.
  for (let first = 0; first < wanted.length; first += IDS_AT_ONCE) {
    const { data } = await caller.backend
      .from(kind)
      .select('id')
      .eq('workspace_id', access.workspace.id)
      .in('id', wanted.slice(first, first + IDS_AT_ONCE));
    for (const { id } of data ?? []) found.add(id);
  }
  return found;
}
