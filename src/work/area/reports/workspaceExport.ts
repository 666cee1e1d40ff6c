/*
 * Builds two downloads: a CSV of history lines that the caller already holds, and a JSON archive
 * read anew from the backend. Both are put together in memory as a blob, and both file names end
 * with the Moscow date.
 */
import { supabase } from '../../../core/backend/client.ts';
import { downloadBlob } from '../../../core/files/downloadBlob.ts';
import { EXACT_MOMENT, formatDate } from '../../../core/i18n/formats.ts';
import { tx } from '../../../core/i18n/translate.ts';
import { fetchAllPages } from '../../../core/records/pagedReads.ts';
import { quoteCsvField } from '../../../core/text/csvField.ts';
import { toMoscowDate } from '../../../core/time/moscowDays.ts';
import { activityOf, type HistoryLine } from './historyLines.ts';

const CSV_COLUMNS = ['Дата и время', 'Автор', 'Раздел', 'Действие', 'Название объекта', 'Детали операции'];
/**
 * Tells Excel that the text is UTF-8; without it Cyrillic may be read in another encoding.
 */
const BYTE_ORDER_MARK = '\uFEFF';

export function exportAuditCsv(lines: readonly HistoryLine[]): void {
  // The cells are quoted before they are joined, so a semicolon inside a title does not start a
  // new column.
  const rows = lines.map(({ moment, author, domain, action, title, summary }) =>
    [formatDate(moment, EXACT_MOMENT), author, domain.label, action.label, title, summary].map(quoteCsvField),
  );
  // The headings are translated at the moment of export, not when the module loads, so they follow
  // the current language.
  const text = [CSV_COLUMNS.map((column) => tx(column)), ...rows].map((fields) => fields.join(';')).join('\n');
  downloadBlob(
    new Blob([BYTE_ORDER_MARK + text], { type: 'text/csv;charset=utf-8;' }),
    `audit-log-${toMoscowDate()}.csv`,
  );
}

/** Items, tasks and the whole history; nothing is saved unless all three were read to their end. */
export async function exportWorkspaceArchive(workspaceId: string, workspaceName: string): Promise<void> {
  // A function, because ordering and ranging change a query builder: each page starts from a fresh
  // one.
  const rowsOf = (table: string) => supabase.from(table).select('*').eq('workspace_id', workspaceId);
  // Pages are cut by row position, so they need a fixed order. Without the order by id a row could
  // come twice or be skipped between two pages.
  const [assets, tasks, auditTrail] = await Promise.all(
    [() => rowsOf('assets'), () => rowsOf('tasks'), () => activityOf(workspaceId)].map((query) =>
      fetchAllPages((first, last) => query().order('id').range(first, last)),
    ),
  );
  const archive = {
    exported_at: new Date().toISOString(),
    workspace: workspaceName,
    workspace_id: workspaceId,
    assets_count: assets.length,
    tasks_count: tasks.length,
    assets,
    tasks,
    audit_trail: auditTrail,
  };
  const file = new Blob([JSON.stringify(archive, null, 2)], { type: 'application/json;charset=utf-8;' });
  downloadBlob(file, `workspace-backup-${toMoscowDate()}.json`);
}
