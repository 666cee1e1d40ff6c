/*
 * Shows the scrolling list of a thread and gives the parent a handle to move it. The messages of
 * the thread's state pass the search filter and go to `MessageDays`. The scroll hook gets its
 * count and ids from the unfiltered list, so a typed query does not look like messages coming or
 * going. Going to the end and pinning work through that hook; going to one message looks up its
 * row in the DOM instead.
 */
import { type Ref, useDeferredValue, useEffect, useImperativeHandle, useMemo, useRef, useState } from 'react';
import { useLanguage } from '../../core/i18n/useLanguage.ts';
import { useOfflineStatus } from '../../core/offline/useOfflineStatus.ts';
import { ChatFeed } from '../../ui/chat/ChatFeed.tsx';
import { JumpToLatestButton } from '../../ui/chat/JumpToLatestButton.tsx';
import { useStickyChatScroll } from '../../ui/chat/useStickyChatScroll.ts';
import { Button } from '../../ui/controls/Button.tsx';
import { Loader } from '../../ui/controls/Loader.tsx';
import type { EncryptedChatThreadProps } from './EncryptedChatThread.tsx';
import { MessageDays } from './MessageDays.tsx';
import { visibleMessages } from './searchFilter.ts';
import { storedIdOf } from './state/optimisticMessage.ts';
import type { ThreadState } from './state/threadStore.ts';
import { TypingLine } from './TypingLine.tsx';
import { useThread } from './threadContext.ts';
import type { Selection } from './useSelection.ts';
import { useAuthorDetails, usePeerReadTime } from './useThreadDetails.ts';

export interface FeedHandle {
  /** Goes to the end and follows it again. */
  scrollToEnd(): void;
  /** Stays at the end, if it is there. */
  pin(): void;
  /**
   * Does nothing for a message without a row, such as one the search has filtered out.
   */
  scrollToMessage(id: string): void;
}

interface ThreadFeedProps
  extends Pick<EncryptedChatThreadProps, 'emptyTitle' | 'emptyHint' | 'feedTop' | 'knownAvatars'> {
  ref: Ref<FeedHandle>;
  active: boolean;
  state: ThreadState;
  /**
   * The text as typed; the feed filters by a deferred copy of it.
   */
  query: string;
  selection: Selection;
}

const HIGHLIGHT_MS = 2000;

export function ThreadFeed({ ref, active, state, selection, ...props }: ThreadFeedProps) {
  const { tx } = useLanguage();
  const { thread, peerCount } = useThread();
  const { messages } = state;
  const area = useRef<HTMLDivElement>(null);
  // Deferred, so that typing stays quick: the filter over a long thread runs in a render of lower
  // priority, and until then the feed shows the result of the previous query.
  const query = useDeferredValue(props.query);
  const visible = useMemo(() => visibleMessages(messages, query), [messages, query]);
  const authors = useAuthorDetails(messages);
  const peerReadTime = usePeerReadTime(thread, peerCount <= 1, active);
  const [highlightedId, highlight] = useHighlight();

  // Memoised, so the scroll hook gets the same array until the messages themselves change.
  const messageIds = useMemo(() => messages.map(({ id }) => storedIdOf(id)), [messages]);
  // Holds the user too, so two accounts in the same conversation have different keys.
  const threadKey = `${thread.userId}:${thread.conversationId}`;
  const scroll = useStickyChatScroll(area, active, { threadKey, messageCount: messages.length, messageIds });

  // Without a list of dependencies the handle is built again after each render, and so it calls
  // the current `scroll`, not that of the first render.
  useImperativeHandle(ref, () => ({
    scrollToEnd: () => scroll.scrollToBottom('instant'),
    pin: scroll.pin,
    // `msg-` and the id must match what `ChatMessageBubble` writes on its row. The highlight is
    // set only if the row was found, so no timer starts for nothing.
    scrollToMessage(id) {
      const row = document.getElementById(`msg-${id}`);
      row?.scrollIntoView({ behavior: 'smooth', block: 'center' });
      if (row) highlight(id);
    },
  }));

  // Without messages the feed shows the loader during loading and the empty note once loading is
  // over without an error; after an error it shows neither. «Ничего не найдено» needs messages
  // that the query has all filtered out. The button for older ones depends on `hasOlder` alone, so
  // it stays there during a search.
  return (
    <div className="relative min-h-0 flex-1">
      <section
        ref={area}
        // biome-ignore lint/a11y/noNoninteractiveTabindex: the keyboard must be able to scroll it
        tabIndex={0}
        aria-label={tx('Сообщения')}
        className="tg-chat-scroll absolute inset-0 overflow-x-hidden -outline-offset-2 contain-strict"
      >
        <ChatFeed className="mx-auto max-w-186 pb-1">
          {props.feedTop}
          {state.hasOlder && <OlderButton isLoading={state.loadingOlder} onClick={() => thread.loadOlder()} />}
          {messages.length === 0 && state.loading && (
            <div className="grid flex-1 place-items-start justify-center">
              <Loader compact />
            </div>
          )}
          {messages.length === 0 && !state.loading && !state.error && (
            <FeedNote title={props.emptyTitle} hint={props.emptyHint} />
          )}
          {messages.length > 0 && visible.length === 0 && <FeedNote title={tx('Ничего не найдено')} />}
          <MessageDays
            messages={visible}
            authors={authors}
            knownAvatars={props.knownAvatars}
            peerReadTime={peerReadTime}
            selected={selection.selected}
            isPanelOpen={selection.isPanelOpen}
            highlightedId={highlightedId}
          />
          {active && <TypingLine />}
        </ChatFeed>
      </section>
      <JumpToLatestButton
        visible={scroll.isScrolledUp}
        unreadCount={scroll.unreadCount}
        onClick={() => scroll.scrollToBottom('smooth')}
        className="bottom-3"
      />
    </div>
  );
}

function useHighlight() {
  const [id, setId] = useState<string | null>(null);
  // The cleanup stops the old timer when the id changes. With one message highlighted at 0 ms and
  // another at 1500, the second keeps its full time and fades at 3500, not at 2000. Asking for the
  // same id again within the two seconds changes no state and so does not extend it.
  useEffect(() => {
    if (!id) return;
    const timer = setTimeout(() => setId(null), HIGHLIGHT_MS);
    return () => clearTimeout(timer);
  }, [id]);
  return [id, setId] as const;
}

/**
 * Disabled during loading, so a second tap cannot ask for the same page again, and also when
 * offline.
 */
function OlderButton({ isLoading, onClick }: { isLoading: boolean; onClick: () => void }) {
  const { tx } = useLanguage();
  const isOffline = useOfflineStatus();
  return (
    <Button
      variant="secondary"
      size="sm"
      disabled={isLoading || isOffline}
      onClick={onClick}
      className="mt-2 shrink-0 self-center rounded-chip"
    >
      {isLoading ? tx('Загрузка…') : tx('Показать предыдущие сообщения')}
    </Button>
  );
}

/** Takes as much room as the spacer above it, and so stands in the middle. */
function FeedNote({ title, hint }: { title: string; hint?: string }) {
  return (
    <div className="flex-auto px-8 text-center">
      <p className="font-semibold text-title">{title}</p>
      {hint && <p className="mt-1 text-muted text-small">{hint}</p>}
    </div>
  );
}
