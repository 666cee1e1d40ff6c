import { russian, says } from '../../../../core/text/russianPattern.ts';
import { saysCode } from '../../orchestrator/codeWords.ts';
import { TAKES_AWAY } from '../../orchestrator/readFields.ts';
import type { ActionPayload, ProposedAction } from '../../orchestrator/requestTypes.ts';
import type { Outcome } from './doubt.ts';

export interface Member {
  id: string;
  full_name: string;
  can_edit?: boolean;
  /** Null for all sections. */
  visible_tabs?: readonly string[] | null;
}

/** How each section is called, also by what lies in it. */
const SECTIONS: Readonly<Record<string, readonly string[]>> = {
  tasks: ['tasks'],
  resources: ['resources', 'finance', 'stock'],
  documents: ['documents'],
  analytics: ['analytics'],
};

const EDITING = russian`\<(?:редакт|прав(?:ит|к)|меня(?:ть|ет|л)|измен|смотр|записыва|трога)`;

/** What becomes of the sections that are named; the first that is said holds. */
const MODES: readonly [said: RegExp, mode: string][] = [
  [russian`\<без\>`, 'remove'],
  [russian`\<(?:остав|кроме\>)`, 'replace'],
  [TAKES_AWAY, 'remove'],
  [russian`\<(?:закр|забер|забра|запре|скр[оы]|отключ)`, 'remove'],
  [russian`\<(?:только|лишь|одн[иуо])\>`, 'replace'],
];

/** «Наде склад видеть не надо» */
const NOT = russian`\<не\>`;

/** A member's rights: the one of the two that was spoken of, and for sections whether they open or close. */
export function accessAsSaid(action: ProposedAction, text: string, members: readonly Member[] = []): Outcome {
  const { can_edit, visible_tabs, mode, ...member } = action.payload;
  if (!Array.isArray(visible_tabs)) return [action];
  const named = Object.keys(SECTIONS).filter((section) => SECTIONS[section].some((word) => saysCode(text, word)));
  const change = (payload: ActionPayload): ProposedAction => ({ ...action, payload: { ...member, ...payload } });
  const rights = can_edit !== undefined && says(text, EDITING) ? [change({ can_edit })] : [];
  // «Только смотреть» speaks of no section, whatever stands in the list.
  if (rights.length > 0 && named.length === 0) return rights;

  const row = members.find(({ id }) => id === member.member_id);
  const open = row?.visible_tabs ?? Object.keys(SECTIONS);
  const said = MODES.find(([words]) => says(text, words))?.[1];
  const isNamed = named.length === 0 || named.some((section) => visible_tabs.includes(section));
  // «Убери документы» with all the others listed: those are what is left.
  const meant = said && !isNamed ? 'replace' : (said ?? mode ?? (says(text, NOT) ? 'remove' : 'add'));
  const opensNothing = visible_tabs.every((section) => open.includes(section));
  if (row && meant === 'add' && opensNothing) {
    return {
      ask: `${row.full_name}: эти разделы уже открыты. Что изменить?`,
      hint: 'эти разделы уже открыты. mode remove закроет их, replace оставит только их',
    };
  }
  // Nobody has asked to close the others.
  const isOnlyMore = meant === 'replace' && !said && !opensNothing && isNamed;
  return [...rights, change({ visible_tabs, mode: isOnlyMore ? 'add' : meant })];
}
