/*
 * Draws a floating panel into the document body and keeps it beside its anchor while it is open.
 * Opening mounts the inner layer, whose hooks then measure and place it, listen for whatever
 * closes it, move the focus and copy the anchor's name; closing unmounts it and undoes the
 * listeners. The two refs, to the layer and to the anchor, are all that the hooks share. The panel
 * does not close itself: it calls onClose, and the parent has to set open to false.
 */
import {
  type KeyboardEvent,
  type ReactNode,
  type RefObject,
  useEffect,
  useEffectEvent,
  useLayoutEffect,
  useRef,
} from 'react';
import { createPortal } from 'react-dom';
import { keepTabInside, moveByArrow } from './focusStops.ts';
import { HARDWARE_BACK_EVENT } from './hardwareBack.ts';
import { LAYERS } from './layers.ts';
import { popoverPlace } from './popoverPlace.ts';
import { menuButtons } from './useFocusInside.ts';

interface AnchoredPopoverProps {
  open: boolean;
  onClose: () => void;
  /** The element to hang under. */
  anchorRef: RefObject<HTMLElement | null>;
  children: ReactNode;
  minWidth?: number;
  maxHeight?: string;
}

/**
 * Used when the layer reports a height of 0, as in an environment without layout.
 */
const HEIGHT_BEFORE_MEASURED = 240;

/** A menu or small panel that floats at its anchor, over everything but the toasts. */
export function AnchoredPopover({ open, ...popover }: AnchoredPopoverProps) {
  // The hooks sit in the inner component, so their effects start with each opening and end with
  // each closing. The portal keeps the panel from being clipped by its anchor's containers, but
  // React events still bubble to the React parents.
  return open ? createPortal(<PopoverLayer {...popover} />, document.body) : null;
}

function PopoverLayer(props: Omit<AnchoredPopoverProps, 'open'>) {
  const { onClose, anchorRef, children, minWidth = 168, maxHeight = 'min(80vh, 28rem)' } = props;
  const layer = useRef<HTMLDivElement>(null);
  usePlaceAtAnchor(layer, anchorRef, minWidth);
  useCloseFromOutside(layer, anchorRef, onClose);
  useFocusFromButton(layer, anchorRef);
  useNameOfAnchor(layer, anchorRef);

  const moveFocus = ({ nativeEvent, currentTarget }: KeyboardEvent<HTMLElement>) => {
    if (nativeEvent.key === 'Tab') keepTabInside(currentTarget, nativeEvent);
    else moveByArrow(currentTarget, nativeEvent);
  };

  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: only keeps presses from the card that the menu belongs to
    <section
      ref={layer}
      data-popover
      tabIndex={-1}
      onClick={(event) => event.stopPropagation()}
      onKeyDown={moveFocus}
      className="popover-layer fixed max-w-[calc(100vw-16px)] overflow-y-auto overscroll-contain rounded-card border border-border bg-raised p-1 shadow-raised outline-none"
      style={{ zIndex: LAYERS.popover, maxHeight }}
    >
      {children}
    </section>
  );
}

type ElementRef = RefObject<HTMLElement | null>;

function usePlaceAtAnchor(layer: ElementRef, anchorRef: ElementRef, minWidth: number): void {
  // A layout effect runs before the browser paints, so the panel is not seen at a wrong place
  // first.
  useLayoutEffect(() => {
    const place = () => {
      const element = layer.current;
      const anchor = anchorRef.current;
      if (!element || !anchor) return;
      const screen = { width: window.innerWidth, height: window.innerHeight };
      const height = element.offsetHeight || HEIGHT_BEFORE_MEASURED;
      const { top, left, width } = popoverPlace(anchor.getBoundingClientRect(), height, minWidth, screen);
      // Written straight to the element, so following a scroll costs no render.
      Object.assign(element.style, { top: `${top}px`, left: `${left}px`, width: `${width}px` });
    };
    place();
    // The list may grow or shrink while it is open.
    const observer = typeof ResizeObserver === 'undefined' ? null : new ResizeObserver(place);
    if (layer.current) observer?.observe(layer.current);
    window.addEventListener('resize', place);
    // Scroll events of inner containers do not bubble; capturing on the window hears them all the
    // same.
    window.addEventListener('scroll', place, { capture: true });
    return () => {
      observer?.disconnect();
      window.removeEventListener('resize', place);
      window.removeEventListener('scroll', place, { capture: true });
    };
  }, [layer, anchorRef, minWidth]);
}

function useCloseFromOutside(layer: ElementRef, anchorRef: ElementRef, onClose: () => void): void {
  const closeByPress = useEffectEvent((event: Event) => {
    const target = event.target as Node;
    // A press on the anchor is left to the anchor: closing here as well could let its own click
    // open the panel again.
    if (!layer.current?.contains(target) && !anchorRef.current?.contains(target)) onClose();
  });
  // Nothing under the popover hears of it: the dialog or view there stays open.
  const closeAlone = useEffectEvent((event: Event) => {
    event.preventDefault();
    event.stopImmediatePropagation();
    onClose();
  });

  // The listeners are added once per opening, yet call the latest onClose through the effect
  // events.
  useEffect(() => {
    const onPress = (event: Event) => closeByPress(event);
    const onKey = (event: globalThis.KeyboardEvent) => {
      if (event.key === 'Escape') closeAlone(event);
    };
    const onBack = (event: Event) => closeAlone(event);
    document.addEventListener('mousedown', onPress);
    document.addEventListener('touchstart', onPress, { passive: true });
    // Capturing on the window comes before the listeners deeper in the page, so Escape can be
    // stopped before it reaches them.
    window.addEventListener('keydown', onKey, { capture: true });
    window.addEventListener(HARDWARE_BACK_EVENT, onBack, { capture: true });
    return () => {
      document.removeEventListener('mousedown', onPress);
      document.removeEventListener('touchstart', onPress);
      window.removeEventListener('keydown', onKey, { capture: true });
      window.removeEventListener(HARDWARE_BACK_EVENT, onBack, { capture: true });
    };
  }, []);
}

/** A menu opened by a button takes the focus and gives it back; one under a field leaves it to the typing. */
function useFocusFromButton(layer: ElementRef, anchorRef: ElementRef): void {
  useEffect(() => {
    // Whatever has the focus at the opening is taken for the opener. If it is not a button within
    // the anchor, such as a text field, the focus stays where it is.
    const opener = document.activeElement;
    const element = layer.current;
    if (!(opener instanceof HTMLButtonElement) || !anchorRef.current?.contains(opener)) return;
    // Records which button this layer belongs to, in the map shared with useFocusInside.ts.
    if (element) menuButtons.set(element, opener);
    element?.focus({ preventScroll: true });
    return () => {
      const focused = document.activeElement;
      // The focus falls to the body when the focused element is removed with the layer. If it is
      // already elsewhere, because the user pressed another field, it is not pulled back.
      if (focused === document.body || element?.contains(focused)) opener.focus({ preventScroll: true });
    };
  }, [layer, anchorRef]);
}

/** To a screen reader the menu is called like the button that opened it. */
function useNameOfAnchor(layer: ElementRef, anchorRef: ElementRef): void {
  useLayoutEffect(() => {
    const anchor = anchorRef.current;
    // The label wins over the visible text. It is read at the opening, so a later change of the
    // anchor does not rename an open panel.
    const name = anchor?.getAttribute('aria-label') ?? anchor?.textContent?.trim();
    if (name) layer.current?.setAttribute('aria-label', name);
  }, [layer, anchorRef]);
}
