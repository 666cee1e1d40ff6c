import 'fake-indexeddb/auto';
import { IDBFactory } from 'fake-indexeddb';
import { Window } from 'happy-dom';
import { type Context, createElement, type ReactElement, type ReactNode } from 'react';
import { vi } from 'vitest';
import { WebSocket } from 'ws';

const window = new Window({ url: 'http://localhost/' });
Object.assign(globalThis, {
  window,
  document: window.document,
  location: window.location,
  history: window.history,
  localStorage: window.localStorage,
  sessionStorage: window.sessionStorage,
  CustomEvent: window.CustomEvent,
  Event: window.Event,
  WebSocket,
});
// Node has one of its own that can't be assigned.
Object.defineProperty(globalThis, 'navigator', { value: window.navigator, configurable: true, writable: true });

/** The page that is open; there is one at a time, since they share this process. */
let close = async () => {};

/**
 * The application on a device without a browser: window and storages are there, and requests go through Node to a
 * running server. Each `open` loads the application anew and keeps what the device has stored.
 */
export async function createDevice(server: { url: string; anonKey: string }) {
  await close();
  localStorage.clear();
  sessionStorage.clear();
  globalThis.indexedDB = new IDBFactory();

  return {
    async open(path = '/') {
      await close();
      vi.resetModules();
      window.happyDOM.setURL(`${server.url}${path}`);
      Object.assign(window, { __DUROZ__: { backendUrl: server.url, anonKey: server.anonKey } });
      const { createRoot } = await import('react-dom/client');
      const { flushSync } = await import('react-dom');
      const { supabase } = await import('../backend/client.ts');
      const { authStorage, authStorageSettled } = await import('../backend/authStorage.ts');
      const { AuthProvider } = await import('../auth/AuthProvider.tsx');
      const { AuthContext } = await import('../auth/authContext.ts');
      const { WorkspaceProvider } = await import('../workspace/WorkspaceProvider.tsx');
      const { WorkspaceContext } = await import('../workspace/workspaceContext.ts');

      const [readAuth, auth] = reader(AuthContext);
      const [readSpaces, spaces] = reader(WorkspaceContext);
      const root = createRoot(document.createElement('div'));
      const tree = createElement(AuthProvider, null, readAuth, createElement(WorkspaceProvider, null, readSpaces));
      flushSync(() => root.render(tree));
      close = async () => {
        root.unmount();
        void supabase.auth.dispose();
        void supabase.removeAllChannels();
        // What is still under way would sign the person in on the next device.
        Object.assign(authStorage, { getItem: () => null, setItem: () => undefined });
        await authStorageSettled();
        await new Promise((resolve) => setTimeout(resolve, 10));
      };
      /** For a hook that asks who is signed in and where they are; it sees what holds when it is rendered. */
      const wrapper = ({ children }: { children: ReactNode }) =>
        createElement(AuthContext, { value: auth() }, createElement(WorkspaceContext, { value: spaces() }, children));
      return { supabase, auth, spaces, wrapper, close };
    },
  };
}

/** An element that draws nothing, and a function that gives the context's value as last drawn. */
function reader<Value>(context: Context<Value | null>): [ReactElement, () => Value] {
  let latest: Value | null = null;
  const children = (value: Value | null) => {
    latest = value;
    return null;
  };
  return [createElement(context.Consumer, { children }), () => latest!];
}
