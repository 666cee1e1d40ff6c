import { russian, says } from '../../../core/text/russianPattern.ts';
import { UNIT_WORD } from '../../../core/text/unitWords.ts';
import { dayAway } from '../../../core/time/dayAway.ts';
import { ANY_MONTH } from '../../../core/time/monthNames.ts';
import { addMoscowDays } from '../../../core/time/moscowDays.ts';
import { lastSuchDay, nextSuchDay } from '../../../core/time/suchDays.ts';
import { WEEKDAY } from '../../../core/time/weekdayNames.ts';
import {
  dayOfMonth,
  monthName,
  namedSpan,
  numberedYear,
  type Stretch,
  type StretchWords,
  saidDay,
  spanInPart,
  unnamed,
  weekdayName,
  weekend,
  wordedDate,
} from '../../../reports/period/stretches.ts';
import { TIME_PHRASE } from './russianTime.ts';

/** «через 3 дня», «через неделю», «на 3 дня» */
const AHEAD = russian`(?:через (?:(?<count>\d{1,3}) ?|(?!д))|(?:на|срок(?: (?:до|в))?) (?<days>\d{1,3}) ?(?=д))(?<unit>дн|день|недел|месяц|полгода|год)`;
/** «до 15.01.27», «15.01.27 в 10»; a bare «15.01.27» may be the number of anything. */
const NUMERIC_DATE = russian`(?:^|\s)(?:(?<until>до|ко?|на|срок) )?(?<day>\d{1,2})\.(?<month>\d{1,2})(?:\.(?<year>(?:\d\d)?\d\d))?(?=\.?(?:[\s,;!?)]|$))(?=(?<hour>,? (?:в|к|до) \d{1,2}\>(?! ${ANY_MONTH}))?)(?! ?(?:${UNIT_WORD}|(?:мм|см|тыс|руб|час|млн|млрд|дюйм)\w{0,4}\>|[₽%]))`;
const NAMED_DATE = russian`${wordedDate.words}`;
/** «за день до 10 января», «за 2 недели до 8 марта» */
const BEFORE_DATE = russian`\<за (?:(?<count>\d{1,2}) )?(?<unit>ден|дн|недел)[а-яё]{1,2} до \d`;

const ENDING = '(?:го|му|е)';
const PART_OF_DAY = '(?:утром|с утра|дн[её]м|в обед|вечером)';
/** «до 5 числа», «25-го в 10», but not «до 5-го этажа» */
const DAY_OF_MONTH = russian`(?:^|\s)(?:(?:до|ко?|на|во?|срок) )?(?<day>\d{1,2})(?:(?:-?${ENDING})? числ[аоу]\>|-${ENDING}(?=[.,;!?]? ?$|,? (?:(?:в|к|до) \d|${PART_OF_DAY})))`;

const AFTER_TOMORROW = russian`послезавтра`;
/** Not «завтрак». */
const TOMORROW = russian`завтра(?!к)`;
const END_OF_DAY = 'кон(?:ца|цу|це) (?:рабочего )?дня';
const TODAY = russian`сегодня|${END_OF_DAY}`;

const BY = '(?:до|ко?)';
/** «На выходные» and «на конец года» say when only by themselves or behind «задача»: «купить еду на выходные». */
const ALONE = '(?:^ ?(?:на )?|задач[ауи] )на';
const PARTS_OF_YEAR = [namedSpan, weekend, monthName];

const NEW_YEAR = russian`нов(?:ого|ому) год[ау]\>`;

/** Which day of a part of the calendar is meant. */
type DayIn = (stretch: Stretch, today: string) => string;
const lastDay: DayIn = (stretch, today) => stretch.next(today).to;
/** On a Saturday «до выходных» is the next Friday. */
const dayBefore: DayIn = (stretch, today) => {
  const { from, to } = stretch.next(today);
  return addMoscowDays(from > today ? from : stretch.next(addMoscowDays(to, 1)).from, -1);
};

const DAY_WORDS: readonly (readonly [before: string, stretches: readonly StretchWords[], dayIn: DayIn])[] = [
  // «в пятницу», «к 10 утра пятницы», «пятница 15:00»
  [
    String.raw`(?:(?:во?|на|${BY}|срок|дедлайн|${TIME_PHRASE}) |(?=${WEEKDAY},? (?:в )?\d{1,2}:\d{2}))`,
    [weekdayName],
    (stretch, today) => stretch.next(addMoscowDays(today, 1)).from,
  ],
  // «до конца недели», «в конце января»
  [`(?:${BY}|в|${ALONE}) кон(?:ец|ц[аеу]) `, [spanInPart, ...PARTS_OF_YEAR, numberedYear], lastDay],
  // «до выходных», «к марту»
  [`${BY} `, PARTS_OF_YEAR, dayBefore],
  // «в выходные», «на этой неделе»
  [`(?:во?|на(?= [а-я ]{0,12}(?:выходных|неделе))|${ALONE}) `, [namedSpan, weekend], lastDay],
];

