import { BORDER } from '../../../src/assistant/engine/actions/meant/clauses.ts';
import { DELETES } from '../../../src/assistant/engine/actions/meant/deletedTasks.ts';
import { listenTo } from '../../../src/assistant/engine/actions/meant/heard.ts';
import { AMOUNT } from '../../../src/core/text/amount.ts';
import { nameStems } from '../../../src/core/text/matchNames.ts';
import { replaceAllMatches, russian, says } from '../../../src/core/text/russianPattern.ts';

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
  /** In other words: «перепиши», «сократи», «вежливее». */
  rewrites: boolean;
}

const ADDS = russian`\<(?:добав|допиш|впиш|дополн|припиш|продолж|еще|также|тоже|теперь и\>)`;
/** «Замена стекла» and «бельё сменили» order nothing. */
const SWITCH = '(?:за|с|из)мени(?!л)|поменя(?!л)|вместо';
const CHANGES = russian`\<(?:${SWITCH}|переимен|теперь\>(?! и\>)|не .{1,40}?,? а )`;
/** «Поправь график, у нас ещё Юдин» only adds. */
const MENDS = russian`\<(?:исправ|поправ|обнови)`;
const SWAPS = russian`\<(?:${SWITCH}|не .{1,40}?,? а |.{1,40}?,? а не )`;
const REWRITES = russian`\<(?:пере(?:пи[сш]|дел|вед|став|фраз)|заново|сократ|(?:по)?(?:короче|проще|мягче|лучше)|[а-яё]{4,15}ее\>|замени(?:те)? (?:все )?пункты)`;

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
    takes: says(verbs, DELETES),
    swaps: says(without(said, texts, IMPERATIVE), SWAPS),
    rewrites: says(replaceAllMatches(order, NO_STYLE, ' '), REWRITES),
  };
}

const IMPERATIVE = /[ийь](?:те)?$/i;

function without(said: string, texts: string, kept?: RegExp): string {
  const words = new Set(nameStems(texts.replace(/<[^<>]*>/g, ' ')).split(' '));
  return said.replace(/[\p{L}\d]+/gu, (word) => (words.has(nameStems(word)) && !kept?.test(word) ? '' : word));
}

const STAYS = russian`\<(?:остав|остан)`;
const ONLY = russian`\<(?:только|лишь|один|одн[ауо])\>`;
const REST = russian`\<(?:остальн|прочее|прочие)`;
const KEPT = russian`\<(?:не (?:удаля|убира|стира|трога|меня)|[а-яё]{3,12}ть не (?:надо|нужно)\>)`;

const LINE = '(?:строк|строч|фраз|предложени|слов)';
const TEXT = '(?:описание|текст|содержание)';
/** «Весь текст», «целиком», «одной строкой», but no «всю строку» */
const WHOLE = russian`\<(?:весь (?!пункт|абзац|раздел)|всю (?!${LINE}|част)|целиком|полностью|заново|с нуля|(?:одн(?:ой|им)|на одн[уо]) ${LINE})`;
/** «Сотри всё», «всё описание», but no «все цены» */
const EVERYTHING = russian`\<все(?:го)?\>(?!-| (?:же|равно|таки|еще|что|про|об?)\>)[^а-яё]{0,9}(?:$|[а-яё]{1,3}\>|${TEXT}|[а-яё]{3,12}и(?:те)?\>)`;
const MAKES_ROOM = russian`\<(?:${SWITCH}|(?:по|с|из)мен[ия]л(?:ся|ась|ось)|обнови|зачерк|напиши|нов(?:ый|ая|ое)\>|друг(?:ой|ая|ое)\>|так(?:ой|ая|ое)\>|неверн)`;

const REPLACES = '(?:замени|смени|перепиши|сотри|удали|убери|выкинь|очисти)(?:те)?';
/** «Описание замени на …», «новое описание», «вместо старого» */
const ITSELF = russian`\<(?:${REPLACES} (?:стар[а-яё]{2} )?${TEXT}|${TEXT} .{0,40}?(?:${REPLACES}|поменяй(?:те)? на)|${TEXT} теперь\>[^а-яё]{0,9}$|буд(?:ет|ут) (?:только|лишь|одн[аои])[^а-яё]{0,9}$|нов(?:ый|ое) ${TEXT}|вместо (?:него|нее|них|этого|стар|прежн|текст|описани|содержани))`;
/** Beside the name of the record: «Правила сотри и напиши …», «правила теперь такие: …» */
const ALONE = russian`^[\s,.]{0,9}(?:и )?(?:${REPLACES}(?: на)?|(?:больше )?не нуж(?:е)?н[аоы]?|теперь так(?:ой|ая|ое|ие))[\s,.]{0,9}$`;

/** Whether all that stands there makes room for the new text. */
export function replacesAll({ clauses }: TextOrder, old: string): boolean {
  const names = (words: string) => listenTo(words)(old.replace(/<[^<>]*>/g, ' ')).length > 0;
  const order = clauses.filter((clause) => !says(clause, KEPT));
  return order.some((clause) => {
    const isLeft = (says(clause, STAYS) && says(clause, ONLY)) || (says(clause, REST) && says(clause, DELETES));
    const isAll = [WHOLE, EVERYTHING].some((all) => says(clause, all));
    const makesRoom = [MAKES_ROOM, DELETES, REWRITES].some((verb) => says(clause, verb));
    if (isLeft || (isAll && makesRoom && !says(clause, ADDS) && !names(clause))) return true;
    return [ITSELF, ALONE].some((itself) => says(clause, itself)) && !names(clauses.join(' '));
  });
}
