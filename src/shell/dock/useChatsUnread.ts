import { useEffect, useState } from 'react';
import { CHATS_UNREAD_EVENT } from '../../core/navigation/chatEvents.ts';

/** The number of unread messages, as whoever counts them last announced it. */
export function useChatsUnread(): number {
  const [count, setCount] = useState(0);
  useEffect(() => {
    const onChange = (event: Event) => {
      const { detail } = event as CustomEvent<unknown>;
      if (typeof detail === 'number' && detail >= 0) setCount(Math.floor(detail));
    };
    window.addEventListener(CHATS_UNREAD_EVENT, onChange);
    return () => window.removeEventListener(CHATS_UNREAD_EVENT, onChange);
  }, []);
  return count;
}
