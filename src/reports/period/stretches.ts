import { russian } from '../../core/text/russianPattern.ts';
import { ANY_MONTH, MONTH_ADJECTIVE, monthFromRussianWord } from '../../core/time/monthNames.ts';
import { addMoscowDays, composeDate, type ReportPeriod, shiftMonths, weekDatesOf } from '../../core/time/moscowDays.ts';
import { fullYear, lastSuchDay, nextSuchDay, type SaidDay } from '../../core/time/suchDays.ts';
import { WEEKDAY, WEEKDAY_STEMS } from '../../core/time/weekdayNames.ts';
import { dayError, dayParts, oneDay, rangeError } from './periodRule.ts';

/**
 * A part of the calendar that is a period by itself, or begins or ends one. Without a year there are many such parts, and
 * the one nearest to a day is meant.
 */
export interface Stretch {
  /** The last that has begun by that day. */
  last(latest: string): ReportPeriod;
  /** The first that is not over before that day. */
  next(earliest: string): ReportPeriod;
  /** There is only one: «вчера», «май 2025», «прошлая неделя». */
  isOne?: boolean;
}

type Said = Record<string, string | undefined>;

export interface StretchWords {
  /** A piece for `russian` patterns. */
  words: string;
  read(said: Said, today: string): Stretch;
}

