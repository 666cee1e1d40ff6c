import { isNameInDative } from '../../../../core/people/firstNames.ts';
import { isNameOf } from '../../../../core/tasks/assignees/assigneeMatching.ts';
import { normalizeText } from '../../../../core/text/normalizeText.ts';
import { russian, textAfter } from '../../../../core/text/russianPattern.ts';
import { withoutDeadline } from './withoutDeadline.ts';

/** One to three words, each with a capital letter: here letter case decides. */
const CAPITALIZED = /^[А-ЯЁA-Z][а-яёa-z]+(?:[-\s][А-ЯЁA-Z][а-яёa-z]+){0,2}$/;
const COMMAND =
  /создай|добавь|заведи|поставь|напомни|подготов|переимен|назови|закрой|заверш|выполни|отлож|срок|дедлайн|примечан|описан|комментар|моим|своим|нашим|этим|каким|^(?:по|о|про|для|к|от)\s/;

/** The text itself when it reads as a person's name. */
export function asPersonName(text: string): string | undefined {
  const name = text.trim();
  return name.length <= 40 && CAPITALIZED.test(name) && !COMMAND.test(normalizeText(name)) ? name : undefined;
}

const TASK = '(?:задач[уаеи]|задание|поручение)';
const ROLE = '(?<role>сотруднику|мастеру|человеку|для) ';
/** «поставь Рустаму и Софье срочную задачу» */
const BEFORE_TASK = russian`(?:создай|добавь|заведи|поставь|выставь|выстави|поручи|дай|запиши) (?:мне )?(?:${ROLE})?(?<names>(?:[а-яё]{2,30}(?:,| и)? ){1,12})${TASK}\>`;
const WORDS = '[а-яё]{2,30}(?: [а-яё]{2,30})?';
const NEXT = '(?:,| и) ';
const NAMES = `(?<names>${WORDS}(?:${NEXT}${WORDS}){0,6})`;
const BEHIND_TASK = [
  russian`${TASK} (?:${ROLE})?${NAMES}(?<colon>:)?`,
  russian`(?<role>исполнител(?:ь|ю|е)|ответственн(?:ый|ому)) ?[:=-]? ?${NAMES}`,
];
/** «задачу «Купить ленту» на Семёна», «задачу на Семёна: купить ленту» */
const ON_MEMBER = russian`${TASK}(?::? [«"][^»"]{1,240}[»"],?(?: на| для)?| на) (?<name>${WORDS})`;
const partsOf = (names = ''): string[] => names.trim().split(/, ?| и /i);

/** Whom a request wants to do the task: «поставь задачу Семёну», «исполнитель Орлова». */
export function extractAssigneeName(order: string, people: readonly string[] = []): string | null {
  const request = withoutDeadline(order);
  const before = request.match(BEFORE_TASK)?.groups;
  // A name that nobody has is asked about: it stands in no title, and would be lost.
  const named = partsOf(before?.names).flatMap((part) => {
    const names = peopleIn(part, Boolean(before?.role), people);
    return names.length > 0 || !mayBeName(part) ? names : part;
  });
  if (named.length > 0) return named.join(', ');

  for (const wording of BEHIND_TASK) {
    const { role, names, colon } = request.match(wording)?.groups ?? {};
    const parts = partsOf(names);
    const found = parts.map((part) => peopleIn(part, Boolean(role), people));
    // «задачу позвонить Анне» gives her none.
    const end = found.findIndex(([first], at) => !first || !parts[at].startsWith(first));
    if (end !== 0) return found.slice(0, end < 0 ? undefined : end).join(', ');
    // «задачу инженеру: …»: the colon shows that somebody is meant, though nobody is called so.
    if (colon && mayBeName(names)) return names;
  }
  const quoted = request.match(ON_MEMBER)?.groups?.name.split(/\s+/) ?? [];
  return [quoted.join(' '), quoted[0] ?? ''].find((name) => name && isMember(name, people)) ?? null;
}

/** «Рустаму Софье срочную»: nobody says the commas. «Софье Ким» is one person, of «Софье помыть» only the first word is. */
function peopleIn(words: string, hasRole: boolean, people: readonly string[]): string[] {
  const [first, second, ...others] = words.split(/\s+/);
  if (!first) return [];
  const pair = second ? `${first} ${second}` : first;
  if (isPerson(pair, hasRole, people)) return [pair, ...peopleIn(others.join(' '), hasRole, people)];
  const rest = peopleIn([second, ...others].join(' '), hasRole, people);
  return isPerson(first, hasRole, people) ? [first, ...rest] : rest;
}

/** Somebody who gets a task stands in the dative: «Семёну», «Анне», «Орловой». «Ремонт» and «Купить» are titles. */
const DATIVE = /(?:[^к]у|ю|е|ии|ой|ей)$/;
/** Phones begin a sentence with a capital: «Удалите задачу», «Срочную задачу», «Эту задачу». */
const NO_NAME =
  /(?:[йь]те|[лрнд]ите|крой|[ую]ю|[ыое]е|аю)$|^(?:эту|мою|твою|свою|нашу|вашу|одну|две|обе|все|ещё|еще|уже|сразу|мне|себе|тебе|вижу|беру|жду|ищу|хочу)$/i;

/** «Анне задача ясна» gives her none. */
const GIVEN_TO = russian`^(?<name>.{1,80}?)[,:\s]{1,9}(?:(?!задача (?![а-я]{2,20}(?:ть|ти|чь)\>)[а-я])задач[уиеа]?\> ?[:.–—-]? ?(?=[«"\w])|(?=подготов(?:ить|ь)\>))`;

/** «Семёну завтра задачу помыть пол», «Анне подготовить 5 ламп»: the order begins with the one who is to do it. */
export function taskGivenTo(order: string, people: readonly string[] = []): { assignee: string; task: string } | null {
  const given = order.match(GIVEN_TO);
  const assignee = withoutDeadline(given?.groups?.name ?? '').trim();
  return given && isPerson(assignee, false, people) ? { assignee, task: textAfter(given) } : null;
}

/** Whether the words are the name of a member, in whatever case and however it is written. */
export const isMember = (words: string, people: readonly string[] = []): boolean =>
  people.some((name) => isNameOf(words, name));

function isPerson(name: string, hasRole: boolean, people: readonly string[]): boolean {
  // «софье ким»: some surnames have no cases.
  const isDative = name.split(' ').some((word) => DATIVE.test(word));
  if (isMember(name, people) && (hasRole || /^[А-ЯЁA-Z]/.test(name) || isDative)) return true;
  return asPersonName(name) !== undefined && (hasRole || mayBeName(name));
}

const mayBeName = (words: string): boolean =>
  words.split(' ').every((word) => (DATIVE.test(word) || isNameInDative(word)) && !NO_NAME.test(word));

const CALL_OR_MEET = russian`\<(?:позвони|позвонить|купи|закажи|проверь|забери|встреть|оплати|сделай) (?<name>[а-яёa-z][а-яёa-z.-]{1,39})`;

/** «позвони Семёну» → «Семёну», unless the members are known and no Семён is among them. */
export function nameAfterTaskVerb(text: string, people?: readonly string[]): string | undefined {
  const name = asPersonName(text.match(CALL_OR_MEET)?.groups?.name ?? '');
  return name && (!people || isMember(name, people)) ? name : undefined;
}
