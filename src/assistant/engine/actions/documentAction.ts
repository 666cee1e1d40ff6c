import { inRussian } from '../../../core/i18n/language.ts';
import { modifiersFromText } from '../../../reports/modifiers/fromText.ts';
import { parseReportPeriod } from '../../../reports/period/parsePeriod.ts';
import { formatPeriodLabel } from '../../../reports/period/periodLabels.ts';
import { isStockBalancesRequest } from '../../../reports/requests/documentRequests.ts';
import { isPeriodReportRequest, isShiftHandoverRequest } from '../../../reports/requests/fileRequests.ts';
import { reportFormatFromText } from '../../../reports/requests/reportFormat.ts';
import type { ProposedAction } from '../orchestrator/requestTypes.ts';

/** The document that a message asks for, when the reply to it proposed none. */
export function buildGenerateDocumentAction(message: string): ProposedAction {
  const text = message.trim();
  const title = documentTitle(text);
  return {
    type: 'GENERATE_DOCUMENT',
    payload: {
      title,
      filename: title,
      format: reportFormatFromText(text),
      // The executor builds the report itself.
      content: '',
      handover: isShiftHandoverRequest(text),
      extra_columns: modifiersFromText(text).extraColumns,
      deliver_say: isStockBalancesRequest(text) ? 'Вот остатки склада.' : 'Готово.',
    },
    confidence: 'HIGH',
    requires_human_confirmation: false,
  };
}

function documentTitle(text: string): string {
  const period = () => inRussian(() => formatPeriodLabel(parseReportPeriod(text)));
  if (isShiftHandoverRequest(text)) return `Пересменка ${period()}`;
  if (isStockBalancesRequest(text)) return 'Остатки склада';
  if (isPeriodReportRequest(text)) return `Аналитика ${period()}`;
  // By whole characters: half an emoji can't be stored.
  return [...text].slice(0, 80).join('') || 'Документ';
}
