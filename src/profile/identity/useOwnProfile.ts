import { type Profile, useAuth } from '../../core/auth/authContext.ts';
import { supabase } from '../../core/backend/client.ts';

type OwnFields = Partial<
  Pick<
    Profile,
    'nickname' | 'use_nickname' | 'invite_code' | 'block_chat_invites' | 'block_team_invites' | 'block_chat_share'
  >
>;

/** The signed-in person's row. `store` shows a change only after the backend has taken it, and fails with its error. */
export function useOwnProfile() {
  const { profile, applyProfilePatch, refreshProfile } = useAuth();

  async function store(fields: OwnFields): Promise<void> {
    const { error } = await supabase.from('profiles').update(fields).eq('id', profile!.id).select('id').single();
    if (error) throw error;
    applyProfilePatch(fields);
    void refreshProfile();
  }

  return { profile, store };
}
