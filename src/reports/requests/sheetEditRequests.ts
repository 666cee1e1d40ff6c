import { normalizeText, singleSpaced } from '../../core/text/normalizeText.ts';
import { replaceAllMatches, russian, says } from '../../core/text/russianPattern.ts';
import { withoutPeriod } from '../period/spokenPeriods.ts';
import { mentionsSpecificDay } from './dayRequests.ts';
import { isStatementRequest } from './fileRequests.ts';
import { parseIncludeTokens } from './filterWords.ts';
import { tellsMovement } from './movementRequests.ts';
import { EXCEL, PAGE, PDF, REPORT } from './requestWords.ts';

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
const EDIT = russian`добавь|убери|верни|поменяй|измени|пересобери|расшир|переделай|обнови|скрой|настрой|покажи только|только (?:ушло|пришл|остал)|сделай так|как должно|без\s|\<с бюджет|на сводк`;
/** «добавь бюджет Реклама» opens an account, «добавь бюджет в сводку» does not. */
const SHEET_PART = russian`колонк|бюджет[а-яё]{0,2}(?: (?:и|обратно)\>| ?(?:[,.!]|$))|пришл|ушл|остал|таблиц|пдф|pdf|xlsx|${EXCEL}|сводк|\<лист(?:а|у|е|ом)?\>|выписк`;

/** Whoever adds or changes a shelf or an account means the record: a sheet only leaves them out or groups by them. */
const REGROUPED = russian`(?:пересобери|расшир|переделай|скрой|сделай так|как должно).{0,60}(?:раздел|полк|счет)`;

/** «А теперь все полки» */
const ALL_SHELVES = russian`^(?:(?:а|теперь|верни|покажи|дай),? ){0,3}все (?:полки|разделы) ?[.!]?$`;

const ONLY_OR_WITHOUT = russian`\<(?:только|убери|без|кроме|верни) [«"]?[\w./-]{2}`;
const OF_PART = russian`\<по [а-яё]{3,30}`;

/** «а теперь без саморезов»; «купить молоко без лактозы» and «запомни: возит только утром» speak of something else. */
function narrowsSheet(text: string): boolean {
  const wish = text.match(ONLY_OR_WITHOUT);
  const before = text.slice(0, wish?.index);
  return wish !== null && parseIncludeTokens(replaceAllMatches(before, OF_PART, ' ')).length === 0;
}

const ASKING =
  '(?:(?:а|и|теперь|еще раз|можно|нужн[аоы]?|нужен|надо|сделай|переделай|сохрани|дай|пришли|скинь|отправь|выгрузи|скачай|мне|его|ее|это|то же|лучше),? )';
const FORMAT = '(?:во? )?(?:excel|[эе]ксел|xlsx?|pdf|пдф|word|ворд|docx?)[а-яё]{0,2}';

/** «В экселе», «сделай его в excel» */
const OTHER_FORMAT = russian`^${ASKING}{0,4}${FORMAT}(?:,? пожалуйста)? ?[.!?]{0,3}$`;

/** The last file is wanted in another format, and nothing else of it is to change. */
export const isOtherFormatRequest = (text: unknown): boolean => says(text, OTHER_FORMAT);

const BESIDE_WISH = russian`(?:,? и|,)? ?\<${FORMAT}\>,?`;
const ASKED_FOR = russian`^${ASKING}{1,5}`;
const BARE_WISH = russian`^(?:только|убери|скрой|верни|без|кроме|исключая)\>`;
const OWN_REPORT = russian`${REPORT}|остатк|сводк|выписк|ведомост|пересменк|аналитик|инвентариз|движени|операци`;

/** Whether a wish names a report or a period of its own, and not the last sheet. */
export const namesOwnReport = (wish: string): boolean =>
  says(wish, OWN_REPORT) ||
  mentionsSpecificDay(wish) ||
  singleSpaced(withoutPeriod(wish)) !== singleSpaced(normalizeText(wish));

/** «Кроме цемента, в pdf»: such a wish names no report and no period of its own, so it means the last sheet. */
export function isWishWithFormat(text: unknown): boolean {
  const said = normalizeText(text);
  const rest = singleSpaced(replaceAllMatches(said, BESIDE_WISH, ' '));
  const wish = rest.replace(ASKED_FOR, '');
  if (rest === singleSpaced(said) || !says(wish, BARE_WISH)) return false;
  return !namesOwnReport(wish) && isReportEditRequest(wish);
}

/** A sheet stays in the conversation for days. Orders about records and errands meanwhile are no wishes about it. */
const OTHER_ORDERS = [
  russian`^(?:купи|закажи|позвони|проверь|забери|оплати|принеси|подготовь|напомни)(?:те)?\>|\<(?:задач[а-яё]{0,3}|операцию|срок|пункт|долг)\>|исполнител|из команды`,
  russian`\<(?:добавь|заведи|создай)(?:те)? (?:нов[а-я]{2} )?(?:товар|позици|материал|инструмент|ресурс|актив)|\<создай раздел`,
  // Sums and counted goods: «верни Иванову долг 2000», «верни 2 дрели на полку». A year belongs to a period.
  russian`\<(?!20[23]\d\>)\d{3,12}\>|\d ?(?:шт|штук|кг|литр|метр|пач|меш|упак|короб|комплект|руб|₽)|\<(?:верни|убери|добавь) \d`,
  russian`^(?:убери|верни) [^,]{2,60} (?:в|на) (?!лист|сводк|таблиц|отчет|место|экран|выписк)`,
];

/** The last report sheet is to be changed: another column, other parts, other items. */
export function isReportEditRequest(text: unknown): boolean {
  if (isWishWithFormat(text)) return true;
  if (isStatementRequest(text)) return false;
  if (isAddColumnRequest(text) || isPdfRequest(text) || says(text, OWN_ACCOUNT)) return true;
  if (tellsMovement(text) || OTHER_ORDERS.some((order) => says(text, order))) return false;
  if (says(text, ANALYTICS_SCREEN) && !says(text, SHEET_DETAIL)) return false;
  return (
    (says(text, EDIT) && says(text, SHEET_PART)) ||
    [REGROUPED, ALL_SHELVES, OTHER_FORMAT].some((wish) => says(text, wish)) ||
    narrowsSheet(String(text ?? ''))
  );
}
