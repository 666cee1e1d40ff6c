/** The inputs of the chats' composers, for which the application makes room above the keyboard. */
export function isChatKeyboardInput(element: unknown): boolean {
  return element instanceof HTMLElement && element.classList.contains('chat-kb-input');
}

const NARROW_WINDOW_PX = 720;

/** Whoever writes does so on an on-screen keyboard, as far as anybody can tell. */
export function isTouchLayout(): boolean {
  return window.innerWidth < NARROW_WINDOW_PX || window.matchMedia('(pointer: coarse)').matches;
}

/** The height that the on-screen keyboard hides. */
export function keyboardInset(windowHeight: number, viewportHeight: number, viewportTop: number): number {
  return Math.max(0, windowHeight - viewportHeight - viewportTop);
}
