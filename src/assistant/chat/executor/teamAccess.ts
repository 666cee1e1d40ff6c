/*
 * Lets the owner of a team change one member's rights: either whether they may edit or which
 * sections they see. The member is found by id, by name or by both, and the new section list is
 * worked out from the one they have now. Whatever is ambiguous is refused before anything is
 * written.
 */
import { tx } from '../../../core/i18n/translate.ts';
import { matchByName } from '../../../core/text/matchNames.ts';
import { trimText } from '../../../core/text/normalizeText.ts';
import { MEMBER_SECTIONS, type TeamMember } from '../../../core/workspace/members.ts';
import { setMemberVisibleTabs, updateTeamMember } from '../../../core/workspace/membership.ts';
import type { ActionPayload } from '../../engine/orchestrator/requestTypes.ts';
import { type CheckedExecutor, readPeople } from './backendRights.ts';
import { changeList, readListMode } from './listMode.ts';

const SECTIONS: readonly string[] = MEMBER_SECTIONS.map(({ id }) => id);

export const updateTeamAccess: CheckedExecutor = async ({ payload, workspaceId, isTeam }, { isOwner, ownerId }) => {
  if (!isOwner || !isTeam) throw new Error('Права участников меняет только владелец команды.');
  const member = await findMember(payload, workspaceId, ownerId);
  const { can_edit, visible_tabs } = payload;
  // The two comparisons are equal when both fields came or neither did, and both cases are
  // refused; exactly one field goes on. A null counts as given and fails in the checks below.
  if ((can_edit === undefined) === (visible_tabs === undefined)) {
    throw new Error('Меняйте отдельно право редактирования и список разделов — двумя действиями.');
  }
  if (visible_tabs !== undefined) await setMemberVisibleTabs(member.id, newSections(member, payload));
  else if (typeof can_edit === 'boolean') await updateTeamMember(member.id, { can_edit });
  else throw new Error('Укажите, разрешить или запретить редактирование.');
  return { id: member.id, summary: tx('Права участника сохранены.') };
};

async function findMember(payload: ActionPayload, workspaceId: string, ownerId: string): Promise<TeamMember> {
  const { members, people } = await readPeople(workspaceId, ownerId);
  const [id, name] = [trimText(payload.member_id), trimText(payload.member_name)];
  // The id may be that of the person or of the membership row; a blank one finds nobody.
  let member = members.find((row) => id && (row.member_id === id || row.id === id));
  if (name) {
    const hits = matchByName(people, name, ({ label }) => label);
    if (hits.length !== 1) throw new Error('Уточните полное имя участника: однозначное совпадение не найдено.');
    // The name is looked up among all people, so a hit may have no membership row; then the member
    // stays undefined and is refused below.
    const named = members.find((row) => row.member_id === hits[0].id);
    // Both lookups search the same array, so comparing the objects is enough. An id that finds
    // nobody beside a name that finds somebody is a mismatch too.
    if (id && named !== member)
      throw new Error('Имя и идентификатор участника не совпадают. Уточните получателя прав.');
    member = named;
  }
  if (!member) throw new Error('Уточните участника команды; права владельца здесь не изменяются.');
  return member;
}

function newSections(member: TeamMember, { visible_tabs: given, mode: word }: ActionPayload): string[] {
  if (!Array.isArray(given) || !given.every((section) => SECTIONS.includes(section))) {
    throw new Error('Уточните разделы: задачи, склад и касса, документы, отчёты.');
  }
  const mode = readListMode(word);
  if (!mode) throw new Error('Уточните, добавить или убрать доступ.');
  // A member without a stored list counts as seeing every section, so taking one away starts from
  // the full set.
  return changeList(member.visible_tabs ?? SECTIONS, given, mode);
}
