import { type IncomingCallInvite, parseIncomingCall } from './invites.ts';

type InviteListener = (invite: IncomingCallInvite) => void;

const listeners = new Set<InviteListener>();
/** A tap on a notification may be here before anybody is signed in. */
const waiting: IncomingCallInvite[] = [];

/** Rings, if the push or notification row is a call; gives null when it is none. Repeats of one call are harmless. */
export function dispatchIncomingCall(payload: unknown): IncomingCallInvite | null {
  const invite = parseIncomingCall(payload);
  if (!invite) return null;
  if (listeners.size === 0) waiting.push(invite);
  for (const listener of listeners) listener(invite);
  return invite;
}

export function subscribeIncomingCalls(listener: InviteListener): () => void {
  listeners.add(listener);
  for (const invite of waiting.splice(0)) listener(invite);
  return () => listeners.delete(listener);
}
