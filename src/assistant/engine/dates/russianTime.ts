import { ordinalOf } from '../../../core/text/numerals.ts';
import { allMatches, replaceAllMatches, russian, says, textAfter } from '../../../core/text/russianPattern.ts';
import { ANY_UNIT } from '../../../core/text/unitWords.ts';
import { MONTHS } from '../../../core/time/monthNames.ts';
import { WEEKDAY } from '../../../core/time/weekdayNames.ts';
import type { Hour } from './localTime.ts';
import { isBesideDay, isClear, NUMBERED_THINGS, numbersThings, PART, UNTIL, WORK } from './numbersOfThings.ts';

const TIME = russian`(?:^|\s)(?:в |к |${UNTIL} |(?:на )?(?=\d{1,2} (?:(?:час(?:а|ов)? )?(?:утра|вечера)|час(?:а|ов)? дня)))(?<hour>\d{1,2})(?::(?<minute>\d{2})| ?час(?:ов|а)?\>)?(?!\d|[.: –-]\d|-?[а-яё])(?! ${MONTHS})(?<half> (?:утра|дня|вечера|ночи))?`;
const BARE_TIME = russian`(?:^|\s)(?<hour>\d{1,2}):(?<minute>\d{2})(?!\d|[.:]\d)(?<half> (?:утра|дня|вечера|ночи))?`;

/** A piece for `russian` patterns: «в 9:30», «15:00», «к 6 вечера». */
export const TIME_PHRASE = String.raw`(?:(?:в|к|до) \d{1,2}(?::\d{2})?|(?:на )?\d{1,2}:\d{2}|на \d{1,2}(?= (?:утра|дня|вечера)))(?: ?час(?:ов|ам?)?)?(?: (?:утра|дня|вечера|ночи))?`;

/** «В час дня», «в час ночи», but not «в 2 часа дня» */
const BY_NAME = russian`\<(?<count>\d{1,2} ?)?(?:(?:во?|ко?|до) )?(?<name>час[ау]? (?:дня|ночи)|пол(?:день|удн[юя]|у?ноч[ьи]))\>`;
const HOURS_BY_NAME: readonly (readonly [RegExp, string])[] = [
  [/^час.* дня/i, '13'],
  [/^час/i, '01'],
  [/ноч/i, '24'],
  [/^/, '12'],
];
const withNamedHours = (text: string): string =>
  replaceAllMatches(text.replace(TWENTY_TO, ' без 20 $1'), BY_NAME, (found, { count, name = '' }) =>
    count ? found : ` в ${HOURS_BY_NAME.find(([words]) => words.test(name))?.[1]}:00`,
  );

/** «Завтра на 18», «на 11 привезти», but «завтра на 18 порций», «завтра на 3 часа» and «на 3 части» */
const ON_HOUR = russian`\<(?:(?<day>(?:после)?завтра|сегодня|(?:во?|на) ${WEEKDAY}) )?на (?<hour>[2-9]|1\d|2[0-3])(?: часов)?(?=$|[,.;!?]|(?! части)(?<work> ${WORK}))`;
const withHoursBehindOn = (text: string): string =>
  replaceAllMatches(text, ON_HOUR, (found, { day = '', hour, work }) => (day || work ? ` ${day} в ${hour}` : found));

/** «Завтра в 18.30»: a day is named already, and no month has that number. «В 18.30» alone may be anything. */
const WITH_POINT = russian`\<(?<before>(?:(?:после)?завтра|сегодня|(?:во?|на) ${WEEKDAY}|\d{1,2} ${MONTHS}),? (?:в|к|до) \d{1,2})\.(?<minute>00|1[3-9]|[2-5]\d)(?!\d|\.\d)`;

/** «К 9-00», «завтра 17-30», but not «в 10-12», which leaves the hour open, nor «до 10-15 мешков» */
const WITH_DASH = russian`\<(?<before>(?:в|к|${UNTIL}|на|завтра|сегодня|${WEEKDAY}) (?<hour>\d{1,2}))-(?<minute>[0-5]\d)(?!\d|[.-]\d| ?(?:${MONTHS}|${ANY_UNIT}|[₽%])|${NUMBERED_THINGS})`;
const LONGEST_GUESS = 2;
/** Hours as clocks show them: «завтра в 17-30» and «завтра в 17.30» → «завтра в 17:30» */
export const withColons = (text: string): string =>
  replaceAllMatches(
    replaceAllMatches(text, WITH_POINT, ' $<before>:$<minute>'),
    WITH_DASH,
    (found, { before, hour, minute }) => {
      const hours = Number(minute) - Number(hour);
      return hours > 0 && hours <= LONGEST_GUESS ? found : ` ${before}:${minute}`;
    },
  );

