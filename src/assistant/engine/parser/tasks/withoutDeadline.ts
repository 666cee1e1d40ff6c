import { numeralsToDigits } from '../../../../core/text/numerals.ts';
import { russian, says } from '../../../../core/text/russianPattern.ts';
import { currentTime } from '../../../../core/time/currentTime.ts';
import { DEADLINE_PHRASE, parseRussianDateTime } from '../russianDate.ts';
import { withSpokenHours } from '../russianTime.ts';

const SAYS_WHEN = russian`^ ?(?:(?:(?:срок|дедлайн) )?${DEADLINE_PHRASE}|срок (?:(?:до|в) )?\d{1,3} ?дн[а-яё]{1,2}) ?$`;
/** «Сверить остатки на 31 декабря», «устроить вечер» */
const SAYS_WHAT = russian`^(?:на \d{1,2}(?:\.| [а-яё]{3,8}[ая]\>)|вечер$)`;
/** «Передать Оле, что завтра собрание»: the day belongs to what is told. */
const CLAUSE = russian`^(?:что|чтобы|ли|когда|если|кто|где|как|сколько)$`;
/** «акт от 5 декабря», «план на вечер» */
const PREPOSITION = russian`^(?:на|от|за|со?|по|из|для|про|об?)$`;
const LONGEST_PHRASE = 7;
/** Whatever follows is a letter, and its days are its own. */
const TEXT_READ = 500;

interface Phrase {
  text: string;
  from: number;
  to: number;
}

/**
 * A task's text without the words that its deadline was read from: «завтра в десять позвонить в банк» → «позвонить в
 * банк». Other days in it stay: «завтра напомнить о собрании в пятницу».
 */
export function withoutDeadline(order: string): string {
  const { phrases, momentOf } = timesIn(order);
  const due = momentOf(order.slice(0, TEXT_READ));
  const sayDue = (some: readonly Phrase[]) => momentOf(some.map(({ text }) => text).join(' ')) === due;
  const needed = phrases.reduceRight((kept, phrase) => {
    const others = kept.filter((one) => one !== phrase);
    return sayDue(others) ? others : kept;
  }, phrases);
  return sayDue(needed) ? without(order, needed) : order;
}

/** The same without any day: neither goods nor places are called by one. */
export const withoutTimes = (order: string): string => without(order, timesIn(order).phrases);

const FIRST_MARK = /^ ?[.,;]/;
const LAST_MARK = /[.,;]$/;

/** Where marks stood on both sides of a phrase, one is left: «помыть пол. Завтра, в цехе» → «помыть пол, в цехе» */
const without = (order: string, phrases: readonly Phrase[]): string =>
  phrases.reduceRight((rest, { from, to }) => {
    const before = rest.slice(0, from).trimEnd();
    const behind = rest.slice(to);
    return (FIRST_MARK.test(behind) ? before.replace(LAST_MARK, '') : before) + behind;
  }, order);

function timesIn(order: string) {
  const now = currentTime();
  const momentOf = (words: string) => parseRussianDateTime(words, { now });
  return { momentOf, phrases: phrasesOfTime(order.slice(0, TEXT_READ), momentOf) };
}

/** All places that say when, and nothing else. */
function phrasesOfTime(text: string, momentOf: (words: string) => string | null): Phrase[] {
  const words = [...text.matchAll(/[^\s,;]+/g)];
  const clause = words.findIndex(([word]) => says(word, CLAUSE));
  const last = clause < 0 ? words.length : clause;
  const phrases: Phrase[] = [];
  for (let at = 0; at < last; at += 1) {
    if (says(words[at - 1]?.[0], PREPOSITION) && !says(words[at][0], PREPOSITION)) continue;
    for (let end = Math.min(last, at + LONGEST_PHRASE); end > at; end -= 1) {
      const said = words.slice(at, end).map(([word]) => word.replace(/[.:!?]+$/, ''));
      const phrase = said.join(' ');
      const isTime = says(withSpokenHours(numeralsToDigits(phrase)), SAYS_WHEN) && !says(phrase, SAYS_WHAT);
      // «завтра в 10 домов» says «завтра».
      if (!isTime || momentOf(`${phrase} ${words[end]?.[0] ?? ''}`) !== momentOf(phrase)) continue;
      const lastWord = said[said.length - 1];
      phrases.push({ text: phrase, from: words[at].index, to: words[end - 1].index + lastWord.length });
      at = end - 1;
      break;
    }
  }
  return phrases;
}
