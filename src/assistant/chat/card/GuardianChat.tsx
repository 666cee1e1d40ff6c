/*
 * Opens a side drawer for one task with two tabs, the talk with the assistant and the comments
 * handed in by the caller. The outer component waits for a workspace, and the inner one builds the
 * talk from card, workspace and edit right and passes it to CardConversation. Whether a proposal
 * waits is read from the guardian context, so a GuardianProvider has to stand above. As long as
 * one waits, the drawer can neither be closed nor switched to the comments.
 */
import X from 'lucide-react/icons/x';
import { type ReactNode, useState } from 'react';
import { useLanguage } from '../../../core/i18n/useLanguage.ts';
import { useWorkspace, type Workspace } from '../../../core/workspace/workspaceContext.ts';
import { DorozAvatar } from '../../../ui/avatar/DorozAvatar.tsx';
import { IconButton } from '../../../ui/controls/IconButton.tsx';
import { Segments } from '../../../ui/controls/Segments.tsx';
import { DialogFrame } from '../../../ui/dialogs/DialogFrame.tsx';
import { SPRING_SHEET } from '../../../ui/motion/springs.ts';
import { useChatState } from '../thread/useChatSession.ts';
import { CardConversation } from './CardConversation.tsx';
import { useGuardian } from './guardianContext.ts';
import type { GuardedCard } from './guardianStorage.ts';
import { useCardTalk } from './useCardTalk.ts';

interface GuardianChatProps extends GuardedCard {
  /**
   * Decides whether proposals may be carried out: runCardAction refuses them without it.
   */
  canEdit: boolean;
  /**
   * When left out, it follows canEdit. Given as true beside a canEdit of false, it lets the user
   * write while changes to the task are still refused.
   */
  canChat?: boolean;
  /** What people write to each other about the task. */
  comments: ReactNode;
  onClose: () => void;
}

/** A drawer in which the user talks with the assistant about one task, and may have it changed. */
export function GuardianChat(props: GuardianChatProps) {
  // Without a current workspace nothing is drawn. The drawer is a component of its own so that its
  // hooks run only once there is a workspace to give them.
  const { currentWorkspace } = useWorkspace();
  return currentWorkspace && <GuardianDrawer {...props} workspace={currentWorkspace} />;
}

function GuardianDrawer(props: GuardianChatProps & { workspace: Workspace }) {
  // What remains after the named props is the guarded card: its type, id, title and context. A new
  // prop has to be taken out here too, or it ends up in the card.
  const { workspace, canEdit, canChat = canEdit, comments, onClose, ...card } = props;
  const { tx } = useLanguage();
  const talk = useCardTalk(card, workspace, canEdit);
  const busy = useChatState(talk.chat, 'busy');
  // The chat panel is merely hidden on the other tab, so its state outlasts a switch; the comments
  // are mounted only while their tab is chosen.
  const [tab, setTab] = useState<'chat' | 'comments'>('chat');
  // Only a proposal on this very task holds the drawer. One that waits on task 2 leaves the drawer
  // of task 1 free to close.
  const proposalWaits = useGuardian().pendingEntities.some(({ entityId }) => entityId === card.entityId);

  return (
    <DialogFrame
      open
      onClose={proposalWaits ? undefined : onClose}
      spring={SPRING_SHEET}
      aria-label={tx('Чат с Dudedu')}
      layerClassName="justify-end"
      className="overlay-drawer size-full border-border bg-bg pt-[env(safe-area-inset-top)] pb-[env(safe-area-inset-bottom)] shadow-raised sm:w-110 sm:border-l"
    >
      <div className="shrink-0 border-border border-b bg-card pb-2">
        <div className="flex h-14 items-center gap-3 pr-1.5 pl-4">
          <DorozAvatar size={36} alt="" online={!busy} pulse={busy} />
          <div className="min-w-0 flex-1">
            <h2 className="font-semibold leading-tight">{tx('Duroz')}</h2>
            <p className={`truncate text-small leading-tight ${busy ? 'text-accent-text' : 'text-muted'}`}>
              {busy ? tx('Печатает...') : card.entityTitle}
            </p>
          </div>
          <IconButton
            hint
            label={tx(proposalWaits ? 'Сначала ответьте на предложение Dudov' : 'Закрыть')}
            disabled={proposalWaits}
            onClick={onClose}
          >
            <X size={20} aria-hidden />
          </IconButton>
        </div>
        <div className="px-4">
          <Segments
            tall
            label={tx('Обсуждение')}
            value={tab}
            onChange={setTab}
            disabled={proposalWaits}
            options={[
              { value: 'chat', label: tx('Чат с Dudedu') },
              { value: 'comments', label: tx('Комментарии') },
            ]}
          />
          {!canChat && (
            <p className="pt-2 text-small text-warning">{tx('Только просмотр — у вас нет прав на обсуждение')}</p>
          )}
        </div>
      </div>
      <div hidden={tab !== 'chat'} className="relative flex min-h-0 flex-1 flex-col">
        <CardConversation talk={talk} active={tab === 'chat'} canChat={canChat} proposalWaits={proposalWaits} />
      </div>
      {tab === 'comments' && <div className="min-h-0 flex-1 overflow-y-auto overscroll-contain p-4">{comments}</div>}
    </DialogFrame>
  );
}
