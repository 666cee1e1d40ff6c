import type { SupabaseClient } from '@supabase/supabase-js';
import { isBrowserOffline } from '../offline/connectivity.ts';
import { sendEditsOf } from '../offline/flushQueue.ts';
import { sameDueMinute } from '../time/dueDates.ts';
import { CardConflictError } from './cardConflict.ts';
import { isSameValue } from './sameValue.ts';

type Row = object;

const ORIGIN_FIELDS = ['id', 'workspace_id', 'created_at'];

export const NOT_SENT_OFFLINE = 'Нет сети — изменения не отправлены. Сохраните их, когда появится связь.';

/** Saves a card only if the row is still the one that the form was opened with. Returns the row, the next baseline. */
export async function guardedCardUpdate<Card extends Row>(
  client: SupabaseClient,
  table: string,
  baseline: Card,
  patch: Partial<Card>,
): Promise<Card> {
  const { id, workspace_id, updated_at } = baseline as Record<string, string>;
  if (!id || !workspace_id) throw new Error('Не удалось определить пространство карточки.');
  if (Object.keys(patch).some((field) => ORIGIN_FIELDS.includes(field))) {
    throw new Error('Нельзя изменять принадлежность карточки.');
  }
  const fields = Object.keys(patch).filter((field) => field !== 'updated_at');
  if (fields.length === 0) return baseline;
  if (isBrowserOffline() || !(await sendEditsOf(id, workspace_id))) throw new Error(NOT_SENT_OFFLINE);

  let query = client
    .from(table)
    .update(patch as Row)
    .eq('id', id)
    .eq('workspace_id', workspace_id);
  const guards = updated_at ? { updated_at } : oldValues(baseline, fields);
  for (const [field, value] of Object.entries(guards)) {
    query = value === null ? query.is(field, null) : query.eq(field, value);
  }
  const { data, error } = await query.select('*');
  if (error) throw new Error(error.message);
  const row = data[0] ?? (await findEarlierSave(client, table, id, patch));
  if (row?.id !== id || row.workspace_id !== workspace_id) throw new CardConflictError();
  return row;
}

/** When the answer to a save was lost, its repetition meets its own row and must not take it for somebody else's. */
async function findEarlierSave(client: SupabaseClient, table: string, id: string, patch: Row) {
  const { data: row } = await client.from(table).select('*').eq('id', id).maybeSingle();
  const isSaved = ([field, value]: [string, unknown]) =>
    field === 'updated_at' ||
    // The server writes a due date in a form of its own.
    (field === 'due_date' ? sameDueMinute(value as string | null, row[field]) : isSameValue(row[field], value));
  return row && Object.entries(patch).every(isSaved) ? row : null;
}

/** Rows without a time of change are guarded by the values that the patch replaces. */
function oldValues(baseline: Row, fields: string[]): Record<string, unknown> {
  const values = Object.fromEntries(fields.map((field) => [field, (baseline as Record<string, unknown>)[field]]));
  if (Object.values(values).some((value) => value === undefined || (value !== null && typeof value === 'object'))) {
    throw new Error('Обновите карточку перед сохранением.');
  }
  return values;
}

export async function guardedCardDelete(
  client: SupabaseClient,
  table: string,
  id: string,
  workspaceId: string,
): Promise<void> {
  if (!id || !workspaceId) throw new Error('Не удалось определить пространство карточки.');
  const { data, error } = await client.from(table).delete().eq('id', id).eq('workspace_id', workspaceId).select('id');
  if (error) throw new Error(error.message);
  if (data.length === 0) throw new Error('Сервер не подтвердил удаление: запись недоступна или уже удалена.');
}
