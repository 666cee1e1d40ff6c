/*
 * Finds who is calling from a conversation's id: first the other member's id, then the name and
 * picture to show for it.
 */
import { supabase } from '../../core/backend/client.ts';
import type { CallInfo } from '../../core/navigation/callContext.ts';
import { personDisplayName } from '../../core/people/names.ts';
import { fetchProfileNameRows } from '../../core/people/profileRows.ts';

/** The other member of the user's direct chat; empty when it is none, or can't be read. */
export async function findCallerId(conversationId: string, userId: string): Promise<string> {
  const { data } = await supabase
    .from('team_conversations')
    .select('member_lo,member_hi')
    .eq('id', conversationId)
    .maybeSingle();
  // With the user's own id in `member_lo`, the result is `member_hi`, and the reverse; empty
  // members are passed over.
  return [data?.member_lo, data?.member_hi].find((member) => member && member !== userId) ?? '';
}

export async function loadCaller(peerId: string): Promise<Pick<CallInfo, 'peerId' | 'peerName' | 'peerAvatar'>> {
  // Without a row `profile` is undefined, and the picture becomes null.
  const [profile] = await fetchProfileNameRows([peerId], ['avatar_url']);
  const peerAvatar = typeof profile?.avatar_url === 'string' ? profile.avatar_url : null;
  return { peerId, peerName: personDisplayName(profile), peerAvatar };
}
