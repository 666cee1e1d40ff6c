/*
 * Turns an English order, or a short answer about time, into Russian wording by running lists of
 * regular expressions over it. An order is recognised by its opening words, which are swapped for
 * a Russian opening; the rules chosen for that opening then rewrite dates, times or amounts and
 * leave the other words alone. The word tables serve twice, as alternatives inside the patterns
 * and as lookups for the replacement. Rules run in sequence on each other's output, so their order
 * matters.
 */
import { MONTHS } from '../time/monthNames.ts';

/**
 * The accusative, because `onWeekday` puts "в" before it: "by Friday" becomes "в пятницу".
 */
const WEEKDAYS: Readonly<Record<string, string>> = {
  monday: 'понедельник',
  tuesday: 'вторник',
  wednesday: 'среду',
  thursday: 'четверг',
  friday: 'пятницу',
  saturday: 'субботу',
  sunday: 'воскресенье',
};
/**
 * The position is the month's index in `MONTHS`, so the order must match that table.
 */
const ENGLISH_MONTHS = ['jan', 'feb', 'mar', 'apr', 'may', 'jun', 'jul', 'aug', 'sep', 'oct', 'nov', 'dec'];
const PARTS_OF_DAY: Readonly<Record<string, string>> = {
  morning: 'утром',
  afternoon: 'днём',
  evening: 'вечером',
  night: 'вечером',
};
const SPANS: Readonly<Record<string, string>> = {
  minute: 'минут',
  hour: 'час',
  day: 'дней',
  week: 'недель',
  month: 'месяцев',
};
/**
 * The genitive, which follows "до конца".
 */
const ENDING: Readonly<Record<string, string>> = {
  week: 'недели',
  month: 'месяца',
  quarter: 'квартала',
  year: 'года',
};
const REPEATED: Readonly<Record<string, string>> = {
  weekday: 'по будням',
  weekend: 'по выходным',
  morning: 'каждое утро',
  evening: 'каждый вечер',
  day: 'каждый день',
  week: 'каждую неделю',
  month: 'каждый месяц',
  quarter: 'каждый квартал',
  year: 'каждый год',
};
/**
 * The index is the number itself; the empty entry at 0 puts "one" at 1.
 */
const COUNTS = ['', 'one', 'two', 'three', 'four', 'five', 'six', 'seven', 'eight', 'nine', 'ten'];
const UNITS: Readonly<Record<string, string>> = {
  bag: 'мешков',
  box: 'коробок',
  pack: 'упаковок',
  bottle: 'бутылок',
  bucket: 'вёдер',
  roll: 'рулонов',
  sheet: 'листов',
  pair: 'пар',
  set: 'комплектов',
  piece: 'шт',
  pc: 'шт',
  kg: 'кг',
  g: 'г',
  ton: 'т',
  litre: 'л',
  liter: 'л',
  l: 'л',
  metre: 'м',
  meter: 'м',
  m: 'м',
};

/**
 * `say` receives the named groups of a match. A rule whose pattern names no group must ignore the
 * argument, since `replace` then passes something else last.
 */
type Rule = readonly [pattern: RegExp, say: (groups: Record<string, string | undefined>) => string];

/**
 * Keys go into the patterns unescaped, and matches are lowercased before the lookup, so a new key
 * must be lower case and free of pattern signs.
 */
const anyOf = (words: Readonly<Record<string, string>>): string => Object.keys(words).join('|');
const WEEKDAY = `(?<weekday>${anyOf(WEEKDAYS)})`;
/**
 * Only the first three letters are captured, which is what `date` looks up; "September" and
 * "Sept." both give "sep".
 */
const MONTH = `(?<month>${ENGLISH_MONTHS.join('|')})(?:[a-z]{0,6}\\b\\.?)`;
const DAY = String.raw`(?<day>\d{1,2})(?:st|nd|rd|th)?`;
const YEAR = String.raw`(?:,? (?<year>20\d\d))?`;
const TERM = '(?:(?:with (?:a )?)?deadline:?|no later than|by|on|until|till|before|due(?: by| on)?:?)';
const BY = `(?:(?:${TERM}|for) )?`;
const AT = '(?:at|by|no later than|until|till|before|from) ';
/**
 * Looks ahead without consuming. It keeps "by the 5th floor" from being read as a date, while "by
 * the 5th" becomes "до 5 числа".
 */
