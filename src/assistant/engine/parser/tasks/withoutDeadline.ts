import { russian, says } from '../../../../core/text/russianPattern.ts';
import { ANY_MONTH } from '../../../../core/time/monthNames.ts';
import { datesInDigits, eachWithMonth } from '../../../../core/time/spokenDates.ts';
import { TIME } from '../../../../reports/period/unclearPeriods.ts';
import { DEADLINE_PHRASE, isHourReadBefore, parseRussianDateTime, whenSaid } from '../../dates/russianDate.ts';
import { withSpokenHours } from '../../dates/russianTime.ts';
import { readRepetition } from './repetition.ts';

const SAYS_WHEN = russian`^ ?(?:(?:(?:срок|дедлайн) )?${DEADLINE_PHRASE}|утром|в обед|срок (?:(?:до|в) )?\d{1,3} ?дн[а-яё]{1,2}) ?$`;
/** «Сверить остатки на 31 декабря», «устроить вечер»: behind other words these are no deadline. */
const SAYS_WHAT = russian`^(?:на \d{1,2}(?:\.| [а-яё]{3,8}[ая]\>)|вечер$)`;
/** «Передать Оле, что завтра собрание»: the day belongs to what is told. */
const CLAUSE = russian`^(?:что|чтобы|ли|когда|если|кто|где|как|сколько)$`;
/** «акт от 5 декабря», «план на вечер» */
const PREPOSITION = russian`^(?:на|от|за|со?|по|из|для|про|об?)$`;
const LONGEST_PHRASE = 7;
/** Whatever follows is a letter, and its days are its own. */
const TEXT_READ = 500;

/** «завтра и в пятницу», «в 8 и в 20», «в 8 утра и 8 вечера» */
const SEVERAL = russian`\<(?:${DEADLINE_PHRASE}|утром),? (?:и|или) (?:${DEADLINE_PHRASE}\>|(?:утром|вечером)\>|\d{1,2}(?::\d{2}| (?:утра|дня|вечера|ночи)\>|[.,;!?]?$))`;

/** Whether somebody has told several times, of which a task can hold one. */
export const namesSeveralTimes = (order: string): boolean =>
  says(withSpokenHours(eachWithMonth(datesInDigits(order.slice(0, TEXT_READ)))), SEVERAL);

const ENGLISH = String.raw`(?:by|before|after|until|in) (?:[a-z]{1,10} ){0,3}(?:days|week|month|year|spring|summer|autumn|fall|winter|holidays?|(?:jan|febr)uary|march|april|june|july|august|(?:septem|octo|novem|decem)ber)|(?:on|at) (?:\d{1,2}(?::\d\d)?(?:[ap]m)?|[a-z]{3,6}day) (?:and|or) (?:(?:on|at) )?[a-z\d:]{1,10}`;
/** «31 апреля», «до 30.02.2027»: no calendar has them. */
const NO_DAY = String.raw`(?:(?:до|ко?|на) )?(?:(?:3[01] феврал|31 (?:апрел|июн|сентябр|ноябр))я|(?:3[01]\.02|31\.(?:04|06|09|11))(?:\.(?:\d\d){1,2})?(?!\.\d))`;
const UNCLEAR = russian`\<(?<when>(?:до|ко?|во?|через|после|перед|в течение|на(?= (?:дн|праздник|каникул))) (?:[а-яё]{3,12} ){0,2}${TIME}[а-яё]{0,4}|через день|${NO_DAY}|${ENGLISH})\>`;

/** «к лету», «после праздников»: what tells a time, but no day. */
export const unclearTime = (title: string): string | undefined => title.match(UNCLEAR)?.groups?.when;

interface Phrase {
  text: string;
  hasHour: boolean;
  from: number;
  to: number;
}

/** Deadlines are only compared here, so any moment will do to count them from. */
const SOME_MOMENT = new Date('2026-02-03T04:05:00Z');
const momentOf = (words: string): string | null => parseRussianDateTime(words, { now: SOME_MOMENT });

/**
 * A task's text without the words that its deadline was read from: «завтра в десять позвонить в банк» → «позвонить в
 * банк». Other days in it stay: «завтра напомнить о собрании в пятницу».
 */
