import { type RefObject, useEffect, useState } from 'react';
import { emit } from '../../core/events/windowEvents.ts';
import { useHardwareBack } from '../dialogs/hardwareBack.ts';
import { afterPress } from '../motion/afterPress.ts';
import { isTouchLayout } from './chatKeyboard.ts';

export type ComposerPanel = 'tools' | 'emoji' | null;

/** Which panel of the composer is open, and all the ways in which it closes. */
export function useComposerPanel(
  composer: RefObject<HTMLElement | null>,
  field: RefObject<HTMLElement | null>,
  recording: boolean,
) {
  const [panel, setPanel] = useState<ComposerPanel>(null);
  if (recording && panel) setPanel(null);
  useHardwareBack(panel !== null, () => setPanel(null));

  useEffect(() => {
    const announce = () => emit('doroz-chat-panel-change');
    const listening = new AbortController();
    const options = { signal: listening.signal, capture: true };
    const closeByEscape = (event: KeyboardEvent) => {
      if (event.key !== 'Escape') return;
      // The card that holds this chat stays open.
      event.preventDefault();
      setPanel(null);
    };
    const closeFromOutside = ({ target }: Event) => {
      if (target === field.current || !composer.current?.contains(target as Node)) afterPress(() => setPanel(null));
    };
    // On a computer the field has the focus while emoji are picked.
    const closeForKeyboard = ({ target }: Event) => {
      if (target === field.current && (panel === 'tools' || isTouchLayout())) setPanel(null);
    };

    announce();
    if (panel) {
      document.addEventListener('pointerdown', closeFromOutside, options);
      document.addEventListener('focusin', closeForKeyboard, options);
      window.addEventListener('keydown', closeByEscape, options);
    }
    return () => {
      listening.abort();
      requestAnimationFrame(announce);
    };
  }, [panel, composer, field]);

  // A finger leaves the focus in the field. The keyboard has it on the button, and Tab would pass the panel.
  useEffect(() => {
    const opener = document.activeElement;
    if (!panel || !(opener instanceof HTMLButtonElement) || !composer.current?.contains(opener)) return;
    const opened = composer.current.querySelector<HTMLElement>('[data-composer-panel]');
    opened?.focus({ preventScroll: true });
    return () => {
      const focused = document.activeElement;
      if (focused === document.body || opened?.contains(focused)) opener.focus({ preventScroll: true });
    };
  }, [panel, composer]);

  return [panel, setPanel] as const;
}
