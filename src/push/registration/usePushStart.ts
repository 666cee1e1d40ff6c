import { useEffect } from 'react';
import { onSignOut } from '../../core/auth/signOutSteps.ts';
import { onAppResume } from '../../core/live/appResume.ts';
import { autoStartPush, resetPushState } from './pushControl.ts';
import { forgetPushUser } from './pushState.ts';

/** The first screen loads first. */
const START_DELAY_MS = 1500;

onSignOut(resetPushState);

/** Keeps the device reachable for as long as the user is signed in. */
export function usePushStart(userId: string): void {
  useEffect(() => {
    const start = () => void autoStartPush(userId);
    const timer = setTimeout(start, START_DELAY_MS);
    const stopResume = onAppResume(start);
    return () => {
      clearTimeout(timer);
      stopResume();
      // A sign-out in another tab runs no steps here, yet it ends the subscription that both tabs share.
      forgetPushUser();
    };
  }, [userId]);
}
