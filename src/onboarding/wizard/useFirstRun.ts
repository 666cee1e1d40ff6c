import { useEffect, useEffectEvent } from 'react';
import { useAuth } from '../../core/auth/authContext.ts';
import { useIsNewcomer } from '../../core/auth/useIsNewcomer.ts';

/** Whether the person is new everywhere. What only this device knows is passed on, so that no other asks again. */
export function useFirstRun(): boolean {
  const { profile, completeOnboarding } = useAuth();
  const isNewcomer = useIsNewcomer();
  const isDoneOnlyHere = isNewcomer === false && !profile?.onboarding_completed;

  const passOn = useEffectEvent(completeOnboarding);
  useEffect(() => {
    if (isDoneOnlyHere) void passOn();
  }, [isDoneOnlyHere]);

  return isNewcomer === true;
}
