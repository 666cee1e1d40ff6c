import { isDebt, isMoneyAccount } from '../../../../core/money/ledger.ts';
import { isNameOf } from '../../../../core/tasks/assignees/assigneeMatching.ts';
import { AMOUNT, readAmount } from '../../../../core/text/amount.ts';
import { numeralsToDigits } from '../../../../core/text/numerals.ts';
import { allMatches, russian, says, textAfter } from '../../../../core/text/russianPattern.ts';
import type { Asset } from '../../../../core/warehouse/warehouseTypes.ts';
import { listenExactly, listenTo } from './heard.ts';

/** What was sold brings money in, though models call both sides of it a sale. */
export const EARNED = String.raw`\<(?:рас)?прода(?:л|н|ж)|\<(?:на|за)(?:торг|работ)`;

interface Known {
  text: string;
  assets: readonly Asset[];
  /** The name of who is speaking: «своя карта» is theirs. */
  speaker?: string;
}

/** What a message says of money. Where its words fit several accounts, all of them stand there. */
export interface SpokenMoney {
  /** The accounts that it leaves. */
  from: readonly Asset[];
  /** The accounts that it reaches. */
  to: readonly Asset[];
  /** The accounts that are spoken of in whatever way. */
  named: readonly Asset[];
  /** The amounts that are money, and no number of things. */
  sums: readonly number[];
}

const PLACE = russian`(?:^|[^а-яё])(?<preposition>со?|из|во?|на) (?<place>[а-яё]{2,30}(?: (?!(?:со?|из|во?|на|за|от|для|по|к|и)\>)[а-яё]{2,30}){0,3})`;
const LEAVES = /^(?:с|со|из)$/i;
/** «Деньги в кассе» lie there already. */
const LIES = russian`^(?:(?:мо|сво)ей )?[а-яё]{2,30}е\>`;
const OWN = russian`\<(?:мо|сво)(?:я|ей|ю|его|ему|ем)\>`;

const CASH = russian`\<нал(?:ом|ичк[а-яё]{1,2}|ичн[а-яё]{1,3})?\>`;
const WITHDRAWN = russian`\<(?:сн(?:я|и)|обнал)`;
const CASH_PLACE = russian`\<(?:касс|налич|сейф|кошел)`;
const BY_CARD = russian`\<карт(?:очк)?ой\>`;
const CARD = russian`\<карт`;

/** «Наличкой» is what lies in the till. */
export const isPaidFrom = (text: string, { name }: Pick<Asset, 'name'>): boolean =>
  (says(text, CASH) && says(name, CASH_PLACE)) || (says(text, BY_CARD) && says(name, CARD));

/** «Касса на рынке» is called «касса»: «на рынок» may also lead to a shelf. */
const calledFirst = ({ name }: Asset): string => name.split(/ (?:на|во?|у|по|для|за|от|со?) /, 1)[0];

