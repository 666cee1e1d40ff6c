import { type ReactNode, useCallback, useLayoutEffect, useMemo, useRef, useState, useSyncExternalStore } from 'react';
import { useAuth } from '../../core/auth/authContext.ts';
import { useWindowEvents } from '../../core/events/useWindowEvents.ts';
import { useWorkspace } from '../../core/workspace/workspaceContext.ts';
import { VoicePlayerBar } from '../../ui/voice/VoicePlayerBar.tsx';
import { ThreadFoot } from './composer/ThreadFoot.tsx';
import { type Conversation, conversationOf } from './state/conversations.ts';
import { type FeedHandle, ThreadFeed } from './ThreadFeed.tsx';
import { ThreadSearchBar } from './ThreadSearchBar.tsx';
import { ThreadContext, type ThreadContextValue } from './threadContext.ts';
import { useChatGate } from './useChatGate.ts';
import { useSelection } from './useSelection.ts';
import { useShareBlockProtection } from './useThreadDetails.ts';
import { useThreadLive } from './useThreadLive.ts';

export interface EncryptedChatThreadProps {
  conversationId: string;
  /** The shared space of a team chat; null in a direct chat. */
  workspaceId: string | null;
  emptyTitle: string;
  emptyHint?: string;
  placeholder: string;
  onAuthorTap?: ThreadContextValue['onAuthorTap'];
  /** False while another screen covers it: nothing is followed or marked read. */
  active?: boolean;
  /** The other members. Faces are shown for more than one, ticks for one. */
  peerCount?: number;
  /** Pictures that the host has already, by user id. */
  knownAvatars?: Readonly<Record<string, string | null | undefined>>;
  feedTop?: ReactNode;
  /** The user has declined the request of a direct chat. */
  onConversationClosed?: () => void;
}

/** The messages of a direct chat or a team chat, with the composer. It fills a flex column, over its host's wallpaper. */
export function EncryptedChatThread(props: EncryptedChatThreadProps) {
  const { user } = useAuth();
  if (!user) return null;
  const conversation = conversationOf(user.id, props.conversationId);
  return <Thread key={`${user.id}:${props.conversationId}`} {...props} conversation={conversation} />;
}

function Thread({ conversation, ...props }: EncryptedChatThreadProps & { conversation: Conversation }) {
  const { workspaceId, active = true, peerCount = 1 } = props;
  const { thread } = conversation;
  const { currentWorkspaceId } = useWorkspace();
  const state = useSyncExternalStore(thread.subscribe, thread.getState);
  const selection = useSelection(state.messages);
  const gate = useChatGate(thread, state.messages, workspaceId === null, active);
  const { canWrite, canEdit } = gate;
  const feed = useRef<FeedHandle>(null);
  /** Null while the search bar is closed. */
  const [query, setQuery] = useState<string | null>(null);

  useThreadLive(thread, active);
  useShareBlockProtection(thread, workspaceId === null, active);
  useWindowEvents({ 'open-encrypted-chat-search': () => active && setQuery(query ?? '') });

  const onAuthorTap = useStableTap(props.onAuthorTap);
  const context = useMemo<ThreadContextValue>(
    () => ({
      ...conversation,
      workspaceId: workspaceId ?? currentWorkspaceId,
      peerCount,
      canWrite,
      canEdit,
      onAuthorTap,
      toggleSelected: selection.toggle,
      toggleReactionsPanel: selection.togglePanel,
      scrollToMessage: (id) => feed.current?.scrollToMessage(id),
    }),
    [
      conversation,
      workspaceId,
      currentWorkspaceId,
      peerCount,
      canWrite,
      canEdit,
      onAuthorTap,
      selection.toggle,
      selection.togglePanel,
    ],
  );

  return (
    <ThreadContext value={context}>
      <div className="relative isolate flex min-h-0 min-w-0 flex-1 flex-col">
        {query !== null && <ThreadSearchBar query={query} onChange={setQuery} onClose={() => setQuery(null)} />}
        <VoicePlayerBar />
        <ThreadFeed {...props} ref={feed} active={active} state={state} query={query ?? ''} selection={selection} />
        <ThreadFoot {...props} active={active} error={state.error} gate={gate} selection={selection} feed={feed} />
      </div>
    </ThreadContext>
  );
}

/** Hosts pass a new function with each render. */
function useStableTap(onTap: ThreadContextValue['onAuthorTap']): ThreadContextValue['onAuthorTap'] {
  const latest = useRef(onTap);
  useLayoutEffect(() => {
    latest.current = onTap;
  });
  const stable = useCallback<NonNullable<typeof onTap>>((...author) => latest.current?.(...author), []);
  return onTap && stable;
}
