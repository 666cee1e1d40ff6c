import { reportColumnKeys } from '../../../reports/modifiers/columns.ts';
import type { ReportDocument } from '../../../reports/reportDocument.ts';
import { reportFormatFromText } from '../../../reports/requests/reportFormat.ts';
import { besideUnread } from '../../../reports/requests/unreadWords.ts';
import { checkActionAllowed } from '../../engine/actions/gate.ts';
import { buildSheet, type SheetRequest } from './buildSheet.ts';
import { joinColumnKeys, type ReportSheetState } from './reportSheetState.ts';
import { type LocalReply, type Turn, workingText } from './turn.ts';

interface SheetOrder {
  request: SheetRequest;
  /** What a rebuilt sheet takes over from the last one. */
  kept?: Partial<ReportSheetState>;
  /** The reply when there is nothing to show. */
  empty: string;
  /** The text beside the file. */
  ready: (document: ReportDocument) => string;
}

export async function buildAndDeliver(turn: Turn, { request, kept, empty, ready }: SheetOrder): Promise<LocalReply> {
  const refusal = checkActionAllowed({ type: 'GENERATE_DOCUMENT', payload: {} }, turn.session.gate);
  if (refusal?.user_message) return { text: refusal.user_message };
  const document = await buildSheet(turn.session, request);
  if (!document || document.ask) return document?.ask ?? { text: empty };

  const { kind, period, modifiers, handover = false, ignoresLayout } = request;
  const sheet: ReportSheetState = {
    html: document.content,
    title: document.title,
    filename: document.filename || document.title,
    format: kept?.format ?? reportFormatFromText(turn.text),
    extraColumns: joinColumnKeys(kept?.extraColumns, reportColumnKeys(document.content)),
    unread: kept?.unread,
    seedMessage: kept?.seedMessage ?? turn.text,
    kind,
    period,
    modifiers,
    handover,
    ignoresLayout,
  };
  return deliverSheet(turn, sheet, ready(document) + tellNarrowing(document));
}

/** Nobody should take a part of the records for all of them. */
const tellNarrowing = ({ narrowedTo }: ReportDocument): string =>
  narrowedTo ? ` Лист неполный: ${narrowedTo}. Вернуть остальное: «верни всё».` : '';

/** Makes it the sheet that the conversation is about; the document action turns it into a file. */
export function deliverSheet(turn: Turn, sheet: ReportSheetState, readyText: string): LocalReply {
  // A file goes on to others, who would take it for what was asked.
  const unread = [...new Set([...(sheet.unread ?? []), ...(turn.unread ?? [])])];
  turn.session.memory.sheet = { ...sheet, unread };
  const { title, format, html, filename, extraColumns } = sheet;
  const payload = {
    title,
    format,
    filename,
    content: html,
    locked_html: html,
    extra_columns: extraColumns,
    deliver_say: besideUnread(unread, readyText),
  };
  return { text: workingText('document'), actions: [{ type: 'GENERATE_DOCUMENT', payload }] };
}
