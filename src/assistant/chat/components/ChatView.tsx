/*
 * Puts together the assistant's chat screen: the message list, the typing sign, the welcome
 * overlay, the composer and the dialog for clearing. One session object, built from the user's
 * surroundings, is handed to the sending, voice, proposal and clearing calls, and the screen reads
 * the busy flag back from it. Text reaches the pipeline through one send function, whether it
 * comes from the composer, the briefing banner or a window event. A welcome suggestion takes
 * another path: it only fills the input, and the user sends it. The active flag goes to the hooks,
 * because the component can be mounted while it is out of sight.
 */
import { useCallback, useEffect, useMemo, useRef, useState, useSyncExternalStore } from 'react';
import { useWindowEvents } from '../../../core/events/useWindowEvents.ts';
import { emit } from '../../../core/events/windowEvents.ts';
import { useLanguage } from '../../../core/i18n/useLanguage.ts';
import { useOfflineStatus } from '../../../core/offline/useOfflineStatus.ts';
import { workspaceKind } from '../../../core/workspace/workspaceKind.ts';
import { ChatFeed } from '../../../ui/chat/ChatFeed.tsx';
import { ChatWallpaper } from '../../../ui/chat/ChatWallpaper.tsx';
import { JumpToLatestButton } from '../../../ui/chat/JumpToLatestButton.tsx';
import { useStickyChatScroll } from '../../../ui/chat/useStickyChatScroll.ts';
import { VoicePlayerBar } from '../../../ui/voice/VoicePlayerBar.tsx';
import { hasOpenProposals } from '../../engine/actions/actionFilters.ts';
import { respondToProposal } from '../pipeline/respondToProposal.ts';
import { resumedRequests } from '../pipeline/resumedRequests.ts';
import { sendChatMessage } from '../pipeline/sendChatMessage.ts';
import { sendVoiceNote } from '../pipeline/sendVoiceNote.ts';
import { threadOf } from '../thread/assistantThread.ts';
import { useAssistantThread, useUnfinishedWork } from '../thread/useAssistantThread.ts';
import { useChatSession, useChatState } from '../thread/useChatSession.ts';
import { useTeamContext } from '../thread/useTeamContext.ts';
import type { ProposalHandler } from './ActionCard.tsx';
import { AssistantBar } from './AssistantBar.tsx';
import { AssistantComposer } from './AssistantComposer.tsx';
import { BriefingBanner } from './BriefingBanner.tsx';
import { ChatErrorLine } from './ChatErrorLine.tsx';
import { ClearHistoryDialog } from './ClearHistoryDialog.tsx';
import { MessageBubble } from './MessageBubble.tsx';
import { isFailureRetold, isToldByCards } from './splitMessage.ts';
import { TypingIndicator } from './TypingIndicator.tsx';
import { useChatSounds } from './useChatSounds.ts';
import { useWelcome } from './useWelcome.ts';
import { WelcomeOverlay } from './WelcomeOverlay.tsx';

