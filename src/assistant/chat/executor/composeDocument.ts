import { tx } from '../../../core/i18n/translate.ts';
import { normalizeNameKey, trimText } from '../../../core/text/normalizeText.ts';
import { russian, says } from '../../../core/text/russianPattern.ts';
import { currentTime } from '../../../core/time/currentTime.ts';
import { type ReportPeriod, toMoscowDate } from '../../../core/time/moscowDays.ts';
import { isEmptyReportHtml } from '../../../reports/html/isEmptyReport.ts';
import { reportColumnKeys } from '../../../reports/modifiers/columns.ts';
import { parseReportModifiers } from '../../../reports/modifiers/merge.ts';
import { defaultReportModifiers } from '../../../reports/modifiers/modifierRecord.ts';
import { parseReportPeriod } from '../../../reports/period/parsePeriod.ts';
import { formatPeriodLabel } from '../../../reports/period/periodLabels.ts';
import { isFinanceReportRequest, isStockBalancesRequest } from '../../../reports/requests/documentRequests.ts';
import { isShiftHandoverRequest, isStatementRequest } from '../../../reports/requests/fileRequests.ts';
import { leftOutIn, saidAsWithout } from '../../../reports/requests/filterWords.ts';
import { reportFormatFromText } from '../../../reports/requests/reportFormat.ts';
import {
  isOtherFormatRequest,
  isReportEditRequest,
  namesOwnReport,
} from '../../../reports/requests/sheetEditRequests.ts';
import type { ReportName } from '../../engine/actions/table/documentActions.ts';
import type { ActionPayload } from '../../engine/orchestrator/requestTypes.ts';
import { daysAsked, isReportName } from '../../engine/requests/reportRequest.ts';
import type { ChatSession } from '../chatSession.ts';
import { buildSheet, type SheetRequest } from '../pipeline/buildSheet.ts';
import { isOtherPeriod } from '../pipeline/followUpQuestions.ts';
import {
  currentReportSheet,
  joinColumnKeys,
  type ReportSheetState,
  SHEET_CLASS,
  withoutExtension,
} from '../pipeline/reportSheetState.ts';
import { leaveOut } from '../pipeline/unknownWords.ts';

export interface ComposedDocument {
  sheet: ReportSheetState;
  /** Set for a list of stock balances that was built here: what the message says of it. */
  stockSummary?: string;
  /** What a sheet that was built here does not take into account. */
  unread?: readonly string[];
}

interface DocumentOrder {
  session: ChatSession;
  payload: ActionPayload;
  /** The user's message. */
  asked: string;
  /** What of it narrows the document. */
  text: string;
  /** The sheet that the conversation was about so far. */
  kept: ReportSheetState | null;
  /** What the action itself brings, under the settings of the kept sheet. */
  given: ReportSheetState;
}

const EMPTY_STOCK_MESSAGE = 'На складе пусто — лист остатков собирать не из чего.';

/** What goes into the file: a finished sheet, a report that is built from the records, or the assistant's own text. */
export async function composeDocument(
  session: ChatSession,
  payload: ActionPayload,
  text: string,
): Promise<ComposedDocument> {
  const kept = currentReportSheet(session.memory, session.thread.messages);
  const locked = lockedHtml(payload);
  const title = trimText(payload.title) || 'Документ';
  const content = String(payload.content ?? '');
  // «А теперь в pdf»: the same letter once more.
  const isAgain = !content && !locked && kept && !kept.kind && normalizeNameKey(kept.title) === normalizeNameKey(title);
  const written = {
    html: isAgain ? kept.html : content,
    title,
    filename: withoutExtension(trimText(payload.filename)),
    format: trimText(payload.format) || 'doc',
    extraColumns: [],
    seedMessage: text,
  };
  // «Правила склада» and «пересчитать кассу» in a text that the assistant has written ask for no report.
  const isWritten = written.html !== '' && !locked && !payload.report && !isReportName(trimText(payload.title) || text);
  const given = {
    ...kept,
    ...written,
    html: locked || content,
    extraColumns: kept?.extraColumns ?? [],
    seedMessage: kept?.seedMessage ?? text,
  };
  const { sheet, stockSummary, unread }: ComposedDocument = isWritten
    ? { sheet: written }
    : await chooseContent({ session, payload, asked: text, text: wishOf(payload, text), kept, given }, locked);

  if (stockSummary !== undefined && isEmptyReportHtml(sheet.html)) throw new Error(EMPTY_STOCK_MESSAGE);
  if (!sheet.html.replace(/<[^>]*>/g, ' ').trim()) {
    throw new Error('Собирать не из чего — за этот период движений нет, или уточни что выгрузить.');
  }
  const extraColumns = joinColumnKeys(sheet.extraColumns, askedColumns(payload), reportColumnKeys(sheet.html));
  return { sheet: { ...sheet, extraColumns }, stockSummary, unread };
}

