/*
 * Builds the HTML of a financial report for a period: headline metrics, account balances, expenses
 * by article and a journal of operations. The entry function takes the warehouse from the request
 * or loads it, has the cash book turned into figures, and hands these to the box builders, whose
 * tables are joined into one sheet. Two kinds of amount travel side by side: totals and article
 * sums are already in the book currency and are merely formatted, while account balances and
 * journal quantities are in roubles and are converted as they are printed. Passing a total through
 * the rouble path would convert it twice.
 */
import { APP_WEB_HOST } from '../core/appIdentity.ts';
import { escapeHtml } from '../core/html/escape.ts';
import { formatDate, MOSCOW_MOMENT } from '../core/i18n/formats.ts';
import { tx } from '../core/i18n/translate.ts';
import { pacedMap } from '../core/live/pacedMap.ts';
import { getBookCurrency, shownAmount } from '../core/money/bookCurrency.ts';
import { readCashBook } from '../core/money/cashBook.ts';
import type { BookCurrency } from '../core/money/currencies.ts';
import { formatMoney } from '../core/money/formatMoney.ts';
import { isTransferEvent, ledgerAmount } from '../core/money/ledger.ts';
import { parseMoneyNote } from '../core/money/moneyNote.ts';
import { moneyComment } from '../core/money/moneyNoteText.ts';
import { type ExpenseShare, sumBalances, sumOperations } from '../core/money/moneyTotals.ts';
import type { ReportPeriod } from '../core/time/moscowDays.ts';
import { absQuantity, eventTypeLabel } from '../core/warehouse/stockVocabulary.ts';
import {
  columnSharesHtml,
  headerCellsHtml,
  metaPairHtml,
  metricsStripHtml,
  type ReportColumn,
  reportFooterHtml,
  reportMastheadHtml,
  textCellHtml,
} from './html/pieces.ts';
import {
  MUTED_CELL,
  NUMBER_CELL,
  REPORT_COLORS,
  SHEET_STYLE,
  TABLE_STYLE,
  TEXT_CELL,
  WIDE_TABLE_STYLE,
} from './html/styles.ts';
import { mutedRowHtml } from './movementTables.ts';
import { formatPeriodLabel, reportStamp } from './period/periodLabels.ts';
import { withSign } from './quantities.ts';
import type { ReportDocument } from './reportDocument.ts';
import { loadReportWarehouse } from './warehouseData.ts';
import { itemsOfDay, type ReportAsset, type ReportEvent, type ReportWarehouse, stockAsOf } from './warehouseRows.ts';

export interface FinancialReportRequest {
  /**
   * Needed even when `data` is given, because the book currency is looked up by it.
   */
  workspaceId: string;
  /**
   * A warehouse that the caller already holds; with it nothing is loaded here.
   */
  data?: ReportWarehouse;
  /** All time when left out. */
  period?: ReportPeriod;
  /**
   * Replaces the whole default heading, period label included; an empty string counts as left out.
   */
  title?: string;
}

/** Income, expenses by article, accounts and the journal of a period, in the currency of the workspace's books. */
export async function buildFinancialReport(request: FinancialReportRequest): Promise<ReportDocument> {
  // An empty bound means an open end: no `from` reaches back to the beginning, no `to` runs up to
  // now.
  const { workspaceId, period = { from: '', to: '' } } = request;
  const warehouse = request.data ?? (await loadReportWarehouse(workspaceId, period.from));
  // Stops here, since a sheet full of zeros could be taken for a real result.
  if (!warehouse) throw new Error(tx('Не удалось загрузить данные отчёта. Попробуйте снова.'));

  const label = formatPeriodLabel(period);
  const title = request.title || tx('Финансовый отчёт · {period}', { period: label });
  const currency = getBookCurrency(workspaceId);
  // Leaves its text unescaped because the metrics strip escapes values itself; the articles box
  // likewise escapes its own amounts.
  const formatted = (amount: number) => formatMoney(amount, currency);
  // Converts from roubles first and escapes last, so its result goes straight into a table cell.
  const money = (roubles: number) => escapeHtml(formatted(shownAmount(roubles, currency)));
  const figures = await readFigures(warehouse, period, currency);
  // The sign of the net result is passed apart from its digits: a net of −500 is given as «−» and
  // a formatted 500, so the minus is not printed twice. A net of zero keeps the green colours.
  const { totalIncome: income, totalExpense: expenses, netProfit: net, balance } = figures;
  const content = [
    `<div class="sheet" style="${SHEET_STYLE}">`,
    reportMastheadHtml(
      `${tx('Финансовый отчёт & P&L')} · ${escapeHtml(APP_WEB_HOST)}`,
      metaPairHtml(tx('Период отчёта'), label) + metaPairHtml(tx('Сформировано'), reportStamp()),
    ),
    `<h1>${escapeHtml(title)}</h1>`,
    metricsStripHtml([
      {
        label: tx('Поступления / Доход'),
        value: withSign('+', income, formatted(income)),
        colors: REPORT_COLORS.green,
      },
      {
        label: tx('Операционные расходы'),
        value: withSign('−', expenses, formatted(expenses)),
        colors: REPORT_COLORS.red,
      },
      {
        label: tx('Чистая прибыль / Сальдо'),
        value: withSign(net > 0 ? '+' : '−', net, formatted(Math.abs(net))),
        colors: net >= 0 ? REPORT_COLORS.green : REPORT_COLORS.red,
      },
      { label: tx('Остаток по счетам'), value: formatted(balance), colors: REPORT_COLORS.plain },
    ]),
    accountsBoxHtml(figures.accounts, money, Boolean(period.to)),
    articlesBoxHtml(figures.categoryBreakdown, currency),
    await journalBoxHtml(figures.operations, money),
    reportFooterHtml(),
    '</div>',
  ].join('');
  // The title is returned as plain text; it was escaped just for its place inside the content.
  return { title, content, filename: financialFilename(period) };
}

