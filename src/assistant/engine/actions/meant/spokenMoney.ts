import { isDebt, isMoneyAccount } from '../../../../core/money/ledger.ts';
import { isNameOf } from '../../../../core/tasks/assignees/assigneeMatching.ts';
import { AMOUNT, readAmount } from '../../../../core/text/amount.ts';
import { nameStems } from '../../../../core/text/matchNames.ts';
import { numeralsToDigits } from '../../../../core/text/numerals.ts';
import { allMatches, russian, says, textAfter } from '../../../../core/text/russianPattern.ts';
import type { Asset } from '../../../../core/warehouse/warehouseTypes.ts';
import { listenExactly, listenTo } from './heard.ts';

/** What was sold brings money in, though models call both sides of it a sale. */
export const EARNED = String.raw`\<(?:рас)?прода(?:л|н|ж)|\<(?:на|за)(?:торг|работ)|\<выручк[ау]\>`;

interface Known {
  text: string;
  assets: readonly Asset[];
  /** The name of who is speaking: «своя карта» is theirs. */
  speaker?: string;
}

/** An amount that is money, and no number of things. */
export interface Sum {
  amount: number;
  /** Of «два по 3000» the 3000. */
  each?: number;
  /** The account that stands right behind it, and whether the sum leaves it. */
  account?: Asset;
  leaves?: boolean;
}

/** What a message says of money. Where its words fit several accounts, all of them stand there. */
export interface SpokenMoney {
  /** The accounts that it leaves. */
  from: readonly Asset[];
  /** The accounts that it reaches. */
  to: readonly Asset[];
  /** The accounts that are spoken of in whatever way. */
  named: readonly Asset[];
  sums: readonly Sum[];
}

const PREPOSITION = '(?<preposition>со?|из|во?|на)';
const PLACE = russian`(?:^|[^а-яё])${PREPOSITION} (?<place>[а-яё]{2,30}(?: (?!(?:со?|из|во?|на|за|от|для|по|к|и)\>)[а-яё]{2,30}){0,3})`;
const OUT_OF = /^(?:со?|из)$/i;
const OUT_OF_THERE = russian`\<от(?:туда|сюда)\>`;
/** «Деньги в кассе» lie there already. */
const LIES = russian`^(?:(?:мо|сво)ей )?[а-яё]{1,30}[^иы]е\>`;
const OWN = russian`\<(?:мо|сво)(?:я|ей|ю|его|ему|ем)\>`;

const CASH = russian`\<нал(?:ом|ичк[а-яё]{1,2}|ичн[а-яё]{1,3})?\>`;
const CASH_PLACE = russian`\<(?:касс|налич|сейф|кошел)`;
const BY_CARD = russian`\<карт(?:очк)?ой\>`;
const CARD = russian`\<карт`;
const WITHDRAWN = russian`\<(?:сн(?:я|и)|обнал)`;

/** «Наличкой» is what lies in the till. */
export const isPaidFrom = (text: string, { name }: Pick<Asset, 'name'>): boolean =>
  (says(text, CASH) && says(name, CASH_PLACE)) || (says(text, BY_CARD) && says(name, CARD));

/** «Касса на рынке» is called «касса»: «на рынок» may also lead to a shelf. */
const calledFirst = ({ name }: Asset): string => name.split(/ (?:на|во?|у|по|для|за|от|со?) /, 1)[0];

/** Reads whose money went where, and which numbers are money: «с карты Петра на свою 3000», «350 за лампочки». */
export function spokenMoney({ text, assets, speaker = '' }: Known): SpokenMoney {
  const said = numeralsToDigits(text);
  const accounts = assets.filter((item) => isMoneyAccount(item) && !isDebt(item));
  const placeOf = readerOfPlaces(accounts, said, speaker);
  const places = allMatches(said, PLACE).map(placeOf);
  const those = (chosen: readonly Place[]) => [...new Set(chosen.flatMap((place) => place.accounts))];
  const from = those(places.filter(({ leaves }) => leaves));
  const paidBy = accounts.filter((account) => isPaidFrom(said, account));
  const inCash = paidBy.filter(({ name }) => says(name, CASH));
  // «Сняла с карты 6000 наличкой»
  const withdrawn = from.length > 0 && says(said, WITHDRAWN) ? inCash.filter((till) => !from.includes(till)) : [];
  const spokenOf = [...new Set([...those(places), ...paidBy])];
  const heard = listenExactly(said);
  // «В кассу. И оттуда же 3000 за аренду»
  const [before, ...behind] = said.split(OUT_OF_THERE);
  const there = behind.length > 0 ? those(allMatches(before, PLACE).map(placeOf)) : [];
  return {
    from: [...new Set([...from, ...there])],
    to: [...those(places.filter(({ leaves }) => leaves === false)), ...withdrawn],
    named: spokenOf.length > 0 ? spokenOf : accounts.filter((account) => heard(account.name).length > 0),
    sums: sumsIn(said, assets, placeOf),
  };
}

interface Place {
  accounts: readonly Asset[];
  /** Undefined of money that only lies there. */
  leaves?: boolean;
}

/** «На ремонт» */
const LINK = russian`^(?:на|по|за|от|до|из|во|со|для)$`;

