import { accountsNamed, tillMeant } from '../../../core/money/ledger.ts';
import { isCalledSo } from '../../../core/people/firstNames.ts';
import { russian, says } from '../../../core/text/russianPattern.ts';
import type { Asset } from '../../../core/warehouse/warehouseTypes.ts';
import { into, outOf } from '../parser/money/accounts.ts';
import { BRINGS } from '../parser/money/moneyEvent.ts';
import { isMember } from '../parser/tasks/personName.ts';
import { questionsAbout } from './questions.ts';
import type { Told } from './told.ts';

const BOUGHT = russian`купи`;
/** «Сервис сделал всё за 900» */
export const FOR_PRICE = russian`\<за \d[\d ]{1,9}(?:р[а-яё.]{0,6})?$`;
const NEW_ACCOUNT = russian`^(?:добавить|завести|создать) (?:сч[её]т|касс)`;
/** «Жильцы заплатили», but «налоги заплатили»; «Кравцова оплатила», «взяли с клиента», «задаток от Смирновой» */
const OTHERS_PAID = [
  russian`^(?!налог|штраф|кредит)[а-яё]{3,20}[ыи] (?:(?:за|о)плати|переве|скину|отда|верну|сда)ли\>`,
  russian`^[а-яё]{2,20}(?:[ое]в|[иы]н|ск(?:ий|ая))а? (?:(?:(?:за|о)плати|переве|скину)ла?|вн[её]с(?:ла)?)\>|^[а-яё]{3,20} (?:да|подари|присла)л[аи]?\>`,
  russian`^(?:(?:до)?оплата|аванс|задаток|залог) от |\<взял[аи]? со? (?!карт|счет|сейф|касс)|\<со? [а-яё]{3,20} взял|\d от [а-яё]{3}|\<взял[аи]? (?:кредит|займ)|\<(?:чаев|наторг|доплат|пополн)|^излиш`,
];

const PAYER = russian`^(?<who>[а-яё]{3,20})(?: [а-яё]{3,20})? (?:(?:(?:за|о|до)плати|переве|скину)л[аи]?|вн[её]с(?:л[аи])?)\>`;

/** «Лариса заплатила 1800»: a member most likely pays for us, and anybody else pays us. */
function isPaidByOthers({ text, people }: Told): boolean {
  const who = text.match(PAYER)?.groups?.who;
  return who !== undefined && isCalledSo(who) && !isMember(who, people);
}

/** Income and expense are both offered where the words leave it open: the first is what they suggest. */
export function moneyOrders(told: Told): string[] {
  const { text, item, moved, sum, accounts, namedAccounts } = told;
  const account = accountFor(told);
  if (!account || says(text, NEW_ACCOUNT)) return [`добавь кассу Основная ${told.isCounted ? (sum ?? '') : ''}`.trim()];
  const [from, to] = namedAccounts;
  const spend = `расход ${sum ?? 850} ${outOf(account)}`;
  const earn = `приход ${sum ?? 1000} ${into(accountFor({ ...told, sum: 0 }) ?? account)}`;
  const [place] = told.accountsMoved;
  // «Выручка 3400» came to the only till, and is not all that lies in it.
  const isMoved = typeof place?.comes === 'boolean' || told.hasArrived;
  if (from && sum && told.isCounted && !isMoved)
    return [`поставь баланс ${from.name} ${sum}`, questionsAbout(told).money[0]];
  if (to) return [`переведи ${sum ?? 500} ${outOf(from)} ${into(to)}`, spend, earn];
  // Goods are paid for when they come, and whatever else came was money.
  const hasCome =
    item || told.newGoods
      ? moved !== 'received'
      : moved === 'received' && ![BOUGHT, FOR_PRICE].some((paid) => says(text, paid));
  const isIncome = hasCome || isPaidByOthers(told) || [BRINGS, ...OTHERS_PAID].some((words) => says(text, words));
  const comes = place?.comes ?? (told.hasArrived || isIncome);
  // «Скинули Оле на Сбер», where the account is hers
  const isOurs = told.whom && from && accountsNamed([from], told.whom).length > 0;
  const orders = comes && (item || !told.whom || isOurs) ? [earn, spend] : [spend, earn];
  // «Заплатили 900 со Сбера» has gone, but «кассир получил 900» may be either.
  const isPlain = from && isMoved;
  // «Отложи 3000 в копилку», «переведи 500 на карту»: they come out of another account.
  const till =
    isPlain && comes && (isSaved(from) || says(text, TRANSFER)) && accountFor({ ...told, ...without(from, accounts) });
  if (till) return [`переведи ${sum ?? 500} ${outOf(till)} ${into(from)}`, earn];
  return isPlain ? [orders[0], questionsAbout(told).money[0]] : orders;
}

const TRANSFER = russian`^(?:переведи|перекинь|закинь)(?:те)?\>`;
const BY_CARD = russian`\<(?:карт(?:[аыуе]|ой)\>|безнал|банкомат)`;
const CASH = russian`^касса|кошел|налич`;
/** What is put aside pays nothing from day to day. */
const SAVED = russian`копил|заначк|накоп|отпуск|депозит|вклад`;
const isSaved = ({ name }: Asset): boolean => says(name, SAVED);

const without = (account: Asset, accounts: readonly Asset[]) => ({
  accounts: accounts.filter((other) => other !== account),
  namedAccounts: [],
});

/** The account that is named, else a till that holds the sum. */
export function accountFor({ text, accounts, namedAccounts, sum = 0 }: Told): Asset | undefined {
  const richest = accounts.toSorted((a, b) => Number(isSaved(a)) - Number(isSaved(b)) || b.quantity - a.quantity);
  const isCard = says(text, BY_CARD);
  const cashBox = tillMeant('касса', accounts);
  const isCash = (account: Asset) => account === cashBox || says(account.name, CASH);
  const till = richest.find((account) => account.quantity >= sum && isCash(account) !== isCard);
  return namedAccounts[0] ?? till ?? richest[0];
}
