import type { CSSProperties, ReactNode } from 'react';
import { createPortal } from 'react-dom';
import { tx } from '../../core/i18n/translate.ts';
import { mergeClassNames } from '../controls/classNames.ts';
import { Presence } from '../motion/Presence.tsx';
import { LAYERS } from './layers.ts';

interface OverlayLayerProps {
  open: boolean;
  onClose: () => void;
  /** The spring on which what stands in the layer comes and goes (see motion/springs.ts). */
  spring: string;
  className?: string;
  children: ReactNode;
}

/**
 * The dimmed layer under every dialog and sheet. It hangs in the page's body, since a blurred or moving ancestor would
 * hold it captive; and presses in it stay in it, so that a card which opens on a press is not opened by its own dialog.
 */
export function OverlayLayer({ open, onClose, spring, className, children }: OverlayLayerProps) {
  const style = { zIndex: LAYERS.overlay, '--overlay-spring': spring } as CSSProperties;
  return createPortal(
    <Presence open={open}>
      {/* biome-ignore lint/a11y/noStaticElementInteractions lint/a11y/useKeyWithClickEvents: only keeps presses from the components around it */}
      <div
        className={mergeClassNames('fixed inset-0 flex', className)}
        style={style}
        onClick={(event) => event.stopPropagation()}
      >
        <button
          type="button"
          tabIndex={-1}
          aria-label={tx('Закрыть')}
          onClick={onClose}
          className="overlay-backdrop absolute inset-0 touch-none cursor-default bg-black/60 backdrop-blur-[3px]"
        />
        {children}
      </div>
    </Presence>,
    document.body,
  );
}
