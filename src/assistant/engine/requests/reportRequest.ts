import { replaceAllMatches, russian, says } from '../../../core/text/russianPattern.ts';
import type { ReportPeriod } from '../../../core/time/moscowDays.ts';
import { periodNamed } from '../../../reports/period/parsePeriod.ts';
import { isFinanceReportRequest, isStockBalancesRequest } from '../../../reports/requests/documentRequests.ts';
import { isPeriodReportRequest, isShiftHandoverRequest } from '../../../reports/requests/fileRequests.ts';
import { parseIncludeTokens } from '../../../reports/requests/filterWords.ts';
import { isReportEditRequest } from '../../../reports/requests/sheetEditRequests.ts';
import { DAY_PHRASE } from '../dates/russianDay.ts';
import { hasQuestionForm } from './questions.ts';

const REPORT_NAMES = russian`отчет|остатк|сводк|выписк|пересменк|ведомост|аналитик|инвентариз|баланс|движени|p&l`;
const TEXT_NAMES = russian`письм|объявлен|заявлен|договор|расписк|памятк|инструкц|чек-?лист|правил|приглаш|благодарн|поздравл|прайс|меню`;
const ABOUT = russian` (?:о|об|по|для|в|на|за|с|к|от|из) `;

/** What a document is, without what it is about: «Письмо» of «Письмо о выписке». */
const kindOf = (name: string): string => name.split(ABOUT)[0];

/** «Открытие ларька» is no report, though somebody is to count the till in it. */
export const isReportName = (name: string): boolean => says(kindOf(name), REPORT_NAMES);
const isTextName = (name: string): boolean => says(kindOf(name), TEXT_NAMES);

/** Reports are built from the records; every other document has only the text that somebody writes. */
export const asksForReport = (text: string): boolean =>
  !isTextName(text) &&
  [
    isStockBalancesRequest,
    isFinanceReportRequest,
    isPeriodReportRequest,
    isShiftHandoverRequest,
    isReportEditRequest,
  ].some((is) => is(text));

/** «К 10 января» says by when a report is needed. */
const NEEDED_BY = russian`\<ко? (?:${DAY_PHRASE})`;

/** The days that somebody wants to know about; null when none are named. */
export const daysAsked = (text: string, now?: Date): ReportPeriod | null =>
  periodNamed(replaceAllMatches(text, NEEDED_BY, ' '), now);

/** What a report may be about, beside the words that describe every sheet. */
const SUBJECT = russian`^(?:а )?теперь|\<(?:по|об?|только) (?:полке |разделу )?[а-яё]{2,20}|\<(?:финанс|движени|ден[ье]г|доход|прибыл|касс|товар|ресурс|позици|операци|пересменк|это|его|со?\>)[а-яё]{0,5}`;
/** «Выписка пришла» */
const DEED = russian`\<(?:при|у)ш(?:ла|ел)\>`;

/** «Отчёт по складу за неделю в excel»: with one more word, as in «отчёт по кассе сдала», it may be anything. */
export const speaksOnlyOfReport = (text: string): boolean =>
  !says(text, DEED) && !hasQuestionForm(text) && parseIncludeTokens(replaceAllMatches(text, SUBJECT, ' ')).length === 0;
