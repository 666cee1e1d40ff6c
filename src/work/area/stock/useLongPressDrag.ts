import { type PointerEvent as ReactPointerEvent, useEffect, useLayoutEffect, useRef } from 'react';
import { swallowNextClick } from '../../../ui/motion/useLongPress.ts';
import { liftItemCard } from './floatingCard.ts';
import { type ItemDropTarget, itemDropTargetAt } from './itemDropTarget.ts';

export interface DragHandlers {
  onHoldStart: (itemId: string) => void;
  /** The pointer is over another place. */
  onHoldHint: (target: ItemDropTarget) => void;
  /** With the last place that was reported, if any. */
  onHoldEnd: (itemId: string, target: ItemDropTarget | null) => void;
}

const HOLD_MS = 450;
const SCROLL_PX = 10;
const MOUSE_DRAG_PX = 8;

/**
 * Lifts an item's row by a long press, or by a short drag with the mouse. The gesture belongs to the list, whose element
 * takes the result: the row itself moves, and may leave the page, while it is dragged.
 */
export function useLongPressDrag(handlers: DragHandlers | null) {
  const list = useRef<HTMLDivElement>(null);
  const gesture = useRef<ReturnType<typeof followPress> | null>(null);
  const latest = useRef(handlers);
  useLayoutEffect(() => {
    latest.current = handlers;
  });

  useEffect(() => {
    const element = list.current;
    // The browser lets a touch be kept from scrolling only where such a listener stood before the finger came down.
    const onTouchMove = () => {};
    element?.addEventListener('touchmove', onTouchMove, { passive: false });
    return () => {
      element?.removeEventListener('touchmove', onTouchMove);
      gesture.current?.abort();
    };
  }, []);

  const onPointerDown = (press: ReactPointerEvent) => {
    const pressed = press.target as HTMLElement;
    const row = pressed.closest<HTMLElement>('[data-item-id]');
    if (!handlers || !row || !press.isPrimary || press.button !== 0 || pressed.closest('[data-no-drag]')) return;
    gesture.current?.abort();
    gesture.current = followPress(row, press.nativeEvent, () => latest.current);
  };
  return { ref: list, onPointerDown };
}

function followPress(row: HTMLElement, press: PointerEvent, handlers: () => DragHandlers | null): AbortController {
  const itemId = String(row.dataset.itemId);
  const isMouse = press.pointerType === 'mouse';
  const gesture = new AbortController();
  const { signal } = gesture;
  let card: ReturnType<typeof liftItemCard> | null = null;
  let target: ItemDropTarget | null = null;
  let frame = 0;

  const lift = () => {
    card = liftItemCard(row, press.clientX, press.clientY);
    handlers()?.onHoldStart(itemId);
  };
  const timer = isMouse ? undefined : setTimeout(lift, HOLD_MS);

  const follow = ({ clientX, clientY }: PointerEvent) => {
    card?.moveTo(clientX, clientY);
    const found = itemDropTargetAt(clientX, clientY, itemId);
    if (!found || (found.sectionKey === target?.sectionKey && found.beforeId === target.beforeId)) return;
    target = found;
    handlers()?.onHoldHint(found);
  };

  const onMove = (event: PointerEvent) => {
    const [across, down] = [event.clientX - press.clientX, event.clientY - press.clientY];
    if (!card && isMouse && Math.hypot(across, down) >= MOUSE_DRAG_PX) lift();
    if (!card && !isMouse && Math.max(Math.abs(across), Math.abs(down)) > SCROLL_PX) gesture.abort();
    if (!card) return;
    cancelAnimationFrame(frame);
    frame = requestAnimationFrame(() => follow(event));
  };

  const onEnd = (event: PointerEvent) => {
    gesture.abort();
    if (!card) return;
    if (event.type === 'pointerup') {
      follow(event);
      swallowNextClick();
    }
    handlers()?.onHoldEnd(itemId, target);
  };

  const listen = (type: 'pointermove' | 'pointerup' | 'pointercancel', hear: (event: PointerEvent) => void) =>
    window.addEventListener(type, (event) => event.pointerId === press.pointerId && hear(event), { signal });
  listen('pointermove', onMove);
  listen('pointerup', onEnd);
  listen('pointercancel', onEnd);
  // Touch events keep going to the pressed element, also after it has left the page.
  press.target?.addEventListener('touchmove', (event) => card && event.preventDefault(), { passive: false, signal });
  if (!isMouse) window.addEventListener('contextmenu', (event) => event.preventDefault(), { signal });
  signal.addEventListener('abort', () => {
    clearTimeout(timer);
    cancelAnimationFrame(frame);
    card?.remove();
  });
  return gesture;
}
