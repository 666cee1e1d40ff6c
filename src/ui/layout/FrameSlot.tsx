import { createContext, type ReactNode, use, useCallback, useMemo, useState } from 'react';
import { createPortal } from 'react-dom';
import { PaneShownContext } from './TabPane.tsx';

/**
 * The places that the frame keeps free for the view it shows.
 * - `bar`: the header's row. A conversation puts who it is and its tools there, so that there are never two headers.
 * - `side`: the side bar of a wide window, under the menu.
 *
 * The work area's header adds three for its tabs, which stay while the list scrolls.
 * - `chips`: beside the search field.
 * - `icons`: beside the header's own icon buttons.
 * - `pinned`: under the toolbar, for a selection bar or a row of filters.
 */
export type FrameSlots = Partial<Record<'bar' | 'side' | 'chips' | 'icons' | 'pinned', HTMLElement | null>>;

export const FrameSlotsContext = createContext<FrameSlots | null>(null);

/** Shows its children in the frame while its pane is shown; outside a frame, where it stands. */
export function FrameSlot({ name, children }: { name: keyof FrameSlots; children: ReactNode }) {
  const slots = use(FrameSlotsContext);
  const isShown = use(PaneShownContext);
  if (!slots) return children;
  const place = slots[name];
  return place && isShown ? createPortal(children, place) : null;
}

/** For whoever offers places: `slotRef(name)` is the ref of the element, `slots` the value for `FrameSlotsContext`. */
export function useFrameSlots() {
  const outer = use(FrameSlotsContext);
  const [own, setOwn] = useState<FrameSlots>({});
  const [refs] = useState(() => new Map<keyof FrameSlots, (element: HTMLElement | null) => void>());
  const slotRef = useCallback(
    (name: keyof FrameSlots) => {
      // Must be stable, or React detaches and attaches it on every render.
      if (!refs.has(name)) refs.set(name, (element) => setOwn((all) => ({ ...all, [name]: element })));
      return refs.get(name);
    },
    [refs],
  );
  return { slots: useMemo(() => ({ ...outer, ...own }), [outer, own]), slotRef };
}

export type SlotRef = ReturnType<typeof useFrameSlots>['slotRef'];
