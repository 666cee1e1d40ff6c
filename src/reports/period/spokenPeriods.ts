import { normalizeText } from '../../core/text/normalizeText.ts';
import { allMatches, replaceAllMatches, russian, says } from '../../core/text/russianPattern.ts';
import { ANY_MONTH, MONTH_NAMES } from '../../core/time/monthNames.ts';
import { addMoscowDays, type ReportPeriod } from '../../core/time/moscowDays.ts';
import { withFullDates } from './fullDates.ts';
import { laterDay, oneDay, type PeriodRule, rangeError, unclearError, untilToday } from './periodRule.ts';
import {
  dayBefore,
  dayOfMonth,
  isoDate,
  monthName,
  namedSpan,
  numberedMonth,
  numberedYear,
  numericDate,
  partOfYear,
  type Stretch,
  type StretchWords,
  spanInPart,
  thisDay,
  unnamed,
  weekdayName,
  weekend,
  wordedDate,
} from './stretches.ts';

/** A longer one stands before those that it begins with. */
const STRETCHES = [
  isoDate,
  wordedDate,
  numberedMonth,
  numericDate,
  partOfYear,
  numberedYear,
  dayOfMonth,
  dayBefore,
  thisDay,
  weekdayName,
  weekend,
  namedSpan,
  monthName,
];

const STRETCH = `(?:${STRETCHES.map(({ words }) => unnamed(words)).join('|')})`;
const inPart = (part: string): string => `(?:${part} ${unnamed(spanInPart.words)}|(?:${part} )?${STRETCH})`;
const START = inPart('(?:самого )?начала');
const END = inPart('кон(?:ца|ец)');
const AT_END = russian`\<на (?<day>конец (?:${unnamed(spanInPart.words)}|${STRETCH}))`;
const AT_DAY = russian`\<на (?<day>${[wordedDate, numericDate, dayOfMonth].map(({ words }) => unnamed(words))})`;
const PART = /^(?:самого\s+)?(?:начала|конца|конец)\s+/;

function readStretch(said: string, today: string): Stretch {
  const words = said.replace(PART, '');
  for (const stretch of words === said ? STRETCHES : [spanInPart, ...STRETCHES]) {
    const match = words.match(russian`^(?:${stretch.words})$`);
    if (match) return stretch.read(match.groups ?? {}, today);
  }
  throw unclearError();
}

/** The words of a period, with their preposition. */
export const SAYS_WHEN = russian`\<(?:(?:за|со?|во?|по|до|на(?= [а-я]{3,11} неделе)) )?${inPart('(?:начал|кон)[а-я]{1,2}')}`;
/** Some of these words also name goods («время», «лет»), so the phrase counts. */
const LENGTH = russian`все ?время|\<(?:за (?:последн[а-я]{2,3} )?(?:\d{1,5} ?)?|последн[а-я]{2,3} (?:\d{1,5} ?)?|\d{1,5} ?)(?:дн(?:я|ей)|день|сут[а-я]{1,2}|недел[юиья]|месяц(?:а|ев)?|квартал(?:а|ов)?|пол ?-?года?|год[ау]?|лет|г)\>|\<году\>`;

/** What is left of a request tells which goods are meant. */
export const withoutPeriod = (text: string): string =>
  [SAYS_WHEN, LENGTH].reduce(
    (left, pattern) => replaceAllMatches(left, pattern, ' '),
    withFullDates(normalizeText(text)),
  );

/** «за декабрь», «а с 1 по 5?»: an answer to the question which period is meant. */
export const isOnlyPeriod = (text: string): boolean => !/[а-яa-z\d]{2}/.test(withoutPeriod(text));

/** Where an order stands, not a letter. */
const WORDS_READ = 30;
const SHORTEST_PERIOD = 'за 5'.length;

/**
 * The words of a request that name its period, in whose place another one can stand: those that weren't understood, or the
 * longest that says nothing else, such as «с 10 по 5 марта».
 */
export function periodWords(request: string, unclear?: string): string | undefined {
  const at = unclear ? request.toLowerCase().replaceAll('ё', 'е').indexOf(unclear) : -1;
  if (unclear && at >= 0) return request.slice(at, at + unclear.length);
  const words = [...request.matchAll(/\S+/g)].slice(0, WORDS_READ);
  for (let length = words.length; length > 0; length -= 1) {
    for (let first = 0; first + length <= words.length; first += 1) {
      const last = words[first + length - 1]!;
      const phrase = request.slice(words[first]!.index, last.index + last[0].length);
      // «За» alone says nothing, and the last word of «за неделю в excel» belongs to the next.
      if (phrase.length >= SHORTEST_PERIOD && isOnlyPeriod(phrase) && !/\s[вкосу]$/i.test(phrase)) return phrase;
    }
  }
  return undefined;
}

const FROM_TO = russian`\<(?:(?:(?:со?|от|за|во?) )?(?<first>${START}) ?(?:по|до|[–—-])|со? (?<evening>${START}) на) ?(?<last>${END})`;

/** «с 28 декабря по 3 января», «с начала года по вчера», «ноябрь–декабрь», «с 31-го на 1-е» */
export const fromTo: PeriodRule = (text, today, latest) => {
  const ends = text.match(FROM_TO)?.groups;
  const first = ends?.first ?? ends?.evening;
  return ends && first ? between(readStretch(first, today), readStretch(ends.last, today), today, latest) : null;
};

const HALF_A_YEAR_DAYS = 183;

