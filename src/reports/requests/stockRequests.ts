import { replaceAllMatches, russian, says } from '../../core/text/russianPattern.ts';
import { UNIT_WORD } from '../../core/text/unitWords.ts';
import { ANY_MONTH } from '../../core/time/monthNames.ts';
import { isBareDateFollowUp } from './dayRequests.ts';
import { isStatementRequest, wantsFileOutput } from './fileRequests.ts';
import { DATIVE, REPORT, SHEET_PARTS } from './requestWords.ts';

const MOVED = russian`ушло|пришло|приход`;
const WHOLE_STOCK = [
  russian`все ресурсы|ресурсы (?:в )?команд`,
  russian`посчита[йе].{0,32}(?:все|ресурс)`,
  russian`что на складе|что есть(?:\s|[?.,!]|$)`,
  russian`список (?:ресурс|учет)|покажи (?:все )?(?:ресурс|склад|учет)|полный (?:список|учет|каталог)`,
  russian`(?:наш|ваш|мои|свои|эти|этим|этих|тем)[а-яё]{0,6} остатк`,
];

/** «что на складе», «все ресурсы»: the whole stock list. */
export const isStockListRequest = (text: unknown): boolean =>
  !says(text, MOVED) && WHOLE_STOCK.some((wording) => says(text, wording));

const MOVEMENT_OR_REPORT = russian`выдач|ушл|пришл|операц|отчет`;
const OPERATIONS = [
  russian`(?:сделай|покажи|дай|скинь) (?:отчет|сводк)`,
  russian`(?:покажи|дай|скинь) (?:выдач|поступлен|уходы|приходы|списан|операц)`,
  russian`что (?:(?:сегодня|вчера|позавчера) )?выда|выдач[аиеы]?(?: (?:сегодня|за\>)|[?.!\s]{0,20}$)|сегодня выдач|сколько (?:сегодня )?выдач`,
  russian`оперативн|текстом|(?:что|сколько) (?:ушл|пришл)`,
  russian`операц\w{0,8} за\>|остатк\w{0,5} и выдач|выдач\w{0,5} и остатк|(?:${REPORT}|сводк).{0,32}\<за\>`,
];
const MOVED_GOODS = russian`ушл|выдач|пришл|поступ|списан|перемещ`;
const WHEN = russian`сегодня|вчера|\<за (?:\d{1,2}(?!\d| \d{3})|день|сутки)`;
/**
 * «сегодня пришло 10 дрелей», «поступил сегодня цемент, 5 мешков», «запиши, что вчера ушло» tell of a movement that is to
 * be recorded; «что пришло 10 марта» asks for them.
 */
const TOLD_MOVEMENT = [
  russian`(?:ушл|пришл|поступ|списан)[а-яё]{0,8} (?:сегодня |вчера )?\d{1,9}(?!\d|[./]\d|-| ?(?:${ANY_MONTH}|числ))`,
  // «за март 2026 г.»
  russian`\d ?(?!г\>)${UNIT_WORD}`,
  russian`\<(?:запиши|внеси|проведи|оприходуй|оформи|зафиксируй|добавь)`,
];
const TO_PREPARE = russian`задач|подготов|на выдачу`;

const MOVES = `(?:спиши|выдай|отправь|перемести|перекинь|прими|оприходуй)(?:те)?|(?:выда|списа|приня|отправи|перемести|забра|взя|привез|верну)л[аи]?|(?:приш|уш)(?:ел|л[аои])|поступил[аои]?`;
const COUNTED_MOVEMENT = russian`\<(?:${MOVES}) (?:сегодня |вчера )?(?:${DATIVE} ){0,2}\d{1,9}(?!\d|[./]\d|-| ?(?:${ANY_MONTH}|числ|дн|недел|месяц|час))`;
const ASKS = russian`\?|^(?:что|кто|кому|сколько|когда|где|куда|как(?:ой|ая|ие)) `;

/** «пришло 20 мешков по накладной», «спиши 2 лампы, разбились при выдаче»: goods move, whatever paper is spoken of. */
export const tellsMovement = (text: unknown): boolean => says(text, COUNTED_MOVEMENT) && !says(text, ASKS);

/** «Забрал два с выдачи» tells where goods lie, «памятка с текстом: …» what to write. */
const NO_REPORT = russian`\<(?:со?|из) (?:[а-яё]{3,9} )?выдачи\>|\<с текстом\>`;
const withoutOthers = (text: unknown): string => replaceAllMatches(String(text ?? ''), NO_REPORT, ' ');

/** What came, went and was issued, answered in the chat as text. */
export function isOperationsReportRequest(request: unknown): boolean {
  const text = withoutOthers(request);
  if (tellsMovement(text)) return false;
  if (wantsFileOutput(text) || isStatementRequest(text)) return false;
  if (isStockListRequest(text) && !says(text, MOVEMENT_OR_REPORT)) return false;
  if (isBareDateFollowUp(text) || OPERATIONS.some((wording) => says(text, wording))) return true;
  return (
    says(text, MOVED_GOODS) &&
    says(text, WHEN) &&
    !says(text, TO_PREPARE) &&
    !TOLD_MOVEMENT.some((wording) => says(text, wording))
  );
}

/** «сколько потратили на обеды», «сколько будет 15 на 7»: no answer lies in the names of goods. */
const NO_GOODS =
  'сто(?:ит|ил)|времен|лет|дней|раз|человек|потрат|заработ|заплатил|покупал|купил|должны?\\>|нужно|будет|весит|задач|документ|[а-яё]{2,20}[аеия]ть\\>';
const STOCK_QUESTIONS = [
  russian`сколько (?:у (?:нас|меня) )?(?!${NO_GOODS})[\w./-]{3,40}`,
  russian`что (?:ушл|пришл|остал)|сколько (?:ушл|пришл)`,
  russian`сколько.{0,40}(?:склад|остал|выдач|уход|приход|поступ)`,
  russian`посчита[йе].{0,24}(?:остат|уход|приход|выдач|поступ)`,
  russian`^(?:а )?(?:сколько (?:сейчас |осталось )?|деньги |(?:как(?:ой|ов) )?(?:баланс |остаток ))(?:на|во?|по) [^\d]{3,60}$`,
  // «остаток корма», but not «остаток верну»
  russian`^(?:а )?(?:какой )?остаток (?!.{0,60}(?:л[аио]?|ть|[рн]у|[еи]м|[уюая]т)[?.!]?$)[а-яё][^\d:=]{2,40}$`,
  russian`^(?:а )?как(?:ой|ов) (?:(?:у нас|у меня|наш|сейчас|общий) ){0,2}(?:бюджет|баланс)\>`,
  russian`остатки\>|выдач[аие]? сегодня|сегодня выдач|(?:^|\s)(?:уходы|приходы|поступления)\>`,
];

/** A question about the stock that the chat answers itself. */
export function isStockQuestion(request: unknown): boolean {
  const text = withoutOthers(request);
  if (isStatementRequest(text) || wantsFileOutput(text)) return false;
  return (
    isOperationsReportRequest(text) ||
    isStockListRequest(text) ||
    STOCK_QUESTIONS.some((wording) => says(text, wording))
  );
}

const ONLY_SHELF = russian`только полк[ауие]? ?[«"]?[\w./-]`;
const SHELF = russian`(?:полк[ауие]|раздел[ае]?) (?! ?${SHEET_PARTS})[«"]?[\w./ -]{2}`;

/** Whether a shelf or section narrows the report. */
export const mentionsShelfFilter = (text: unknown): boolean => says(text, ONLY_SHELF) || says(text, SHELF);
