import type { PostgrestSingleResponse } from '@supabase/supabase-js';

export interface WarehouseWriteResult {
  /** The write waits on the device. */
  offline: boolean;
}

export interface WarehouseCreation extends WarehouseWriteResult {
  id: string;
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
