import type { MiddlewareHandler } from 'hono';

/**
 * Pages of any address may use the doors; what a request may do depends on its token alone. The headers go onto the
 * finished answer: set earlier, they would make each answer be copied piece by piece.
 */
export const crossOrigin: MiddlewareHandler = async (request, next) => {
  if (request.req.method === 'OPTIONS') {
    return request.body(null, 204, {
      'Access-Control-Allow-Origin': '*',
      'Access-Control-Allow-Methods': 'GET, HEAD, POST, PUT, PATCH, DELETE',
      'Access-Control-Allow-Headers': request.req.header('access-control-request-headers') ?? '*',
      'Access-Control-Max-Age': '3600',
    });
  }
  await next();
  request.res.headers.set('Access-Control-Allow-Origin', '*');
  request.res.headers.set('Access-Control-Expose-Headers', 'Content-Range, Content-Disposition');
};
