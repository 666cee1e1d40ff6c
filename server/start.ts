import { createServer, type RequestListener, type Server } from 'node:http';
import type { AddressInfo } from 'node:net';
import type { Hono } from 'hono';
import { createApp } from './app.ts';
import { watchSessions } from './auth/liveSessions.ts';
import type { OnNode, ServerContext } from './context.ts';
import { takingTurns } from './database/takingTurns.ts';
import type { Database } from './database/types.ts';
import { endAtError } from './failure.ts';
import { giveUpLeftRequests } from './functions/leftRequests.ts';
import { lockDataDir } from './lockDataDir.ts';
import { attachRealtime } from './realtime/attachRealtime.ts';
import { readSecrets } from './secrets.ts';
import type { Settings } from './settings.ts';
import { setFileLimits } from './storage/fileLimits.ts';

/** Lists of hundreds of ids stand in the address of a request. */
const MAX_HEADER_SIZE = 64 * 1024;
/** A video sent from a building site takes its time. */
const SLOWEST_UPLOAD = 30 * 60_000;
/** After a busy spell of that length, connections are closed on which requests are already waiting. */
const LONGEST_IDLE = 75_000;

export interface RunningServer {
  context: ServerContext;
  close(): Promise<void>;
}

export interface ServerParts {
  openDatabase(settings: Settings): Promise<Database>;
  openPages(context: ServerContext, server: Server): Promise<Pages>;
}

export interface Pages {
  routes: Hono<OnNode>;
  close?(): Promise<void>;
}

export async function startServer(
  settings: Settings,
  { openDatabase, openPages }: ServerParts,
): Promise<RunningServer> {
  // Whoever opens the page while the server still starts waits for it.
  const waiting: Parameters<RequestListener>[] = [];
  let answer: RequestListener = (...asked) => waiting.push(asked);
  const receive: RequestListener = (request, response) => endAtError(response, () => answer(request, response));
  const options = { maxHeaderSize: MAX_HEADER_SIZE, requestTimeout: SLOWEST_UPLOAD, keepAliveTimeout: LONGEST_IDLE };
  const server = createServer(options, receive);
  const port = await listen(server, settings.port);
  const url = `http://localhost:${port}`;
  const giveUp = (error: unknown): never => {
    server.close();
    throw error;
  };
  const unlock = await lockDataDir(settings.dataDir, port).catch(giveUp);
  const secrets = await readSecrets(settings.dataDir, settings.jwtSecret).catch(giveUp);
  const opened = await openDatabase(settings).catch(giveUp);
  // The embedded one runs a single statement at a time, many of them the server's own: with one place, each person's would
  // wait behind all of those anew. Of three, nobody takes two. Of the ten connections of a pool one is left to the functions.
  const database = takingTurns(opened, settings.databaseUrl ? 9 : 3);
  await setFileLimits(database, settings.fileLimits);
  await giveUpLeftRequests(database);
  const context: ServerContext = {
    settings,
    secrets,
    database,
    sessions: await watchSessions(database),
    url,
    appOrigin: settings.appOrigin ?? url,
  };
  const realtime = await attachRealtime(server, context);
  const pages = await openPages(context, server);
  answer = createApp(context, pages.routes);
  for (const asked of waiting.splice(0)) receive(...asked);

  return {
    context,
    async close() {
      await pages.close?.();
      await realtime.close();
      await context.sessions.close();
      // The port tells other servers that the folder is taken, so it stays open until the database has closed.
      answer = (_, response) => response.destroy();
      server.closeAllConnections();
      await context.database.close();
      unlock();
      const closed = new Promise((resolve) => server.close(resolve));
      server.closeAllConnections();
      await closed;
    },
  };
}

function listen(server: Server, port: number): Promise<number> {
  return new Promise((resolve, reject) => {
    server.once('error', reject);
    server.listen(port, () => resolve((server.address() as AddressInfo).port));
  });
}
