import 'fake-indexeddb/auto';
import { randomUUID } from 'node:crypto';
import { IDBFactory } from 'fake-indexeddb';
import { afterAll, beforeAll, beforeEach, vi } from 'vitest';
import { WebSocket } from 'ws';
import { startTestServer, type TestServer } from '../../../server/testing/testServer.ts';
import { isSessionKey } from '../auth/restoreSession.ts';

const PASSWORD = 'лесной-дом-7';

/**
 * How the next requests end: as they should, before they reach the server, with their answer lost on the way, with that
 * of a gateway in its place, or with the answer to their repetition: a browser sends a request again by itself when a
 * connection that it had kept open breaks.
 */
export type RequestFate = 'answered' | 'not sent' | 'answer lost' | 'gateway answers' | 'sent twice';

/**
 * A device with a signed-in person. Its tabs are separate copies of the application that share what the device stores;
 * the network can go, and can break in the middle of a request.
 */
export async function createOfflineDevice(server: TestServer) {
  const stored = new Map<string, string>();
  const ordinaryFetch = globalThis.fetch;
  const device = {
    isOnline: true,
    fates: [] as RequestFate[],
    beforeRequest: async () => {},
    conflicts: [] as { message: string; rowId?: string }[],
  };

  vi.stubGlobal(
    'window',
    Object.assign(new EventTarget(), { __DUROZ__: { backendUrl: server.url, anonKey: server.anonKey } }),
  );
  vi.stubGlobal('WebSocket', WebSocket);
  vi.stubGlobal('localStorage', {
    getItem: (key: string) => stored.get(key) ?? null,
    setItem: (key: string, value: string) => stored.set(key, value),
    removeItem: (key: string) => stored.delete(key),
    key: (index: number) => [...stored.keys()][index] ?? null,
    get length() {
      return stored.size;
    },
  });
  vi.stubGlobal('navigator', {
    get onLine() {
      return device.isOnline;
    },
    locks: createLocks(),
  });
  vi.stubGlobal('fetch', async (...request: Parameters<typeof fetch>) => {
    await device.beforeRequest();
    const fate = device.isOnline ? (device.fates.shift() ?? 'answered') : 'not sent';
    if (fate === 'not sent') throw new TypeError('Failed to fetch');
    if (fate === 'sent twice') await ordinaryFetch(...request);
    const answer = await ordinaryFetch(...request);
    if (fate === 'answer lost') throw new TypeError('Load failed');
    return fate === 'gateway answers' ? new Response('<h1>Gateway Time-out</h1>', { status: 504 }) : answer;
  });
  window.addEventListener('doroz-sync-conflict', (event) => device.conflicts.push((event as CustomEvent).detail));

  async function openTab() {
    vi.resetModules();
    const { supabase } = await import('../backend/client.ts');
    const { warehouseDataModule } = await import('../warehouse/warehouseModule.ts');
    const { flushOfflineQueue } = await import('../offline/flushQueue.ts');
    const queue = await import('../offline/queueStore.ts');
    void supabase.auth.stopAutoRefresh();
    return { supabase, warehouse: warehouseDataModule, flush: flushOfflineQueue, queue };
  }

  /** Another person takes the device; what it stores stays. */
  async function signIn(name = 'Анна Лесная'): Promise<{ userId: string; workspaceId: string }> {
    const { supabase } = await openTab();
    await supabase.auth.signOut({ scope: 'local' });
    const email = `${randomUUID()}@example.com`;
    await supabase.auth.signUp({ email, password: PASSWORD, options: { data: { full_name: name } } });
    await server.database.query('update auth.users set email_confirmed_at = now() where email = $1', [email]);
    const { data, error } = await supabase.auth.signInWithPassword({ email, password: PASSWORD });
    if (error) throw error;
    const { rows } = await server.database.query<{ id: string }>(
      'select id from public.workspaces where owner_id = $1 limit 1',
      [data.user.id],
    );
    return { userId: data.user.id, workspaceId: rows[0].id };
  }

  /** As after a night in the drawer: the next request has to renew the session first. */
  function expireSession(): void {
    for (const [key, text] of stored) {
      if (isSessionKey(key))
        stored.set(key, JSON.stringify({ ...JSON.parse(text), access_token: 'outdated', expires_at: 1 }));
    }
  }

  globalThis.indexedDB = new IDBFactory();
  return Object.assign(device, { openTab, signIn, expireSession });
}

type Device = Awaited<ReturnType<typeof createOfflineDevice>>;

export interface OfflineScene {
  server: TestServer;
  device: Device;
  tab: Awaited<ReturnType<Device['openTab']>>;
  userId: string;
  workspaceId: string;
}

/** One server for a test file, and for each test a new device with a signed-in person and an open tab. */
export function offlineScene(): OfflineScene {
  const scene = {} as OfflineScene;
  beforeAll(async () => {
    scene.server = await startTestServer();
  });
  beforeEach(async () => {
    vi.unstubAllGlobals();
    scene.device = await createOfflineDevice(scene.server);
    Object.assign(scene, await scene.device.signIn());
    scene.tab = await scene.device.openTab();
  });
  afterAll(async () => {
    vi.unstubAllGlobals();
    await scene.server.close();
  });
  return scene;
}

/** Node 20 has no locks between tabs. */
export function createLocks() {
  const lastTurns = new Map<string, Promise<unknown>>();
  return {
    request: (name: string, ...rest: unknown[]) => {
      const work = rest.pop() as (lock: object) => unknown;
      const turn = Promise.resolve(lastTurns.get(name)).then(() => work({}));
      lastTurns.set(
        name,
        turn.catch(() => undefined),
      );
      return turn;
    },
  };
}
