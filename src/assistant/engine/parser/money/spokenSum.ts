import { isMoneyAccount } from '../../../../core/money/ledger.ts';
import { AMOUNT, readMoney } from '../../../../core/text/amount.ts';
import { findNamed } from '../../../../core/text/findNamed.ts';
import { numeralsToDigits } from '../../../../core/text/numerals.ts';
import { allMatches, russian, says } from '../../../../core/text/russianPattern.ts';
import type { Asset } from '../../../../core/warehouse/warehouseTypes.ts';
import { namedInFull } from '../../../../reports/namedInFull.ts';
import { refuse } from '../intentTypes.ts';
import { withoutQuoted } from '../namePattern.ts';
import { isOrder } from '../severalOrders.ts';
import { CURRENCY_MARK, FOREIGN_CURRENCY } from './accounts.ts';

/** Words that belong together: «с карты Мир», «за корм и соль», «Петру». */
export interface MoneyPhrase {
  /** Empty for words that no preposition leads to. */
  preposition: string;
  said: string;
  isBehindSum: boolean;
}

/** A sum of money and what is said around it, in whatever order. */
export interface SpokenSum {
  amount: number;
  hasCurrency: boolean;
  phrases: MoneyPhrase[];
}

export const leavesFrom = ({ preposition }: MoneyPhrase): boolean => /^(?:со?|из)$/.test(preposition);
export const comesTo = ({ preposition }: MoneyPhrase): boolean => /^(?:на|во?)$/.test(preposition);

const SUM = russian`(?<before>\<)${AMOUNT}(?<currency>${CURRENCY_MARK})`;
/** Holds the words of an account's name together. */
const GLUE = '\u2060';

/** «500-600», «12000/2», «минус 500»: no sum that could be booked, but «на бензин - 500» is one. */
const CALCULATED = russian`(?:\d ?[-–−/*:] ?|(?:^| )[-–−]|\<минус )$`;

/** «3х500» is neither 3 nor 500, though a plank may be one of «50х150». */
const TIMES = /^[хx]\d/i;

/** Null without a sum, and for a text that says more than one movement of money: half of it would be lost. */
export function readSum(order: string, accounts: readonly Asset[]): SpokenSum | null {
  if (saysMoreThanMoney(order)) return null;
  // «500 на два кофе» has its number already.
  const said = /\d/.test(order) ? order : numeralsToDigits(order);
  const { places, rest } = namedInFull(said, accounts);
  const [sum, another] = allMatches(rest, SUM);
  const amount = readMoney(sum?.groups?.amount);
  if (!sum?.groups || !amount || another) return null;
  const start = (sum.index ?? 0) + sum.groups.before.length;
  const end = (sum.index ?? 0) + sum[0].length;
  const before = rest.slice(0, start);
  const isProduct = !before.trim() && TIMES.test(rest.slice(end));
  if (isProduct || says(before, CALCULATED)) return refuse('Уточни количество для операции.');

  const glued = places.reduce(
    (text, { from, to }) => text.slice(0, from) + text.slice(from, to).replace(/\s/g, GLUE) + text.slice(to),
    said,
  );
  return {
    amount,
    hasCurrency: Boolean(sum.groups.currency),
    phrases: [...phrasesOf(glued.slice(0, start), false, accounts), ...phrasesOf(glued.slice(end), true, accounts)],
  };
}

/** «Запиши долг: Саша», «на бензин —» */
const MARKS = /[:—–-](?=\s|$)|[.!\s]+$/g;
const WORD_OR_BREAK = /[^\s,;«»"“”]+|[,;]/g;
const PREPOSITION = russian`^(?:со?|из|от|на|во?|за|по|для|кому|под|у|к)$`;
const FILLER = russian`^(?:мне|еще|деньги|денег|наличн[а-яё]{2,3}|сумму|средства|пожалуйста)$`;

function phrasesOf(text: string, isBehindSum: boolean, accounts: readonly Asset[]): MoneyPhrase[] {
  const phrases = [{ preposition: '', words: [] as string[] }];
  // «в наличные», where an account is called so
  const isAccount = (word: string) =>
    phrases.at(-1)?.preposition && accounts.some((one) => isMoneyAccount(one) && findNamed([one], word).length > 0);
  for (const word of text.replace(MARKS, ' ').match(WORD_OR_BREAK) ?? []) {
    if (/[,;]/.test(word)) phrases.push({ preposition: '', words: [] });
    else if (says(word, PREPOSITION)) phrases.push({ preposition: word.toLowerCase(), words: [] });
    else if (!says(word, FILLER) || isAccount(word)) phrases.at(-1)?.words.push(word.replaceAll(GLUE, ' '));
  }
  return phrases
    .filter(({ words }) => words.length > 0)
    .map(({ preposition, words }) => ({ preposition, said: words.join(' '), isBehindSum }));
}

/** Taken for a name or a purpose, any of these would book something that was not said. */
const MORE_THAN_MONEY = [
  russian`${FOREIGN_CURRENCY}|\d ?%`,
  russian`\<(?:и|а|но|или)\>`,
  // Money of another day: an entry is made today.
  russian`\<(?:(?:поза)?вчера|(?:после)?завтра)\>`,
  // «расход 30000 руб со счёта Сбер за месяц»: a total of entries
  russian` за (?:\S{1,20} )?(?:неделю|месяц|квартал|год)\>`,
];

/** «за корм и соль» is one purpose, «за корм и позвони Вере» two orders. */
const TWO_THINGS = russian`( (?:за|на) [а-яё -]{2,60}) и (?!(?:скажи|передай|напиши|спроси|сними|отправь|потом|еще)(?:те)?\>)(?<second>[а-яё -]{2,60}[.!]?)$`;

function saysMoreThanMoney(order: string): boolean {
  const said = withoutQuoted(order);
  const second = said.match(TWO_THINGS)?.groups?.second;
  const rest = second && !isOrder(second) ? said.replace(TWO_THINGS, '$1, $<second>') : said;
  return MORE_THAN_MONEY.some((sign) => says(rest, sign));
}
