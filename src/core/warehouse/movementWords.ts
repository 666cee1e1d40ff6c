import { russian, says } from '../text/russianPattern.ts';
import { MOVEMENT_WORDS, type MovementWord, PAST, type StockMoveType } from './movementTable.ts';

type Form = Exclude<keyof MovementWord, 'type'> | 'cases';
/** As they stand in an order or a report of what was done: «выдача 5 дрелей», but not «исправь выдачу». */
const SAID: readonly Form[] = ['order', 'infinitive', 'told', 'noun'];
const ANYHOW: readonly Form[] = ['order', 'infinitive', 'told', 'cases'];
/** As they stand in a question or the name of a report. */
export const ASKED_MOVEMENT: readonly Form[] = ['told', 'cases', 'spoken'];

function formsOf(word: MovementWord, form: Form): string[] {
  const { order, noun } = word;
  if (form === 'order') return order ? [`${order}(?:те)?`] : [];
  if (form === 'cases') return noun ? [`${noun.replace(/(?:а|ие)$/, '')}[а-яё]{0,3}`] : [];
  const said = word[form];
  return said ? [said] : [];
}

/** Whole words, as a piece for `russian` patterns. */
export function movementWords(forms: readonly Form[] = SAID, type?: StockMoveType): string {
  const words = MOVEMENT_WORDS.filter((word) => !type || word.type === type);
  return `(?:${words.flatMap((word) => forms.flatMap((form) => formsOf(word, form))).join('|')})\\>`;
}

/** The same in every grammatical case: «в выдаче». */
export const anyMovementWord = (type?: StockMoveType): string => movementWords(ANYHOW, type);

const KINDS = (['written_off', 'received', 'issued', 'transferred'] as const).map((type) => ({
  type,
  ordered: russian`\<${anyMovementWord(type)}`,
  asked: russian`\<${movementWords(ASKED_MOVEMENT, type)}`,
}));

/** What a text does to the stock; null when it names no movement. */
export const movementNamed = (text: string): StockMoveType | null =>
  KINDS.find(({ ordered }) => says(text, ordered))?.type ?? null;

const LEFT = russian`\<(?:уш(?:ел|${PAST})|уход(?:ы|ов|ам|ит|ят|и${PAST})|отправ(?:и${PAST}|лен[аоы]?)|(?:от|у)(?:вез|нес)(?:${PAST})?|отвози${PAST})\>`;

/** The movements that a question or a report is about: «что продали и списали», «приходы». Whatever went has «ушло». */
export const movementsAsked = (text: string): StockMoveType[] =>
  KINDS.filter(({ type, asked }) => says(text, asked) || (type !== 'received' && says(text, LEFT))).map(
    ({ type }) => type,
  );

/** The kind that a text most likely means, ordered or told: «ушло» may be any, and is an issue most days. */
export function movementTold(text: string): StockMoveType | null {
  const asked = movementsAsked(text);
  return asked.includes('issued') ? 'issued' : (asked[0] ?? movementNamed(text));
}

/** «списать 2 кг» → «спиши 2 кг» */
export const asOrder = (text: string): string =>
  MOVEMENT_WORDS.reduce(
    (said, { order, infinitive }) =>
      order && infinitive ? said.replace(new RegExp(`^${infinitive}(?= )`, 'i'), order) : said,
    text,
  );
