import { ACCOUNT_WORD } from '../../../../core/money/ledger.ts';
import { russian, says } from '../../../../core/text/russianPattern.ts';
import type { Asset } from '../../../../core/warehouse/warehouseTypes.ts';
import { type IntentContext, type IntentResult, isReply } from '../intentTypes.ts';
import { recipientAt } from '../stock/recipient.ts';
import { findCashAccount } from './accounts.ts';
import { leavesFrom, type MoneyPhrase } from './spokenSum.ts';

/** An account that stands in an order, or the question which one is meant. */
export interface NamedAccount {
  phrase: MoneyPhrase;
  account: Asset | IntentResult;
  /** What is said behind its name: «на карту предоплата», «из кассы Петру». */
  rest: string;
}

const OWED = russian`^долг`;
const CALLED_ACCOUNT = russian`^(?:касс|счет|бюджет)`;

/** The account that a phrase begins with; null when it names none. */
export function accountIn(phrase: MoneyPhrase, context: IntentContext): NamedAccount | null {
  if (says(phrase.said, OWED)) return null;
  const words = phrase.said.split(' ');
  const whom = recipientAt(words, context.people);
  const last = whom < 0 ? words.length : whom;
  const wordsTo = (end: number) => words.slice(0, end).join(' ');
  const find = (end: number) => findCashAccount(context, wordsTo(end), leavesFrom(phrase));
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
