import { type ReactNode, type RefObject, useEffect, useEffectEvent, useLayoutEffect, useRef, useState } from 'react';
import { useLanguage } from '../../core/i18n/useLanguage.ts';
import { DialogFrame } from '../../ui/dialogs/DialogFrame.tsx';

interface InboxDropdownProps {
  open: boolean;
  onClose: () => void;
  bellRef: RefObject<HTMLElement | null>;
  children: ReactNode;
}

/**
 * Hangs under the frame's header: a panel at the right, on a phone a sheet that dims the view down to the dock.
 * Header and dock stay in use, and a press on them closes it.
 */
export function InboxDropdown({ open, onClose, bellRef, children }: InboxDropdownProps) {
  const { tx } = useLanguage();
  const panel = useRef<HTMLDivElement>(null);
  const top = useHeaderBottom(bellRef, open);

  const closeFromOutside = useEffectEvent(({ target }: Event) => {
    if (![panel, bellRef].some(({ current }) => current?.contains(target as Node))) onClose();
  });
  useEffect(() => {
    if (!open) return;
    const onClick = (event: Event) => closeFromOutside(event);
    document.addEventListener('click', onClick, { capture: true });
    return () => document.removeEventListener('click', onClick, { capture: true });
  }, [open]);

  return (
    <DialogFrame
      open={open}
      onClose={onClose}
      modal={false}
      aria-label={tx('Уведомления')}
      layerClassName="pointer-events-none justify-end"
      className="mb-[calc(80px+env(safe-area-inset-bottom))] w-full outline-none sm:mr-3 sm:w-100"
      style={{ marginTop: top }}
    >
      <div className="overlay-backdrop pointer-events-auto absolute inset-0 bg-black/20 backdrop-blur-[3px] sm:hidden" />
      <div
        ref={panel}
        className="popover-layer pointer-events-auto relative flex max-h-[calc(100%-3rem)] flex-col overflow-hidden rounded-b-sheet bg-raised shadow-raised sm:mt-1.5 sm:max-h-[min(100%,40rem)] sm:rounded-card sm:border sm:border-border"
      >
        {children}
      </div>
    </DialogFrame>
  );
}

/** The header's height differs from view to view, and the offline strip pushes it down. */
function useHeaderBottom(bellRef: RefObject<HTMLElement | null>, open: boolean): number {
  const [bottom, setBottom] = useState(0);
  useLayoutEffect(() => {
    if (!open) return;
    const measure = () => setBottom(bellRef.current?.closest('header')?.getBoundingClientRect().bottom ?? 0);
    measure();
    // Whatever moves the header changes the size of the view below it.
    const observer = new ResizeObserver(measure);
    observer.observe(document.querySelector('main') ?? document.body);
    return () => observer.disconnect();
  }, [bellRef, open]);
  return bottom;
}
