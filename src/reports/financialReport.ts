import { APP_WEB_HOST } from '../core/appIdentity.ts';
import { escapeHtml } from '../core/html/escape.ts';
import { formatDate, MOSCOW_MOMENT } from '../core/i18n/formats.ts';
import { tx } from '../core/i18n/translate.ts';
import { pacedFilter, pacedMap } from '../core/live/pacedMap.ts';
import { getBookCurrency } from '../core/money/bookCurrency.ts';
import { isMoneyUnit } from '../core/money/currencies.ts';
import { formatMoney } from '../core/money/formatMoney.ts';
import { isCashFlowEvent, isDebt, ledgerAmount } from '../core/money/ledger.ts';
import { parseMoneyNote } from '../core/money/moneyNote.ts';
import { roundQuantity } from '../core/text/formatQuantity.ts';
import { periodTest, type ReportPeriod } from '../core/time/moscowDays.ts';
import { absQuantity, eventTypeLabel } from '../core/warehouse/stockVocabulary.ts';
import { bookAmount } from './bookCurrencyFigures.ts';
import {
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
import type { ReportDocument } from './reportDocument.ts';
import { loadReportWarehouse } from './warehouseData.ts';
import { isBudgetName, type ReportAsset, type ReportEvent, type ReportWarehouse, stockAsOf } from './warehouseRows.ts';

export interface FinancialReportRequest {
  workspaceId: string;
  data?: ReportWarehouse;
  /** All time when left out. */
  period?: ReportPeriod;
  title?: string;
}

/** Income, expenses by article, accounts and the journal of a period, in the currency of the workspace's books. */
export async function buildFinancialReport(request: FinancialReportRequest): Promise<ReportDocument> {
  const { workspaceId, period = { from: '', to: '' } } = request;
  const warehouse = request.data ?? (await loadReportWarehouse(workspaceId));
  if (!warehouse) throw new Error(tx('Не удалось загрузить данные отчёта. Попробуйте снова.'));

  const label = formatPeriodLabel(period);
  const title = request.title || tx('Финансовый отчёт · {period}', { period: label });
  const money = (amount: number) => escapeHtml(formatMoney(amount, getBookCurrency(workspaceId)));
  const figures = await readFigures(warehouse, period, workspaceId);
  const { income, expenses, balance } = figures;
  const net = roundQuantity(income - expenses);
  const content = [
    `<div class="sheet" style="${SHEET_STYLE}">`,
    reportMastheadHtml(
      `${tx('Финансовый отчёт & P&L')} · ${escapeHtml(APP_WEB_HOST)}`,
      metaPairHtml(tx('Период отчёта'), label) + metaPairHtml(tx('Сформировано'), reportStamp()),
    ),
    `<h1>${escapeHtml(title)}</h1>`,
    metricsStripHtml([
      { label: tx('Поступления / Доход'), value: `+${formatted(income)}`, colors: REPORT_COLORS.green },
      { label: tx('Операционные расходы'), value: `−${formatted(expenses)}`, colors: REPORT_COLORS.red },
      {
        label: tx('Чистая прибыль / Сальдо'),
        value: net >= 0 ? `+${formatted(net)}` : formatted(net),
        colors: net >= 0 ? REPORT_COLORS.green : REPORT_COLORS.red,
      },
      { label: tx('Остаток по счетам'), value: formatted(balance), colors: REPORT_COLORS.plain },
    ]),
    accountsBoxHtml(figures.accounts, money, Boolean(period.to)),
    articlesBoxHtml(figures.articles, expenses, money, getBookCurrency(workspaceId)),
    await journalBoxHtml(figures.operations, money),
    reportFooterHtml(),
    '</div>',
  ].join('');
  return { title, content, filename: financialFilename(period) };

  function formatted(amount: number): string {
    return formatMoney(amount, getBookCurrency(workspaceId));
  }
}

const financialFilename = ({ from, to }: ReportPeriod): string =>
  `financial_report_${from || 'all'}_${to || 'now'}`.replace(/[^a-zA-Z0-9_-]/g, '_');

interface Operation {
  event: ReportEvent;
  /** Signed, 0 for a transfer between accounts. */
  amount: number;
}

interface Figures {
  accounts: ReportAsset[];
  operations: Operation[];
  /** The largest first. */
  articles: [name: string, amount: number][];
  income: number;
  expenses: number;
  balance: number;
}

/** Every amount here is in the currency of the books. */
async function readFigures(warehouse: ReportWarehouse, period: ReportPeriod, workspaceId: string): Promise<Figures> {
  const items = warehouse.assets.filter((asset) => isMoneyUnit(asset.unit) || isBudgetName(asset.name));
  const debts = new Set(items.filter(isDebt).map(({ id }) => id));
  const accounts = stockAsOf(items, warehouse.events, period.to)
    .filter((asset) => !asset.is_archived && !debts.has(asset.id))
    .map((asset) => ({ ...asset, quantity: bookAmount(asset.quantity, workspaceId) }));

  const ids = new Set(items.map(({ id }) => id));
  const isInPeriod = periodTest(period);
  const events = await pacedFilter(
    warehouse.events,
    (event) => isInPeriod(event.created_at) && isCashFlowEvent(event, ids, debts),
  );
  const operations = await pacedMap(events, (stored) => {
    const event = { ...stored, quantity_change: bookAmount(stored.quantity_change, workspaceId) };
    return { event, amount: ledgerAmount(event) };
  });

  const articles = new Map<string, number>();
  for (const { event, amount } of operations.filter((operation) => operation.amount < 0)) {
    const article = parseMoneyNote(event.note).category || tx('Прочие расходы');
    articles.set(article, (articles.get(article) ?? 0) - amount);
  }
  const sumOf = (amounts: number[]) => roundQuantity(amounts.reduce((sum, amount) => sum + amount, 0));
  return {
    accounts,
    operations,
    articles: [...articles].sort(([, a], [, b]) => b - a),
    income: sumOf(operations.map(({ amount }) => Math.max(0, amount))),
    expenses: sumOf([...articles.values()]),
    balance: sumOf(accounts.map(({ quantity }) => quantity)),
  };
}

type MoneyText = (amount: number) => string;

function accountsBoxHtml(accounts: ReportAsset[], money: MoneyText, pastDay: boolean): string {
  const rows = accounts.map(
    (account) =>
      `<tr><td style="${TEXT_CELL}"><b>${escapeHtml(account.name || tx('Счёт'))}</b></td>` +
      `${textCellHtml(account.description?.trim() || '—')}<td style="${NUMBER_CELL}">${money(account.quantity)}</td></tr>`,
  );
  const columns = [
    { label: tx('Счёт / Касса') },
    { label: tx('Назначение') },
    { label: tx(pastDay ? 'Остаток на конец периода' : 'Текущий остаток'), numeric: true },
  ];
  return boxHtml(tx('1. Кассы и банковские счета'), columns, rows, tx('Нет открытых счетов.'));
}

function articlesBoxHtml(articles: Figures['articles'], expenses: number, money: MoneyText, currency: string): string {
  const rows = articles.map(([article, amount]) => {
    const share = expenses > 0 ? Math.round((amount / expenses) * 100) : 0;
    return (
      `<tr>${textCellHtml(article)}<td style="${NUMBER_CELL}">${money(amount)}</td>` +
      `<td style="${NUMBER_CELL}">${share}%</td></tr>`
    );
  });
  const columns = [
    { label: tx('Статья расходов') },
    { label: `${tx('Сумма')} ${currency}`, numeric: true },
    { label: tx('Доля %'), numeric: true },
  ];
  return boxHtml(tx('2. Распределение расходов по статьям'), columns, rows, tx('За период расходов не зафиксировано.'));
}

async function journalBoxHtml(operations: Operation[], money: MoneyText): Promise<string> {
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
    columns,
    await pacedMap(operations, (operation) => journalRowHtml(operation, money)),
    tx('За период операций не найдено.'),
  );
}

