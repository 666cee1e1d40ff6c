import * as v from 'valibot';
import { tabValues } from '../../core/storage/storedValues.ts';
import type { IncomingCallInvite } from './invites.ts';

const DISMISSED_KEY = 'doroz_dm_call_dismiss_v1';
const APPLIED_KEY = 'doroz_dm_call_applied_v1';
const MOST_STORED_INVITES = 80;

// Kept in the tab's storage too, so that a call that is over does not ring again after a reload.
const dismissed = v.parse(v.fallback(v.record(v.string(), v.number()), {}), tabValues.readJson(DISMISSED_KEY));
const applied = new Set(v.parse(v.fallback(v.array(v.string()), []), tabValues.readJson(APPLIED_KEY)));

/** Only now are the calls that have rung stored: one that still rings must ring again after a reload. */
export function rememberCallDismissed(conversationId: string, at = Date.now()): void {
  dismissed[conversationId] = at;
  tabValues.writeJson(DISMISSED_KEY, dismissed);
  tabValues.writeJson(APPLIED_KEY, [...applied].slice(-MOST_STORED_INVITES));
}

export const callDismissedAt = (conversationId: string): number | null => dismissed[conversationId] ?? null;

/** Empty for an invite that can't be told from the next one. */
export function inviteAppliedKey({ conversationId, notificationId, createdAt }: IncomingCallInvite): string {
  const stamp = notificationId ?? createdAt;
  return stamp === undefined ? '' : `${conversationId}:${stamp}`;
}

export function vudoInviteApplied(key: string): void {
  if (key) applied.add(key);
}

export const isInviteApplied = (key: string): boolean => applied.has(key);