/**
 * An open period gives `financial_report_all_now`. Anything but Latin letters, digits, the hyphen
 * and the underscore becomes an underscore.
 */
const financialFilename = ({ from, to }: ReportPeriod): string =>
  `financial_report_${from || 'all'}_${to || 'now'}`.replace(/[^a-zA-Z0-9_-]/g, '_');

/** Every amount here is in the currency of the books. */
async function readFigures(warehouse: ReportWarehouse, period: ReportPeriod, currency: BookCurrency) {
  // The spread keeps the rest of the warehouse and replaces the assets with those of the period's
  // last day, leaving the caller's object unchanged.
  const book = await readCashBook({ ...warehouse, assets: itemsOfDay(warehouse, period.to) }, period);
  // The balance below is summed from these same accounts, so the headline figure and the accounts
  // table speak of the same day.
  const accounts = stockAsOf(book.accounts, warehouse.events, period.to);
  return {
    ...(await sumOperations(book.operations, currency)),
    operations: book.operations,
    accounts,
    balance: sumBalances(accounts, currency),
  };
}

/**
 * Takes roubles and returns text already escaped for HTML; the row builders insert it as it is,
 * and escaping it again would show entities to the reader.
 */
type MoneyText = (roubles: number) => string;

/**
 * `pastDay` changes nothing but the heading of the last column; the quantities were already
 * settled for the right day when the figures were read.
 */
function accountsBoxHtml(accounts: ReportAsset[], money: MoneyText, pastDay: boolean): string {
  const rows = accounts.map(
    (account) =>
      `<tr><td style="${TEXT_CELL}"><b>${escapeHtml(account.name || tx('Счёт'))}</b></td>` +
      `${textCellHtml(tx(account.description?.trim()) || '—')}<td style="${NUMBER_CELL}">${money(account.quantity)}</td></tr>`,
  );
  const columns = [
    { label: tx('Счёт / Касса') },
    { label: tx('Назначение') },
    { label: tx(pastDay ? 'Остаток на конец периода' : 'Текущий остаток'), numeric: true },
  ];
  return boxHtml(tx('1. Кассы и банковские счета'), [38, 24, 38], columns, rows, tx('Нет открытых счетов.'));
}

/**
 * Amounts come in the book currency, hence plain formatting with no conversion. A share is printed
 * with its percent sign, which the spreadsheet export turns into a fraction: «15%» becomes 0.15
 * with a percent format.
 */
function articlesBoxHtml(articles: ExpenseShare[], currency: BookCurrency): string {
  const rows = articles.map(
    ({ name, amount, percent }) =>
      `<tr>${textCellHtml(tx(name))}<td style="${NUMBER_CELL}">${escapeHtml(formatMoney(amount, currency))}</td>` +
      `<td style="${NUMBER_CELL}">${percent}%</td></tr>`,
  );
  const columns = [
    { label: tx('Статья расходов') },
    { label: `${tx('Сумма')} ${currency}`, numeric: true },
    { label: tx('Доля %'), numeric: true },
  ];
  const empty = tx('За период расходов не зафиксировано.');
  return boxHtml(tx('2. Распределение расходов по статьям'), [42, 38, 20], columns, rows, empty);
}

