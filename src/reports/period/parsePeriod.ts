import { tx } from '../../core/i18n/translate.ts';
import { normalizeText } from '../../core/text/normalizeText.ts';
import { russian } from '../../core/text/russianPattern.ts';
import {
  addMoscowDays,
  composeDate,
  parseYmd,
  type ReportPeriod,
  shiftMonths,
  toMoscowDate,
  validCalendarDate,
  weekDatesOf,
} from '../../core/time/moscowDays.ts';

/**
 * Reads the period that a request names. The rules are tried from top to bottom and the first that applies wins: a
 * range is tried before a single date, a date before the words "неделя" and "месяц", which stand in many sentences.
 */
export function parseReportPeriod(message: string, now = new Date(), previous?: ReportPeriod | null): ReportPeriod {
  const text = normalizeText(message);
  const today = toMoscowDate(now);
  for (const rule of RULES) {
    const period = rule(text, today);
    if (period) return period;
  }
  return previous && !text.includes('сегодня') ? { ...previous } : oneDay(today);
}

type PeriodRule = (text: string, today: string) => ReportPeriod | null;

const oneDay = (day: string): ReportPeriod => ({ from: day, to: day });

const MONTH_STEMS = ['янв', 'фев', 'мар', 'апр', 'ма[йяе]', 'июн', 'июл', 'авг', 'сен', 'окт', 'ноя', 'дек'];
const MONTH_NAME =
  '(?:(?:январ|феврал|март|апрел|июн|июл|август|сентябр|октябр|ноябр|декабр)[а-я]{0,6}|ма[йяе](?![а-я]))';
const SPAN = '(?:недел|месяц|квартал|год)';

/** "марта" is March: it is tried before May, which begins alike. */
export function monthFromRussianWord(word: string): number | undefined {
  const text = normalizeText(word);
  const index = MONTH_STEMS.findIndex((stem) => new RegExp(`^${stem}`).test(text));
  return index < 0 ? undefined : index;
}

/** One date as people write it: «5», «5-е», «5.03.26», «5 марта 2026». What is not said comes from the defaults. */
export function parseDateToken(token: string, defaultYear: number, defaultMonthIndex: number): string | undefined {
  const text = normalizeText(token).replace(/^(\d{1,2})-(?:е|го)(?![а-я])/, '$1');
  const numeric = text.match(/^(\d{1,2})[./-](\d{1,2})(?:[./-](\d{2,4}))?$/);
  if (numeric) {
    const year = numeric[3] ? Number(numeric[3]) : defaultYear;
    return validCalendarDate(year < 100 ? year + 2000 : year, Number(numeric[2]) - 1, Number(numeric[1]));
  }
  const worded = text.match(/^(\d{1,2})\s*([а-я]+)(?:\s+(\d{4}))?$/);
  if (worded) {
    const month = monthFromRussianWord(worded[2]);
    const year = worded[3] ? Number(worded[3]) : defaultYear;
    return month === undefined ? undefined : validCalendarDate(year, month, Number(worded[1]));
  }
  return /^\d{1,2}$/.test(text) ? validCalendarDate(defaultYear, defaultMonthIndex, Number(text)) : undefined;
}

const YESTERDAY = russian`(?:^|[^а-я])вчера(?![а-я])`;

const yesterday: PeriodRule = (text, today) => {
  if (text.includes('позавчера')) return oneDay(addMoscowDays(today, -2));
  return YESTERDAY.test(text) ? oneDay(addMoscowDays(today, -1)) : null;
};

const DATE = `\\d{1,2}(?:-е|-го)?(?:[./-]\\d{1,2}(?:[./-]\\d{2,4})?| ${MONTH_NAME}(?: \\d{4})?)?`;
const RANGE = russian`(?:^|\s)с (?<from>${DATE}) ?(?:по|до|-|—) ?(?<to>${DATE})(?![\dа-я])`;

/** «с 28 декабря по 3 января»: what the first date leaves out comes from the second. */
const range: PeriodRule = (text, today) => {
  const ends = text.match(RANGE)?.groups;
  if (!ends) return null;
  const now = dayParts(today);
  const to = parseDateToken(ends.to, now.year, now.monthIndex);
  const end = to ? dayParts(to) : now;
  let from = parseDateToken(ends.from, end.year, end.monthIndex);
  if (from && to && from > to && /декабр/.test(ends.from) && /январ/.test(ends.to) && !/\d{4}/.test(ends.from)) {
    from = parseDateToken(ends.from, end.year - 1, end.monthIndex);
  }
  if (!from || !to || from > to) {
    throw rangeError();
  }
  return { from, to };
};

