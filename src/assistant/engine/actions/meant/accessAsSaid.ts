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

/** What becomes of the sections that are named. */
const MODES: readonly [mode: string, said: RegExp][] = [
  ['remove', TAKES_AWAY],
  ['remove', russian`\<(?:закр|забер|забра|запре|скр[оы]|отключ)`],
  ['replace', russian`\<(?:остав|только|лишь|одн[иуо]\>)`],
  ['add', russian`\<(?:откр|да(?:й|ть)\>|верн|добав|разреш)`],
];
/** «Наде склад видеть не надо» */
const NOT = russian`\<не\>`;
/** Then what is named may be what the order leaves alone. */
const ALL_BUT = russian`\<(?:все|кроме)\>`;

/** A member's rights: the one of the two that was spoken of, and for sections whether they open or close. */
export function accessAsSaid(action: ProposedAction, said: string, members: readonly Member[] = []): Outcome {
  // «Оставь склад, остальное закрой»
  const [text] = said.split(/остальн/i);
  const { can_edit, visible_tabs, mode, ...member } = action.payload;
  if (!Array.isArray(visible_tabs)) return [action];
  const change = (payload: ActionPayload): ProposedAction => ({ ...action, payload: { ...member, ...payload } });
  const named = Object.keys(SECTIONS).filter((section) => SECTIONS[section].some((word) => saysCode(text, word)));
  const rights = can_edit !== undefined && says(text, EDITING) ? [change({ can_edit })] : [];
  // «Только смотреть» speaks of no section, whatever stands in the list.
  if (rights.length > 0 && named.length === 0) return rights;

  const row = members.find(({ id }) => id === member.member_id);
  const open = row?.visible_tabs ?? Object.keys(SECTIONS);
  const [order, ...others] = new Set(MODES.flatMap(([one, words]) => (says(text, words) ? [one] : [])));
  const isPlain = order && others.length === 0 && !says(text, ALL_BUT);
  // «Убери документы» with all the others listed
  const isNamed = named.length === 0 || named.some((section) => visible_tabs.includes(section));
  const meant = isPlain
    ? { visible_tabs: isNamed ? visible_tabs : named, mode: order }
    : { visible_tabs, mode: mode ?? order ?? (says(text, NOT) ? 'remove' : 'add') };
  const changes = (section: string): boolean =>
    meant.visible_tabs.includes(section)
      ? open.includes(section) === (meant.mode === 'remove')
      : open.includes(section) && meant.mode === 'replace';
  if (row && !Object.keys(SECTIONS).some(changes)) {
    return {
      ask: `${row.full_name}: доступ уже такой. Что изменить?`,
      hint: 'так ничего не изменится. mode: add открывает эти разделы, remove закрывает, replace оставляет только их',
    };
  }
  return [...rights, change(meant)];
}
