/** A feed lower than this is not laid out yet: its view is hidden. */
export const MIN_FEED_HEIGHT_PX = 8;

/** So near to its end a feed counts as at the end and follows new messages. */
export const STICK_TO_BOTTOM_PX = 80;

/** When the on-screen keyboard hides more than this, the application shrinks to what is left visible. */
export const KEYBOARD_MIN_INSET_PX = 60;
