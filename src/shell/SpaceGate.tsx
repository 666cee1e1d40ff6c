import { type ReactNode, useState } from 'react';
import { useWorkspace } from '../core/workspace/workspaceContext.ts';
import { FrameOutline } from './frame/FrameOutline.tsx';
import { useAtMost } from './useAtMost.ts';

const PATIENCE_MS = 4000;

/**
 * A space speaks in its own words, so a device that knows none yet waits for the first list before it draws the frame.
 * What is open stays open, whatever happens to the list.
 */
export function SpaceGate({ children }: { children: ReactNode }) {
  const { workspaces, loading } = useWorkspace();
  const isWaiting = useAtMost(PATIENCE_MS, loading && workspaces.length === 0);
  const [isOpen, setIsOpen] = useState(!isWaiting);
  if (!isOpen && !isWaiting) setIsOpen(true);
  return isOpen ? children : <FrameOutline />;
}
