import type { ServerContext } from '../context.ts';
import type { Database } from '../database/types.ts';
import { loadFunction } from './loadFunction.ts';
import { finishBackgroundWork } from './runtime.ts';

const MINUTE = 60_000;

/** On the hosted platform the database keeps these times. */
const EVERY: Record<string, number> = {
  push: MINUTE,
  exchange: 5 * MINUTE,
  mail: 5 * MINUTE,
  files: 24 * 60 * MINUTE,
};

/** Runs the function `jobs` at its times, and whenever the database asks for one by `notify jobs`. */
export async function startJobs(
  { database, url }: Pick<ServerContext, 'url'> & { database: Database },
  backendDir: string,
): Promise<{ close(): Promise<void> }> {
  const handle = await loadFunction(backendDir, 'jobs');
  if (!handle) return { close: async () => {} };

  async function run(job: string): Promise<void> {
    const request = new Request(`${url}/functions/v1/jobs`, { method: 'POST', body: JSON.stringify({ job }) });
    try {
      const answer = await handle?.(request);
      if (answer && !answer.ok) console.error(`Job ${job}: ${await answer.text()}`);
    } catch (error) {
      console.error(`Job ${job}: ${(error as Error).message}`);
    }
  }

  const stopListening = await database.listen('jobs', (job) => void run(job));

  // A server that is started every morning would never reach the daily one.
  const first = setTimeout(() => Object.keys(EVERY).forEach((job) => void run(job)), MINUTE);
  const timers = Object.entries(EVERY).map(([job, time]) => setInterval(run, time, job));

  return {
    async close() {
      for (const timer of [first, ...timers]) clearTimeout(timer);
      await stopListening();
      await finishBackgroundWork();
    },
  };
}
