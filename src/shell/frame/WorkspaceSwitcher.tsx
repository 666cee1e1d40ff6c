/*
 * Shows the current space as a button in the header and, on a click, a popover with the list of
 * spaces. The space itself comes from the shared context, so after a switch the button follows
 * without being told; only the open state is kept here.
 */
import ChevronDown from 'lucide-react/icons/chevron-down';
import { useRef, useState } from 'react';
import { useAuth } from '../../core/auth/authContext.ts';
import { useLanguage } from '../../core/i18n/useLanguage.ts';
import { personDisplayName } from '../../core/people/names.ts';
import { useWorkspace } from '../../core/workspace/workspaceContext.ts';
import { Avatar } from '../../ui/avatar/Avatar.tsx';
import { WorkspaceAvatar } from '../../ui/avatar/WorkspaceAvatar.tsx';
import { workspaceLabel } from '../../ui/avatar/workspaceNames.ts';
import { AnchoredPopover } from '../../ui/dialogs/AnchoredPopover.tsx';
import { WorkspaceList } from './WorkspaceList.tsx';

/** Names the current space in the header and opens the list of all. */
export function WorkspaceSwitcher() {
  const { tx } = useLanguage();
  const { profile } = useAuth();
  const { currentWorkspace } = useWorkspace();
  // The popover is anchored to this button, so the ref has to stay on it.
  const chip = useRef<HTMLButtonElement>(null);
  // Three things close the list: a second click on the button, the popover's own `onClose`, and
  // `onPicked`, which comes after a successful switch or on the way to the team section.
  const [isOpen, setIsOpen] = useState(false);
  // One name for the tooltip, the spoken sentence and the visible text, which is hidden from
  // screen readers so that they don't read it twice. It also stands in for the person's name.
  const label = workspaceLabel(currentWorkspace);

  return (
    <>
      <button
        ref={chip}
        type="button"
        data-tour="workspace-switch"
        title={label}
        aria-expanded={isOpen}
        onClick={() => setIsOpen(!isOpen)}
        className="workspace-chip btn-press"
      >
        <span className="sr-only">{tx('Пространство: {name}. Нажмите, чтобы сменить', { name: label })}</span>
        {currentWorkspace?.type === 'team' ? (
          <WorkspaceAvatar workspace={currentWorkspace} size={28} />
        ) : (
          <Avatar name={personDisplayName(profile, label)} url={profile?.avatar_url} size={28} />
        )}
        <span aria-hidden className="workspace-name truncate">
          {label}
        </span>
        <ChevronDown
          size={16}
          aria-hidden
          className={`shrink-0 text-muted transition-transform ${isOpen ? 'rotate-180' : ''}`}
        />
      </button>
      <AnchoredPopover
        open={isOpen}
        onClose={() => setIsOpen(false)}
        anchorRef={chip}
        minWidth={256}
        maxHeight="min(80vh, 28rem)"
      >
        <WorkspaceList onPicked={() => setIsOpen(false)} />
      </AnchoredPopover>
    </>
  );
}
