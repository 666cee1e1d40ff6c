/*
 * Reads calendar periods out of a request: named months, numbered quarters and years, and the last
 * or present week, month, quarter or year. Each rule gives null when its pattern isn't in the
 * text, so that null means "not mine" and not "wrong". A period still running is cut at today, and
 * a named one that starts after today throws rangeError. Dates are compared as strings, which
 * relies on their text order being the order of time.
 */
import { russian } from '../../core/text/russianPattern.ts';
import { ANY_MONTH, monthFromRussianWord } from '../../core/time/monthNames.ts';
import { addMoscowDays, composeDate, type ReportPeriod, shiftMonths, weekDatesOf } from '../../core/time/moscowDays.ts';
import { dayParts, type PeriodRule, rangeError } from './periodRule.ts';

/**
 * The preposition is captured because it decides the end: «с мая» runs on until today, «за май»
 * stops with the month.
 */
const NAMED_MONTHS = russian`\<(?<since>за|в|с) (?<first>${ANY_MONTH})(?: (?<firstYear>\d{4}))?(?: ?(?:по|до|-|—) ?(?<last>${ANY_MONTH})(?: (?<lastYear>\d{4}))?)?`;

/** «за март», «в мае», «с января по март», «с мая 2025»: whole months, the present one up to today. */
export const namedMonths: PeriodRule = (text, today) => {
  const named = text.match(NAMED_MONTHS)?.groups;
  if (!named) return null;
  // The first day of the named month. A year that was said is kept; otherwise it is the nearest
  // such month not after `latest`. With 2026-03-10 as the latest day, «май» first gives
  // 2026-05-01, which lies ahead, and so becomes 2025-05-01.
  const monthBefore = (latest: string, word: string, year?: string) => {
    const { year: latestYear } = dayParts(latest);
    const month = composeDate(Number(year ?? latestYear), monthFromRussianWord(word) ?? 0, 1);
    return year || month <= latest ? month : shiftMonths(month, -12);
  };
  const last = named.last && monthBefore(today, named.last, named.lastYear);
  // The first month is counted back from the last one, not from today: in March 2026 «с ноября по
  // февраль» ends in February 2026 and so starts in November 2025. A year said only at the end
  // holds for both months.
  const from = monthBefore(last || today, named.first, named.firstYear ?? named.lastYear);
  // Going to the first of the next month and one day back gives the month's end, whatever its
  // length.
  const lastDay = addMoscowDays(shiftMonths(last || from, 1), -1);
  const isOpen = named.since === 'с' && !last;
  const to = isOpen || lastDay > today ? today : lastDay;
  if (from > to) throw rangeError();
  return { from, to };
};

/**
 * The position in this list and in the next one is the quarter's index from zero, so the order
 * matters.
 */
const QUARTER_WORDS = ['перв', 'втор', 'трет', 'четверт'];
const ROMAN_QUARTERS = ['i', 'ii', 'iii', 'iv'];
const NUMBERED_QUARTER = russian`\<(?:(?<digit>[1-4])(?:-?(?:й|ый|ой|ий|м|ом))?|(?<word>${QUARTER_WORDS})[а-я]{2,3}|(?<roman>iv|i{1,3})) ?квартале?\>(?: (?<year>\d{4}))?`;

/** «за 3 квартал 2026», «во втором квартале». A length has another ending: «за 3 квартала». */
export const numberedQuarter: PeriodRule = (text, today) => {
  const named = text.match(NUMBERED_QUARTER)?.groups;
  if (!named) return null;
  const { digit, word, roman } = named;
  const index = digit ? Number(digit) - 1 : word ? QUARTER_WORDS.indexOf(word) : ROMAN_QUARTERS.indexOf(roman);
  const start = composeDate(Number(named.year ?? dayParts(today).year), index * 3, 1);
  // In May 2026 «3 квартал» would start on 2026-07-01, so 2025-07-01 is taken. A year that was
  // said is never moved.
  const isYearBefore = !named.year && (start > today || /прошл[а-я]* год/.test(text));
  return wholeMonths(isYearBefore ? shiftMonths(start, -12) : start, 3, today);
};

/**
 * The year stands in a different group in each alternative, and the rule takes whichever has
 * matched.
 */
const NUMBERED_YEAR = russian`\<(?:за (?<year>(?:19|20)\d\d)(?: ?(?:год|г\>)| в |[.!?]?$)|в (?<inYear>(?:19|20)\d\d) году)`;

/** «за 2026 год», «в 2025 году» */
export const numberedYear: PeriodRule = (text, today) => {
  const named = text.match(NUMBERED_YEAR)?.groups;
  return named ? wholeMonths(composeDate(Number(named.year ?? named.inYear), 0, 1), 12, today) : null;
};

const SPAN = '(?:недел|месяц|квартал|год)';

const LAST = russian`(?:прошл|предыдущ)[а-я]{0,6} ${SPAN}`;
const THIS = russian`\<(?:эта|эту|это|текущ[а-я]{0,6}) ${SPAN}`;

/** «прошлая неделя», «текущий квартал»: whole calendar periods, the present one up to today. */
export const calendarPeriod: PeriodRule = (text, today) => {
  const last = LAST.test(text);
  if (!last && !THIS.test(text)) return null;
  // Weeks are settled first because they don't follow the bounds of months.
  if (text.includes('недел')) {
    const week = weekDatesOf(last ? addMoscowDays(today, -7) : today);
    return { from: week[0], to: last ? week[6] : today };
  }
  const { year, monthIndex } = dayParts(today);
  const months = text.includes('квартал') ? 3 : text.includes('год') ? 12 : 1;
  // Steps back to the first month of the span: in August the index is 7, and for a quarter 7 − 7 %
  // 3 = 6, so it starts in July. The last quarter is then April to June.
  const start = composeDate(year, monthIndex - (monthIndex % months), 1);
  return last ? { from: shiftMonths(start, -months), to: addMoscowDays(start, -1) } : { from: start, to: today };
};

function wholeMonths(from: string, months: number, today: string): ReportPeriod {
  if (from > today) throw rangeError();
  const lastDay = addMoscowDays(shiftMonths(from, months), -1);
  return { from, to: lastDay > today ? today : lastDay };
}
