import { useState } from 'react';
import { useWindowEvents } from '../../core/events/useWindowEvents.ts';

/** The number of unread messages, as whoever counts them last announced it. */
export function useChatsUnread(): number {
  const [count, setCount] = useState(0);
  useWindowEvents({ 'chats-unread-change': setCount });
  return count;
}
