import { supabase } from '../../core/backend/client.ts';

/** The other member of the user's direct chat; empty when it is none, or can't be read. */
export async function findPeerId(conversationId: string, userId: string): Promise<string> {
  const { data } = await supabase
    .from('team_conversations')
    .select('member_lo,member_hi')
    .eq('id', conversationId)
    .maybeSingle();
  const members = [data?.member_lo, data?.member_hi];
  return (members.includes(userId) && members.find((member) => member !== userId)) || '';
}
