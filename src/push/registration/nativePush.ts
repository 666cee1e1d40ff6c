/*
 * Implements the push platform for the phone's shell on top of the Capacitor plugin. Registering
 * returns no token itself: the plugin reports it to the listeners, they save it and put it into
 * `pushState`, and the code here polls that state. For this reason both `enable` and `start`
 * attach the listeners before they register.
 */
import { type Channel, PushNotifications } from '@capacitor/push-notifications';
import { tx } from '../../core/i18n/translate.ts';
import { consumeVoipToken } from '../../core/native/callWake.ts';
import { isAndroidShell } from '../../core/native/platform.ts';
import { attachNativePushListeners } from './nativeListeners.ts';
import { vudoPushPromptDone } from './pushFlags.ts';
import { PermissionRefused, type PushPermission, type PushPlatform } from './pushPlatform.ts';
import { pushState } from './pushState.ts';
import { saveVoipToken } from './pushTokens.ts';

const CALLS_CHANNEL_ID = 'doroz_calls_v3';

/** Heads-up, and readable on the lock screen. Android keeps a channel as it was first made: a change needs a new id. */
const PROMINENT = { importance: 5, visibility: 1, vibration: true } as const;
const CHANNELS: Channel[] = [
  {
    id: 'doroz_messages_v2',
    name: 'Сообщения Duroz',
    description: 'Чаты, задачи и приглашения',
    sound: 'doroz',
    ...PROMINENT,
  },
  { id: CALLS_CHANNEL_ID, name: 'Звонки Duroz', description: 'Входящие звонки', ...PROMINENT },
];

const ENABLE_WAIT_MS = 8000;
const START_WAIT_MS = 5000;
const POLL_MS = 250;

/** The push plugin of the Android and iOS shells. */
export const nativePush: PushPlatform = {
  readPermission,
  hasToken: async () => pushState.currentToken !== null,

  async enable(userId) {
    await attachNativePushListeners(userId);
    await createPushChannels();
    const isGranted =
      (await readPermission()) === 'granted' || (await PushNotifications.requestPermissions()).receive === 'granted';
    // Set before the refusal is thrown, so that a "no" counts as an answer too and the prompt
    // doesn't open by itself again.
    vudoPushPromptDone();
    if (!isGranted) throw new PermissionRefused('Разрешение на уведомления не выдано');
    if (!(await register(userId, ENABLE_WAIT_MS))) {
      throw new Error(pushState.lastError ?? 'FCM-токен не получен. Проверь Google Play Services и SHA-1 в Firebase.');
    }
  },

  async start(userId) {
    await attachNativePushListeners(userId);
    // Only `enable` may raise the system's question; a start without the permission ends here,
    // with the listeners attached but nothing registered.
    if ((await readPermission()) !== 'granted') return;
    await createPushChannels();
    await register(userId, START_WAIT_MS);
  },

  readHeldToken: consumeVoipToken,
  unregister: () => PushNotifications.unregister(),
};

async function readPermission(): Promise<PushPermission> {
  const { receive } = await PushNotifications.checkPermissions();
  return receive === 'prompt-with-rationale' ? 'prompt' : (receive ?? 'unknown');
}

/** The token comes to the listener, which saves it; true once it has. */
async function register(userId: string, waitMs: number): Promise<boolean> {
  await PushNotifications.register();
  const token = await waitForPushToken(waitMs);
  // The VoIP token has a path of its own: it is saved without waiting and has no part in the
  // result.
  const voipToken = await consumeVoipToken();
  if (voipToken) saveVoipToken(voipToken, userId);
  return token !== null;
}

/**
 * A token counts only once `savePushToken` has stored it. With 8000 ms and a poll every 250 ms
 * this sleeps about 32 times at most; a token already held returns at once. A registration error
 * doesn't shorten the wait, and its text is used after the deadline.
 */
async function waitForPushToken(ms: number): Promise<string | null> {
  const deadline = Date.now() + ms;
  while (!pushState.currentToken && Date.now() < deadline) await new Promise((done) => setTimeout(done, POLL_MS));
  return pushState.currentToken;
}

async function createPushChannels(): Promise<void> {
  if (!isAndroidShell()) return;
  try {
    // Names are translated here and not in the constant, so they follow the language in use when
    // the channel is created. A failure is only logged, and registering goes on.
    for (const { name, description, ...channel } of CHANNELS) {
      await PushNotifications.createChannel({ ...channel, name: tx(name), description: tx(description) });
    }
  } catch (failure) {
    console.warn('[push] createChannel failed', failure);
  }
}
