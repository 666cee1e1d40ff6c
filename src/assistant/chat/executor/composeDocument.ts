import { tx } from '../../../core/i18n/translate.ts';
import { trimText } from '../../../core/text/normalizeText.ts';
import { currentTime } from '../../../core/time/currentTime.ts';
import { isEmptyReportHtml } from '../../../reports/html/isEmptyReport.ts';
import { reportColumnKeys } from '../../../reports/modifiers/columns.ts';
import { parseReportModifiers } from '../../../reports/modifiers/merge.ts';
import { defaultReportModifiers } from '../../../reports/modifiers/modifierRecord.ts';
import { parseReportPeriod } from '../../../reports/period/parsePeriod.ts';
import { formatPeriodLabel } from '../../../reports/period/periodLabels.ts';
import { isFinanceReportRequest, isStockBalancesRequest } from '../../../reports/requests/documentRequests.ts';
import { isShiftHandoverRequest, isStatementRequest } from '../../../reports/requests/fileRequests.ts';
import { reportFormatFromText } from '../../../reports/requests/reportFormat.ts';
import { isReportEditRequest } from '../../../reports/requests/sheetEditRequests.ts';
import type { ActionPayload } from '../../engine/orchestrator/requestTypes.ts';
import { isReportName } from '../../engine/requests/reportRequest.ts';
import type { ChatSession } from '../chatSession.ts';
import { buildSheet, type SheetRequest } from '../pipeline/buildSheet.ts';
import { joinColumnKeys, type ReportSheetState, withoutExtension } from '../pipeline/reportSheetState.ts';

export interface ComposedDocument {
  sheet: ReportSheetState;
  /** Set for a list of stock balances that was built here: what the message says of it. */
  stockSummary?: string;
}

interface DocumentOrder {
  session: ChatSession;
  payload: ActionPayload;
  text: string;
  /** The sheet that the conversation was about so far. */
  kept: ReportSheetState | null;
  /** What the action itself brings, under the settings of the kept sheet. */
  given: ReportSheetState;
}

