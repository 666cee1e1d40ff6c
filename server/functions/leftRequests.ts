import type { Database } from '../database/types.ts';

/**
 * The assistant's chat waits until its request is answered or given up. Nobody works any more on what a server was asked
 * before it stopped, so its person may go on at once.
 */
export async function giveUpLeftRequests(database: Database): Promise<void> {
  await database.query(`
    do $$ begin
      if to_regclass('public.doroz_requests') is not null then
        update public.doroz_requests set status = 'failed', ready_at = now() where ready_at > now();
      end if;
    end $$
  `);
}
