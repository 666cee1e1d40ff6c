import { useState } from 'react';
import { tx } from '../../../core/i18n/translate.ts';
import { Button } from '../../../ui/controls/Button.tsx';
import { InlineLoader } from '../../../ui/controls/Loader.tsx';
import { TextArea } from '../../../ui/controls/TextArea.tsx';
import { SheetDialog } from '../../../ui/dialogs/SheetDialog.tsx';
import { FAIL_REASON_MAX } from './reportFailure.ts';

interface FailReasonDialogProps {
  open: boolean;
  busy: boolean;
  onClose: () => void;
  onSubmit: (reason: string) => void;
}

export function FailReasonDialog({ open, busy, onClose, onSubmit }: FailReasonDialogProps) {
  const close = () => {
    if (!busy) onClose();
  };
  return (
    <SheetDialog open={open} onClose={close} title={tx('Не получилось')}>
      <ReasonForm busy={busy} onCancel={close} onSubmit={onSubmit} />
    </SheetDialog>
  );
}

interface ReasonFormProps {
  busy: boolean;
  onCancel: () => void;
  onSubmit: (reason: string) => void;
}

/** Lives as long as the dialog is open, so that each failure begins with an empty reason. */
function ReasonForm({ busy, onCancel, onSubmit }: ReasonFormProps) {
  const [reason, setReason] = useState('');
  return (
    <>
      <TextArea
        autoFocus
        aria-label={tx('Что помешало?')}
        placeholder="Что помешало?"
        value={reason}
        maxLength={FAIL_REASON_MAX}
        disabled={busy}
        onChange={setReason}
      />
      <div className="mt-4 grid grid-cols-2 gap-2">
        <Button variant="secondary" disabled={busy} onClick={onCancel}>
          {tx('Отмена')}
        </Button>
        <Button disabled={busy || !reason.trim()} onClick={() => onSubmit(reason.trim())}>
          {busy ? <InlineLoader size={18} /> : tx('Записать')}
        </Button>
      </div>
    </>
  );
}
