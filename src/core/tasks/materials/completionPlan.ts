import { checkEventRoute } from '../../warehouse/eventRoute.ts';
import { findUniqueAssetByName } from '../../warehouse/findAssets.ts';
import type { Asset } from '../../warehouse/warehouseTypes.ts';
import type { ResourceLine, ResourceOp } from './resourceLine.ts';

/** What a line of a task is to move, as the backend takes it. */
export interface TaskStockWrite {
  /** The line's place among those of the same item, from 0. */
  place: number;
  /** Null when the stock has no such item. */
  assetId: string | null;
  assetName: string;
  op: ResourceOp;
  qty: number;
  source: string;
  target: string;
  reason: string;
  /** What the line still has to say about its places, as a question to the user. */
  question: string | null;
}

/**
 * What completing a task moves. How much of it was moved already, and whether there is enough, the backend knows.
 * `moved`: the items that the task moved before, of which some may be deleted.
 */
export function planCompletionStockWrites(
  lines: readonly ResourceLine[],
  assets: readonly Pick<Asset, 'id' | 'name'>[],
  moved: readonly Pick<Asset, 'id' | 'name'>[] = [],
): TaskStockWrite[] {
  const lineCounts = new Map<string, number>();
  return lines.map((line) => {
    const asset =
      [...assets, ...moved].find(({ id }) => id === line.assetId) ??
      findUniqueAssetByName(assets, line.assetName) ??
      findUniqueAssetByName(moved, line.assetName);
    const key = asset?.id ?? '';
    const place = lineCounts.get(key) ?? 0;
    lineCounts.set(key, place + 1);
    const question = checkEventRoute({
      event_type: line.op,
      asset_name: line.assetName,
      source_location: line.source,
      target_location: line.target,
      note: line.reason,
    });
    return { ...line, place, assetId: asset?.id ?? null, assetName: asset?.name ?? line.assetName, question };
  });
}
