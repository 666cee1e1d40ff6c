import { nameStems, wordStem } from '../../../../core/text/matchNames.ts';
import { normalizeText } from '../../../../core/text/normalizeText.ts';
import { numeralsToDigits, ordinalOf } from '../../../../core/text/numerals.ts';
import { replaceAllMatches, russian, says } from '../../../../core/text/russianPattern.ts';
import { listenTo } from './heard.ts';
import { hasSameRoot, INFINITIVE, wordsOf } from './sameWork.ts';
import { listenToTitles } from './titlesHeard.ts';

export interface TaskStep {
  text: string;
  done?: boolean;
}

export interface SteppedTask {
  title: string;
  steps?: readonly TaskStep[];
}

export const STEP = russian`\<(?:под)?(?:пункт|шаг|чек-?лист)[а-яё]{0,3}\>`;

/** «Сняли», «снят», «натянуты», but not «удали» */
const DEED = russian`^(?!удали\>)[а-яё]{2,20}(?:л[аио]?(?:с[ья])?|(?:[аеяи]н|[яиы]т|нут)[аоы]?)$`;
export const isDeed = (word: string): boolean => says(word, DEED);

const isOfVerb = (word: string, verb: string): boolean =>
  (isDeed(word) || says(word, INFINITIVE)) && hasSameRoot(word, verb);

const verbOf = (step: string): string | null => {
  const [first] = normalizeText(step).split(' ');
  return says(first, INFINITIVE) ? first : null;
};

const allWords = (text: string): string[] => normalizeText(text).match(/[а-яёa-z\d]{3,}/g) ?? [];

/** What is named by its thing, or by a word of the title and its verb. */
const NAMED = 2;
/** What is named by its own thing and its verb. */
export const FULLY_NAMED = 3;

/** «Купить» of «Купить клей» alone names no step, and «дорожка» may be all of the task. */
function listenToSteps(said: string, title: string): (step: string) => number {
  const heard = listenToTitles(said);
  const titled = listenToTitles(title);
  const words = allWords(said);
  return (step) => {
    const verb = verbOf(step);
    const things = heard(step).filter((word) => !verb || word !== wordStem(verb));
    const own = things.filter((word) => !titled(step).includes(word)).length;
    const isDone = verb !== null && words.some((word) => isOfVerb(word, verb));
    const ofVerb = isDone ? (wordsOf(step).length === 1 ? FULLY_NAMED : 1) : 0;
    return own * NAMED + Math.min(1, things.length - own) + ofVerb;
  };
}

/** The steps that the words name best: several, where they don't tell them apart. */
export function stepsNamed(words: string, { title, steps = [] }: SteppedTask, least = NAMED): TaskStep[] {
  const scoreOf = listenToSteps(words, title);
  const scores = steps.map(({ text }) => scoreOf(text));
  const best = Math.max(least, ...scores);
  return steps.filter((_, at) => scores[at] === best);
}

const AT_EDGE = russian`\<(?<edge>перв|последн)[а-яё]{2,3} (?<count>\d)\>`;
const LAST = russian`\<последн`;
const NUMBERED = russian`\<(?:пункт|шаг)[а-яё]{0,2} (?:№|номер )? ?(?<number>\d{1,2})\>`;

/** «Второй пункт», «пункт 2», «последние два» */
export function stepsAt(words: string, steps: readonly TaskStep[]): readonly TaskStep[] {
  const said = numeralsToDigits(words);
  const { edge, count } = said.match(AT_EDGE)?.groups ?? {};
  if (edge) return edge.toLowerCase() === 'перв' ? steps.slice(0, Number(count)) : steps.slice(-Number(count));
  if (says(said, LAST)) return steps.slice(-1);
  if (!says(said, STEP)) return [];
  const places = [...allWords(words).map(ordinalOf), Number(said.match(NUMBERED)?.groups?.number)];
  return steps.filter((_, at) => places.includes(at + 1));
}

const READY = russian`^(?:готов|сдела|выполн)`;

/** «Противовес снят», «Контур» and «Контур готов» say no more than «Снять противовес» and «Набросать контур». */
export function saysOnly(text: string, step: string): boolean {
  const verb = verbOf(step);
  // «Купить 14 коробок» changes «Купить 12 коробок».
  if ((text.match(/\d+/g) ?? []).some((number) => !step.includes(number))) return false;
  const words = allWords(text).filter((word) => !says(word, READY));
  const others = words.filter((word) => listenToTitles(step)(word).length === 0);
  return others.length < words.length && others.every((word) => verb !== null && isOfVerb(word, verb));
}

/** Whether the words tell of something done: «Взяли», but not «ужин» of the step «Ужины». */
export const tellsDeed = (text: string, step = ''): boolean =>
  allWords(text).some((word) => isDeed(word) && !nameStems(step).split(' ').includes(wordStem(word)));

const NOT_YET = russian`\<не [а-яё]{3,20}`;

/** «Противовес снят» tells that «Снять противовес» is done. */
export const tellsDone = (text: string, step: string): boolean => {
  const verb = verbOf(step);
  const told = allWords(replaceAllMatches(text, NOT_YET, ' '));
  return verb !== null && told.some((word) => isDeed(word) && hasSameRoot(word, verb));
};

const LACKS = russian`\<(?:без|нет) (?<thing>[а-яё]{3,20})`;
/** «Без списка ничего не закажешь» */
const NOTHING = russian`\<(?:ничего|никак|нельзя)\>`;
const DENIED = russian`\<не (?<deed>[а-яё]{3,20})`;
/** «Брать», «делать» and «требуется» say of a thing only that it is wanted. */
const WANTED = russian`^(?:бра|бер(?!ут|ет)|возьм|дела(?!ют|ет)|буд|стан|треб|нуж|надо|понадоб|пригод)`;
const WE = russian`^[а-яё]{2,18}[еи]м(?:ся)?$`;

/** «Пробу брать не будем» and «без пробы» leave «Взять пробу» out. «Пробу не взяли» and «не забудь пробу» don’t. */
export function leavesOut(text: string, step: string): boolean {
  const verb = verbOf(step);
  const { thing } = text.match(LACKS)?.groups ?? {};
  const { deed } = text.match(DENIED)?.groups ?? {};
  if (says(text, NOTHING) || allWords(text).some((word) => says(word, READY))) return false;
  if (thing && listenTo(step)(thing).length > 0) return true;
  if (!deed || isDeed(deed)) return false;
  const isOfStep = (word: string) => says(word, WANTED) || (verb ? hasSameRoot(word, verb) : says(word, WE));
  return isOfStep(deed) && (!verb || allWords(text).every((word) => !says(word, INFINITIVE) || isOfStep(word)));
}
