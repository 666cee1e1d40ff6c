import { createServer, type Server } from 'node:http';
import type { AddressInfo } from 'node:net';
import { getRequestListener } from '@hono/node-server';
import { createApp } from './app.ts';
import type { ServerContext } from './context.ts';
import type { Database } from './database/types.ts';
import { readSecrets } from './secrets.ts';
import type { Settings } from './settings.ts';

/** Lists of hundreds of ids stand in the address of a request. */
const MAX_HEADER_SIZE = 64 * 1024;

export interface RunningServer {
  context: ServerContext;
  close(): Promise<void>;
}

export async function startServer(
  settings: Settings,
  openDatabase: (settings: Settings) => Promise<Database>,
): Promise<RunningServer> {
  const server = createServer({ maxHeaderSize: MAX_HEADER_SIZE });
  // The port first: a second start fails here, before it touches the data of the first.
  const port = await listen(server, settings.port);
  const url = `http://localhost:${port}`;

  const context: ServerContext = {
    settings,
    secrets: await readSecrets(settings.dataDir, settings.jwtSecret),
    database: await openDatabase(settings),
    url,
    appOrigin: settings.appOrigin ?? url,
  };
  server.on('request', getRequestListener(createApp(context).fetch));

  return {
    context,
    async close() {
      server.closeAllConnections();
      await new Promise((resolve) => server.close(resolve));
      await context.database.close();
    },
  };
}

function listen(server: Server, port: number): Promise<number> {
  return new Promise((resolve, reject) => {
    server.once('error', reject);
    server.listen(port, () => resolve((server.address() as AddressInfo).port));
  });
}
