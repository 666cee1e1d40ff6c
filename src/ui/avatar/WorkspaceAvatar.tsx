/*
 * Shows a space by its uploaded picture, or by its initials in a box of the same size when there
 * is no picture or no space at all.
 */
import { tx } from '../../core/i18n/translate.ts';
import type { Workspace } from '../../core/workspace/workspaceContext.ts';
import { Avatar } from './Avatar.tsx';
import { workspaceInitials } from './workspaceNames.ts';

interface WorkspaceAvatarProps {
  workspace: Workspace | null | undefined;
  size: number;
  /** Style of the box with the initials. */
  className?: string;
}

export function WorkspaceAvatar({ workspace, size, className = '' }: WorkspaceAvatarProps) {
  if (workspace?.avatar_url) {
    return (
      <Avatar
        name={workspace.name || tx('Команда')}
        url={workspace.avatar_url}
        size={size}
        className="rounded-[32%]!"
      />
    );
  }
  // The letters are hidden from screen readers, so the name has to be told by what surrounds the
  // box. They scale with it: a size of 40 gives a font of 16 pixels.
  return (
    <span
      aria-hidden
      className={`avatar inline-grid shrink-0 select-none place-items-center rounded-[32%] font-bold text-accent-text leading-none ${className}`}
      style={{ width: size, height: size, fontSize: Math.round(size * 0.4) }}
    >
      {workspaceInitials(workspace)}
    </span>
  );
}
