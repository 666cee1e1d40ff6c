import { vi } from 'vitest';
import type { TestServer } from '../../../../server/testing/testServer.ts';

/** Lets a test call functions as the platform runs them. The answer waits for their background work. */
export function runFunctionsHere(server: TestServer, settings: Record<string, string> = {}): () => Promise<void> {
  const work: Promise<unknown>[] = [];
  vi.stubGlobal('EdgeRuntime', { waitUntil: (promise: Promise<unknown>) => work.push(promise) });
  const given = {
    SUPABASE_URL: server.url,
    SUPABASE_ANON_KEY: server.anonKey,
    SUPABASE_SERVICE_ROLE_KEY: server.serviceKey,
  };
  for (const [name, value] of Object.entries({ ...given, ...settings })) vi.stubEnv(name, value);
  return async () => {
    await Promise.all(work.splice(0));
  };
}