const ISO_DATE = /(?:^|\D)(\d{4})-(\d{2})-(\d{2})(?!\d)/;
const WORDED_DATE = russian`(?:^|[^\d])(?<date>\d{1,2}(?:-е|-го)? ?${MONTH_NAME}(?: \d{4})?)`;
const NUMERIC_DATE = russian`\<(?<date>\d{1,2}[./-]\d{1,2}(?:[./-]\d{2,4})?)\>`;

const singleDate: PeriodRule = (text, today) => {
  const iso = text.match(ISO_DATE);
  if (iso) return existingDay(validCalendarDate(Number(iso[1]), Number(iso[2]) - 1, Number(iso[3])));
  const date = (text.match(WORDED_DATE) ?? text.match(NUMERIC_DATE))?.groups?.date;
  if (!date) return null;
  const now = dayParts(today);
  return existingDay(parseDateToken(date, now.year, now.monthIndex));
};

const FOR_A_SPAN = russian`за \d{1,9} ?(?:недел|месяц|квартал|год|лет|день|дня|дней|сутк|час)`;
const FOR_A_DAY = russian`(?:^|\s)за (?<day>\d{1,2})(?:-е|-го)?(?: числ[а-я]{0,6})?(?![\dа-я])`;

/** «за 5-е», «за 5 число» */
const dayOfThisMonth: PeriodRule = (text, today) => {
  const day = FOR_A_SPAN.test(text) ? undefined : text.match(FOR_A_DAY)?.groups?.day;
  if (!day) return null;
  const now = dayParts(today);
  return existingDay(validCalendarDate(now.year, now.monthIndex, Number(day)));
};

const NAMED_MONTHS = russian`\<(?<since>за|в|с) (?<first>${MONTH_NAME})(?: (?<firstYear>\d{4}))?(?: ?(?:по|до|-|—) ?(?<last>${MONTH_NAME})(?: (?<lastYear>\d{4}))?)?`;

/** «за март», «в мае», «с января по март», «с мая 2025»: whole months, the present one up to today. */
const namedMonths: PeriodRule = (text, today) => {
  const named = text.match(NAMED_MONTHS)?.groups;
  if (!named) return null;
  const monthBefore = (latest: string, word: string, year?: string) => {
    const { year: latestYear } = dayParts(latest);
    const month = composeDate(Number(year ?? latestYear), monthFromRussianWord(word) ?? 0, 1);
    return year || month <= latest ? month : shiftMonths(month, -12);
  };
  const last = named.last && monthBefore(today, named.last, named.lastYear);
  const from = monthBefore(last || today, named.first, named.firstYear ?? named.lastYear);
  const lastDay = addMoscowDays(shiftMonths(last || from, 1), -1);
  const isOpen = named.since === 'с' && !last;
  const to = isOpen || lastDay > today ? today : lastDay;
  if (from > to) throw rangeError();
  return { from, to };
};

const QUARTER_WORDS = ['перв', 'втор', 'трет', 'четверт'];
const ROMAN_QUARTERS = ['i', 'ii', 'iii', 'iv'];
const NUMBERED_QUARTER = russian`\<(?:(?<digit>[1-4])(?:-?(?:й|ый|ой|ий|м|ом))?|(?<word>${QUARTER_WORDS})[а-я]{2,3}|(?<roman>iv|i{1,3})) ?квартале?\>(?: (?<year>\d{4}))?`;

/** «за 3 квартал 2026», «во втором квартале». A length has another ending: «за 3 квартала». */
const numberedQuarter: PeriodRule = (text, today) => {
  const named = text.match(NUMBERED_QUARTER)?.groups;
  if (!named) return null;
  const { digit, word, roman } = named;
  const index = digit ? Number(digit) - 1 : word ? QUARTER_WORDS.indexOf(word) : ROMAN_QUARTERS.indexOf(roman);
  const start = composeDate(Number(named.year ?? dayParts(today).year), index * 3, 1);
  const isYearBefore = !named.year && (start > today || /прошл[а-я]* год/.test(text));
  return wholeMonths(isYearBefore ? shiftMonths(start, -12) : start, 3, today);
};

