/*
 * Renders one row per application with accept and decline buttons. An answer goes through a shared
 * action under the row's id, is sent to the server, and is followed by a cabinet reload that
 * brings a new list down through the props. An empty list renders no rows, so callers add their
 * own hint or heading.
 */
import { useLanguage } from '../../core/i18n/useLanguage.ts';
import type { TeamMember } from '../../core/workspace/members.ts';
import { decideTeamApplication } from '../../core/workspace/membership.ts';
import { Avatar } from '../../ui/avatar/Avatar.tsx';
import { AnswerButtons } from '../../ui/controls/AnswerButtons.tsx';
import { useAction } from '../../ui/controls/useAction.ts';
import { useToast } from '../../ui/toast/useToast.ts';
import type { Cabinet } from './useCabinet.ts';

/** People who ask to join, for the owner or an editor to decide. */
export function ApplicationsList({ applications, cabinet }: { applications: TeamMember[]; cabinet: Cabinet }) {
  const { tx } = useLanguage();
  const toast = useToast();
  const { busyKeys, run } = useAction();

  // The id passed last is the busy key. While application A is being decided, busyKeys holds A and
  // just that row's buttons are disabled, so others can still be answered.
  const decide = (id: string, isAccepted: boolean) =>
    run(
      tx(isAccepted ? 'Не удалось принять заявку' : 'Не удалось отклонить заявку'),
      async () => {
        // A rejected call skips the success toast and the reload, leaving the row in place for
        // another try.
        await decideTeamApplication(id, isAccepted);
        toast.success(tx(isAccepted ? 'Заявка принята' : 'Заявка отклонена'));
        await cabinet.reload();
      },
      id,
    );

  return applications.map((row) => {
    const person = cabinet.personOf(row);
    // An applicant whose profile is not known, or has an empty name, is shown by invite code, then
    // by a general word.
    const name = person?.name || row.invite_code || tx('Заявка');
    return (
      <div key={row.id} className="grid items-center gap-2 py-2 sm:grid-cols-[minmax(0,1fr)_auto]">
        <div className="flex min-w-0 items-center gap-3">
          <Avatar name={name} url={person?.avatarUrl} size={36} />
          <div className="min-w-0">
            <p className="truncate font-semibold">{name}</p>
            <p className="font-mono text-muted text-small">{row.invite_code || '—'}</p>
          </div>
        </div>
        <AnswerButtons disabled={busyKeys.has(row.id)} onAnswer={(isAccepted) => decide(row.id, isAccepted)} />
      </div>
    );
  });
}
