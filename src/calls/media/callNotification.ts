import { tx } from '../../core/i18n/translate.ts';
import { isNativeShell } from '../../core/native/platform.ts';
import type { CallInfo, CallKind } from '../../core/navigation/callContext.ts';

/** The push of a call has the same tag, so the two never stand side by side. */
const tagOf = (conversationId: string) => `call-${conversationId}`;

export const incomingCallText = (kind: CallKind): string =>
  kind === 'video' ? tx('Входящий видеозвонок') : tx('Входящий звонок');

export function incomingCallNotice({ conversationId, callId = '', peerName, kind }: CallInfo) {
  return {
    title: peerName,
    body: incomingCallText(kind),
    tag: tagOf(conversationId),
    data: { type: 'dm_call', entity_type: `dm_call_${kind}`, entity_id: conversationId, notification_id: callId },
  };
}

let shownByPage: Notification | null = null;
/** Showing and closing take turns, or a call that ends at once would leave its notification behind. */
let turns = Promise.resolve();

function inTurn(work: (worker: ServiceWorkerRegistration | undefined) => Promise<void>): void {
  if (isNativeShell() || typeof Notification === 'undefined' || Notification.permission !== 'granted') return;
  turns = turns.then(async () => work(await navigator.serviceWorker?.getRegistration())).catch(() => undefined);
}

/** Through the service worker where there is one: browsers on Android refuse a notification made by the page. */
export function showCallNotification(call: CallInfo): void {
  const { title, ...content } = incomingCallNotice(call);
  const options = { ...content, icon: '/icons/icon-192.png', requireInteraction: true };
  inTurn(async (worker) => {
    if (worker?.active) return worker.showNotification(title, options);
    shownByPage?.close();
    const notification = new Notification(title, options);
    notification.onclick = () => {
      window.focus();
      notification.close();
    };
    shownByPage = notification;
  });
}

export function closeCallNotification(conversationId: string): void {
  const tag = tagOf(conversationId);
  inTurn(async (worker) => {
    if (shownByPage?.tag === tag) shownByPage.close();
    for (const notification of (await worker?.getNotifications({ tag })) ?? []) notification.close();
  });
}
