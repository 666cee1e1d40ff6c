/*
 * Draws the visible messages as one block a day, each with a label and its bubbles. `groupByDay`
 * gives indexes into `messages`, so a bubble can look at its neighbours in the whole list to see
 * where a run of one author begins and ends. Selection, highlight and read time become plain flags
 * here, which lets a memoised bubble skip rendering while its own props stay the same.
 */
import { memo, useMemo } from 'react';
import { useLanguage } from '../../core/i18n/useLanguage.ts';
import { useDay } from '../../core/live/useDay.ts';
import { messageDayLabel } from '../data/messagePreview.ts';
import type { ChatMessage } from '../data/messageTypes.ts';
import { ChatMessageBubble } from './bubble/ChatMessageBubble.tsx';
import type { EncryptedChatThreadProps } from './EncryptedChatThread.tsx';
import { groupByDay } from './groupByDay.ts';
import { hasSeveralAuthors, isCallOrGameEvent } from './messageKinds.ts';
import { storedIdOf } from './state/optimisticMessage.ts';
import { useThread } from './threadContext.ts';
import type { AuthorDetails } from './useThreadDetails.ts';

interface MessageDaysProps extends Pick<EncryptedChatThreadProps, 'knownAvatars'> {
  messages: ChatMessage[];
  authors: AuthorDetails;
  /**
   * Milliseconds since the epoch, as it is compared with `Date.parse`.
   */
  peerReadTime: number;
  selected: ChatMessage[];
  isPanelOpen: boolean;
  highlightedId: string | null;
}

/** In a longer feed the browser skips the days that are out of view. */
const LONG_FEED = 300;

/** The messages under the labels of their days. */
export const MessageDays = memo(function MessageDays(props: MessageDaysProps) {
  const { messages, authors, knownAvatars, peerReadTime, selected, isPanelOpen, highlightedId } = props;
  const { lang, complete } = useLanguage();
  const { peerCount, thread } = useThread();
  const { userId } = thread;
  const days = useMemo(() => groupByDay(messages), [messages]);
  const hasFaces = useMemo(() => peerCount > 1 || hasSeveralAuthors(messages, userId), [messages, peerCount, userId]);
  const today = useDay();
  // 300 messages still get the plain class; from 301 on the days may be skipped.
  const dayClass = messages.length > LONG_FEED ? 'chat-day chat-day-skippable' : 'chat-day';

  // Selection goes by object identity, so `selected` must hold the very objects of `messages`, not
  // copies. An own message counts as read when it was created at or before the peer's read time.
  const bubble = (index: number) => {
    const message = messages[index]!;
    const author = authors.get(message.author_id);
    const isSelected = selected.includes(message);
    const showReactionBar = isSelected && selected.length === 1;
    return (
      <ChatMessageBubble
        key={storedIdOf(message.id)}
        message={message}
        displayName={author?.name}
        hasFaces={hasFaces}
        avatarUrl={knownAvatars?.[message.author_id] ?? author?.avatarUrl ?? null}
        readByPeer={message.author_id === userId && Date.parse(message.created_at) <= peerReadTime}
        clustered={isOneRun(messages[index - 1], message)}
        packEnd={!isOneRun(message, messages[index + 1])}
        highlighted={message.id === highlightedId}
        selecting={selected.length > 0}
        selected={isSelected}
        showReactionBar={showReactionBar}
        reactionMoreOpen={showReactionBar && isPanelOpen}
      />
    );
  };

  // Language and `complete` are part of the key, so a change of either mounts the day anew.
  // Otherwise the memoised label, whose props mention neither, would keep its old text.
  return days.map(({ start, indexes }) => (
    <div key={`${start}:${lang}:${complete}`} className={dayClass}>
      <DayLabel time={messages[indexes[0]!]!.created_at} today={today} />
      {indexes.map(bubble)}
    </div>
  ));
});

/** Rendered again when the day changes: «Сегодня» of an open chat becomes «Вчера» after midnight. */
const DayLabel = memo(function DayLabel({ time, today }: { time: string; today: string }) {
  // With `T00:00` and no zone the string is parsed as local midnight; a bare date would be taken
  // as UTC.
  return (
    <p className="mx-auto mb-2.5 w-fit rounded-chip bg-card/75 px-2.5 py-0.75 font-medium text-muted text-small">
      {messageDayLabel(time, new Date(`${today}T00:00`))}
    </p>
  );
});

/**
 * Undefined stands for the edge of the list. A call or game event breaks a run even between
 * messages of one author: A, A, call, A gives a run of two and a single one. Days are not
 * compared, so a run may go on past a label.
 */
function isOneRun(first: ChatMessage | undefined, second: ChatMessage | undefined): boolean {
  if (!first || !second || isCallOrGameEvent(first) || isCallOrGameEvent(second)) return false;
  return first.author_id === second.author_id;
}
