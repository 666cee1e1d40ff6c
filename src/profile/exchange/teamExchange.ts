/*
 * Carries an exchange to the backend and its rows to a downloaded file. One remote procedure
 * serves preview, apply, export and history, and the mode decides which answer type the caller
 * gets. Failures leave as Russian sentences in plain `Error` objects, which suits a caller that
 * shows the message.
 */
import { supabase } from '../../core/backend/client.ts';
import { isNetworkFailure } from '../../core/errors/networkFailure.ts';
import { downloadBlob } from '../../core/files/downloadBlob.ts';
import { isBrowserOffline } from '../../core/offline/connectivity.ts';
import { toMoscowDate } from '../../core/time/moscowDays.ts';
import type { ExchangeCsvRow, ExchangeEntity } from './csv/csvFields.ts';
import { buildCsvText } from './csv/csvWriter.ts';
import type { EXCHANGE_ACTION_LABELS, ExchangeProvider } from './exchangeVocabulary.ts';

/** Records are matched by their ids within one of these. */
export interface ExchangeScope {
  workspaceId: string;
  provider: ExchangeProvider;
  source: string;
  entity: ExchangeEntity;
}

export interface ExchangePreview {
  rows: {
    action: keyof typeof EXCHANGE_ACTION_LABELS;
    external_id: string;
    before: ExchangeCsvRow | null;
    after: ExchangeCsvRow;
  }[];
  /**
   * Comes with the preview and is sent back as `p_token` when that preview is applied.
   */
  token: string;
}

export interface ExchangeHistoryEntry extends Omit<ExchangeScope, 'workspaceId'> {
  id: string;
  direction: string;
  result: { count: number };
  created_at: string;
}

/**
 * Ties each mode to the shape of its answer. The shapes are asserted by a cast and not checked at
 * run time.
 */
interface Answers {
  preview: ExchangePreview;
  apply: { count: number };
  export: { rows: ExchangeCsvRow[] };
  history: ExchangeHistoryEntry[];
}

export const TEMPLATE_RECORDS: Record<ExchangeEntity, ExchangeCsvRow> = {
  tasks: { external_id: 'example-001', title: 'Пример задачи', status: 'todo', priority: 'normal' },
  assets: { external_id: 'example-001', name: 'Пример товара', unit: 'шт', quantity: 10 },
};

export async function callTeamExchange<Mode extends keyof Answers>(
  { workspaceId, provider, source, entity }: ExchangeScope,
  mode: Mode,
  extra: { p_rows?: ExchangeCsvRow[]; p_token?: string; p_request_id?: string } = {},
): Promise<Answers[Mode]> {
  if (isBrowserOffline()) throw new Error('Для обмена подключитесь к интернету.');
  const { data, error } = await supabase.rpc('team_exchange', {
    p_workspace_id: workspaceId,
    p_provider: provider,
    p_source: source.trim(),
    p_entity: entity,
    p_mode: mode,
    ...extra,
  });
  // PostgREST gives this code when it finds no function with that name and those parameters, so
  // repeating the call wouldn't help.
  if (error?.code === 'PGRST202') throw new Error('Сервер обмена ещё не обновлён. Обратитесь в поддержку.');
  if (error && isNetworkFailure(error)) throw new Error('Не удалось завершить обмен. Повторите попытку.');
  if (error) throw new Error(error.message);
  // An empty list still passes here, since an array is truthy; only an answer without data is
  // refused.
  if (!data) throw new Error('Сервер не подтвердил результат обмена.');
  return data as unknown as Answers[Mode];
}

export function downloadExchangeCsv(scope: ExchangeScope, rows: ExchangeCsvRow[], isTemplate = false): void {
  const day = isTemplate ? 'template' : toMoscowDate();
  // A blank source is replaced by a word: a tasks template for `1c` is named
  // `1c-template-tasks-template.csv`.
  const name = `${scope.provider}-${scope.source.trim() || 'template'}-${scope.entity}-${day}.csv`;
  downloadBlob(new Blob([buildCsvText(rows, scope.entity)], { type: 'text/csv;charset=utf-8' }), name);
}
