import { checkEventRoute } from '../../warehouse/eventRoute.ts';
import { findUniqueAssetByName } from '../../warehouse/findAssets.ts';
import { isOutgoingEventType, negativeStockMessage } from '../../warehouse/stockVocabulary.ts';
import type { Asset } from '../../warehouse/warehouseTypes.ts';
import type { ResourceLine, ResourceOp } from './resourceLine.ts';
import { taskAssetNoteVudo, taskNoteVudo } from './taskNote.ts';

export interface TaskStockWrite {
  /** The line's place among those of the same item, from 0. */
  place: number;
  assetId: string;
  assetName: string;
  op: ResourceOp;
  qty: number;
  source: string;
  target: string;
  reason: string;
}

export type StockWritePlan =
  { ok: true; skip: true } | { ok: true; skip: false; writes: TaskStockWrite[] } | { ok: false; error: string };

interface CompletionInput {
  taskId: string;
  lines: readonly ResourceLine[];
  /** Notes of movements that may carry a mark of this task. */
  existingNotes: readonly (string | null)[];
  assets: readonly Pick<Asset, 'id' | 'name' | 'quantity'>[];
}

const SKIP: StockWritePlan = { ok: true, skip: true };

/** The movements that completing a task writes, or why it can't. Lines that are written already are left out. */
export function planCompletionStockWrites({ taskId, lines, existingNotes, assets }: CompletionInput): StockWritePlan {
  const notes = existingNotes.map((note) => note ?? '');
  const wholeTask = taskNoteVudo(taskId);
  if (notes.some((note) => note === wholeTask || note.startsWith(`${wholeTask} `))) return SKIP;

  const writes: TaskStockWrite[] = [];
  const taken = new Map<string, number>();
  const lineCounts = new Map<string, number>();
  for (const line of lines) {
    const asset = assets.find(({ id }) => id === line.assetId) ?? findUniqueAssetByName(assets, line.assetName);
    if (!asset) return { ok: false, error: `Не нашла «${line.assetName}» на складе` };
    const question = checkEventRoute({
      event_type: line.op,
      asset_name: line.assetName,
      source_location: line.source,
      target_location: line.target,
      note: line.reason,
    });
    if (question) return { ok: false, error: question };

    // Two lines of one item share the mark: as many are done as there are movements with it.
    const mark = taskAssetNoteVudo(taskId, asset.id);
    const place = lineCounts.get(asset.id) ?? 0;
    lineCounts.set(asset.id, place + 1);
    if (place < notes.filter((note) => note.includes(mark)).length) continue;

    const left = asset.quantity - (taken.get(asset.id) ?? 0);
    const shortage = negativeStockMessage(left, line.op, line.qty, asset.name);
    if (shortage) return { ok: false, error: shortage };
    if (isOutgoingEventType(line.op)) taken.set(asset.id, (taken.get(asset.id) ?? 0) + line.qty);
    const { op, qty, target, reason } = line;
    writes.push({
      place,
      assetId: asset.id,
      assetName: asset.name,
      op,
      qty,
      source: line.source.trim(),
      target,
      reason,
    });
  }
  return writes.length > 0 ? { ok: true, skip: false, writes } : SKIP;
}
