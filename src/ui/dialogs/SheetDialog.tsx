import type { ReactNode } from 'react';
import { tx } from '../../core/i18n/translate.ts';
import { BottomSheet } from './BottomSheet.tsx';
import { CloseButton } from './CloseButton.tsx';

interface SheetDialogProps {
  open: boolean;
  onClose: () => void;
  /** Russian; shown in the user's language. */
  title: string;
  titleClassName?: string;
  sheetClassName?: string;
  /** Stays in place under the scrolling body. */
  footer?: ReactNode;
  children: ReactNode;
}

export function SheetDialog(props: SheetDialogProps) {
  const { open, onClose, title, titleClassName, sheetClassName, footer, children } = props;
  const name = tx(title);
  return (
    <BottomSheet open={open} onClose={onClose} label={name} className={sheetClassName}>
      <span aria-hidden className="mx-auto mt-2 h-1 w-9 shrink-0 rounded-full bg-border sm:hidden" />
      <div className="flex shrink-0 items-center gap-2 py-1.5 pr-2 pl-4 sm:pt-2">
        <h2 className={titleClassName ?? 'min-w-0 flex-1 truncate font-semibold text-title'}>{name}</h2>
        <CloseButton onClick={onClose} className="ml-auto" />
      </div>
      <div className="min-h-0 flex-1 overflow-y-auto overscroll-contain px-4 pt-1 pb-[max(1.5rem,env(safe-area-inset-bottom))]">
        {children}
      </div>
      {footer && (
        <div className="shrink-0 border-border border-t px-4 pt-3 pb-[max(1rem,env(safe-area-inset-bottom))]">
          {footer}
        </div>
      )}
    </BottomSheet>
  );
}
