import { russian, says } from '../../../core/text/russianPattern.ts';
import { splitTaskRequest } from '../../../reports/requests/taskRequest.ts';
import { withoutQuoted } from './namePattern.ts';

/** Issues, receipts and cash run without a confirmation, so a text that only speaks of an order must not be booked. */

const NEGATION = russian`\<(?:не(?! (?:забудь|забыть|забывай|учитыв|то (?:колич|описан|мест)))|нет|ни|нельзя|никогда|незачем|некому|нечего)\>`;
const CONDITION = russian`\<(?:если|ежели|бы|б(?= [а-яё])|допустим|предположим|представь|как только|после того|в случае|при условии)\>|\S когда\>`;
const DOUBT = russian`\<(?:наверно|наверное|кажется|вроде|возможно|может быть|якобы|примерно)\>`;
const QUESTION = russian`\?|\<(?:ли|разве|неужели|почему|зачем)\>|^(?:а )?(?:кто|что|где|когда|куда|откуда|сколько|кому|чей|как(?:ой|ая|ое|ие|ую)?|можно|правда)\>`;
const REPORTED = russian`\<(?:(?:сказал|говорил|писал|написал|просил|попросил|спросил|велел)[аи]?|говор[ия]т|пиш[еу]т|спрашива[ею]т|например|к примеру|фраз[аеуы])\>`;
const TAKEN_BACK = russian`\<(?:ой|то есть|точнее|а лучше|вернее|хотя|стоп|отмена|отставить|отбой|шучу|шутка|передумал[аи]?|ошиб(?:ся|лась))\>`;

const ORDER_WORD = russian`выда|спи[сш]|пришл|поступ|приня|отправ|перемест|переки|перев[ео]д|внеси|расход|приход|созда|добав|завед|постав|переимен|назови|закрой|купи|надо|нужно|запомни|задач|остаток|баланс|серийн|описан|примечан|положи`;

/** What follows is stored as it was said: a fact, a note, a reason. */
const FREE_TEXT = [
  russian`^запомни\>`,
  russian`\<(?:примечани|описани|комментари|пометк|причина|потому что)`,
  russian`^спи[сш][^,]{1,200},(?= ?не (?!надо|нужно|спис|сейчас|сегодня|\d))`,
];

/** A negation, a condition, a question, somebody else's words, or an order that is taken back in the same breath. */
export function ordersNothing(text: string): boolean {
  const unquoted = withoutQuoted(text);
  if (says(text, ORDER_WORD) && !says(unquoted, ORDER_WORD)) return true;

  // So may the title of a new task, and the story before it may deny things: «кран не закрывается, создай задачу…».
  const story = splitTaskRequest(unquoted)?.before;
  if (story !== undefined) return [CONDITION, QUESTION, REPORTED].some((sign) => says(story, sign));

  const command = FREE_TEXT.reduce(withoutFreeText, unquoted);
  return [NEGATION, CONDITION, DOUBT, QUESTION, REPORTED, TAKEN_BACK].some((sign) => says(command, sign));
}

function withoutFreeText(text: string, opening: RegExp): string {
  const match = text.match(opening);
  return match ? text.slice(0, (match.index ?? 0) + match[0].length) : text;
}
