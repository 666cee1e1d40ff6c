/*
 * Loads what a thread shows or obeys besides its messages: authors, read receipts, the chat
 * request and the share block. Each hook gives `useLoader` a key naming its subject, or null where
 * the question doesn't arise, and reduces the answer to what rendering needs. Receipts and
 * requests also name a table, filtered to the conversation, and a poll interval, since they can
 * change while the thread is open.
 */
import { useMemo, useRef } from 'react';
import { useLoader } from '../../core/live/useLoader.ts';
import { personDisplayName } from '../../core/people/names.ts';
import { fetchProfileNameRows } from '../../core/people/profileRows.ts';
import { useSecureScreen } from '../../ui/media/useSecureScreen.ts';
import { type ChatRequestState, loadChatRequestState } from '../data/chatRequests.ts';
import { findPeerId } from '../data/findPeerId.ts';
import type { ChatMessage } from '../data/messageTypes.ts';
import { loadConversationReads } from '../data/readMarks.ts';
import { loadShareBlockedUsers } from '../data/shareBlock.ts';
import type { ThreadStore } from './state/threadStore.ts';
import { THREAD_POLL_MS } from './useThreadLive.ts';

export type AuthorDetails = ReadonlyMap<string, { name: string; avatarUrl: string | null }>;

/** The present names and pictures of those who wrote; a message itself holds the name of its day. */
export function useAuthorDetails(messages: readonly Pick<ChatMessage, 'author_id'>[]): AuthorDetails {
  // Sorted and without duplicates, so the key depends only on who wrote: authors b, a, b give
  // `chat-authors:a,b`, and another message from either leaves it as it is.
  const ids = useMemo(() => [...new Set(messages.map((message) => message.author_id))].sort(), [messages]);
  const { data } = useLoader({
    key: ids.length > 0 ? `chat-authors:${ids}` : null,
    read: () => fetchProfileNameRows(ids, ['avatar_url']),
  });
  // A new author starts a new read, during which the others keep their faces.
  const known = useRef<AuthorDetails>(new Map());
  return useMemo(() => {
    const read = (data ?? []).map(
      (person) =>
        [person.id, { name: personDisplayName(person), avatarUrl: person.avatar_url as string | null }] as const,
    );
    // Later rows win over earlier ones for the same person. The map is replaced, not changed in
    // place, so that its users notice; without rows the same map is returned.
    if (read.length > 0) known.current = new Map([...known.current, ...read]);
    return known.current;
  }, [data]);
}

/** Up to when somebody else has read, in milliseconds; 0 when nobody has. */
export function usePeerReadTime({ conversationId, userId }: ThreadStore, showsTicks: boolean, active: boolean): number {
  const { data = [] } = useLoader({
    key: showsTicks ? `chat-receipts-${conversationId}` : null,
    read: () => loadConversationReads(conversationId),
    copy: true,
    tables: [{ table: 'conversation_reads', filter: `conversation_id=eq.${conversationId}` }],
    pollMs: THREAD_POLL_MS,
    active,
  });
  // The leading 0 covers an empty list, for which `Math.max` would give -Infinity. An unreadable
  // date becomes 0 too, since a single NaN would make the whole result NaN.
  return Math.max(
    0,
    ...data.filter((read) => read.user_id !== userId).map((read) => Date.parse(read.last_read_at) || 0),
  );
}

/**
 * Stands in until the request state has been read, and is also what `forgetRequest` puts in its
 * place.
 */
const OPEN: ChatRequestState = { request: null, isDeclined: false };

export function useChatRequest({ conversationId }: ThreadStore, isDirect: boolean, active: boolean) {
  const { data = OPEN, change } = useLoader({
    key: isDirect ? `chat-request-${conversationId}` : null,
    read: () => loadChatRequestState(conversationId),
    copy: true,
    tables: [{ table: 'direct_chat_requests', filter: `conversation_id=eq.${conversationId}` }],
    pollMs: THREAD_POLL_MS,
    active,
  });
  return { ...data, forgetRequest: () => change(() => OPEN) };
}

/** Whoever forbids sharing their messages forbids screenshots of them too. */
export function useShareBlockProtection({ conversationId, userId }: ThreadStore, isDirect: boolean, active: boolean) {
  const { data: isProtected } = useLoader({
    key: isDirect ? `chat-share-block-${conversationId}` : null,
    // The set is asked about the peer alone, so any entry in it means that this person blocks
    // sharing.
    async read() {
      const blocked = await loadShareBlockedUsers([await findPeerId(conversationId, userId)]);
      return blocked.size > 0;
    },
  });
  useSecureScreen(active && isProtected === true);
}
