import type { SupabaseClient } from '@supabase/supabase-js';
import { answering, Refusal } from '../_shared/answers.ts';
import { serviceBackend } from '../_shared/backend.ts';
import { readJson } from '../_shared/readBody.ts';
import { mailTickets } from './mailTickets.ts';
import { removeFiles } from './removeFiles.ts';
import { runExchanges } from './runExchanges.ts';
import { sendPushes } from './sendPushes.ts';

const REQUEST_LIMIT = 1024;
const JOBS = new Map<string, (backend: SupabaseClient) => Promise<void>>([
  ['push', sendPushes],
  ['exchange', runExchanges],
  ['mail', mailTickets],
  ['files', removeFiles],
]);

/**
 * Background work. Timers and the database call this without a sign-in: it takes no input but the job's name, does only
 * what is due, and leases what it takes, so nobody gains or breaks anything by calling it too.
 */
export const handle = answering(async (request) => {
  const { job } = ((await readJson(request, REQUEST_LIMIT)) ?? {}) as { job: string };
  const run = JOBS.get(job);
  if (!run) throw new Refusal(400, 'Такой фоновой работы нет.');
  EdgeRuntime.waitUntil(run(serviceBackend()).catch((error: Error) => console.error(`job ${job}: ${error.message}`)));
  return new Response(null, { status: 204 });
});
