import { firstMatch, russian, says } from '../../../core/text/russianPattern.ts';
import { anyMovementWord } from '../../../core/warehouse/movementWords.ts';
import { splitTaskRequest } from '../../../reports/requests/taskRequest.ts';
import { OTHER_PLACES } from '../drafts/eventEdit.ts';
import { withoutQuoted } from './namePattern.ts';

/** Issues, receipts and cash run without a confirmation, so a text that only speaks of an order must not be booked. */

const NEGATION = russian`\<(?:не(?! (?:забудь|забыть|забывай|учитыв|то (?:колич|описан|мест)))|нет|ни|нельзя|никогда|незачем|некому|нечего)\>`;
const CONDITION = russian`\<(?:если|ежели|бы|б(?= [а-яё])|допустим|предположим|представь|как только|после того|в случае|при условии)\>|\S когда\>`;
const DOUBT = russian`\<(?:наверно|наверное|кажется|вроде|возможно|может быть|якобы|примерно)\>`;
const QUESTION = russian`\?|\<(?:ли|разве|неужели|почему|зачем)\>|^(?:а )?(?:кто|что|где|когда|куда|откуда|сколько|кому|чей|как(?:ой|ая|ое|ие|ую)?|можно|правда)\>|\<или (?:хватит|нет|не надо|не нужно|рано|подожд[а-яё]{2,3}|еще есть)\>`;
const REPORTED = russian`\<(?:(?:сказал|говорил|писал|написал|просил|попросил|спросил|велел)[аи]?|говор[ия]т|пиш[еу]т|спрашива[ею]т|например|к примеру|фраз[аеуы])\>`;
const TAKEN_BACK = russian`\<(?:ой|то есть|точнее|а лучше|вернее|хотя|стоп|отмена|отставить|отбой|шучу|шутка|передумал[аи]?|ошиб(?:ся|лась))\>`;

const ORDER_WORD = russian`${anyMovementWord()}|перев[ео]д|внеси|расход|приход|созда|добав|завед|постав|переимен|назови|закрой|купи|надо|нужно|запомни|задач|остаток|баланс|серийн|описан|примечан|положи`;

/** «Надо ли заказывать молоко», «закажем или хватит» */
export const asksWhether = (text: string): boolean => says(text, QUESTION);

/** What follows is stored as it was said: a fact, a note, a reason. */
const FREE_TEXT = [
  russian`^запомни\>`,
  russian`\<(?:примечани|описани|комментари|пометк|причина|потому что)`,
  russian`^спи[сш][^,]{1,200},(?= ?не (?!надо|нужно|спис|сейчас|сегодня|\d))`,
];

const CORRECTS = russian`^(?:исправь|поправь|измени|поменяй)(?:те)?\>`;
/** «Исправь последнюю операцию: не 900, а 5500» */
const NOT_THIS = russian`\<не(?= \d[^,]{0,20},? а \d)`;

/** A negation, a condition, a question, somebody else's words, or an order that is taken back in the same breath. */
export function ordersNothing(text: string): boolean {
  const unquoted = withoutQuoted(text);
  if (says(text, ORDER_WORD) && !says(unquoted, ORDER_WORD)) return true;

  // So may the title of a new task, and the story before it may deny things: «кран не закрывается, создай задачу…».
  const story = splitTaskRequest(unquoted)?.before;
  if (story !== undefined) return [CONDITION, QUESTION, REPORTED].some((sign) => says(story, sign));

  const corrected = says(unquoted, CORRECTS) && firstMatch(unquoted, [NOT_THIS, ...OTHER_PLACES]);
  const order = corrected ? unquoted.replace(corrected[0], '') : unquoted;
  const command = withoutFreeText(order);
  return [NEGATION, CONDITION, DOUBT, QUESTION, REPORTED, TAKEN_BACK].some((sign) => says(command, sign));
}

/** An order up to the word that leads to its note or reason. */
export const withoutFreeText = (order: string): string =>
  FREE_TEXT.reduce((text, opening) => {
    const match = text.match(opening);
    return match ? text.slice(0, (match.index ?? 0) + match[0].length) : text;
  }, order);
