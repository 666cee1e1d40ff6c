/*
 * Turns an order that mentions a debt into a proposed action, a question or null, and null lets
 * the caller try its other money parsers. The verb decides between repaying and adding, and both
 * branches work on the same sum and the phrases read around it. Repaying needs a debt and, where
 * one can be told, the account that pays. Adding books on a debt that is found or opens a new one.
 */
import { DEFAULT_CURRENCY } from '../../../../core/money/currencies.ts';
import { formatMoney } from '../../../../core/money/formatMoney.ts';
import { ACCOUNT_WORD } from '../../../../core/money/ledger.ts';
import { newUuid } from '../../../../core/records/ids.ts';
import { capitalize } from '../../../../core/text/normalizeText.ts';
import { firstMatch, russian, says, textAfter } from '../../../../core/text/russianPattern.ts';
import type { Asset } from '../../../../core/warehouse/warehouseTypes.ts';
import { act, ask, type IntentContext, type IntentResult, isReply, outcomeOf } from '../intentTypes.ts';
import { isRecipient } from '../stock/recipient.ts';
import { accountIn } from './accountNamed.ts';
import { findCashAccount, findMoneyAccount, moneyUnitOf, newAccount, newDebtName, outOf } from './accounts.ts';
import { ADDS, BRINGS, DEBT_WORD, moneyEventIntent, OTHER_RECORDS, REPAYS } from './moneyEvent.ts';
import { comesTo, leavesFrom, type MoneyPhrase, readSum, type SpokenSum } from './spokenSum.ts';

/** «внеси 5000 в долги Орлов», «погаси долг 300 по Семёнову с кассы» */
export function parseDebtMovement(text: string, order: string, context: IntentContext): IntentResult | null {
  if (!says(order, DEBT_WORD) || says(order, OTHER_RECORDS)) return null;
  const verb = firstMatch(order, [REPAYS, BRINGS, ADDS]);
  const sum = verb && readSum(textAfter(verb), context.assets);
  if (!sum) return null;
  // Whatever is not a repaying verb raises the debt, so BRINGS and ADDS share one branch.
  return says(order, REPAYS) ? repayDebt(text, sum, context) : addToDebt(text, sum, context);
}

/**
 * In «погаси долг 300 по Семёнову» the phrase with «по» names the debt. Phrases with other
 * prepositions, such as «за», are left for the purpose.
 */
const namesDebt = ({ preposition }: MoneyPhrase): boolean => /^(?:|по|перед)$/.test(preposition);
/**
 * The way of payment has to go, or «Лапина картой» would be searched as the name of a debt. The
 * result may be empty, and addToDebt relies on that.
 */
const nameOf = (phrases: readonly MoneyPhrase[]): string =>
  phrases
    .map(({ said }) => said)
    .join(' ')
    .trim()
    .replace(ACCOUNT_WORD, '')
    .replace(HOW_PAID, '')
    .trim();
const purposeOf = (phrases: readonly MoneyPhrase[]): string => phrases.map(({ said }) => said).join(', ');

const BY_CARD = russian`\<картой\>`;
const IN_CASH = russian`\<налич(?:кой|ными)\>`;
const HOW_PAID = russian`\<(?:картой|налич(?:кой|ными)|переводом)\>`;

/** «Погаси долг Лапина 2000 картой»: the account that is meant, or the question which pays. */
function paidWith(text: string, context: IntentContext): Asset | IntentResult | undefined {
  if (!says(text, HOW_PAID)) return undefined;
  const names = [...(says(text, BY_CARD) ? ['карта'] : []), ...(says(text, IN_CASH) ? ['наличные', 'касса'] : [])];
  // The empty name comes last as the search without a hint: «картой» tries «карта» and then '',
  // while «переводом» tries '' alone. outcomeOf keeps a question as a value, so one failed name
  // does not end the search.
  const accounts = [...names, ''].map((name) => outcomeOf(() => findCashAccount(context, name, true)));
  // The first real account wins. If there is none, the reply to the unnamed search is returned,
  // and repayDebt passes it on.
  return accounts.find((account) => !isReply(account)) ?? accounts.at(-1);
}

