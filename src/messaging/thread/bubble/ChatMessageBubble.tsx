/*
 * Draws one row of the feed: a call pill, or a message with its face, content and reactions inside
 * a swipe wrapper. What the user does goes out through the thread context: a swipe sets the
 * composer's reply target, a hold or the mark toggles the selection, and a reaction goes to
 * `react`. While messages are being selected, swiping is off and the content ignores the pointer,
 * so the mark over the row gets the taps.
 */
import Check from 'lucide-react/icons/check';
import { memo } from 'react';
import { tx } from '../../../core/i18n/translate.ts';
import { hapticConfirm } from '../../../ui/motion/haptics.ts';
import type { ChatMessage } from '../../data/messageTypes.ts';
import { isOpenToActions } from '../messageKinds.ts';
import { ReactionBar } from '../reactions/ReactionBar.tsx';
import { ReactionChips } from '../reactions/ReactionChips.tsx';
import { SwipeReplyRow } from '../SwipeReplyRow.tsx';
import { react } from '../state/changeMessages.ts';
import { useThread } from '../threadContext.ts';
import { AuthorFace } from './AuthorFace.tsx';
import { CallPill } from './CallPill.tsx';
import { MessageContent } from './MessageContent.tsx';
import { MessageMeta } from './MessageMeta.tsx';

interface ChatMessageBubbleProps {
  message: ChatMessage;
  /**
   * Wins over the name stored in the message.
   */
  displayName?: string;
  /** Others' messages stand beside the faces of their authors. */
  hasFaces: boolean;
  avatarUrl: string | null;
  /**
   * `MessageDays` sets it for the user's own messages only.
   */
  readByPeer: boolean;
  /** It follows a message of the same author. */
  clustered: boolean;
  /** It is the last of a run of one author. */
  packEnd: boolean;
  /**
   * Drawn with the same outline as a selected message.
   */
  highlighted: boolean;
  selecting: boolean;
  selected: boolean;
  /**
   * True only while this message is the sole one selected.
   */
  showReactionBar: boolean;
  /**
   * Can be true only together with `showReactionBar`.
   */
  reactionMoreOpen: boolean;
}

/** One row of the feed. */
export const ChatMessageBubble = memo(function ChatMessageBubble(props: ChatMessageBubbleProps) {
  const { message, selecting, selected, hasFaces } = props;
  const { thread, composer, canWrite, toggleSelected, toggleReactionsPanel } = useThread();
  const { userId } = thread;
  const mine = message.author_id === userId;
  // `||` and not `??`, so an empty name falls through to the next choice as well.
  const author = props.displayName || message.author_name || tx('Участник');
  // Gates the mark, the swipe wrapper and the reactions together.
  const isOpen = isOpenToActions(message);

  const toggleReaction = (emoji: string) => void react(thread, message.id, emoji);
  // Sends nothing: it only tells the composer which message is being answered.
  const reply = () => {
    hapticConfirm();
    composer.set({ replyTarget: message });
  };

  // `ThreadFeed` finds the row by this `msg-` id, so both must build it alike. `data-run-goes-on`
  // is an empty string within a run and absent at its end, since React leaves out undefined
  // attributes. The 28 px column for the face is kept, though empty, for clustered messages;
  // without it they would slip to the left of the first one in their run. Reactions of an
  // ephemeral message that has been consumed can be seen but no longer toggled. Without the right
  // to write there is no `onReply`, yet holding still selects.
  return (
    <div
      id={`msg-${message.id}`}
      data-chat-message-id={message.id}
      data-clustered={props.clustered}
      data-run-goes-on={props.packEnd ? undefined : ''}
      className="chat-row"
    >
      {/* The side and the colour of a bubble tell a screen reader nothing. */}
      {!hasFaces && <span className="sr-only">{`${mine ? tx('Вы') : author}: `}</span>}
      {props.showReactionBar && (
        <ReactionBar
          current={message.reactions}
          userId={userId}
          onPick={toggleReaction}
          onMore={toggleReactionsPanel}
          moreOpen={props.reactionMoreOpen}
          className={mine ? 'my-1.5 ml-auto' : 'my-1.5 ml-8'}
        />
      )}
      {message.callEvent ? (
        <CallPill call={message.callEvent} userId={userId} />
      ) : (
        <div className={`relative flex ${selecting ? 'pl-8' : ''}`}>
          {isOpen && (
            <SelectionMark selecting={selecting} selected={selected} onToggle={() => toggleSelected(message.id)} />
          )}
          <SwipeReplyRow
            disabled={selecting || !isOpen}
            onReply={canWrite ? reply : undefined}
            onLongPress={() => toggleSelected(message.id)}
          >
            <div
              className={`flex items-start gap-2 ${mine ? 'justify-end' : ''} ${selecting ? 'pointer-events-none' : ''}`}
            >
              {hasFaces && !mine && (
                <div className="w-7 shrink-0">
                  {!props.clustered && <AuthorFace id={message.author_id} name={author} avatarUrl={props.avatarUrl} />}
                </div>
              )}
              <div
                className={`flex min-w-0 flex-col gap-0.5 ${mine ? 'items-end' : 'items-start'} ${hasFaces ? 'max-w-[84%] sm:max-w-[74%]' : 'max-w-[92%] sm:max-w-[85%]'} ${selected || props.highlighted ? '*:not-data-reactions:outline-2 *:outline-accent' : ''}`}
              >
                <MessageContent
                  message={message}
                  mine={mine}
                  author={author}
                  stamp={<MessageMeta message={message} mine={mine} readByPeer={props.readByPeer} />}
                />
                <ReactionChips
                  reactions={message.reactions}
                  userId={userId}
                  mine={mine}
                  onToggleReaction={isOpen && !message.ephemeralConsumed ? toggleReaction : undefined}
                />
              </div>
            </div>
          </SwipeReplyRow>
        </div>
      )}
    </div>
  );
});

/**
 * Lies over the whole row, so that a tap anywhere on it toggles. Before anything is selected only the keyboard finds it:
 * the pointer holds the message itself.
 */
function SelectionMark(props: { selecting: boolean; selected: boolean; onToggle: () => void }) {
  const { selecting, selected, onToggle } = props;
  // The button exists in both modes, and `pointer-events-none` lets presses through to the message
  // until selecting begins. The circle appears only then, in the left padding that the row gains
  // at the same time. `aria-pressed` carries the state for screen readers, since the check icon is
  // hidden from them.
  return (
    <button
      type="button"
      aria-label={tx('Выбрать сообщение')}
      aria-pressed={selected}
      onClick={onToggle}
      className={`absolute inset-0 z-1 flex items-center rounded-control ${selecting ? '' : 'pointer-events-none'}`}
    >
      {selecting && (
        <span
          className={`grid size-5.5 place-items-center rounded-full border-2 ${selected ? 'border-accent bg-accent text-on-accent' : 'border-muted/60 bg-card'}`}
        >
          {selected && <Check size={14} strokeWidth={3} aria-hidden />}
        </span>
      )}
    </button>
  );
}
