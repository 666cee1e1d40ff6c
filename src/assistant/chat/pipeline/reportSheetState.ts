import type { FileAttachment } from '../../../core/files/fileAttachment.ts';
import { russian } from '../../../core/text/russianPattern.ts';
import type { ReportPeriod } from '../../../core/time/moscowDays.ts';
import { reportColumnKeys } from '../../../reports/modifiers/columns.ts';
import type { ReportModifiers } from '../../../reports/modifiers/modifierRecord.ts';
import { parseReportPeriod } from '../../../reports/period/parsePeriod.ts';
import type { AssistantMessage } from '../../engine/actions/chatRecords.ts';

/** A statement or handover, the stock balances, or the financial report. */
export type SheetKind = 'shift' | 'catalog' | 'financial';

/**
 * The file that the conversation is about. One that was found in an old message knows nothing of how it was built, and a
 * text that the assistant has written is of no kind.
 */
export interface ReportSheetState {
  html: string;
  title: string;
  /** Without the extension. */
  filename: string;
  format: string;
  extraColumns: string[];
  kind?: SheetKind;
  period?: ReportPeriod;
  modifiers?: ReportModifiers;
  handover?: boolean;
  /** Everything was asked for, however the analytics screen is arranged. */
  ignoresLayout?: boolean;
  /** What was asked for and isn't in it. */
  unread?: readonly string[];
  /** The user's text that first produced the sheet. */
  seedMessage?: string;
}

export interface DeliveredFile {
  title: string;
  attachment: FileAttachment;
}

/** «Акт 12.05» has none. */
export const withoutExtension = (name: string): string => name.replace(/\.[a-z][a-z\d]{1,7}$/i, '');

/** Of the reports that are built from the records. A table may as well be the language model's own. */
export const SHEET_CLASS = /class\s*=\s*(["'])sheet\1/i;

export const holdsTable = (text: string | null | undefined): boolean => /<table/i.test(text ?? '');

/** Every load of the thread brings the texts of its files, and the backend takes no message of several megabytes. */
const KEPT_WHOLE_MAX = 200_000;
const PREVIEW_MAX_LENGTH = 60_000;
const CUT_MARK = '<!--cut-->';

/** A preview of thousands of rows would hold the page for seconds; the file has them all. */
export function sheetBeginning(html: string): string {
  if (html.length <= PREVIEW_MAX_LENGTH) return html;
  const end = html.lastIndexOf('<tr', PREVIEW_MAX_LENGTH);
  return html.slice(0, end > 0 ? end : PREVIEW_MAX_LENGTH);
}

/** The sheet as its message keeps it, with what it was built from: the next wish after a reload changes the same sheet. */
export function sheetForThread({ html, title, filename, format, extraColumns, ...order }: ReportSheetState): string {
  const mark = order.kind ? `<!--${JSON.stringify(order).replaceAll('>', '\\u003e')}-->` : '';
  return mark + (html.length > KEPT_WHOLE_MAX ? sheetBeginning(html) + CUT_MARK : html);
}

const ORDER = /^<!--(?<order>\{[^>]*\})-->/;

/** Column keys in their plain form, each once, in the order in which they were first asked for. */
export function joinColumnKeys(...lists: (readonly string[] | undefined)[]): string[] {
  const keys = lists.flatMap((list) => list ?? []).map((key) => key.trim().toLowerCase().replaceAll('ё', 'е'));
  return [...new Set(keys)].filter(Boolean);
}

/** The kept sheet; after a reload, the one that the newest delivered file holds. */
export function currentReportSheet(
  memory: { sheet: ReportSheetState | null },
  messages: readonly AssistantMessage[],
): ReportSheetState | null {
  memory.sheet ??= sheetInMessages(messages);
  return memory.sheet;
}

function sheetInMessages(messages: readonly AssistantMessage[]): ReportSheetState | null {
  const file = messages
    .flatMap(({ role, attachments }) => (role === 'assistant' && attachments) || [])
    .findLast(({ text }) => text?.trim());
  // A new file made from a beginning would lack the rest without a sign.
  if (!file?.text || file.text.endsWith(CUT_MARK)) return null;
  const name = withoutExtension(file.name);
  const format = file.name.split('.').at(-1) ?? '';
  if (!holdsTable(file.text)) return { html: file.text, title: name, filename: name, format, extraColumns: [] };
  return {
    html: file.text.replace(ORDER, ''),
    title: name || 'Сводка склада',
    filename: name || 'svodka-sklada',
    format: /\.pdf$/i.test(file.name) ? 'pdf' : 'xlsx',
    extraColumns: reportColumnKeys(file.text),
    kind: /остатки склада/i.test(file.text) && !/пришло/i.test(file.text) ? 'catalog' : 'shift',
    period: periodIn(file.text),
    ...JSON.parse(file.text.match(ORDER)?.groups?.order ?? '{}'),
  };
}

/** In messages that do not tell what their sheet was built from. */
const PERIOD_IN_HEAD = russian`Период (?:уч|отч)ета</div><div>(?<period>[^<]{3,80})<`;

/** A wish about the sheet of December must not make it today's. */
function periodIn(html: string): ReportPeriod | undefined {
  const period = html.match(PERIOD_IN_HEAD)?.groups?.period;
  return period ? parseReportPeriod(period) : undefined;
}