/** It has begun by today, and may end later: «с 25 по 31 декабря», said on the 30th. */
function between(first: Stretch, last: Stretch, today: string, latest: string): ReportPeriod {
  const end = last.isOne ? last.last(today) : null;
  let start = first.last(end ? end.to : latest);
  // «С января по декабрь», said in February, is over.
  if (!end && !first.isOne && last.next(start.from).to > addMoscowDays(today, HALF_A_YEAR_DAYS)) {
    start = first.last(addMoscowDays(start.from, -1));
  }
  const { from, to } = end ?? last.next(start.from);
  const isTurnedRound = !end && from === to && start.from === start.to && isSameMonthOfOtherYear(start.from, to);
  if (start.from > to || isTurnedRound) throw rangeError();
  const period = { from: start.from, to };
  return from === to ? period : untilToday(period, today);
}

/** «с 10 по 5 марта» */
const isSameMonthOfOtherYear = (day: string, other: string): boolean =>
  day.slice(5, 7) === other.slice(5, 7) && day.slice(0, 4) !== other.slice(0, 4);

const LIST = russian`\<${STRETCH}(?:(?:,| и|, и) (?:(?:за|во?) )?${STRETCH}){1,5}`;

/** «за ноябрь и декабрь», «25, 26 и 27 декабря»: one period, as long as no day is missing in it. */
export const listed: PeriodRule = (text, today, latest) => {
  const list = text.match(LIST)?.[0];
  if (!list) return null;
  const stretches = allMatches(list, russian`${STRETCH}`).map(([said]) => readStretch(said, today));
  const period = joined(stretches, latest) ?? joined(stretches.reverse(), latest);
  if (!period) throw unclearError();
  return untilToday(period, today);
};

function joined([first, ...others]: readonly Stretch[], latest: string): ReportPeriod | null {
  const lastOne = others.at(-1);
  for (let by = lastOne?.isOne ? lastOne.last(latest).to : latest, tries = 0; tries < 2; tries += 1) {
    const start = first.last(by);
    const period = others.reduce<ReportPeriod | null>((before, stretch) => {
      const day = before && addMoscowDays(before.to, 1);
      const next = day && stretch.next(day);
      return next && next.from === day ? { from: before.from, to: next.to } : null;
    }, start);
    if (period && period.from <= latest) return period;
    by = addMoscowDays(start.from, -1);
  }
  return null;
}

const WAS = russian`\<был[аои]?\>`;

/** Balances are of the nearest such day, or of today until it comes. What «было» is not to come. */
const onNearest =
  (pattern: RegExp): PeriodRule =>
  (text, today) => {
    const said = text.match(pattern)?.groups?.day;
    if (!said) return null;
    const stretch = readStretch(said, today);
    const { from, to } = stretch.next(today);
    const before = stretch.isOne ? to : stretch.last(addMoscowDays(from, -1)).to;
    const isBeforeNearer = Date.parse(today) - Date.parse(before) < Date.parse(to) - Date.parse(today);
    const isBefore = isBeforeNearer || (to > today && says(text, WAS));
    return oneDay([isBefore ? before : to, today].sort()[0]);
  };

/** «на конец года», «на конец декабря» */
export const atEnd = onNearest(AT_END);
/** «на 31 декабря», «на 1-е число» */
export const atDay = onNearest(AT_DAY);

const SINCE = russian`\<со? (?<first>${START})`;

/** «с 1 декабря», «с понедельника», «с начала года»: up to today. */
export const since: PeriodRule = (text, today, latest) => {
  const first = text.match(SINCE)?.groups?.first;
  if (!first) return null;
  const { from } = readStretch(first, today).last(latest);
  if (from > latest) throw rangeError();
  return { from, to: laterDay(from, today) };
};

/** «отчёт декабрь»; in other cases a month needs its preposition. */
const monthByItself: StretchWords = {
  ...monthName,
  words: monthName.words.replace(ANY_MONTH, `(?:${MONTH_NAMES.join('|')})\\>`),
};

/** «за 5», but not «за 5 ламп» */
const bareDay: StretchWords = {
  ...dayOfMonth,
  words: String.raw`(?<day>\d{1,2})(?=$|[.,!?;\n]| (?:во?|на|по|со?|и|без|для|текстом|пдф|pdf|[эе]ксел|excel|xlsx?)\>)`,
};

const alone = (stretch: StretchWords, before = ''): PeriodRule => {
  const pattern = russian`\<${before}(?:${stretch.words})`;
  return (text, today, latest) => {
    const said = text.match(pattern)?.groups;
    if (!said) return null;
    const period = stretch.read(said, today).last(latest);
    if (period.from > latest && period.from !== period.to) throw rangeError();
    return untilToday(period, today);
  };
};

const IN = '(?:за|во?) ';
/** «что пришло 28 числа», «сколько ушло 28-го?», but not «цемент 2-го сорта» */
const DAY_ALONE = '(?=\\d{1,2}(?:(?:-?го)? числа|-го[.!?]?$))';

/** One day, month or year: what stands in many sentences comes last. */
export const SINGLE_PERIODS: readonly PeriodRule[] = [
  alone(isoDate),
  alone(wordedDate),
  // «15.12.2026» holds a month, too.
  alone(numericDate),
  alone(numberedMonth),
  alone(partOfYear),
  alone(dayOfMonth, IN),
  alone(bareDay, 'за '),
  alone(dayOfMonth, DAY_ALONE),
  alone(monthName, IN),
  alone(monthByItself),
  alone(weekdayName, IN),
  alone(weekend, '(?:за|во?|на(?= [а-я ]{0,12}выходных)) '),
  alone(numberedYear, IN),
  alone(namedSpan),
];
export const dayBeforeToday = alone(dayBefore);
