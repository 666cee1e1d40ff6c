import type { PostgrestSingleResponse } from '@supabase/supabase-js';

/** A request of the offline queue holds up the queue, and with it every other tab. */
const REQUEST_LIMIT_MS = 30_000;

/** The server's answer won't change any more: the row is gone, closed to this person, or takes no such values. */
export class FinalRefusal extends Error {}

/** Data errors, broken conditions of a column and missing rights; a missing reference may still arrive. */
const HOPELESS_CODES = /^(22\w{3}|23502|23514|42501|PGRST204)$/;

interface Query<Data> extends PromiseLike<PostgrestSingleResponse<Data>> {
  abortSignal(signal: AbortSignal): Query<Data>;
  retry(enabled: boolean): Query<Data>;
}

/** The data that the backend answers with. A refusal is thrown with its message and code. */
export async function answerOf<Data>(query: Query<Data>): Promise<Data> {
  const limit = new AbortController();
  const timer = setTimeout(() => limit.abort(), REQUEST_LIMIT_MS);
  try {
    const { data, error } = await query.retry(false).abortSignal(limit.signal);
    if (!error) return data;
    const refusal = HOPELESS_CODES.test(error.code) ? new FinalRefusal(error.message) : new Error(error.message);
    throw Object.assign(refusal, { code: error.code });
  } finally {
    clearTimeout(timer);
  }
}

/** The rows that a write gives back. One that changed no row has failed, whatever the backend says. */
export async function changedRows<Row>(
  query: PromiseLike<PostgrestSingleResponse<Row[]>>,
  noRow: string | Error,
): Promise<Row[]> {
  const { data, error } = await query;
  if (error) throw new Error(error.message);
  if (data.length === 0) throw typeof noRow === 'string' ? new Error(noRow) : noRow;
  return data;
}
