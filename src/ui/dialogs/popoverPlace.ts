interface Size {
  width: number;
  height: number;
}

interface PopoverPlace {
  top: number;
  left: number;
  width: number;
}

const SCREEN_EDGE = 8;
const ANCHOR_GAP = 6;
const ROOM_BELOW_ANCHOR = 12;

/**
 * Where a popover hangs: under its anchor, or above it when there is too little room below and more above. On a screen
 * that is too low for either it covers the anchor, since what stands beyond the edge could not be reached.
 */
export function popoverPlace(anchor: DOMRect, height: number, minWidth: number, screen: Size): PopoverPlace {
  const width = Math.max(anchor.width, minWidth);
  const roomBelow = screen.height - anchor.bottom - ROOM_BELOW_ANCHOR;
  const isAbove = roomBelow < height && anchor.top > roomBelow;
  const lowest = Math.max(SCREEN_EDGE, screen.height - height - SCREEN_EDGE);
  return {
    width,
    top: isAbove
      ? Math.max(SCREEN_EDGE, anchor.top - height - ANCHOR_GAP)
      : Math.min(anchor.bottom + ANCHOR_GAP, lowest),
    left: Math.max(SCREEN_EDGE, Math.min(anchor.left, screen.width - width - SCREEN_EDGE)),
  };
}
