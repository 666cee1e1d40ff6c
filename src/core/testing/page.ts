import 'fake-indexeddb/auto';
import { IDBFactory } from 'fake-indexeddb';
import { Window } from 'happy-dom';
import { createElement } from 'react';
import { vi } from 'vitest';
import { WebSocket } from 'ws';
import type { AuthContextValue } from '../auth/authContext.ts';

const window = new Window({ url: 'http://localhost/' });
Object.assign(globalThis, {
  window,
  document: window.document,
  location: window.location,
  history: window.history,
  navigator: window.navigator,
  localStorage: window.localStorage,
  sessionStorage: window.sessionStorage,
  CustomEvent: window.CustomEvent,
  Event: window.Event,
  WebSocket,
});

/** The page that is open; there is one at a time, since they share this process. */
let close = () => {};

/**
 * The application on a device without a browser: window and storages are there, and requests go through Node to a
 * running server. Each `open` loads the application anew and keeps what the device has stored.
 */
export function createDevice(server: { url: string; anonKey: string }) {
  close();
  localStorage.clear();
  sessionStorage.clear();
  globalThis.indexedDB = new IDBFactory();

  return {
    async open(path = '/') {
      close();
      vi.resetModules();
      window.happyDOM.setURL(`${server.url}${path}`);
      Object.assign(window, { __DUROZ__: { backendUrl: server.url, anonKey: server.anonKey } });
      const { createRoot } = await import('react-dom/client');
      const { flushSync } = await import('react-dom');
      const { supabase } = await import('../backend/client.ts');
      const { AuthProvider } = await import('../auth/AuthProvider.tsx');
      const { AuthContext } = await import('../auth/authContext.ts');

      let latest: AuthContextValue | null = null;
      const read = createElement(AuthContext.Consumer, {
        children(value) {
          latest = value;
          return null;
        },
      });
      const root = createRoot(document.createElement('div'));
      flushSync(() => root.render(createElement(AuthProvider, null, read)));
      close = () => {
        root.unmount();
        void supabase.auth.dispose();
        void supabase.removeAllChannels();
      };
      return { supabase, auth: () => latest!, close };
    },
  };
}
