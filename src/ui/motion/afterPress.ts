/** How long a click may take to follow the finger that has left. A press that was a movement has none. */
const CLICK_WAIT_MS = 350;

/**
 * For a handler of `pointerdown`: runs `change` when that press is over, its click included. On a touch screen the focus
 * moves after the finger has left and before the click. A page that moves in between takes the button from under it.
 */
export function afterPress(change: () => void): void {
  const press = new AbortController();
  const options = { capture: true, signal: press.signal };
  let ending: ReturnType<typeof setTimeout> | undefined;
  const endIn = (pause: number) => {
    clearTimeout(ending);
    ending = setTimeout(() => {
      press.abort();
      change();
    }, pause);
  };
  window.addEventListener('pointerup', () => endIn(CLICK_WAIT_MS), options);
  window.addEventListener('pointercancel', () => endIn(0), options);
  window.addEventListener('click', () => endIn(0), options);
}
