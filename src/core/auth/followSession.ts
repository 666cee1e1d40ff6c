import type { Session } from '@supabase/supabase-js';
import { flushSync } from 'react-dom';
import { forgetSessions, onceStored } from '../backend/authStorage.ts';
import { recoveryToken, supabase } from '../backend/client.ts';
import { onWindowEvent } from '../events/windowEvents.ts';
import { isBrowserOffline } from '../offline/connectivity.ts';
import { verifyEmailLink } from './accountActions.ts';
import { type AuthState, signedIn, signedOut } from './authState.ts';
import {
  detectEmailLinkType,
  type EmailLink,
  emailLinkLandingPath,
  FIRST_PASSWORD_PATH,
  parseEmailLinkParams,
} from './emailLinks.ts';
import { forgetCopies } from './endSession.ts';
import type { SessionHolder } from './holdSession.ts';
import { readCachedSession } from './restoreSession.ts';

/** How long the first session check may hold the screen: a mail's link has to be verified first. */
const CHECK_CAP_MS = 2000;
const LINK_CHECK_CAP_MS = 8000;
/** Until the person's own profile is known, it is asked for again. */
const PROFILE_RETRY_MS = 30_000;

/** Checks the restored session and the link of a mail, then follows the account service and the other tabs. */
export function followSession({ current, change, enter, refreshProfile, ...holder }: SessionHolder): () => void {
  const link = parseEmailLinkParams(location.search);
  const isRecoveryTab = detectEmailLinkType(location.hash, location.search) === 'recovery';
  const cap = setTimeout(() => change(stopLoading), link ? LINK_CHECK_CAP_MS : CHECK_CAP_MS);
  const retry = setInterval(() => {
    const { profileHydrated, passwordRecovery } = current();
    if (!profileHydrated && !passwordRecovery && !isBrowserOffline()) void refreshProfile();
  }, PROFILE_RETRY_MS);
  let isFollowed = true;
  let stopWaiting = () => {};

  // Heard before the link is verified: a recovery link must lead to a new password, not into the application.
  const { data } = supabase.auth.onAuthStateChange((event, session) => {
    if (event === 'INITIAL_SESSION') return;
    stopWaiting();
    if (!session?.user) {
      if (event === 'SIGNED_OUT') leaveShownOut();
    } else if (event === 'PASSWORD_RECOVERY') {
      // All tabs hear of the link. One in which the person is at work stays there; the password is set in the link's
      // tab.
      const isAtWork = !isRecoveryTab && current().user?.id === session.user.id;
      change((now) => ({ ...signedIn(now, session), passwordRecovery: now.passwordRecovery || !isAtWork }));
    } else if (event === 'TOKEN_REFRESHED' && current().user?.id === session.user.id) {
      change((now) => signedIn(now, session));
    } else {
      if (event === 'USER_UPDATED') change((now) => ({ ...now, passwordRecovery: false }));
      stopWaiting = onceStored(session, () => void enter(session));
    }
  });

  /** The person was signed out in another tab. */
  function leaveShownOut(): void {
    const { user } = current();
    flushSync(() => change(signedOut));
    if (user) void forgetCopies(user.id);
  }

  const stopHearing = onWindowEvent('doroz-session-ended', (end) => {
    if (!current().user) return;
    void (end === 'account deleted' ? holder.leaveForGood() : holder.leave());
  });

  /** Gives what stands in the way, in words. */
  async function followLink(link: EmailLink): Promise<string | null> {
    const { error, needsPassword } = await verifyEmailLink(link);
    const landing = needsPassword ? FIRST_PASSWORD_PATH : emailLinkLandingPath(link.type);
    history.replaceState(null, '', error ? '/' : landing);
    if (needsPassword) change((now) => ({ ...now, passwordRecovery: true }));
    return error;
  }

  const start = async () => {
    const restored = current().session;
    if (restored) void enter(restored);
    // Also renews it: a link is judged by who is signed in.
    let session = await storedSession();
    // Whoever gets the address would be let in by what was refused here.
    if (location.hash.includes('access_token=')) history.replaceState(null, '', location.pathname + location.search);
    const emailLinkError = link && (await followLink(link));
    if (link) session = await storedSession();
    if (!isFollowed) return;
    if (!session) {
      change(signedOut);
      // What was restored belongs to another backend: the client knows nothing of it.
      if (restored) forgetSessions();
    } else if (session.access_token === recoveryToken) {
      change((now) => ({ ...signedIn(now, session), passwordRecovery: true }));
    } else if (session.user.id === current().user?.id) change((now) => signedIn(now, session));
    else void enter(session);
    if (emailLinkError) change((now) => ({ ...now, emailLinkError }));
    clearTimeout(cap);
  };
  void start();

  return () => {
    isFollowed = false;
    stopWaiting();
    stopHearing();
    clearTimeout(cap);
    clearInterval(retry);
    data.subscription.unsubscribe();
  };
}

function stopLoading(state: AuthState): AuthState {
  return state.loading ? { ...state, loading: false } : state;
}

/**
 * The client removes a session that the backend refuses. While one is still stored the person is signed in, even when
 * it can't be renewed for lack of a network or because another tab is renewing it.
 */
async function storedSession(): Promise<Session | null> {
  const { data, error } = await supabase.auth.getSession().catch((error) => ({ data: { session: null }, error }));
  return data.session ?? (error && readCachedSession());
}
