import { useEffect, useId, useRef, useState } from 'react';
import { tx } from '../../core/i18n/translate.ts';
import { Button } from '../controls/Button.tsx';
import { InlineLoader } from '../controls/Loader.tsx';
import { Modal } from './Modal.tsx';

interface ConfirmDialogProps {
  open: boolean;
  onClose: () => void;
  /** Does the work and closes the dialog when it succeeded; reports its own failures. */
  onConfirm: () => unknown;
  title: string;
  description: string;
  confirmLabel?: string;
  danger?: boolean;
  loading?: boolean;
}

/** Asks before an operation. */
export function ConfirmDialog(props: ConfirmDialogProps) {
  const {
    open,
    onClose,
    title,
    description,
    confirmLabel = tx('Подтвердить'),
    danger = false,
    loading = false,
  } = props;
  const { isRunning, run } = useSingleRun(open, props.onConfirm);
  const isBusy = isRunning || loading;
  const descriptionId = useId();

  return (
    <Modal open={open} onClose={onClose} title={title} describedBy={descriptionId}>
      <p id={descriptionId} className="whitespace-pre-line text-muted">
        {description}
      </p>
      <div className="mt-5 flex flex-col gap-2">
        <Button variant={danger ? 'danger' : 'primary'} disabled={isBusy} onClick={run} className="w-full">
          {isBusy ? <InlineLoader size={18} /> : confirmLabel}
        </Button>
        <Button variant="ghost" disabled={isBusy} onClick={onClose} className="w-full">
          {tx('Отмена')}
        </Button>
      </div>
    </Modal>
  );
}

/** The second tap of a double tap comes before the button is drawn disabled, hence the reference beside the state. */
function useSingleRun(open: boolean, work: () => unknown) {
  const current = useRef<symbol>(null);
  const [isRunning, setIsRunning] = useState(false);

  useEffect(() => {
    if (open) return;
    current.current = null;
    setIsRunning(false);
  }, [open]);

  const run = async () => {
    if (current.current) return;
    const mine = Symbol();
    current.current = mine;
    setIsRunning(true);
    try {
      await work();
    } catch {
      // Whoever asked has told the user.
    }
    if (current.current !== mine) return;
    current.current = null;
    setIsRunning(false);
  };
  return { isRunning, run };
}
