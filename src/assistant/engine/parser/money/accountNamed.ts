import { ACCOUNT_WORD, isMoneyAccount } from '../../../../core/money/ledger.ts';
import { normalizeText } from '../../../../core/text/normalizeText.ts';
import { russian, says } from '../../../../core/text/russianPattern.ts';
import type { Asset } from '../../../../core/warehouse/warehouseTypes.ts';
import { type IntentContext, type IntentResult, isReply, outcomeOf } from '../intentTypes.ts';
import { recipientAt } from '../stock/recipient.ts';
import { findCashAccount } from './accounts.ts';
import { MONEY_NAME } from './moneyEvent.ts';
import { leavesFrom, type MoneyPhrase } from './spokenSum.ts';

/** An account that stands in an order, or the question which one is meant. */
export interface NamedAccount {
  phrase: MoneyPhrase;
  account: Asset | IntentResult;
  /** What is said behind its name: «на карту предоплата», «из кассы Петру». */
  rest: string;
}

const OWED = russian`^долг`;
const HAPPENED = russian`^[а-яё]{3,20}[аеиоуыя]л[аи]$`;
const CALLED_ACCOUNT = russian`^(?:касс|счет|бюджет)`;

/** «С карты Зои», where the account is called so: she gets nothing. */
const isOwnName = (words: readonly string[], { assets }: IntentContext): boolean =>
  assets.some(
    (item) => isMoneyAccount(item) && ` ${normalizeText(item.name)} `.includes(` ${normalizeText(words.join(' '))} `),
  );

/** The account that a phrase begins with; null when it names none. */
export function accountIn(phrase: MoneyPhrase, context: IntentContext): NamedAccount | null {
  if (says(phrase.said, OWED)) return null;
  const words = phrase.said.split(' ');
  const findCalled = (said: string) => outcomeOf(() => findCashAccount(context, said, leavesFrom(phrase)));
  const wordsTo = (end: number) => words.slice(0, end).join(' ');
  // «в кассу выручка», but «со счёта наличных»
  const isPurpose = (word: string, at: number) => says(word, MONEY_NAME) && isReply(findCalled(wordsTo(at + 1)));
  // «в кассу Петру», «в кассу продали кружки»
  const told = words.findIndex((word, at) => says(word, HAPPENED) || isPurpose(word, at));
  // «из кассы повару», but «в кассу ярмарку»
  const isAccount = (said: string) => leavesFrom(phrase) && !isReply(findCalled(said));
  let last = Math.min(...[recipientAt(words, context.people, isAccount), told, words.length].filter((at) => at > 0));
  while (last < words.length && isOwnName(words.slice(1, last + 1), context)) last += 1;
  const find = (end: number) => findCalled(wordsTo(end));
  for (let end = last; end > 0; end -= 1) {
    const account = find(end);
    // «в кассу северная» names an account that there is not.
    const isName = end === last || wordsTo(end).replace(ACCOUNT_WORD, '') !== '';
    if (isName && !isReply(account)) return { phrase, account, rest: words.slice(end).join(' ') };
  }
  const question = find(last);
  const isMeant = says(phrase.said, CALLED_ACCOUNT) || (isReply(question) && question.awaitsAnswer);
  return isMeant ? { phrase, account: question, rest: words.slice(last).join(' ') } : null;
}
