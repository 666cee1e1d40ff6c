import { trimText } from '../../../core/text/normalizeText.ts';
import { russian, says } from '../../../core/text/russianPattern.ts';
import type { OperationResult } from './operationResult.ts';

/** A success line that matches this claims a written record. */
const WRITE_DONE_PATTERN = russian`(?:создан|изменен|отправлен|удален)[аоы]?|отчет готов`;

const UNCONFIRMED = 'Сервер не подтвердил запись. Проверьте результат перед повтором операции.';

/** A claimed write counts only with the record's id or a place in the offline queue. */
function isUnconfirmed({ ok, operation, summary, entity_id, data }: OperationResult): boolean {
  return ok && operation !== 'workspace.query' && !data?.queued && !entity_id && says(summary, WRITE_DONE_PATTERN);
}

/** The line that tells one result. */
function operationResultText(result: OperationResult): string {
  const summary = trimText(result.summary);
  if (!result.ok) return result.user_message ?? '';
  if (result.data?.queued) return summary || 'Сохранено локально. Отправлю в учёт после восстановления связи.';
  return isUnconfirmed(result) ? UNCONFIRMED : summary || 'Готово.';
}

/** The reply that closes a turn. */
export function summarizeOperationResults(given: readonly OperationResult[]): string {
  if (given.length === 0) return 'Ничего не сохраняла.';
  const results = given.map(
    (result): OperationResult =>
      isUnconfirmed(result) ? { ...result, ok: false, error_code: 'network_error', user_message: UNCONFIRMED } : result,
  );
  const lines = results.map(operationResultText);
  if (results.every(({ operation }) => operation === 'workspace.query')) return lines.join('\n\n');

  const done = lines.filter((_, index) => results[index].ok);
  const failed = lines.filter((_, index) => !results[index].ok);
  if (done.length === 0) {
    const isUncertain = results.some(({ error_code }) => error_code === 'network_error');
    return isUncertain ? `Результат не подтверждён. ${failed.join(' ')}` : `Ничего не сохранила. ${failed[0]}`;
  }
  if (failed.length > 0) {
    return `Частично выполнено: ${sentence(done)} Не выполнено: ${sentence([...new Set(failed)])}`;
  }
  if (results.some(({ data }) => data?.queued)) {
    return `Сохранено локально: ${sentence(done)} Отправлю в учёт после восстановления связи.`;
  }
  return `Готово: ${sentence(done)}`;
}

/** An imported list has hundreds of results. */
const TOLD_MAX = 10;

/** The lines as one sentence, whether or not they end in a full stop themselves. */
function sentence(lines: readonly string[]): string {
  const told = lines.slice(0, TOLD_MAX).map((line) => line.replace(/\.$/, ''));
  const rest = lines.length - told.length;
  return `${[...told, ...(rest > 0 ? [`и ещё ${rest}`] : [])].join('; ')}.`;
}
