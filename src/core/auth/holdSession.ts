import type { Session } from '@supabase/supabase-js';
import { flushSync } from 'react-dom';
import { supabase } from '../backend/client.ts';
import { preloadChatIdentity } from '../chatKeys/identity.ts';
import { forgetKeysInMemory } from '../chatKeys/keyMemory.ts';
import { wipeLocalChatKeys } from '../chatKeys/wipeKeys.ts';
import { type AuthState, signedIn, signedOut, storeProfile, withProfile } from './authState.ts';
import { forgetEndedSession } from './endedSession.ts';
import { endSession } from './endSession.ts';
import { loadProfile } from './loadProfile.ts';

/** Knows who is signed in on this page, and changes it. */
export interface SessionHolder {
  current: () => AuthState;
  change: (transition: (now: AuthState) => AuthState) => void;
  enter: (session: Session) => Promise<void>;
  leave: () => Promise<void>;
  /** For the end of the account: nobody will need the device's chat keys again. */
  leaveForGood: () => Promise<void>;
  refreshProfile: () => Promise<void>;
}

export function holdSession(first: AuthState, show: (state: AuthState) => void): SessionHolder {
  let state = first;
  let newestLoad = 0;

  /** Applied at once for the callbacks that follow, drawn with the next render. */
  const change: SessionHolder['change'] = (transition) => {
    const before = state;
    state = transition(before);
    const { user, profile, profileHydrated } = state;
    if (before.user?.id !== user?.id) forgetKeysInMemory();
    if (profileHydrated && profile && profile !== before.profile) storeProfile(profile);
    show(state);
  };

  const leave = async () => {
    const { session, user } = state;
    // All that shows the person is gone before the person's data is, so that nothing writes it anew.
    flushSync(() => change(signedOut));
    await endSession(user?.id ?? null, session?.access_token ?? null);
  };

  const leaveForGood = async () => {
    const { user } = state;
    await leave();
    if (user) await wipeLocalChatKeys(user.id);
  };

  const refreshProfile = async () => {
    const { user } = state;
    if (!user) return;
    const load = ++newestLoad;
    const isKnown = await loadProfile(user, (profile, hydrated) => {
      if (load === newestLoad) change((now) => withProfile(now, profile, hydrated));
    });
    // The account may have been deleted on another device: then its session is refused.
    if (!isKnown) await supabase.auth.getUser();
  };

  return {
    current: () => state,
    change,
    enter(session) {
      forgetEndedSession();
      change((now) => signedIn(now, session));
      preloadChatIdentity(session.user.id);
      return refreshProfile();
    },
    leave,
    leaveForGood,
    refreshProfile,
  };
}