/** Groups of the same name can't stand twice in a pattern. */
export const unnamed = (piece: string): string => piece.replace(/\(\?<\w+>/g, '(?:');

const theOne = (period: ReportPeriod): Stretch => ({ last: () => period, next: () => period, isOne: true });

const YEAR_WORD = '(?:-?(?:го|й|ый|м))? ?(?:год[ау]?|г)\\>';
/** «2026», «26 года» and, at the end, «26», but neither «1500» nor «2000 р» */
const YEAR = `(?: ?(?<year>20[1-9]\\d(?! ?(?:р\\>|руб|₽))|\\d\\d(?=${YEAR_WORD}|[.?!]?$| (?:по|в)\\>))(?:${YEAR_WORD})?| (?<whose>позапрошлого|прошлого|этого|текущего) года)`;
const YEARS_AGO: Record<string, number> = { прошлого: 1, позапрошлого: 2 };

function yearOf({ year, whose }: Said, today: string): number | undefined {
  if (year) return fullYear(Number(year));
  return whose ? dayParts(today).year - (YEARS_AGO[whose] ?? 0) : undefined;
}

/** A date as its words name it: the month as a word or a number, or none. */
export const saidDay = ({ day, month, ...said }: Said, today: string): SaidDay => ({
  day: Number(day),
  monthIndex: month ? (monthFromRussianWord(month) ?? Number(month) - 1) : undefined,
  year: yearOf(said, today),
});

const readDay: StretchWords['read'] = (groups, today) => {
  const said = saidDay(groups, today);
  const found = (day: string | undefined) => {
    if (!day) throw dayError();
    return oneDay(day);
  };
  return {
    last: (latest) => found(lastSuchDay(said, latest)),
    next: (earliest) => found(nextSuchDay(said, earliest)),
    isOne: said.year !== undefined,
  };
};

/** «2026-03-05» */
export const isoDate: StretchWords = {
  words: String.raw`(?<year>\d{4})-(?<month>\d\d)-(?<day>\d\d)(?!\d)`,
  read: readDay,
};

const ENDING = '(?:е|ое|го|му)';

/** «5.03», «5/03/26», «05.03.2026 г.» */
export const numericDate: StretchWords = {
  words: String.raw`(?<day>\d{1,2})[./-](?<month>\d{1,2})(?:[./-](?<year>\d{2,4})(?: ?г(?:ода)?(?=\>))?)?\>`,
  read: readDay,
};

/** «5 марта», «5-е марта 2026» */
export const wordedDate: StretchWords = {
  words: `(?<day>\\d{1,2})(?:-?${ENDING})? ?(?<month>${ANY_MONTH})${YEAR}?`,
  read: readDay,
};

/** «5-го», «5 числа» */
export const dayOfMonth: StretchWords = {
  words: `(?<day>\\d{1,2})(?:(?:-?${ENDING})? числ[а-я]{1,3}|-?${ENDING})\\>`,
  read: readDay,
};

const DAYS_AGO: Record<string, number> = { вчера: 1, позавчера: 2 };

/** «вчера», «вчерашний», «прошлые сутки» */
export const dayBefore: StretchWords = {
  words: '(?:(?<before>(?:поза)?вчера)(?:шн[а-я]{2,3})?|(?:прошл|минувш|прошедш)[а-я]{2,3} (?:день|сутки))\\>',
  read: ({ before = 'вчера' }, today) => theOne(oneDay(addMoscowDays(today, -DAYS_AGO[before]))),
};

/** «сегодня», «по сей день» */
export const thisDay: StretchWords = {
  words: '(?:сегодня|(?:сегодняшний|сей|текущий|нынешний) день|настоящее время)\\>',
  read: (_, today) => theOne(oneDay(today)),
};

const BEFORE = '(?<before>(?:прошл|минувш|прошедш)[а-я]{2,3} )';
const NEXT = '(?:следующ|будущ)[а-я]{2,3}';
const WHICH = `(?:${BEFORE}|(?<after>${NEXT} )|(?:эт(?:а|у|о[йтм]|их?)|ближайш[а-я]{2,3}) )?`;
const weekdayOf = (name: string): number => WEEKDAY_STEMS.findIndex((stem) => russian`^(?:${stem})`.test(name));
const dayInWeekOf = (day: string, weekday: number): string => weekDatesOf(day)[(weekday + 6) % 7];

/** «вторник», «прошлый вторник», «вторник на прошлой неделе»; «следующий вторник» is next week's. */
export const weekdayName: StretchWords = {
  words: `${WHICH}(?<weekday>${WEEKDAY})(?<week> (?:на )?прошлой недел[еи])?`,
  read({ before, after, weekday = '', week }, today) {
    const last = (latest: string) => {
      const day = dayInWeekOf(latest, weekdayOf(weekday));
      return oneDay(day > latest ? addMoscowDays(day, -7) : day);
    };
    const inWeek = (weeks: number) => theOne(oneDay(dayInWeekOf(addMoscowDays(today, 7 * weeks), weekdayOf(weekday))));
    if (week) return inWeek(-1);
    if (after) return inWeek(1);
    if (before) return theOne(last(addMoscowDays(today, -1)));
    return { last, next: (earliest) => last(addMoscowDays(earliest, 6)) };
  },
};

/** «выходные», «прошлые выходные» */
export const weekend: StretchWords = {
  words: `${WHICH}выходны[ехм]\\>`,
  read({ before, after }, today) {
    const next = (earliest: string) => ({ from: dayInWeekOf(earliest, 6), to: dayInWeekOf(earliest, 0) });
    const last = (latest: string) => {
      const thisWeek = next(latest);
      return thisWeek.from > latest ? next(addMoscowDays(latest, -7)) : thisWeek;
    };
    const latest = last(today);
    if (after) return theOne(next(addMoscowDays(today, 7)));
    if (before) return theOne(latest.to < today ? latest : last(addMoscowDays(latest.from, -1)));
    return { last, next };
  },
};

const wholeMonths = (from: string, count: number): ReportPeriod => ({
  from,
  to: addMoscowDays(shiftMonths(from, count), -1),
});

/** Months that return each year. */
function suchMonths(firstIndex: number, count: number, year: number | undefined): Stretch {
  const startingIn = (someYear: number) => wholeMonths(composeDate(someYear, firstIndex, 1), count);
  if (year !== undefined) return theOne(startingIn(year));
  return {
    last(latest) {
      const thisYear = startingIn(dayParts(latest).year);
      return thisYear.from > latest ? startingIn(dayParts(latest).year - 1) : thisYear;
    },
    next(earliest) {
      const thisYear = startingIn(dayParts(earliest).year);
      return thisYear.to < earliest ? startingIn(dayParts(earliest).year + 1) : thisYear;
    },
  };
}

/** «март», «мартовский», «марта 2026 года»; «прошлый март» is over. */
export const monthName: StretchWords = {
  words: `${BEFORE}?(?<month>${ANY_MONTH}|${MONTH_ADJECTIVE})${YEAR}?`,
  read(said, today) {
    const months = suchMonths(monthFromRussianWord(said.month ?? '') ?? 0, 1, yearOf(said, today));
    return said.before ? theOne(months.last(addMoscowDays(`${today.slice(0, 7)}-01`, -1))) : months;
  },
};

/** «12.2026» */
export const numberedMonth: StretchWords = {
  words: String.raw`(?<month>0?[1-9]|1[0-2])[./](?<year>(?:19|20)\d\d)\>`,
  read: ({ month, year }) => suchMonths(Number(month) - 1, 1, Number(year)),
};

const ORDINALS = ['перв', 'втор', 'трет', 'четверт'];
const ROMAN = ['i', 'ii', 'iii', 'iv'];

/** «3 квартал 2026», «во втором квартале», «первое полугодие». A length has another ending: «за 3 квартала». */
export const partOfYear: StretchWords = {
  words: `(?:(?<digit>[1-4])(?:-?(?:й|ый|ой|ий|м|ом|е|ое))?|(?<word>${ORDINALS.join('|')})[а-я]{2,3}|(?<roman>iv|i{1,3})) ?(?<part>квартале?|полугоди[еи])\\>${YEAR}?`,
  read(said, today) {
    const { digit, word = '', roman = '', part = '' } = said;
    const index = digit ? Number(digit) - 1 : Math.max(ORDINALS.indexOf(word), ROMAN.indexOf(roman));
    const count = part.startsWith('квартал') ? 3 : 6;
    if (index * count >= 12) throw rangeError();
    return suchMonths(index * count, count, yearOf(said, today));
  },
};

/** «2025 год», «за 2025», «с 2024 по 2025 год», «26 год», but «22 года» and «21 год» are lengths. */
export const numberedYear: StretchWords = {
  words: String.raw`(?:(?<year>(?:19|20)\d\d)(?:(?:-?(?:й|го|м))? ?(?:год[а-я]{0,2}|г)\>|(?= ?(?:по|до|[-–—]) ?(?:19|20)\d\d\>| в |[.!?]?$))|(?<short>\d\d-?(?:й|го|м) год[ау]?|[2-9][02-9] году?)\>)`,
  read: ({ year, short }) => suchMonths(0, 12, fullYear(Number.parseInt(year ?? short ?? '', 10))),
};

const MONTHS_IN: Record<string, number> = { месяц: 1, квартал: 3, полугоди: 6, год: 12 };
const SPAN = `(?<span>недел|${Object.keys(MONTHS_IN).join('|')})`;

/** The week, month, quarter or year that holds the day, or one of those before it. */
function spanAround(day: string, span: string, ago = 0): ReportPeriod {
  if (span === 'недел') {
    const week = weekDatesOf(addMoscowDays(day, -7 * ago));
    return { from: week[0], to: week[6] };
  }
  const { year, monthIndex } = dayParts(day);
  const count = MONTHS_IN[span];
  return wholeMonths(composeDate(year, monthIndex - (monthIndex % count) - ago * count, 1), count);
}

/** «прошлая неделя», «этот год», «на той неделе»: whole calendar periods. */
export const namedSpan: StretchWords = {
  words: `(?:(?<twoAgo>позапрошл[а-я]{2,3})|(?<oneAgo>(?:прошл|предыдущ|прошедш|минувш|истекш)[а-я]{2,3}|т(?:а|у|о[йтм]))|(?<after>${NEXT})|эт(?:а|у|о|о[йтм]|ого)|(?:текущ|нынешн)[а-я]{2,3}) ${SPAN}[а-я]{0,3}\\>`,
  read: ({ twoAgo, oneAgo, after, span = '' }, today) =>
    theOne(spanAround(today, span, twoAgo ? 2 : oneAgo ? 1 : after ? -1 : 0)),
};

/** Behind «с начала» and «до конца»: «года», «месяца». */
export const spanInPart: StretchWords = {
  words: `${SPAN}[аия]\\>`,
  read({ span = '' }, today) {
    const around = (day: string) => spanAround(day, span);
    // East of Moscow «с начала года» is still the year that «за этот год» means.
    return { last: (latest) => around([latest, today].sort()[0]), next: around };
  },
};
