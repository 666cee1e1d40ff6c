import { isMoneyAccount } from '../../../../core/money/ledger.ts';
import { itemStems, nameStems } from '../../../../core/text/matchNames.ts';
import { normalizeForMatch } from '../../../../core/text/normalizeText.ts';
import { numeralsToDigits, sizesToDigits } from '../../../../core/text/numerals.ts';
import type { Asset } from '../../../../core/warehouse/warehouseTypes.ts';
import { unitOfAmount, unitOfWord } from '../../parser/stock/units.ts';
import { BORDER } from './clauses.ts';
import { listenTo } from './heard.ts';
import type { KnownStock } from './knownRecords.ts';
import { tellsOfDeed } from './spokenMovement.ts';

const SMALL_WORD = /^(?:[авикосуя]|во|да|для|до|ещё|еще|за|из|ко|мне|мы|на|нам|не|от|по|со|там|у)$/;

/** «120х60» may be said as «120 на 60». */
export const tellingWords = (stems: string): string[] =>
  stems
    .split(' ')
    .flatMap((word) => (/^\d+(?:[хx]\d+)+$/.test(word) ? word.split(/[хx]/) : word))
    .filter((word) => !SMALL_WORD.test(word));

/** The words of a part of a message, without the amount that has moved. */
function wordsSaid(part: string, moved: unknown): string[] {
  const words = nameStems(sizesToDigits(numeralsToDigits(part))).split(' ');
  const count = words.indexOf(String(moved));
  const others = words.filter((_, at) => at !== count);
  // «Второй ступени» and «литровые» may be written in letters, too.
  const inLetters = part.split(' ').flatMap((word) => (sizesToDigits(word) === word ? [] : nameStems(word)));
  return tellingWords([...others, ...inLetters].join(' '));
}

/** «Новых полотенец», «шприцов, которые» */
export const ANY_KIND = /^(?:котор|нов|друг|остальн|последн)/;

export interface Kinds {
  /** The other kinds that the words name as well as this one: «20 тетрадей» are in squares or in lines. */
  alike: Asset[];
  /** A word beside the name may say the kind in the speaker's own way: «чёрные эмки», «лампа аш семь». */
  isTold: boolean;
  /** The only one that they name better. */
  meant?: Asset;
}

export function kindsAsWell(
  card: Asset,
  moved: unknown,
  { assets, text, earlier, moved: called = [] }: KnownStock,
): Kinds {
  const own = tellingWords(itemStems(card));
  const unit = unitOfAmount(numeralsToDigits(text), Number(moved));
  const isKeptIn = (item: Asset) => unit !== null && unitOfWord(item.unit ?? '') === unit;
  const rivals = assets.filter(
    (item) =>
      // «Хлор, 20 литров» is not the one in tablets.
      (isKeptIn(item) || !isKeptIn(card)) &&
      !called.includes(item.id) &&
      !isMoneyAccount(item) &&
      item.status !== 'written_off' &&
      itemStems(item) !== itemStems(card) &&
      tellingWords(itemStems(item))[0] === own[0],
  );
  const parts = text.split(BORDER).map((part) => wordsSaid(part, moved));
  const named = (words: readonly string[], item: Asset) => {
    const heard = listenTo(words.join(' '));
    // «Пятьдесят восьмой шур» of «Shure SM58»
    const isNumber = (word: string) =>
      /^[a-z]{1,3}\d+$/.test(word) && words.some((one) => word.endsWith(parseInt(one, 10).toString()));
    return tellingWords(itemStems(item)).filter(
      (word) => words.includes(word) || heard(word).length > 0 || isNumber(word),
    ).length;
  };
  const isBest = (words: readonly string[]) => rivals.every((item) => named(words, item) < named(words, card));
  const [said] = parts.toSorted((one, other) => named(other, card) - named(one, card));
  const isNamed = named(said, card) > 0 && named(said, card) < own.length;
  if (!isNamed || [...parts, wordsSaid(earlier, moved)].some(isBest)) return NONE;

  const all = parts.flat();
  // «4 футболки, чёрные»
  const alike = [said, all].reduce(
    (left, words) => left.filter((item) => named(words, item) >= named(words, card)),
    rivals,
  );
  const better = rivals.filter((item) => named(said, item) > named(said, card));
  // Verbs are known by whole words, and not by stems.
  const written = new Map(
    normalizeForMatch(numeralsToDigits(text))
      .split(' ')
      .map((word) => [nameStems(word), word]),
  );
  const isUsual = (stem?: string) => {
    const word = written.get(stem ?? '') ?? '';
    return !word || ANY_KIND.test(word) || own.includes(stem ?? '') || unitOfWord(word) !== null || tellsOfDeed(word);
  };
  const isBeside = said.some((word, at) => own.includes(word) && ![said[at - 1], said[at + 1]].every(isUsual));
  // «Дай Олегу шприцы», «двойки»
  const isAnswer = parts.some((part) => part !== said && !part.every(isUsual));
  return { alike, isTold: isBeside || isAnswer, meant: better.length === 1 ? better[0] : undefined };
}

const NONE: Kinds = { alike: [], isTold: false };
