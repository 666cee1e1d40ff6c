import { useSyncExternalStore } from 'react';

const WIDE = watchWidth(80);
const WITH_DETAILS = watchWidth(90);
const WITH_SIDE_BAR = watchWidth(64);

/** Wide enough for a list with its open card beside it. */
export const useWideWindow = (): boolean => useSyncExternalStore(WIDE.follow, WIDE.isReached);

/** Wide enough for a column of details too, beside the list and what is open. */
export const useRoomForDetails = (): boolean => useSyncExternalStore(WITH_DETAILS.follow, WITH_DETAILS.isReached);

/** From this width (`lg:`) the dock is a side bar and main actions are labelled buttons. */
export const useSideBarLayout = (): boolean => useSyncExternalStore(WITH_SIDE_BAR.follow, WITH_SIDE_BAR.isReached);

/** In rem, like the breakpoints of the stylesheets: large letters need the layout of a smaller window. */
function watchWidth(width: number) {
  const query = typeof window === 'undefined' ? undefined : window.matchMedia?.(`(min-width: ${width}rem)`);
  return {
    isReached: () => query?.matches ?? false,
    follow(onChange: () => void) {
      query?.addEventListener('change', onChange);
      return () => query?.removeEventListener('change', onChange);
    },
  };
}
