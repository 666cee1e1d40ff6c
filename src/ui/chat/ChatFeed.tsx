import type { ReactNode } from 'react';

interface ChatFeedProps {
  children: ReactNode;
  className?: string;
}

/** The column of messages. A short conversation sits at its bottom; the scrolling area around it is `tg-chat-scroll`. */
export function ChatFeed({ children, className = '' }: ChatFeedProps) {
  return (
    <div className={`tg-chat-feed ${className}`}>
      <div aria-hidden className="tg-chat-feed-spacer" />
      {children}
      <div aria-hidden className="tg-chat-anchor" />
    </div>
  );
}
