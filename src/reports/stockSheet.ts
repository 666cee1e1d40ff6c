/*
 * Builds the printable inventory list as an HTML document with its title, file name and summary.
 * Data passes through a fixed chain: the warehouse is loaded or taken from the request, rolled
 * back to the end of the asked day, put into the book currency, and then narrowed by the
 * modifiers. A question that comes up on the way is returned in place of the sheet. The title, the
 * summary and the tables all depend on the same settled modifiers, so these must be final before
 * any of them is made.
 */
import { escapeHtml } from '../core/html/escape.ts';
import { tx } from '../core/i18n/translate.ts';
import { inSortOrder } from '../core/records/inSortOrder.ts';
import { pluralForm } from '../core/text/plural.ts';
import { type ReportPeriod, toMoscowDate } from '../core/time/moscowDays.ts';
import { isStockItem } from '../core/warehouse/stockItems.ts';
import { assetsInBookCurrency } from './bookCurrencyFigures.ts';
import { metaPairHtml, reportFooterHtml, reportMastheadHtml } from './html/pieces.ts';
import { SHEET_STYLE } from './html/styles.ts';
import { filterReportAssets } from './modifiers/filter.ts';
import { copyModifiers, parseReportModifiers } from './modifiers/merge.ts';
import type { ReportModifiers } from './modifiers/modifierRecord.ts';
import { describeNarrowing, subjectOf } from './modifiers/narrowing.ts';
import { settleShelf } from './modifiers/shelf.ts';
import { parseReportPeriod } from './period/parsePeriod.ts';
import { formatPeriodLabel, reportStamp } from './period/periodLabels.ts';
import { askBack, type ReportDocument, reportFilename } from './reportDocument.ts';
import { sectionDisplayName, stockTablesHtml } from './stockTables.ts';
import { loadReportWarehouse } from './warehouseData.ts';
import {
  itemsOfDay,
  listedStockItems,
  type ReportAsset,
  type ReportSection,
  type ReportWarehouse,
  stockAsOf,
} from './warehouseRows.ts';

export interface StockSheetRequest {
  workspaceId?: string;
  /**
   * A warehouse that the caller has already loaded. It is used as it is, so the loader's check for
   * missing movements does not run.
   */
  data?: ReportWarehouse;
  /** Only its end matters: balances at the end of that day. */
  period?: ReportPeriod;
  /**
   * Read for the period and the modifiers only where the request does not give them itself.
   */
  message?: string;
  modifiers?: ReportModifiers;
  title?: string;
}

/** The inventory list of a workspace; null when there is nothing to list. */
export async function buildStockSheet(request: StockSheetRequest): Promise<ReportDocument | null> {
  const { workspaceId, message = '' } = request;
  const period = request.period ?? parseReportPeriod(message);
  // Only a past day has to be rolled back through later movements. For today, or without an end,
  // this is null, and the loader then asks for no movements, so the sheet also works from a stock
  // without them.
  const movedSince = period.to && period.to < toMoscowDate() ? period.to : null;
  const warehouse = request.data ?? (workspaceId ? await loadReportWarehouse(workspaceId, movedSince) : null);
  if (!warehouse) return null;
  const { sections } = warehouse;
  // Items deleted since that day must be added before the rollback, or they would miss from the
  // past list. An item with 10 now and 60 issued after the day is listed with 70.
  const assets = assetsInBookCurrency(
    stockAsOf(itemsOfDay(warehouse, period.to), warehouse.events, period.to),
    workspaceId,
  );

  // The steps below work on a copy, not on the object that the request holds.
  const modifiers = copyModifiers(request.modifiers ?? parseReportModifiers(message));
  const question = settleShelf(modifiers, { message, workspaceId, sections, assets });
  if (question) return askBack(question);
  const shown = filterReportAssets(assets, sections, modifiers);
  // Checked after narrowing, so a filter that leaves nothing gives null and not an empty sheet. A
  // money account counts even at zero.
  if (listedStockItems(shown).length === 0) return null;

  const title = stockSheetTitle(request.title, modifiers);
  const summary = stockSheetSummary(shown, sections);
  const balances = period.to
    ? tx('Остатки на конец дня {date}', { date: formatPeriodLabel({ from: period.to, to: period.to }) })
    : tx('Остатки на момент формирования');
  const content = [
    `<div class="sheet" style="${SHEET_STYLE}">`,
    reportMastheadHtml(
      tx('Остатки склада & Инвентаризационная опись'),
      metaPairHtml(tx('Сформировано'), reportStamp()),
    ),
    `<h1>${escapeHtml(title)}</h1>`,
    `<p data-catalog-summary="${escapeHtml(summary)}">${escapeHtml(summary)}.</p>`,
    `<p>${escapeHtml(balances)}</p>`,
    await stockTablesHtml(assets, sections, modifiers),
    reportFooterHtml(),
    '</div>',
  ].join('');
  const filename = reportFilename(title, tx('Остатки склада'));
  return { title, content, filename, summary, narrowedTo: describeNarrowing(modifiers, sections) };
}

function stockSheetTitle(wanted: string | undefined, modifiers: ReportModifiers): string {
  const filter = subjectOf(modifiers);
  // A filter names the sheet and overrides the wanted title: «1. Инструменты» without «дрель»
  // becomes «Остатки · Инструменты · без дрель». A wanted title that says merely «документ» is
  // dropped further down.
  if (filter) {
    const without = modifiers.excludeTokens.join(', ');
    return `${tx('Остатки')} · ${sectionDisplayName(filter)}${without ? tx(' · без {list}', { list: without }) : ''}`;
  }
  const title = wanted?.trim() ?? '';
  return title && !/^(документ|document)$/i.test(title) ? title : tx('Остатки склада');
}

/** «21 позиция · Инструменты, Расходники, Бюджет»: accounts are no items of the stock. */
function stockSheetSummary(assets: ReportAsset[], sections: ReportSection[]): string {
  const listed = listedStockItems(assets);
  const goods = listed.filter(isStockItem);
  // Only sections that hold goods are named. Goods outside every section still add to the count,
  // and with accounts alone the count is false and falls out, which leaves «Бюджет».
  const names = inSortOrder(sections)
    .filter(({ id }) => goods.some((asset) => asset.section_id === id))
    .map(({ name }) => tx(sectionDisplayName(name)));
  if (goods.length < listed.length) names.push(tx('Бюджет'));
  const count = goods.length > 0 && `${goods.length} ${pluralForm(goods.length, 'позиция', 'позиции', 'позиций')}`;
  return [count, names.join(', ')].filter(Boolean).join(' · ');
}
