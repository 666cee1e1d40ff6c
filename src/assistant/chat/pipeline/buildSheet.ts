/*
 * Turns a sheet request from the chat into a report document by handing it to one of three
 * builders, chosen by `kind`. The workspace comes from the session, so a request can't name its
 * own. The catalogue and financial branches return early; whatever kind is left goes to the
 * warehouse statement, the one builder that also gets a people line and an analytics layout.
 */
import type { TeamBriefing } from '../../../core/tasks/briefing.ts';
import type { ReportPeriod } from '../../../core/time/moscowDays.ts';
import {
  type AnalyticsLayout,
  loadAnalyticsLayout,
  mergeAnalyticsLayout,
} from '../../../core/warehouse/analyticsLayout/layout.ts';
import { loadCachedList } from '../../../core/warehouse/warehouseCache.ts';
import { buildFinancialReport } from '../../../reports/financialReport.ts';
import type { ReportPayload } from '../../../reports/modifiers/merge.ts';
import type { ReportModifiers } from '../../../reports/modifiers/modifierRecord.ts';
import type { ReportDocument } from '../../../reports/reportDocument.ts';
import { buildStockSheet } from '../../../reports/stockSheet.ts';
import { buildWarehouseStatement } from '../../../reports/warehouseStatement.ts';
import { type ChatSession, targetWorkspaceId } from '../chatSession.ts';
import type { SheetKind } from './reportSheetState.ts';

export interface SheetRequest {
  kind: SheetKind;
  title: string;
  message: string;
  period?: ReportPeriod;
  modifiers?: ReportModifiers;
  handover?: boolean;
  ignoresLayout?: boolean;
  payload?: ReportPayload;
}

/** A sheet of the current workspace, or the builder's question in `ask`; null when there is nothing to show. */
export async function buildSheet(
  session: ChatSession,
  { kind, ignoresLayout, ...sheet }: SheetRequest,
): Promise<ReportDocument | null> {
  // `kind` and `ignoresLayout` were taken out above and don't reach the builders; `handover` is
  // still in the spread.
  const request = { ...sheet, workspaceId: targetWorkspaceId(session) };
  if (kind === 'catalog') return buildStockSheet(request);
  if (kind === 'financial') {
    const report = await buildFinancialReport(request);
    // Empty content becomes null, to which `buildAndDeliver` replies with its `empty` text.
    return report.content ? report : null;
  }
  return buildWarehouseStatement({
    ...request,
    peopleLine: sheet.handover ? briefingPeopleLine(session.briefing) : '',
    layout: ignoresLayout ? undefined : await reportAnalyticsLayout(request.workspaceId, session.userId),
  });
}

/**
 * Overdue 2 with silent 0 gives the line; 0 with 0, or no briefing, gives an empty string.
 */
const briefingPeopleLine = (briefing: TeamBriefing | null): string =>
  briefing && briefing.overdue + briefing.silent > 0 ? briefing.line : '';

async function reportAnalyticsLayout(workspaceId: string, userId: string): Promise<AnalyticsLayout> {
  return mergeAnalyticsLayout(loadAnalyticsLayout(workspaceId, userId), await loadCachedList(workspaceId, 'sections'));
}
