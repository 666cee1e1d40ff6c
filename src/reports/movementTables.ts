/*
 * Renders stock movements as HTML tables, one for each group, in the order the groups come in. The
 * head and the row for an empty table are built once and shared by the tables; then each group's
 * events are sorted by time and turned into rows, with names and units looked up in the index.
 * Cells are matched to heads by position alone, so a new fixed column needs its place in the list
 * of columns, in the width shares and in the cells of a row.
 */
import { escapeHtml } from '../core/html/escape.ts';
import { tx } from '../core/i18n/translate.ts';
import { pacedMap } from '../core/live/pacedMap.ts';
import { stripTaskNoteVudo } from '../core/tasks/materials/taskNote.ts';
import { absQuantity, eventTypeLabel } from '../core/warehouse/stockVocabulary.ts';
import {
  columnSharesHtml,
  EXTRA_COLUMN_SHARE,
  headerCellsHtml,
  type ReportColumn,
  textCellHtml,
} from './html/pieces.ts';
import { MUTED_CELL, NUMBER_CELL, REPORT_COLORS, WIDE_TABLE_STYLE } from './html/styles.ts';
import { columnLabel } from './modifiers/columns.ts';
import { formatEventTime } from './period/periodLabels.ts';
import { formatReportQuantity } from './quantities.ts';
import { type AssetIndex, type ReportEvent, reportSignedQuantity } from './warehouseRows.ts';

export interface MovementGroup {
  /** Empty for a report without sections. */
  name: string;
  /**
   * May come in any order, since they are sorted before rendering. An empty list still gives a
   * table, with one muted row.
   */
  events: ReportEvent[];
}

/**
 * Widths of the five fixed columns, in their order. Each extra column adds EXTRA_COLUMN_SHARE at
 * the end, so two extra columns make seven shares for seven heads.
 */
const COLUMN_SHARES = [16, 33, 18, 13, 10];

/** One table a group, oldest movement first. */
export async function movementTablesHtml(
  groups: MovementGroup[],
  index: AssetIndex,
  color: string,
  extraColumns: string[],
): Promise<string> {
  const columns: ReportColumn[] = [
    { label: tx('Время') },
    { label: tx('Наименование') },
    { label: tx('Операция') },
    { label: tx('Кол-во'), numeric: true },
    { label: tx('Ед.') },
    ...extraColumns.map((key) => ({ label: columnLabel(key), key })),
  ];
  const { ink, wash } = REPORT_COLORS.tableHead;
  const shares = columnSharesHtml([...COLUMN_SHARES, ...extraColumns.map(() => EXTRA_COLUMN_SHARE)]);
  const head = `${shares}<thead><tr>${headerCellsHtml(wash, ink, columns)}</tr></thead>`;
  const noMovements = mutedRowHtml(tx('За период движений нет.'), columns.length);
  const tables: string[] = [];
  for (const { name, events } of groups) {
    const rows = await pacedMap(oldestFirst(events), (event) => movementRowHtml(event, index, color, extraColumns));
    // No rows join to an empty string, which is falsy, so the muted row steps in.
    const body = rows.join('') || noMovements;
    tables.push(`${groupTitleHtml(tx(name))}<table style="${WIDE_TABLE_STYLE}">${head}<tbody>${body}</tbody></table>`);
  }
  return tables.join('');
}

function oldestFirst(events: ReportEvent[]): ReportEvent[] {
  // Each time is parsed once, not at every comparison. The first map makes a new array, so the
  // caller's list keeps its order, and movements of the same moment stay as they came because the
  // sort is stable.
  return events
    .map((event) => ({ event, time: Date.parse(event.created_at) }))
    .sort((a, b) => a.time - b.time)
    .map(({ event }) => event);
}

export const mutedRowHtml = (text: string, width: number): string =>
  `<tr><td colspan="${width}" style="${MUTED_CELL}">${escapeHtml(text)}</td></tr>`;

const groupTitleHtml = (name: string): string =>
  name ? `<p style="color:${REPORT_COLORS.ink};font-size:10.5pt;margin:10px 0 0"><b>${escapeHtml(name)}</b></p>` : '';

function movementRowHtml(event: ReportEvent, index: AssetIndex, color: string, extraColumns: string[]): string {
  // The sign alone carries the direction, as the quantity is printed without its own: a signed −3
  // becomes «−» and 3. Zero gets «+».
  const sign = reportSignedQuantity(event.event_type, event.quantity_change) < 0 ? '−' : '+';
  const cells = [
    `<td style="${MUTED_CELL}">${escapeHtml(formatEventTime(event.created_at))}</td>`,
    textCellHtml(index.nameOf(event) || tx('Без названия')),
    textCellHtml(eventTypeLabel(event.event_type) || tx('Операция')),
    `<td style="${NUMBER_CELL};color:${color}">${sign}${formatReportQuantity(absQuantity(event.quantity_change))}</td>`,
    textCellHtml(tx(index.unitOf(event))),
    ...extraColumns.map((key) => textCellHtml(extraColumnText(event, key), key)),
  ];
  return `<tr>${cells.join('')}</tr>`;
}

function extraColumnText(event: ReportEvent, key: string): string {
  // A key that is not known here gives an empty text, not a missing cell, so the row stays as wide
  // as the head.
  if (key === 'комментарий') return stripTaskNoteVudo(event.note);
  // Where a movement has both places, the target is shown.
  return key === 'место' ? event.target_location || event.source_location || '' : '';
}
