import type { MouseEvent } from 'react';

/** For `onMouseDown` of a button beside a text field: the focus, and with it the on-screen keyboard, stays. */
export function keepFocus(event: MouseEvent): void {
  event.preventDefault();
}
