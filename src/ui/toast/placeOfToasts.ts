interface Span {
  top: number;
  bottom: number;
}

export interface ToastSurroundings {
  /** The height of the toasts. */
  height: number;
  /** What the keyboard leaves of the window. */
  window: Span;
  isDialog: boolean;
  /** What stays at the upper and lower edge of the page. */
  bars: readonly Span[];
  /** Fields, open menus and what stands in a side bar. */
  inUse: readonly Span[];
}

type Place = { top: number } | { bottom: number };

/** Above each toast there is as much. */
const GAP = 8;

/**
 * The line from which toasts hang, or on which they stand: where they cover least of what is pressed or typed in next. In a
 * page that is the end of the list or of the side bar, in a dialog the words of its head.
 */
export function placeOfToasts({ height, window, isDialog, bars, inUse }: ToastSurroundings): Place {
  const middle = (window.top + window.bottom) / 2;
  const top = Math.max(window.top, ...bars.map((bar) => bar.bottom).filter((end) => end < middle));
  const bottom = Math.min(window.bottom, ...bars.map((bar) => bar.top).filter((start) => start > middle)) - GAP;
  const covered = (from: number, to: number) =>
    inUse.reduce((sum, part) => sum + Math.max(0, Math.min(part.bottom, to) - Math.max(part.top, from)), 0);
  const above = covered(top, top + height);
  const below = covered(bottom - height, bottom);
  return above < below || (isDialog && above === below) ? { top } : { bottom };
}
