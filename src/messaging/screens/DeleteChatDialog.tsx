/*
 * Asks whether to delete a direct chat for the user alone or for both people, then reports back to
 * the parent. The parent owns the open state through conversationId.
 */
import { tx } from '../../core/i18n/translate.ts';
import { TwoWayDeleteDialog } from '../../ui/dialogs/TwoWayDeleteDialog.tsx';
import { useChatRemoval } from './useChatRemoval.ts';

interface DeleteChatDialogProps {
  /** The direct chat in question; null closes the dialog. */
  conversationId: string | null;
  onClose: () => void;
  onDeleted: (conversationId: string) => void;
}

/**
 * Both choices share deleteWith and differ only in the removal they pass. The id is captured at
 * render, so onDeleted still gets it after onClose has made the parent set null. A rejected
 * removal skips both callbacks.
 */
export function DeleteChatDialog({ conversationId, onClose, onDeleted }: DeleteChatDialogProps) {
  const { deleteChatForMe, deleteChatForBoth } = useChatRemoval();
  const deleteWith = (remove: (conversationId: string) => Promise<void>) => async () => {
    if (!conversationId) return;
    await remove(conversationId);
    onClose();
    onDeleted(conversationId);
  };
  return (
    <TwoWayDeleteDialog
      open={conversationId !== null}
      onClose={onClose}
      title={tx('Удалить переписку?')}
      description={tx('Выберите, у кого исчезнет история.')}
      meHint={tx('Исчезнет только у вас.')}
      bothHint={tx('Переписка будет удалена у обоих участников. Это нельзя отменить.')}
      onMe={deleteWith(deleteChatForMe)}
      onBoth={deleteWith(deleteChatForBoth)}
    />
  );
}
