import 'fake-indexeddb/auto';
import { vi } from 'vitest';
import { WebSocket } from 'ws';
import type { TestServer } from '../../../../server/testing/testServer.ts';

/** What becomes of a tab's next write. */
export type WriteFate = 'answered' | 'not sent' | 'answer lost' | 'held up';

/** The network lets a request through only after the page has given it up. */
const HELD_UP_MS = 14_000;

interface Network {
  isUp: boolean;
  /** Of the next writes of messages. */
  fates: WriteFate[];
  /** How long the next answers take, in milliseconds: so they overtake each other and the row changes. */
  delays: number[];
  sockets: Set<WebSocket>;
}

export type ChatTab = Awaited<ReturnType<ReturnType<typeof chatTabsOf>>>;

/**
 * Gives the function that opens a tab: a copy of the application with a signed-in person and a network of its own.
 * All of them live in this process at once, and are told apart by the host name under which they know the server.
 */
export function chatTabsOf(server: TestServer) {
  const networks = new Map<string, Network>();
  const route = (address: unknown) => {
    const url = new URL(String(address));
    const network = networks.get(url.hostname);
    if (network) url.host = new URL(server.url).host;
    return { url, network };
  };

  const ordinaryFetch = globalThis.fetch;
  vi.stubGlobal('fetch', async (address: string, init?: RequestInit) => {
    const { url, network } = route(address);
    if (!network) return ordinaryFetch(address, init);
    const isWrite = init?.method !== 'GET' && url.pathname.includes('team_chat_');
    const fate = network.isUp ? (isWrite && network.fates.shift()) || 'answered' : 'not sent';
    if (fate === 'not sent') throw new TypeError('Failed to fetch');
    if (fate === 'held up') await new Promise((resolve) => setTimeout(resolve, HELD_UP_MS));
    const answer = await ordinaryFetch(url, init);
    await new Promise((resolve) => setTimeout(resolve, network.delays.shift() ?? 0));
    if (fate === 'answer lost' || !network.isUp) throw new TypeError('Failed to fetch');
    return answer;
  });
  vi.stubGlobal(
    'WebSocket',
    class extends WebSocket {
      constructor(address: string) {
        const { url, network } = route(address);
        super(network?.isUp === false ? 'ws://127.0.0.1:1' : url);
        network?.sockets.add(this);
      }
    },
  );
  vi.stubGlobal(
    'window',
    Object.assign(new EventTarget(), { __DUROZ__: { backendUrl: server.url, anonKey: server.anonKey } }),
  );

  // A page that a test has left is still there, and would answer for its sends.
  vi.stubGlobal('BroadcastChannel', undefined);

  const deviceValues = new Map<string, string>();
  vi.stubGlobal('localStorage', {
    getItem: (key: string) => deviceValues.get(key) ?? null,
    setItem: (key: string, value: string) => deviceValues.set(key, value),
    removeItem: (key: string) => deviceValues.delete(key),
  });

  return async function openTab(userId: string) {
    const host = `tab${networks.size}.test`;
    const network: Network = { isUp: true, fates: [], delays: [], sockets: new Set() };
    networks.set(host, network);

    vi.resetModules();
    const backend = await import('../../../core/backend/client.ts');
    backend.connectBackend({ backendUrl: `http://${host}`, anonKey: server.anonKey });
    await backend.supabase.auth.setSession(await server.openSession(userId));
    void backend.supabase.auth.stopAutoRefresh();
    const { ThreadStore } = await import('../state/threadStore.ts');
    const { ComposerStore } = await import('../state/composerStore.ts');

    return {
      userId,
      network,
      supabase: backend.supabase,
      ...(await import('../state/changeMessages.ts')),
      ...(await import('../state/followThread.ts')),
      ...(await import('../state/forwardMessage.ts')),
      ...(await import('../state/readMarker.ts')),
      ...(await import('../../data/unreadCounts.ts')),
      /** As after a reload of the page: nothing in memory, only the device's copy. */
      newConversation(conversationId: string) {
        const thread = new ThreadStore(userId, conversationId);
        return { thread, composer: new ComposerStore(thread) };
      },
      /** The connection dies without the device noticing that it is offline. */
      cutNetwork() {
        network.isUp = false;
        for (const socket of network.sockets) socket.terminate();
        network.sockets.clear();
      },
    };
  };
}
