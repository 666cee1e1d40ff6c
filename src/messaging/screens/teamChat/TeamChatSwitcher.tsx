/*
 * A button in the bar of a team chat that opens a list of the user's shared spaces. Choosing one
 * sets it as the workspace in the shared context; this component does not navigate or load
 * anything itself. It renders nothing when there are fewer than two such spaces.
 */
import ChevronsUpDown from 'lucide-react/icons/chevrons-up-down';
import { useRef, useState } from 'react';
import { tx } from '../../../core/i18n/translate.ts';
import { useWorkspace } from '../../../core/workspace/workspaceContext.ts';
import { WorkspaceAvatar } from '../../../ui/avatar/WorkspaceAvatar.tsx';
import { IconButton } from '../../../ui/controls/IconButton.tsx';
import { MenuRow } from '../../../ui/controls/MenuRow.tsx';
import { AnchoredPopover } from '../../../ui/dialogs/AnchoredPopover.tsx';

/** Leads to the chat of another shared space, when the user has one. */
export function TeamChatSwitcher({ currentId }: { currentId: string }) {
  const { workspaces, setWorkspace } = useWorkspace();
  // The popover is placed by this button, so the ref has to reach it.
  const trigger = useRef<HTMLButtonElement>(null);
  const [isOpen, setIsOpen] = useState(false);
  const spaces = workspaces.filter(({ type }) => type === 'team');
  // Stands after the hooks, since React needs the same hooks in each render, even when the number
  // of spaces changes.
  if (spaces.length < 2) return null;

  const label = tx('Сменить общий чат');
  // Closes the list itself, as choosing a row would otherwise leave it open over the new chat.
  const choose = (id: string) => {
    setIsOpen(false);
    setWorkspace(id);
  };
  return (
    <>
      <IconButton ref={trigger} hint label={label} aria-expanded={isOpen} onClick={() => setIsOpen(!isOpen)}>
        <ChevronsUpDown size={18} aria-hidden />
      </IconButton>
      <AnchoredPopover open={isOpen} onClose={() => setIsOpen(false)} anchorRef={trigger} minWidth={240}>
        <div role="listbox" aria-label={label}>
          {spaces.map((space) => (
            <MenuRow
              key={space.id}
              icon={<WorkspaceAvatar workspace={space} size={28} />}
              selected={space.id === currentId}
              onClick={() => choose(space.id)}
            >
              {space.name || tx('Команда')}
            </MenuRow>
          ))}
        </div>
      </AnchoredPopover>
    </>
  );
}