const NUMBERED_YEAR = russian`\<(?:за (?<year>(?:19|20)\d\d)(?: ?(?:год|г\>)| в |[.!?]?$)|в (?<inYear>(?:19|20)\d\d) году)`;

/** «за 2026 год», «в 2025 году» */
const numberedYear: PeriodRule = (text, today) => {
  const named = text.match(NUMBERED_YEAR)?.groups;
  return named ? wholeMonths(composeDate(Number(named.year ?? named.inYear), 0, 1), 12, today) : null;
};

function wholeMonths(from: string, months: number, today: string): ReportPeriod {
  if (from > today) throw rangeError();
  const lastDay = addMoscowDays(shiftMonths(from, months), -1);
  return { from, to: lastDay > today ? today : lastDay };
}

const LAST = russian`(?:прошл|предыдущ)[а-я]{0,6} ${SPAN}`;
const THIS = russian`\<(?:эта|эту|это|текущ[а-я]{0,6}) ${SPAN}`;

/** «прошлая неделя», «текущий квартал»: whole calendar periods, the present one up to today. */
const calendarPeriod: PeriodRule = (text, today) => {
  const last = LAST.test(text);
  if (!last && !THIS.test(text)) return null;
  if (text.includes('недел')) {
    const week = weekDatesOf(last ? addMoscowDays(today, -7) : today);
    return { from: week[0], to: last ? week[6] : today };
  }
  const { year, monthIndex } = dayParts(today);
  const months = text.includes('квартал') ? 3 : text.includes('год') ? 12 : 1;
  const start = composeDate(year, monthIndex - (monthIndex % months), 1);
  return last ? { from: shiftMonths(start, -months), to: addMoscowDays(start, -1) } : { from: start, to: today };
};

const LONGEST_SPAN_DAYS = 36_600;
const DAYS = russian`(?<count>\d{1,9}) ?(?<unit>дн|день|сут|недел)`;
const MONTHS = russian`(?<count>\d{1,9}) ?(?<unit>месяц|квартал|год|лет)`;
const MONTHS_IN: Record<string, number> = { месяц: 1, квартал: 3, год: 12, лет: 12 };

/** «за последние 30 дней», «за 3 месяца» */
const trailingSpan: PeriodRule = (text, today) => {
  const days = text.match(DAYS)?.groups;
  if (days) {
    const length = Number(days.count) * (days.unit === 'недел' ? 7 : 1);
    if (length < 1 || length > LONGEST_SPAN_DAYS) throw spanError();
    return { from: addMoscowDays(today, 1 - length), to: today };
  }
  const months = FOR_A_SPAN.test(text) || text.includes('последн') ? text.match(MONTHS)?.groups : undefined;
  if (!months) return null;
  const length = Number(months.count) * MONTHS_IN[months.unit];
  if (length < 1 || length * 30.5 > LONGEST_SPAN_DAYS) throw spanError();
  return { from: shiftMonths(today, -length), to: today };
};

const FOR_A_YEAR = russian`\<(?:за|последн[а-я]{0,6}) год\>`;

/** «за неделю», «за месяц», «за год» */
const trailingUnit: PeriodRule = (text, today) => {
  if (text.includes('недел')) return { from: addMoscowDays(today, -6), to: today };
  const months = text.includes('месяц') ? 1 : text.includes('квартал') ? 3 : FOR_A_YEAR.test(text) ? 12 : 0;
  return months ? { from: shiftMonths(today, -months), to: today } : null;
};

const ALL_TIME = russian`все ?время|за ?все`;

const allTime: PeriodRule = (text) => (ALL_TIME.test(text) ? { from: '', to: '' } : null);

const RULES: PeriodRule[] = [
  yesterday,
  range,
  singleDate,
  numberedQuarter,
  dayOfThisMonth,
  namedMonths,
  numberedYear,
  calendarPeriod,
  trailingSpan,
  trailingUnit,
  allTime,
];

const dayParts = (day: string) => parseYmd(day) as { year: number; monthIndex: number; day: number };

function existingDay(day: string | undefined): ReportPeriod {
  if (!day) throw new Error(tx('Уточните дату отчёта: такой даты нет в календаре.'));
  return oneDay(day);
}

const rangeError = () => new Error(tx('Уточните период: нужны существующие даты, начало не позже окончания.'));

const spanError = () => new Error(tx('Уточните длительность периода.'));