/** «Без двадцати девять» in digits */
const TWENTY_TO = russian`\<без 2(?<hour>[1-9])(?=$|[,.;!?]| (?:утра|дня|вечера)\>)`;
const SPOKEN = russian`\<(?<at>(?:во?|ко?|до|на|с) )?(?:без (?<less>\d{1,2}|четверти)(?: минут)? (?<hour>\d{1,2}|час)|(?<past>пол|половин[аеуы]|четверть|\d{1,2} минут[аыу]?)(?<gap>[- ])?(?<next>[а-яё]{3,12}(?:ого|ьего)))\>(?<half> (?:утра|дня|вечера|ночи)\>)?`;

/**
 * «Без четверти три», «в полвосьмого вечера» and «в десять минут пятого» as «в 14:45», «в 19:30» and «в 16:10»: without
 * more words nobody means the night. «Половина второго ряда» is no hour.
 */
export const withSpokenHours = (text: string): string =>
  replaceAllMatches(
    withHoursBehindOn(withNamedHours(withColons(text))),
    SPOKEN,
    (found, { at, less, hour, past = '', gap, next = '', half = '' }) => {
      const minutes = /^четверт/i.test(less ?? past) ? 15 : Number.parseInt(less ?? past, 10) || 30;
      const full = less ? Number.parseInt(hour ?? '', 10) || 1 : (ordinalOf(next) ?? 13);
      if (full > 12 || minutes >= 60 || (gap && !at)) return found;
      const before = full - 1 || 12;
      const isLater = before < 12 && (half.endsWith('вечера') || (before < 7 && !/утра|ночи/.test(half)));
      return ` в ${isLater ? before + 12 : before}:${String(less ? 60 - minutes : minutes).padStart(2, '0')}`;
    },
  );

/** «Завтра вечером, часов в 7», «вечером позвони Оле в 7», but not «вечером ёлка, поэтому в 10» or «не вечером а утром в 8» */
const PART_BEFORE = russian`\<(?<part>${PART})(?:(?:(?! (?:${PART}|(?:после)?завтра|сегодня)\>)[^,.;!?]){0,60}|, ?(?:часов|часам|где-то|примерно)?)$`;
const PART_BEHIND = russian`^ (?<part>дн[её]м|вечером)\>`;

const partBeside = (text: string, time: RegExpMatchArray): string | undefined =>
  time.groups?.half ??
  text.slice(0, time.index).match(PART_BEFORE)?.groups?.part ??
  textAfter(time).match(PART_BEHIND)?.groups?.part;

const EVENING = russian`вечер`;
const NIGHT = russian`ноч`;
const DAYTIME = russian`дн|обед`;

/** An hour of the clock in that part of the day: «7 вечера», «12 ночи», but «11 часов дня» */
function hourIn(part: string, hour: number): number {
  const isEvening = says(part, EVENING);
  if (hour === 12) return isEvening || says(part, NIGHT) ? 0 : hour;
  return hour < (isEvening ? 12 : says(part, DAYTIME) ? 9 : 0) ? hour + 12 : hour;
}

/** «К двум», though «в 02:00» may be an hour of the night; «сегодня в 7», said at noon */
const isAfternoon = ({ hour = '', minute }: Record<string, string | undefined>, hourNow: number): boolean =>
  /^[1-4]$/.test(hour) ||
  (/^[5-9]$|^1[01]$/.test(hour) && !minute && Number(hour) <= hourNow && Number(hour) + 12 > hourNow);

/**
 * Where a text names its hour. A clear one («в 12:00», «в 9 утра») goes before a number beside a day, unless it belongs to
 * something else («завтра в 10 встреча, обед в 13:00»), and that before any other.
 */
export function timeIn(text: string): RegExpMatchArray | null {
  const times = allMatches(text, TIME).filter((one) => !numbersThings(one));
  const [clear, besideDay] = [times.find(isClear) ?? text.match(BARE_TIME), times.find(isBesideDay)];
  const isOfAnother = besideDay && clear && /[,.;]/.test(text.slice(besideDay.index, clear.index));
  return (isOfAnother ? besideDay : (clear ?? besideDay)) ?? times[0] ?? null;
}

/**
 * The time that a text names, null when it names none that exists. `hourNow` is the hour by now of what is to
 * be done today.
 */
export function timeOfDay(text: string, hourNow = 0): Hour | null {
  const time = timeIn(text);
  if (!time?.groups) return null;
  const spoken = Number(time.groups.hour);
  const part = partBeside(text, time) ?? (isAfternoon(time.groups, hourNow) ? 'вечером' : '');
  const hour = hourIn(part, spoken);
  const minute = Number(time.groups.minute ?? 0);
  // «До 24:00», but not «в 24 школу»
  const isMidnight = hour === 24 && time.groups.minute === '00';
  return (hour > 23 && !isMidnight) || minute > 59 ? null : { hour, minute };
}
