import type { Workspace } from '../../core/workspace/workspaceContext.ts';

type Named = Pick<Workspace, 'type' | 'name'> | null | undefined;

/** The name that the header shows, the same in both languages. */
export function workspaceLabel(workspace: Named): string {
  if (!workspace || workspace.type === 'personal') return 'Личное';
  return workspace.name || 'Команда';
}

export function workspaceInitials(workspace: Named): string {
  if (!workspace || workspace.type === 'personal') return 'Я';
  const [first = 'К', second = ''] = workspace.name.trim().split(/\s+/).filter(Boolean);
  return `${firstLetter(first)}${firstLetter(second)}`.toUpperCase();
}

function firstLetter(word: string): string {
  // «Лес» begins with Л, not with its quotation mark.
  return word.match(/[\p{L}\p{N}]/u)?.[0] ?? [...word][0] ?? '';
}
