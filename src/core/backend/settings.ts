export interface BackendSettings {
  backendUrl: string;
  anonKey: string;
  /** Public key with which the browser subscribes to pushes; empty when the deployment sends none. */
  webPushKey: string;
}

declare global {
  interface Window {
    /** Put into the page by a server that serves application and backend together. */
    __DUROZ__?: Partial<BackendSettings>;
  }
}

/** What the build names wins; otherwise the page's own server is the backend. */
export function readSettings(): BackendSettings {
  const page = typeof window === 'undefined' ? undefined : window.__DUROZ__;
  const build = import.meta.env;
  return {
    backendUrl: build?.VITE_BACKEND_URL || page?.backendUrl || ownOrigin(),
    anonKey: build?.VITE_BACKEND_ANON_KEY || page?.anonKey || 'missing-key',
    webPushKey: build?.VITE_WEB_PUSH_KEY || page?.webPushKey || '',
  };
}

function ownOrigin(): string {
  const origin = typeof location === 'undefined' ? '' : location.origin;
  return origin.startsWith('http') ? origin : 'http://backend.invalid';
}
