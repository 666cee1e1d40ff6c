import { capitalize } from '../core/text/normalizeText.ts';
import { toMoscowDate } from '../core/time/moscowDays.ts';
import { formatPeriodLabel, forPeriod } from './period/periodLabels.ts';
import type { ReportEvent } from './warehouseRows.ts';

export const noMovementsText = (period: string): string =>
  `${capitalize(forPeriod(period))} движений нет. Формировать лист не из чего.`;

/** Behind an answer that nothing has moved: when it did, of the movements before, newest first. */
export function lastTimeText([last]: readonly ReportEvent[]): string {
  const day = last && toMoscowDate(last.created_at);
  return day ? ` Последний раз: ${formatPeriodLabel({ from: day, to: day })}.` : '';
}
