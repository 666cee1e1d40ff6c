import { useEffect } from 'react';
import { useWorkspace } from '../../core/workspace/workspaceContext.ts';
import { vudoTapRouterReady } from './tapQueue.ts';
import { routeNotificationTap } from './tapRouter.ts';

/**
 * For the frame, after it listens for navigation. Taps wait for the list of spaces too: without it a team's chat
 * would be refused as unknown.
 */
export function useTapRouting(): void {
  const { loading } = useWorkspace();
  useEffect(() => {
    // A chat that did not open in time leaves the user in the list of chats.
    if (!loading) return vudoTapRouterReady((tap) => void routeNotificationTap(tap).catch(() => undefined));
  }, [loading]);
}
