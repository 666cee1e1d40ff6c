/*
 * Wraps the confirmation dialog around a deletion that the caller supplies as a promise.
 */
import { tx } from '../../../core/i18n/translate.ts';
import { useAction } from '../../../ui/controls/useAction.ts';
import { ConfirmDialog } from '../../../ui/dialogs/ConfirmDialog.tsx';

interface DeleteQuestionProps {
  open: boolean;
  onClose: () => void;
  title: string;
  description: string;
  failureTitle?: string;
  onDelete: () => Promise<void>;
}

/** Asks before something is deleted for good, and stays open when that fails. */
export function DeleteQuestion({ failureTitle = tx('Не удалось удалить'), onDelete, ...dialog }: DeleteQuestionProps) {
  const { run } = useAction();
  // A press on a dialog that is already closed does nothing, so it cannot delete twice. Closing
  // hangs on the resolved promise: a rejection skips it and goes to the action.
  const confirm = () => dialog.open && run(failureTitle, () => onDelete().then(dialog.onClose));
  return <ConfirmDialog {...dialog} danger confirmLabel={tx('Удалить')} onConfirm={confirm} />;
}
