import { setTimeout as wait } from 'node:timers/promises';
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

/** In milliseconds. A transaction often wakes a job many times, and anybody may do so without end. */
const GATHERING = 50;
const woken = new Set<string>();

/**
 * Background work. Timers and the database call this without a sign-in: it takes no input but the job's name, does only
 * what is due, and leases what it takes, so nobody gains or breaks anything by calling it too.
 */
export const handle = answering(async (request) => {
  const { job } = ((await readJson(request, REQUEST_LIMIT)) ?? {}) as { job: string };
  const run = JOBS.get(job);
  if (!run) throw new Refusal(400, 'Такой фоновой работы нет.');
  if (!woken.has(job)) {
    woken.add(job);
    EdgeRuntime.waitUntil(runSoon(job, run).catch((error: Error) => console.error(`job ${job}: ${error.message}`)));
  }
  return new Response(null, { status: 204 });
});

async function runSoon(job: string, run: (backend: SupabaseClient) => Promise<void>): Promise<void> {
  await wait(GATHERING);
  woken.delete(job);
  await run(serviceBackend());
}
