import type { ReactNode, Ref } from 'react';
import { WorkspaceSwitcher } from './WorkspaceSwitcher.tsx';

interface FrameHeaderProps {
  title: string;
  /** The place that a conversation fills with who it is and its own tools. */
  barRef?: Ref<HTMLDivElement>;
  /** On a phone a thread has the bar to itself. */
  isThread: boolean;
  /** The tools at the right. */
  children: ReactNode;
}

export function FrameHeader({ title, barRef, isThread, children }: FrameHeaderProps) {
  return (
    <header data-bar data-thread={isThread || undefined} className="frame-header">
      <div ref={barRef} className="frame-bar" />
      <div className="frame-tools">
        <WorkspaceSwitcher />
        <h1 className="frame-title">{title}</h1>
        <span className="flex-1" />
        {children}
      </div>
    </header>
  );
}
