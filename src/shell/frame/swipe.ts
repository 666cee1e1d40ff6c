/** How far a finger moves before its direction is decided. */
const SWIPE_AXIS_LOCK_PX = 12;
/** The shortest swipe that turns the page. */
const SWIPE_MIN_DISTANCE_PX = 56;
const SIDEWAYS_RATIO = 1.15;

export type SwipeAxis = 'horizontal' | 'vertical';

/** Null while the finger has not moved far enough to tell. */
export function swipeAxis(dx: number, dy: number): SwipeAxis | null {
  if (Math.abs(dx) < SWIPE_AXIS_LOCK_PX && Math.abs(dy) < SWIPE_AXIS_LOCK_PX) return null;
  return Math.abs(dx) > SIDEWAYS_RATIO * Math.abs(dy) ? 'horizontal' : 'vertical';
}

/** Pulling the page to the left brings the next place. */
export function swipeDirection(dx: number): 'prev' | 'next' | null {
  if (Math.abs(dx) < SWIPE_MIN_DISTANCE_PX) return null;
  return dx < 0 ? 'next' : 'prev';
}
