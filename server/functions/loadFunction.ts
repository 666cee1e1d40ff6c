import { existsSync } from 'node:fs';
import { join } from 'node:path';
import { pathToFileURL } from 'node:url';

type Handler = (request: Request) => Promise<Response>;

/**
 * The platform starts `index.ts`, which only hands `handle` to it. Here the handler is imported itself, at the first call;
 * undefined when the backend folder has no such function.
 */
export async function loadFunction(backendDir: string, name: string): Promise<Handler | undefined> {
  const file = join(backendDir, 'functions', name, 'handler.ts');
  if (!/^[a-z][\w-]*$/i.test(name) || !existsSync(file)) return undefined;
  const { handle } = (await import(/* @vite-ignore */ pathToFileURL(file).href)) as { handle: Handler };
  return handle;
}
