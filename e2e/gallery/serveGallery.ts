/*
 * Starts a Vite development server for the gallery page and returns its address with a function
 * that stops it; the caller has to call `close`.
 */
import { fileURLToPath } from 'node:url';
import tailwind from '@tailwindcss/vite';
import react from '@vitejs/plugin-react';
import { createServer } from 'vite';

const here = fileURLToPath(new URL('.', import.meta.url));

/** Serves the gallery on a free port. */
export async function serveGallery(): Promise<{ url: string; close: () => Promise<void> }> {
  // No config file is read, so the plugins are named here. The root is this folder, but the
  // sections import from `src`, hence the wider `fs.allow`.
  const server = await createServer({
    configFile: false,
    root: here,
    publicDir: fileURLToPath(new URL('../../public', import.meta.url)),
    cacheDir: fileURLToPath(new URL('../../.cache/gallery', import.meta.url)),
    plugins: [react(), tailwind()],
    server: { port: 0, host: '127.0.0.1', fs: { allow: [fileURLToPath(new URL('../..', import.meta.url))] } },
    logLevel: 'warn',
  });
  await server.listen();
  // Port 0 lets the system choose, so the real number is known only after `listen`.
  const address = server.httpServer?.address();
  if (!address || typeof address === 'string') throw new Error('The gallery got no port');
  return { url: `http://127.0.0.1:${address.port}/`, close: () => server.close() };
}
