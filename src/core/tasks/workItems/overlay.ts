import { emit } from '../../events/windowEvents.ts';
import { cancelQueuedRow } from '../../offline/heldEdits.ts';
import { rowKeyOf } from '../../offline/queueOrder.ts';
import { readMutations } from '../../offline/queueStore.ts';
import { getSnapshot, putSnapshot, snapshotKey } from '../../offline/snapshots.ts';
import { dedupeById } from '../../records/dedupeById.ts';
import { currentTime } from '../../time/currentTime.ts';

/** Rows written on this device that the server has not confirmed yet. Lists show them in front of its own. */
export const WORK_OVERLAY_EVENT = 'doroz-work-overlay';

type Row = { id: string } & Record<string, unknown>;

const keyOf = (table: string, workspaceId: string): string => snapshotKey(['work-overlay', table, workspaceId]);

async function readOverlay(table: string, workspaceId: string): Promise<Row[]> {
  const snapshot = await getSnapshot<Row[]>(keyOf(table, workspaceId));
  return Array.isArray(snapshot?.data) ? snapshot.data : [];
}

/** Each change reads and rewrites the list, so they take turns. */
let lastChange: Promise<unknown> = Promise.resolve();

function changeOverlay(table: string, workspaceId: string, change: (rows: Row[]) => Row[]): Promise<void> {
  const turn = lastChange.then(async () =>
    putSnapshot(keyOf(table, workspaceId), dedupeById(change(await readOverlay(table, workspaceId)))),
  );
  lastChange = turn;
  return turn;
}

const announce = (kind: string, workspaceId: string, row?: Row): void =>
  emit(WORK_OVERLAY_EVENT, { kind, workspaceId, ...(row && { row }) });

export async function addOverlayRow(table: string, workspaceId: string, row: Row): Promise<void> {
  await changeOverlay(table, workspaceId, (rows) => [row, ...rows]);
  announce(table, workspaceId, row);
}

export async function patchOverlayRow(table: string, workspaceId: string, id: string, patch: object): Promise<void> {
  const updated_at = currentTime().toISOString();
  await changeOverlay(table, workspaceId, (rows) =>
    rows.map((row) => (row.id === id ? { ...row, ...patch, updated_at } : row)),
  );
  announce(table, workspaceId);
}

/** The rows that have reached the server: whatever it says from now on, also by leaving them out, holds for them. */
export async function arrivedOverlayRows(table: string, workspaceId: string): Promise<string[]> {
  const ids = (await readOverlay(table, workspaceId)).map(({ id }) => id);
  if (ids.length === 0) return ids;
  const arrived = (await readMutations(['done'])).filter(({ op }) => op === 'insert').map(rowKeyOf);
  return ids.filter((id) => arrived.includes(id));
}

/** Readers call it with the ids that the server has just returned. */
export async function removeOverlayRows(
  table: string,
  workspaceId: string,
  ids: readonly (string | null | undefined)[],
): Promise<void> {
  const confirmed = new Set(ids.filter(Boolean));
  if (confirmed.size === 0) return;
  const isKnown = (await readOverlay(table, workspaceId)).some(({ id }) => confirmed.has(id));
  if (isKnown) await changeOverlay(table, workspaceId, (rows) => rows.filter(({ id }) => !confirmed.has(id)));
}

/** The device's copy of a row wins until the server has confirmed it. */
export async function mergeWithWorkOverlay<Listed extends { id: string }>(
  table: string,
  workspaceId: string | null | undefined,
  rows: readonly Listed[],
): Promise<Listed[]> {
  const own = workspaceId ? ((await readOverlay(table, workspaceId)) as unknown as Listed[]) : [];
  return dedupeById([...own, ...rows]);
}

/** Drops a row that never reached the server: it is not sent any more, and the lists forget it. */
export async function discardOverlayRow(table: string, workspaceId: string, id: string): Promise<void> {
  await cancelQueuedRow(id);
  await removeOverlayRows(table, workspaceId, [id]);
  announce(table, workspaceId);
}
