import { existsSync, readFileSync } from 'node:fs';
import { join } from 'node:path';
import { serveStatic } from '@hono/node-server/serve-static';
import { type Context, Hono } from 'hono';
import { compress } from 'hono/compress';
import { etag } from 'hono/etag';
import type { OnNode, ServerContext } from '../context.ts';
import { allowInlineScripts } from './inlineScripts.ts';
import { pageSettings } from './pageSettings.ts';

/** The built application. Every address without a file of its own is a place inside it. */
export function builtPages(context: ServerContext): Hono<OnNode> {
  const { pagesDir } = context.settings;
  const start = join(pagesDir, 'index.html');
  const pages = new Hono<OnNode>();
  if (!existsSync(start)) {
    return pages.get('*', (request) => request.text('The application is not built yet: npm run build', 404));
  }
  const files = serveStatic({ root: pagesDir });

  pages.use(compress());

  // Names of built files change with their content.
  const onFound = (_: string, request: Context) =>
    request.header('Cache-Control', 'public, max-age=31536000, immutable');
  pages.get('/assets/*', serveStatic({ root: pagesDir, onFound }));
  pages.get('/assets/*', (request) => request.notFound());

  pages.use(etag());
  pages.use(async (request, next) => {
    await next();
    request.header('Cache-Control', 'no-cache');
    request.header('X-Content-Type-Options', 'nosniff');
    // The library does not know this type, and some browsers play no sound under another.
    if (request.req.path.endsWith('.wav')) request.header('Content-Type', 'audio/wav');
    // Contracts for other systems are texts without an ending.
    if (request.req.path.startsWith('/integrations/')) request.header('Content-Type', 'text/plain; charset=utf-8');
  });
  // The start page needs its settings, so it is no mere file.
  pages.get('*', (request, next) => (/^\/(index\.html)?$/.test(request.req.path) ? next() : files(request, next)));
  pages.get('*', (request) => {
    const settings = `<script>${pageSettings(context)}</script>`;
    const page = allowInlineScripts(readFileSync(start, 'utf8').replace(/<head[^>]*>/, (head) => head + settings));
    // A page cannot forbid by itself that others put it into a frame.
    return request.html(page, 200, { 'X-Frame-Options': 'DENY', 'Content-Security-Policy': "frame-ancestors 'none'" });
  });
  return pages;
}
