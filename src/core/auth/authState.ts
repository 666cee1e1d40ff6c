import type { Session } from '@supabase/supabase-js';
import { deviceValues } from '../storage/storedValues.ts';
import type { AuthContextValue, Profile } from './authContext.ts';
import { mergeNicknameChoice } from './loadProfile.ts';
import { beganAsStranger } from './lookForSession.ts';
import { readCachedSession } from './restoreSession.ts';

export type AuthState = Pick<
  AuthContextValue,
  'session' | 'user' | 'profile' | 'profileHydrated' | 'loading' | 'passwordRecovery' | 'emailLinkError'
>;

const NOBODY = { session: null, user: null, profile: null, profileHydrated: false, passwordRecovery: false };

/** What is known before the network answers: the stored session with the profile last seen on this device. */
export function restoredState(): AuthState {
  const session = readCachedSession();
  if (!session) return { ...NOBODY, loading: !beganAsStranger(), emailLinkError: null };
  const profile = readStoredProfile(session.user.id);
  return { ...NOBODY, session, user: session.user, profile, loading: false, emailLinkError: null };
}

export function signedIn(state: AuthState, session: Session): AuthState {
  const { user } = session;
  if (state.user?.id === user.id) return { ...state, session, user, loading: false };
  return { ...state, ...NOBODY, session, user, profile: readStoredProfile(user.id), loading: false };
}

export function signedOut(state: AuthState): AuthState {
  return { ...state, ...NOBODY, loading: false, emailLinkError: null };
}

/** A profile that comes after the user has changed, or a stand-in beside a real one, changes nothing. */
export function withProfile(state: AuthState, profile: Profile, hydrated: boolean): AuthState {
  if (state.user?.id !== profile.id) return state;
  if (!hydrated) return state.profile ? state : { ...state, profile };
  return { ...state, profile: mergeNicknameChoice(state.profile, profile), profileHydrated: true };
}

const profileKey = (userId: string) => `doroz_profile:${userId}`;

/** Keeps the profile for the next start; the key goes with the person's others at sign-out. */
export function storeProfile(profile: Profile): void {
  deviceValues.writeJson(profileKey(profile.id), profile);
}

function readStoredProfile(userId: string): Profile | null {
  const profile = deviceValues.readJson(profileKey(userId)) as Profile | undefined;
  return profile?.id === userId ? profile : null;
}
