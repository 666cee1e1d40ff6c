/*
 * Carries calls between the page and the phone's own call screen. The page reports a ringing call
 * to the shell, and learns what the user did there in two ways: by asking for what is pending, or
 * by events while it runs. Both ways read an invite with the same parser as pushes and links, so
 * the rest of the program treats them alike.
 */
import { CallWake, hasCallWake, inShell, onCallWake } from '../../core/native/callWake.ts';
import type { CallInfo } from '../../core/navigation/callContext.ts';
import { incomingCallNotice } from '../media/callNotification.ts';
import { firstText, type IncomingCallInvite, parseIncomingCall } from './invites.ts';

/** A call that the phone's own call screen hands to the page. */
export interface HandedInvite {
  invite: IncomingCallInvite;
  /** The user has answered it there. */
  autoAccept: boolean;
}

export function reportIncoming(call: CallInfo): Promise<void> {
  // To the phone the peer is the caller, hence `fromId` and `fromName`. `parseIncomingCall` takes
  // either field as the mark of a call.
  const { conversationId, peerId: fromId, peerName: fromName, kind } = call;
  const { title, body, data } = incomingCallNotice(call);
  // `data` is spread last, so its fields win over those of the same name.
  return inShell(() => CallWake.reportIncoming({ conversationId, fromId, fromName, kind, title, body, ...data }));
}

/** What the user did on the phone's call screen while the page was closed or asleep. The shell may repeat it. */
export async function consumePendingInvite(): Promise<{ handed: HandedInvite | null; declined: string } | null> {
  if (!hasCallWake()) return null;
  try {
    const pending = await CallWake.consumePendingInvite();
    return { handed: readHandedInvite(pending), declined: firstText(pending.declinedConversationId) };
  } catch {
    // A shell that fails looks the same to the caller as no shell at all.
    return null;
  }
}

export function onNativeIncomingCall(listener: (handed: HandedInvite) => void): () => void {
  return onCallWake('incomingCall', (payload) => {
    const handed = readHandedInvite(payload);
    // A payload that names no conversation is dropped here.
    if (handed) listener(handed);
  });
}

export function onIncomingDeclined(listener: (conversationId: string) => void): () => void {
  return onCallWake('incomingDeclined', (payload) => {
    const conversationId = firstText(payload.conversationId);
    if (conversationId) listener(conversationId);
  });
}

function readHandedInvite(payload: Record<string, unknown>): HandedInvite | null {
  const invite = parseIncomingCall(payload);
  return invite && { invite, autoAccept: isAutoAcceptFlag(payload) };
}

function isAutoAcceptFlag({ call_wake_accept, call_accept_flag }: Record<string, unknown>): boolean {
  // Takes true, 1 and their texts in any case. With both flags missing the text is "undefined",
  // which does not match.
  return /^(true|1)$/i.test(String(call_wake_accept || call_accept_flag));
}
