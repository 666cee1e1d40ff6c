import { Suspense, useEffect, useState } from 'react';
import { resumeRingtoneAudio } from '../calls/media/ringtoneAudio.ts';
import { useAuth } from '../core/auth/authContext.ts';
import { detectEmailLinkType } from '../core/auth/emailLinks.ts';
import { readCachedSession } from '../core/auth/restoreSession.ts';
import { Loader } from '../ui/controls/Loader.tsx';
import { lazyPart } from '../ui/layout/lazyPart.tsx';
import { SignInScreen } from './signIn/SignInScreen.tsx';

const loadSignedIn = () => import('./SignedInApplication.tsx');
const SignedInApplication = lazyPart(loadSignedIn);
// Who comes back is signed in by the time it has arrived.
if (readCachedSession()) void loadSignedIn().catch(() => undefined);

const LOADER_CAP_MS = 4000;
const UNNOTICED_MS = 300;

/** Decides between waiting, signing in and the application itself. */
export function StartupGate() {
  const { user, loading, profile, passwordRecovery } = useAuth();
  // Whoever comes from a recovery mail sets a new password first, signed in or not. That needs no profile.
  const isRecovery = passwordRecovery || detectEmailLinkType(location.hash, location.search) === 'recovery';
  const isWaiting = useAtMost(LOADER_CAP_MS, loading || (user !== null && profile === null && !isRecovery));

  // A call rings without a press, which a browser allows only to audio that an earlier press has unlocked.
  useEffect(() => {
    window.addEventListener('pointerdown', resumeRingtoneAudio, { capture: true, once: true });
    return () => window.removeEventListener('pointerdown', resumeRingtoneAudio, { capture: true });
  }, []);

  if (isWaiting) return <LoadingScreen />;
  if (isRecovery || !user || !profile) return <SignInScreen />;
  return (
    <Suspense fallback={<LoadingScreen />}>
      <SignedInApplication key={user.id} profile={profile} />
    </Suspense>
  );
}

/** Most waits are over before anybody would notice them: then no loader flashes up. */
function LoadingScreen() {
  const [isLong, setIsLong] = useState(false);
  useEffect(() => {
    const timer = setTimeout(() => setIsLong(true), UNNOTICED_MS);
    return () => clearTimeout(timer);
  }, []);
  return <div className="relative h-dvh bg-bg">{isLong && <Loader full />}</div>;
}

/** True while the condition holds, but no longer than the given time at a stretch. */
function useAtMost(limitMs: number, condition: boolean): boolean {
  const [isOver, setIsOver] = useState(false);
  useEffect(() => {
    if (!condition) return;
    const timer = setTimeout(() => setIsOver(true), limitMs);
    return () => {
      clearTimeout(timer);
      setIsOver(false);
    };
  }, [condition, limitMs]);
  return condition && !isOver;
}
