import { normalizeForMatch } from '../../../../core/text/normalizeText.ts';
import { numeralsToDigits, ordinalOf } from '../../../../core/text/numerals.ts';
import { listenTo } from './heard.ts';

/** Words of two letters say little, and numbers tell titles apart: «на 12-м карте», «пятый вольер». */
const shortNumbers = (text: string): string[] =>
  normalizeForMatch(numeralsToDigits(text))
    .split(' ')
    .map((word) => String(ordinalOf(word) ?? word))
    .filter((word) => /^\d{1,2}$/.test(word));

/** Tells of a title which of its words and numbers somebody has said. In the name of an item a number may be an amount. */
export function listenToTitles(text: string, listen: typeof listenTo = listenTo): (title: string) => string[] {
  const heard = listen(text);
  const numbers = shortNumbers(text);
  return (title) => [...heard(title), ...shortNumbers(title).filter((number) => numbers.includes(number))];
}
