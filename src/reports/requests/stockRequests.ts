import { normalizeText } from '../../core/text/normalizeText.ts';
import { replaceAllMatches, russian, says } from '../../core/text/russianPattern.ts';
import { UNIT_WORD } from '../../core/text/unitWords.ts';
import { ANY_MONTH } from '../../core/time/monthNames.ts';
import { movementWords } from '../../core/warehouse/movementWords.ts';
import { isOnlyPeriod, withoutPeriod } from '../period/spokenPeriods.ts';
import { isBareDateFollowUp } from './dayRequests.ts';
import { isStatementRequest, wantsFileOutput } from './fileRequests.ts';
import { tellsMovement } from './movementRequests.ts';
import { MOVEMENTS, PART_WORDS, REPORT, SHEET_PARTS } from './requestWords.ts';

const MOVED = russian`\<${MOVEMENTS}`;
const WHOLE_STOCK = [
  russian`все ресурсы|ресурсы (?:в )?команд`,
  russian`посчита[йе].{0,32}(?:все|ресурс)`,
  russian`что на (?:складе|полке)|что есть(?:\s|[?.,!]|$)`,
  russian`список (?:ресурс|учет)|покажи (?:все )?(?:ресурс|склад|учет)|полный (?:список|учет|каталог)`,
  russian`(?:список|покажи(?: все)?|какие) товар(?:ов|ы)(?: (?:есть |лежат )?(?:на|во?|со?|полк|раздел|склад)|[.?!]?$)`,
  russian`(?:наш|ваш|мои|свои|эти|этим|этих|тем)[а-яё]{0,6} остатк`,
];

/** «что на складе», «все ресурсы»: the whole stock list. */
export const isStockListRequest = (text: unknown): boolean =>
  !says(text, MOVED) && WHOLE_STOCK.some((wording) => says(text, wording));

/** «Выдачу», «приходы» */
const CALLED = movementWords(['cases']);
const MOVED_WORD = `(?:${CALLED}|(?:расход(?!ник)|продаж)[а-яё]{0,3}\\>)`;
const CALLED_SO = russian`\<(?:${CALLED}|${PART_WORDS.in}|${PART_WORDS.out})`;
const OPERATION_OR_REPORT = russian`операц|отчет`;
const OPERATIONS = [
  russian`(?:сделай|покажи|дай|скинь|пришли) (?:мне |нам )?(?:отчет|сводк)`,
  russian`(?:покажи|дай|скинь|пришли) (?:мне |нам )?(?:мои )?(?:операц|движени|${MOVED_WORD})`,
  // «что Пётр вчера забрал»
  russian`\<что (?:[а-яё]{1,20} ){0,2}${MOVEMENTS}|(?:сегодня|сколько) ${CALLED}`,
  russian`оперативн|текстом|\<сколько ${MOVEMENTS}`,
  russian`(?:операц|движени)\w{0,8} за\>|остатк\w{0,5} и ${CALLED}|\<${CALLED} и остатк|(?:${REPORT}|сводк).{0,32}\<за\>`,
];
const WHEN = russian`сегодня|вчера|\<за (?:\d{1,2}(?!\d| \d{3})|день|сутки)`;
/**
 * «сегодня пришло 10 дрелей», «поступил сегодня цемент, 5 мешков», «запиши, что вчера ушло» tell of a movement that is to
 * be recorded; «что пришло 10 марта» asks for them.
 */
const TOLD_MOVEMENT = [
  // «за март 2026 г.»
  russian`\d ?(?!г\>)${UNIT_WORD}`,
  russian`\<(?:запиши|внеси|проведи|оприходуй|оформи|зафиксируй|добавь)`,
];
const TO_PREPARE = russian`задач|подготов|на выдачу`;

