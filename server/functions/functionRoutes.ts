import { Hono } from 'hono';
import type { ServerContext } from '../context.ts';
import { loadFunction } from './loadFunction.ts';
import { provideRuntime } from './runtime.ts';

/** The backend folder's functions, at /functions/v1/<name>. Each asks by itself who is calling. */
export function functionRoutes(context: ServerContext): Hono {
  provideRuntime(context);
  const routes = new Hono();
  routes.all('/:name', async (request) => {
    const handle = await loadFunction(context.settings.backendDir, request.req.param('name'));
    return handle
      ? handle(request.req.raw)
      : request.json({ code: 'NOT_FOUND', message: 'Requested function was not found' }, 404);
  });
  return routes;
}
