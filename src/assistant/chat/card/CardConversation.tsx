/*
 * Shows one card's conversation and lets the user add to it. Messages come in through the talk
 * prop and are drawn in a scrolling feed, while the busy and error states are read straight from
 * the talk's chat store. What the user types or dictates goes to sendCardMessage or sendCardVoice,
 * and a decision on a proposal goes to answerCardProposal; all of them work on the same talk.
 * While a proposal waits or the user may not chat, a line of text stands in place of the composer.
 */
import { useRef } from 'react';
import { useLanguage } from '../../../core/i18n/useLanguage.ts';
import { ChatFeed } from '../../../ui/chat/ChatFeed.tsx';
import { ChatWallpaper } from '../../../ui/chat/ChatWallpaper.tsx';
import { JumpToLatestButton } from '../../../ui/chat/JumpToLatestButton.tsx';
import { useStickyChatScroll } from '../../../ui/chat/useStickyChatScroll.ts';
import { pendingActionsToConfirm } from '../../engine/actions/actionFilters.ts';
import { AssistantComposer } from '../components/AssistantComposer.tsx';
import { ErrorStrip } from '../components/ErrorStrip.tsx';
import { MessageBubble } from '../components/MessageBubble.tsx';
import { TypingIndicator } from '../components/TypingIndicator.tsx';
import { useChatSounds } from '../components/useChatSounds.ts';
import { useChatState } from '../thread/useChatSession.ts';
import type { CardTalk } from './cardTalk.ts';
import { answerCardProposal } from './runCardAction.ts';
import { sendCardMessage, sendCardVoice } from './sendCardMessage.ts';

interface CardConversationProps {
  talk: CardTalk;
  active: boolean;
  /**
   * Without it the feed stays readable, but the composer gives way to an explanation.
   */
  canChat: boolean;
  /**
   * True while this card has an undecided proposal. The composer is then withheld, and messages
   * that carry nothing to confirm are dimmed and inert.
   */
  proposalWaits: boolean;
}

/** A send plays the sound of its reply itself. */
const NO_AWAITED_REPLY = { expectsReply: false };

/** The feed and the composer of a card's chat. */
export function CardConversation({ talk, active, canChat, proposalWaits }: CardConversationProps) {
  const { tx } = useLanguage();
  const { card, chat, messages, userId, workspace } = talk;
  const busy = useChatState(chat, 'busy');
  const error = useChatState(chat, 'error');
  const field = useRef<HTMLTextAreaElement>(null);
  const area = useRef<HTMLDivElement>(null);
  // User and card together name the thread, so the scroll hook can tell a switch to another
  // conversation from a new message in the same one.
  const feed = useStickyChatScroll(area, active, {
    threadKey: `${userId}:${card.entityType}:${card.entityId}`,
    messageCount: messages.length,
  });
  // No reply id is passed and the memory expects none, because the send plays that sound. The
  // memory is a module constant, so the hook gets the same object on each render.
  useChatSounds({ active, busy, lastReplyId: undefined, memory: NO_AWAITED_REPLY });

  // Called before a send and when a recording begins, so that the user is at the end of the feed
  // when the new message appears there.
  const toEnd = () => feed.scrollToBottom('auto');
  const send = (text?: string) => {
    toEnd();
    void sendCardMessage(talk, text);
  };
  // The waiting proposal takes precedence over the missing right: with both, the user reads that
  // an answer is due. With neither, the value is false and the composer is shown.
  const hindrance = proposalWaits
    ? tx('Сначала ответьте на предложение Dudov')
    : !canChat && tx('У вас нет прав для отправки сообщений');

  return (
    <>
      <ChatWallpaper />
      <div className="relative min-h-0 flex-1">
        <div
          ref={area}
          role="log"
          aria-label={tx('Duroz')}
          tabIndex={active ? 0 : -1}
          className="tg-chat-scroll absolute inset-0 px-3 outline-none"
        >
          <ChatFeed className="py-2">
            <div className="flex flex-col gap-2.5">
              {messages.map(({ attachments = null, proposed_actions = null, ...message }) => {
                // Stored messages have no id of their own. The role is part of it so that a
                // question and an answer stamped with the same moment still get different keys.
                const id = `${message.role}-${message.created_at}`;
                // Only the message with an undecided action stays usable while one waits. With
                // three messages and the proposal in the last, the first two are dimmed and cannot
                // be focused or clicked.
                const isAside = proposalWaits && pendingActionsToConfirm(proposed_actions).length === 0;
                return (
                  <div key={id} inert={isAside} className={isAside ? 'opacity-40 blur-[1px]' : undefined}>
                    <MessageBubble
                      message={{
                        ...message,
                        id,
                        attachments,
                        proposed_actions,
                        mode: null,
                        workspace_id: workspace.id,
                      }}
                      workspaceId={workspace.id}
                      onConfirm={(action, confirmed) => answerCardProposal(talk, action, confirmed)}
                    />
                  </div>
                );
              })}
            </div>
            {busy && <TypingIndicator className="mt-2.5" />}
            {error && <ErrorStrip text={error} onClose={() => chat.setError(null)} />}
          </ChatFeed>
        </div>
        <JumpToLatestButton
          visible={feed.isScrolledUp}
          unreadCount={feed.unreadCount}
          onClick={() => feed.scrollToBottom('smooth')}
          className="bottom-3"
        />
      </div>
      {hindrance ? (
        <p className="relative border-border border-t bg-card p-4 text-center text-muted text-small">{hindrance}</p>
      ) : (
        <AssistantComposer
          chat={chat}
          active={active}
          workspaceId={workspace.id}
          field={field}
          placeholder={tx('Спросите Dirud...')}
          onSend={send}
          onVoice={(recording) => sendCardVoice(talk, recording)}
          onBegin={toEnd}
          onFocus={() => requestAnimationFrame(feed.pin)}
        />
      )}
    </>
  );
}
