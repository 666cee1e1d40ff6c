import { readAmount } from '../../../../core/text/amount.ts';
import { numeralsToDigits } from '../../../../core/text/numerals.ts';
import { allMatches, russian, says } from '../../../../core/text/russianPattern.ts';
import type { Asset } from '../../../../core/warehouse/warehouseTypes.ts';
import { accountPlaces, accountsOf, isCash, type Place } from './accountPlaces.ts';
import { listenExactly } from './heard.ts';
import { withoutBalances } from './spokenMovement.ts';
import { type Sum, type Sums, sumsIn } from './spokenSums.ts';

interface Known {
  text: string;
  assets: readonly Asset[];
  /** The name of who is speaking: «своя карта» is theirs. */
  speaker?: string;
}

/** What a message says of money. Where its words fit several accounts, all of them stand there. */
export interface SpokenMoney extends Sums {
  /** The accounts that it leaves. */
  from: readonly Asset[];
  /** The accounts that it reaches. */
  to: readonly Asset[];
  /** The accounts that are spoken of in whatever way. */
  named: readonly Asset[];
}

/** «Тысячу из кассы», but «две тысячи» */
const THOUSAND = /(^|[^\d\sа-яё]\s*|[а-яё]{3,}\s+)(?:тысячу|тыщу)(?![а-яё])/gi;
const WITHDRAWN = russian`\<(?:сн(?:я|и)|обнал)`;

/** Reads whose money went where, and which numbers are money: «с карты Петра на свою 3000», «350 за лампочки». */
export function spokenMoney({ text, assets, speaker = '' }: Known): SpokenMoney {
  const said = withoutBalances(text.replace(THOUSAND, '$11000'));
  const places = accountPlaces(said, assets, speaker);
  const those = (chosen: readonly Place[]) => [...new Set(chosen.flatMap((place) => place.accounts))];
  const from = those(places.filter(({ leaves }) => leaves));
  // «Сняла с карты 6000 наличкой»
  const inCash = says(said, WITHDRAWN) ? those(places).filter((till) => isCash(till) && !from.includes(till)) : [];
  const heard = listenExactly(said);
  return {
    from,
    to: [...those(places.filter(({ leaves }) => leaves === false)), ...(from.length > 0 ? inCash : [])],
    named: places.length > 0 ? those(places) : accountsOf(assets).filter((account) => heard(account.name).length > 0),
    ...sumsIn(said, assets, places),
  };
}

/** The sum of this amount, or of things that cost as much each. */
export const sumOf = ({ sums }: SpokenMoney, amount: unknown): Sum | undefined =>
  sums.find((sum) => amount !== undefined && [sum.amount, sum.each].includes(Number(amount)));

/** The account that a sum has left or reached; where several may be meant, the question which one. */
export function accountMeant(
  { from, to, named }: SpokenMoney,
  { account }: Sum,
  assets: readonly Asset[],
  comesIn: boolean,
): Asset | string {
  if (account) return account;
  const [those = []] = [comesIn ? to : from, named, accountsOf(assets)].filter((some) => some.length > 0);
  if (those.length === 1) return those[0];
  return `${comesIn ? 'На какой счёт' : 'С какого счёта'}: ${those.map(({ name }) => name).join(', ')}?`;
}

const COUNT = String.raw`(?<count>\d{1,9}(?:,\d{1,2})? ?)?`;
const SLANG: readonly [words: RegExp, unit: string][] = [
  [russian`\<${COUNT}(?:косар|штук)[а-яё]{0,2}\>`, 'тысяч'],
  [russian`\<${COUNT}лимон[а-яё]{0,2}\>`, 'миллионов'],
];

/** The sums of slang: of goods «штука» is a thing, and «пол-лимона» half a lemon. */
export function slangSums(text: string): number[] {
  const written = numeralsToDigits(text.replace(/пол-?(?=лимона|штуки|косаря)/gi, '0,5 '));
  return SLANG.flatMap(([words, unit]) =>
    allMatches(written, words).flatMap(({ groups }) => readAmount(`${groups?.count ?? 1} ${unit}`) ?? []),
  );
}