async function chooseContent(order: DocumentOrder, locked: string): Promise<ComposedDocument> {
  const { text, kept, given } = order;
  // The pipeline has built it, and brings the sentence beside it.
  if (locked) return { sheet: given };
  if (kept && isInOtherFormat(order)) return { sheet: { ...kept, format: trimText(order.payload.format) } };
  const isNew = reportOf({}, order.asked) !== null;
  const editsSheet = !isNew && isReportEditRequest(text) && !isStatementRequest(text);
  const editsStock = editsSheet && kept?.kind === 'catalog';
  const report = reportOf(order.payload, text);
  if (editsStock || report === 'stock') return stockSheet(order, editsStock ? kept : null);
  if (report === 'money') return (await financialReport(order)) ?? { sheet: given };
  if (report || editsSheet) return (await statement(order, editsSheet)) ?? { sheet: given };
  return { sheet: given };
}

const THE_SAME = russian`\<(?:это|этот|его|ее|их|то же|тот же|ту же|так же)\>`;

/** «В ворде», «это же Ларисе в excel»: the last sheet, with all that it was narrowed to. */
const isInOtherFormat = ({ payload: { format, content, from, to, only }, asked, kept }: DocumentOrder): boolean =>
  Boolean(kept?.kind && format) &&
  ![content, from, to, only].some(Boolean) &&
  (isOtherFormatRequest(asked) || (says(asked, THE_SAME) && !namesOwnReport(asked) && !isReportEditRequest(asked)));

/**
 * What narrows a report: what the action says of it, and what the person wants left out, for which an action has no field;
 * else the request, unless only the title speaks of a report.
 */
function wishOf({ report, only, title, content }: ActionPayload, asked: string): string {
  const text = saidAsWithout(asked);
  const isNew = reportOf({}, text) !== null;
  const isWish = !isNew && isReportEditRequest(text);
  const isNamed = !isNew && !isWish && !content && isReportName(trimText(title));
  if (!report && !isNamed) return text;
  const subject = report ? only && `только ${only}` : title;
  return [subject, isWish ? text : leftOutIn(text)].filter(Boolean).join(', ');
}

/** The report that an action orders, that its request asks for, or that the title of an empty file names. */
function reportOf({ report, handover, title, content }: ActionPayload, text: string): ReportName | null {
  if (report) return report as ReportName;
  if (isStockBalancesRequest(text)) return 'stock';
  if (isFinanceReportRequest(text)) return 'money';
  if (isStatementRequest(text)) return 'movements';
  if (handover) return 'shift';
  if (content || !isReportName(trimText(title))) return null;
  return says(title, STOCK_TITLE) ? 'stock' : says(title, MONEY_TITLE) ? 'money' : 'movements';
}

const STOCK_TITLE = russian`остат|инвентар|ведомост`;
const MONEY_TITLE = russian`финанс|деньг|денег|денеж|касс|доход|расход|прибыл`;

function lockedHtml({ locked_html }: ActionPayload): string {
  const html = String(locked_html ?? '');
  return /<table/i.test(html) || SHEET_CLASS.test(html) ? html : '';
}

