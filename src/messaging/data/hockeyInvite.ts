/*
 * Checks the game invitation in a message body and words it for display. parseHockeyInvite gives
 * either a complete invitation with a capped lifetime or undefined; the label and the status check
 * work on that result, so neither repeats the checks.
 */
import * as v from 'valibot';
import { tx } from '../../core/i18n/translate.ts';

const HOCKEY_INVITE_TTL_MS = 5 * 60_000;

/** Other clients invite to a game; this one only shows that they did. */
export interface HockeyInvite {
  id: string;
  fromId: string;
  fromName: string;
  toId: string;
  toName: string;
  status: 'pending' | 'accepted' | 'declined';
  expiresAt?: number;
}

/**
 * The length is measured before trimming, so padding counts towards the 160, and text of spaces
 * alone fails.
 */
const shortText = v.pipe(v.string(), v.maxLength(160), v.trim(), v.nonEmpty());

const inviteSchema = v.object({
  id: shortText,
  fromId: shortText,
  fromName: shortText,
  toId: shortText,
  toName: shortText,
  status: v.picklist(['pending', 'accepted', 'declined']),
  expiresAt: v.fallback(v.pipe(v.number(), v.finite()), Number.POSITIVE_INFINITY),
});

export function parseHockeyInvite(value: unknown, createdAt: string): HockeyInvite | undefined {
  const { success, output } = v.safeParse(inviteSchema, value);
  if (!success || output.fromId === output.toId) return undefined;
  // An invitation created at 10:00 ends by 10:05, however late its own expiresAt. A missing one
  // falls back to infinity, so the cap wins; if createdAt is unreadable too, expiresAt ends up
  // undefined.
  const latest = Date.parse(createdAt) + HOCKEY_INVITE_TTL_MS;
  const expiresAt = Number.isNaN(latest) ? output.expiresAt : Math.min(output.expiresAt, latest);
  return { ...output, expiresAt: Number.isFinite(expiresAt) ? expiresAt : undefined };
}

export function hockeyInviteLabel({ status }: HockeyInvite): string {
  if (status === 'declined') return tx('Отклонил приглашение в хоккей');
  return tx(status === 'accepted' ? 'Принял вызов в хоккей' : 'Вызов в хоккей');
}

/** A bare answer to an invitation, which the thread leaves out. */
export function isHockeyStatusOnly({ hockeyInvite, text }: { hockeyInvite?: HockeyInvite; text?: string }): boolean {
  return hockeyInvite !== undefined && hockeyInvite.status !== 'pending' && !text?.trim();
}
