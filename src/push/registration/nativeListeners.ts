/*
 * Connects the phone's push plugin to the rest of the push code. Tokens that the plugin reports
 * are saved for the user in `pushState`, errors are kept there for the code that waits for a
 * token, and notifications go to the tap queue or the foreground router.
 */
import { type PushNotificationSchema, PushNotifications } from '@capacitor/push-notifications';
import { onVoipToken } from '../../core/native/callWake.ts';
import { queueNotificationTap } from '../taps/tapQueue.ts';
import { routeForegroundPush } from '../taps/tapRouter.ts';
import { pushState } from './pushState.ts';
import { savePushToken, saveVoipToken } from './pushTokens.ts';

let nativeListenersAttached = false;
let voipListening = false;

/** Hears the phone's push plugin. Overlapping calls attach once; tokens are saved for the user named last. */
export async function attachNativePushListeners(userId?: string): Promise<void> {
  // Stands before the early return, so a new user replaces the old one even when the listeners are
  // already attached. Clearing the token keeps `waitForPushToken` from taking the former user's
  // token for a new one.
  if (userId && userId !== pushState.currentUser) Object.assign(pushState, { currentUser: userId, currentToken: null });
  listenVoipTokens();
  if (nativeListenersAttached) return;
  nativeListenersAttached = true;
  await Promise.all([
    PushNotifications.addListener('registration', ({ value }) => {
      // The user is read when the event comes, not when the listener is added; after a sign-out
      // there is none and the token is dropped.
      if (pushState.currentUser) void savePushToken(value, pushState.currentUser);
    }),
    PushNotifications.addListener('registrationError', ({ error }) => {
      pushState.lastError = typeof error === 'string' && error ? error : 'FCM registration failed';
      console.warn('[push] registrationError', pushState.lastError);
    }),
    PushNotifications.addListener('pushNotificationActionPerformed', ({ notification }) =>
      queueNotificationTap(fieldsOf(notification)),
    ),
    PushNotifications.addListener('pushNotificationReceived', (notification) =>
      routeForegroundPush(fieldsOf(notification)),
    ),
  ]);
}

export async function detachNativePushListeners(): Promise<void> {
  nativeListenersAttached = false;
  await PushNotifications.removeAllListeners();
}

function listenVoipTokens(): void {
  if (voipListening) return;
  voipListening = true;
  onVoipToken((token) => pushState.currentUser && saveVoipToken(token, pushState.currentUser));
}

/**
 * Fields of `data` win over top-level ones of the same name: `{ title, data: { entity_id } }` also
 * gets `entity_id` at the top.
 */
const fieldsOf = (notification: PushNotificationSchema) => ({ ...notification, ...notification.data });
