import { DialogFrame } from '../dialogs/DialogFrame.tsx';
import { DialogLayout, type DialogLayoutProps } from '../dialogs/DialogLayout.tsx';
import { SectionsBeginOpen } from '../layout/CollapsibleSection.tsx';
import { useWideWindow } from '../layout/useWideWindow.ts';
import { SPRING_SHEET } from '../motion/springs.ts';
import './detailDrawer.css';

interface DetailDrawerProps extends DialogLayoutProps {
  open: boolean;
  /** On a wide window the page makes room and stays in use, as a list does beside its open card. */
  beside?: boolean;
}

/** A card opens in it: the whole screen of a phone, the right side of a wide one. */
export function DetailDrawer({ open, beside = false, ...layout }: DetailDrawerProps) {
  const isBeside = useWideWindow() && beside;
  return (
    <DialogFrame
      open={open}
      onClose={layout.onClose}
      spring={SPRING_SHEET}
      modal={!isBeside}
      aria-label={layout.title}
      layerClassName={isBeside ? 'drawer-beside justify-end' : 'justify-end'}
      className="overlay-drawer size-full border-border bg-bg pt-[env(safe-area-inset-top)] shadow-raised sm:w-110 sm:border-l sm:*:data-dialog-body:pt-4"
    >
      <SectionsBeginOpen value={isBeside}>
        <DialogLayout {...layout} headClassName="border-border sm:border-b" />
      </SectionsBeginOpen>
    </DialogFrame>
  );
}
