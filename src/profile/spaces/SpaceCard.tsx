/*
 * Draws the button that leads to the family or the team of the profile. It picks one space of the
 * given purpose from the workspace context and shows its name with a settings label; when there is
 * none, it shows a summary and an invitation to set one up.
 */
import House from 'lucide-react/icons/house';
import Users from 'lucide-react/icons/users';
import { useAuth } from '../../core/auth/authContext.ts';
import { useLanguage } from '../../core/i18n/useLanguage.ts';
import { useWorkspace } from '../../core/workspace/workspaceContext.ts';
import { PURPOSE_TEXTS, purposeOf, type SpacePurpose } from './spacePurposes.ts';

export function SpaceCard({ purpose, onClick }: { purpose: SpacePurpose; onClick: () => void }) {
  const { tx } = useLanguage();
  const { user } = useAuth();
  const { workspaces, currentWorkspaceId } = useWorkspace();
  const spaces = workspaces.filter((space) => purposeOf(space) === purpose);
  // Order of preference: the space that is open now, then one that the user owns, then the first
  // of the list. With an own team A and a foreign team B open, the team card names B, while the
  // family card ignores B since the filter has dropped it.
  const space =
    spaces.find(({ id }) => id === currentWorkspaceId) ??
    spaces.find(({ owner_id }) => owner_id === user?.id) ??
    spaces.at(0);
  const texts = PURPOSE_TEXTS[purpose];
  const Icon = purpose === 'family' ? House : Users;
  return (
    <button
      type="button"
      data-profile-link={`space-${purpose}`}
      onClick={onClick}
      className="flex min-w-0 flex-col gap-0.5 p-3 text-left -outline-offset-2 hover:bg-sunken"
    >
      <span className="flex items-center gap-2 font-semibold">
        <Icon size={18} aria-hidden className="text-muted" />
        {tx(texts.title)}
      </span>
      <span className={`max-w-full flex-1 text-muted text-small ${space ? 'truncate' : ''}`}>
        {space?.name ?? tx(texts.summary)}
      </span>
      <span className="font-medium text-accent-text text-small">
        {tx(space ? 'Участники и настройки' : texts.setUp)}
      </span>
    </button>
  );
}