const ENDS = `(?=$|[,.;!?]| (?:at|by) )`;
/**
 * Bare alternatives: wrap them in a group wherever they are inserted.
 */
const COUNT = `\\d{1,3}|an?|${COUNTS.slice(1).join('|')}`;
/** The hour, and not "at 10 Baker Street". */
const NOTHING_COUNTED = `(?=$|[,.;!?]| (?:on|by|to|and|with|about|[а-яё]))`;

/**
 * The character before the words is consumed by the match, so it has to be put back through
 * `before`. A pattern with alternatives at its top level needs a group of its own, or the checks
 * at either end would cover only one of them.
 */
const when = (pattern: string, say: Rule[1]): Rule => [
  // "Tomorrow's meeting" says what the task is about.
  new RegExp(String.raw`(?<before>^|[^\w-])${pattern}(?![\w-]|['’]s)`, 'gi'),
  (groups) => `${groups.before}${say(groups)}`,
];
/**
 * "three" gives 3 by its index and "12" gives 12 by parsing. "a", "an" and a missing count fail
 * both ways and give 1.
 */
const numberOf = (count = ''): number =>
  Math.max(COUNTS.indexOf(count.toLowerCase()), 0) || Number.parseInt(count, 10) || 1;
const date: Rule[1] = ({ day, month = '', year = '' }) =>
  `${day} ${MONTHS[ENGLISH_MONTHS.indexOf(month.toLowerCase())]} ${year}`.trim();
/**
 * Expects an hour already on the 24-hour clock: the am/pm rule turns 3 pm into 15 and 12 am into 0
 * first. Without minutes, 15 becomes "в 15:00".
 */
const clock = (hour: string | undefined, minute = '00') => `в ${hour}:${minute}`;
/** "3/15", as English screens write dates; "15/3" can only be meant the other way. */
const numericDate: Rule[1] = ({ first, second, year = '' }) => {
  // A first number above 12 can't be a month, so "3/15" and "15/3" both give "15.03". The year
  // arrives with its slash, so "/2030" becomes ".2030".
  const [month = '', day] = Number(first) > 12 ? [second, first] : [first, second];
  return `${day}.${month.padStart(2, '0')}${year.replace('/', '.')}`;
};
const every: Rule[1] = ({ of = '', count, unit = '' }) => {
  // "The menu for every day" comes once.
  if (of) return `${of}every ${count ? `${count} ` : ''}${unit}`;
  // Without a count the phrase is fixed: "every week" is "каждую неделю".
  if (!count) return REPEATED[unit.toLowerCase()] ?? unit;
  // "every other month" counts as 2, and "every 3 weeks" becomes "каждые 3 недель".
  return `каждые ${count === 'other' ? 2 : numberOf(count)} ${SPANS[unit.toLowerCase()]}`;
};
/**
 * `other` is the second day of "every Monday and Thursday", which becomes "каждый понедельник и
 * четверг".
 */
const everyWeekday: Rule[1] = ({ weekday = '', other }) =>
  `каждый ${WEEKDAYS[weekday.toLowerCase()]}${other ? ` и ${WEEKDAYS[other.toLowerCase()]}` : ''}`;
const onWeekday: Rule[1] = ({ weekday = '' }) => `в ${WEEKDAYS[weekday.toLowerCase()]}`;