/**
 * The seven headings must keep the order in which `journalRowHtml` writes its cells, and the seven
 * widths follow the same order. Having more than four columns also gives this table the wide
 * style, which scrolls on a narrow screen.
 */
async function journalBoxHtml(operations: ReportEvent[], money: MoneyText): Promise<string> {
  const columns = [
    { label: tx('Дата/Время') },
    { label: tx('Счёт') },
    { label: tx('Тип') },
    { label: tx('Сумма'), numeric: true },
    { label: tx('Статья') },
    { label: tx('Контрагент') },
    { label: tx('Комментарий') },
  ];
  return boxHtml(
    tx('3. Журнал финансовых операций'),
    [14, 16, 11, 21, 12, 13, 13],
    columns,
    await pacedMap(operations, (operation) => journalRowHtml(operation, money)),
    tx('За период операций не найдено.'),
  );
}

function journalRowHtml(event: ReportEvent, money: MoneyText): string {
  // Direction and size come from different places: the ledger amount decides sign and ink, the
  // absolute quantity supplies the digits. For −1500 in both, the cell reads «−» followed by the
  // converted 1500. Zero gets no sign and the neutral ink.
  const amount = ledgerAmount(event);
  const { category, counterparty } = parseMoneyNote(event.note);
  const sign = amount > 0 ? '+' : amount < 0 ? '−' : '';
  const color = amount > 0 ? REPORT_COLORS.incoming.ink : amount < 0 ? REPORT_COLORS.outgoing.ink : REPORT_COLORS.ink;
  // The last three texts share one fallback, a dash. The category goes through the dictionary,
  // while the counterparty is printed as it was entered.
  const cells = [
    momentCellHtml(event.created_at),
    textCellHtml(event.asset_name || tx('Счёт')),
    textCellHtml(operationTypeLabel(event)),
    `<td style="${NUMBER_CELL};color:${color}">${sign}${money(absQuantity(event.quantity_change))}</td>`,
    ...[tx(category), counterparty, moneyComment(event)].map((text) => textCellHtml(text || '—')),
  ];
  return `<tr>${cells.join('')}</tr>`;
}

/** Each side of a transfer is stored as an income or an expense, which it is not. */
function operationTypeLabel(event: ReportEvent): string {
  // Must come before the checks of the type, or the two sides of a transfer would be labelled as
  // income and expense.
  if (isTransferEvent(event)) return tx('Перевод');
  const { event_type: type } = event;
  if (type === 'received') return tx('Приход', { context: 'money' });
  return type === 'consumed' ? tx('Расход', { context: 'money' }) : eventTypeLabel(type);
}

/** Carries the Moscow wall clock, so that a spreadsheet shows it whatever zone it is opened in. */
function momentCellHtml(createdAt: string): string {
  const moment = new Date(createdAt);
  // Shifts the moment by three hours and prints it as UTC, then cuts off the milliseconds and the
  // «Z». A record made at 22:30 UTC thus carries 01:30:00 of the next day, in the shape the
  // export's date pattern accepts. The input must be a readable date, because `toISOString` throws
  // on an invalid one.
  const wallClock = new Date(moment.getTime() + 3 * 3_600_000).toISOString().slice(0, 19);
  const text = formatDate(moment, MOSCOW_MOMENT);
  return `<td data-type="date" data-value="${wallClock}" style="${MUTED_CELL}">${escapeHtml(text)}</td>`;
}

/**
 * `rows` are finished HTML and are inserted as they stand, so their builders must escape the data;
 * title and headings are escaped on the way. `shares` needs one number per column. With no rows, a
 * single muted row carries the `empty` text across the full width. The bold capitals of the title
 * are also a signal: the export recognises a section by them.
 */
function boxHtml(title: string, shares: number[], columns: ReportColumn[], rows: string[], empty: string): string {
  const { ink, wash } = REPORT_COLORS.tableHead;
  return (
    `<div style="border:1px solid #d1e2df;border-radius:10px;margin:14px 0;overflow-x:auto">` +
    `<div style="background:${wash};color:${ink};font-weight:700;text-transform:uppercase;padding:8px 12px">` +
    `${escapeHtml(title)}</div><table style="${columns.length > 4 ? WIDE_TABLE_STYLE : TABLE_STYLE};margin:0">` +
    `${columnSharesHtml(shares)}<thead><tr>${headerCellsHtml('#f0f7f6', ink, columns)}</tr></thead>` +
    `<tbody>${rows.join('') || mutedRowHtml(empty, columns.length)}</tbody></table></div>`
  );
}
