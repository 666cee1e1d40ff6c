import { isCallPush, type PushData, pushBag } from './pushBag.ts';

const PICTURES = {
  icon: '/icons/icon-192.png?v=premium-20260910',
  badge: '/icons/doroz-vudo.png?v=premium-20260910',
};
const CALL_ACTIONS = [
  { action: 'answer', title: 'Ответить' },
  { action: 'decline', title: 'Отклонить' },
];

/**
 * The notification for a push. A tag keeps one notification for each conversation or record, and a call has its own so
 * that a message doesn't replace it. Whether a call still rings isn't judged here: the push service drops what comes too
 * late, and this device's clock may be wrong.
 */
export function describeNotification(text: string) {
  const data = readPushData(text);
  const bag = pushBag(data);
  const call = isCallPush(bag);
  const tag = bag.entity_id ? `${call ? 'call-' : ''}${bag.entity_id}` : undefined;
  const options = {
    ...PICTURES,
    body: bag.body,
    tag,
    renotify: call && tag !== undefined,
    requireInteraction: call,
    silent: false,
    vibrate: call ? [400, 200, 400, 200, 400] : [80, 40, 80],
    actions: call ? CALL_ACTIONS : [],
    data: { ...data, ...bag, call },
  };
  return { title: bag.title, options };
}

function readPushData(text: string): PushData {
  try {
    const data = JSON.parse(text);
    if (data && typeof data === 'object') return data;
  } catch {
    // Plain text is shown as it is.
  }
  return { body: text };
}
