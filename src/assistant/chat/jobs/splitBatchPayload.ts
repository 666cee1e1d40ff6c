/*
 * Finds the list inside an action's payload and cuts a long batch of edits into several payloads
 * of the same shape.
 */
import { inSlices } from '../../../core/records/idSlices.ts';
import type { ActionPayload } from '../../engine/orchestrator/requestTypes.ts';

/**
 * With both lists present, `items` wins; with neither, there is no key.
 */
const listKeyOf = (payload: ActionPayload) => ['items', 'renames'].find((key) => Array.isArray(payload[key]));

export const batchItems = (payload: ActionPayload): unknown[] =>
  ((payload[listKeyOf(payload) ?? ''] as unknown[] | undefined) ?? []).filter(Boolean);

/** A long list of edits as several payloads; everything else stays whole. */
export function splitBatchPayload(type: string, payload: ActionPayload, size: number): ActionPayload[] {
  const key = listKeyOf(payload);
  const isBatch = type === 'UPDATE_DOCUMENTS_BATCH' || type === 'UPDATE_ASSETS_BATCH';
  const items = batchItems(payload);
  // A list of exactly `size` items still goes as one, and the payload is then returned as it came,
  // empty entries included.
  if (!isBatch || !key || payload.move_zero_stock === true || items.length <= size) return [payload];
  return inSlices(items, size).map((slice) => ({ ...payload, [key]: slice }));
}
