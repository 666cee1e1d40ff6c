import type { RequestListener } from 'node:http';

/** Pages of any address may use the APIs; what a request may do depends on its token alone. */
export function crossOrigin(api: RequestListener): RequestListener {
  return (request, response) => {
    response.setHeader('Access-Control-Allow-Origin', '*');
    if (request.method !== 'OPTIONS') {
      response.setHeader('Access-Control-Expose-Headers', 'Content-Range, Content-Disposition');
      return api(request, response);
    }
    response.writeHead(204, {
      'Access-Control-Allow-Methods': 'GET, HEAD, POST, PUT, PATCH, DELETE',
      'Access-Control-Allow-Headers': request.headers['access-control-request-headers'] ?? '*',
      'Access-Control-Max-Age': '3600',
    });
    response.end();
  };
}
