/*
 * Renders the stock as HTML tables, one for each section that has items, then one for items
 * without a section and one for money. Assets are filtered here, so callers pass the whole list
 * with the modifiers. Each group is sorted by unit and name before its rows are made, and the rows
 * rely on that order for their unit headings. Totals are worked out per table, with debts kept
 * apart from money. The column list, the width shares and the cells of a row must agree in number
 * and order.
 */
import { escapeHtml } from '../core/html/escape.ts';
import { dateLocaleFor } from '../core/i18n/language.ts';
import { tx } from '../core/i18n/translate.ts';
import { pacedMap } from '../core/live/pacedMap.ts';
import { excludeDebtAccounts, isDebt, isMoneyAccount } from '../core/money/ledger.ts';
import { groupBy } from '../core/records/groupBy.ts';
import { inSortOrder } from '../core/records/inSortOrder.ts';
import { isPackage } from '../core/text/unitWords.ts';
import { keepFigures } from './export/plainText.ts';
import {
  columnSharesHtml,
  EXTRA_COLUMN_SHARE,
  headerCellsHtml,
  type ReportColumn,
  textCellHtml,
} from './html/pieces.ts';
import { NUMBER_CELL, REPORT_COLORS, TEXT_CELL, WIDE_TABLE_STYLE } from './html/styles.ts';
import { columnLabel } from './modifiers/columns.ts';
import { filterReportAssets } from './modifiers/filter.ts';
import type { ReportModifiers } from './modifiers/modifierRecord.ts';
import {
  compareUnits,
  formatReportQuantity,
  formatUnitTotals,
  totalsByUnit,
  unitOf,
  withPackagesApart,
} from './quantities.ts';
import { listedStockItems, type ReportAsset, type ReportSection } from './warehouseRows.ts';

/** No header and no figure is broken. */
const COLUMN_SHARES = [7, 26, 9, 19, 19, 20];

/**
 * One table to be. The budget flag is kept apart from the name because the name is translated, and
 * the totals need to know whether to look for debts.
 */
interface StockGroup {
  name: string;
  assets: ReportAsset[];
  isBudget: boolean;
}

/** The stock by section, budget items last; each table with its totals. */
export async function stockTablesHtml(
  assets: ReportAsset[],
  sections: ReportSection[],
  modifiers: ReportModifiers,
): Promise<string> {
  const listed = listedStockItems(filterReportAssets(assets, sections, modifiers));
  const groups = groupBySection(listed, sections).filter((group) => group.assets.length > 0);
  const tables: string[] = [];
  // Tables are awaited one after another, which keeps them in the order of the groups.
  for (const group of groups) tables.push(await groupTableHtml(group, modifiers.extraColumns));
  return tables.join('') || `<p style="color:#7a6a5c">${tx('На складе пока пусто.')}</p>`;
}

/** «1. Инструменты» is shown as «Инструменты». */
export const sectionDisplayName = (name: string): string => name.replace(/^\s*\d+\.\s*/, '').trim() || name;

function groupBySection(assets: ReportAsset[], sections: ReportSection[]): StockGroup[] {
  const known = new Set(sections.map(({ id }) => id));
  const placed = groupBy(assets, (asset) => {
    // Money is taken out first, so an account goes to the budget table even when it has a section.
    if (isMoneyAccount(asset)) return 'budget';
    // An item whose section_id matches no given section goes to 'none' and is not lost from the
    // sheet.
    return known.has(asset.section_id ?? '') ? asset.section_id : 'none';
  });
  // The order of this list is the order of the tables. Groups without items come out empty here
  // and are dropped by the caller. The rest is called «Склад» when there are no sections at all,
  // as «Без раздела» would then make no sense.
  return [
    ...inSortOrder(sections).map(({ id, name }) => ({ id, name: sectionDisplayName(name) })),
    { id: 'none', name: sections.length === 0 ? 'Склад' : 'Без раздела' },
    { id: 'budget', name: 'Бюджет' },
  ].map(({ id, name }) => ({ name: tx(name), assets: placed.get(id) ?? [], isBudget: id === 'budget' }));
}

function sortForSheet(assets: ReportAsset[]): ReportAsset[] {
  const { compare } = new Intl.Collator(dateLocaleFor());
  // The unit comes before the name because a unit heading is printed at every change of unit: шт,
  // кг, шт would print «шт» twice. The copy keeps the caller's array in its order.
  return [...assets].sort((a, b) => compareUnits(unitOf(a), unitOf(b)) || compare(a.name, b.name));
}