const askedColumns = ({ extra_columns }: ActionPayload): string[] =>
  Array.isArray(extra_columns) ? extra_columns.map(String) : [];

const wishesOf = ({ text, payload }: DocumentOrder, earlier: ReportSheetState | null) =>
  parseReportModifiers(
    text,
    { ...payload, extra_columns: [...askedColumns(payload), ...(earlier?.extraColumns ?? [])] },
    earlier?.modifiers,
  );

async function stockSheet(order: DocumentOrder, earlier: ReportSheetState | null): Promise<ComposedDocument> {
  const built = await build(order, (known) => ({
    kind: 'catalog',
    title: earlier ? earlier.title || tx('Остатки склада') : order.given.title,
    period: periodOf(order, earlier?.period),
    modifiers: wishesOf(known, earlier),
  }));
  if (!built) throw new Error(EMPTY_STOCK_MESSAGE);
  const { sheet, summary, unread } = built;
  return { sheet: { ...sheet, seedMessage: earlier?.seedMessage ?? order.text }, stockSummary: summary, unread };
}

function financialReport(order: DocumentOrder) {
  const period = periodOf(order);
  const title = tx('Финансовый отчёт · {period}', { period: formatPeriodLabel(period) });
  return build(order, () => ({ kind: 'financial', title, period, modifiers: defaultReportModifiers() }));
}

/** «За сегодня» is the day of the message, though its answer came, or was confirmed, after midnight. */
function askedAt({ session, asked }: DocumentOrder): Date {
  const message = session.thread.messages.findLast(({ role, content }) => role === 'user' && content.trim() === asked);
  return message ? new Date(message.created_at) : currentTime();
}

/** The days that the action names, else those of the request. */
function periodOf(order: DocumentOrder, previous?: ReportPeriod): ReportPeriod {
  const { asked, text, payload } = order;
  const [from, to] = [payload.from, payload.to].map((bound) => (bound ? toMoscowDate(String(bound)) : ''));
  if (from || to) return { from, to };
  // Balances are those of today: a day beside them may be that of the next delivery.
  const isOfDays = payload.report !== 'stock' && (payload.report || isOtherPeriod(asked));
  const said = isOfDays ? daysAsked(asked, askedAt(order)) : null;
  return said ?? parseReportPeriod(text, askedAt(order), previous);
}

/** Another sheet than the last one begins without what that was narrowed to, and «теперь за неделю» means the last one. */
function statement(order: DocumentOrder, editsSheet: boolean) {
  const { text, payload, given } = order;
  const kept = editsSheet || isOtherPeriod(order.asked) ? order.kept : null;
  return build(order, (known) => ({
    kind: 'shift',
    title: given.title,
    period: periodOf(order, kept?.period),
    modifiers: wishesOf(known, kept),
    handover: [isShiftHandoverRequest(text), payload.handover, payload.report === 'shift', kept?.handover].includes(
      true,
    ),
    payload,
  }));
}

type RequestOf = (order: DocumentOrder) => Omit<SheetRequest, 'message'>;

/** Null when the builder has nothing to show; its question fails the action. */
async function build(order: DocumentOrder, requestOf: RequestOf, unread: readonly string[] = []) {
  const { session, text, payload } = order;
  const request = requestOf(order);
  const document = await buildSheet(session, { ...request, message: text });
  const known = leaveOut(text, document?.ask?.wordNotFound);
  if (known) return build({ ...order, text: known.rest }, requestOf, [...unread, ...known.words]);
  if (document?.ask) throw new Error(document.ask.text);
  if (!document?.content) return null;
  const sheet: ReportSheetState = {
    html: document.content,
    title: document.title,
    filename: document.filename || document.title,
    format: trimText(payload.format) || reportFormatFromText(text),
    extraColumns: request.modifiers?.extraColumns ?? [],
    kind: request.kind,
    period: request.period,
    modifiers: request.modifiers,
    handover: request.handover ?? false,
    unread,
    seedMessage: text,
  };
  return { sheet, summary: document.summary ?? '', unread };
}
