import type { ReactNode } from 'react';
import { FormButtons } from '../../../ui/dialogs/FormButtons.tsx';
import { SheetDialog } from '../../../ui/dialogs/SheetDialog.tsx';
import { WorkspaceKindLine } from '../../../ui/layout/WorkspaceKindLine.tsx';

interface StockSheetProps {
  open: boolean;
  onClose: () => void;
  workspaceId: string;
  title: string;
  submitLabel: string;
  canSubmit: boolean;
  /** «Сохранить» is outlined until something has changed. */
  isChanged?: boolean;
  busy: boolean;
  onSubmit: () => void;
  children: ReactNode;
}

/** The frame of the stock's forms. It stays while it writes, and takes no second press while it slides away. */
export function StockSheet({
  open,
  onClose,
  workspaceId,
  title,
  submitLabel,
  isChanged,
  busy,
  onSubmit,
  ...form
}: StockSheetProps) {
  const canSubmit = open && !busy && form.canSubmit;
  const close = () => {
    if (!busy) onClose();
  };
  return (
    <SheetDialog
      open={open}
      onClose={close}
      title={title}
      subtitle={<WorkspaceKindLine workspaceId={workspaceId} />}
      onSubmit={onSubmit}
      canSubmit={canSubmit}
      footer={<FormButtons label={submitLabel} {...{ canSubmit, isChanged, busy, onSubmit }} onCancel={close} />}
    >
      <div className="flex flex-col gap-3">{form.children}</div>
    </SheetDialog>
  );
}
