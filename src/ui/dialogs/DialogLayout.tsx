/*
 * Lays out the inside of a dialog as a title row with a cross, a body and an optional foot. They
 * come as siblings without a wrapper and rely on a flex column around them, such as the element of
 * DialogFrame: the body takes the height that the other two leave and may shrink below its
 * content, which is what makes it scroll.
 */
import type { ReactNode } from 'react';
import { mergeClassNames } from '../controls/classNames.ts';
import { CloseButton } from './CloseButton.tsx';

export interface DialogLayoutProps {
  title: string;
  /** The line under the title, such as a `WorkspaceKindLine`. */
  subtitle?: ReactNode;
  onClose: () => void;
  children: ReactNode;
  /**
   * Nothing is drawn for a falsy value. The body then pads for the safe area itself, provided no
   * other sibling follows it.
   */
  footer?: ReactNode;
}

/** The inside of a sheet or card: head and foot stay, the body scrolls. */
export function DialogLayout(props: DialogLayoutProps & { headClassName?: string }) {
  const { title, subtitle, onClose, children, footer, headClassName } = props;
  return (
    <>
      <div
        className={mergeClassNames('flex min-h-15 shrink-0 items-center gap-2 py-2 pr-1.5 pl-4 sm:pl-5', headClassName)}
      >
        <div className="min-w-0 flex-1">
          <h2 className="line-clamp-4 wrap-anywhere font-semibold text-title leading-tight">{title}</h2>
          {subtitle}
        </div>
        <CloseButton onClick={onClose} />
      </div>
      <div
        data-dialog-body
        className="min-h-0 flex-1 scroll-py-4 overflow-y-auto has-data-stays:scroll-pt-20 overscroll-contain px-4 pt-1 pb-4 last:pb-[max(1.5rem,env(safe-area-inset-bottom))] sm:px-5"
      >
        {children}
      </div>
      {footer && (
        <div className="shrink-0 border-border border-t bg-card px-4 pt-3 pb-[max(0.75rem,env(safe-area-inset-bottom))] sm:px-5">
          {footer}
        </div>
      )}
    </>
  );
}
