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
 * банк». Other days in it stay.
 */
export function withoutDeadline(order: string): string {
  const text = order.slice(0, TEXT_READ);
  const now = currentTime();
  const momentOf = (words: string) => parseRussianDateTime(words, { now });
  const due = momentOf(text);
  const phrases = due ? phrasesOfTime(text, momentOf) : [];
  const all = { phrases, text: phrases.map((phrase) => phrase.text).join(' ') };
  const choices = [all, ...phrases.map((phrase) => ({ phrases: [phrase], text: phrase.text }))];
  const meant = choices.find((choice) => momentOf(choice.text) === due)?.phrases ?? [];
  return (
    meant.reduceRight((rest, { from, to }) => rest.slice(0, from).trimEnd() + rest.slice(to), text) +
    order.slice(TEXT_READ)
  );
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