const EMPTY_STOCK_MESSAGE = 'На складе пусто — лист остатков собирать не из чего.';
const SHEET_CLASS = /class\s*=\s*(["'])sheet\1/i;

/** What goes into the file: a finished sheet, a report that the user's words ask for, or the assistant's own text. */
export async function composeDocument(
  session: ChatSession,
  payload: ActionPayload,
  text: string,
): Promise<ComposedDocument> {
  const kept = session.memory.sheet;
  const locked = lockedHtml(payload);
  const title = trimText(payload.title) || 'Документ';
  const given = {
    ...kept,
    html: locked || String(payload.content ?? ''),
    title,
    filename: withoutExtension(trimText(payload.filename)),
    format: trimText(payload.format) || 'doc',
    extraColumns: kept?.extraColumns ?? [],
    seedMessage: kept?.seedMessage ?? text,
  };
  // «Правила склада» and «пересчитать кассу» in a text that the assistant has written ask for no report.
  const isWritten = given.html !== '' && !locked && !isReportName(trimText(payload.title) || text);
  const { sheet, stockSummary }: ComposedDocument = isWritten
    ? { sheet: given }
    : await chooseContent({ session, payload, text, kept, given }, locked);

  if (!isWritten && isStockBalancesRequest(text) && isEmptyReportHtml(sheet.html)) throw new Error(EMPTY_STOCK_MESSAGE);
  if (!sheet.html.replace(/<[^>]*>/g, ' ').trim()) {
    throw new Error('Собирать не из чего — за этот период движений нет, или уточни что выгрузить.');
  }
  const extraColumns = joinColumnKeys(sheet.extraColumns, askedColumns(payload), reportColumnKeys(sheet.html));
  return { sheet: { ...sheet, extraColumns }, stockSummary };
}

async function chooseContent(order: DocumentOrder, locked: string): Promise<ComposedDocument> {
  const { text, kept, given } = order;
  const asksStatement = isStatementRequest(text);
  const editsSheet = isReportEditRequest(text) && !asksStatement;
  const editsStock = editsSheet && kept?.kind === 'catalog';

  if (editsStock || isStockBalancesRequest(text)) {
    const earlier = editsStock ? kept : null;
    return isStockSheet(locked) ? finishedStockSheet(order, earlier) : stockSheet(order, earlier);
  }
  if (locked) return { sheet: given };
  if (isFinanceReportRequest(text)) return (await financialReport(order)) ?? { sheet: given };
  if (asksStatement || editsSheet) return (await statement(order, editsSheet)) ?? { sheet: given };
  return { sheet: given };
}

function lockedHtml({ locked_html }: ActionPayload): string {
  const html = String(locked_html ?? '');
  return /<table/i.test(html) || SHEET_CLASS.test(html) ? html : '';
}

const isStockSheet = (html: string): boolean =>
  SHEET_CLASS.test(html) &&
  /наименование/i.test(html) &&
  !/пришло, ушло и остаток|операции и остатки по выбранным разделам/i.test(html);

const askedColumns = ({ extra_columns }: ActionPayload): string[] =>
  Array.isArray(extra_columns) ? extra_columns.map(String) : [];

const wishesOf = ({ text, payload }: DocumentOrder, earlier: ReportSheetState | null) =>
  parseReportModifiers(
    text,
    { ...payload, extra_columns: [...askedColumns(payload), ...(earlier?.extraColumns ?? [])] },
    earlier?.modifiers,
  );

/** The pipeline has built it, and brings the sentence beside it. */
function finishedStockSheet({ text, kept, given }: DocumentOrder, earlier: ReportSheetState | null): ComposedDocument {
  return {
    sheet: {
      ...given,
      kind: 'catalog',
      extraColumns: [],
      period: parseReportPeriod(text, currentTime(), earlier?.period),
      modifiers: kept?.modifiers ?? parseReportModifiers(text),
      handover: false,
      seedMessage: earlier?.seedMessage ?? text,
    },
  };
}

async function stockSheet(order: DocumentOrder, earlier: ReportSheetState | null): Promise<ComposedDocument> {
  const built = await build(order, {
    kind: 'catalog',
    title: earlier ? earlier.title || tx('Остатки склада') : order.given.title,
    period: parseReportPeriod(order.text, currentTime(), earlier?.period),
    modifiers: wishesOf(order, earlier),
  });
  if (!built) throw new Error(EMPTY_STOCK_MESSAGE);
  return { sheet: { ...built.sheet, seedMessage: earlier?.seedMessage ?? order.text }, stockSummary: built.summary };
}

function financialReport(order: DocumentOrder) {
  const period = parseReportPeriod(order.text);
  const title = tx('Финансовый отчёт · {period}', { period: formatPeriodLabel(period) });
  return build(order, { kind: 'financial', title, period, modifiers: defaultReportModifiers() });
}

/** Another sheet than the last one begins without what that was narrowed to. */
function statement(order: DocumentOrder, editsSheet: boolean) {
  const { text, payload, given } = order;
  const kept = editsSheet ? order.kept : null;
  return build(order, {
    kind: 'shift',
    title: given.title,
    period: parseReportPeriod(text, currentTime(), kept?.period),
    modifiers: wishesOf(order, kept),
    handover: isShiftHandoverRequest(text) || payload.handover === true || kept?.handover === true,
    payload,
  });
}

/** Null when the builder has nothing to show; its question fails the action. */
async function build({ session, text, given }: DocumentOrder, request: Omit<SheetRequest, 'message'>) {
  const document = await buildSheet(session, { ...request, message: text });
  if (document?.ask) throw new Error(document.ask.text);
  if (!document?.content) return null;
  const sheet: ReportSheetState = {
    html: document.content,
    title: document.title,
    filename: document.filename || document.title,
    format: /^xlsx?$/i.test(given.format) ? 'xlsx' : reportFormatFromText(text),
    extraColumns: request.modifiers?.extraColumns ?? [],
    kind: request.kind,
    period: request.period,
    modifiers: request.modifiers,
    handover: request.handover ?? false,
    seedMessage: text,
  };
  return { sheet, summary: document.summary ?? '' };
}
