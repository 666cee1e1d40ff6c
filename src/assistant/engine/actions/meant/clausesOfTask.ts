import { isNameOf } from '../../../../core/tasks/assignees/assigneeMatching.ts';
import { normalizeText, trimText } from '../../../../core/text/normalizeText.ts';
import { numeralsToDigits } from '../../../../core/text/numerals.ts';
import { replaceAllMatches, russian, says } from '../../../../core/text/russianPattern.ts';
import { REPEATS, REPEATS_LOOSELY } from '../../orchestrator/readRepeat.ts';
import type { ProposedAction } from '../../orchestrator/requestTypes.ts';
import { DAY_PHRASE } from '../../parser/russianDay.ts';
import { TIME_PHRASE } from '../../parser/russianTime.ts';
import { listenTo } from './heard.ts';
import type { KnownTask } from './knownRecords.ts';
import { AWAY, namesIn, peopleNamed } from './peopleNamed.ts';
import { hasSameRoot, wordsOf } from './sameWork.ts';
import { LIKE_VERB, SMALL_WORDS } from './wholeTask.ts';

/** A task that a call makes or changes, and the message. */
export interface SpokenTask {
  text: string;
  title: string;
  /** The names of all who work here. */
  people: readonly string[];
  /** Who does it now, and isn't among those to whom the call gives it. */
  leaving: readonly string[];
}

export function spokenTask(
  { type, payload }: ProposedAction,
  known: KnownTask | undefined,
  said: Pick<SpokenTask, 'text' | 'people'>,
): SpokenTask {
  const written = type === 'CREATE_TASK_DRAFT' ? [payload.title, payload.description] : [payload.title_match];
  const title = known?.title ?? written.map(trimText).join(' ').trim();
  const given = namesIn(payload.assignee_name ?? payload.assignee_names);
  const present = given.length > 0 ? namesIn(known?.assignee_name) : [];
  return { ...said, title, leaving: present.filter((person) => !given.some((name) => isNameOf(name, person))) };
}

/** Where one ends and the next begins; each keeps what joins it to the one before. */
export const CLAUSE = /(?=[,;:]\s|\.\s+[А-ЯЁ]|\s[–—-]\s|\s(?:и|а|но|плюс)\s)/;

/** What of a message names this task best. */
export function partAbout(text: string, title: string): string {
  const clauses = text.split(CLAUSE).map((clause) => ({ clause, words: listenTo(clause)(title).length }));
  const most = Math.max(...clauses.map(({ words }) => words));
  return clauses.flatMap(({ clause, words }) => (words > 0 && words === most ? clause : [])).join('');
}

/** «Глеб на сборах до пятницы, катер проверит Марат»: what is said of whoever leaves a task is a reason, and neither its day nor its text. */
function isReason(clause: string, { text, title, people, leaving }: SpokenTask): boolean {
  if (says(clause, AWAY)) return true;
  const named = peopleNamed(clause, people, text);
  const isOfThem = named.length > 0 && named.every((person) => leaving.includes(person));
  return isOfThem && listenTo(clause)(title).length === 0;
}

export const withoutReasons = (heard: string, task: SpokenTask): string =>
  heard
    .split(CLAUSE)
    .filter((clause) => !isReason(clause, task))
    .join('');

const WHEN = russian`\<(?:${DAY_PHRASE}|${TIME_PHRASE}|\d{1,2}-(?:го|е|му)\>)`;
/** What is done with a task, whatever it is about. */
const HANDLED = russian`^(?:пусть|давай|надо$|нуж[не]|будет|успе|крайн|срок|дедлайн|дат[аеу]|поменя|измен|(?:ис|по)прав|укаж|став|пере[дкнбс]|сдв|двига(?!тел)|отлож|отод|постав(?!щ)|сдела|назнач|поруч|отда|подн|пониз|внес|добав|созда|завед|приорит|критич|высок|средн|обычн|низк|(?:не)?(?:сроч|важн))`;

/** What a clause says beside the task itself, its people, its day and its priority. */
export const restOfClause = (clause: string, { text, title, people }: SpokenTask): string[] => {
  const heard = listenTo(title);
  const [work] = wordsOf(title);
  return [REPEATS, REPEATS_LOOSELY, WHEN]
    .reduce((rest, said) => replaceAllMatches(rest, said, ' '), numeralsToDigits(clause))
    .split(/[^а-яё\d-]+/i)
    .filter(
      (word) =>
        word.length > 1 &&
        !SMALL_WORDS.has(normalizeText(word)) &&
        !says(word, HANDLED) &&
        heard(word).length === 0 &&
        !hasSameRoot(normalizeText(word), work) &&
        peopleNamed(word, people, text).length === 0,
    );
};

/** «Уезжают», «задержалась», «не довёз» */
const FINITE = russian`^[а-яё]{1,20}(?:[аеиоуыя]л[аио]?|[бвгзкс]ли|[еиуюая]т|вез|нес|пек|лег|мог)(?:ся|сь)?$`;
export const SOMEBODY = russian`\<(?:я|мы|нам|они|них)\>`;

/** What may be the task's own thing: «отдай Рустаму, он течёт». */
const THE_THING = russian`^[^а-яё]{0,3}он[ао]?\>`;

/** «Взносы перенеси на пятницу, у родителей зарплата задержалась»: why it is changed is nothing to write down, while «не заводится» tells of the task. */
function isAside(clause: string, task: SpokenTask): boolean {
  const rest = restOfClause(clause, task);
  const isNamed = peopleNamed(clause, task.people, task.text).length > 0;
  const tellsOfOthers = rest.length > 1 || isNamed || says(clause, SOMEBODY);
  const isOfThing = /^\s*и\s/i.test(clause) || says(clause, THE_THING);
  return !isOfThing && tellsOfOthers && listenTo(clause)(task.title).length === 0 && rest.some(isFiniteVerb);
}

export const isFiniteVerb = (word: string): boolean => says(word, FINITE) && !says(word, LIKE_VERB);

export const withoutAsides = (heard: string, task: SpokenTask): string =>
  withoutReasons(heard, task)
    .split(CLAUSE)
    .filter((clause) => !isAside(clause, task))
    .join('');
