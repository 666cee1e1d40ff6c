/*
 * Gathers the changes an owner can make to members: work area, open sections, the right to edit,
 * removal and new chat keys. Small changes run at once through `useAction`; the weightier ones
 * first go through `ask`, which gets the work as a function to call later. Once the backend has
 * accepted a change, it reaches the screen through the cabinet, either as a patch of one row or as
 * a reload.
 */
import { tx } from '../../core/i18n/translate.ts';
import type { TeamMember } from '../../core/workspace/members.ts';
import { removeTeamMember, setMemberVisibleTabs, updateTeamMember } from '../../core/workspace/membership.ts';
import { useAction } from '../../ui/controls/useAction.ts';
import { useToast } from '../../ui/toast/useToast.ts';
import type { Ask } from '../useQuestion.tsx';
import { isOnlineFor } from './isOnlineFor.ts';
import { toggledSections } from './memberRules.ts';
import { rotateSpaceChatKeys } from './spaceActions.ts';
import type { Cabinet } from './useCabinet.ts';

export type MemberActions = ReturnType<typeof useMemberActions>;

/** What the owner of a space does to its members. */
export function useMemberActions(workspaceId: string, cabinet: Cabinet, ask: Ask) {
  const toast = useToast();
  const { isBusy, run } = useAction();
  // An empty name and a person who is not loaded both give the general word.
  const nameOf = (row: TeamMember) => cabinet.personOf(row)?.name || tx('участника');
  // Wraps the work without starting it, so the connection is checked when the work is called,
  // which for a question is after it was opened. Offline it resolves without throwing, since
  // `isOnlineFor` has already told the user.
  const online = (work: () => Promise<void>) => async () => {
    if (isOnlineFor(workspaceId, toast)) await work();
  };
  // The row is patched only after the backend has accepted the change; a rejection leaves the
  // shown row as it was and passes on to the caller.
  const update = (row: TeamMember, change: Parameters<typeof updateTeamMember>[1]) =>
    online(() => updateTeamMember(row.id, change).then(() => cabinet.patchRow(row.id, change)));

  return {
    isBusy,

    setWorkArea: (row: TeamMember, uchastok: string | null) =>
      run(tx('Не удалось сохранить статус'), update(row, { uchastok })),

    // The patch takes the list that the backend returns, not the one sent, so the screen follows
    // what was stored.
    toggleSection: (row: TeamMember, section: string) =>
      run(
        tx('Не удалось изменить доступ'),
        online(async () =>
          cabinet.patchRow(row.id, { visible_tabs: await setMemberVisibleTabs(row.id, toggledSections(row, section)) }),
        ),
      ),

    askForEditRight: (row: TeamMember, can_edit: boolean) =>
      ask({
        title: tx(can_edit ? 'Дать права редактирования?' : 'Забрать права редактирования?'),
        description: tx(
          can_edit
            ? '{name} сможет править задачи, склад и документы. Зелёный щит останется, пока не снимете.'
            : '{name} останется в пространстве с доступом только для просмотра.',
          { name: nameOf(row) },
        ),
        confirmLabel: tx(can_edit ? 'Дать права' : 'Забрать'),
        danger: !can_edit,
        failureTitle: tx('Не удалось изменить доступ'),
        work: update(row, { can_edit }),
      }),

    // A member who is not active is named by the invite code, or by a general word if there is
    // none.
    askToRemove: (row: TeamMember, onRemoved: () => void) =>
      ask({
        title: tx('Удалить из пространства?'),
        description: tx('Убрать {name} из пространства. Доступ к общим делам сразу закроется.', {
          name: row.status === 'active' ? nameOf(row) : row.invite_code || tx('приглашение'),
        }),
        confirmLabel: tx('Удалить', { context: 'member' }),
        danger: true,
        failureTitle: tx('Не удалось удалить участника'),
        // `finally` reloads after success and failure alike, so the list is current in both cases.
        // A failed removal is still thrown on, which skips `onRemoved` and the success message.
        async work() {
          await removeTeamMember(row.id).finally(cabinet.reload);
          onRemoved();
          toast.success(tx('Участник удалён из пространства'), undefined, undefined, 'delete');
        },
      }),

    /** Without a row it concerns the whole space. */
    askForNewKeys: (row?: TeamMember) =>
      ask({
        title: tx('Обновить ключи?'),
        description: tx(
          row
            ? 'Для {name} старые сообщения пространства станут «Зашифровано». Остальные участники их ещё увидят. Новые сообщения пойдут в тот же чат.'
            : 'Предыдущая переписка для {name} станет «Зашифровано». Новый разговор начнётся в том же общем чате.',
          { name: row ? nameOf(row) : tx('всех участников') },
        ),
        confirmLabel: tx('Обновить', { context: 'keys' }),
        danger: true,
        failureTitle: tx('Не удалось обновить ключи'),
        work: online(async () => {
          // With no row given, null is sent, which renews the keys for everybody.
          await rotateSpaceChatKeys(workspaceId, row?.member_id ?? null);
          toast.success(
            tx(
              row
                ? 'Для участника старая переписка скрыта'
                : 'Переписка пространства закрыта. Пишите дальше в тот же чат.',
            ),
          );
          // The reload brings the new entry into the key history, which is part of the cabinet
          // data; a row patch could not add it.
          await cabinet.reload();
        }),
      }),
  };
}
