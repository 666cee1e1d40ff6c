/*
 * Sorts requests for papers and files into kinds: a document to be made, a warehouse paper, the
 * full stock sheet, stock balances, a financial report. Inside a check the first return decides,
 * so the order of the lines is part of the rule. The stock checks build on one another: balances
 * ask for warehouse papers and full sheets, and both of these fall back on isDocumentRequest. The
 * financial check uses none of those four.
 */
import { normalizeText } from '../../core/text/normalizeText.ts';
import { allMatches, replaceAllMatches, russian, says } from '../../core/text/russianPattern.ts';
import { movementsAsked } from '../../core/warehouse/movementWords.ts';
import { isShiftHandoverRequest, isStatementRequest, wantsFileOutput } from './fileRequests.ts';
import { parseIncludeTokens, parseSubjectFilter } from './filterWords.ts';
import { tellsMovement } from './movementRequests.ts';
import { ANY_GOODS, EXCEL, MONEY_ORDER, PDF, REPORT, SEND_PICTURE_PATTERN } from './requestWords.ts';
import { isAddColumnRequest, isPdfRequest } from './sheetEditRequests.ts';
import {
  isOperationsReportRequest,
  isStockListRequest,
  isStockQuestion,
  mentionsShelfFilter,
} from './stockRequests.ts';
import { isTaskCreationRequest } from './taskRequest.ts';

const READING = russian`прочитай|прочти|что в|какие раздел|что там|разбери`;
const READABLE = russian`документ|сводк|файл|${PDF}`;
const WRITING = russian`сделай|создай|выгруз|сформируй|сгенерируй|подготов|составь`;
const MAKING_VERB = russian`сделай|сделать|подготов|составь|оформи|выгрузи|сформируй|сгенерируй|напиши|создай|скачай`;
const DOCUMENT_NOUN = russian`документ|\<акт\>|заявк|протокол|смет|накладн|бланк|письм|letter`;
const SHEET_OF_STOCK = russian`лист за`;
const STOCK_OR_SHIFT = russian`остатк|склад|смен`;
const SEND_FILE = russian`(?:скинь|пришли|дай|отправь).{0,28}(?:пдф|pdf|xls|${EXCEL}|выписк|файл)`;
const REPORT_KIND = russian`отчет|сводк|аналитик`;

/** A document is to be made: an act, a letter, a statement, a stock file. */
export function isDocumentRequest(text: unknown): boolean {
  if (says(text, READING) && says(text, READABLE) && !says(text, WRITING)) return false;
  // Noun and verb together settle it at once, as in «составь акт». Further down either one is
  // enough, but only when a file is wanted.
  const names = says(text, DOCUMENT_NOUN);
  const makes = says(text, MAKING_VERB);
  if (names && makes) return true;

  const wantsFile = wantsFileOutput(text);
  // «приходы и расходы за неделю» is an operations report with no file wanted, so it is no
  // document. A stock question is turned away here even when it asks for a file.
  if ((isOperationsReportRequest(text) && !wantsFile) || isStockQuestion(text)) return false;
  if (isStatementRequest(text)) return true;
  if (isAddColumnRequest(text)) return false;
  if (says(text, SHEET_OF_STOCK) || (says(text, /документ/i) && says(text, STOCK_OR_SHIFT))) return true;
  // Has to stand before SEND_FILE, which also matches «пдф» and would turn such a request into a
  // document.
  if (isPdfRequest(text)) return false;
  if (says(text, SEND_FILE) && !says(text, SEND_PICTURE_PATTERN)) return true;
  if (makes && says(text, REPORT_KIND) && !wantsFile) return false;
  return wantsFile && (names || makes);
}

/** «оприходуй цемент по накладной 125» brings a waybill and asks for none. */
const BY_WAYBILL = russian`\<(?:по|со?|из|без) накладн`;
const WAREHOUSE_PAPER = russian`накладн|инвентаризац|ведомост`;
const STOCK = russian`склад|остат|позиц|ресурс`;
/**
 * «Каталог» counts as stock only in this list, which is consulted once a file is known to be
 * wanted.
 */
const STOCK_FILE = russian`склад|остат|позиц|ресурс|каталог`;
const STOCK_DOCUMENT = russian`склад|остат|позиц|накладн|инвентариз|${PDF}`;

/** A waybill, an inventory list, a statement or a file of the stock. */
export function isWarehouseDocumentRequest(text: unknown): boolean {
  const wantsFile = wantsFileOutput(text);
  if (isStatementRequest(text) || isTaskCreationRequest(text)) return false;
  if (tellsMovement(text)) return false;
  if (isOperationsReportRequest(text) && !wantsFile) return false;
  // The phrases of BY_WAYBILL are cut out before the search: «приход по накладной 77» keeps no
  // «накладн», while «сделай накладную» does.
  if (says(replaceAllMatches(String(text ?? ''), BY_WAYBILL), WAREHOUSE_PAPER)) return true;
  if (says(text, /смет/i) && says(text, STOCK)) return true;
  if (wantsFile && says(text, STOCK_FILE)) return true;
  return isDocumentRequest(text) && says(text, STOCK_DOCUMENT);
}