/** Reads whose money went where, and which numbers are money: «с карты Петра на свою 3000», «350 за лампочки». */
export function spokenMoney({ text, assets, speaker = '' }: Known): SpokenMoney {
  const accounts = assets.filter((item) => isMoneyAccount(item) && !isDebt(item));
  const isMine = ({ name }: Asset) => speaker !== '' && name.split(' ').some((word) => isNameOf(word, speaker));
  const said = numeralsToDigits(text);
  const heard = listenExactly(said);

  const accountsIn = (place: string): Asset[] => {
    const words = place.split(' ');
    // «С карты Серёжи» is «Карта Сергея».
    const isSaid = (own: string) => words.some((word) => isNameOf(word, own));
    const isOwn = says(place, OWN);
    const fit = accounts.map((account) => ({
      account,
      words: calledFirst(account).split(' ').filter(isSaid).length + (isOwn && isMine(account) ? 2 : 0),
      // «Из кассы на рынке»
      others: heard(account.name).length,
    }));
    const most = Math.max(1, ...fit.map(({ words }) => words));
    const best = fit.filter(({ words }) => words === most);
    const nearest = Math.max(...best.map(({ others }) => others));
    return best.filter(({ others }) => others === nearest).map(({ account }) => account);
  };

  const places = allMatches(said, PLACE).map(({ groups: { preposition = '', place = '' } = {} }) => ({
    leaves: LEAVES.test(preposition),
    lies: !LEAVES.test(preposition) && says(place, LIES),
    accounts: accountsIn(place),
  }));
  const those = (isMeant: (place: (typeof places)[number]) => boolean) => [
    ...new Set(places.filter(isMeant).flatMap((place) => place.accounts)),
  ];
  const from = those(({ leaves }) => leaves);
  const paidBy = accounts.filter((account) => isPaidFrom(said, account));
  const inCash = paidBy.filter(({ name }) => says(name, CASH));
  // «Сняла с карты 6000 наличкой»
  const withdrawn = from.length > 0 && says(said, WITHDRAWN) ? inCash.filter((till) => !from.includes(till)) : [];
  const to = [...those(({ leaves, lies }) => !leaves && !lies), ...withdrawn];
  const spokenOf = [...new Set([...those(() => true), ...(inCash.length > 0 ? inCash : paidBy)])];
  return {
    from,
    to,
    named: spokenOf.length > 0 ? spokenOf : accounts.filter((account) => heard(calledFirst(account)).length > 0),
    sums: allMatches(said, russian`\<${AMOUNT}`).flatMap((match) => {
      const amount = readAmount(match.groups?.amount);
      const before = said.slice(0, (match.index ?? 0) + 1);
      const behind = textAfter(match);
      const [, into = ''] = behind.match(NEXT_PLACE) ?? [];
      // «На 3400» was sold, and «на 16» is a size.
      const isValue = says(before, VALUE_BEFORE) && Number(amount) >= SMALLEST_SUM && says(said, TRADED);
      const goods = before.match(PAID_FOR)?.groups?.goods;
      const isPaidFor =
        goods !== undefined && assets.some((item) => !isMoneyAccount(item) && listenTo(goods)(item.name).length > 0);
      const isSum =
        says(behind, MONEY_BEHIND) ||
        ((isValue || isPaidFor || says(before, PRICE_BEFORE)) && !says(behind, THING_BEHIND)) ||
        (into !== '' && accountsIn(into).length > 0);
      return isSum && amount !== null ? [amount] : [];
    }),
  };
}

const PAID_BY = '(?:нал(?:ом|ичк|ичн|\\>)|карт(?:очк)?ой|перевод)';
const CURRENCY = '(?:₽|р(?:уб[а-яё]{0,4})?\\>)';
/** «900 рублей», «500 наличкой», «350 за лампочки» */
const MONEY_BEHIND = russian`^ ?(?:${CURRENCY}|${PAID_BY}|за (?!${PAID_BY}|\d)[а-яё])`;
/** «За изоленту отдал 600»; «за неделю» says nothing of money. */
const PAID_FOR = russian`\<за (?<goods>[а-яё]{3,20}(?: [а-яё]{2,20}){0,3}) ?$`;
const PRICE_BEFORE = russian`\<за ?$`;
const VALUE_BEFORE = russian`\<на ?$`;
const TRADED = russian`${EARNED}|\<(?:за)?купи|\<потрати`;
/** What is less counts days, people or things. */
export const SMALLEST_SUM = 100;
/** «За 3 платья» */
const THING_BEHIND = russian`^ ?(?!(?:со?|из|во?|на|за|от|для|по|и|а|сегодня|вчера)\>)[а-яё]`;
/** «4500 с моей карты» */
const NEXT_PLACE = russian`^,? (?:со?|из|во?|на) ([а-яё]{2,30}(?: [а-яё]{2,30})?)`;

/** The account that a sum has left or reached; where several may be meant, the question which one. */
export function accountMeant(
  { from, to, named }: SpokenMoney,
  assets: readonly Asset[],
  comesIn: boolean,
): Asset | string {
  const accounts = assets.filter((item) => isMoneyAccount(item) && !isDebt(item));
  const [those = []] = [comesIn ? to : from, named, accounts].filter((some) => some.length > 0);
  if (those.length === 1) return those[0];
  return `${comesIn ? 'На какой счёт' : 'С какого счёта'}: ${those.map(({ name }) => name).join(', ')}?`;
}
