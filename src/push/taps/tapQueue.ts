import { normalizePushPayload, type PushPayload } from '../../core/navigation/pushPayload.ts';

type TapRouter = (tap: PushPayload) => void;

/** A tap may start the application, or come before anybody is signed in. Only the latest waits. */
let pendingTap: PushPayload | null = null;
let router: TapRouter | null = null;

export function queueNotificationTap(payload: unknown): void {
  pendingTap = normalizePushPayload(payload);
  flushPendingTap();
}

/** Hands over the waiting tap and all later ones, until the returned function is called. */
export function vudoTapRouterReady(route: TapRouter): () => void {
  router = route;
  flushPendingTap();
  return () => {
    router = null;
  };
}

function flushPendingTap(): void {
  const tap = pendingTap;
  if (!tap || !router) return;
  pendingTap = null;
  router(tap);
}
