import { useState } from 'react';
import { useWindowEvents } from '../../core/events/useWindowEvents.ts';
import { CHATS_UNREAD_EVENT } from '../../core/navigation/chatEvents.ts';

/** The number of unread messages, as whoever counts them last announced it. */
export function useChatsUnread(): number {
  const [count, setCount] = useState(0);
  useWindowEvents({ [CHATS_UNREAD_EVENT]: setCount });
  return count;
}
