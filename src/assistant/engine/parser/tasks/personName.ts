import { isNameOf } from '../../../../core/tasks/assignees/assigneeMatching.ts';
import { normalizeText } from '../../../../core/text/normalizeText.ts';
import { russian } from '../../../../core/text/russianPattern.ts';
import { stripPersonaAddress } from '../personaAddress.ts';
import { DAY_PHRASE } from '../russianDay.ts';

/** One to three words, each with a capital letter: here letter case decides. */
const CAPITALIZED = /^[А-ЯЁA-Z][а-яёa-z]+(?:[-\s][А-ЯЁA-Z][а-яёa-z]+){0,2}$/;
const COMMAND =
  /создай|добавь|заведи|поставь|напомни|подготов|переимен|назови|закрой|заверш|выполни|отлож|срок|дедлайн|примечан|описан|комментар|моим|своим|нашим|этим|каким/;
const PREPOSITION = /^(?:по|о|про|для|к|от)\s/;

/** The text itself when it reads as a person's name. */
export function asPersonName(text: string): string | undefined {
  const name = text.trim();
  const compared = normalizeText(name);
  const isName = name.length <= 40 && CAPITALIZED.test(name) && !COMMAND.test(compared) && !PREPOSITION.test(compared);
  return isName ? name : undefined;
}

const WORDS = '[а-яё]{2,30}(?: [а-яё]{2,30})?';
const ROLE = '(?<role>сотруднику|мастеру|человеку|для) ';
/** «поставь Рустаму и Софье срочную задачу» */
const BEFORE_TASK = russian`(?:создай|добавь|заведи|поставь|выставь|выстави|поручи|дай|запиши) (?:мне )?(?:${ROLE})?(?<names>(?:[а-яё]{2,30}(?:,| и)? ){1,12})(?:задач[уаеи]|задание|поручение)\>`;
const BEHIND_TASK = [
  // «задачу на пятницу Семёну»
  russian`(?:задач[уаеи]|задание|поручение) (?:(?:${DAY_PHRASE}),? )?(?:${ROLE})?(?<name>${WORDS})`,
  russian`(?<role>исполнител(?:ь|ю|е)|ответственн(?:ый|ому)) ?[:=-]? ?(?<name>${WORDS})`,
];

const BEFORE_COLON = russian`(?:задач[уиа]|задание|поручение) (?<name>${WORDS}):`;

/** «задачу «Купить ленту» на Семёна» */
const BEHIND_QUOTED_TITLE = russian`(?:задач[уаеи]|задание|поручение):? [«"][^»"]{1,240}[»"],? (?:(?:на|для) )?(?<name>${WORDS})`;

/** Whom a request wants to do the task: «поставь задачу Семёну», «исполнитель Орлова». */
export function extractAssigneeName(text: string, people: readonly string[] = []): string | null {
  const request = stripPersonaAddress(text);
  const before = request.match(BEFORE_TASK)?.groups;
  const parts = before?.names.trim().split(/, ?| и /i) ?? [];
  const found = parts.map((part) => peopleIn(part, Boolean(before?.role), people));
  // A name that nobody has is asked about: it stands in no title, and would be lost.
  const named = found.flatMap((names, at) => (names.length > 0 || !mayBeName(parts[at]) ? names : parts[at]));
  if (named.length > 0) return named.join(', ');

  for (const wording of BEHIND_TASK) {
    const found = request.match(wording)?.groups;
    const hasRole = Boolean(found?.role);
    const name = found && personAtStart(found.name, hasRole, people);
    if (name) return [name, ...furtherNames(request, name, hasRole, people)].join(', ');
  }
  // «задачу инженеру: …»: the colon shows that somebody is meant, though nobody is called so.
  const addressed = request.match(BEFORE_COLON)?.groups?.name;
  if (addressed && mayBeName(addressed)) return addressed;
  const [first, second] = request.match(BEHIND_QUOTED_TITLE)?.groups?.name.split(/\s+/) ?? [];
  return [`${first} ${second}`, first ?? ''].find((name) => first && isMember(name, people)) ?? null;
}

/** «Софье Ким» is one person, of «Софье помыть» only the first word is. */
function personAtStart(words: string, hasRole: boolean, people: readonly string[]): string | undefined {
  const [first, second] = words.trim().split(/\s+/);
  return [`${first} ${second}`, first].find((candidate) => isPerson(candidate, hasRole, people));
}

/** Nobody says the commas: «Рустаму Софье срочную». */
function peopleIn(words: string, hasRole: boolean, people: readonly string[]): string[] {
  const name = personAtStart(words, hasRole, people);
  const rest = words.split(/\s+/).slice(name?.split(' ').length ?? 1);
  return [...(name ? [name] : []), ...(rest.length > 0 ? peopleIn(rest.join(' '), hasRole, people) : [])];
}

const NEXT_NAME = russian`^(?:,| и) (?<name>${WORDS})`;

/** «создай задачу Иванову и Семёнову» */
function furtherNames(request: string, name: string, hasRole: boolean, people: readonly string[]): string[] {
  const rest = request.slice(request.toLowerCase().indexOf(name.toLowerCase()) + name.length);
  const next = personAtStart(rest.match(NEXT_NAME)?.groups?.name ?? '', hasRole, people);
  return next ? [next, ...furtherNames(rest, next, hasRole, people)] : [];
}

/** Somebody who gets a task stands in the dative: «Семёну», «Анне», «Орловой». «Ремонт» and «Купить» are titles. */
const DATIVE = /(?:[^к]у|ю|е|ии|ой|ей)$/;
/** Phones begin a sentence with a capital: «Удалите задачу», «Срочную задачу», «Эту задачу». */
const NO_NAME =
  /(?:[йь]те|[лрнд]ите|крой|[ую]ю|[ыое]е|аю)$|^(?:эту|мою|твою|свою|нашу|вашу|одну|две|обе|все|ещё|еще|уже|сразу|мне|себе|тебе|вижу|беру|жду|ищу|хочу)$/i;

/** The words before «задачу», when they say who is to do it. */
export function personBeforeTask(words: string, people: readonly string[] = []): string | undefined {
  const name = words.trim();
  return isPerson(name, false, people) ? name : undefined;
}

/** Whether the words are the name of a member, in whatever case and however it is written. */
export const isMember = (words: string, people: readonly string[] = []): boolean =>
  people.some((name) => isNameOf(words, name));

function isPerson(name: string, hasRole: boolean, people: readonly string[]): boolean {
  // «софье ким»: some surnames have no cases.
  const isDative = name.split(' ').some((word) => DATIVE.test(word));
  if (isMember(name, people) && (hasRole || /^[А-ЯЁA-Z]/.test(name) || isDative)) return true;
  if (!asPersonName(name)) return false;
  return hasRole || mayBeName(name);
}

const mayBeName = (words: string): boolean =>
  words.split(' ').every((word) => DATIVE.test(word) && !NO_NAME.test(word));

const CALL_OR_MEET = russian`\<(?:позвони|позвонить|купи|закажи|проверь|забери|встреть|оплати|сделай) (?<name>[а-яёa-z][а-яёa-z.-]{1,39})`;

/** «позвони Семёну» → «Семёну», unless the members are known and no Семён is among them. */
export function nameAfterTaskVerb(text: string, people?: readonly string[]): string | undefined {
  const name = asPersonName(text.match(CALL_OR_MEET)?.groups?.name ?? '');
  return name && (!people || isMember(name, people)) ? name : undefined;
}
