import { useEffect, useState } from 'react';
import { useAuth } from '../../core/auth/authContext.ts';
import { useWorkspace } from '../../core/workspace/workspaceContext.ts';
import { purposeOf, type SpacePurpose } from './spacePurposes.ts';

export type SpacesView = ReturnType<typeof useSpacesView>;

/** What the spaces section remembers while another section is shown. */
export function useSpacesView(openSpaceRequest: number) {
  const { user } = useAuth();
  const { currentWorkspace } = useWorkspace();
  const [view, setView] = useState({
    purpose: purposeOf(currentWorkspace) ?? ('family' as SpacePurpose),
    showsApplications: true,
    showsMembers: false,
    memberSearch: '',
    /** Rows whose rights have opened by themselves already. */
    offeredRights: [] as string[],
  });

  const ownPurpose = currentWorkspace?.owner_id === user?.id ? purposeOf(currentWorkspace) : undefined;
  // biome-ignore lint/correctness/useExhaustiveDependencies: each request for the section leads to the current space again
  useEffect(() => {
    if (ownPurpose) setView((now) => ({ ...now, purpose: ownPurpose }));
  }, [ownPurpose, openSpaceRequest]);

  return { ...view, change: (changes: Partial<typeof view>) => setView((now) => ({ ...now, ...changes })) };
}
