/*
 * Asks for confirmation and then clears the history of the given session. The owner holds the open
 * flag and learns of success through a callback that comes before the close.
 */
import { useLanguage } from '../../../core/i18n/useLanguage.ts';
import { useAction } from '../../../ui/controls/useAction.ts';
import { ConfirmDialog } from '../../../ui/dialogs/ConfirmDialog.tsx';
import type { ChatSession } from '../chatSession.ts';
import { clearChatHistory } from '../thread/clearChatHistory.ts';

interface ClearHistoryDialogProps {
  session: ChatSession;
  open: boolean;
  onClose: () => void;
  onCleared: () => void;
}

export function ClearHistoryDialog({ session, open, onClose, onCleared }: ClearHistoryDialogProps) {
  const { tx } = useLanguage();
  const { run, isBusy } = useAction();
  // The label passed to the runner is the message for a failed attempt. If clearing rejects,
  // neither callback below it is reached, so the dialog stays open and the welcome is not reset.
  // While the work is going on, a request to close the dialog is ignored.
  const clear = () =>
    run(tx('Не удалось очистить историю'), async () => {
      await clearChatHistory(session);
      onCleared();
      onClose();
    });
  return (
    <ConfirmDialog
      open={open}
      danger
      loading={isBusy}
      title={tx('Очистить историю?')}
      description={tx(
        'Duroz всё забудет, если начать чат заново. Переписка в этом пространстве будет удалена. Это нельзя отменить.',
      )}
      confirmLabel={tx('Очистить')}
      onConfirm={clear}
      onClose={() => isBusy || onClose()}
    />
  );
}
