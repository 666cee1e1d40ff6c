import type { CallPhase } from '../../core/navigation/callContext.ts';

/** How long a call rings unanswered, on both sides. */
export const CALL_RING_MS = 45_000;

export interface InviteFacts {
  myId: string;
  inviteFromId: string;
  inviteConversationId: string;
  inviteAt: number | null;
  alreadyApplied: boolean;
  phase: CallPhase;
  liveConversationId: string | null;
  dismissedAt: number | null;
  now: number;
}

/** One call comes by several roads and in any order: the first rings, the rest are ignored. */
export function decideIncomingInvite(facts: InviteFacts): 'ignore' | 'busy' | 'apply' {
  if (facts.inviteFromId === facts.myId || facts.alreadyApplied || wasDismissed(facts)) return 'ignore';
  // Also when two people call each other at once: both go on ringing.
  if (facts.liveConversationId === facts.inviteConversationId) return 'ignore';
  return facts.phase === 'idle' ? 'apply' : 'busy';
}

function wasDismissed({ dismissedAt, inviteAt, now }: InviteFacts): boolean {
  if (dismissedAt === null) return false;
  return inviteAt === null ? now - dismissedAt < CALL_RING_MS : inviteAt <= dismissedAt;
}
