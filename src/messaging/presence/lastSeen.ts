import { onSignOut } from '../../core/auth/signOutSteps.ts';
import { supabase } from '../../core/backend/client.ts';
import { isBrowserOffline } from '../../core/offline/connectivity.ts';
import { currentTime } from '../../core/time/currentTime.ts';

/** Stores that the user is here now. Failures don't matter: the next heartbeat tries again. */
export async function touchLastSeen(userId: string): Promise<void> {
  if (isBrowserOffline()) return;
  const { data } = await supabase.rpc('touch_my_last_seen');
  if (data) return;
  // Others can read the column, so like the procedure this stores nothing of somebody who hides.
  const now = currentTime().toISOString();
  await supabase.from('profiles').update({ last_seen_at: now }).eq('id', userId).eq('hide_online', false);
}

onSignOut(({ accessToken }) => supabase.rpc('touch_my_last_seen').setHeader('Authorization', `Bearer ${accessToken}`));
