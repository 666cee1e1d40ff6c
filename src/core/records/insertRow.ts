import { supabase } from '../backend/client.ts';

/**
 * Stores a row under the id that the device gave it. Browsers repeat a request whose connection broke before the
 * answer, and so do people: a row that stands there already came with an earlier try.
 */
export async function insertRow(table: string, row: object, failure = 'Запись не сохранилась.'): Promise<true> {
  const { error } = await supabase.from(table).insert(row);
  if (!error || isStoredAlready(error)) return true;
  throw Object.assign(new Error(error.message || failure), { code: error.code });
}

/** Other keys, such as a section's name, are taken by somebody else's row. */
export const isStoredAlready = ({ code, message }: { code: string; message: string }): boolean =>
  code === '23505' && message.includes('_pkey');
