import { answerOf } from '../../../core/backend/answerOf.ts';
import { supabase } from '../../../core/backend/client.ts';
import { isNetworkFailure } from '../../../core/errors/networkFailure.ts';
import { tx } from '../../../core/i18n/translate.ts';
import { isBrowserOffline } from '../../../core/offline/connectivity.ts';
import { dedupeById } from '../../../core/records/dedupeById.ts';
import { isUuid, UUID_PATTERN } from '../../../core/records/ids.ts';
import { fetchAllQueryRows } from '../../../core/records/pagedReads.ts';
import type { Task } from '../../../core/tasks/taskTypes.ts';
import { matchByName } from '../../../core/text/matchNames.ts';
import { trimText } from '../../../core/text/normalizeText.ts';
import { readLiveStock } from '../../../core/warehouse/assistantWarehouse.ts';
import { findCachedAsset } from '../../../core/warehouse/warehouseCache.ts';
import type { Asset } from '../../../core/warehouse/warehouseTypes.ts';
import type { ActionPayload } from '../../engine/orchestrator/requestTypes.ts';

export type RecordTable = 'tasks' | 'assets' | 'asset_sections' | 'documents';

export interface NamedRecord {
  id: string;
  name: string;
}

/** Every record of a table that is not in the trash. Without a network the stock answers from the device's copy. */
async function listRecords(table: RecordTable, workspaceId: string): Promise<NamedRecord[]> {
  if (table === 'tasks' || table === 'documents') return readTitles(table, workspaceId);
  const { assets, sections } = await readLiveStock(workspaceId);
  return table === 'assets' ? assets : sections;
}

async function readTitles(table: 'tasks' | 'documents', workspaceId: string): Promise<NamedRecord[]> {
  const rows = await fetchAllQueryRows(() =>
    supabase
      .from(table)
      .select('id,title')
      .match({ workspace_id: workspaceId, is_archived: false })
      .order('id')
      .retry(false),
  );
  return rows.map(({ id, title }) => ({ id, name: title }));
}

export async function orFromDevice<Result>(read: () => Promise<Result>, readCopy: () => Promise<Result>) {
  if (isBrowserOffline()) return readCopy();
  return read().catch(async (failure) => {
    const copy = isNetworkFailure(failure) ? await readCopy() : undefined;
    // The device may know nothing of a record that is there.
    if (copy === undefined) throw failure;
    return copy;
  });
}

/** An item as it is now; one that still waits in the offline queue is known only to the device. */
export function readAsset(workspaceId: string, id: string): Promise<Asset | undefined> {
  const cached = () => findCachedAsset(workspaceId, id);
  return orFromDevice(async () => (await readRow<Asset>('assets', workspaceId, id)) ?? cached(), cached);
}

/** The same for an edit that writes texts anew: over an older copy, what others have added since would be gone. */
export async function readAssetToEdit(workspaceId: string, id: string): Promise<Asset | undefined> {
  const stored = isBrowserOffline() ? undefined : await readRow<Asset>('assets', workspaceId, id);
  return stored ?? findCachedAsset(workspaceId, id);
}

export async function readRow<Row>(table: string, workspaceId: string, id: string): Promise<Row | undefined> {
  if (!isUuid(id)) return undefined;
  const [row] = await answerOf(supabase.from(table).select('*').eq('id', id).eq('workspace_id', workspaceId));
  return row as Row | undefined;
}

/** The one record that the names mean; null when none does. Several are a question. */
export function pickByName(records: readonly NamedRecord[], ...names: string[]): NamedRecord | null {
  const hits = dedupeById(names.flatMap((name) => matchByName(records, name, (record) => record.name)));
  if (hits.length <= 1) return hits[0] ?? null;
  const shown = hits.slice(0, 4).map(({ name }) => name);
  throw new Error(tx('Подходят несколько записей: {names}. Уточните название.', { names: shown.join(', ') }));
}

/** The keys that name an existing record. Without them it goes by the name that the action gives it. */
const MATCH_KEYS = ['title_match', 'name_match', 'old_title', 'old_name', 'current_title', 'current_name'];

export interface RecordFinder {
  /** The id of the record that a payload names by its id, by the beginning of its id, or by name. */
  resolve(payload: ActionPayload): Promise<string | null>;
  /** The same id, unless its record was deleted while the action waited. */
  stillThere(id: string): Promise<string | null>;
  /** A record that was made after the list was read. */
  add(record: NamedRecord): void;
}

/** Reads the table's names once, when first needed: a batch asks for every one of its items. */
export function recordFinder(table: RecordTable, workspaceId: string): RecordFinder {
  let known: NamedRecord[] | undefined;
  const records = async () => (known ??= await listRecords(table, workspaceId));

  async function byReference(digits: string): Promise<string | null> {
    if (/^[0-9a-f]{32}$/.test(digits)) {
      const id = digits.replace(/^(.{8})(.{4})(.{4})(.{4})/, '$1-$2-$3-$4-');
      // Offline the write is queued, and the server has its say at the replay.
      return orFromDevice(
        async () => (await readRow<NamedRecord>(table, workspaceId, id))?.id ?? null,
        async () => id,
      );
    }
    const hits = digits.length < 8 ? [] : (await records()).filter(({ id }) => withoutHyphens(id).startsWith(digits));
    return hits.length === 1 ? hits[0].id : null;
  }

  return {
    async resolve(payload) {
      const reference = trimText(payload.id || payload.entity_id).replace(/^id:\s*/i, '');
      if (reference) return byReference(withoutHyphens(reference));
      const given = MATCH_KEYS.map((key) => trimText(payload[key])).filter(Boolean);
      const names = given.length > 0 ? given : [trimText(payload.title) || trimText(payload.name)].filter(Boolean);
      return names.length > 0 ? (pickByName(await records(), ...names)?.id ?? null) : null;
    },
    stillThere: async (id) => ((await records()).some((record) => record.id === id) ? id : null),
    add(record) {
      known?.push(record);
    },
  };
}

const withoutHyphens = (id: string): string => id.replaceAll('-', '').toLowerCase();

export const resolveRecordRef = (table: RecordTable, workspaceId: string, payload: ActionPayload) =>
  recordFinder(table, workspaceId).resolve(payload);

/** The whole row as the server has it, by a full id or a name that fits one record: the strict way, for money. */
export async function findRecordForAction<Table extends 'tasks' | 'assets'>(
  table: Table,
  workspaceId: string,
  givenId: unknown,
  name: unknown,
): Promise<Table extends 'tasks' ? Task : Asset> {
  const id = trimText(givenId) || (await findIdByName(table, workspaceId, trimText(name)));
  if (!UUID_PATTERN.test(id)) throw new Error('Уточните запись: нужен полный идентификатор из приложения.');
  const row = await readRow<Table extends 'tasks' ? Task : Asset>(table, workspaceId, id);
  if (!row || row.is_archived) throw new Error('Запись недоступна в этом пространстве.');
  return row;
}

async function findIdByName(table: RecordTable, workspaceId: string, name: string): Promise<string> {
  if (!name) throw new Error('Уточните название записи.');
  const hits = matchByName(await listRecords(table, workspaceId), name, (record) => record.name);
  if (hits.length === 0) throw new Error(tx('Не найдена запись «{name}».', { name }));
  if (hits.length === 1) return hits[0].id;
  const shown = hits.slice(0, 5).map((hit) => hit.name);
  throw new Error(tx('Уточните запись: {names}.', { names: shown.join('; ') }));
}
