import { useAuth } from './authContext.ts';
import { shouldShowOnboarding } from './onboardingFlags.ts';

/** Whether the person still has his first steps before him; undefined until his profile was read. */
export function useIsNewcomer(): boolean | undefined {
  const { user, profile, profileHydrated } = useAuth();
  if (!profileHydrated) return undefined;
  return shouldShowOnboarding({ known: true, userId: user?.id, completedOnProfile: profile?.onboarding_completed });
}
