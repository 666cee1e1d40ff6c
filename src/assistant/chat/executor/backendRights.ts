/*
 * Checks against the backend, before an action runs, that the user may do it, and hands the rights
 * found to the executor. An executor wrapped in withBackendRights starts only after checkRights
 * has returned; a refusal is thrown, so its body never runs. readPeople is separate: it takes the
 * owner's id, which those rights carry, and lists the people of the workspace.
 */
import { answerOf } from '../../../core/backend/answerOf.ts';
import { supabase } from '../../../core/backend/client.ts';
import { fetchProfileNameRows } from '../../../core/people/profileRows.ts';
import { trimText } from '../../../core/text/normalizeText.ts';
import { loadActiveMembers } from '../../../core/workspace/members.ts';
import { isTabVisible } from '../../engine/actions/gate.ts';
import { QUERY_SECTIONS } from '../../engine/actions/querySections.ts';
import { toolSpecForAction } from '../../engine/actions/toolName.ts';
import type { ActionRun, Executor } from './actionRun.ts';

/** The user's place in the workspace as the backend has it now; the screen's may be hours old. */
export interface BackendRights {
  ownerId: string;
  isOwner: boolean;
  /** Null: every section. */
  visibleTabs: string[] | null;
}

export type CheckedExecutor = (run: ActionRun, rights: BackendRights) => ReturnType<Executor>;

/** Access rules answer a closed section with no rows, which would read as «0 задач» or «не найдена». */
export const withBackendRights =
  (execute: CheckedExecutor): Executor =>
  async (run) =>
    execute(run, await checkRights(run));

async function checkRights(run: ActionRun): Promise<BackendRights> {
  const { workspaceId, userId } = run;
  const [workspace] = await answerOf(supabase.from('workspaces').select('owner_id').eq('id', workspaceId));
  if (!workspace) throw new Error('Пространство недоступно.');
  const ownerId = workspace.owner_id;
  // The owner passes without a membership row, and no section is closed to them.
  if (ownerId === userId) return { ownerId, isOwner: true, visibleTabs: null };

  // Matching on the active status makes a member with any other status fail like a stranger.
  const own = { workspace_id: workspaceId, member_id: userId, status: 'active' };
  const [member] = await answerOf(supabase.from('team_members').select('can_edit,visible_tabs').match(own));
  if (!member) throw new Error('Нет доступа к пространству.');
  const onlyReads = run.action.type === 'QUERY_WORKSPACE';
  // Reading needs just a visible section; any other action needs can_edit as well. A member
  // without can_edit can thus query an open section but change nothing there.
  if ((!onlyReads && !member.can_edit) || !isTabVisible(member.visible_tabs, neededSection(run))) {
    throw new Error(onlyReads ? 'Нет доступа к этому разделу.' : 'Нет доступа к этому действию.');
  }
  return { ownerId, isOwner: false, visibleTabs: member.visible_tabs };
}

/**
 * A query is placed by the entity it asks about, other actions by the tab of their tool. Null
 * means that the tool names no tab.
 */
function neededSection({ action, payload }: ActionRun): string | null {
  if (action.type === 'QUERY_WORKSPACE') return QUERY_SECTIONS[trimText(payload.entity)];
  return toolSpecForAction(action.type, payload)?.tab ?? null;
}

/** The active members, and the whole names of them and the owner. */
export async function readPeople(workspaceId: string, ownerId: string) {
  const members = await loadActiveMembers(workspaceId);
  // The owner comes first. Members without a member_id add no entry here, though they stay in the
  // returned members.
  const ids = [ownerId, ...members.flatMap(({ member_id }) => member_id ?? [])];
  const names = new Map((await fetchProfileNameRows(ids)).map(({ id, full_name }) => [id, full_name ?? '']));
  // A person whose profile row or full name is absent is kept, with an empty label.
  return { members, people: ids.map((id) => ({ id, label: names.get(id) ?? '' })) };
}
