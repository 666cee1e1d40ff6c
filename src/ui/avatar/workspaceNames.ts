/*
 * Gives a space its label and its initials; a personal space and no space at all are treated alike
 * in both.
 */
import { tx } from '../../core/i18n/translate.ts';
import { initialsOf } from '../../core/people/companyNames.ts';
import type { Workspace } from '../../core/workspace/workspaceContext.ts';

type Named = Pick<Workspace, 'type' | 'name'> | null | undefined;

/** The name that the header shows. */
export function workspaceLabel(workspace: Named): string {
  if (!workspace || workspace.type === 'personal') return tx('Личное');
  return workspace.name || tx('Команда');
}

export function workspaceInitials(workspace: Named): string {
  if (!workspace || workspace.type === 'personal') return tx('Я');
  // Where `initialsOf` finds no letter, the first one of the translated 'Команда' stands in.
  return initialsOf(workspace.name) || tx('Команда')[0];
}
