/*
 * Offers what can be done with the messages picked in a thread. The buttons follow from the
 * selection, since some need a single message, some need words and some need the user's own
 * messages. Replying, editing and deleting clear the selection when they are done, forwarding does
 * so through its dialog's callback, and copying leaves it in place. Back and Escape undo one layer
 * at a time, the reaction panel before the selection.
 */
import Copy from 'lucide-react/icons/copy';
import Forward from 'lucide-react/icons/forward';
import Pencil from 'lucide-react/icons/pencil';
import Reply from 'lucide-react/icons/reply';
import Trash from 'lucide-react/icons/trash-2';
import X from 'lucide-react/icons/x';
import { useEffect, useEffectEvent, useState } from 'react';
import { tx } from '../../../core/i18n/translate.ts';
import { EmojiStickerPanel } from '../../../ui/chat/EmojiStickerPanel.tsx';
import { copyText } from '../../../ui/controls/copyText.ts';
import { IconButton } from '../../../ui/controls/IconButton.tsx';
import { useAction } from '../../../ui/controls/useAction.ts';
import { useHardwareBack } from '../../../ui/dialogs/hardwareBack.ts';
import { TwoWayDeleteDialog } from '../../../ui/dialogs/TwoWayDeleteDialog.tsx';
import { topmostDialog } from '../../../ui/dialogs/topmostDialog.ts';
import { hapticConfirm, hapticSuccess } from '../../../ui/motion/haptics.ts';
import { useToast } from '../../../ui/toast/useToast.ts';
import { allAuthoredBy } from '../../data/messageRules.ts';
import { ForwardDialog } from '../ForwardDialog.tsx';
import { wordsOf } from '../messageKinds.ts';
import { deleteForEveryone, deleteForMe, react } from '../state/changeMessages.ts';
import { useThread } from '../threadContext.ts';
import type { Selection } from '../useSelection.ts';

interface SelectionBarProps {
  selection: Selection;
  authorName: string;
  active: boolean;
}

/** What can be done with the selected messages. */
export function SelectionBar({ selection, authorName, active }: SelectionBarProps) {
  const { selected, isPanelOpen, closePanel, clear } = selection;
  const { thread, composer, canWrite, canEdit } = useThread();
  const toast = useToast();
  const { run } = useAction();
  // One value serves both dialogs, so they can't be open together.
  const [dialog, setDialog] = useState<'forward' | 'delete' | null>(null);
  const stepBack = isPanelOpen ? closePanel : clear;
  // An open dialog switches this off, so a back press meant for the dialog doesn't drop the
  // selection beneath it.
  useHardwareBack(active && !dialog, stepBack);
  // An effect event reads the latest props and state, so the listener below is added once and
  // still acts on the current panel and selection. Escape is left alone if something else has
  // handled it or a dialog is open; otherwise one press could close two layers.
  const stepBackByEscape = useEffectEvent((event: KeyboardEvent) => {
    if (event.key === 'Escape' && !event.defaultPrevented && active && !topmostDialog()) stepBack();
  });
  useEffect(() => {
    const listener = (event: KeyboardEvent) => stepBackByEscape(event);
    window.addEventListener('keydown', listener);
    return () => window.removeEventListener('keydown', listener);
  }, []);

  const [first] = selected;
  const isSingle = selected.length === 1;
  // Left empty for a larger selection, so the one test of `words` below also limits copying and
  // editing to a single message.
  const words = isSingle ? wordsOf(first) : '';
  // Used twice: editing is offered only if it holds, and the delete dialog takes it as
  // `bothAllowed`.
  const areOwn = allAuthoredBy(thread.userId, selected);

  const reply = () => {
    hapticConfirm();
    // The composer keeps the message itself, so the reply outlives the selection that is cleared
    // next.
    composer.set({ replyTarget: first });
    clear();
  };
  const copy = async () => {
    await copyText(words);
    hapticSuccess();
    toast.success(tx('Скопировано'), tx('Текст скопирован'));
  };
  const edit = () => {
    composer.startEdit(first);
    clear();
  };
  // Takes the kind of deletion and returns a handler, so both choices in the dialog share one
  // path. If the deletion rejects, `clear` is not reached and the messages stay selected.
  const remove = (how: typeof deleteForMe) => async () => {
    const ids = selected.map(({ id }) => id);
    await how(thread, ids);
    clear();
  };
  const action = (label: string, Icon: typeof X, onClick: () => void, className = 'text-text') => (
    <IconButton hint label={label} onClick={onClick} className={className}>
      <Icon size={20} aria-hidden />
    </IconButton>
  );

  return (
    <div>
      <EmojiStickerPanel
        open={isPanelOpen}
        variant="reactions"
        onClose={closePanel}
        onSelectEmoji={(emoji) => {
          // Not awaited, so the panel closes at once and doesn't wait for the reaction to be
          // stored.
          void react(thread, first.id, emoji);
          closePanel();
        }}
      />
      <div className={`chat-composer flex items-center ${isPanelOpen ? 'mt-2' : ''}`}>
        {action(tx('Отмена'), X, clear, 'text-muted')}
        <span className="flex-1 font-semibold tabular-nums">{selected.length}</span>
        {isSingle && canWrite && action(tx('Ответить'), Reply, reply)}
        {words && action(tx('Копировать'), Copy, () => run(tx('Не удалось скопировать'), copy))}
        {words && areOwn && canEdit && action(tx('Изменить'), Pencil, edit)}
        {action(tx('Переслать'), Forward, () => setDialog('forward'))}
        {action(tx('Удалить'), Trash, () => setDialog('delete'), 'text-danger')}
      </div>
      <ForwardDialog
        open={dialog === 'forward'}
        messages={selected}
        authorName={authorName}
        onClose={() => setDialog(null)}
        onForwarded={clear}
      />
      <TwoWayDeleteDialog
        open={dialog === 'delete'}
        onClose={() => setDialog(null)}
        title={tx('Удалить сообщения?')}
        description={tx('Можно убрать только у себя или у всех, если все выбранные — ваши.')}
        meHint={tx('Исчезнет только у вас.')}
        bothHint={tx('Исчезнет у всех участников.')}
        bothAllowed={areOwn}
        onMe={remove(deleteForMe)}
        onBoth={remove(deleteForEveryone)}
      />
    </div>
  );
}