/** The first that fits takes the words. */
const DEADLINES: readonly Rule[] = [
  when(`every ${WEEKDAY}(?:(?:,| and|, and) (?<other>${anyOf(WEEKDAYS)}))?`, everyWeekday),
  when(`(?<of>for )?every (?:(?<count>other|${COUNT}) (?=${anyOf(SPANS)}))?(?<unit>${anyOf(REPEATED)})s?`, every),
  when(`every ${MONTH} ${DAY}`, (groups) => `каждое ${date(groups)}`),
  when(`${BY}(?:the )?day after tomorrow`, () => 'послезавтра'),
  when(`${BY}tomorrow`, () => 'завтра'),
  when(`${BY}today`, () => 'сегодня'),
  when('tonight', () => 'сегодня вечером'),
  when(`${BY}(?:the )?end of (?:the )?day`, () => 'до конца дня'),
  when(
    `(?:${BY}|at )(?:the )?end of (?:the |this |(?<next>next ))?(?<span>${anyOf(ENDING)})`,
    ({ next, span = '' }) =>
      `до конца ${next ? (/week/i.test(span) ? 'следующей ' : 'следующего ') : ''}${ENDING[span.toLowerCase()]}`,
  ),
  when(`${BY}next week`, () => 'через неделю'),
  when(`${BY}next ${WEEKDAY}`, (groups) => `${onWeekday(groups)} на следующей неделе`),
  when(`(?:${TERM}|this) ${WEEKDAY}`, onWeekday),
  when(`(?:for )?${WEEKDAY}(?=$|[,.;!?]| (?:at|by|morning|afternoon|evening|night${ENDS}|\\d))`, onWeekday),
  when(`${BY}(?:the )?${DAY} (?:of )?${MONTH}${YEAR}`, date),
  when(`${BY}${MONTH} ${DAY}${YEAR}`, date),
  when(
    String.raw`${BY}(?<year>20\d\d)-(?<month>\d\d)-(?<day>\d\d)`,
    ({ day, month, year }) => `${day}.${month}.${year}`,
  ),
  when(String.raw`${TERM} (?<first>\d{1,2})/(?<second>\d{1,2})(?<year>/20\d\d)?`, numericDate),
  when(String.raw`${TERM} the (?<day>\d{1,2})(?:st|nd|rd|th)${ENDS}`, ({ day }) => `до ${day} числа`),
  when(
    `(?:(?<by>by|before|until|till) (?:the )?|(?:on|at|over) the |(?=this|next))(?:this |(?<next>next ))?weekend`,
    ({ by, next }) => (by ? `до ${next ? 'следующих ' : ''}выходных` : `в ${next ? 'следующие ' : ''}выходные`),
  ),
  when('this week', () => 'на этой неделе'),
  when('(?:(?<next>next)|this) month', ({ next }) => `в ${next ? 'следующем' : 'этом'} месяце`),
  when(
    `(?:in|within) (?<count>${COUNT}) (?<span>${anyOf(SPANS)})s?`,
    ({ count, span = '' }) => `через ${numberOf(count)} ${SPANS[span.toLowerCase()]}`,
  ),
  when('in half an hour', () => 'через полчаса'),
  when(
    String.raw`(?:${AT})?(?<hour>\d{1,2})(?:[:.](?<minute>\d\d))? ?(?<half>[ap])\.?m\b\.?`,
    ({ hour, minute, half }) => clock(String((Number(hour) % 12) + (half?.toLowerCase() === 'p' ? 12 : 0)), minute),
  ),
  when(String.raw`${AT}(?<hour>\d{1,2}):(?<minute>\d\d)`, ({ hour, minute }) => clock(hour, minute)),
  when(String.raw`${AT}(?<hour>\d{1,2})(?: o['’]clock)?${NOTHING_COUNTED}`, ({ hour }) => `в ${hour}`),
  when(`${AT}noon`, () => 'в 12:00'),
  when(`${AT}midnight`, () => 'в полночь'),
  [
    new RegExp(`(?<day>[а-я]|in the|this) (?<part>${anyOf(PARTS_OF_DAY)})\\b`, 'gi'),
    ({ day = '', part = '' }) => `${/[а-я]/.test(day) ? `${day} ` : ''}${PARTS_OF_DAY[part.toLowerCase()]}`,
  ],
];

