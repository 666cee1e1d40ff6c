import { type KeyboardEvent, useLayoutEffect, useRef } from 'react';
import { isImeComposing } from '../controls/typingProfiles.ts';
import { BottomSheet } from './BottomSheet.tsx';
import { DialogLayout, type DialogLayoutProps } from './DialogLayout.tsx';

interface SheetDialogProps extends DialogLayoutProps {
  open: boolean;
  sheetClassName?: string;
  /** Makes it a form: it starts in its first text field, and Enter (in a text area Ctrl+Enter) submits it. */
  onSubmit?: () => void;
  /** False whenever the form's main button is disabled. */
  canSubmit?: boolean;
}

const TEXT_LINE = 'input:not([type=checkbox], [type=radio], [type=file], [type=range], [type=search], [role=combobox])';

export function SheetDialog({ open, sheetClassName, onSubmit, canSubmit = true, ...layout }: SheetDialogProps) {
  const submitByKey = (event: KeyboardEvent<HTMLElement>) => {
    if (!onSubmit || !isSubmitKey(event)) return;
    event.preventDefault();
    if (canSubmit) onSubmit();
  };
  return (
    <BottomSheet
      open={open}
      onClose={layout.onClose}
      label={layout.title}
      className={sheetClassName}
      onKeyDown={submitByKey}
    >
      <DialogLayout {...layout} />
      {onSubmit && <FirstFieldFocus />}
    </BottomSheet>
  );
}

function isSubmitKey(event: KeyboardEvent<HTMLElement>): boolean {
  const field = event.target as HTMLElement;
  if (event.key !== 'Enter' || event.defaultPrevented || event.repeat || isImeComposing(event)) return false;
  // Keys bubble through portals: a dialog or menu opened from this one keeps its own.
  if (!event.currentTarget.contains(field)) return false;
  return event.ctrlKey || event.metaKey || field.matches(TEXT_LINE);
}

/** Mounts with the dialog's content. A field that has asked for the focus itself keeps it. */
function FirstFieldFocus() {
  const mark = useRef<HTMLSpanElement>(null);
  useLayoutEffect(() => {
    const dialog = mark.current?.parentElement;
    if (!dialog || dialog.contains(document.activeElement)) return;
    const fields = [...dialog.querySelectorAll<HTMLInputElement>(`${TEXT_LINE}, textarea`)];
    fields.find((field) => !field.disabled && !field.closest('details:not([open])'))?.focus({ preventScroll: true });
  }, []);
  return <span ref={mark} hidden />;
}
