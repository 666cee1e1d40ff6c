let visibleLists = 0;

/** While a chat list is on the screen it counts the unread messages itself. Returns the end of it. */
export function enterChatListScreen(): () => void {
  visibleLists++;
  let entered = true;
  return () => {
    if (entered) visibleLists--;
    entered = false;
  };
}

export function isChatListVisible(): boolean {
  return visibleLists > 0;
}
