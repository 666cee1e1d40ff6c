import type { BrowserContext, Page, Worker } from 'playwright-core';

/**
 * A browser under test reaches no push service, so the subscription and the permission question are played here.
 * What they answer is kept with the site, as a browser keeps it.
 */
export function playPushService(device: BrowserContext, subscription: object): Promise<unknown> {
  return device.addInitScript((json) => {
    /** What is kept of a subscription is the server's key that it was made for. */
    const subscribed = (key: string) => ({
      options: { applicationServerKey: Uint8Array.from(key.split(','), Number).buffer },
      toJSON: () => json,
      async unsubscribe() {
        localStorage.removeItem('played-subscription');
        return true;
      },
    });
    const held = () => localStorage.getItem('played-subscription');
    Object.assign(PushManager.prototype, {
      getSubscription: async () => (held() ? subscribed(held()!) : null),
      async subscribe({ applicationServerKey }: { applicationServerKey: Uint8Array }) {
        if (applicationServerKey.length !== 65) throw new Error('Not a P-256 key');
        if (held()) throw new Error('Subscribed with another key');
        localStorage.setItem('played-subscription', applicationServerKey.join());
        return subscribed(held()!);
      },
    });
    Object.defineProperty(Notification, 'permission', {
      get: () => localStorage.getItem('played-permission') ?? 'default',
    });
    Notification.requestPermission = async () => {
      localStorage.setItem('played-permission', 'granted');
      return 'granted';
    };
  }, subscription);
}

/** The worker's scope, with what `reachWorker` adds to it. */
declare const self: EventTarget & {
  registration: ServiceWorkerRegistration;
  clients: { matchAll(options: object): Promise<object[]>; openWindow(url: string): Promise<object> };
  NotificationEvent: new (type: string, init: object) => Event;
  WindowClient: { prototype: { focus(): Promise<void> } };
  shown: Promise<void>;
  opened: Promise<string>;
};

/** Real push events for the application's service worker, and clicks on what it shows. Needs no page of the application. */
export async function reachWorker(device: BrowserContext, origin: string) {
  const devtools = await device.newCDPSession(await device.newPage());
  const registered = new Promise<string>((resolve) =>
    devtools.on('ServiceWorker.workerRegistrationUpdated', ({ registrations: [first] }) => {
      if (first) resolve(first.registrationId);
    }),
  );
  await devtools.send('ServiceWorker.enable');
  const registrationId = await registered;
  const [worker] = device.serviceWorkers();

  return {
    /** Gives the notifications that stand afterwards. */
    async push(payload: object) {
      await worker.evaluate(awaitNextNotification);
      await devtools.send('ServiceWorker.deliverPushMessage', {
        origin,
        registrationId,
        data: JSON.stringify(payload),
      });
      return worker.evaluate(async () => {
        await self.shown;
        const all = await self.registration.getNotifications();
        return all.map(({ title, body, tag }) => ({ title, body, tag }));
      });
    },

    clickWhileOpen: (tag: string) => click(worker, tag, ''),

    /** Gives the page that the worker opens, and the address that it asked for. */
    async clickWhileClosed(tag: string, action = ''): Promise<{ page: Page; url: string }> {
      await worker.evaluate(awaitNextWindow);
      const clicked = click(worker, tag, action);
      const url = await worker.evaluate(() => self.opened);
      const page = await device.newPage();
      await Promise.all([page.goto(origin + url), clicked]);
      return { page, url };
    },
  };
}

/**
 * Asking for the list while a notification is being shown loses it.
 * This browser has no list to keep them in: what asks for no answer is gone after 25 seconds, long before a busy test clicks it.
 */
function awaitNextNotification(): void {
  const { showNotification } = ServiceWorkerRegistration.prototype;
  self.shown = new Promise((resolve) => {
    self.registration.showNotification = (title, options) =>
      showNotification.call(self.registration, title, { ...options, requireInteraction: true }).then(resolve);
  });
}

/** Only a real click may open a window: the test opens it, and the worker gets it as early as it exists. */
function awaitNextWindow(): void {
  self.opened = new Promise((resolve) => {
    self.clients.openWindow = async (url) => {
      resolve(url);
      for (;;) {
        const [page] = await self.clients.matchAll({ type: 'window', includeUncontrolled: true });
        if (page) return page;
      }
    };
  });
}

function click(worker: Worker, tag: string, action: string): Promise<void> {
  return worker.evaluate(
    async ([tag, action]) => {
      self.WindowClient.prototype.focus = async () => undefined;
      const [notification] = await self.registration.getNotifications({ tag });
      const work: Promise<unknown>[] = [];
      const event = new self.NotificationEvent('notificationclick', { notification, action });
      self.dispatchEvent(Object.assign(event, { waitUntil: (step: Promise<unknown>) => work.push(step) }));
      await Promise.all(work);
    },
    [tag, action],
  );
}
