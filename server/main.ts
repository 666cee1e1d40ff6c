/*
 * Reads the settings from the environment, starts the server and then its jobs, and prints the
 * addresses once both are up. With --dev the pages come from developedPages; otherwise they are
 * built at each start and copied. Closing goes the other way round, jobs before server, and begins
 * at the first SIGINT or SIGTERM. A start that fails prints one message and exits with code 1.
 */
import { cpSync, rmSync } from 'node:fs';
import type { ServerContext } from './context.ts';
import { openDatabase } from './database/open.ts';
import { startJobs } from './functions/jobs.ts';
import { buildPages } from './pages/buildPages.ts';
import { builtPages } from './pages/builtPages.ts';
import { developedPages } from './pages/developedPages.ts';
import { writeFacts } from './runningServer.ts';
import { readSettings } from './settings.ts';
import { type Pages, type RunningServer, startServer } from './start.ts';

const isDevelopment = process.argv.includes('--dev');

/** The server has a copy of its own, since builds are cleared away after a while. */
async function freshlyBuiltPages(context: ServerContext): Promise<Pages> {
  const { pagesDir } = context.settings;
  const build = await buildPages();
  // Without this, files of an earlier build that the new one no longer has would stay in the copy.
  rmSync(pagesDir, { recursive: true, force: true });
  cpSync(build, pagesDir, { recursive: true });
  return { routes: builtPages(context) };
}

async function start(): Promise<RunningServer> {
  const settings = readSettings(process.env);
  const server = await startServer(settings, {
    openDatabase,
    openPages: isDevelopment ? developedPages : freshlyBuiltPages,
  });

  const jobs = await startJobs(server.context, settings.backendDir);

  const { APP_URL, MAIL_URL } = writeFacts(server.context);
  console.log(`\nDuroz is ready: ${APP_URL}`);
  if (!settings.smtpUrl) console.log(`Sign up there; the mail with your code waits at ${MAIL_URL}`);
  return {
    ...server,
    // Standing after the spread, this replaces the server's own close, which is still called
    // inside.
    async close() {
      // They call this server, so it has to outlast them.
      await jobs.close();
      await server.close();
    },
  };
}

/** A terminal sends the signal several times, once for each process between it and us. */
function closeOnSignals(server: RunningServer): void {
  let isClosing = false;
  const close = async () => {
    if (isClosing) return;
    isClosing = true;
    // Ends the process with code 1 if closing hangs. Because of unref the timer alone keeps
    // nothing running.
    setTimeout(() => process.exit(1), 10_000).unref();
    await server.close();
    process.exit(0);
  };
  process.on('SIGINT', close).on('SIGTERM', close);
}

try {
  closeOnSignals(await start());
} catch (error) {
  const { code, message } = error as NodeJS.ErrnoException;
  console.error(code === 'EADDRINUSE' ? 'The port is taken. Name another one: PORT=5174 npm start' : message);
  process.exit(1);
}
