import { useEffect, useEffectEvent } from 'react';
import { useAuth } from '../../core/auth/authContext.ts';
import { shouldShowOnboarding } from '../../core/auth/onboardingFlags.ts';

/** Whether the person is new everywhere. What only this device knows is passed on, so that no other asks him again. */
export function useFirstRun(): boolean {
  const { user, profile, profileHydrated, completeOnboarding } = useAuth();
  const completedOnProfile = profile?.onboarding_completed;
  const isFirstRun = shouldShowOnboarding({ known: profileHydrated, userId: user?.id, completedOnProfile });
  const isDoneOnlyHere = profileHydrated && !completedOnProfile && !isFirstRun;

  const passOn = useEffectEvent(completeOnboarding);
  useEffect(() => {
    if (isDoneOnlyHere) void passOn();
  }, [isDoneOnlyHere]);

  return isFirstRun;
}
