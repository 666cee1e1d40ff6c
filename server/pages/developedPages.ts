import type { Server } from 'node:http';
import { RESPONSE_ALREADY_SENT } from '@hono/node-server/utils/response';
import { Hono } from 'hono';
import type { OnNode, ServerContext } from '../context.ts';
import { SERVED_SOURCES } from '../settingRules.ts';
import type { Pages } from '../start.ts';
import { pageSettings } from './pageSettings.ts';

/** The application straight from its sources; open pages follow every change. */
export async function developedPages(context: ServerContext, server: Server): Promise<Pages> {
  const { createServer } = await import('vite');
  const vite = await createServer({
    appType: 'spa',
    // Left alone it serves the whole project to the network, with the data folder and its keys.
    server: { middlewareMode: true, hmr: { server }, fs: { allow: SERVED_SOURCES } },
    plugins: [
      {
        name: 'settings-of-the-server',
        transformIndexHtml: () => [{ tag: 'script', children: pageSettings(context), injectTo: 'head-prepend' }],
      },
    ],
  });
  const routes = new Hono<OnNode>();
  routes.all('*', async ({ env }) => {
    await new Promise((resolve) => {
      env.outgoing.once('close', resolve);
      vite.middlewares(env.incoming, env.outgoing, resolve);
    });
    if (!env.outgoing.headersSent) env.outgoing.writeHead(404).end();
    return RESPONSE_ALREADY_SENT;
  });
  return { routes, close: () => vite.close() };
}
