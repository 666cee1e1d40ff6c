import { translateSentence } from '../../i18n/sentences.ts';
import { parseQuantityText, quantityText } from '../../text/quantityText.ts';
import { findUniqueAssetByName, type NamedAsset } from '../../warehouse/findAssets.ts';
import { eventTypeLabel } from '../../warehouse/stockVocabulary.ts';
import { newLineKey, type ResourceLine, type ResourceOp } from './resourceLine.ts';
import { routeQuestion } from './routeQuestion.ts';

/** A line of materials as a form holds it while it is typed. */
export interface MaterialRow {
  /** That of its line: two rows of one item are changed and removed one at a time. */
  key: string;
  qty: string;
  op: ResourceOp;
  /** The item's name, as typed or picked. */
  query: string;
  /** Empty while no item is picked. */
  assetId: string;
  source: string;
  target: string;
  reason: string;
}

export const emptyMaterialRow = (): MaterialRow => ({
  key: newLineKey(),
  qty: '1',
  op: 'issued',
  query: '',
  assetId: '',
  source: '',
  target: '',
  reason: '',
});

export const resourceLinesToRows = (lines: readonly ResourceLine[]): MaterialRow[] =>
  lines.map(({ qty, assetName, assetId, key = newLineKey(), ...line }) => ({
    ...line,
    key,
    qty: quantityText(qty),
    query: assetName,
    assetId: assetId ?? '',
  }));

/** A typed name that means exactly one item becomes that item. */
export function resolveRowAsset(row: MaterialRow, assets: readonly NamedAsset[]): MaterialRow {
  const asset = row.assetId || !row.query.trim() ? null : findUniqueAssetByName(assets, row.query);
  return asset ? { ...row, assetId: asset.id, query: asset.name } : row;
}

/** Null while the row names nothing. A line without an item or a quantity is refused when its task is saved. */
export function rowToResourceLine(row: MaterialRow, assets: readonly NamedAsset[]): ResourceLine | null {
  const assetName = (assets.find(({ id }) => id === row.assetId)?.name ?? row.query).trim();
  if (!assetName) return null;
  const qty = parseQuantityText(row.qty);
  return {
    key: row.key,
    qty: Math.max(qty, 0) || 0,
    assetName,
    assetId: row.assetId || null,
    op: row.op,
    source: row.source.trim(),
    target: row.target.trim(),
    reason: row.reason.trim(),
  };
}

/** What the lines leave open about their places, as a question in the user's language; null when nothing. */
export function firstRouteError(lines: readonly ResourceLine[]): string | null {
  const question = lines.map(routeQuestion).find(Boolean);
  return question ? translateSentence(question) : null;
}

export const materialOpLabel = (op: ResourceOp): string => eventTypeLabel(op);
