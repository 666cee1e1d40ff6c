import type { Workspace } from './workspaceContext.ts';

export type WorkspaceKind = 'personal' | 'family' | 'team';

/** In whose words a space speaks. A person without one on this device is new, and begins with a personal one. */
export function workspaceKind(workspace: Pick<Workspace, 'type' | 'purpose'> | null | undefined): WorkspaceKind {
  if (!workspace || workspace.type === 'personal') return 'personal';
  return workspace.purpose === 'family' ? 'family' : 'team';
}
