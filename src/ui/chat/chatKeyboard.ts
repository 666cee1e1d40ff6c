/** The inputs of the chats' composers, for which the application makes room above the keyboard. */
export function isChatKeyboardInput(element: unknown): boolean {
  return element instanceof HTMLElement && element.classList.contains('chat-kb-input');
}

/** The height that the on-screen keyboard hides. */
export function keyboardInset(windowHeight: number, viewportHeight: number, viewportTop: number): number {
  return Math.max(0, windowHeight - viewportHeight - viewportTop);
}
