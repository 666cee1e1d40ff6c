import { createContext, type ReactNode, use } from 'react';
import { createPortal } from 'react-dom';
import { PaneShownContext } from './TabPane.tsx';

/**
 * The places that the frame keeps free for the view it shows.
 * - `bar`: the header's row. A conversation puts who it is and its tools there, so that there are never two headers.
 * - `side`: the side bar of a wide window, under the menu.
 */
export type FrameSlots = Partial<Record<'bar' | 'side', HTMLElement | null>>;

export const FrameSlotsContext = createContext<FrameSlots | null>(null);

/** Shows its children in the frame while its pane is shown; outside a frame, where it stands. */
export function FrameSlot({ name, children }: { name: keyof FrameSlots; children: ReactNode }) {
  const slots = use(FrameSlotsContext);
  const isShown = use(PaneShownContext);
  if (!slots) return children;
  const place = slots[name];
  return place && isShown ? createPortal(children, place) : null;
}
