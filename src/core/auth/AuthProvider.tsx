/*
 * Keeps the sign-in state for the components below it and publishes it, together with the account
 * actions, through AuthContext. The state starts from what restoredState returns; a holder then
 * makes the later changes, and an effect follows the session through that holder. Actions that
 * must check the current password get the user of the present state bound in.
 */
import { type ReactNode, useEffect, useMemo, useState } from 'react';
import { supabase } from '../backend/client.ts';
import * as account from './accountActions.ts';
import { AuthContext, type AuthContextValue, type Profile } from './authContext.ts';
import { restoredState } from './authState.ts';
import { followSession } from './followSession.ts';
import { holdSession } from './holdSession.ts';
import { vudoOnboardingDone } from './onboardingFlags.ts';

/** Knows who is signed in, and offers every account action. */
export function AuthProvider({ children }: { children: ReactNode }) {
  const [state, setState] = useState(restoredState);
  // The initializer runs on the first render only, so one holder lasts as long as the component
  // and the effect below doesn't restart with each state change.
  const [holder] = useState(() => holdSession(state, setState));
  useEffect(() => followSession(holder), [holder]);

  const value = useMemo((): AuthContextValue => {
    const { change, refreshProfile, leave, leaveForGood } = holder;
    const { user } = state;
    const applyProfilePatch = (patch: Partial<Profile>) =>
      change((now) => (now.profile ? { ...now, profile: { ...now.profile, ...patch } } : now));
    return {
      ...state,
      signIn: account.signIn,
      signInWithGoogle: account.signInWithGoogle,
      signUp: account.signUp,
      resendConfirmation: account.resendConfirmation,
      resetPassword: account.resetPassword,
      requestPasswordChange: (password) => account.requestPasswordChange(user, password),
      changeEmail: (newEmail, password) => account.changeEmail(user, newEmail, password),
      signOut: leave,
      refreshProfile,
      finishPasswordRecovery: () => change((now) => ({ ...now, passwordRecovery: false })),
      applyProfilePatch,
      async verifyEmailOtp(email, code) {
        const result = await account.verifyEmailOtp(email, code);
        // The profile is loaded again only after an accepted code; a refused one leaves the state
        // alone.
        if (!result.error) await refreshProfile();
        return result;
      },
      async deleteAccount(password) {
        const result = await account.deleteAccount(user, password);
        // Runs only once the backend has deleted the account, so a wrong password leaves the
        // person signed in.
        if (!result.error) await leaveForGood();
        return result;
      },
      async completeOnboarding() {
        if (!user) return;
        // The device's flag and the shown profile change before the request, so the wizard needn't
        // wait for the network.
        vudoOnboardingDone(user.id);
        applyProfilePatch({ onboarding_completed: true });
        await supabase.from('profiles').update({ onboarding_completed: true }).eq('id', user.id);
      },
    };
  }, [state, holder]);

  return <AuthContext value={value}>{children}</AuthContext>;
}
