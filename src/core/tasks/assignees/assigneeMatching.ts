import { type Face, formatDisplayName } from '../../people/names.ts';
import { SHORT_FORMS } from '../../people/shortNames.ts';
import { groupBy } from '../../records/groupBy.ts';
import { normalizeText } from '../../text/normalizeText.ts';
import { normalizeWorkArea, TASK_STATUS_LABELS } from '../taskVocabulary.ts';

/** Somebody who can be given a task. */
export interface AssigneeCandidate {
  id: string;
  label: string;
  /** The whole name: the label has only initials, but people say «Ивану». */
  name?: string;
  face?: Face;
  /** What the person is doing now, as the team entered it. */
  uchastok?: string;
  /** The team has not opened the tasks to the person, who could neither see nor finish one. */
  seesNoTasks?: boolean;
}

/** Names that lose a vowel, «Павлу», and one that only looks like a surname. */
const SPECIAL = new Map([
  ['павел', 'павл'],
  ['лев', 'льв'],
  ['аглая', 'агла'],
]);

/** A name in whatever case: Ивану, Ивана and Иван have one key, Сергею and Сергей another; so have Орловой and Орлова, Белой and Белая. */
export function nameMatchKey(text: string): string {
  const name = normalizeText(text)
    .replace(/[.\s]+/g, ' ')
    .trim();
  return (
    SPECIAL.get(name) ??
    name
      .replace(/(к)(?:ий|ого|ому|им|ой|ая|ую)$|(..[а-я])(?:ый|ого|ому|ая|ой|ую)$|[уаеоыяиюьй]$/, '$1$2')
      // «Иваныч»
      .replace(/(?:[ое]в)?[иы]ч$/, 'ич')
  );
}

/** Whether every word said is one of the name's, in whatever case, or short for one: «Даше» is Дарья. */
export const isNameOf = (said: string, name: string): boolean => listenForName(said)(wordKeys(name));

/** Those whom a name means. Who bears it comes before those for whom it is short: «Алёна» may also be an Елена. */
export function peopleCalled<Person>(
  said: string,
  people: readonly Person[],
  nameOf: (person: Person) => string,
): Person[] {
  const keys = wordKeys(said);
  const isMeant = listenForName(said);
  const named = people.map((person) => ({ person, own: wordKeys(nameOf(person)) })).filter(({ own }) => isMeant(own));
  const bearers = named.filter(({ own }) => keys.every((key) => own.includes(key)));
  const meant = (bearers.length > 0 ? bearers : named).map(({ person }) => person);
  const women = OF_WOMAN.test(said) ? meant.filter((person) => BORNE_BY_WOMAN.test(nameOf(person))) : [];
  return women.length > 0 ? women : meant;
}

/** «Орловой» is said of no Орлов. */
const OF_WOMAN = /(?:[ое]в|[иы]н)ой$/i;
const BORNE_BY_WOMAN = /(?:[ое]в|[иы]н)а(?![а-яё])/i;

function listenForName(said: string): (keys: readonly string[]) => boolean {
  const words = said.split(/\s+/).filter(Boolean).map(listenForWord);
  return (keys) => words.length > 0 && words.every((isFor) => keys.some(isFor));
}

const FORMS_BY_KEY = groupBy(SHORT_FORMS, ([short]) => nameMatchKey(short));
/** «Макс» ends as it stands there; without its vowel «Поля» would be the floor, and «Света» the light. */
const FORMS_BY_WORD = groupBy(SHORT_FORMS, ([short]) => short);
const FULL_KEYS = new Set(SHORT_FORMS.map(([, name]) => nameMatchKey(name)));
const namesOf = (forms: typeof FORMS_BY_KEY, short: string): string[] =>
  (forms.get(short) ?? []).map(([, name]) => nameMatchKey(name));

/** «Машей», «Максом», «Сергеем» */
const INSTRUMENTAL: readonly (readonly [ending: RegExp, instead: string])[] = [
  [/[ое]й$/, 'а'],
  [/[ое]м$/, ''],
  [/ем$/, 'й'],
];
const FOND_ENDING = /(?:чик|ик|[ое]к|он|[ая]н|[уюое]х|юш|[уюя]л|[ую]н|[ую]с|[ое]ньк|[ое]чк)$/;

/** Tells whether the word is the name with a key. A long text is held against a whole team, word by word. */
function listenForWord(said: string): (key: string) => boolean {
  const word = normalizeText(said);
  const own = nameMatchKey(word);
  const forms = [word, ...INSTRUMENTAL.map(([ending, instead]) => word.replace(ending, instead))];
  const keys = new Set(forms.flatMap((form) => [nameMatchKey(form), ...namesShortenedTo(form)]));
  // «Димон», «Колян», «Андрюха». Only a name with a capital letter is safe from «валик» and «каток».
  const root = /^[А-ЯЁ]/.test(said) && !FULL_KEYS.has(own) ? own.replace(FOND_ENDING, '') : own;
  if (root === own) return (key) => keys.has(key);
  const fond = namesOf(FORMS_BY_KEY, root);
  return (key) => keys.has(key) || fond.includes(key) || (root.length > 2 && key.startsWith(root));
}

function namesShortenedTo(word: string): string[] {
  // «Надо» is no case of «Надя».
  if (/[^аеиуыюяй]$/.test(word)) return namesOf(FORMS_BY_WORD, word);
  const short = nameMatchKey(word);
  // «Дашка», «Петьке», «Инка»
  const plain = short.replace(/[ьй]к$/, 'я').replace(/к$/, 'а');
  const full = plain === short ? [] : [nameMatchKey(plain), nameMatchKey(plain) + nameMatchKey(plain).slice(-1)];
  return [...namesOf(FORMS_BY_KEY, short), ...namesOf(FORMS_BY_WORD, plain), ...full];
}

const wordKeys = (text: string): string[] => text.trim().split(/\s+/).map(nameMatchKey);

export function workAreaKey(text: string): string {
  const area = normalizeWorkArea(text);
  if (area === TASK_STATUS_LABELS.in_progress) return 'in';
  return area === TASK_STATUS_LABELS.todo ? 'out' : nameMatchKey(text);
}

export const canAssignInWorkspace = (canEdit: boolean, workspaceType: string | null | undefined): boolean =>
  canEdit && workspaceType === 'team';

export interface MemberRow {
  user_id: string | null;
  invite_code?: string | null;
  uchastok?: string | null;
  visible_tabs?: string[] | null;
}

/** The owner and the members of a team; a personal space has nobody to choose from. */
export function buildAssigneeCandidates(
  ownerId: string | null | undefined,
  members: readonly MemberRow[],
  names: ReadonlyMap<string, string>,
  workspaceType: string | null | undefined,
): AssigneeCandidate[] {
  if (workspaceType !== 'team') return [];
  const candidates = new Map<string, AssigneeCandidate>();
  for (const member of [{ user_id: ownerId ?? null }, ...members] as MemberRow[]) {
    const { user_id: id, invite_code, uchastok, visible_tabs } = member;
    if (!id || candidates.has(id)) continue;
    const name = names.get(id) || invite_code || '';
    const area = normalizeWorkArea(uchastok);
    candidates.set(id, {
      id,
      label: formatDisplayName(name) || 'Участник',
      ...(name && { name }),
      ...(area && { uchastok: area }),
      ...(visible_tabs?.includes('tasks') === false && { seesNoTasks: true }),
    });
  }
  return [...candidates.values()];
}
