import { russian, says } from '../../core/text/russianPattern.ts';
import { movementWords } from '../../core/warehouse/movementWords.ts';
import { isOnlyPeriod } from '../period/spokenPeriods.ts';
import { mentionsSpecificDay } from './dayRequests.ts';
import { parseExcludeTokens, parseIncludeTokens } from './filterWords.ts';
import { asksForMovements } from './movementRequests.ts';
import { EXCEL, MONEY_ORDER, MOVEMENTS, PAGE, PDF, PERIOD_WORDS } from './requestWords.ts';

const NO_FILE = russian`(?:^|[^с] )текстом|в чат|без файла|не файл`;
const FILE = russian`скача[йть]|выгруз|файл|${PDF}|${EXCEL}|\<xls\>|xlsx|выписк|${PAGE}|\<(?:как|в) таблиц|\<таблицей`;

export const wantsFileOutput = (text: unknown): boolean => !says(text, NO_FILE) && says(text, FILE);

const HAND_OVER = '(?:сда[йюе]м?|сдать) ?смен';
const SHIFT_HANDOVER = russian`${HAND_OVER}|пересменк|сводк\w{0,6} (?:за )?смен`;

/** «сдаём смену», «пересменка» */
export const isShiftHandoverRequest = (text: unknown): boolean => says(text, SHIFT_HANDOVER);

/** Requests that sound like a report over a period and are something else, unless they name a report. */
const OTHER_REQUESTS: readonly { signs: RegExp[]; unless: RegExp }[] = [
  { signs: [russian`фотк|фото|картинк|изображен`], unless: russian`${PDF}|xlsx|выписк|сводк|аналитик` },
  {
    signs: [russian`остатк`, russian`${PDF}|${EXCEL}|документ|файл|таблиц`],
    unless: russian`аналитик|сводк|выписк|пересменк|${HAND_OVER}|остатк[а-яё]{1,2} и ${MOVEMENTS}|${MOVEMENTS} и остат`,
  },
  { signs: [russian`смет|накладн`], unless: russian`аналитик|сводк|выписк|отчет` },
  { signs: [russian`бюджет`], unless: russian`аналитик|сводк|выписк|отчет|кроме|без бюджет` },
];

const STATEMENT = russian`выписк|лист за|ведомост[а-я]{1,3} ${movementWords(['cases'])}`;
const REPORT_OR_STOCK = russian`аналитик|сводк|выписк|ведомост|отчет|операци|склад`;
const SHEET = russian`\<лист\>`;
const LEFT = russian`остал`;
const BALANCES = russian`остатк`;
const MOVED = russian`движени`;
const PERIOD = russian`\<(?:${PERIOD_WORDS}|год)`;
const EXPORTED_REPORT = russian`(?:сгенерируй|сформируй|выгрузи).{0,28}(?:аналитик|сводк|выписк|лист)`;
const EXPORTED_DAY = russian`(?:выгрузи|сформируй).{0,28}(?:сегодня|день|смен)`;

const ASKED_FOR =
  '(?:(?:дай|покажи|скинь|пришли|отправь|сделай|собери|скачай|нужна|хочу|мне|нам|пожалуйста)(?:те)?,? ){0,4}';
const ANALYTICS = russian`^ ?${ASKED_FOR}(?:[а-яё]{3,20}(?:ая|ую) )?аналитик[ау](?: по складу| склада)?(?= )`;

/** «Скинь аналитику за вчера», but «сдать аналитику за вчера» is an errand. */
const isAnalyticsOfPeriod = (text: string): boolean =>
  says(text, ANALYTICS) && isOnlyPeriod(text.replace(ANALYTICS, ''));

/** «прикрепи файл к задаче»: the file is there already. */
const EXISTING_FILE = russian`\<(?:прикрепи|отправь|перешли|перекинь|назови|загрузи|удали|открой) (?:этот |мой )?файл|${MONEY_ORDER}`;

/** A warehouse report as a file over a period: «сводка за вчера в пдф». */
export function isPeriodReportRequest(text: unknown): boolean {
  if (says(text, EXISTING_FILE)) return false;
  if (OTHER_REQUESTS.some(({ signs, unless }) => signs.every((sign) => says(text, sign)) && !says(text, unless))) {
    return false;
  }
  if (says(text, STATEMENT) || isAnalyticsOfPeriod(String(text ?? ''))) return true;

  const namesDay = mentionsSpecificDay(text);
  if (says(text, SHEET) && namesDay) return true;
  if (!wantsFileOutput(text)) return false;
  return (
    says(text, REPORT_OR_STOCK) ||
    asksForMovements(text) ||
    (says(text, LEFT) && namesDay) ||
    says(text, PERIOD) ||
    says(text, EXPORTED_REPORT) ||
    says(text, EXPORTED_DAY) ||
    // «Выгрузи остатки без муки» is about what lies there.
    ((!says(text, BALANCES) || says(text, MOVED)) &&
      parseIncludeTokens(text).length + parseExcludeTokens(text).length > 0)
  );
}

/** A report over a period or the handover of a shift: both are answered with a statement of the movements. */
export const isStatementRequest = (text: unknown): boolean =>
  isPeriodReportRequest(text) || isShiftHandoverRequest(text);
