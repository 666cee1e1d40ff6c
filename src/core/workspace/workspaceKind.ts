import type { Workspace } from './workspaceContext.ts';

export type WorkspaceKind = 'personal' | 'family' | 'team';

/** In whose words a space speaks. While none is known, it speaks to a team. */
export function workspaceKind(workspace: Pick<Workspace, 'type' | 'purpose'> | null | undefined): WorkspaceKind {
  if (workspace?.type === 'personal') return 'personal';
  return workspace?.purpose === 'family' ? 'family' : 'team';
}
