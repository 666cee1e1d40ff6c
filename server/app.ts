/*
 * Builds the one request listener of the server, which picks by the path between the REST API, the
 * other four APIs and the site with its mails and pages. Both API listeners share one
 * `MemoryShares` and pass through `crossOrigin`; the site does neither.
 */
import type { RequestListener } from 'node:http';
import { getRequestListener } from '@hono/node-server';
import { Hono } from 'hono';
import { authRoutes } from './auth/authRoutes.ts';
import type { OnNode, ServerContext } from './context.ts';
import { crossOrigin } from './crossOrigin.ts';
import { describeFailure, failureOf } from './failure.ts';
import { functionRoutes } from './functions/functionRoutes.ts';
import { mailRoutes } from './mail/mailRoutes.ts';
import { MemoryShares } from './memoryShares.ts';
import { realtimeRoutes } from './realtime/realtimeRoutes.ts';
import { restApi } from './rest/restApi.ts';
import { storageRoutes } from './storage/storageRoutes.ts';

/**
 * The end makes sure that `v1` is a whole part of the path: `/rest/v1/items` and `/rest/v1?x`
 * match, while `/rest/v10` goes to the site.
 */
const API = /^\/(rest|auth|storage|realtime|functions)\/v1(?![^/?])/;

/** All APIs of the server at one address, each under the path that the client library expects. */
export function createApp(context: ServerContext, pages: Hono<OnNode>): RequestListener {
  const memory = new MemoryShares(context);
  // This is a listener of Node already, so errors in it don't reach the handler in `listenerOf`.
  const rest = crossOrigin(memory.guard(restApi(context, memory)));
  const otherApis = crossOrigin(
    memory.guard(
      listenerOf(
        new Hono()
          .route('/auth/v1', authRoutes(context))
          .route('/storage/v1', storageRoutes(context))
          .route('/realtime/v1', realtimeRoutes(context))
          .route('/functions/v1', functionRoutes(context))
          .notFound((request) => request.json({ message: 'Not found' }, 404)),
      ),
    ),
  );
  // Hono tries routes in the order they were added, so `/mail` has to come before the pages at the
  // root.
  const site = listenerOf(new Hono().route('/mail', mailRoutes(context)).route('/', pages));

  return (request, response) => {
    const api = request.url?.match(API)?.[1];
    if (api === 'rest') return rest(request, response);
    return api ? otherApis(request, response) : site(request, response);
  };
}

function listenerOf(routes: Hono): RequestListener {
  routes.onError((error) => {
    const failure = failureOf(error);
    return Response.json(describeFailure(failure), { status: failure.status });
  });
  return getRequestListener(routes.fetch);
}
