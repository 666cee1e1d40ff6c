/*
 * Looks up one person's profile and shapes it into the caller fields of a call.
 */
import type { CallInfo } from '../../core/navigation/callContext.ts';
import { personDisplayName } from '../../core/people/names.ts';
import { fetchProfileNameRows } from '../../core/people/profileRows.ts';

export async function loadCaller(peerId: string): Promise<Pick<CallInfo, 'peerId' | 'peerName' | 'peerAvatar'>> {
  const [profile] = await fetchProfileNameRows([peerId], ['avatar_url']);
  // A missing profile, or an avatar that is no string, gives null.
  const peerAvatar = typeof profile?.avatar_url === 'string' ? profile.avatar_url : null;
  return { peerId, peerName: personDisplayName(profile), peerAvatar };
}