export function withoutDeadline(said: string): string {
  const order = readRepetition(said)?.rest ?? said;
  if (namesSeveralTimes(order)) return order;
  const phrases = phrasesOfTime(order);
  const due = momentOf(order.slice(0, TEXT_READ));
  // «В 31.02» is no day: without it nobody could tell when.
  if (!due) return order;
  const sayDue = (some: readonly Phrase[]) => momentOf(some.map(({ text }) => text).join(' ')) === due;
  const needed = phrases.reduceRight((kept, phrase) => {
    const others = kept.filter((one) => one !== phrase);
    return !phrase.hasHour && sayDue(others) ? others : kept;
  }, phrases);
  if (!sayDue(needed)) return order;
  return without(
    order,
    needed.filter((phrase) => !endsSpan(phrase, order)),
  );
}

const SPAN_BEGINS = russian`\<со? \d[^,;]{0,20} $`;
const SPAN_ENDS = russian`^до \d\S{0,9}(?: ${ANY_MONTH})?$`;
/** «Дежурить с 15 до 20 января»: the title tells how long. */
const endsSpan = ({ text, from }: Phrase, order: string): boolean =>
  says(text, SPAN_ENDS) && says(order.slice(0, from), SPAN_BEGINS);

/** The same without any day: neither goods nor places are called by one. */
export const withoutTimes = (order: string): string => without(order, phrasesOfTime(order));

const FIRST_MARK = /^ ?[.,;]/;
const LAST_MARK = /[.,;]$/;

/** Where marks stood on both sides of a phrase, one is left: «помыть пол. Завтра, в цехе» → «помыть пол, в цехе» */
const without = (order: string, phrases: readonly Phrase[]): string =>
  phrases.reduceRight((rest, { from, to }) => {
    const before = rest.slice(0, from).trimEnd();
    const behind = rest.slice(to);
    return (FIRST_MARK.test(behind) ? before.replace(LAST_MARK, '') : before) + behind;
  }, order);

/** All places that say when, and nothing else. */
function phrasesOfTime(said: string): Phrase[] {
  const order = said.slice(0, TEXT_READ);
  const words = [...order.matchAll(/[^\s,;]+/g)];
  const clause = words.findIndex(([word]) => says(word, CLAUSE));
  const last = clause < 0 ? words.length : clause;
  const phrases: Phrase[] = [];
  for (let at = 0; at < last; at += 1) {
    if (says(words[at - 1]?.[0], PREPOSITION) && !says(words[at][0], PREPOSITION)) continue;
    for (let end = Math.min(last, at + LONGEST_PHRASE); end > at; end -= 1) {
      const place = placeOf(words.slice(at, end));
      const isTime = says(withSpokenHours(datesInDigits(place.text)), SAYS_WHEN);
      if (!isTime || (at > 0 && says(place.text, SAYS_WHAT))) continue;
      const phrase = { ...place, hasHour: isHourReadBefore(place.text, place.text.length) };
      if (!isRead(phrase, order, phrases.at(-1))) continue;
      phrases.push(phrase);
      at = end - 1;
      break;
    }
  }
  return phrases;
}

function placeOf(words: readonly RegExpMatchArray[]): Omit<Phrase, 'hasHour'> {
  const said = words.map(([word]) => word.replace(/[.:!?]+$/, ''));
  const text = said.join(' ');
  const [first, last] = [words[0], words[words.length - 1]].map(({ index = 0 }) => index);
  return { text, from: first, to: last + said[said.length - 1].length };
}

/**
 * Whether the deadline was read from all of the phrase. Of «обед в 5 класс завтра в 12:00» the five was not, and of the
 * second day in «концерт 7 января, рояль настроить 6-го в 10» only the hour.
 */
function isRead({ text, hasHour, from, to }: Phrase, order: string, before?: Phrase): boolean {
  if (hasHour && (isHourReadBefore(order, from) || !isHourReadBefore(order, to))) return false;
  const [named, due] = [text, order].map((words) => whenSaid(words, { now: SOME_MOMENT }));
  const isApart = !before || /\p{L}/u.test(order.slice(before.to, from));
  return !isApart || !named?.time || !named.day || named.day === due?.day;
}