/** «Забрал два с выдачи» tells where goods lie, «памятка с текстом: …» what to write. */
const NO_REPORT = russian`\<(?:со?|из) (?:[а-яё]{3,9} )?выдачи\>|\<с текстом\>`;
const withoutOthers = (text: unknown): string => replaceAllMatches(String(text ?? ''), NO_REPORT, ' ');

const REPORT_FIRST = russian`^ ?(?:мои )?(?:отчет|сводка|${MOVED_WORD}(?: и ${MOVED_WORD})?)(?= |[.?!]?$)(?! \d{1,9}$)`;

/** «Расход кассы за неделю», «приход сена вчера» */
const MOVEMENTS_OF = russian`^ ?${MOVED_WORD}(?: и ${MOVED_WORD})?(?: (?:по|на|для|от|из|со?|во?|у))?(?: [а-яё]{3,20}){1,2} ?[.?!]?$`;

/** «отчёт с 1 по 15 декабря», «списания за неделю», but not «отчёт сдать до пятницы» */
const isReportOnPeriod = (text: string): boolean =>
  (says(text, REPORT_FIRST) && isOnlyPeriod(text.replace(REPORT_FIRST, ''))) ||
  (withoutPeriod(text) !== normalizeText(text) && says(withoutPeriod(text), MOVEMENTS_OF));

/** What came, went and was issued, answered in the chat as text. */
export function isOperationsReportRequest(request: unknown): boolean {
  const text = withoutOthers(request);
  if (tellsMovement(text)) return false;
  if (wantsFileOutput(text) || isStatementRequest(text)) return false;
  if (isStockListRequest(text) && !says(text, OPERATION_OR_REPORT)) return false;
  if (isBareDateFollowUp(text) || isReportOnPeriod(text) || OPERATIONS.some((wording) => says(text, wording)))
    return true;
  return (
    says(text, CALLED_SO) &&
    says(text, WHEN) &&
    !says(text, TO_PREPARE) &&
    !TOLD_MOVEMENT.some((wording) => says(text, wording))
  );
}

/** «сколько потратили на обеды», «сколько будет 15 на 7»: no answer lies in the names of goods. */
const NO_GOODS =
  'сто(?:ит|ил)|времен|лет|дней|раз|человек|потрат|заработ|(?:за|о)платил|перевел|покупал|купил|должны?\\>|нужно|будет|весит|(?:[а-яё]{2,20}ых )?(?:задач|дел\\>)|документ|[а-яё]{2,20}[аеия]ть\\>';
const STOCK_QUESTIONS = [
  russian`\<сколько (?:у (?:нас|меня) )?(?!(?:сейчас )?(?:${NO_GOODS}))[\w./-]{3,40}`,
  russian`что остал`,
  russian`сколько (?:(?:я|мы|мне|нам) )?долж(?:ен|н[аы])\>(?! [а-яё]{2,20}ть\>)`,
  russian`\<сколько.{0,40}(?:склад|остал|\<${MOVEMENTS})`,
  russian`посчита[йе].{0,24}(?:остат|\<${MOVEMENTS})`,
  russian`^(?:а )?(?:сколько (?:сейчас |осталось )?|деньги |(?:как(?:ой|ов) )?(?:баланс |остаток ))(?:на|во?|по) [^\d]{3,60}(?: \d{1,2})?$`,
  // «остаток корма на 1 декабря», but not «остаток верну»
  russian`^(?:а )?(?:какой )?остаток (?!.{0,60}(?:л[аио]?|ть|[рн]у|[еи]м|[уюая]т)[?.!]?$)[а-яё][^\d:=]{2,40}(?: на \d{1,2}(?:\.\d\d(?:\.\d{2,4})?| ${ANY_MONTH}[а-яё]{0,3}(?: \d{4})?))?$`,
  russian`^(?:а )?как(?:ой|ов) (?:(?:у нас|у меня|наш|сейчас|общий) ){0,2}(?:бюджет|баланс)\>`,
  russian`остатки\>|(?:^|\s)(?:уходы|приходы|поступления)\>`,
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
