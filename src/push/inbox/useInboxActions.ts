/*
 * Carries out reading, opening and answering of notices against the list of useInbox. Reading and
 * opening take rows off first and write afterwards, whereas an answer drops its row after the
 * server has accepted it. A reload then brings the list back in line with the database.
 */
import { describeError } from '../../core/errors/describeError.ts';
import { emit } from '../../core/events/windowEvents.ts';
import { tx } from '../../core/i18n/translate.ts';
import { acceptTeamInvite, rejectTeamInvite } from '../../core/workspace/membership.ts';
import { useWorkspace } from '../../core/workspace/workspaceContext.ts';
import { useAction } from '../../ui/controls/useAction.ts';
import { useToast } from '../../ui/toast/useToast.ts';
import { routeNotificationTap } from '../taps/tapRouter.ts';
import { deleteNotification, vudoAllNotificationsRead, vudoNotificationsRead } from './inboxData.ts';
import { type Notice, withoutNotice } from './inboxRows.ts';
import type { Inbox } from './useInbox.ts';

/** What the user can do with notices. Each leaves the list at once; a reload brings it back if the write failed. */
export function useInboxActions(userId: string, { notices, change, reload }: Inbox, close: () => void) {
  const toast = useToast();
  const { refresh } = useWorkspace();
  const { busyKeys, run } = useAction();
  const drop = (id: string) => change((rows = []) => withoutNotice(rows, id));

  async function readAll(): Promise<void> {
    // Empties the list before the write. If that fails, the notices of the current render are put
    // back.
    change(() => []);
    // Without a network the reload fails too, and would leave unread notices looking read.
    await vudoAllNotificationsRead(userId).catch(() => change(() => notices));
    await reload();
  }

  function openNotification({ id, type, entity_type, entity_id, workspace_id }: Notice): void {
    drop(id);
    // vudoNotificationsRead reports failure as false, and then the reload returns the dropped row
    // if it is still unread.
    void vudoNotificationsRead([id]).then((isSaved) => (isSaved ? undefined : reload()));
    routeNotificationTap({ type, entity_type, entity_id, workspace_id }).catch((failure) =>
      toast.error(tx('Не удалось открыть чат'), describeError(failure)),
    );
    // Closes without waiting for the routing, whose failure shows as a toast.
    close();
  }

  async function join(invitationId: string): Promise<void> {
    const workspaceId = await acceptTeamInvite(invitationId);
    // The workspaces are refreshed before the event, so its listeners run after the new membership
    // was fetched.
    await refresh();
    emit('joined-team', { workspaceId });
  }

  async function answerInvite(notice: Notice, isAccepted: boolean): Promise<void> {
    const invitationId = notice.entity_id ?? notice.workspace_id;
    if (!invitationId) return void toast.error(tx('Некуда принять'), tx('В уведомлении нет приглашения.'));
    const answer = async () => {
      // If this throws, the steps below are skipped and the notice stays to be answered again.
      await (isAccepted ? join(invitationId) : rejectTeamInvite(invitationId));
      await deleteNotification(notice.id);
      drop(notice.id);
      emit('profile-refresh');
      toast.success(isAccepted ? tx('Принято') : tx('Отклонено'));
      close();
    };
    // The notice's id is the busy key, so answeringIds blocks the buttons of this card and not of
    // the others.
    await run(isAccepted ? tx('Не удалось принять') : tx('Не удалось отклонить'), answer, notice.id);
    await reload();
  }

  return { answeringIds: busyKeys, readAll, openNotification, answerInvite };
}
