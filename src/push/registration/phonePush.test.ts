/*
 * Runs the push code of the phone's shell against a test server, with both Capacitor modules
 * replaced by one fake phone. The fake holds the permission, the tokens and the listeners; a test
 * changes its fields, calls the real push functions or fires plugin events, then compares the
 * phone's state with the rows in `push_tokens`. `signInOnPhone` must come first in a test, because
 * it resets the fake and signs a user up before the push modules are imported.
 */
import { expect, onTestFinished, test, vi } from 'vitest';
import { connectClient } from '../../../server/testing/testServer.ts';
import { signUp, signUpOn } from '../../core/testing/accounts.ts';
import { createDevice } from '../../core/testing/page.ts';
import { breakRequests, openServer } from '../../core/testing/server.ts';

/** A phone's shell with its push plugin and the application's own. */
const phone = vi.hoisted(() => {
  // The token is random, so phones of different tests never share a row in `push_tokens`, where a
  // token is unique.
  const newPhone = (platform = 'android') => ({
    platform,
    permission: 'prompt',
    /** What its owner answers to the system's question. */
    answer: 'granted',
    token: crypto.randomUUID() as string | null,
    voipToken: '',
    fullScreenIntent: true,
    isRegistered: false,
    channels: [] as string[],
    listeners: [] as { event: string; hear: (detail: unknown) => void }[],
  });
  const phone = {
    ...newPhone(),
    // Changes the object in place, because the mocks below and `fire` keep reading this same
    // `phone`.
    replace: (platform?: string) => Object.assign(phone, newPhone(platform)),
    fire(event: string, detail: unknown) {
      for (const listener of phone.listeners) if (listener.event === event) listener.hear(detail);
    },
  };
  return phone;
});

vi.mock('@capacitor/core', () => {
  const permissions = async () => ({ fullScreenIntent: phone.fullScreenIntent });
  return {
    Capacitor: { isNativePlatform: () => true, getPlatform: () => phone.platform, isPluginAvailable: () => true },
    // Every plugin registered through the core gets this one stub, so it carries the methods of
    // the wake plugin and the call permissions together.
    registerPlugin: () => ({
      addListener: async () => ({ remove() {} }),
      consumeVoipToken: async () => ({ token: phone.voipToken }),
      checkCallPermissions: permissions,
      requestCallPermissions: permissions,
    }),
  };
});

vi.mock('@capacitor/push-notifications', () => ({
  PushNotifications: {
    checkPermissions: async () => ({ receive: phone.permission }),
    // The owner's answer becomes the phone's permission, so later checks see it as well.
    async requestPermissions() {
      phone.permission = phone.answer;
      return { receive: phone.permission };
    },
    createChannel: async ({ id }: { id: string }) => phone.channels.push(id),
    // The event fires before this call resolves, as a stored token follows only after the
    // listener's own requests; the code under test has to wait for it.
    async register() {
      phone.isRegistered = true;
      if (phone.token) phone.fire('registration', { value: phone.token });
      else phone.fire('registrationError', { error: 'SERVICE_NOT_AVAILABLE', isRefused: false });
    },
    async unregister() {
      phone.isRegistered = false;
    },
    addListener: async (event: string, hear: () => void) => phone.listeners.push({ event, hear }),
    // `splice(0)` empties the array that `fire` loops over, so a detached listener hears nothing
    // more.
    removeAllListeners: async () => phone.listeners.splice(0),
  },
}));

const server = await openServer();

async function signInOnPhone(platform?: string) {
  phone.replace(platform);
  const user = await signUp(server, await createDevice(server));
  // Imported for its side effect: it adds `resetPushState` to the sign-out steps, which the
  // sign-out test relies on.
  await import('./usePushStart.ts');
  return { ...user, ...(await import('./pushControl.ts')) };
}

/**
 * Sorted in the query, so that a test can compare the whole list whatever order the rows were
 * written in.
 */
async function devicesOf(userId: string): Promise<string[]> {
  const query = 'select platform from push_tokens where user_id = $1 order by platform';
  return (await server.database.query<{ platform: string }>(query, [userId])).rows.map(({ platform }) => platform);
}

test('a quiet start asks nothing; turned off, the phone stays off', async () => {
  const { id, autoStartPush, enablePush, disablePush, getPushStatus } = await signInOnPhone();
  // The two starts overlap on purpose. The attach flag is set before the first await, so 4
  // listeners are expected and not 8.
  await Promise.all([autoStartPush(id), autoStartPush(id)]);
  expect([phone.permission, phone.isRegistered, phone.listeners.length]).toEqual(['prompt', false, 4]);

  expect(await enablePush(id)).toEqual({ ok: true });
  expect(await devicesOf(id)).toEqual(['android']);
  expect(phone.channels).toEqual(['doroz_messages_v2', 'doroz_calls_v3']);
  expect(await getPushStatus(id)).toMatchObject({ enabled: true });

  expect(await disablePush(id)).toEqual({ ok: true });
  // The opt-out alone must stop this start: the permission is still granted, so nothing else would
  // keep the phone from registering.
  await autoStartPush(id);
  expect([await devicesOf(id), phone.isRegistered]).toEqual([[], false]);
  expect(await getPushStatus(id)).toMatchObject({ enabled: false, optedOut: true });
});

