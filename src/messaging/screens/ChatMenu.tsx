/*
 * Builds the menu of an open chat from hooks that mute it and clear its history, and from an
 * optional onDelete handed in by the parent. Search is only announced as a window event, and
 * muting acts at once. Clearing goes through a confirmation dialog held in local state, and the
 * work runs inside useAction with a text for failure.
 */
import Bell from 'lucide-react/icons/bell';
import BellOff from 'lucide-react/icons/bell-off';
import Eraser from 'lucide-react/icons/eraser';
import Search from 'lucide-react/icons/search';
import Trash from 'lucide-react/icons/trash-2';
import { useState } from 'react';
import { emit } from '../../core/events/windowEvents.ts';
import { tx } from '../../core/i18n/translate.ts';
import { RowMenu } from '../../ui/controls/RowMenu.tsx';
import { useAction } from '../../ui/controls/useAction.ts';
import { ConfirmDialog } from '../../ui/dialogs/ConfirmDialog.tsx';
import { useChatRemoval } from './useChatRemoval.ts';
import { useConversationMute } from './useConversationMute.ts';

interface ChatMenuProps {
  conversationId: string;
  /** Only a direct chat can be deleted. */
  onDelete?: () => void;
}

/** The menu in the bar of an open chat. */
export function ChatMenu({ conversationId, onDelete }: ChatMenuProps) {
  const { isMuted, toggleMute } = useConversationMute(conversationId);
  const { clearHistory } = useChatRemoval();
  const { run } = useAction();
  const [isAsking, setIsAsking] = useState(false);
  // The icon shows what a tap will do, not the present state: a muted chat gets the ringing bell.
  const MuteIcon = isMuted ? Bell : BellOff;

  // The dialog is closed only after the history is cleared. If clearHistory rejects, the second
  // line is skipped and the rejection reaches run.
  const clear = async () => {
    await clearHistory(conversationId);
    setIsAsking(false);
  };

  // Without onDelete the last action is undefined, and clearing is then marked as the dangerous
  // one; with it, the red mark moves to deletion.
  return (
    <>
      <RowMenu
        label={tx('Ещё')}
        iconSize={20}
        actions={[
          {
            label: tx('Поиск в чате'),
            icon: <Search size={18} aria-hidden />,
            onClick: () => emit('open-encrypted-chat-search'),
          },
          {
            label: tx(isMuted ? 'Включить уведомления' : 'Без звука'),
            icon: <MuteIcon size={18} aria-hidden />,
            onClick: toggleMute,
          },
          {
            label: tx('Очистить историю'),
            icon: <Eraser size={18} aria-hidden />,
            danger: !onDelete,
            onClick: () => setIsAsking(true),
          },
          onDelete && {
            label: tx('Удалить диалог'),
            icon: <Trash size={18} aria-hidden />,
            danger: true,
            onClick: onDelete,
          },
        ]}
      />
      <ConfirmDialog
        open={isAsking}
        onClose={() => setIsAsking(false)}
        onConfirm={() => run(tx('Не удалось очистить историю'), clear)}
        title={tx('Очистить историю?')}
        description={tx('Исчезнет только у вас.')}
        confirmLabel={tx('Очистить')}
        danger
      />
    </>
  );
}
