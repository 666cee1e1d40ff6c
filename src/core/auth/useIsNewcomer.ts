import { useAuth } from './authContext.ts';
import { shouldShowOnboarding } from './onboardingFlags.ts';

/** Whether the person's first steps are still to come; undefined until the profile was read. */
export function useIsNewcomer(): boolean | undefined {
  const { user, profile, profileHydrated } = useAuth();
  if (!profileHydrated) return undefined;
  return shouldShowOnboarding({ known: true, userId: user?.id, completedOnProfile: profile?.onboarding_completed });
}