const WHOLE_SHEET = russian`остатк|все (?:ресурс|позиц)|полн\w{0,6} (?:учет|список|выписк|каталог)|выписк\w{0,5} за смен|\<за смен`;
const DOCUMENT_WORD = russian`${PDF}|xls|${EXCEL}|выписк|сводк|накладн|документ`;
const OUR_FILE = russian`(?:наш|ваш|мой|свои)[а-яё]{0,6} (?:пдф|pdf|файл|выписк|остат|документ)`;

/** The full stock as a file, narrowed by no shelf and no subject. */
export function isFullStockSheetRequest(text: unknown): boolean {
  // «остатки муки файлом» has the subject «муки», so it is a warehouse paper but not the full
  // sheet.
  if (mentionsShelfFilter(text) || parseSubjectFilter(text)) return false;
  if (isShiftHandoverRequest(text) || isStockListRequest(text)) return true;
  if (!says(text, WHOLE_SHEET) && !says(text, OUR_FILE)) return false;
  // «остатки» alone passes the line above and fails here, as it names no paper. «остатки по складу
  // в пдф» passes both.
  return says(text, DOCUMENT_WORD) || isDocumentRequest(text) || isWarehouseDocumentRequest(text);
}

export function isStockBalancesRequest(text: unknown): boolean {
  // Comes first because the kinds overlap: «выгрузи остатки и движения без муки» is a full sheet
  // and a period report at once, and the statement wins.
  if (isStatementRequest(text)) return false;
  return isWarehouseDocumentRequest(text) || isFullStockSheetRequest(text) || isStockListRequest(text);
}

const FINANCE_REPORT_NAMES = [
  russian`p&l|ддс|cash ?flow|кэшфлоу|кэш ?фло`,
  russian`финансовый (?:отчет|баланс|результат)|структура расходов|движение денег`,
  russian`\<отчет (?:по|о) (?:финанс|касс|доход|расход(?!ник)|деньг)`,
];
/**
 * The (?!ник) keeps «расходники», which are goods, from counting as money.
 */
const MONEY = russian`финанс|доход|расход(?!ник)|касс|прибыл|сальдо`;
const REPORT_OR_FILE = russian`${REPORT}|сводк|выписк|ведомост|${PDF}|${EXCEL}|xlsx|файл|документ`;

const BOOKS_MONEY = russian`${MONEY_ORDER}`;

const OF_MONEY = russian`\<(?:баланс[а-яё]{0,2} (?:счет|ден)|финанс|ден(?:ьг|ег)|доход|расход(?!ник|н)|прибыл|(?:по)?трат|выручк|сальдо)[а-яё]{0,5}`;
const NOT_ONLY_MONEY = russian`\<(?:${ANY_GOODS}|склад|оста[тл]|только|без|кроме|убери)`;

/** «Доходы» and «расходы» of «доходы и расходы за месяц в excel» */
export const moneyNamed = (text: string): string[] =>
  allMatches(normalizeText(text), OF_MONEY).map(([word]) => word.trim());

/** «Деньги за неделю в pdf», but not «расход сена за неделю в pdf» */
function wantsFileOfMoney(text: string): boolean {
  // When this is true no money words are collected, and some() on the empty list below gives
  // false.
  const isOther = !wantsFileOutput(text) || [NOT_ONLY_MONEY, BOOKS_MONEY].some((other) => says(text, other));
  const named = isOther ? [] : moneyNamed(text);
  const rest = replaceAllMatches(text, OF_MONEY, ' ');
  // Looks at what remains once the money words are gone: a movement or an item name there means
  // that goods are spoken of.
  const isOfGoods = movementsAsked(rest).length + parseIncludeTokens(rest).length > 0;
  // «Расход» can also mean goods given out. In «расход сена за неделю в pdf» the word «сена»
  // remains, so «расход» does not count. A word such as «доход» counts even beside goods.
  return named.some((word) => !isOfGoods || !word.startsWith('расход'));
}

/** The financial report is called by one of its names, or nothing but money is asked for: that leaves no doubt. */
export const namesFinanceReport = (text: unknown): boolean =>
  FINANCE_REPORT_NAMES.some((name) => says(text, name)) || wantsFileOfMoney(String(text ?? ''));

const LEFT_OUT = russian`\<(?:без|кроме) [а-яё]{2,20}`;

/**
 * Without a plain name it takes a money word, a report or file word, and no order that books
 * money. «сводка без расходов» loses its only money word together with «без» and fails.
 */
export const isFinanceReportRequest = (text: unknown): boolean =>
  namesFinanceReport(text) ||
  (says(replaceAllMatches(String(text ?? ''), LEFT_OUT, ' '), MONEY) &&
    says(text, REPORT_OR_FILE) &&
    !says(text, BOOKS_MONEY));
