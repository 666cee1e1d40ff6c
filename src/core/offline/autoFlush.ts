import { onWindowEvent } from '../events/windowEvents.ts';
import { onAppResume } from '../live/appResume.ts';
import { isBrowserOffline, onConnectivityChange } from './connectivity.ts';
import { flushOfflineQueue } from './flushQueue.ts';
import { type OfflineMutation, readLiveMutations } from './queueStore.ts';

/** For what the other signals miss: a network that was there but did not carry anything. */
const RETRY_MS = 60_000;

/** Sends the waiting writes whenever the network may have returned. Returns the stop function. */
export function startOfflineAutoFlush(currentWorkspaceId: () => string | null | undefined): () => void {
  const flush = async (isReason: (entry: OfflineMutation) => boolean) => {
    const waiting = isBrowserOffline() ? [] : await readLiveMutations();
    if (!waiting.some(isReason)) return;
    const current = currentWorkspaceId();
    // Spaces that are not open have drafts too.
    await flushOfflineQueue(current && waiting.every(({ workspaceId }) => workspaceId === current) ? current : '');
  };
  // A failure to read the queue shows again at the next signal.
  const flushAll = () => void flush(() => true).catch(() => undefined);
  // What the server has refused is not tried, and complained of, every minute and at every look at the phone.
  const flushUnsent = () => void flush(({ status }) => status !== 'error').catch(() => undefined);
  const stopHearing = onWindowEvent('doroz-offline-queue', ({ draft }) => {
    // Written although the device is online, behind earlier writes of the same row.
    if (draft === false) flushUnsent();
  });

  flushAll();
  const stops = [onConnectivityChange(flushAll), onAppResume(flushUnsent), stopHearing];
  const timer = setInterval(flushUnsent, RETRY_MS);
  return () => {
    for (const stop of stops) stop();
    clearInterval(timer);
  };
}
