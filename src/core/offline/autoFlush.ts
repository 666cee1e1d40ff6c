import { onAppResume } from '../live/appResume.ts';
import { isBrowserOffline, onConnectivityChange } from './connectivity.ts';
import { flushOfflineQueue } from './flushQueue.ts';
import { countPendingMutations } from './queueStore.ts';

/** For what the other signals miss: a network that was there but did not carry anything. */
const RETRY_MS = 60_000;

/** Sends the current workspace's waiting writes whenever the network may have returned. Returns the stop function. */
export function startOfflineAutoFlush(currentWorkspaceId: () => string | null | undefined): () => void {
  const flush = async () => {
    const workspaceId = currentWorkspaceId();
    if (!workspaceId || isBrowserOffline() || (await countPendingMutations(workspaceId)) === 0) return;
    await flushOfflineQueue(workspaceId);
  };
  // A failure to read the queue shows again at the next signal.
  const tryFlush = () => void flush().catch(() => undefined);
  const onQueue = (event: Event) => {
    // Written although the device is online, behind earlier writes of the same row.
    if ((event as CustomEvent<{ draft?: boolean }>).detail.draft === false) tryFlush();
  };

  tryFlush();
  const stops = [onConnectivityChange(tryFlush), onAppResume(tryFlush)];
  const timer = setInterval(tryFlush, RETRY_MS);
  window.addEventListener('doroz-offline-queue', onQueue);
  return () => {
    for (const stop of stops) stop();
    clearInterval(timer);
    window.removeEventListener('doroz-offline-queue', onQueue);
  };
}
