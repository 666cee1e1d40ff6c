/*
 * Shows a notification for each push and, on a click, brings the user to a page that can act on
 * it. An open page gets a message and the focus. Without one, a call opens a link that carries its
 * details, and anything else opens an address and then sends the new page the message. The data
 * stored with the notification is all that a click has to go on, since the worker may have been
 * restarted in between.
 */
import { storeDeclineToken } from '../../calls/signals/declineToken.ts';
import type { WorkerPushMessage } from '../taps/tapListener.ts';
import { describeNotification } from './describeNotification.ts';
import { callOpenUrl, isCallPush, type PushBag, type PushData, pushBag } from './pushBag.ts';
import type { WorkerEvent } from './workerEvent.ts';

interface AppWindow {
  postMessage(message: WorkerPushMessage): void;
  focus(): Promise<unknown>;
}

interface WorkerEvents {
  activate: WorkerEvent;
  /**
   * `data` is null for a push without a payload, which is then described from an empty text.
   */
  push: WorkerEvent & { data: { text(): string } | null };
  notificationclick: WorkerEvent & { notification: Notification; action: string };
}

declare const self: {
  addEventListener<Name extends keyof WorkerEvents>(name: Name, listener: (event: WorkerEvents[Name]) => void): void;
  registration: ServiceWorkerRegistration;
  clients: {
    matchAll(options: { type: 'window'; includeUncontrolled: true }): Promise<AppWindow[]>;
    openWindow?(url: string): Promise<AppWindow | null>;
  };
};

/** Shows pushes and answers clicks on them, also while no page is open. */
export function handlePushes(): void {
  // Earlier versions kept the backend's answers there.
  self.addEventListener('activate', (event) => event.waitUntil(caches.delete('supabase-runtime')));

  self.addEventListener('push', (event) => {
    const { title, options } = describeNotification(event.data?.text() ?? '');
    // `waitUntil` keeps the browser from stopping the worker before the notification is shown.
    event.waitUntil(self.registration.showNotification(title, options));
  });

  self.addEventListener('notificationclick', (event) => {
    event.notification.close();
    // A click on the notification itself has an empty action, so everything except the decline
    // button counts as opening.
    event.waitUntil(followClick(event.notification.data ?? {}, event.action === 'decline'));
  });
}

async function followClick(data: PushData, declines: boolean): Promise<void> {
  const bag = pushBag(data);
  const message: WorkerPushMessage = declines
    ? { type: 'doroz-call-decline', conversationId: bag.entity_id }
    : { type: 'doroz-push', data };

  // Pages that this worker doesn't control yet are included; otherwise a second window could open
  // beside one of them.
  const [page] = await self.clients.matchAll({ type: 'window', includeUncontrolled: true });
  if (page) {
    // Posted before the focus is awaited, so a refused focus doesn't lose the message.
    page.postMessage(message);
    await page.focus();
  } else if (isCallPush(bag)) {
    await self.clients.openWindow?.(await callLink(bag, declines));
  } else {
    // The address names no chat or task: the new page learns of it as an open one would.
    const opened = await self.clients.openWindow?.(bag.navigate);
    opened?.postMessage(message);
  }
}

async function callLink(bag: PushBag, declines: boolean): Promise<string> {
  const link = callOpenUrl(bag, declines);
  // Appending with `&` relies on the link having a query, which `callOpenUrl` gives only when
  // there is an `entity_id`. The token is stored before the window opens.
  return declines && bag.entity_id ? `${link}&callAction=${await storeDeclineToken(bag.entity_id)}` : link;
}
