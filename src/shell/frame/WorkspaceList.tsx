/*
 * Lists the personal space first and the team spaces below it, then a button that leads to the
 * team section of the profile. A click on a row asks the workspace context to switch, and the rows
 * mark whichever space that context calls current, so this list keeps no state of its own. The
 * optional `onPicked` tells the surrounding popover that it may close.
 */
import Check from 'lucide-react/icons/check';
import UsersRound from 'lucide-react/icons/users-round';
import type { ReactNode } from 'react';
import { useAuth } from '../../core/auth/authContext.ts';
import { useLanguage } from '../../core/i18n/useLanguage.ts';
import { navigate } from '../../core/navigation/views.ts';
import { personDisplayName } from '../../core/people/names.ts';
import { useWorkspace } from '../../core/workspace/workspaceContext.ts';
import { Avatar } from '../../ui/avatar/Avatar.tsx';
import { WorkspaceAvatar } from '../../ui/avatar/WorkspaceAvatar.tsx';
import { mergeClassNames } from '../../ui/controls/classNames.ts';

/** The person's spaces, and the way to a new one. */
export function WorkspaceList({ onPicked }: { onPicked?: () => void }) {
  const { tx } = useLanguage();
  const { profile } = useAuth();
  const { workspaces, currentWorkspace, setWorkspace } = useWorkspace();
  // Only the first personal space gets a row, and the group is left out when there is none. A
  // space of a type other than 'personal' or 'team' would appear in neither group.
  const personal = workspaces.find((workspace) => workspace.type === 'personal');
  const shared = workspaces.filter((workspace) => workspace.type === 'team');
  // The personal row bears the person's name and picture rather than those of the space; the
  // Russian word for "personal" is handed over for the case that the profile gives no name.
  const ownName = personDisplayName(profile, tx('Личное'));
  const pick = (id: string) => {
    // A refused switch gives a falsy result, and then the list stays open with the old space still
    // marked.
    if (setWorkspace(id)) onPicked?.();
  };
  // Unlike a pick this can't be refused, so the caller is told at once, before the view changes.
  const openTeams = () => {
    onPicked?.();
    navigate({ view: 'profile', section: 'team' });
  };

  return (
    <>
      {personal && (
        <Section title={tx('Личное')}>
          <Row
            picture={<Avatar name={ownName} url={profile?.avatar_url} size={28} />}
            name={ownName}
            current={personal.id === currentWorkspace?.id}
            onClick={() => pick(personal.id)}
          />
        </Section>
      )}
      {shared.length > 0 && (
        <Section title={tx('Общие пространства')}>
          {shared.map((workspace) => (
            <Row
              key={workspace.id}
              picture={<WorkspaceAvatar workspace={workspace} size={28} />}
              name={workspace.name || tx('Команда')}
              hint={tx(workspace.purpose === 'family' ? 'Семья' : 'Команда')}
              current={workspace.id === currentWorkspace?.id}
              onClick={() => pick(workspace.id)}
            />
          ))}
        </Section>
      )}
      <button
        type="button"
        onClick={openTeams}
        className="mt-1 flex min-h-12 w-full items-center gap-3 rounded-control px-3 text-left font-medium text-accent-text hover:bg-sunken"
      >
        <span aria-hidden className="grid size-7 place-items-center">
          <UsersRound size={20} />
        </span>
        {tx('Семья или команда')}
      </button>
    </>
  );
}

/**
 * The title serves twice: as the visible heading and as the accessible name of the group.
 */
function Section({ title, children }: { title: string; children: ReactNode }) {
  return (
    <section aria-label={title}>
      <h2 className="px-3 pt-2 pb-1 font-semibold text-muted text-small">{title}</h2>
      {children}
    </section>
  );
}

interface RowProps {
  picture: ReactNode;
  name: string;
  /**
   * Second line under the name; the personal row has none, and a team space says here whether it
   * is a family or a team.
   */
  hint?: string;
  /**
   * Marks the row by background, weight and a check mark. For assistive technology `aria-current`
   * is set as well, and left out entirely on the other rows.
   */
  current: boolean;
  onClick: () => void;
}

function Row({ picture, name, hint, current, onClick }: RowProps) {
  return (
    <button
      type="button"
      aria-current={current || undefined}
      onClick={onClick}
      className={mergeClassNames(
        'flex min-h-12 w-full items-center gap-3 rounded-control px-3 py-1.5 text-left hover:bg-sunken',
        current && 'bg-accent/12 hover:bg-accent/12',
      )}
    >
      {picture}
      <span className="min-w-0 flex-1">
        <span className={mergeClassNames('line-clamp-2 wrap-anywhere', current && 'font-semibold text-accent-text')}>
          {name}
        </span>
        {hint && <span className="block text-muted text-small">{hint}</span>}
      </span>
      {current && <Check size={18} aria-hidden className="shrink-0 text-accent-text" />}
    </button>
  );
}
