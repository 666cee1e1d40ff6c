/*
 * Turns the browser's push subscription into a token, its JSON text, and passes that to
 * `savePushToken` for the user. `enable` asks for permission first and throws when it can't
 * finish, while `start` returns quietly unless permission was already granted. Both get the token
 * from `subscribeWebPush`, which reuses a subscription made for the configured key and replaces
 * any other. The methods that look up or remove a subscription use `findSubscription`, which takes
 * the worker registration as it is and doesn't wait for one.
 */
import { readSettings } from '../../core/backend/settings.ts';
import { withTimeout } from '../../core/backend/withTimeout.ts';
import { base64ToBytes, bytesToBase64 } from '../../core/chatKeys/base64.ts';
import { isIosDevice, isStandaloneApp } from '../../core/native/platform.ts';
import { PermissionRefused, type PushPermission, type PushPlatform } from './pushPlatform.ts';
import { pushState } from './pushState.ts';
import { savePushToken } from './pushTokens.ts';

const IOS_HOME_SCREEN_HINT = 'Чтобы получать уведомления на iPhone, добавь Dirud на Home Screen и открой с иконки.';
const UNAVAILABLE = 'Push недоступен на этом устройстве';
const WORKER_NOT_READY = 'Служба уведомлений ещё не готова. Обновите приложение и повторите попытку.';
const WORKER_WAIT_MS = 8000;

const hasNotifications = () => typeof Notification !== 'undefined';
const hasPushApi = () => 'serviceWorker' in navigator && 'PushManager' in window;
const needsHomeScreen = () => isIosDevice() && !isStandaloneApp();

/** Web Push through the application's service worker. */
export const webPush: PushPlatform = {
  async readPermission(): Promise<PushPermission> {
    if (!hasNotifications()) return 'unknown';
    // `default` means that the user hasn't decided yet; `granted` and `denied` pass through
    // unchanged.
    return Notification.permission === 'default' ? 'prompt' : Notification.permission;
  },

  async hasToken(permission) {
    if (permission !== 'granted') return false;
    try {
      return (await findSubscription()) !== null;
    } catch {
      // Only a lookup that throws falls back to the token in the shared state; one that finds
      // nothing gives false.
      return pushState.currentToken !== null;
    }
  },

  async enable(userId) {
    if (needsHomeScreen()) throw new Error(IOS_HOME_SCREEN_HINT);
    if (!hasNotifications()) throw new Error(UNAVAILABLE);
    // Nothing is awaited before this: Safari asks only in direct answer to a press.
    if ((await Notification.requestPermission()) !== 'granted') throw new PermissionRefused('Разрешение не выдано');
    // A refused save becomes an error here, because the user is waiting for an answer; `start`
    // ignores the same result.
    if (!(await savePushToken(await subscribeWebPush(), userId, 'web'))) {
      throw new Error(pushState.lastError ?? 'Не удалось сохранить подписку');
    }
  },

  async start(userId) {
    if (needsHomeScreen() || !hasNotifications() || Notification.permission !== 'granted') return;
    await savePushToken(await subscribeWebPush(), userId, 'web');
  },

  async readHeldToken() {
    const subscription = await findSubscription();
    return subscription && tokenOf(subscription);
  },

  async unregister() {
    const subscription = await findSubscription();
    // `unsubscribe` may answer false without throwing. With no subscription there is nothing to
    // undo, and the call succeeds.
    if (subscription && !(await subscription.unsubscribe())) {
      throw new Error('Не удалось отключить подписку устройства.');
    }
  },
};

async function subscribeWebPush(): Promise<string> {
  const { webPushKey } = readSettings();
  if (!hasPushApi() || !webPushKey) throw new Error(UNAVAILABLE);
  const { pushManager } = await waitForServiceWorker();
  // The URL-safe alphabet is changed to the standard one before decoding: `a-b_` becomes `a+b/`.
  const applicationServerKey = base64ToBytes(webPushKey.replaceAll('-', '+').replaceAll('_', '/'));
  const held = await pushManager.getSubscription();
  if (held && isMadeFor(held, applicationServerKey)) return tokenOf(held);
  // A browser takes no other key beside the old one.
  await held?.unsubscribe();
  const subscription = await pushManager.subscribe({ userVisibleOnly: true, applicationServerKey });
  if (!subscription) throw new Error('Не удалось подписаться на уведомления');
  return tokenOf(subscription);
}

/** The server may have new keys, and pushes under them don't reach a subscription to the old. */
function isMadeFor({ options }: PushSubscription, key: Uint8Array): boolean {
  // A subscription whose browser doesn't expose the key counts as matching and is kept. Otherwise
  // the keys are compared as text, since two buffers with equal bytes are not equal under `===`.
  return (
    !options?.applicationServerKey || bytesToBase64(new Uint8Array(options.applicationServerKey)) === bytesToBase64(key)
  );
}

async function waitForServiceWorker(): Promise<ServiceWorkerRegistration> {
  const registration = await navigator.serviceWorker.getRegistration();
  if (registration?.active) return registration;
  // `ready` doesn't reject when no worker becomes active; it just stays pending, so the wait needs
  // a limit.
  return withTimeout(navigator.serviceWorker.ready, WORKER_WAIT_MS, WORKER_NOT_READY);
}

async function findSubscription(): Promise<PushSubscription | null> {
  if (!hasPushApi()) return null;
  const registration = await navigator.serviceWorker.getRegistration();
  return (await registration?.pushManager.getSubscription()) ?? null;
}

const tokenOf = (subscription: PushSubscription) => JSON.stringify(subscription.toJSON());
