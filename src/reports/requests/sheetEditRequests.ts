import { russian, says } from '../../core/text/russianPattern.ts';
import { mentionsSpecificDay } from './dayRequests.ts';
import { isStatementRequest } from './fileRequests.ts';
import { EXCEL, PAGE, PDF } from './requestWords.ts';
import { tellsMovement } from './stockRequests.ts';

const ADD_COLUMN = russian`(?:добавь|припиши|вставь) колонк`;

/** A column is to be added to the last sheet. */
export const isAddColumnRequest = (text: unknown): boolean => says(text, ADD_COLUMN);

const AS_PDF = russian`(?:сделай|сделать|сохрани|сгенерируй|сформируй) ?(?:пдф|pdf)|сохрани в ?(?:пдф|pdf)|${PAGE}`;
const NAMED_SHEET = russian`лист|сводк|выписк|аналитик`;

/** The last sheet is wanted as PDF. */
export function isPdfRequest(text: unknown): boolean {
  if (isStatementRequest(text)) return false;
  if (mentionsSpecificDay(text) && says(text, NAMED_SHEET)) return false;
  return says(text, AS_PDF);
}

const OWN_ACCOUNT = russian`отдельн\w{0,5} счет|выдел\w{0,6} в счет|сдела[йе]\w{0,5} счетом`;
const ANALYTICS_SCREEN = russian`(?:вид|отображен|настрой|конструктор|экране)\S{0,12}.{0,24}аналитик|аналитик\S{0,12}.{0,24}(?:вид|отображен|настрой|конструктор)`;
const SHEET_DETAIL = russian`${PDF}|${EXCEL}|xlsx|колонк|пришл|ушл|остал|сводк|выписк|лист`;
const EDIT = russian`добавь|убери|верни|поменяй|измени|пересобери|расшир|переделай|обнови|скрой|настрой|покажи только|только (?:полк|раздел|ушло|пришл|остал)|сделай так|как должно|без\s|с бюджет|на сводк`;
const SHEET_PART = russian`раздел|полк|колонк|бюджет|пришл|ушл|остал|таблиц|пдф|pdf|xlsx|${EXCEL}|сводк|лист|выписк|счет`;
const ONLY_OR_WITHOUT = russian`(?:только|убери|без|кроме|верни) [«"]?[\w./-]{2}`;

/** A sheet stays in the conversation for days. Orders about records and errands meanwhile are no wishes about it. */
const OTHER_ORDERS = [
  russian`^(?:купи|закажи|позвони|проверь|забери|оплати|принеси|подготовь|напомни)(?:те)?\>|\<(?:задачу|операцию)\>|исполнител`,
  russian`\<(?:добавь|заведи|создай)(?:те)? (?:нов[а-я]{2} )?(?:товар|позици|материал|инструмент|ресурс|актив)|\<создай раздел`,
  // Sums and counted goods: «верни Иванову долг 2000», «верни 2 дрели на полку». A year belongs to a period.
  russian`\<(?!20[23]\d\>)\d{3,12}\>|\d ?(?:шт|штук|кг|литр|метр|пач|меш|упак|короб|комплект|руб|₽)|\<(?:верни|убери|добавь) \d`,
  russian`^(?:убери|верни) [^,]{2,60} (?:в|на) (?!лист|сводк|таблиц|отчет|место|экран|выписк)`,
  russian`\<(?:поменяй|измени) (?:раздел|полку) у `,
];

/** The last report sheet is to be changed: another column, other parts, other items. */
export function isReportEditRequest(text: unknown): boolean {
  if (isStatementRequest(text)) return false;
  if (isAddColumnRequest(text) || isPdfRequest(text) || says(text, OWN_ACCOUNT)) return true;
  if (tellsMovement(text) || OTHER_ORDERS.some((order) => says(text, order))) return false;
  if (says(text, ANALYTICS_SCREEN) && !says(text, SHEET_DETAIL)) return false;
  return (says(text, EDIT) && says(text, SHEET_PART)) || says(text, ONLY_OR_WITHOUT);
}
