/*
 * Looks up a workspace and the caller's place in it, and turns both into the gate for actions. An
 * owner has full rights without a look at the memberships; anybody else needs an active one. A
 * space that does not exist and one that is closed to the caller end in the same 403, so the
 * answer does not tell them apart.
 */
import type { ActionGateContext } from '../../../src/assistant/engine/actions/gate.ts';
import { UUID_PATTERN } from '../../../src/core/records/ids.ts';
import { Refusal } from './answers.ts';
import { answerOf, type SignedInCaller } from './backend.ts';

interface Workspace {
  id: string;
  name: string;
  type: 'personal' | 'team';
  owner_id: string;
  currency: string;
}

export interface WorkspaceAccess {
  workspace: Workspace;
  /** What the caller may do there. */
  gate: ActionGateContext;
}

/** The space that a request names, with the caller's rights in it as the database has them. */
export async function workspaceAccess(caller: SignedInCaller, workspaceId: unknown): Promise<WorkspaceAccess> {
  const { user, backend } = caller;
  // A missing id becomes the text "undefined" and is refused here, before any query.
  if (!UUID_PATTERN.test(String(workspaceId))) throw new Refusal(400, 'Не выбрано пространство.');
  const workspace = await answerOf(
    backend
      .from('workspaces')
      .select('id, name, type, owner_id, currency')
      .eq('id', workspaceId)
      .maybeSingle<Workspace>(),
  );
  // Without a workspace this is false, so the refusal waits until after the membership query.
  const isOwner = workspace?.owner_id === user.id;
  // Null stands both for an owner and for a stranger, so the check below needs `isOwner` as well.
  const membership = isOwner
    ? null
    : await answerOf(
        backend
          .from('team_members')
          .select('can_edit, visible_tabs')
          .eq('workspace_id', workspaceId)
          .eq('member_id', user.id)
          .eq('status', 'active')
          .maybeSingle<{ can_edit: boolean; visible_tabs: string[] | null }>(),
      );
  if (!workspace || !(isOwner || membership)) throw new Refusal(403, 'У вас нет доступа к этому пространству.');
  return {
    workspace,
    gate: {
      userId: user.id,
      workspaceId: workspace.id,
      isTeam: workspace.type === 'team',
      isOwner,
      canEdit: isOwner || membership?.can_edit === true,
      visibleTabs: membership ? membership.visible_tabs : null,
    },
  };
}
