import { initialsOf } from '../../core/people/companyNames.ts';
import type { Workspace } from '../../core/workspace/workspaceContext.ts';

type Named = Pick<Workspace, 'type' | 'name'> | null | undefined;

/** The name that the header shows, the same in both languages. */
export function workspaceLabel(workspace: Named): string {
  if (!workspace || workspace.type === 'personal') return 'Личное';
  return workspace.name || 'Команда';
}

export function workspaceInitials(workspace: Named): string {
  if (!workspace || workspace.type === 'personal') return 'Я';
  return initialsOf(workspace.name) || 'К';
}
