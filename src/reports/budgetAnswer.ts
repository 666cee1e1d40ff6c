/*
 * Answers a question about money with balances taken from the assets. The message is first cut
 * into the places it names, and each place is matched to accounts; the answer is then built from
 * those matches or, where no place was found, from the items the question is about. It either
 * gives a line for each account or the overall budget with debts apart.
 */
import { getBookCurrency } from '../core/money/bookCurrency.ts';
import { formatMoney } from '../core/money/formatMoney.ts';
import {
  ACCOUNT_WORD,
  accountsNamed,
  excludeDebtAccounts,
  isDebt,
  isMoneyAccount,
  tillMeant,
} from '../core/money/ledger.ts';
import { russian } from '../core/text/russianPattern.ts';
import type { ReportAsset } from './warehouseRows.ts';

/**
 * The name has to begin with a Cyrillic letter and is at least two characters long; «счетах» and
 * «кассах» do not count as one.
 */
const ACCOUNT = russian`(?:^(?:(?:рас|при)ход[а-я]{0,2}(?: и )?){1,2}(?: (?:во?|на|со?|из|по))?|\<(?:(?:баланс|остаток) )?(?:во?|на|со?|из|по|баланс|остаток)) (?!(?:счет|касс)ах\>)(?<name>[а-яё][\w, -]{1,80})`;

const NEXT_ACCOUNT = russian`(?:,| и) (?:(?:во?|на|со?|по) )?`;

/** A place that a question names, and what it can mean. */
interface AskedPlace {
  said: string;
  accounts: readonly ReportAsset[];
}

/** «На Сбере и в кассе» are two. */
export function accountsAsked(message: string, accounts: readonly ReportAsset[]): AskedPlace[] {
  const places = message.match(ACCOUNT)?.groups?.name.split(NEXT_ACCOUNT) ?? [];
  return places.flatMap((place) => accountsAt(place.trim(), accounts) ?? []);
}

/** Behind its name the question may go on. */
function accountsAt(said: string, accounts: readonly ReportAsset[]): AskedPlace | null {
  // The phrase as said goes before the one without the account word, and the first that finds
  // anything wins.
  const name = said.replace(ACCOUNT_WORD, '');
  const till = tillMeant(said, accounts);
  const found = till
    ? [till]
    : [said, name].map((one) => accountsNamed(accounts, one)).find(({ length }) => length > 0);
  if (found) return { said, accounts: found };
  // Drops the last word and tries again: «сбере за март», «сбере за», «сбере». With no word left
  // the place is unknown.
  const shorter = said.replace(/\s*\S+$/, '');
  return shorter ? accountsAt(shorter, accounts) : null;
}

export function budgetAnswer(
  asked: readonly AskedPlace[],
  assets: ReportAsset[],
  workspaceId: string,
  items: readonly ReportAsset[],
): string {
  const debts = assets.filter(isDebt);
  const accounts = excludeDebtAccounts(assets.filter(isMoneyAccount));
  const total = (items: readonly ReportAsset[]) =>
    formatMoney(
      items.reduce((sum, item) => sum + (Number(item.quantity) || 0), 0),
      getBookCurrency(workspaceId),
    );
  // «сколько наличных», «сколько должен Семёнов»
  const isSubject = ({ id }: ReportAsset) => items.some((item) => item.id === id);
  // Two places may lead to the same account; the set prints it once.
  const named = asked.length > 0 ? [...new Set(asked.flatMap((place) => place.accounts))] : assets.filter(isSubject);
  // One place that matches all of three accounts falls through to the overall budget; one that
  // matches two of them lists both.
  if (asked.length > 1 || named.some(isDebt) || (named.length > 0 && named.length < accounts.length)) {
    return named.map((account) => `${account.name}: ${total([account])}.`).join(' ');
  }
  const parts = [`Общий бюджет (остаток по счетам): ${total(accounts)}`];
  if (debts.length > 0) parts.push(`Долги / обязательства: ${total(debts)}`);
  return `${parts.join('. ')}.`;
}
