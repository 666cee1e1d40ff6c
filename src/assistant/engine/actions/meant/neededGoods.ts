/*
 * Recognises a message that says goods are wanted and turns it into a task draft instead of a
 * stock record. `isNeeded` is the gate: no spoken movement, no question form, no word of ordering
 * or booking, and then a word of need or of getting. `workFor` builds the title from the verb and
 * the object as they were said, then adds the number, the day and the person where the text has
 * them.
 */
import { AMOUNT, readAmount } from '../../../../core/text/amount.ts';
import { capitalize, normalizeText } from '../../../../core/text/normalizeText.ts';
import { numeralsToDigits } from '../../../../core/text/numerals.ts';
import { allMatches, replaceAllMatches, russian, says } from '../../../../core/text/russianPattern.ts';
import { readDue } from '../../orchestrator/readDue.ts';
import { UNIT_WORD } from '../../parser/stock/units.ts';
import { hasQuestionForm } from '../../requests/questions.ts';
import { guessed, type Outcome } from './doubt.ts';
import { listenTo } from './heard.ts';
import { peopleNamed } from './peopleNamed.ts';
import { INFINITIVE } from './sameWork.ts';
import { saidDirections } from './spokenMovement.ts';
import { ORDERED } from './stillToCome.ts';
import { saysWhen } from './withoutUnsaid.ts';

/**
 * The group `buys` holds the stem without its ending, so that `workSaid` can put «ить» behind it;
 * `orders` only shows that some form of «заказать» was said.
 */
const TO_GET = russian`\<(?:(?<buys>(?:до|при|за)?куп)(?:и|ите|ить|им|ит|ят)|(?<orders>зака(?:ж[а-яё]{1,3}|зать)))\>`;
const NEEDED = russian`\<(?:бы|надо|пора|нуж(?:ен|н[оаы])|не хватает|(?:за)?конч(?:ил|а[ею]т|ит)[а-яё]{0,4})\>`;
/** «Надо принять 20 мешков» */
const BOOKS = russian`\<(?:спис|прин|внес|выда|запис|офор|оприход|прове)[а-яё]{1,8}(?:ть|ти)\>`;

/** «Паяльник бы купить», «нам ветромер нужен», «клей закончился, закажи», but neither «заказали 200» nor «привезли». */
export const isNeeded = (text: string): boolean =>
  // «Пора брать» has taken nothing.
  saidDirections(replaceAllMatches(text, INFINITIVE, ' ')).length === 0 &&
  !hasQuestionForm(text) &&
  ![ORDERED, BOOKS].some((other) => says(text, other)) &&
  (says(text, NEEDED) || says(text, TO_GET));

interface Told {
  text: string;
  timeZone?: string;
  people?: readonly string[];
  /** The types of all calls of the answer. */
  callTypes?: readonly string[];
}

const TO_DO = 'это ещё предстоит сделать: поставь задачу, CREATE_TASK_DRAFT';

/** The work that goods are which somebody needs, in their own words, in place of a card or a movement. */
export function workFor(
  name: string,
  quantity: unknown,
  { text, timeZone, people = [], callTypes = [] }: Told,
): Outcome {
  // A task for this is already among the calls, so no second one is made; the empty `ask` carries
  // only the hint.
  if (callTypes.includes('CREATE_TASK_DRAFT')) return { ask: '', hint: TO_DO };
  const said = numeralsToDigits(text);
  const work = `${workSaid(said)} ${objectSaid(name, said)}`;
  // «Не хватает крышек, закажи 200»
  const counted = allMatches(said, COUNTED)
    .find(({ groups }) => readAmount(groups?.amount) === quantity)?.[0]
    .trim();
  // «Не хватает крышек, закажи 200» with a quantity of 200 gives «Заказать крышек, 200». The
  // number is left out when it is 1, when the text does not have it, or when the object already
  // includes it.
  const title = !counted || quantity === 1 || work.includes(counted) ? work : `${work}, ${counted}`;
  const due_date = saysWhen(text) ? readDue(text, text, { timeZone }) : null;
  const [assignee_name, ...others] = peopleNamed(text, people);
  // With two or more people named nobody can be picked, so the task stays without an assignee.
  const isGiven = assignee_name && others.length === 0;
  const payload = { title, ...(due_date && { due_date }), ...(isGiven && { assignee_name }) };
  return [guessed({ type: 'CREATE_TASK_DRAFT', payload }, TO_DO)];
}

const COUNTED = russian`\<${AMOUNT}(?: ?${UNIT_WORD})?`;
/** «Пора брать» is to buy it. */
const NO_WORK = /^(?:забыть|быть|поставить|напомнить|брать|взять)/;

/**
 * The first infinitive that is real work wins, then a form of buying or ordering («докупи» gives
 * «докупить»), and «купить» is the last resort.
 */
function workSaid(text: string): string {
  const verbs = allMatches(text, INFINITIVE).map(([verb]) => normalizeText(verb));
  const { buys, orders } = text.match(TO_GET)?.groups ?? {};
  const ordered = buys ? `${buys.toLowerCase()}ить` : orders && 'заказать';
  return capitalize(verbs.find((verb) => !NO_WORK.test(verb)) ?? ordered ?? 'купить');
}

/** «Коробку», «2 канистры»: the name as somebody has said it, with how many. */
function objectSaid(name: string, text: string): string {
  // A full stop before a digit stays, which keeps «1.5» one word.
  const words = text.replace(/[,;:!?]|\.(?!\d)/g, ' ').split(/\s+/);
  const isOf = (word: string) => listenTo(word)(name).length > 0;
  const [first, last] = [words.findIndex(isOf), words.findLastIndex(isOf)];
  if (first < 0) return `«${name}»`;
  // `Number` of a missing or ordinary word is NaN, which is not above 1, so only a real number in
  // front is taken along.
  const count = Number(words[first - 1]) > 1 ? 1 : 0;
  const object = words.slice(first - count, last + 1);
  return (says(text, SHE) ? object.map(asObject) : object)
    .join(' ')
    .replace(/^[А-ЯЁ](?=[а-яё])/, (letter) => letter.toLowerCase());
}

/** «Закончилась плёнка», «мука кончается» */
const SHE = russian`\<(?:нужна|(?:за)?конч(?:илась|ается)|заканчивается)\>`;
/**
 * Nominative endings become accusative, «плёнка» to «плёнку»; at least three letters must stand
 * before the ending.
 */
const asObject = (word: string): string =>
  word.replace(/(?<=.{3})(?:ая|яя|а|я)$/, (end) => ({ ая: 'ую', яя: 'юю', а: 'у', я: 'ю' })[end] ?? end);
