import type { Workspace } from './workspaceContext.ts';

export type WorkspaceKind = 'personal' | 'family' | 'team';

/** In whose words a space speaks. Who has none on this device yet is new, and begins with his own. */
export function workspaceKind(workspace: Pick<Workspace, 'type' | 'purpose'> | null | undefined): WorkspaceKind {
  if (!workspace || workspace.type === 'personal') return 'personal';
  return workspace.purpose === 'family' ? 'family' : 'team';
}
