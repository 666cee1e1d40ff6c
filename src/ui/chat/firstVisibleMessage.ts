/** The topmost message in view. Found by halving, since it is asked at each scroll event of a feed of any length. */
export function firstVisibleMessage(area: HTMLElement): HTMLElement | undefined {
  const top = area.getBoundingClientRect().top;
  const messages = area.querySelectorAll<HTMLElement>('[data-chat-message-id]');
  let [low, high] = [0, messages.length];
  while (low < high) {
    const middle = (low + high) >> 1;
    if (messages[middle]!.getBoundingClientRect().bottom <= top) low = middle + 1;
    else high = middle;
  }
  return messages[low];
}
