import { existsSync } from 'node:fs';
import { join } from 'node:path';
import { pathToFileURL } from 'node:url';

type Handler = (request: Request) => Response | Promise<Response>;

const handlers = new Map<string, Handler>();
let lastStart: Promise<unknown> = Promise.resolve();

/** Starts the function at its first call; undefined when the backend folder has none of that name. */
export async function loadFunction(backendDir: string, name: string): Promise<Handler | undefined> {
  const file = join(backendDir, 'functions', name, 'index.ts');
  if (!/^[a-z][\w-]*$/i.test(name) || !existsSync(file)) return undefined;
  const known = handlers.get(file);
  if (known) return known;
  // One after the other: `Deno.serve` is not told which function calls it.
  const start = lastStart.then(() => handlers.get(file) ?? startFunction(file));
  lastStart = start.catch(() => undefined);
  return start;
}

/** As on the platform, where a function hands its handler to `Deno.serve`. */
async function startFunction(file: string): Promise<Handler> {
  const platform = {
    serve: (handle: Handler) => void handlers.set(file, handle),
    env: { get: (name: string) => process.env[name] },
  };
  Object.assign(globalThis, { Deno: platform });
  await import(/* @vite-ignore */ pathToFileURL(file).href);
  const handle = handlers.get(file);
  if (!handle) throw new Error(`${file} does not call Deno.serve`);
  return handle;
}
