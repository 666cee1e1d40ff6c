import { SHORT_FORMS } from '../../../../core/people/shortNames.ts';
import { isNameOf } from '../../../../core/tasks/assignees/assigneeMatching.ts';
import { normalizeText } from '../../../../core/text/normalizeText.ts';
import { russian, says } from '../../../../core/text/russianPattern.ts';
import type { ActionPayload, ProposedAction } from '../../orchestrator/requestTypes.ts';
import { guessed } from './doubt.ts';

interface Team {
  text: string;
  people: readonly string[];
  speaker: string;
}

const SELF = russian`\<(?:я|мне|меня|мной|мы|нам|сам[аи]?|себе|себя)\>`;

/** Whether the words speak of the person who says them. */
export const speaksOfSelf = (text: string): boolean => says(text, SELF);

const wordsOf = (text: string): string[] => text.match(/[А-ЯЁа-яё]{2,20}/g) ?? [];

/** A capital letter within a sentence: whoever writes them writes names with one. */
const CAPITAL = /[^.!?\s]\s+[А-ЯЁ]/;

/** Those of the people whom a text, or a part of it, names. What was typed in a hurry calls them «ксюша». */
export function peopleNamed(part: string, people: readonly string[], text = part): string[] {
  const isPlain = !CAPITAL.test(text);
  const isNamed = (word: string, person: string) =>
    /^[А-ЯЁ]/.test(word) ? isNameOf(word, person) : isPlain && isNameOf(word, person.split(' ', 1)[0]);
  return people.filter((person) => wordsOf(part).some((word) => isNamed(word, person)));
}

/** «Отдай Денису, Лариса болеет»: one is given something, and the other is spoken of. */
const isNominative = (word = '', people: readonly string[] = []): boolean =>
  SHORT_FORMS.some(([short]) => short === normalizeText(word)) ||
  people.some((person) => normalizeText(person).split(' ').includes(normalizeText(word)));

/** «Даше и Тимуру»: all of them are meant together. */
export function peopleInRow(text: string, people: readonly string[]): string[] {
  const parts = text.split(/,\s*|\s+и\s+/).map(wordsOf);
  const row = new Set<string>();
  for (const [place, part] of parts.entries()) {
    const [left, right] = [part.at(-1), parts[place + 1]?.[0]].map((word) => peopleNamed(word ?? '', people, text));
    const isOneCase = isNominative(part.at(-1), left) === isNominative(parts[place + 1]?.[0], right);
    if (left?.length === 1 && right?.length === 1 && isOneCase)
      for (const person of [...left, ...right]) row.add(person);
  }
  return [...row];
}

/**
 * A task goes to those whom the user has named: a small model forgets one of two, or puts down who is speaking, or
 * somebody whom nobody knows.
 */
export function assigneesAsSaid(action: ProposedAction, { text, people, speaker }: Team): ProposedAction {
  const { assignee_name, title, description } = action.payload;
  const isNew = action.type === 'CREATE_TASK_DRAFT';
  const given = String(assignee_name ?? '');
  if (!isNew && (action.type !== 'UPDATE_TASK_DRAFT' || !given)) return action;

  const isGiven = (person: string) => given.split(/, ?/).some((one) => one && isNameOf(one, person));
  const to = (names: readonly string[]): ProposedAction => {
    const payload: ActionPayload = { ...action.payload, assignee_name: names.join(', ') };
    return guessed({ ...action, payload }, `assignee_name: человек назвал ${names.join(' и ')}`);
  };
  const row = peopleInRow(text, people);
  if (row.some(isGiven) && !row.every(isGiven)) return to(row);
  const told = isNew ? peopleNamed(`${title ?? ''} ${description ?? ''}`, people) : [];
  const named = peopleNamed(text, people).filter((person) => !told.includes(person));
  const isNobody = given ? !people.some(isGiven) : isNew;
  const isSpeaker = isNew && isGiven(speaker) && !speaksOfSelf(text);
  return (isNobody || isSpeaker) && named.length === 1 && named[0] !== speaker ? to(named) : action;
}
