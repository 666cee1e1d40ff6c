/*
 * Gives the operation and task cards their common frame: the content on top and a foot with the
 * state's sign, its words and the time.
 */
import Check from 'lucide-react/icons/check';
import Clock from 'lucide-react/icons/clock';
import X from 'lucide-react/icons/x';
import type { ReactNode } from 'react';
import { MessageTime } from './MessageTime.tsx';

/**
 * The keys of this object are also the type of the state, so a new state needs its sign here
 * before a card can use it.
 */
const SIGNS = {
  done: <Check size={14} aria-hidden className="shrink-0 text-success" />,
  pending: <Clock size={14} aria-hidden className="shrink-0" />,
  failed: <X size={14} aria-hidden className="shrink-0 text-danger" />,
};

interface ResultCardProps {
  children: ReactNode;
  state: keyof typeof SIGNS;
  /** Says the state in words. */
  foot: string;
  /**
   * Left out when the record is not known yet, and then the foot shows no time.
   */
  time?: string;
}

export function ResultCard({ children, state, foot, time }: ResultCardProps) {
  return (
    <article className="wrap-anywhere flex w-full max-w-96 flex-col gap-1.5 rounded-card border border-border bg-card p-3 pb-2 text-small shadow-card">
      {children}
      <div className="mt-0.5 flex items-center gap-1.5 border-border border-t pt-2 text-muted">
        {SIGNS[state]}
        {foot}
        {time && <MessageTime iso={time} />}
      </div>
    </article>
  );
}