/** Finds the accounts that words behind a preposition name: «с карты Серёжи», «на свою». */
function readerOfPlaces(accounts: readonly Asset[], said: string, speaker: string): (found: RegExpMatchArray) => Place {
  const heard = listenExactly(said);
  const isMine = ({ name }: Asset) => speaker !== '' && name.split(' ').some((word) => isNameOf(word, speaker));
  return ({ groups: { preposition = '', place = '' } = {} }) => {
    const words = place.split(' ');
    // «Из кошелька»
    const isSaid = (own: string) => words.some((word) => isNameOf(word, own) || nameStems(word) === nameStems(own));
    const isOwn = says(place, OWN);
    const fit = accounts.map((account) => ({
      account,
      words:
        calledFirst(account)
          .split(' ')
          .filter((own) => !says(own, LINK) && isSaid(own)).length + (isOwn && isMine(account) ? 2 : 0),
      // «Из кассы на рынке»
      others: heard(account.name).length,
    }));
    const most = Math.max(1, ...fit.map((one) => one.words));
    const best = fit.filter((one) => one.words === most);
    const nearest = Math.max(...best.map(({ others }) => others));
    const leaves = OUT_OF.test(preposition);
    return {
      accounts: best.filter(({ others }) => others === nearest).map(({ account }) => account),
      leaves: leaves || !says(place, LIES) ? leaves : undefined,
    };
  };
}

const PAID_BY = '(?:нал(?:ом|ичк|ичн|\\>)|карт(?:очк)?ой|перевод)';
const CURRENCY = '(?:₽|р(?:уб[а-яё]{0,4})?\\>)';
/** «900 рублей», «500 наличкой», «350 за лампочки» */
const MONEY_BEHIND = russian`^ ?(?:${CURRENCY}|${PAID_BY}|за (?!${PAID_BY}|\d|ночь|день|утро|вечер|сутки|неделю|месяц|смену|раз\>)[а-яё])`;
/** «4500 с моей карты» */
const PLACE_BEHIND = russian`^(?: ?${CURRENCY})?,? ${PREPOSITION} (?<place>[а-яё]{2,30}(?: [а-яё]{2,30})?)`;
/** «За 3 платья» */
const THING_BEHIND = russian`^ ?(?!(?:со?|из|во?|на|за|от|для|по|и|а|сегодня|вчера)\>)[а-яё]`;
const PRICE_BEFORE = russian`\<за ?$`;
/** «За изоленту отдал 600»; «за неделю» says nothing of money. */
const PAID_FOR = russian`\<за (?<goods>[а-яё]{3,20}(?: [а-яё]{2,20}){0,3}) ?$`;
/** «На 3400» was sold, and «на 16» is a size. */
const VALUE_BEFORE = russian`\<(?:на|по) ?$`;
const TRADED = russian`${EARNED}|\<(?:за)?купи|\<потрати`;
const COUNTED_EACH = russian`\<${AMOUNT}[^\d]{0,40} по ?$`;
/** What is less counts days, people or things. */
export const SMALLEST_SUM = 100;

function sumsIn(said: string, assets: readonly Asset[], placeOf: (found: RegExpMatchArray) => Place): Sum[] {
  return allMatches(said, russian`\<${AMOUNT}`).flatMap((match) => {
    const number = readAmount(match.groups?.amount) ?? 0;
    const before = said.slice(0, (match.index ?? 0) + 1);
    const behind = textAfter(match);
    const found = behind.match(PLACE_BEHIND);
    const { accounts = [], leaves } = found ? placeOf(found) : {};
    const isAtAccount = accounts.length > 0 && leaves !== undefined;
    const goods = before.match(PAID_FOR)?.groups?.goods;
    const isPaidFor = goods && assets.some((item) => !isMoneyAccount(item) && listenTo(goods)(item.name).length > 0);
    const isValue = says(before, VALUE_BEFORE) && number >= SMALLEST_SUM && says(said, TRADED);
    const isPrice = (isValue || isPaidFor || says(before, PRICE_BEFORE)) && !says(behind, THING_BEHIND);
    if (!isAtAccount && !isPrice && !says(behind, MONEY_BEHIND)) return [];
    const count = readAmount(before.match(COUNTED_EACH)?.groups?.amount);
    return [
      {
        amount: number * (count ?? 1),
        ...(count && { each: number }),
        ...(isAtAccount && accounts.length === 1 && { account: accounts[0], leaves }),
      },
    ];
  });
}

/** The sum of this amount, or of things that cost as much each. */
export const sumOf = ({ sums }: SpokenMoney, amount: unknown): Sum | undefined =>
  sums.find((sum) => sum.amount === amount || sum.each === amount);

/** The account that a sum has left or reached; where several may be meant, the question which one. */
export function accountMeant(
  { from, to, named }: SpokenMoney,
  { account }: Sum,
  assets: readonly Asset[],
  comesIn: boolean,
): Asset | string {
  if (account) return account;
  const accounts = assets.filter((item) => isMoneyAccount(item) && !isDebt(item));
  const [those = []] = [comesIn ? to : from, named, accounts].filter((some) => some.length > 0);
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
