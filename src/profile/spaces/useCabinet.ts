/*
 * Keeps the cabinet data loaded and offers it in the forms that the profile needs: own
 * memberships, pending invitations, the rows of one space and the person behind a row. The loader
 * reads again on table changes, by polling and on the `profile-refresh` event. After a write,
 * `patchRow` corrects the loaded data at once without another read.
 */
import { useEffect, useEffectEvent } from 'react';
import { useAuth } from '../../core/auth/authContext.ts';
import { describeError } from '../../core/errors/describeError.ts';
import { useWindowEvents } from '../../core/events/useWindowEvents.ts';
import { tx } from '../../core/i18n/translate.ts';
import { useLoader } from '../../core/live/useLoader.ts';
import { cabinetKey } from '../../core/workspace/forgetSpaces.ts';
import type { TeamMember } from '../../core/workspace/members.ts';
import { useToast } from '../../ui/toast/useToast.ts';
import { type CabinetData, loadProfileCabinet } from './loadProfileCabinet.ts';

const POLL_MS = 15_000;

export type Cabinet = ReturnType<typeof useCabinet>;

/** The person's memberships and the people of their spaces, kept current while the profile is seen. */
export function useCabinet(active: boolean) {
  const toast = useToast();
  const { profile } = useAuth();
  const userId = profile?.id ?? '';
  // Without a profile the key is null, as there is no user to load for.
  const { data, isLoading, trouble, failure, reload, change } = useLoader({
    key: userId ? cabinetKey(userId) : null,
    read: () => loadProfileCabinet(userId),
    copy: true,
    // Unfiltered, since an editor also hears of applications to a space that belongs to somebody else.
    tables: [{ table: 'team_members' }, { table: 'workspaces' }, { table: 'profiles', filter: `id=eq.${userId}` }],
    pollMs: POLL_MS,
    active,
  });
  useWindowEvents({ 'profile-refresh': reload });

  // An effect event reads the latest `failure` without making it a dependency, so the toast
  // appears when `trouble` turns to failed and not at each new error object while it stays so.
  const tellFailure = useEffectEvent(() => toast.error(tx('Не удалось загрузить кабинет'), describeError(failure)));
  useEffect(() => {
    if (trouble === 'failed') tellFailure();
  }, [trouble]);

  const { invite_code = '', block_chat_invites = false, block_team_invites = false } = profile ?? {};
  // Before the first load the settings come from the signed-in profile and the lists are empty, so
  // callers need no null checks.
  const known: CabinetData = data ?? {
    own: { invite_code, block_chat_invites, block_team_invites },
    rows: [],
    people: {},
    spaceNames: {},
    keyRotations: [],
  };
  const memberships = known.rows.filter(({ member_id }) => member_id === userId);

  return {
    ...known,
    userId,
    isLoading,
    memberships,
    invitations: memberships.filter(({ status }) => status === 'pending'),
    rowsOf: (workspaceId: string) => known.rows.filter((row) => row.workspace_id === workspaceId),
    // Undefined for a row without a member and for a person who was not loaded, such as one still
    // pending.
    personOf: (row: TeamMember) => known.people[row.member_id ?? ''],
    reload,
    /** Shows what the backend has just stored. */
    patchRow: (id: string, patch: Partial<TeamMember>) =>
      change((now = known) => ({ ...now, rows: now.rows.map((row) => (row.id === id ? { ...row, ...patch } : row)) })),
  };
}
