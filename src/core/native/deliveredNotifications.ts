import type { PushNotificationSchema } from '@capacitor/push-notifications';
import { isCallNotificationType, looksLikeCallText } from '../navigation/notificationKinds.ts';
import { normalizePushPayload, type PushPayload } from '../navigation/pushPayload.ts';
import { isNativeShell } from './platform.ts';

interface Delivered {
  notification: PushNotificationSchema;
  payload: PushPayload;
}

/** Takes the notices of a conversation or record off the phone's or browser's list once it was read. */
export async function clearDeliveredNotifications(id: string): Promise<void> {
  if (!id) return;
  try {
    if (isNativeShell()) {
      await removeDelivered((delivered) => delivered.filter((one) => belongsTo(one, id) && !isCall(one)));
    } else if ('serviceWorker' in navigator) {
      const worker = await navigator.serviceWorker.getRegistration();
      for (const notification of (await worker?.getNotifications({ tag: id })) ?? []) notification.close();
    }
  } catch {
    // The notice stays until the person swipes it away.
  }
}

/** Ends the phone's notice of a call. One that names its call only in words goes when no other is found. */
export async function clearCallNotifications(conversationId: string): Promise<void> {
  if (!conversationId || !isNativeShell()) return;
  try {
    await removeDelivered((delivered) => {
      const certain = delivered.filter((one) => belongsTo(one, conversationId) || isCall(one));
      return certain.length > 0 ? certain : delivered.filter(readsLikeCall);
    });
  } catch {
    // As above.
  }
}

async function removeDelivered(choose: (delivered: Delivered[]) => Delivered[]): Promise<void> {
  const { PushNotifications } = await import('@capacitor/push-notifications');
  const { notifications } = await PushNotifications.getDeliveredNotifications();
  const delivered = notifications.map((notification) => ({
    notification,
    payload: normalizePushPayload({ ...notification, ...notification.data }),
  }));
  const chosen = choose(delivered).map(({ notification }) => notification);
  if (chosen.length > 0) await PushNotifications.removeDeliveredNotifications({ notifications: chosen });
}

const belongsTo = ({ payload }: Delivered, id: string) => payload.entity_id === id || payload.conversationId === id;
const isCall = ({ payload }: Delivered) => isCallNotificationType(payload.type, payload.entity_type);
const readsLikeCall = ({ payload }: Delivered) => looksLikeCallText(payload.title, payload.body, payload.type);
