import { afterAll, afterEach, beforeEach, vi } from 'vitest';
import { startTestServer, type TestServer } from '../../../server/testing/testServer.ts';

/** One running server for the tests of a file. */
export async function openServer(): Promise<TestServer> {
  const server = await startTestServer();
  afterAll(() => server.close());
  beforeEach(() => {
    // The backend client reports every lost request, and every reload within this process.
    vi.spyOn(console, 'warn').mockReturnValue();
    vi.spyOn(console, 'error').mockReturnValue();
  });
  afterEach(() => {
    vi.unstubAllGlobals();
    vi.restoreAllMocks();
    vi.useRealTimers();
  });
  return server;
}

/** Requests to an address fail without an answer that means anything. */
export function breakRequests(address: string): void {
  const realFetch = globalThis.fetch;
  vi.stubGlobal('fetch', (input: string, init?: RequestInit) =>
    String(input).includes(address) ? new Response('Out of order', { status: 500 }) : realFetch(input, init),
  );
}
