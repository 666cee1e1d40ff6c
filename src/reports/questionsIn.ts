import { normalizeText } from '../core/text/normalizeText.ts';
import { russian, says } from '../core/text/russianPattern.ts';
import { movementsAsked } from '../core/warehouse/movementWords.ts';
import { withoutPeriod } from './period/spokenPeriods.ts';
import { MOVEMENTS } from './requests/requestWords.ts';
import { addsNothing } from './requests/unreadWords.ts';

export const ASKS_BALANCE = russian`\<оста(?:л|нет|т(?:ок|к))`;
const MOVED_OR_LEFT = russian`\<(?:${MOVEMENTS}|оста(?:лось|лся|лась|лись|ток|тки)\>)`;

/** «Сколько сена осталось» and «ушло»: «сколько сена ушло» */
export const askedOf = (question: string, moved: string): string =>
  says(question, MOVED_OR_LEFT) ? question.replace(MOVED_OR_LEFT, ` ${moved.trim()}`) : `${moved.trim()} ${question}`;

const NEXT_QUESTION = /(?:,| и|, и|,? а) (?=(?:сколько|что)\s)/i;
/** «Сколько сахара и сколько денег в кассе» */
const OF_MONEY = russian`\<(?:ден[её]?г|касс|сч[её]т)`;
const NAMES_MONEY = russian`^(?:ден|счет)`;

/** «Сколько ушло за неделю» leaves open of what. */
const isOpen = (question: string): boolean =>
  withoutPeriod(question.replace(MOVED_OR_LEFT, ' '))
    .split(/[^а-яa-z\d]+/)
    .every((word) => !word || (addsNothing(word) && !says(word, NAMES_MONEY)));

const hasPeriod = (question: string): boolean => withoutPeriod(question) !== normalizeText(question);

/** «Сколько льна осталось и сколько ушло за неделю»: the balance of today, and the movements of their own days. */
export function questionsIn(message: string): string[] {
  const parts = message.split(NEXT_QUESTION);
  const moving = parts.filter((part) => movementsAsked(part).length > 0);
  const balance = parts.find((part) => !moving.includes(part));
  const isTwo = balance
    ? (moving.length === 1 && says(balance, ASKS_BALANCE)) || parts.filter((part) => says(part, OF_MONEY)).length === 1
    : parts.every(hasPeriod);
  if (parts.length !== 2 || !isTwo) return [message];
  return parts.map((part, at) => {
    const other = parts[1 - at];
    const [moved] = part.match(MOVED_OR_LEFT) ?? [];
    if (!moved || !isOpen(part) || isOpen(other)) return part;
    return `${withoutPeriod(askedOf(other, moved))} ${part.replace(MOVED_OR_LEFT, ' ').replace(/сколько|что/i, '')}`;
  });
}
