import { singleSpaced } from '../../text/normalizeText.ts';
import { toSelectOptions } from '../../text/selectOptions.ts';
import { INVENTORY_EVENT_LABELS, type InventoryEventType } from '../../warehouse/stockVocabulary.ts';
import { parsePrepareList, parseResourceLine } from '../materials/parseLines.ts';
import { isNewLineKey, isResourceOp, RESOURCE_OPS, type ResourceLine } from '../materials/resourceLine.ts';
import { formatMarker, readMarkers, removeMarkers, stripTaskMarkers } from './markers.ts';
import { readTaskContext, writeTaskContext } from './taskContext.ts';

const FAILURE_MAX = 200;
/** Says that the task's words plan nothing, whatever they sound like. */
const NO_LINES = { lines: [] };

export const RESOURCE_OP_OPTIONS = toSelectOptions(RESOURCE_OPS, INVENTORY_EVENT_LABELS);

/** The planned materials of a task: those it keeps, else what its words say. */
export function readTaskResourceLines(
  title: string | null | undefined,
  description: string | null | undefined,
): ResourceLine[] {
  const [content] = readMarkers(description, 'resources');
  const kept = content ? parseEntries(content) : [];
  if (kept.length > 0 || content === toSafeJson(NO_LINES)) return kept;

  const text = `${title ?? ''}\n${stripTaskMarkers(description)}`;
  const list = parsePrepareList(text)?.lines ?? [];
  const single = list.length > 1 ? null : parseResourceLine(text);
  return (list.length > 1 ? list : single ? [single] : []).map(plannedLine);
}

/**
 * Replaces the planned materials; text, context and failure note stay. Whoever removes lines passes the title, or they
 * would be guessed from the task's words again.
 */
export function writeTaskResourceLines(
  description: string | null | undefined,
  lines: readonly ResourceLine[],
  title?: string,
): string {
  const entries = withNeededKeys(lines.filter(({ qty, assetName }) => qty > 0 && assetName.trim())).map(toEntry);
  const wouldGuess = title !== undefined && readTaskResourceLines(title, stripTaskMarkers(description)).length > 0;
  const content = entries.length > 1 ? { lines: entries } : (entries[0] ?? (wouldGuess && NO_LINES));
  const marker = content ? formatMarker('resources', toSafeJson(content)) : '';
  const body = writeTaskContext(stripTaskMarkers(description) + marker, readTaskContext(description));
  const failure = readResourceFailure(description);
  return failure ? writeResourceFailure(body, failure) : body;
}

const russianLabel = (op: ResourceLine['op']): string => INVENTORY_EVENT_LABELS[op] ?? op;

/** «2.5 × Кабель · Выдача», a line for each. What is stored is read back, so only a screen names operations anew. */
export const formatResourceLines = (lines: readonly ResourceLine[], labelOf = russianLabel): string =>
  lines.map(({ qty, assetName, op }) => `${qty} × ${assetName} · ${labelOf(op)}`).join('\n');

/** Why the task's stock could not be written; empty when it could. */
export const readResourceFailure = (description: string | null | undefined): string =>
  singleSpaced(readMarkers(description, 'failure')[0] ?? '');

export function writeResourceFailure(description: string | null | undefined, text: string): string {
  const rest = removeMarkers(description, ['failure']);
  const note = singleSpaced(text.replaceAll('-->', '')).slice(0, FAILURE_MAX);
  return note ? rest + formatMarker('failure', note) : rest;
}

/**
 * Lines are known by their item, on every device alike. Only one whose item or place among its like has changed since
 * keeps its key in the description.
 */
export function withLineKeys(lines: readonly ResourceLine[]): ResourceLine[] {
  const taken = new Set(lines.map(({ key }) => key));
  return lines.map((line) => {
    if (line.key) return line;
    const item = line.assetId || line.assetName;
    let place = 0;
    while (taken.has(`${item}:${place}`)) place += 1;
    const key = `${item}:${place}`;
    taken.add(key);
    return { ...line, key };
  });
}

function withNeededKeys(lines: readonly ResourceLine[]): ResourceLine[] {
  const known = withLineKeys(lines.map(({ key: _, ...line }) => line));
  return lines.map(({ key, ...line }, at) =>
    !key || key === known[at].key || isNewLineKey(key) ? line : { ...line, key },
  );
}

interface Entry {
  op: InventoryEventType;
  qty: number;
  n: string;
  id?: string;
  s?: string;
  t?: string;
  r?: string;
  k?: string;
}

const toEntry = ({ op, qty, assetName, assetId, source, target, reason, key }: ResourceLine): Entry => ({
  op,
  qty,
  n: assetName.trim(),
  ...(assetId && { id: assetId }),
  ...(source && { s: source }),
  ...(target && { t: target }),
  ...(reason && { r: reason }),
  ...(key && { k: key }),
});

/** A ">" in a name must not close the comment; written as a code it reads back unchanged. */
const toSafeJson = (value: unknown): string => JSON.stringify(value).replaceAll('>', '\\u003e');

function parseEntries(content: string): ResourceLine[] {
  try {
    const value = JSON.parse(content);
    const entries: unknown[] = Array.isArray(value) ? value : Array.isArray(value?.lines) ? value.lines : [value];
    return entries.map(toLine).filter(({ qty, assetName }) => qty > 0 && assetName);
  } catch {
    return [];
  }
}

function toLine(entry: unknown): ResourceLine {
  const { op, qty, n, id, s, t, r, k } = (entry ?? {}) as Record<string, unknown>;
  return {
    qty: Number(qty) || 0,
    assetName: textOf(n),
    assetId: textOf(id) || null,
    op: isResourceOp(op) ? op : 'issued',
    source: textOf(s),
    target: textOf(t),
    reason: textOf(r),
    ...(textOf(k) && { key: textOf(k) }),
  };
}

const textOf = (value: unknown): string => (value === null || value === undefined ? '' : String(value).trim());

const plannedLine = (line: Pick<ResourceLine, 'qty' | 'assetName' | 'op'>): ResourceLine => ({
  ...line,
  assetId: null,
  source: '',
  target: '',
  reason: '',
});
