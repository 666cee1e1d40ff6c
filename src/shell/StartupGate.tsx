import { Suspense, useEffect } from 'react';
import { resumeRingtoneAudio } from '../calls/media/ringtoneAudio.ts';
import { useAuth } from '../core/auth/authContext.ts';
import { detectEmailLinkType } from '../core/auth/emailLinks.ts';
import { readCachedSession } from '../core/auth/restoreSession.ts';
import { withFallbackTimeout } from '../core/backend/withTimeout.ts';
import { Loader } from '../ui/controls/Loader.tsx';
import { lazyPart } from '../ui/layout/lazyPart.tsx';
import { audioService } from '../ui/sound/soundEngine.ts';
import { FrameOutline } from './frame/FrameOutline.tsx';
import { SignInScreen } from './signIn/SignInScreen.tsx';
import { useAtMost } from './useAtMost.ts';

const loadSignedIn = () => import('./SignedInApplication.tsx');
const SignedInApplication = lazyPart(loadSignedIn);

const LONGEST_PREPARATION_MS = 2000;

/** Who comes back sees the application itself first: its code is awaited before anything is drawn, within reason. */
export async function prepareApplication(): Promise<void> {
  if (readCachedSession()) await withFallbackTimeout(loadSignedIn(), LONGEST_PREPARATION_MS, null);
}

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
    const unlock = () => audioService().then(resumeRingtoneAudio);
    window.addEventListener('pointerdown', unlock, { capture: true, once: true });
    return () => window.removeEventListener('pointerdown', unlock, { capture: true });
  }, []);

  if (isWaiting) return user ? <FrameOutline /> : <LoadingScreen />;
  if (isRecovery || !user || !profile) return <SignInScreen />;
  return (
    <Suspense fallback={<FrameOutline />}>
      <SignedInApplication key={user.id} profile={profile} />
    </Suspense>
  );
}

/** Most waits are over before anybody would notice them: then no loader flashes up. */
function LoadingScreen() {
  const isLong = !useAtMost(UNNOTICED_MS, true);
  return <div className="relative h-dvh bg-bg">{isLong && <Loader full />}</div>;
}
