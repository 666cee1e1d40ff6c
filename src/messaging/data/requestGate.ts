import type { DirectChatRequest } from './chatRequests.ts';

export interface RequestGate {
  /** The user is asked. */
  inbound: boolean;
  /** The user asks. */
  outbound: boolean;
  lockComposer: boolean;
  allowOne: boolean;
}

/** Who invites may write one message before the answer; deleted messages don't count. */
export function directChatRequestGate(
  userId: string | null | undefined,
  request: DirectChatRequest | null | undefined,
  ownMessageCount: number,
): RequestGate {
  const isPending = request?.status === 'pending';
  const inbound = isPending && request.to_id === userId;
  const outbound = isPending && request.from_id === userId;
  const allowOne = outbound && ownMessageCount === 0;
  return { inbound, outbound, lockComposer: inbound || (outbound && !allowOne), allowOne };
}
