import type { User } from '@supabase/supabase-js';
import { supabase } from '../backend/client.ts';
import { NICKNAME_MAX } from '../people/names.ts';
import type { Profile } from './authContext.ts';
import { vudoOnboardingDone } from './onboardingFlags.ts';
import { PROFILE_COLUMNS, PROFILE_COLUMNS_MINIMAL, PROFILE_COLUMNS_WITHOUT_FREQUENCY } from './profileColumns.ts';

/** How long a person waits for the profile's row before the account's data stands in for it. */
const PATIENCE_MS = 4000;

/**
 * Shows the person's row when it comes, and a stand-in when it is late or can't be had. False when the backend answered
 * that it has no such person.
 */
export async function loadProfile(user: User, show: (profile: Profile, hydrated: boolean) => void): Promise<boolean> {
  const standIn = () => show(fallbackProfile(user), false);
  const late = setTimeout(standIn, PATIENCE_MS);
  try {
    const { data: row, error } = await readProfileRow(user.id);
    if (!row) {
      standIn();
      return error !== null;
    }
    if (row.onboarding_completed) vudoOnboardingDone(user.id);
    show(withAccountNickname(row, user), true);
    return true;
  } catch {
    standIn();
    return true;
  } finally {
    clearTimeout(late);
  }
}

/** Each further read is for a backend that lacks columns; it looks only at what the latest one complained of. */
async function readProfileRow(userId: string) {
  const read = (columns: string) => supabase.from('profiles').select(columns).eq('id', userId).maybeSingle<Profile>();
  let answer = await read(PROFILE_COLUMNS);
  if (/frequency_open/i.test(answer.error?.message ?? '')) answer = await read(PROFILE_COLUMNS_WITHOUT_FREQUENCY);
  if (/nickname|column/i.test(answer.error?.message ?? '')) answer = await read(PROFILE_COLUMNS_MINIMAL);
  return answer;
}

/** A profile made from the account alone. It names the person; the privacy settings are unknown, not off. */
export function fallbackProfile(user: User): Profile {
  const { full_name, avatar_url } = user.user_metadata ?? {};
  const now = new Date().toISOString();
  return {
    id: user.id,
    full_name: textOrNull(full_name) ?? (user.email || user.phone || 'Пользователь'),
    avatar_url: textOrNull(avatar_url),
    ...nicknameFromMetadata(user.user_metadata),
    company_id: null,
    created_at: now,
    updated_at: now,
    onboarding_completed: false,
    last_seen_at: null,
    frequency_open: false,
  };
}

export function nicknameFromMetadata(metadata: Record<string, unknown> | undefined): {
  nickname: string | null;
  use_nickname: boolean;
} {
  const nickname = textOrNull(metadata?.nickname)?.slice(0, NICKNAME_MAX) ?? null;
  return { nickname, use_nickname: nickname !== null && metadata?.use_nickname === true };
}

function withAccountNickname(row: Profile, user: User): Profile {
  const account = nicknameFromMetadata(user.user_metadata);
  return {
    ...row,
    nickname: row.nickname ?? account.nickname,
    use_nickname: typeof row.use_nickname === 'boolean' ? row.use_nickname : account.use_nickname || undefined,
  };
}

/** A nickname chosen on this device outlives a load from a backend that doesn't store the choice. */
export function mergeNicknameChoice(held: Profile | null, loaded: Profile): Profile {
  const nickname = loaded.nickname ?? held?.nickname ?? null;
  if (typeof loaded.use_nickname === 'boolean' || typeof held?.use_nickname !== 'boolean')
    return { ...loaded, nickname };
  return { ...loaded, nickname: held.nickname ?? nickname, use_nickname: held.use_nickname };
}

function textOrNull(value: unknown): string | null {
  return (typeof value === 'string' && value.trim()) || null;
}
