import { isNameOf } from '../../../../core/tasks/assignees/assigneeMatching.ts';
import { russian, says } from '../../../../core/text/russianPattern.ts';
import type { ProposedAction } from '../../orchestrator/requestTypes.ts';
import { BORDER } from './clauses.ts';
import { guessed } from './doubt.ts';
import { isMentioned, partnersIn, peopleGiven, peopleInRow, speaksOfSelf, withCapitals } from './peopleNamed.ts';

interface Words {
  text: string;
  /** The names of all who work here. */
  people: readonly string[];
  speaker?: string;
  isOnlyCall: boolean;
}

interface Task {
  title: string;
  /** Those who do it now. */
  present: readonly string[];
}

export const isIn = (names: readonly string[], person: string): boolean =>
  names.some((name) => isNameOf(name, person) || isNameOf(person, name));
const without = (names: readonly string[], others: readonly string[]): string[] =>
  names.filter((name) => !isIn(others, name));

/** A call that gives a task to others, or takes it from somebody, as the words have it for all who do it. */
export function crewAsSaid(
  action: ProposedAction,
  given: readonly string[],
  { title, present }: Task,
  words: Words,
): ProposedAction {
  const { mode } = action.payload;
  const isEdit = action.type === 'UPDATE_TASK_DRAFT';
  const to = (names: readonly string[]): ProposedAction => {
    const { assignee_name, assignee_names, assignee_ids, mode: _, ...task } = action.payload;
    // Two may have the same name.
    if (assignee_ids && names.join() === given.join())
      return { ...action, payload: { ...action.payload, mode: 'replace' } };
    const crew = isEdit ? { assignee_name: names.join(', ') } : { assignee_names: names.join(', '), mode: 'replace' };
    return { ...action, payload: { ...task, ...crew } };
  };
  const fresh = without(given, present);
  const named = present.filter((person) => isMentioned(words.text, person));
  // «Тамару вычеркни» sent as the removal of whoever stays
  if (mode === 'remove' && fresh.length === 0 && named.length > 0 && !given.some((one) => isIn(named, one)))
    return guessed(to(without(present, named)), `человек снимает: ${named.join(', ')}`);
  if (given.length === 0 || (mode === 'remove' && fresh.length < given.length)) {
    // «Сними с Вити, Семён съездит» as a removal alone
    const others = without(peopleGiven(withCapitals(title, words.text), words.people), present).filter(
      (one) => !isMentioned(title, one),
    );
    const heirs = words.speaker && says(words.text, BY_MYSELF) ? [words.speaker] : others;
    if (heirs.length === 0 || !words.isOnlyCall) return action;
    const meant = to([...(given.length > 0 ? without(present, given) : []), ...heirs]);
    return says(words.text, HANDS_OVER) ? meant : guessed(meant, `человек отдаёт задачу: ${heirs.join(', ')}`);
  }
  const hint = `mode: сейчас делает ${present.join(', ')}. add оставит и их, replace поставит вместо них`;
  // «Не, только Вадиму»: who does it already needs no adding.
  if (fresh.length === 0) return mode === 'add' && given.length < present.length ? guessed(to(given), hint) : action;
  const told = whoStays(fresh, present, words);
  const isWhole = without(present, given).length === 0;
  if (!told) return isEdit || mode === 'replace' || isWhole ? action : guessed(action, hint);
  const crew = [...told.staying, ...fresh];
  const called = mode === 'add' ? [...without(present, fresh), ...fresh] : given;
  const isSame = crew.length === called.length && without(crew, called).length === 0;
  if (isSame && (isEdit || mode === 'add' || mode === 'replace')) return action;
  const isSure = isSame || (told.isSure && (mode === undefined || mode === 'remove' || fresh.length < given.length));
  return isSure ? to(crew) : guessed(to(crew), hint);
}

/** «Забери у Нелли, сама проведу» */
const BY_MYSELF = russian`\<(?:я )?сама? (?!по себе)[а-яё]{2,20}[ую]\>`;

/** Of people only where it stands beside them: «добавь в описание» joins nobody. */
const ADDS = russian`\<(?:добав(?:ь|ить)|еще\>|туда же\>)`;
const MORE = russian`(?:^|\<еще )и (?<name>[а-яё]{2,20})`;
/** «Лизу тоже», «Даша пусть тоже», but not «тоже Лизе» */
const TOO = russian`^(?<before>.{1,200})\<тоже\>`;
const TOGETHER = russian`\<(?:подключи|присоедини|вместе\>(?! со? )|вдвоем|втроем|(?:в|на) пару|под?мо(?:ч|ж|г|щ)|(?:втор|треть|четверт)[ыи]м\>|с (?:ним|ней|ними)\>)`;
export const HANDS_OVER = russian`\<(?:пере(?:да[йт]|ки[дн]|вес|назн)|отда|(?:за|по|с)?мен[ия]|вместо\>)`;

/** «Вера с Вероникой поменялись»: one goes where the other was. */
const SWAPPED = russian`\<(?:(?:по|об)?меня(?:ли|ют)|махнули)с[ья]\>|\<местами\>`;

interface Staying {
  staying: readonly string[];
  /** The words leave no other reading. */
  isSure: boolean;
}

/** Those who still do a task once it was given to others; null where the words don't tell. */
function whoStays(
  heirs: readonly string[],
  present: readonly string[],
  { text, people, speaker }: Words,
): Staying | null {
  const clauses = text.split(BORDER);
  const isHeir = (words: string) => heirs.some((heir) => isMentioned(words, heir));
  const joins =
    says(text, TOGETHER) ||
    [...present, ...(heirs.length === 1 ? heirs : [])].some((person) => isMentioned(partnersIn(text), person)) ||
    isHeir(text.match(MORE)?.groups?.name ?? '') ||
    clauses.some((clause) => isHeir(clause.match(TOO)?.groups?.before ?? '') || (says(clause, ADDS) && isHeir(clause)));
  const isHandedOver = says(text, HANDS_OVER);
  if (joins && !isHandedOver) return { staying: present, isSure: true };
  const inRow = peopleInRow(text, people);
  const row = inRow.some((person) => isIn(heirs, person)) && !says(text, SWAPPED) ? inRow : [];
  const isInRow = present.some((person) => row.includes(person));
  const isSpokenOf = (person: string) => isMentioned(text, person) || (person === speaker && speaksOfSelf(text));
  // «Вместо Любы Марина» leaves whoever does it with Люба.
  const staying = present.filter((person) => row.includes(person) || !isSpokenOf(person));
  const isAll = staying.length === 0 || staying.length === present.length;
  if (isInRow || staying.length < present.length) return { staying, isSure: isAll };
  return isHandedOver && !joins ? { staying: [], isSure: true } : null;
}