function repayDebt(text: string, { amount, phrases }: SpokenSum, context: IntentContext): IntentResult {
  const source = phrases.find(leavesFrom);
  const [from, into] = [source, phrases.find(comesTo)].map((phrase) => phrase && accountIn(phrase, context));
  // A phrase that money leaves from outranks «картой» or «наличными». If accountIn finds nothing
  // in it, its words go to findCashAccount. With neither hint the payer stays undefined, which is
  // no error.
  const payer = source ? (from?.account ?? findCashAccount(context, source.said, true)) : paidWith(text, context);
  if (isReply(payer)) return payer;
  // «1000 с карты Кириллу»
  const behind = [from, into].map((place) => ({ preposition: '', said: place?.rest ?? '', isBehindSum: true }));
  // Words left over behind an account's name also belong to the debt's name, so «Кириллу» is not
  // lost when it follows «с карты».
  const debt = findMoneyAccount(context, nameOf([...phrases.filter(namesDebt), ...behind]), 'debt');
  if (into && !payer) return isReply(into.account) ? into.account : askWhoPays(amount, debt, into.account);
  if (!payer) {
    const purpose = purposeOf(phrases.filter((phrase) => !namesDebt(phrase)));
    // With no account named at all, only the debt gets an 'issued' event and no cash account is
    // touched.
    return moneyEventIntent(text, context, { type: 'issued', amount, party: '', purpose }, debt);
  }
  // One action carries the ids of both debt and payer, with the amount as a positive number.
  return act(`Выплата ${amount} с «${payer.name}» по долгу «${debt.name}». Подтверди.`, text, context, [
    'PAY_DEBT',
    {
      quantity_change: amount,
      unit: moneyUnitOf(text, context),
      debt_asset_id: debt.id,
      debt_name: debt.name,
      cash_asset_id: payer.id,
      cash_name: payer.name,
    },
  ]);
}

/** «Погаси долг Лапина 2000 в кассу»: a debt is paid out of an account, so who has paid whom is not guessed. */
function askWhoPays(amount: number, { name }: Asset, account: Asset): IntentResult {
  const pay = `погаси долг ${amount} по ${name.replace(ACCOUNT_WORD, '')}`;
  // Both wordings can be read by this parser again: the first names the paying account and leads
  // to PAY_DEBT, the second lowers the debt alone and books the income separately.
  return ask(
    `Если платите вы, скажите: «${pay} ${outOf(account)}». Если деньги пришли вам, это два поручения: «${pay}» и «приход ${amount} на счёт ${account.name}».`,
  );
}

function addToDebt(text: string, { amount, phrases }: SpokenSum, context: IntentContext): IntentResult | null {
  // The phrase must begin with «долг» and have either no preposition or one that money goes to.
  // Otherwise the order is left to other parsers.
  const place = phrases.find((phrase) => (comesTo(phrase) || !phrase.preposition) && says(phrase.said, /^долг/i));
  if (!place) return null;
  // «добавь в долги 3000 Марине», «добавь долг 3000 соседу»
  const isCreditor = ({ preposition, said }: MoneyPhrase) =>
    !preposition && isRecipient(said.split(' '), context.people, true);
  // The place comes first, so its own words open the name and the creditor follows: «долг» and
  // «соседу» are joined before nameOf cleans them.
  const named = [place, ...phrases.filter(isCreditor)];
  const others = phrases.filter((phrase) => !named.includes(phrase));
  const name = nameOf(named);
  // «в кассу в долг от Марины» tells of an account and of somebody else's debt.
  if (others.some(({ preposition, said }) => (!name && preposition === 'от') || says(said, ACCOUNT_WORD))) return null;
  // A debt that is not found is no failure here, so the question is kept as a value: it may still
  // lead to a new debt.
  const debt = outcomeOf(() => findMoneyAccount(context, name, 'debt'));
  if (!isReply(debt)) {
    const movement = { type: 'received', amount, party: '', purpose: purposeOf(others) } as const;
    return moneyEventIntent(text, context, movement, debt);
  }
  // A reply that awaits an answer goes to the user first; opening a new debt now would pass over
  // that question.
  if (debt.awaitsAnswer) return debt;
  // A new debt has no place for more than its name.
  if (others.length > 0) return null;
  return newDebtIntent(text, context, amount, newDebtName(capitalize(name || 'Долги'), context));
}

function newDebtIntent(text: string, context: IntentContext, amount: number, name: string): IntentResult {
  // The new account has no id yet, so the event points to it by this reference. Both actions must
  // carry the same one, the account first. For «добавь долг 3000 соседу» the account is drafted
  // with 0 and the event brings the 3000; putting the sum in both would count it twice.
  const ref = `new-debt-${newUuid()}`;
  const unit = moneyUnitOf(text, context);
  return act(
    `Завожу долг «${name}» на ${formatMoney(amount, context.currency ?? DEFAULT_CURRENCY)}.`,
    text,
    context,
    ['CREATE_ASSET_DRAFT', { client_ref: ref, ...newAccount(name, 0, 'debt', unit) }],
    [
      'CREATE_INVENTORY_EVENT_DRAFT',
      {
        asset_ref: ref,
        asset_name: name,
        event_type: 'received',
        quantity_change: amount,
        unit,
        asset_kind: 'debt',
        source_location: '',
        target_location: name,
      },
    ],
  );
}
