/*
 * Watches focus, presses, panel changes and the visual viewport, and answers each with the same
 * `evaluate`, which works everything out anew from the document. Its result goes to the returned
 * state, a class on the root element, an attribute on the shell and the shell's inline position.
 */
import { type RefObject, useEffect, useState } from 'react';
import { onWindowEvent } from '../../core/events/windowEvents.ts';
import { afterPress } from '../motion/afterPress.ts';
import { isChatKeyboardInput, isTouchLayout, keyboardInset } from './chatKeyboard.ts';
import { KEYBOARD_MIN_INSET_PX } from './feedConstants.ts';

/**
 * True while someone writes in a chat on a phone. The application then hides its dock, and the shell shrinks to what the
 * keyboard leaves visible.
 */
export function useChatKeyboard(shell: RefObject<HTMLElement | null>): boolean {
  const [isOn, setIsOn] = useState(false);

  useEffect(() => {
    const element = shell.current;
    if (!element) return;
    const listening = new AbortController();
    const { signal } = listening;
    // A count, not a flag, since a second press may begin before the first is done.
    let presses = 0;

    const evaluate = () => {
      // Callbacks from a frame or a press may still come after the cleanup, and would put the
      // class back.
      if (presses > 0 || signal.aborted) return;
      const isWriting = isChatKeyboardInput(document.activeElement);
      const isChatting = (isWriting || hasOpenPanel(element)) && isTouchLayout();
      setIsOn(isChatting);
      document.documentElement.classList.toggle('chat-kb-open', isChatting);
      element.toggleAttribute('data-searching', element.querySelector('[type="search"]:focus') !== null);
      pinToVisiblePart(element, isWriting && isChatting);
    };

    const suspend = () => {
      presses++;
      afterPress(() => {
        presses--;
        evaluate();
      });
    };

    document.addEventListener('focusin', evaluate, { signal });
    // During focusout the next element doesn't have the focus yet. Without the wait, moving
    // between two fields would look like the end of writing.
    document.addEventListener('focusout', () => requestAnimationFrame(evaluate), { signal });
    // Capturing counts the press before the handlers of the pressed element run and before the
    // focus moves.
    document.addEventListener('pointerdown', suspend, { signal, capture: true });
    const stopPanels = onWindowEvent('doroz-chat-panel-change', evaluate);
    window.visualViewport?.addEventListener('resize', evaluate, { signal });
    window.visualViewport?.addEventListener('scroll', evaluate, { signal });
    return () => {
      listening.abort();
      stopPanels();
      document.documentElement.classList.remove('chat-kb-open');
      pinToVisiblePart(element, false);
    };
  }, [shell]);

  return isOn;
}

function hasOpenPanel(shell: HTMLElement): boolean {
  const panels = Array.from(shell.querySelectorAll('[data-chat-panel-open]'));
  // A panel inside a hidden view has no boxes and doesn't count.
  return panels.some((panel) => panel.getClientRects().length > 0);
}

function pinToVisiblePart(shell: HTMLElement, isWriting: boolean): void {
  const viewport = window.visualViewport;
  // With a window of 800, a visible height of 500 and no offset, 300 pixels are hidden, well above
  // the minimum of 60.
  const isCovered =
    viewport !== null && keyboardInset(window.innerHeight, viewport.height, viewport.offsetTop) > KEYBOARD_MIN_INSET_PX;
  // An open panel without a focused field leaves the shell at its full height.
  const place =
    isWriting && isCovered
      ? { position: 'fixed', left: '0', right: '0', top: `${viewport.offsetTop}px`, height: `${viewport.height}px` }
      : { position: '', left: '', right: '', top: '', height: '100%' };
  Object.assign(shell.style, place);
}
