import { tx } from '../../i18n/translate.ts';
import { formatResourceLines } from '../description/resourceLines.ts';
import type { ResourceLine } from './resourceLine.ts';

/** Under which source the documents keep a task's completed-work act. */
export const taskSourceMessage = (taskId: string): string => `task:${taskId}`;

/** What people are told once a task is closed. */
export function completionSummaryText(lines: readonly ResourceLine[], isActSaved: boolean): string {
  const stock =
    lines.length > 0
      ? tx('Ресурсы обновлены: {summary}.', { summary: formatResourceLines(lines) })
      : tx('Задача завершена. Ресурсы без изменений.');
  return isActSaved ? `${stock} ${tx('Акт в Документах.')}` : stock;
}
