import { supabase } from '../../../core/backend/client.ts';
import { inRussian } from '../../../core/i18n/language.ts';
import { isBrowserOffline } from '../../../core/offline/connectivity.ts';
import { capitalize } from '../../../core/text/normalizeText.ts';
import { applyAnalyticsCommand, isAnalyticsLayoutCommand } from '../../../core/warehouse/analyticsLayout/commands.ts';
import {
  type LayoutSection,
  loadAnalyticsLayout,
  mergeAnalyticsLayout,
  saveAnalyticsLayout,
} from '../../../core/warehouse/analyticsLayout/layout.ts';
import { loadCachedList } from '../../../core/warehouse/warehouseCache.ts';
import { parseReportModifiers } from '../../../reports/modifiers/merge.ts';
import { defaultReportModifiers } from '../../../reports/modifiers/modifierRecord.ts';
import { parseReportPeriod } from '../../../reports/period/parsePeriod.ts';
import { formatPeriodLabel, forPeriod } from '../../../reports/period/periodLabels.ts';
import {
  isDocumentRequest,
  isFinanceReportRequest,
  isWarehouseDocumentRequest,
  namesFinanceReport,
} from '../../../reports/requests/documentRequests.ts';
import { isPeriodReportRequest, isShiftHandoverRequest } from '../../../reports/requests/fileRequests.ts';
import { isReportEditRequest } from '../../../reports/requests/sheetEditRequests.ts';
import { isTaskCreationRequest } from '../../../reports/requests/taskRequest.ts';
import { offlineLimitText } from '../../engine/actions/progressText.ts';
import { isStockMoveCommand } from '../../engine/requests/stockMove.ts';
import { buildAndDeliver, noMovementsText } from './deliverSheet.ts';
import { currentReportSheet } from './reportSheetState.ts';
import { editSheet } from './sheetEdits.ts';
import type { LocalReply, Turn } from './turn.ts';

/** Sheets, wishes about the last one, and commands about the analytics screen; the first that fits answers. */
export async function reportSheet(turn: Turn): Promise<LocalReply | null> {
  const { text } = turn;
  // «Создай задачу: купить кофе без сахара» has the words of a wish about a sheet.
  if (isTaskCreationRequest(text) || isStockMoveCommand(text)) return null;
  if (isShiftHandoverRequest(text)) return handover(turn);
  const layoutReply = await changeAnalyticsLayout(turn);
  if (layoutReply) return layoutReply;
  // «Финансовый отчёт за март в pdf» has the words of a statement of the stock too.
  if (isPeriodReportRequest(text) && !namesFinanceReport(text)) return statement(turn);
  if (isFinanceReportRequest(text)) return financialReport(turn);
  if (isWarehouseDocumentRequest(text)) return stockBalances(turn);
  return editSheet(turn);
}

function readWishes(text: string) {
  const period = parseReportPeriod(text);
  return {
    label: inRussian(() => formatPeriodLabel(period)),
    wishes: { message: text, period, modifiers: parseReportModifiers(text) },
  };
}

function handover(turn: Turn): Promise<LocalReply> {
  const { label, wishes } = readWishes(turn.text);
  return buildAndDeliver(turn, {
    request: { ...wishes, kind: 'shift', title: `Пересменка ${label}`, handover: true },
    empty: `${capitalize(forPeriod(label))} пусто. Пересменку собрать не из чего.`,
    ready: ({ summary }) => `Пересменка ${forPeriod(label)}: ${summary}.`,
  });
}

function statement(turn: Turn): Promise<LocalReply> {
  const { label, wishes } = readWishes(turn.text);
  return buildAndDeliver(turn, {
    request: { ...wishes, kind: 'shift', title: 'Сводка склада' },
    empty: noMovementsText(label),
    ready: ({ summary }) => `Сводка ${forPeriod(label)}: ${summary}.`,
  });
}

function financialReport(turn: Turn): Promise<LocalReply> {
  const { label, wishes } = readWishes(turn.text);
  return buildAndDeliver(turn, {
    request: {
      ...wishes,
      kind: 'financial',
      title: `Финансовый отчёт · ${label}`,
      modifiers: defaultReportModifiers(),
    },
    empty: `${capitalize(forPeriod(label))} финансовых операций не найдено.`,
    ready: () => `Финансовый отчёт ${forPeriod(label)} готов.`,
  });
}

function stockBalances(turn: Turn): Promise<LocalReply> {
  return buildAndDeliver(turn, {
    request: { ...readWishes(turn.text).wishes, kind: 'catalog', title: 'Остатки склада' },
    empty: isBrowserOffline()
      ? 'Склад в кэше пуст. Открой ресурсы онлайн один раз — потом выкачаю накладную без сети.'
      : 'На складе нет позиций — пустой лист не кладу.',
    ready: ({ summary, title }) => `Остатки склада: ${summary || title}. Файл в чате.`,
  });
}

async function changeAnalyticsLayout({ session, text, workspaceId, earlier }: Turn): Promise<LocalReply | null> {
  if (!isAnalyticsLayoutCommand(text) || isPeriodReportRequest(text) || isDocumentRequest(text)) return null;
  // «Только полку Витрина» behind a sheet is a wish about that sheet, and leaves the later ones as they were.
  if (isReportEditRequest(text) && currentReportSheet(session.memory, earlier)) return null;
  const sections = await readSections(workspaceId);
  const layout = mergeAnalyticsLayout(loadAnalyticsLayout(workspaceId, session.userId), sections);
  const change = applyAnalyticsCommand(text, layout, sections);
  if (!change) return isBrowserOffline() ? { text: offlineLimitText() } : null;
  saveAnalyticsLayout(workspaceId, change.layout, session.userId);
  return { text: change.say };
}

/** Merged with no sections, the stored layout would lose their cards: the device's copy stands in for an answer. */
async function readSections(workspaceId: string): Promise<LayoutSection[]> {
  const query = supabase
    .from('asset_sections')
    .select('id, name, sort_order, is_money')
    .eq('workspace_id', workspaceId);
  const stored = isBrowserOffline() ? null : (await query.order('sort_order')).data;
  return stored ?? loadCachedList(workspaceId, 'sections');
}
