import type { Plugin } from 'vite';
import { allowInlineScripts } from '../server/pages/inlineScripts.ts';

/** Completes the content policy of the start page: with its own scripts, and with the backend that the build names. */
export function contentPolicy(): Plugin {
  let backend = '';
  return {
    name: 'content-policy',
    configResolved: ({ env }) => {
      backend = env.VITE_BACKEND_URL ?? '';
    },
    transformIndexHtml: {
      order: 'post',
      handler: (page) => allowInlineScripts(page.replaceAll('__BACKEND__', backend)),
    },
  };
}
