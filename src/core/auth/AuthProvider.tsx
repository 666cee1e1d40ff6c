import type { Session } from '@supabase/supabase-js';
import { type ReactNode, useEffect, useMemo, useRef, useState } from 'react';
import { flushSync } from 'react-dom';
import { forgetSessions } from '../backend/authStorage.ts';
import { supabase } from '../backend/client.ts';
import { preloadChatIdentity } from '../chatKeys/identity.ts';
import { forgetKeysInMemory } from '../chatKeys/keyMemory.ts';
import { wipeLocalChatKeys } from '../chatKeys/wipeKeys.ts';
import * as account from './accountActions.ts';
import { AuthContext, type AuthContextValue } from './authContext.ts';
import { type AuthState, restoredState, signedIn, signedOut, storeProfile, withProfile } from './authState.ts';
import { detectEmailLinkType, emailLinkLandingPath, parseEmailLinkParams } from './emailLinks.ts';
import { endSession } from './endSession.ts';
import { loadProfile } from './loadProfile.ts';
import { vudoOnboardingDone } from './onboardingFlags.ts';
import { readCachedSession } from './restoreSession.ts';

/** How long the first session check may hold the screen: a mail's link has to be verified first. */
const CHECK_CAP_MS = 2000;
const LINK_CHECK_CAP_MS = 8000;

/** Knows who is signed in, and offers every account action. */
export function AuthProvider({ children }: { children: ReactNode }) {
  const [state, setState] = useState(restoredState);
  const latest = useRef(state);
  const profileLoad = useRef(0);

  const actions = useMemo(() => {
    /** Applied at once for the callbacks that follow, drawn with the next render. */
    const change = (transition: (now: AuthState) => AuthState) => {
      const before = latest.current;
      latest.current = transition(before);
      const { user, profile, profileHydrated } = latest.current;
      if (before.user?.id !== user?.id) forgetKeysInMemory();
      if (profileHydrated && profile && profile !== before.profile) storeProfile(profile);
      setState(latest.current);
    };

    const refreshProfile = async () => {
      const before = latest.current;
      const { user } = before;
      if (!user) return;
      const load = ++profileLoad.current;
      const isKnown = await loadProfile(user, (profile, hydrated) => {
        if (load === profileLoad.current) change((now) => withProfile(now, profile, hydrated));
      });
      if (!isKnown && (await account.isAccountGone()) && load === profileLoad.current) await leave(before);
    };

    const enter = (session: Session): Promise<void> => {
      change((now) => signedIn(now, session));
      preloadChatIdentity(session.user.id);
      return refreshProfile();
    };

    const leave = async ({ session, user }: AuthState = latest.current) => {
      // All that shows the person is gone before his data is, so that nothing writes it anew.
      flushSync(() => change(signedOut));
      await endSession(user?.id ?? null, session?.access_token ?? null);
    };

    return { change, refreshProfile, enter, leave };
  }, []);

  useEffect(() => {
    const { change, enter } = actions;
    const link = parseEmailLinkParams(location.search);
    const isRecoveryTab = detectEmailLinkType(location.hash, location.search) === 'recovery';
    const cap = setTimeout(() => change(stopLoading), link ? LINK_CHECK_CAP_MS : CHECK_CAP_MS);
    let mounted = true;

    // Heard before the link is verified: a recovery link must lead to a new password, not into the application.
    const { data } = supabase.auth.onAuthStateChange((event, session) => {
      if (event === 'INITIAL_SESSION') return;
      if (!session?.user) {
        if (event === 'SIGNED_OUT') change(signedOut);
      } else if (event === 'PASSWORD_RECOVERY') {
        // All tabs hear of the link. Where the person is at work he stays, and sets the password in the link's tab.
        const isAtWork = !isRecoveryTab && latest.current.user?.id === session.user.id;
        change((now) => ({ ...signedIn(now, session), passwordRecovery: now.passwordRecovery || !isAtWork }));
      } else if (event === 'TOKEN_REFRESHED') {
        change((now) => signedIn(now, session));
      } else {
        if (event === 'USER_UPDATED') change((now) => ({ ...now, passwordRecovery: false }));
        void enter(session);
      }
    });

    const start = async () => {
      const restored = latest.current.session;
      if (restored) void enter(restored);
      if (link) {
        const { error, needsPassword } = await account.verifyEmailLink(link);
        history.replaceState(null, '', error ? '/' : emailLinkLandingPath(needsPassword ? 'recovery' : link.type));
        if (needsPassword) change((now) => ({ ...now, passwordRecovery: true }));
        if (error && mounted) change((now) => ({ ...now, emailLinkError: error }));
      }
      const session = await currentSession();
      if (!mounted) return;
      if (!session) {
        change(signedOut);
        // What was restored belongs to another backend: the client knows nothing of it.
        if (restored) forgetSessions();
      } else if (session.user.id === latest.current.user?.id) change((now) => signedIn(now, session));
      else void enter(session);
      clearTimeout(cap);
    };
    void start();

    return () => {
      mounted = false;
      clearTimeout(cap);
      data.subscription.unsubscribe();
    };
  }, [actions]);

  const value = useMemo((): AuthContextValue => {
    const { change, refreshProfile, leave } = actions;
    const { user } = state;
    return {
      ...state,
      signIn: account.signIn,
      signInWithGoogle: account.signInWithGoogle,
      signUp: account.signUp,
      resendConfirmation: account.resendConfirmation,
      resetPassword: account.resetPassword,
      requestPasswordChange: (password) => account.requestPasswordChange(user, password),
      changeEmail: (newEmail, password) => account.changeEmail(user, newEmail, password),
      signOut: () => leave(),
      refreshProfile,
      finishPasswordRecovery: () => change((now) => ({ ...now, passwordRecovery: false })),
      applyProfilePatch: (patch) =>
        change((now) => (now.profile ? { ...now, profile: { ...now.profile, ...patch } } : now)),
      async verifyEmailOtp(email, code) {
        const result = await account.verifyEmailOtp(email, code);
        if (!result.error) await refreshProfile();
        return result;
      },
      async deleteAccount(password) {
        const result = await account.deleteAccount(user, password);
        if (result.error || !user) return result;
        await leave();
        await wipeLocalChatKeys(user.id);
        return result;
      },
      async completeOnboarding() {
        if (!user) return;
        vudoOnboardingDone(user.id);
        change((now) => (now.profile ? { ...now, profile: { ...now.profile, onboarding_completed: true } } : now));
        await supabase.from('profiles').update({ onboarding_completed: true }).eq('id', user.id);
      },
    };
  }, [state, actions]);

  return <AuthContext value={value}>{children}</AuthContext>;
}

function stopLoading(state: AuthState): AuthState {
  return state.loading ? { ...state, loading: false } : state;
}

/**
 * The client removes a session that the backend refuses. While one is still stored the person is signed in, even when
 * it can't be renewed for lack of a network or because another tab is renewing it.
 */
async function currentSession(): Promise<Session | null> {
  const { data, error } = await supabase.auth.getSession().catch((error) => ({ data: { session: null }, error }));
  return data.session ?? (error && readCachedSession());
}