function journalRowHtml({ event, amount }: Operation, money: MoneyText): string {
  const { category, counterparty, comment } = parseMoneyNote(event.note);
  const sign = amount > 0 ? '+' : amount < 0 ? '−' : '';
  const color = amount > 0 ? REPORT_COLORS.incoming.ink : amount < 0 ? REPORT_COLORS.outgoing.ink : REPORT_COLORS.ink;
  const cells = [
    momentCellHtml(event.created_at),
    textCellHtml(event.asset_name || tx('Счёт')),
    textCellHtml(eventTypeLabel(event.event_type)),
    `<td style="${NUMBER_CELL};color:${color}">${sign}${money(absQuantity(event.quantity_change))}</td>`,
    ...[category, counterparty, comment].map((text) => textCellHtml(text || '—')),
  ];
  return `<tr>${cells.join('')}</tr>`;
}

/** Carries the Moscow wall clock, so that a spreadsheet shows it whatever zone it is opened in. */
function momentCellHtml(createdAt: string): string {
  const moment = new Date(createdAt);
  const wallClock = new Date(moment.getTime() + 3 * 3_600_000).toISOString().slice(0, 19);
  const text = formatDate(moment, MOSCOW_MOMENT);
  return `<td data-type="date" data-value="${wallClock}" style="${MUTED_CELL}">${escapeHtml(text)}</td>`;
}

function boxHtml(title: string, columns: ReportColumn[], rows: string[], empty: string): string {
  const { ink, wash } = REPORT_COLORS.tableHead;
  return (
    `<div style="border:1px solid #d1e2df;border-radius:10px;margin:14px 0;overflow-x:auto">` +
    `<div style="background:${wash};color:${ink};font-weight:700;text-transform:uppercase;padding:8px 12px">` +
    `${escapeHtml(title)}</div><table style="${columns.length > 4 ? WIDE_TABLE_STYLE : TABLE_STYLE};margin:0">` +
    `<thead><tr>${headerCellsHtml('#f0f7f6', ink, columns)}</tr></thead>` +
    `<tbody>${rows.join('') || mutedRowHtml(empty, columns.length)}</tbody></table></div>`
  );
}
