import { BORDER } from '../../../src/assistant/engine/actions/meant/clauses.ts';
import { DELETES } from '../../../src/assistant/engine/actions/meant/deletedTasks.ts';
import { AMOUNT } from '../../../src/core/text/amount.ts';
import { nameStems } from '../../../src/core/text/matchNames.ts';
import { replaceAllMatches, russian, says } from '../../../src/core/text/russianPattern.ts';
import { withoutMarkup } from './textLines.ts';

/** What somebody wants done with a text. */
export interface TextOrder {
  /** Without the name of its record: «Из договора с архивом» speaks of no clause. */
  said: string;
  /** The same up to what is to be written, clause by clause. */
  clauses: readonly string[];
  adds: boolean;
  changes: boolean;
  takes: boolean;
  /** One thing comes in place of another one. */
  swaps: boolean;
  /** The new text stands there word for word, and nothing says that it comes to the old one. */
  dictates: boolean;
  /** In other words: «перепиши», «сократи», «вежливее». */
  rewrites: boolean;
}

export const ADDS = russian`\<(?:добав|допиш|впиш|дополн|припиш|продолж|вставь|внес(?!л)|запиш|появил|еще|также|тоже|теперь и\>)`;
/** «Замена стекла» and «бельё сменили» order nothing. */
export const SWITCH = '(?:за|с|из)мени(?!л)|поменя(?!л)|вместо';
/** «Стирку перенеси на субботу» */
const MOVES = 'пере(?:нес|став|двин)|сдвин';
export const MOVED = russian`\<(?:${MOVES})`;
const CHANGES = russian`\<(?:${SWITCH}|${MOVES}|переимен|теперь\>(?! и\>)|не .{1,40}?,? а )`;
/** «Раф больше не делаем», «меню без рафа» */
const LACKS = russian`\<(?:сними|исключи|без\>|больше не)`;
/** «Поправь график, у нас ещё Юдин» only adds. */
const MENDS = russian`\<(?:исправ|поправ|обнови)`;
const SWAPS = russian`\<(?:${SWITCH}|${MOVES}|не .{1,40}?,? а |.{1,40}?,? а не )`;
export const REWRITES = russian`\<(?:пере(?:(?:за)?пи[сш]|дел|вед|фраз)|заново|сократ|(?:по)?(?:короче|проще|мягче|лучше)|[а-яё]{4,15}ее\>|замени(?:те)? (?:все )?пункты)`;

/** «Рукав на 3 см короче» speaks of the sleeve, and «в траншее» of a place. */
const NO_STYLE = russian`\<(?:на ${AMOUNT} ?[а-яё]{0,10}|во?|на|об?|по|при) [а-яё]{3,15}е\>`;

/** Reads it from a message that speaks of the record of this name. */
export function readOrder(message: string, name: string, texts = ''): TextOrder {
  const said = without(message, name);
  // What follows is to be written, and orders nothing: «добавь пункт: …», «допиши, что …». «Прайс: …» only names it.
  const pieces = said.replace(/«[^»]*»/g, ' ').split(/:\s|,? чтоб?ы? /);
  const order = pieces.find((piece) => /\p{L}/u.test(piece)) ?? '';
  // «Удаление пятен теперь 500» names what stands in the price list.
  const verbs = without(order, texts, IMPERATIVE);
  const adds = says(verbs, ADDS);
  return {
    said,
    clauses: order.split(BORDER),
    adds,
    changes: says(verbs, CHANGES) || (!adds && says(verbs, MENDS)),
    // «Добавь место без электричества» takes nothing out.
    takes: says(verbs, DELETES) || (!adds && says(verbs, LACKS)),
    dictates: !adds && !goesInto(message, name) && /:\s|«[^»]*\p{L}/u.test(said),
    swaps: says(without(said, texts, IMPERATIVE), SWAPS),
    rewrites: says(replaceAllMatches(order, NO_STYLE, ' '), REWRITES),
  };
}

const LOCATIVE = russian`(?:[^и]е|ии|ах|ях)$`;

/** «В правила» something new is written, and «в правилах» something stands. */
function goesInto(message: string, name: string): boolean {
  const words = message.split(/[^\p{L}\d]+/u);
  const named = new Set(nameStems(name).split(' '));
  return words.some(
    (word, at) =>
      /^(?:в|во|к|ко)$/i.test(word) && named.has(nameStems(words[at + 1] ?? '')) && !says(words[at + 1], LOCATIVE),
  );
}

const IMPERATIVE = /(?:[ий]|[^т]ь)(?:те)?$/i;

function without(said: string, texts: string, kept?: RegExp): string {
  const words = new Set(nameStems(withoutMarkup(texts)).split(' '));
  return said.replace(/[\p{L}\d]+/gu, (word) => (words.has(nameStems(word)) && !kept?.test(word) ? '' : word));
}

export const STAYS = russian`\<(?:остав|остан)`;

/** «Раф убери, чай и кофе оставь» without what is to stay */
export function saidToGo(said: string): string {
  let stays = false;
  return said
    .split(/(?=[,;.]\s)/)
    .filter((part) => {
      stays = says(part, STAYS) || (stays && !says(part, DELETES));
      return !stays;
    })
    .join('');
}
