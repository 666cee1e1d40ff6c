import type { HttpBindings } from '@hono/node-server';
import { Hono } from 'hono';
import { authRoutes } from './auth/authRoutes.ts';
import { TokenRefused } from './caller.ts';
import type { ServerContext } from './context.ts';
import { crossOrigin } from './crossOrigin.ts';
import { functionRoutes } from './functions/functionRoutes.ts';
import { mailRoutes } from './mail/mailRoutes.ts';
import { realtimeRoutes } from './realtime/realtimeRoutes.ts';
import { restRoutes } from './rest/restRoutes.ts';
import { storageRoutes } from './storage/storageRoutes.ts';

const DOORS = '/:door{rest|auth|storage|realtime|functions}/v1/*';

/** All doors of the server at one address, each under the path that the client library expects. */
export function createApp(context: ServerContext, pages: Hono<{ Bindings: HttpBindings }>): Hono {
  const app = new Hono();

  app.use(DOORS, crossOrigin);

  app.route('/auth/v1', authRoutes(context));
  app.route('/storage/v1', storageRoutes(context));
  app.route('/realtime/v1', realtimeRoutes(context));
  app.route('/functions/v1', functionRoutes(context));
  app.route('/mail', mailRoutes(context));

  app.route('/rest/v1', restRoutes(context));

  app.all(DOORS, (request) => request.json({ message: 'Not found' }, 404));
  app.route('/', pages);

  app.onError((error, request) => {
    if (error instanceof TokenRefused) {
      const { code, message } = error;
      return request.json({ code, message, details: null, hint: null }, 401);
    }
    // Not the whole error: that of a database holds the values of the statement.
    console.error(error.stack);
    return request.json({ code: 'XX000', message: 'Internal error', details: null, hint: null }, 500);
  });
  return app;
}
