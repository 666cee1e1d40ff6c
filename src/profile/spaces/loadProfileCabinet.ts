/*
 * Loads everything the profile shows about spaces in two rounds of requests. The first reads
 * memberships, own settings and shared spaces side by side; the second needs their results, to
 * look up the people in the rows and the key changes of the user's own spaces. One failed request
 * rejects the whole load, so callers never get a half-filled result.
 */
import { supabase } from '../../core/backend/client.ts';
import { personDisplayName } from '../../core/people/names.ts';
import { fetchProfileNameRows } from '../../core/people/profileRows.ts';
import type { TeamMember } from '../../core/workspace/members.ts';

/**
 * A limit for all own spaces together, not for each: a busy space can push the entries of a quiet
 * one out of the list.
 */
const KEY_HISTORY_MAX = 40;

export interface OwnSettings {
  invite_code: string;
  block_chat_invites: boolean;
  block_team_invites: boolean;
}

export interface KeyRotation {
  id: string;
  workspace_id: string;
  author_name: string | null;
  created_at: string;
  details: { scope?: string; target_member_id?: string } | null;
}

/**
 * Keyed by profile id. The `undefined` makes readers handle a member whose profile was not loaded.
 */
export type People = Record<string, { name: string; code: string | null; avatarUrl: string | null } | undefined>;

export interface CabinetData {
  own: OwnSettings;
  /** Every membership that the user may see, in own spaces and in others, the newest first. */
  rows: TeamMember[];
  people: People;
  /** Also of spaces with an unanswered invitation or application. */
  spaceNames: Record<string, string | undefined>;
  keyRotations: KeyRotation[];
}

export async function loadProfileCabinet(userId: string): Promise<CabinetData> {
  const [rows, own, spaces] = await Promise.all([
    dataOf<TeamMember[]>(
      supabase.from('team_members').select('*').order('joined_at', { ascending: false }).order('id'),
    ),
    dataOf<OwnSettings>(
      supabase.from('profiles').select('invite_code, block_chat_invites, block_team_invites').eq('id', userId).single(),
    ),
    dataOf<{ id: string; name: string; owner_id: string }[]>(
      supabase.from('workspaces').select('id, name, owner_id').eq('type', 'team'),
    ),
  ]);
  const ownSpaceIds = spaces.filter(({ owner_id }) => owner_id === userId).map(({ id }) => id);
  const [people, keyRotations] = await Promise.all([loadPeople(rows), loadKeyRotations(ownSpaceIds)]);
  return { own, rows, people, keyRotations, spaceNames: Object.fromEntries(spaces.map(({ id, name }) => [id, name])) };
}

async function loadPeople(rows: TeamMember[]): Promise<People> {
  // Pending rows are left out, so their people have no entry in the result and readers need a
  // fallback for the name.
  const ids = rows.filter(({ status }) => status !== 'pending').map(({ member_id }) => member_id);
  const profiles = await fetchProfileNameRows(ids, ['invite_code', 'avatar_url']);
  return Object.fromEntries(
    profiles.map((profile) => [
      profile.id,
      {
        name: personDisplayName(profile),
        code: profile.invite_code as string | null,
        avatarUrl: profile.avatar_url as string | null,
      },
    ]),
  );
}

async function loadKeyRotations(workspaceIds: string[]): Promise<KeyRotation[]> {
  // Someone who owns no shared space has no history to read, which saves a request.
  if (workspaceIds.length === 0) return [];
  return dataOf(
    supabase
      .from('activity_log')
      .select('id, workspace_id, author_name, created_at, details')
      .eq('action', 'rotate_keys')
      .in('workspace_id', workspaceIds)
      .order('created_at', { ascending: false })
      .limit(KEY_HISTORY_MAX),
  );
}

/**
 * Supabase resolves with an `error` field instead of rejecting; throwing it here lets
 * `Promise.all` fail as a whole. The cast is unchecked, so `Data` must match the selected columns.
 */
async function dataOf<Data>(request: PromiseLike<{ data: unknown; error: unknown }>): Promise<Data> {
  const { data, error } = await request;
  if (error) throw error;
  return data as Data;
}
