/*
 * Asks what prevented the work and hands the trimmed answer to `onSubmit`. The parent decides when
 * the dialog is open and busy; only the text being typed is kept here.
 */
import { useState } from 'react';
import { tx } from '../../../core/i18n/translate.ts';
import { TextArea } from '../../../ui/controls/TextArea.tsx';
import { FormButtons } from '../../../ui/dialogs/FormButtons.tsx';
import { SheetDialog } from '../../../ui/dialogs/SheetDialog.tsx';
import { FAIL_REASON_MAX } from './reportFailure.ts';

interface FailReasonDialogProps {
  open: boolean;
  busy: boolean;
  onClose: () => void;
  onSubmit: (reason: string) => void;
}

export function FailReasonDialog({ open, busy, onClose, onSubmit }: FailReasonDialogProps) {
  const [reason, setReason] = useState('');
  // Each failure begins with an empty reason.
  if (!open && reason) setReason('');
  // Nothing closes the dialog while the report is being sent, so the typed reason isn't lost to
  // the reset above if sending fails.
  const close = () => !busy && onClose();
  // The sheet and its buttons share this object, so both ways of submitting follow one rule: "   "
  // trims to nothing and can't be sent.
  const form = { onSubmit: () => onSubmit(reason.trim()), canSubmit: !busy && reason.trim() !== '' };
  return (
    <SheetDialog
      {...form}
      open={open}
      onClose={close}
      title={tx('Не получилось')}
      footer={<FormButtons {...form} label={tx('Записать')} busy={busy} onCancel={close} />}
    >
      <TextArea
        aria-label={tx('Что помешало?')}
        placeholder={tx('Что помешало?')}
        value={reason}
        maxLength={FAIL_REASON_MAX}
        disabled={busy}
        onChange={setReason}
      />
    </SheetDialog>
  );
}
