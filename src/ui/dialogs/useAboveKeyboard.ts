import { type RefObject, useEffect } from 'react';

/**
 * A phone's keyboard covers the page without resizing it. The dialog's layer shrinks to what stays visible, so that its
 * footer stands above the keys and the field being typed in above the footer.
 */
export function useAboveKeyboard(dialog: RefObject<HTMLElement | null>, open: boolean): void {
  useEffect(() => {
    const viewport = window.visualViewport;
    const layer = dialog.current?.parentElement;
    if (!open || !viewport || !layer) return;

    const place = () => {
      // A pinch shrinks the viewport too; a zoomed page must keep its layout.
      const isCovered = viewport.scale <= 1 && window.innerHeight - viewport.height > 1;
      layer.style.top = isCovered ? `${viewport.offsetTop}px` : '';
      layer.style.height = isCovered ? `${viewport.height}px` : '';
    };
    const showField = () => {
      const field = document.activeElement;
      if (!field?.matches('input, textarea') || !layer.contains(field)) return;
      // A composer is shown whole, with its send button.
      (field.closest('[data-keep-together]') ?? field).scrollIntoView({ block: 'nearest' });
    };

    const listening = new AbortController();
    const { signal } = listening;
    viewport.addEventListener('resize', place, { signal });
    viewport.addEventListener('resize', showField, { signal });
    viewport.addEventListener('scroll', place, { signal });
    layer.addEventListener('focusin', showField, { signal });
    // After the render that a keystroke causes: a text area may have grown.
    layer.addEventListener('input', () => requestAnimationFrame(showField), { signal });
    place();
    return () => listening.abort();
  }, [dialog, open]);
}
