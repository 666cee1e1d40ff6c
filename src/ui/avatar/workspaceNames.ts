import type { Workspace } from '../../core/workspace/workspaceContext.ts';

type Named = Pick<Workspace, 'type' | 'name'> | null | undefined;

/** The name that the header shows, the same in both languages. */
export function workspaceLabel(workspace: Named): string {
  if (!workspace || workspace.type === 'personal') return 'Личное';
  return workspace.name || 'Команда';
}

export function workspaceInitials(workspace: Named): string {
  if (!workspace || workspace.type === 'personal') return 'Я';
  // «Лес» begins with Л, not with its quotation mark, and "&" is no word.
  const [first = 'К', second = ''] = workspace.name.split(/\s+/).flatMap((word) => word.match(/[\p{L}\p{N}]/u) ?? []);
  return `${first}${second}`.toUpperCase();
}
