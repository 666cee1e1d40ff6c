/*
 * Offers up to two ways of deleting, each a button with a hint under it, inside a Modal. A press
 * hands the matching callback to useAction, whose busy state locks the buttons and the ways out
 * until the work has ended. Closing after a success is left to the callbacks.
 */
import { useId } from 'react';
import { tx } from '../../core/i18n/translate.ts';
import { Button } from '../controls/Button.tsx';
import { InlineLoader } from '../controls/Loader.tsx';
import { useAction } from '../controls/useAction.ts';
import { Modal } from './Modal.tsx';

interface TwoWayDeleteDialogProps {
  open: boolean;
  onClose: () => void;
  title: string;
  description: string;
  meHint: string;
  bothHint: string;
  /**
   * False leaves the second choice out instead of disabling it.
   */
  bothAllowed?: boolean;
  /** Each closes the dialog when it has succeeded. A failure is told in a toast and leaves the dialog open. */
  onMe: () => Promise<unknown>;
  onBoth: () => Promise<unknown>;
}

/** Asks whether something goes for the user alone or for both sides. */
export function TwoWayDeleteDialog(props: TwoWayDeleteDialogProps) {
  const { open, onClose, title, description, meHint, bothHint, bothAllowed = true, onMe, onBoth } = props;
  const { run, isBusy, busyKeys } = useAction();
  const descriptionId = useId();

  // The label doubles as the key of the action, so the loader replaces only the pressed button's
  // text while isBusy disables both choices. The two labels must therefore differ.
  const choice = (label: string, hint: string, remove: () => Promise<unknown>) => (
    <div>
      <Button
        variant="secondary"
        disabled={isBusy}
        onClick={() => run(tx('Не удалось удалить'), remove, label)}
        className="w-full text-danger"
      >
        {busyKeys.has(label) ? <InlineLoader size={18} /> : label}
      </Button>
      <p className="mt-1 text-center text-muted text-small">{hint}</p>
    </div>
  );

  // While a deletion runs, isBusy cuts the expression short, so Escape, the back button, the
  // backdrop and the cross do nothing.
  return (
    <Modal open={open} onClose={() => isBusy || onClose()} title={title} describedBy={descriptionId}>
      <p id={descriptionId} className="text-muted">
        {description}
      </p>
      <div className="mt-4 flex flex-col gap-3">
        {choice(tx('У себя'), meHint, onMe)}
        {bothAllowed && choice(tx('У обоих'), bothHint, onBoth)}
        <Button variant="ghost" disabled={isBusy} onClick={onClose}>
          {tx('Отмена')}
        </Button>
      </div>
    </Modal>
  );
}
