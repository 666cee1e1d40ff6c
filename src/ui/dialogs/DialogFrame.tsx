import type { CSSProperties, HTMLAttributes } from 'react';
import { createPortal } from 'react-dom';
import { tx } from '../../core/i18n/translate.ts';
import { mergeClassNames } from '../controls/classNames.ts';
import { Presence } from '../motion/Presence.tsx';
import { SPRING_MODAL } from '../motion/springs.ts';
import { LAYERS } from './layers.ts';
import { useAboveKeyboard } from './useAboveKeyboard.ts';
import { useFocusTrap } from './useFocusTrap.ts';
import { useOverlayClose } from './useOverlayClose.ts';

/** Further attributes go to the dialog's own element. */
interface DialogFrameProps extends HTMLAttributes<HTMLDivElement> {
  open: boolean;
  /** Asked for by Escape, the back button and a press beside the dialog. Without it there is no way out. */
  onClose?: () => void;
  /** The spring on which the dialog comes and goes (see motion/springs.ts). */
  spring?: string;
  /** Places the dialog in the window, which is a flex container. */
  layerClassName?: string;
  layer?: keyof typeof LAYERS;
  /** A dialog that is not modal leaves the page in use. */
  modal?: boolean;
  /** Off for a dialog that fills the window itself. */
  backdrop?: boolean;
}

/**
 * What every dialog, sheet, card and viewer stands in: layer, backdrop, focus, ways to close, exit animation. It is a
 * portal, since a blurred or transformed ancestor would clip it; and its clicks don't bubble, so that a row which opens
 * on a click is not opened by its own dialog.
 */
export function DialogFrame(props: DialogFrameProps) {
  const { open, onClose, spring = SPRING_MODAL, layerClassName, layer = 'overlay', ...rest } = props;
  const { modal = true, backdrop = modal, className, ...attributes } = rest;
  const dialog = useFocusTrap<HTMLDivElement>(open, modal);
  useOverlayClose(dialog, open && onClose !== undefined, () => onClose?.());
  useAboveKeyboard(dialog, open);

  return createPortal(
    <Presence open={open}>
      {/* biome-ignore lint/a11y/noStaticElementInteractions lint/a11y/useKeyWithClickEvents: only keeps clicks from the components around it */}
      <div
        className={mergeClassNames('fixed inset-0 flex', layerClassName)}
        style={{ zIndex: LAYERS[layer], '--overlay-spring': spring } as CSSProperties}
        onClick={(event) => event.stopPropagation()}
      >
        {backdrop && (
          <button
            type="button"
            tabIndex={-1}
            aria-label={tx('Закрыть')}
            onClick={onClose}
            className="overlay-backdrop absolute inset-0 touch-none cursor-default bg-black/45 backdrop-blur-[3px]"
          />
        )}
        <div
          ref={dialog}
          role="dialog"
          aria-modal={modal}
          tabIndex={-1}
          className={mergeClassNames('relative flex flex-col', className)}
          {...attributes}
        />
      </div>
    </Presence>,
    document.body,
  );
}
