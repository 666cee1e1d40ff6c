/*
 * Reads an incoming call out of a page address and removes the call's parameters from it
 * afterwards.
 */
import { firstText, type IncomingCallInvite } from './invites.ts';

/** What the service worker may put into the address that it opens for a call. */
const CALL_PARAMS = [
  'callAction',
  'call',
  'c',
  'k',
  'title',
  'fromId',
  'id',
  'decline',
  'conversationId',
  'entity_id',
  'kind',
  'type',
  'dm_call',
  'fromName',
  'notification_id',
];

export function parseCallLink(query: string): IncomingCallInvite | null {
  const link = Object.fromEntries(new URLSearchParams(query));
  const conversationId = firstText(link.c, link.conversationId, link.entity_id);
  // For `k` and `kind` being there is enough, even with an empty value. A conversation alone makes
  // no call.
  const isCall = link.call === '1' || link.type === 'dm_call' || link.dm_call === '1' || 'k' in link || 'kind' in link;
  return conversationId && isCall ? { conversationId, callId: firstText(link.id, link.notification_id) } : null;
}

export function stripCallParams(query: string): string {
  const params = new URLSearchParams(query);
  for (const name of CALL_PARAMS) params.delete(name);
  const rest = params.toString();
  // An empty remainder stays empty, without a lone question mark: `?c=5&tab=2` becomes `?tab=2`,
  // and `?c=5` becomes an empty string.
  return rest && `?${rest}`;
}
