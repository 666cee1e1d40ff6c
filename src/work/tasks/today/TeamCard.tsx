/*
 * Shows a team as one large button, which announces the wish to open its chat through a window
 * event and leaves the opening to whoever listens. The loaded faces serve twice: they go to the
 * avatar, and their ids tell whose presence to follow for the line below the name. Until they
 * arrive the list is empty, and the card is drawn all the same.
 */
import ChevronRight from 'lucide-react/icons/chevron-right';
import { emit } from '../../../core/events/windowEvents.ts';
import { tx } from '../../../core/i18n/translate.ts';
import { useLoader } from '../../../core/live/useLoader.ts';
import { loadTeamFaces, teamOnlineLine } from '../../../core/people/teamFaces.ts';
import type { Workspace } from '../../../core/workspace/workspaceContext.ts';
import { usePresenceOf } from '../../../messaging/presence/presenceContext.ts';
import { TeamAvatar } from '../../../ui/avatar/TeamAvatar.tsx';
import { workspaceInitials } from '../../../ui/avatar/workspaceNames.ts';
import { CARD_TITLE_CLASS, TAPPABLE_CARD_CLASS } from '../../../ui/layout/surfaceClasses.ts';

interface TeamCardProps {
  team: Workspace;
  active: boolean;
  /** Neither an invitation nor news. */
  isCalm: boolean;
}

/** The person's team; leads to its chat. */
export function TeamCard({ team, active, isCalm }: TeamCardProps) {
  const { id, owner_id } = team;
  // The owner is part of the key because the read depends on it: a change of owner asks for the
  // faces anew.
  const { data: faces = [] } = useLoader({
    key: `team-faces-${id}-${owner_id}`,
    read: async () => (await loadTeamFaces([{ id, owner_id }])).faces.get(id) ?? [],
    active,
  });

  const infoFor = usePresenceOf(faces.map((face) => face.id));
  // Who is online goes first; the calm phrase fills in only when that line is empty. With neither,
  // the second row is left out.
  const line =
    teamOnlineLine(faces, (person) => infoFor(person).visual === 'online') || (isCalm ? tx('Ничего срочного') : '');
  return (
    <button
      type="button"
      onClick={() => emit('open-team-chat', { workspaceId: id })}
      className={`${TAPPABLE_CARD_CLASS} flex items-center gap-3 p-4`}
    >
      <TeamAvatar name={team.name} url={team.avatar_url} faces={faces} size={44} fallback={workspaceInitials(team)} />
      <span className="min-w-0 flex-1">
        <span className={`${CARD_TITLE_CLASS} block`}>{team.name || tx('Команда')}</span>
        {line && <span className="text-muted text-small">{line}</span>}
      </span>
      <ChevronRight size={18} aria-hidden className="shrink-0 text-muted" />
    </button>
  );
}
