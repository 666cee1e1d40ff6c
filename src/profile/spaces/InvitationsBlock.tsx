/*
 * Shows the invitations waiting for this user and lets them accept or decline. Accepting reloads
 * the cabinet and the workspace list, then switches to the joined space; declining just reloads
 * the cabinet. One busy flag covers the whole block, so while one answer is running the buttons of
 * the other invitations are disabled too.
 */
import { emit } from '../../core/events/windowEvents.ts';
import { useLanguage } from '../../core/i18n/useLanguage.ts';
import { acceptTeamInvite, rejectTeamInvite } from '../../core/workspace/membership.ts';
import { useWorkspace } from '../../core/workspace/workspaceContext.ts';
import { AnswerButtons } from '../../ui/controls/AnswerButtons.tsx';
import { useAction } from '../../ui/controls/useAction.ts';
import { useToast } from '../../ui/toast/useToast.ts';
import { describeAcceptRefusal } from './refusalTexts.ts';
import type { Cabinet } from './useCabinet.ts';

export function InvitationsBlock({ cabinet }: { cabinet: Cabinet }) {
  const { tx } = useLanguage();
  const toast = useToast();
  const { refresh, setWorkspace } = useWorkspace();
  const { isBusy, run } = useAction();
  // This return has to stay below the hooks, since React needs the same hooks to run on each
  // render.
  if (cabinet.invitations.length === 0) return null;

  async function accept(id: string) {
    const workspaceId = await acceptTeamInvite(id);
    // Both reloads finish before the switch, so the new space is in the refreshed list when it is
    // made current and when listeners get the event.
    await Promise.all([cabinet.reload(), refresh()]);
    setWorkspace(workspaceId);
    emit('joined-team', { workspaceId });
    toast.success(
      tx('Вы присоединились к пространству'),
      tx('У вас есть доступ к чатам, но разделы с делами пока закрыты. Обратитесь к владельцу пространства.'),
    );
  }

  // The first argument is a function here, not a title, so the refusal itself can be turned into a
  // fitting message.
  const answer = (id: string, isAccepted: boolean) =>
    run(
      (failure) => toast.error(describeAcceptRefusal(failure)),
      () => (isAccepted ? accept(id) : rejectTeamInvite(id).then(cabinet.reload)),
    );

  return (
    <div className="flex flex-col gap-2 rounded-control border border-accent p-3">
      <h3 className="font-semibold">{tx('Вас пригласили в общее пространство')}</h3>
      {cabinet.invitations.map(({ id, workspace_id }) => (
        <div key={id} className="flex flex-col gap-2">
          <p className="text-small wrap-anywhere">
            {tx('«{name}» ждёт вашего ответа', { name: cabinet.spaceNames[workspace_id] || tx('Команда') })}
          </p>
          <AnswerButtons disabled={isBusy} onAnswer={(isAccepted) => answer(id, isAccepted)} />
        </div>
      ))}
    </div>
  );
}
