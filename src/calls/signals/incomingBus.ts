import { createListeners } from '../../core/events/createListeners.ts';
import { type IncomingCallInvite, parseIncomingCall } from './invites.ts';

const listeners = createListeners<IncomingCallInvite>();
/** A tap on a notification may be here before anybody is signed in. */
const waiting: IncomingCallInvite[] = [];

/** Rings, if the push or notification row is a call; gives null when it is none. Repeats of one call are harmless. */
export function dispatchIncomingCall(payload: unknown): IncomingCallInvite | null {
  const invite = parseIncomingCall(payload);
  if (!invite) return null;
  if (listeners.isEmpty()) waiting.push(invite);
  listeners.tell(invite);
  return invite;
}

export function subscribeIncomingCalls(listener: (invite: IncomingCallInvite) => void): () => void {
  const stop = listeners.subscribe(listener);
  for (const invite of waiting.splice(0)) listener(invite);
  return stop;
}
