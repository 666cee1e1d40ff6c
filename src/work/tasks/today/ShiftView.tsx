/*
 * Builds the day's screen: a greeting with the date, the team's card, and under it either one
 * pending invitation or the briefing line. The invitation goes first, so news from the briefing is
 * held back until no task waits. The waiting task's id is also part of the briefing's loader key,
 * which ties the two reads together. Both results decide whether the team card may call the day
 * calm.
 */
import { formatDate } from '../../../core/i18n/formats.ts';
import { tx } from '../../../core/i18n/translate.ts';
import { useLanguage } from '../../../core/i18n/useLanguage.ts';
import { useDay } from '../../../core/live/useDay.ts';
import { useLoader } from '../../../core/live/useLoader.ts';
import { navigate } from '../../../core/navigation/views.ts';
import { formatFirstName, personDisplayName } from '../../../core/people/names.ts';
import { loadTeamBriefing, type TeamBriefing } from '../../../core/tasks/briefing.ts';
import { currentTime } from '../../../core/time/currentTime.ts';
import { useWorkspace } from '../../../core/workspace/workspaceContext.ts';
import { TAPPABLE_CARD_CLASS } from '../../../ui/layout/surfaceClasses.ts';
import { TaskActionCard } from './TaskActionCard.tsx';
import { TeamCard } from './TeamCard.tsx';
import { usePendingTaskInvite } from './usePendingTaskInvite.ts';

/** What needs the person today. */
export default function ShiftView({ active = true }: { active?: boolean }) {
  useLanguage();
  const { workspaces, currentWorkspace, currentWorkspaceId } = useWorkspace();
  const { task, profile, respond } = usePendingTaskInvite(currentWorkspaceId, active);
  const briefing = useBriefing(currentWorkspaceId, active, task?.id);
  // A sum of 0 is no news; one silent person and nothing overdue give 1, which is. A briefing
  // still loading or failed is null and counts as no news. The null test also narrows the type, so
  // the markup can read briefing.line without another check.
  const hasNews = briefing !== null && briefing.overdue + briefing.silent > 0;
  // The current workspace wins when it is a team; otherwise the first team in the list stands in,
  // while the invitation and the briefing stay those of the current workspace.
  const team = currentWorkspace?.type === 'team' ? currentWorkspace : workspaces.find(({ type }) => type === 'team');
  // If this comes back empty, the heading's filter drops it together with the comma.
  const firstName = formatFirstName(profile?.full_name);
  // Left open, it greets another day.
  useDay();
  const now = currentTime();

  return (
    <div className="mx-auto flex w-full max-w-160 flex-col gap-4 overflow-y-auto px-4 pt-4 pb-6">
      <header>
        <h1 className="font-bold text-heading">{[greeting(now.getHours()), firstName].filter(Boolean).join(', ')}</h1>
        <p className="mt-1 text-muted first-letter:uppercase">
          {formatDate(now, { weekday: 'long', day: 'numeric', month: 'long' })}
        </p>
      </header>
      {team && <TeamCard team={team} active={active} isCalm={!task && !hasNews} />}
      {task && (
        <TaskActionCard
          title={task.title}
          avatarUrl={profile?.avatar_url}
          avatarName={personDisplayName(profile, tx('Вы'))}
          busy={false}
          onAccept={() => respond(true)}
          onDecline={() => respond(false)}
        />
      )}
      {!task && hasNews && (
        <button
          type="button"
          onClick={() => navigate('tasks')}
          className={`${TAPPABLE_CARD_CLASS} p-4 font-medium first-letter:uppercase`}
        >
          {briefing.line}
        </button>
      )}
    </div>
  );
}

/** Missing when it could not be read. An answered invitation changes who is still silent. */
function useBriefing(workspaceId: string | null, active: boolean, invitedTo: string | undefined): TeamBriefing | null {
  // Once the invitation t7 is answered, the key goes from briefing-w1-t7 to that of the next task,
  // or to briefing-w1-undefined when none is left.
  const { data, trouble } = useLoader({
    key: workspaceId && `briefing-${workspaceId}-${invitedTo}`,
    read: () => loadTeamBriefing(String(workspaceId)),
    active,
  });
  // Trouble hides data from an earlier read as well.
  return trouble ? null : (data ?? null);
}

function greeting(hour: number): string {
  // The order matters: night takes 23 to 4 across midnight, which leaves 5 to 11 for morning, 12
  // to 17 for day and 18 to 22 for evening.
  if (hour < 5 || hour >= 23) return tx('Доброй ночи');
  if (hour < 12) return tx('Доброе утро');
  return tx(hour < 18 ? 'Добрый день' : 'Добрый вечер');
}