/**
 * Thousands separators go first: "1,200 kg" becomes "1200 kg", then "1200 кг". The unit rule
 * captures just the last digit before the unit, which is enough because the earlier digits stay in
 * place, and it drops a following "of": "5 bags of cement" becomes "5 мешков cement".
 */
const AMOUNTS: readonly Rule[] = [
  [/(?<whole>\d{1,3}(?:,\d{3})+)(?![\d,])/g, ({ whole = '' }) => whole.replaceAll(',', '')],
  [
    new RegExp(String.raw`(?<digit>\d) ?(?<unit>${anyOf(UNITS)})(?:e?s)?\b\.?(?: of\b)?`, 'gi'),
    ({ digit, unit = '' }) => `${digit} ${UNITS[unit.toLowerCase()]}`,
  ],
  [/\b(?:reason|because)\b/gi, () => 'причина'],
];

/**
 * The second rule looks for the Russian heading that the first has written, so the two can't be
 * swapped.
 */
const MATERIALS: readonly Rule[] = [
  [/\bMaterials: /g, () => 'Материалы: '],
  [/(?<list>Материалы: [^.]*) and (?=\d)/g, ({ list }) => `${list} и `],
  [/\bFrom → To: /g, () => 'Откуда → Куда: '],
];

/**
 * The first entry whose `begins` fits is used. The first one wants ":" or " to" right after
 * "task", which leaves "task for the engineer:" to the second.
 */
const ORDERS: readonly { begins: RegExp; inRussian: string; rules: readonly Rule[] }[] = [
  { begins: /^create (?:a )?(?:new )?task(?::| to\b) */i, inRussian: 'Создай задачу: ', rules: DEADLINES },
  // The example of the help.
  {
    begins: /^create a task for the engineer: /i,
    inRussian: 'Создай задачу инженеру: ',
    rules: [...MATERIALS, ...DEADLINES],
  },
  { begins: /^write off (?:from )?stock: */i, inRussian: 'Списать со склада: ', rules: AMOUNTS },
];

/**
 * Each rule sees the text as the previous ones left it. The last argument that `replace` hands
 * over is the object of named groups.
 */
const inRussian = (english: string, rules: readonly Rule[]): string =>
  rules.reduce((text, [pattern, say]) => text.replace(pattern, (...found) => say(found.at(-1))), english);

/** "On Monday and Thursday": a task holds one of them, and its title shall not be half Russian. */
const SEVERAL_TIMES = /[а-яё\d] (?:and|or) (?:во? |\d{1,2}[.!]?$)/;

/** Answers to questions, as English texts offer them. */
const ANSWERS: Readonly<Record<string, string>> = { yes: 'да', no: 'нет', 'the last one': 'последнюю' };

/**
 * An order as English pages begin it, for the rules that read Russian alone. When and how much are said in Russian; what
 * it is about stays as it was written, and so do the records that come of it.
 */
export function orderInRussian(english: string): string | undefined {
  // The `begins` patterns carry no "g" flag: with it, `test` would remember its position and the
  // next call could miss.
  const order = ORDERS.find(({ begins }) => begins.test(english));
  if (order) {
    const task = english.replace(order.begins, '');
    const said = inRussian(task, order.rules);
    // "call on Monday and Thursday" turns into "call в понедельник and в четверг", which
    // `SEVERAL_TIMES` recognises by the "and" left between two Russian times. The task then keeps
    // its English words after the Russian opening.
    return order.inRussian + (SEVERAL_TIMES.test(said) ? task : said);
  }
  // "Tomorrow at 10" is the whole answer to a question.
  const moment = inRussian(english, DEADLINES);
  // Counts as an answer only if a rule changed something and no Latin letter remains: "Tomorrow at
  // 10" gives "завтра в 10", while "call tomorrow" still holds "call" and is dropped.
  const answer = moment === english || /[a-z]/i.test(moment) ? undefined : moment;
  // One closing "." or "!" is ignored, so "Yes." gives "да". An undefined result sends
  // `russianTextOf` on to search the dictionary.
  return answer ?? ANSWERS[english.toLowerCase().replace(/[.!]$/, '')];
}
