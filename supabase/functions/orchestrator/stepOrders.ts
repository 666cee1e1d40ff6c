/*
 * Reads from free speech what has to happen to the steps of a task. The speech is cut into parts
 * at punctuation and conjunctions, and each part gets at most one order and the steps that it
 * names. A part without an order of its own can borrow one from its neighbours, so the parts have
 * to stay in the order of speech. The result answers questions about those parts and changes no
 * step itself.
 */
import { DELETES } from '../../../src/assistant/engine/actions/meant/deletedTasks.ts';
import { listenTo } from '../../../src/assistant/engine/actions/meant/heard.ts';
import { INFINITIVE } from '../../../src/assistant/engine/actions/meant/sameWork.ts';
import {
  isDeed,
  leavesOut,
  STEP,
  type SteppedTask,
  stepsAt,
  stepsNamed,
  type TaskStep,
} from '../../../src/assistant/engine/actions/meant/stepsNamed.ts';
import { RENAMES } from '../../../src/assistant/engine/actions/meant/withoutUnsaid.ts';
import { nameStems } from '../../../src/core/text/matchNames.ts';
import { allMatches, replaceAllMatches, russian, says } from '../../../src/core/text/russianPattern.ts';

type Order = 'keeps' | 'takes' | 'changes' | 'adds';

const ORDERS: readonly [Order, RegExp][] = [
  ['keeps', russian`\<(?:остав(?:ь|и)|остан(?:е|у)тся|сохрани|кроме|нужн[аоы]?\>|не (?:удаля|убира|трога))`],
  ['takes', DELETES],
  ['changes', russian`\<(?:помен|смени|измен|исправ|поправ|замен|передел|вместо|обнов|пусть будет)`],
  ['changes', RENAMES],
  ['adds', russian`\<(?:добав|(?:до|при|в)пи[шс]|запиши|внес|дополн|еще\>(?! не\>)|также|тоже)`],
];

interface Found {
  order: Order;
  at: number;
  /** «Убрать» may be an order as well as the work that a new step is about. */
  isWork: boolean;
}

function firstOrder(words: string): Found | undefined {
  const found = ORDERS.flatMap(([order, pattern]) =>
    allMatches(words, pattern).flatMap(({ index: at = 0 }) => {
      const [word = ''] = words.slice(at).match(/[а-яё]+/i) ?? [];
      return isDeed(word) ? [] : { order, at, isWork: says(word, INFINITIVE) };
    }),
  );
  // A plain order beats an infinitive wherever it stands, and otherwise the earliest wins: in «не
  // убирай» the match for keeping starts at 0, before «убирай» at 3.
  const [first] = found.sort((one, other) => Number(one.isWork) - Number(other.isWork) || one.at - other.at);
  return first;
}

export const orderIn = (words: string): Order | undefined => firstOrder(words)?.order;

interface Part {
  words: string;
  order?: Order;
  named: readonly TaskStep[];
}

/**
 * Only looks ahead, so the sign or conjunction opens the next part, and «кроме» is still there to
 * be read as an order to keep. A sign needs a space after it: «1,5» stays whole.
 */
const BORDER = /(?=[,;:.]\s|\s(?:и|а|но|кроме)\s)/;
const IN_QUOTES = /«[^»]*»/g;
/** «Не ремень натянуть, а цепь» */
const NOT_BUT = russian`\<не (?!надо|нуж|убира|удаля|трога)(?<wrong>[^,]{2,40}),? а `;
/** «Мусор выносить не будем, убери его» */
const IT = russian`\<(?:его|ее|их|это)\>`;
/** It goes, and its step stays. */
const TICK = russian`\<(?:галочк|отметк)`;

function partsOf(said: string, task: SteppedTask): Part[] {
  const titled = new Set(nameStems(task.title).split(' '));
  const parts: Part[] = [];
  // A name in quotes is one word here.
  const whole = said.replace(IN_QUOTES, (name) => name.replace(/[^\p{L}\d«»]+/gu, '_'));
  for (const part of replaceAllMatches(whole, NOT_BUT, (_, { wrong }) => ` вместо ${wrong}, `).split(BORDER)) {
    // Quoted names and words of the title are blanked, or a verb in them would pass for an order.
    // Steps are still sought by name in the part as it was.
    const words = part
      .replace(IN_QUOTES, ' ')
      .replace(/[\p{L}\d]+/gu, (word) => (titled.has(nameStems(word)) ? '' : word));
    const found = says(words, TICK) ? undefined : firstOrder(words);
    const placed = stepsAt(words, task.steps ?? []);
    const spoken = placed.length > 0 ? placed : stepsNamed(part.replaceAll('_', ' '), task);
    const last = parts.at(-1);
    const named = spoken.length === 0 && last && says(words, IT) ? last.named : spoken;
    const before = last?.order;
    // «Добавь пункты: убрать снег, снять шары»
    const isText = before === 'adds' && (!found || found.isWork);
    const isLeftOut = named.some((step) => leavesOut(words, step.text));
    const own = found?.order ?? (isLeftOut ? 'takes' : undefined);
    // The order before carries over to the text of a new step, and to a part that merely lists
    // steps: with both as steps, «убери нож, спички» takes the two.
    parts.push({ words, named, order: isText || (!own && onlyNames(words, named)) ? before : own });
  }
  // «Спички, нож убери»
  for (const [at, part] of [...parts.entries()].reverse())
    if (!part.order && onlyNames(part.words, part.named)) part.order = parts[at + 1]?.order;
  return parts;
}

const ALL = russian`\<(?:вс[её]|весь|остальн[а-яё]{2,3})\>`;
const ONLY = russian`\<(?:только|лишь|один|одн[иоу])\>`;
const STEPS = russian`\<(?:пункты|шаги|чек-?лист|список)\>`;

/** Whether a list of steps goes on there, without an order of its own. */
export function onlyNames(words: string, named: readonly TaskStep[]): boolean {
  const heard = listenTo(named.map(({ text }) => text).join(' '));
  const rest = [STEP, ALL, ONLY].reduce((left, usual) => replaceAllMatches(left, usual, ' '), words);
  // Runs of fewer than four letters are not checked, and with no longer one left the answer is
  // true even if no step is named.
  return (rest.match(/[а-яё]{4,}/gi) ?? []).every((word) => heard(word).length > 0);
}

/** What somebody wants done with the steps of a task. */
export interface StepOrders {
  named(order: Order): readonly TaskStep[];
  has(order: Order): boolean;
  /** All go but those that are to stay. */
  takesRest: boolean;
}

/** Reads it part by part: «прожекторы убери, остальное оставь», «добавь пункт убрать снег». */
export function stepOrders(said: string, task: SteppedTask): StepOrders {
  const parts = partsOf(said, task);
  const isOfSteps = parts.some(({ words, named }) => named.length > 0 || says(words, STEP));
  // «Оставь только нож» takes the rest, «оставь нож» doesn't. An order to take counts only where
  // its part names no step, since a named one limits it.
  const takesRest = ({ order, words, named }: Part) =>
    order === 'keeps'
      ? says(words, ONLY)
      : order === 'takes' && named.length === 0 && [ALL, STEPS].some((all) => says(words, all));
  return {
    named: (order) => parts.flatMap((part) => (part.order === order ? part.named : [])),
    has: (order) => parts.some((part) => part.order === order),
    takesRest: isOfSteps && parts.some(takesRest),
  };
}