async function groupTableHtml({ name, assets, isBudget }: StockGroup, extraColumns: string[]): Promise<string> {
  const { ink, wash } = REPORT_COLORS.tableHead;
  // The first six columns match COLUMN_SHARES and the fixed cells of stockRowHtml one to one. A
  // new column needs a change in all three places.
  const columns: ReportColumn[] = [
    { label: tx('№'), numeric: true },
    { label: tx('Наименование ТМЦ / Статья') },
    { label: tx('Ед. изм.') },
    { label: tx('Кол-во'), numeric: true },
    { label: tx('Ответственный') },
    { label: tx('Примечание/Серийный номер') },
    ...extraColumns.map((key) => ({ label: columnLabel(key), key })),
  ];
  const shares = columnSharesHtml([...COLUMN_SHARES, ...extraColumns.map(() => EXTRA_COLUMN_SHARE)]);
  const title =
    `<tr><th colspan="${columns.length}" style="${TEXT_CELL};background:#f0f7f6;color:${REPORT_COLORS.ink};` +
    `font-weight:700;font-size:10.5pt">${escapeHtml(name)}</th></tr>`;
  // The label spans all columns but the last, so the figure stands under the last one, also with
  // extra columns. No totals means an empty foot.
  const foot = totalsOf(assets, isBudget)
    .map(
      (total) =>
        `<tr><td colspan="${columns.length - 1}" style="${TEXT_CELL};font-weight:700">${tx('ИТОГО ПО ВЕДОМОСТИ')}</td>` +
        `<td class="num" style="${NUMBER_CELL};white-space:normal">${escapeHtml(keepFigures(total))}</td></tr>`,
    )
    .join('');
  return (
    `<table style="${WIDE_TABLE_STYLE}">${shares}` +
    `<thead>${title}<tr>${headerCellsHtml(wash, ink, columns)}</tr></thead>` +
    `<tbody>${await stockRowsHtml(sortForSheet(assets), extraColumns, columns.length)}</tbody><tfoot>${foot}</tfoot></table>`
  );
}

/** What is owed is not added to what is owned. */
function totalsOf(assets: ReportAsset[], isBudget: boolean): string[] {
  const debts = isBudget ? assets.filter(isDebt) : [];
  if (debts.length === 0) {
    // When nothing can be summed, no total is printed. Otherwise an item set apart still counts
    // unless its unit is a package.
    const { summed, apart } = withPackagesApart(assets);
    // A sheet of waters has no total. Among other goods pieces are pieces, whatever they hold.
    const counted =
      summed.length > 0 ? assets.filter((asset) => !apart.includes(asset) || !isPackage(unitOf(asset))) : [];
    return counted.length > 0 ? [formatUnitTotals(totalsByUnit(counted))] : [];
  }
  // Accounts of 100 and 50 with a debt of 30 give two rows, 150 of money and 30 of debts, never
  // 120. With debts alone the money row is left out.
  const money = excludeDebtAccounts(assets);
  const owed = formatUnitTotals(totalsByUnit(debts), 'Итого долгов');
  return money.length > 0 ? [formatUnitTotals(totalsByUnit(money), 'Итого денег'), owed] : [owed];
}

/** A table with several units gets a row before each of them. */
async function stockRowsHtml(assets: ReportAsset[], extraColumns: string[], width: number): Promise<string> {
  const severalUnits = new Set(assets.map(unitOf)).size > 1;
  const rows = await pacedMap([...assets.entries()], ([index, asset]) => {
    // Compares with the row before, so the rows must come sorted by unit. With кг, шт, шт the
    // headings stand before the first and the second row, while numbering runs on through 1, 2, 3.
    const unitBegins = severalUnits && (index === 0 || unitOf(asset) !== unitOf(assets[index - 1]));
    return (unitBegins ? unitRowHtml(unitOf(asset), width) : '') + stockRowHtml(asset, index + 1, extraColumns);
  });
  return rows.join('');
}

const unitRowHtml = (unit: string, width: number): string =>
  `<tr><td colspan="${width}" style="${TEXT_CELL};background:#f8fafa;color:#64748b;font-weight:700">` +
  `${escapeHtml(tx(unit))}</td></tr>`;

function stockRowHtml(asset: ReportAsset, number: number, extraColumns: string[]): string {
  const noted = asset.description?.trim() ?? '';
  // The system itself describes accounts and debts, in Russian.
  const description = isMoneyAccount(asset) ? tx(noted) : noted;
  // The cells follow the header's order. Of the extra columns only «комментарий» is filled, with
  // the same description as the note; the others get an empty cell, so that the row stays as wide
  // as the header.
  const cells = [
    `<td class="num" style="${NUMBER_CELL}">${number}</td>`,
    textCellHtml(asset.name || tx('Без названия')),
    textCellHtml(tx(unitOf(asset))),
    `<td class="num" style="${NUMBER_CELL}">${formatReportQuantity(asset.quantity)}</td>`,
    textCellHtml('—'),
    textCellHtml(description || '—'),
    ...extraColumns.map((key) => textCellHtml(key === 'комментарий' ? description : '', key)),
  ];
  return `<tr>${cells.join('')}</tr>`;
}
