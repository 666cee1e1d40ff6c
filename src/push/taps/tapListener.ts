import { parseCallLink } from '../../calls/signals/callLink.ts';
import { hasDeclineFlag } from '../../calls/signals/declineToken.ts';
import { emit } from '../../core/events/windowEvents.ts';
import { isNativeShell } from '../../core/native/platform.ts';
import { stringifyPayloadValues } from '../../core/navigation/pushPayload.ts';
import { queueNotificationTap } from './tapQueue.ts';

/** What the service worker tells a page about a clicked notification. */
export type WorkerPushMessage =
  { type: 'doroz-push'; data?: Record<string, unknown> } | { type: 'doroz-call-decline'; conversationId: string };

/**
 * Call it once, before the page's first `await`: the browser holds a worker's messages back only until the document
 * is parsed, and a page that a tap has just opened gets one.
 */
export function startPushTapListener(): void {
  if (isNativeShell()) {
    import('../registration/nativeListeners.ts')
      .then(({ attachNativePushListeners }) => attachNativePushListeners())
      .catch((failure) => console.warn('[push] tap listener', failure));
  } else {
    navigator.serviceWorker?.addEventListener('message', ({ data }) => hearWorker(data));
    hearCallLink();
  }
}

/** The service worker opens a page for a tapped call by a link. One that declines is the call line's to judge. */
function hearCallLink(): void {
  const link = parseCallLink(location.search);
  if (link && !hasDeclineFlag(location.search)) queueNotificationTap({ ...link, type: 'dm_call' });
}

function hearWorker(message: WorkerPushMessage | null): void {
  if (message?.type === 'doroz-push') queueNotificationTap(stringifyPayloadValues(message.data ?? {}));
  if (message?.type === 'doroz-call-decline') {
    const conversationId = String(message.conversationId ?? '').trim();
    if (conversationId) emit('doroz-call-decline', { conversationId });
  }
}