test('a sign-out takes both tokens of an iPhone away, and the next user gets the phone', async () => {
  const { id, page, enablePush, autoStartPush } = await signInOnPhone('ios');
  // A second session of the same user with a row of its own. The sign-out must delete only the
  // tokens this phone knows, so the `android` row has to survive it.
  const otherPhone = connectClient(server, { auth: { persistSession: false, autoRefreshToken: false } });
  await otherPhone.auth.setSession(await server.openSession(id));
  await otherPhone.rpc('upsert_push_token', { p_token: 'her other phone', p_platform: 'android' }).throwOnError();
  phone.voipToken = 'voip';
  await enablePush(id);
  phone.voipToken = '';
  // `enablePush` doesn't wait for the VoIP token to be saved. The device's list is written after
  // the row, so once the token shows up here the row exists too.
  await expect.poll(() => localStorage.getItem(`doroz_push_device_tokens:${id}`)).toContain('voip');
  expect(await devicesOf(id)).toEqual(['android', 'ios', 'ios_voip']);

  await page.auth().signOut();
  expect(await devicesOf(id)).toEqual(['android']);

  const next = await signUpOn(page, server);
  // The fake isn't replaced between the users, so the permission is still granted and a quiet
  // start is enough to register the next one.
  await autoStartPush(next.id);
  await expect.poll(() => devicesOf(next.id)).toEqual(['ios']);
});

test('the token is written directly when the procedure fails', async () => {
  const { id, enablePush } = await signInOnPhone();
  // Makes the first way of `storeToken` fail, so the row asserted below can only come from its
  // plain upsert.
  breakRequests('upsert_push_token');
  expect(await enablePush(id)).toEqual({ ok: true });
  expect(await devicesOf(id)).toEqual(['android']);
});

test('without a token the plugin’s own error is told', async () => {
  const { id, enablePush } = await signInOnPhone();
  phone.token = null;
  // Only the clock that `waitForPushToken` uses is faked; the other timers stay real.
  vi.useFakeTimers({ toFake: ['setTimeout', 'Date'] });
  // Both must run together: the wait ends only when the fake clock moves, and 9000 ms takes it
  // past the 8000 ms deadline.
  const [result] = await Promise.all([enablePush(id), vi.advanceTimersByTimeAsync(9000)]);
  expect(result).toEqual({ ok: false, error: 'SERVICE_NOT_AVAILABLE', isRefused: false });
});

test('a tap waits for the frame; of what arrives in front only a call and an update act at once', async () => {
  await signInOnPhone();
  (await import('../taps/tapListener.ts')).startPushTapListener();
  await expect.poll(() => phone.listeners).toHaveLength(4);
  const heard: string[] = [];
  for (const name of ['navigate', 'app-update-prompt']) window.addEventListener(name, () => heard.push(name));
  (await import('../../calls/signals/incomingBus.ts')).subscribeIncomingCalls(() => heard.push('call'));

  // Fired before the tap router is ready, so the tap has to stay in the queue until the router is
  // announced below.
  phone.fire('pushNotificationActionPerformed', { notification: { title: 'Анна', data: { entity_id: 'tapped' } } });
  for (const type of ['direct_message', 'app_update']) phone.fire('pushNotificationReceived', { data: { type } });
  phone.fire('pushNotificationReceived', { data: { type: 'dm_call', entity_id: 'chat', kind: 'video' } });
  (await import('../taps/tapQueue.ts')).vudoTapRouterReady(({ entity_id }) => heard.push(entity_id));
  // The tap came first yet is heard last. The `direct_message` leaves no trace, and `navigate` is
  // never heard.
  expect(heard).toEqual(['app-update-prompt', 'call', 'tapped']);
});

test('a refused prompt leads to the settings, and notices when they have allowed it', async () => {
  const { id } = await signInOnPhone();
  // Set before the hook looks: the system's question will be refused, and the lock-screen
  // permission is missing for the last step.
  Object.assign(phone, { answer: 'denied', fullScreenIntent: false });
  const { renderHook } = await import('@testing-library/react');
  const { ToastProvider } = await import('../../ui/toast/ToastProvider.tsx');
  const { usePermissionPrompt } = await import('./usePermissionPrompt.ts');
  const { result, unmount } = renderHook(() => usePermissionPrompt(id), { wrapper: ToastProvider });
  onTestFinished(unmount);
  // Polls, since the hook looks only after a delay of 400 ms, and reads `result.current` anew
  // because each render returns a new object.
  const shows = (prompt: object) => expect.poll(() => result.current).toMatchObject(prompt);

  await shows({ isOpen: true, form: 'asking' });
  await result.current.proceed();
  await shows({ form: 'denied', error: 'Разрешение на уведомления не выдано', isBusy: false });

  // Stands for the user allowing notifications in the settings and coming back. The prompt is
  // already marked as done, but an open denied form is still checked again on resume.
  phone.permission = 'granted';
  window.dispatchEvent(new CustomEvent('app-resume'));
  await shows({ isOpen: true, form: 'lockScreen', error: undefined });
  // The phone is registered by the resume itself, with no second press of the button.
  await expect.poll(() => devicesOf(id)).toEqual(['android']);
  result.current.putOff();
  await shows({ isOpen: false });
});
