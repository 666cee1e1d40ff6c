import { forgetSessions } from '../backend/authStorage.ts';
import { supabase } from '../backend/client.ts';
import { withFallbackTimeout } from '../backend/withTimeout.ts';
import { deleteSnapshotDatabase } from '../offline/snapshots.ts';
import { clearLocalUserKeys } from './clearLocalUserKeys.ts';
import { runSignOutSteps } from './signOutSteps.ts';

/** A step that hangs must not keep the session alive at the backend. */
const STEPS_MS = 5000;

/**
 * Signs out on this device at once and for good: the session goes first, whatever the network says, and the backend
 * hears of it afterwards. The device's chat keys and unsent changes stay for the person's return.
 */
export async function endSession(userId: string | null, accessToken: string | null): Promise<void> {
  forgetSessions();
  // The steps begin first: they may read what was stored for the user.
  const told = tellBackend(userId, accessToken);
  await Promise.allSettled([
    forgetCopies(userId),
    // Finds no session any more, so it asks no backend and only tells this tab's channels and the other tabs.
    supabase.auth.signOut({ scope: 'local' }),
    told,
  ]);
}

/** Removes what the device keeps of a person's data to show it without a network. */
export function forgetCopies(userId: string | null): Promise<void> {
  clearLocalUserKeys(userId);
  return deleteSnapshotDatabase();
}

async function tellBackend(userId: string | null, accessToken: string | null): Promise<void> {
  if (!userId || !accessToken) return;
  await withFallbackTimeout(runSignOutSteps({ userId, accessToken }), STEPS_MS, undefined);
  await supabase.auth.admin.signOut(accessToken, 'local');
}