/** The conversation with the assistant. It stays mounted while another view is shown. */
export default function ChatView({ active = true }: { active?: boolean }) {
  const { tx } = useLanguage();
  const { surroundings, people, heavyNames } = useTeamContext(active);
  // Two workspaces are in play. The thread and its scroll key belong to the personal one, while
  // unfinished work and the result cards use the id of the current workspace, which may be
  // undefined.
  const { userId, personalWorkspaceId, workspace, gate, briefing } = surroundings;
  const session = useChatSession(surroundings);
  const thread = threadOf(userId, personalWorkspaceId);
  const messages = useAssistantThread(session, thread, active);
  // The filter needs the full list, since whether a message is already told by cards depends on
  // its place among its neighbours. Later index lookups in the markup use this shorter list, so
  // the two kinds of index must not be mixed.
  const shown = useMemo(() => messages.filter((_, place) => !isToldByCards(messages, place)), [messages]);
  const busy = useChatState(session, 'busy');
  // Being offline hides the sign of a resumed request and changes the composer's placeholder. It
  // does not hide the typing sign of a session that is busy.
  const offline = useOfflineStatus();
  // A page that was reloaded shows that the answer is still being made.
  const isResuming = useSyncExternalStore(resumedRequests.subscribe, resumedRequests.isAny) && !offline;
  // The overlay is left when the user begins to chat or picks a suggestion, and it is reset after
  // the history has been cleared.
  const welcome = useWelcome(thread);
  const [asksToClear, setAsksToClear] = useState(false);
  const field = useRef<HTMLTextAreaElement>(null);
  const area = useRef<HTMLDivElement>(null);
  // The key holds both user and workspace, so a change of either counts as another thread for the
  // scroll. The count and the ids come from the full message list, not from the filtered one.
  const feed = useStickyChatScroll(area, active, {
    threadKey: `${userId}:doroz:${personalWorkspaceId}`,
    messageCount: messages.length,
    messageIds: messages.map(({ id }) => id),
  });

  useUnfinishedWork(session, workspace?.id, active);
  // Undefined until the assistant has answered once. The search runs from the end, so a newer
  // message of the user does not change the id.
  const lastReplyId = messages.findLast(({ role }) => role === 'assistant')?.id;
  useChatSounds({ active, busy, lastReplyId, memory: session.memory });
  const hasProposals = hasOpenProposals(messages);
  // The event goes out after mounting and again when the flag flips. A second open proposal leaves
  // the flag true, so it sends nothing new.
  useEffect(() => emit('chat-pending-change', hasProposals), [hasProposals]);

  // Runs before a text is sent and also when the composer reports a beginning. The jump is
  // immediate ('auto'), unlike the smooth one of the button below the feed.
  const beginToChat = () => {
    welcome.leave();
    feed.scrollToBottom('auto');
  };
  // Without a text both later arguments stay undefined. A given text comes with an empty list:
  // send('Hi') calls sendChatMessage(session, 'Hi', []), while send() passes undefined twice. The
  // test is against undefined, so an empty string counts as a given text.
  const send = (text?: string) => {
    beginToChat();
    void sendChatMessage(session, text, text === undefined ? undefined : []);
  };
  // Nothing is sent here: the text lands in the session's input for the user to finish. The focus
  // waits for the next frame, so that the state changes made above can be rendered first.
  const suggest = (text: string) => {
    welcome.leave();
    session.setState({ input: text });
    requestAnimationFrame(() => field.current?.focus());
  };
  // The identity must stay the same between renders, because the bubbles are memoised and a new
  // function would make each of them render again. It changes only with the session.
  const decide = useCallback<ProposalHandler>((...answer) => respondToProposal(session, ...answer), [session]);
  // An event without a prompt, or with an empty one, is ignored.
  useWindowEvents({ 'doroz-briefing': (prompt) => prompt && send(prompt) });
  const offlineHint = tx(gate.isTeam ? 'Офлайн. Можно смотреть и выписку.' : 'Офлайн. Можно писать…');

  // The neighbours are looked up in the filtered list, so a hidden message does not break a run.
  // For the roles user, assistant, assistant the middle bubble gets continuesRun false and
  // runGoesOn true, and the last gets the reverse. At both ends the neighbour is undefined, which
  // matches no role. While the welcome is shown the log has tabIndex -1, which takes the covered
  // area out of the tab order.
  return (
    <div className="relative flex min-h-0 flex-1 flex-col">
      <ChatWallpaper />
      <AssistantBar busy={busy || isResuming} />
      <div className="relative">
        <VoicePlayerBar />
      </div>
      <BriefingBanner briefing={briefing} onOpen={send} />
      <div data-tour="chat-feed" className="relative min-h-0 flex-1">
        <div
          ref={area}
          role="log"
          aria-label={tx('Duroz')}
          tabIndex={welcome.isShown ? -1 : 0}
          className="tg-chat-scroll absolute inset-0 px-3 outline-none"
        >
          <ChatFeed className="mx-auto max-w-180 py-2">
            <div className="doroz-message-list">
              {shown.map((message, place) => (
                <MessageBubble
                  key={message.id}
                  message={message}
                  continuesRun={shown[place - 1]?.role === message.role}
                  runGoesOn={shown[place + 1]?.role === message.role}
                  hidesFailure={isFailureRetold(shown, place)}
                  onConfirm={decide}
                  workspaceId={workspace?.id}
                  people={people}
                  heavyNames={heavyNames}
                />
              ))}
            </div>
            {(busy || isResuming) && <TypingIndicator className="mt-2.5" />}
            <ChatErrorLine session={session} />
          </ChatFeed>
        </div>
        {active && welcome.isShown && <WelcomeOverlay kind={workspaceKind(workspace)} gate={gate} onChoose={suggest} />}
        <JumpToLatestButton
          visible={feed.isScrolledUp}
          unreadCount={feed.unreadCount}
          onClick={() => feed.scrollToBottom('smooth')}
          className="bottom-3"
        />
      </div>
      <AssistantComposer
        chat={session}
        active={active}
        workspaceId={personalWorkspaceId ?? gate.workspaceId}
        placeholder={offline ? offlineHint : tx('Сообщение Zerud…')}
        quickTools={gate}
        onSend={send}
        onVoice={(recording) => sendVoiceNote(session, recording)}
        field={field}
        onBegin={beginToChat}
        onFocus={() => requestAnimationFrame(feed.pin)}
        onClear={() => setAsksToClear(true)}
      />
      <ClearHistoryDialog
        session={session}
        open={asksToClear}
        onClose={() => setAsksToClear(false)}
        onCleared={welcome.reset}
      />
    </div>
  );
}