const WORDINGS = DAY_WORDS.flatMap(([before, stretches, dayIn]) =>
  stretches.map((stretch) => ({ said: russian`\<${before}${stretch.words}`, stretch, dayIn })),
);

const NEXT_WEEK_PHRASE = '(?:на )?(?:следующей|будущей) недел[еи]';
const NEXT_WEEK = russian`${NEXT_WEEK_PHRASE}`;

const CALENDAR_PHRASE = DAY_WORDS.map(
  ([before, stretches]) => `${before}${unnamed(`(?:${stretches.map(({ words }) => words).join('|')})`)}`,
).join('|');

/** A piece for `russian` patterns: «завтра», «до пятницы», «к 5 марта», «через 3 дня». */
export const DAY_PHRASE = String.raw`(?:${NEXT_WEEK_PHRASE} )?(?:за (?:\d{1,2} )?(?:день|дня|дней|недел[юиь]) )?(?:${CALENDAR_PHRASE}|(?:(?:на|во?|${BY}) )?(?:послезавтра|завтра(?!к)|сегодня|${END_OF_DAY}|нов(?:ого|ому) год|вечера?|${WEEKDAY}|\d{1,2}\.\d{1,2}(?:\.(?:\d\d)?\d\d)?|${unnamed(wordedDate.words)}|${unnamed(dayOfMonth.words)})[а-яё]{0,3})(?: ${NEXT_WEEK_PHRASE})?(?: включительно)?(?: ${PART_OF_DAY})?|(?:через|на) (?:\d{1,3} ?)?(?:полчаса|дн|день|сут|недел|месяц|полгода|год|час|минут)[а-яё]{0,3}(?:(?: и)? \d{1,2} минут[аы]?)?`;

/** «Завтра купить подарок на 8 марта», but not «в среду 7 января» or «завтра начать и до 8 марта закончить» */
const ANOTHER_DAY_BEFORE = russian`\<(?<of>(?:за|от|на|про) )?(?<day>(?:после)?завтра|сегодня|(?:во?|до|ко?) ${WEEKDAY})(?: ${PART_OF_DAY})?(?: ${TIME_PHRASE})? [а-яё]{3,20}\>(?!.{0,99} (?:до|срок) ?$)[^,.;:]{0,99}$`;

/** Deadlines mean the next such day, records that were made the last one. */
export type Side = 'next' | 'last';

/** The day a text names, undefined when it names none, null for one that the calendar lacks. */
export function dayOf(said: string, today: string, side: Side = 'next'): string | undefined | null {
  const text = said.toLowerCase().replace(NEW_YEAR, 'января');
  const numeric = text.match(NUMERIC_DATE);
  const { year, until, hour } = numeric?.groups ?? {};
  // «Купить краску 7.1 завтра»
  const isNumber = numeric && !until && !hour;
  if (isNumber && year?.length === 2) return null;
  const besideNumber = isNumber && !year && dayOf(text.replace(numeric[0], ' '), today, side);
  if (besideNumber) return besideNumber;
  const match = numeric ?? text.match(NAMED_DATE) ?? text.match(DAY_OF_MONTH);
  const last = match ?? text.match(TOMORROW);
  const first = text.slice(0, last?.index ?? 0).match(ANOTHER_DAY_BEFORE)?.groups;
  if (first?.day && !first.of) return dayOf(first.day, today, side);
  if (match?.groups) {
    const found = (side === 'next' ? nextSuchDay : lastSuchDay)(saidDay(match.groups, today), today) ?? null;
    const { count = 1, unit } = text.match(BEFORE_DATE)?.groups ?? {};
    return found && unit ? dayAway(found, -Number(count), unit) : found;
  }

  const { count, days = count ?? 1, unit } = text.match(AHEAD)?.groups ?? {};
  if (unit) return dayAway(today, Number(days), unit);
  if (says(text, AFTER_TOMORROW)) return addMoscowDays(today, 2);
  if (says(text, TOMORROW)) return addMoscowDays(today, 1);
  return says(text, TODAY) ? today : inCalendar(text, today, side);
}

/** Of what is over by now no deadline can speak: «разобрать жалобы, что пришли в прошлый четверг». */
function inCalendar(text: string, today: string, side: Side): string | undefined {
  const nextWeek = text.match(NEXT_WEEK)?.[0];
  for (const { said, stretch, dayIn } of WORDINGS) {
    const match = text.match(said);
    if (!match) continue;
    const meant = stretch.read({ ...match.groups, after: match.groups?.after ?? nextWeek }, today);
    const { from, to } = meant.last(today);
    if (side === 'last' && from === to) return to;
    const day = dayIn(meant, today);
    if (side === 'next' && day >= today) return day;
  }
  return undefined;
}
