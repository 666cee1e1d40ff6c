import { AMOUNT, amountPattern } from '../../../../core/text/amount.ts';
import { numeralsToDigits } from '../../../../core/text/numerals.ts';
import { replaceAllMatches, russian, says } from '../../../../core/text/russianPattern.ts';

/** The call that records a movement of goods or money. */
export const MOVE = 'CREATE_INVENTORY_EVENT_DRAFT';

export type Direction = 'received' | 'issued' | 'written_off';

const VERBS: [Direction, RegExp][] = [
  [
    'received',
    russian`\<(?:при|за|под|до)вез(?![её][тм]|ут?\>|ти)[а-яё]{0,4}\>|\<поступ(?:и|ле)|\<при(?:нес|ехал|шл[оаи]\>|был|шел|нял[аи]?\>|возил)|\<(?:за|до|вы)?купил[аи]?\>|\<доставили|\<получили|\<приход\>|\<нам (?:от|пере)дал|\<(?:от|пере)дал[аи]? нам\>`,
  ],
  [
    'written_off',
    russian`\<спи(?:са|сыва|ши)|\<(?:по)?рва(?:л|н)|\<порвал|\<(?:раз|по|пере)би(?:л|т)|\<испорти|\<вы(?:броси|броше|кину)|\<завя|\<треснул|\<протух|\<скис|\<лопну|\<сгни|\<просроч|\<пропал`,
  ],
  [
    'issued',
    russian`\<(?:из)?расходова|\<потрати|\<использова|\<истрати|\<уш(?:л[оаи]|ел)\>|\<выда(?:ва)?(?:л|й|н|ть)|\<(?:от|раз)да(?:ва)?(?:л|й)|\<(?:за|раз)?б(?:и)?ра(?:л|ть)|\<взял|\<отгруз|\<у(?:вез|нес)(?:л[аи])?\>|\<утащил|\<уехал[ои]\>|\<прода(?:л[аи]?|н[аоы]?)\>|\<съел`,
  ],
];
const COUNTED = russian`\<стало (?!меньше|больше)|\<(?:пере|под|по|со)?счита(?:л|н)|\<насчитал[аи]?\>(?! еще)|\<пере(?:ве(?:си|ша)|мери)л|\<инвентариз|\<(?:оста|оказа)(?:л[аои]с[ья]|лся|ется)\>(?! у (?!нас|меня))|\<по факту\>|\<на самом деле\>`;
/** «Взвесили, там полтора кило»: what was only measured may have moved then. */
const MEASURED = russian`\<(?:взве(?:си|ша)|(?:из|за|об|по)мери)л|\<там (?:всего )?${AMOUNT}`;
const ORDERED = russian`\<(?:пере|под|по)?счита|\<оста(?:л|т)|\<теперь\>|\<стало\>|\<всего\>|\<исправь|\<поправь|\<измени|\<поставь`;

/** «Ещё 6200 насчитали» */
const ADDED = russian`\<еще ${AMOUNT}`;

/** Somebody says that a number is what there is. */
export const isRecounted = (text: string): boolean =>
  (says(text, COUNTED) && !says(numeralsToDigits(text), ADDED)) ||
  (says(numeralsToDigits(text), MEASURED) && saidDirections(text).length === 0);

/** The number is what there is, or shall be in the books, and nothing has moved. */
export const isCounted = (text: string): boolean => isRecounted(text) || says(text, ORDERED);

/**
 * Which way goods have gone by the user's own words; null when they tell of no movement. «Спиши остаток» counts nothing,
 * though it leaves 0.
 */
export function spokenDirection(text: string, left?: number): Direction | null {
  if (isCounted(text) && left !== 0) return null;
  return VERBS.find(([, verb]) => says(text, verb))?.[0] ?? null;
}

/** «Вернули»: to us, or to the supplier. */
export const RETURNED = russian`\<(?:воз)?верну`;

/** All ways that the user's words tell of. */
export const saidDirections = (text: string): Direction[] =>
  says(text, RETURNED) ? [] : VERBS.filter(([, verb]) => says(text, verb)).map(([direction]) => direction);

const SPOKE = '(?:напомни|сказа|говори|проси|спроси|спрашива|обеща|хоте|дума)л[аи]?\\>';
const HAPPENED = russian`\<(?!${SPOKE})(?:[а-яё]{3,20}л[аио]?(?:с[ья])?|дал[аи]?|[а-яё]{2,9}(?:вез|нес|пек|мог))\>`;

/** Somebody has done something, or something has happened, whatever it was. «Напомнила» and «хотели» tell of no deed. */
export const tellsOfDeed = (text: string): boolean => saidDirections(text).length > 0 || says(text, HAPPENED);

/** Where something is and always was, or is only written down: «стоит», «лежала», «теперь», «записана». */
export const STAYS = russian`^(?:леж(?:[иа]т|ал)|сто(?:[ия]т|ял)|вис(?:[ия]т|ел)|хран(?:[ия]т|ил)|наход(?:[ия]т|ил)|жив[еу]т|был[аио]?$|теперь|сейчас|уже|пока|снова|опять|всегда|обычно|там$|тут$|держ|запис|числ|(?:ис|по)прав|перепута|ошиб)`;

/** «Стремянки записаны в офис, а лежат в боксе»: nobody has carried them. */
export function onlyStays(text: string): boolean {
  const words = text.split(/[^а-яё]+/i);
  return words.some((word) => says(word, STAYS)) && !words.some((word) => tellsOfDeed(word) && !says(word, STAYS));
}

const DENIED = russian`\<не [а-яё]{3,20}`;

/** «Раскладушки никто не брал»: the only movement that the words name has not happened. */
export const isDenied = (text: string): boolean =>
  saidDirections(text).length > 0 && !tellsOfDeed(replaceAllMatches(text, DENIED, ' '));

const LEFT = russian`\<(?:оста(?:л[аои]с[ья]|лся|ется)|стало|теперь|было|(?:до)?заказ(?:ал|ыва)[а-яё]{1,3}|ждали|обещали|просил[аи]?)(?: [а-яё]{1,20})? ${AMOUNT}|\<${amountPattern('rest')}(?: [а-яё]{1,20})? оста(?:л[аои]с[ья]|лся|ется)\>`;

/** «Использовали 100, осталось 750», «приехало 5, хотя заказывали 6»: what is there or was ordered has not moved. */
export const withoutBalances = (text: string): string => replaceAllMatches(numeralsToDigits(text), LEFT, ' ');

const TAKEN = russian`\<(?:за)?бра(?:л|ть)|\<взял`;

/** «Забрали 20 мешков»: from our store, or from the supplier's. */
export const isLooselyTaken = (text: string): boolean => says(text, TAKEN);

/** «Взяла 4 рулона»: whoever is speaking has them. */
export const hasTakenOneself = (text: string): boolean => says(text, russian`^(?:я )?(?:взял|забрал)а?\>`);

/** How many have moved when an edit would set the quantity from `before` to `after`; null when the numbers that were said don't tell. */
export function spokenChange(said: readonly number[], before: number, after: number): number | null {
  const difference = Math.abs(after - before);
  if (difference > 0 && said.includes(difference)) return difference;
  return after > 0 && said.includes(after) ? after : null;
}
