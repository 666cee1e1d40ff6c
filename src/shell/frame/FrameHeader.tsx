import type { ReactNode } from 'react';
import { WorkspaceSwitcher } from './WorkspaceSwitcher.tsx';

interface FrameHeaderProps {
  title: string;
  /** Lies transparently over the view. */
  floating: boolean;
  /** The tools at the right. */
  children: ReactNode;
}

export function FrameHeader({ title, floating, children }: FrameHeaderProps) {
  return (
    <header data-floating={floating || undefined} className="frame-header">
      <WorkspaceSwitcher />
      <h1 className="frame-title">{title}</h1>
      <span className="flex-1" />
      {children}
    </header>
  );
}
