import { hasTable } from '../database/hasTable.ts';
import type { Database } from '../database/types.ts';

/**
 * The assistant's chat waits until its request is answered or given up. Nobody works any more on what a server was asked
 * before it stopped, so its person may go on at once.
 */
export async function giveUpLeftRequests(database: Database): Promise<void> {
  if (!(await hasTable(database, 'public.doroz_requests'))) return;
  await database.query("update public.doroz_requests set status = 'failed', ready_at = now() where ready_at > now()");
}
