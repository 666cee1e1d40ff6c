import { DEFAULT_CURRENCY } from '../../../../core/money/currencies.ts';
import { russian, says, textAfter } from '../../../../core/text/russianPattern.ts';
import { UNIT_WORD } from '../../../../core/text/unitWords.ts';
import { findAssets } from '../../../../core/warehouse/findAssets.ts';
import { agreement } from '../answers.ts';
import {
  answerOrAsk,
  ask,
  asProposal,
  type IntentContext,
  type IntentResult,
  isReply,
  PASS,
  type ParserStep,
} from '../intentTypes.ts';
import { isRecipient, recipientAt } from '../stock/recipient.ts';
import { accountIn, type NamedAccount } from './accountNamed.ts';
import { findCashAccount } from './accounts.ts';
import { parseDebtMovement } from './debts.ts';
import { ADDS, BRINGS, DEBT_WORD, moneyEventIntent, OTHER_RECORDS } from './moneyEvent.ts';
import { comesTo, leavesFrom, type MoneyPhrase, readSum } from './spokenSum.ts';
import { parseMoneyTransfer } from './transfer.ts';

interface Verb {
  type: 'received' | 'issued';
  wording: RegExp;
  /** Without an account it speaks of other things. */
  needsAccount?: true;
  /** «оплати интернет 700 руб» is still to be done, unless an account is named. */
  mayBeErrand?: true;
}

const VERBS: readonly Verb[] = [
  { type: 'issued', wording: russian`^(?:запиши )?(?:расход|(?:вы|о)платил[аи]?|снял[аи]?)\>` },
  { type: 'issued', wording: russian`^(?:выплати|оплати|сними)(?:те)?\>`, mayBeErrand: true },
  { type: 'received', wording: BRINGS },
  { type: 'received', wording: ADDS, needsAccount: true },
];

const MONEY_WORD = russian`касс|бюджет|счет|руб|₽|приход|расход`;

/** Income or expense of a cash account. */
function parseCashMovement(text: string, order: string, context: IntentContext): IntentResult | null {
  const verb = VERBS.find(({ wording }) => says(order, wording));
  const match = verb && !says(order, OTHER_RECORDS) && order.match(verb.wording);
  const sum = match && readSum(textAfter(match), context.assets);
  if (!sum) return null;

  const paysOut = verb.type === 'issued';
  const [isOwn, isOpposite] = paysOut ? [leavesFrom, comesTo] : [comesTo, leavesFrom];
  const [named] = accountsAt(sum.phrases.filter(isOwn), context);
  const others = sum.phrases.filter((phrase) => phrase !== named?.phrase);
  if (!named && !speaksOfMoney(order, verb, others)) return null;
  // «расход 500 с кассы на погашение долга» would leave the debt as it was.
  if (paysOut && others.some(({ said }) => says(said, DEBT_WORD))) return null;
  const isTransfer = accountsAt(others.filter(isOpposite), context).some(
    ({ account, rest }) => !isReply(account) && !rest,
  );
  if (isTransfer && (named || !paysOut))
    return ask(`Если это перевод между счетами, скажите так: «переведи ${textAfter(match).trim()}».`);

  const behindAccount = { preposition: '', said: named?.rest ?? '', isBehindSum: false };
  const told = describe([...others, behindAccount], context);
  const counted = sum.hasCurrency ? undefined : others.find(countsThings);
  if (counted && isGoods(counted.said, context)) return null;
  if (counted && !told.party) {
    if (!paysOut) return null;
    const isMoney = named || askIfMoney(sum.amount, told.purpose, context);
    if (isReply(isMoney)) return isMoney;
  }
  const account = named?.account ?? findCashAccount(context, others.find(isOwn)?.said ?? '', paysOut);
  if (isReply(account)) return account;
  const result = moneyEventIntent(text, context, { type: verb.type, amount: sum.amount, ...told }, account, 'cash');
  // «на карту предоплата»: behind the account most likely stands what the money is.
  return named?.rest && !told.party ? asProposal(result) : result;
}

const accountsAt = (places: readonly MoneyPhrase[], context: IntentContext): NamedAccount[] =>
  places.flatMap((phrase) => accountIn(phrase, context) ?? []);

const speaksOfMoney = (order: string, { needsAccount, mayBeErrand }: Verb, phrases: readonly MoneyPhrase[]): boolean =>
  !needsAccount && says(order, MONEY_WORD) && !(mayBeErrand && phrases.some(({ isBehindSum }) => !isBehindSum));

const countsThings = ({ preposition, isBehindSum }: MoneyPhrase): boolean => !preposition && isBehindSum;
const COUNTED = russian`^${UNIT_WORD}\>`;
const isGoods = (said: string, { assets }: IntentContext): boolean =>
  says(said, COUNTED) || findAssets(assets, said).length > 0;

/** «расход 2300 продукты»: without a currency the number might count goods. */
function askIfMoney(amount: number, purpose: string, context: IntentContext): true | IntentResult {
  const unit = (context.currency ?? DEFAULT_CURRENCY) === 'RUB' ? ' руб' : '';
  return answerOrAsk(`Если это деньги, скажите: «расход ${amount}${unit} за ${purpose}».`, agreement, context);
}

/** Whom the money comes from or goes to, and what for. */
function describe(phrases: readonly MoneyPhrase[], { people }: IntentContext): { party: string; purpose: string } {
  const parties: string[] = [];
  let purpose = '';
  for (const { preposition, said } of phrases) {
    const words = said.split(' ');
    const isParty =
      /^(?:от|кому)$/.test(preposition) ||
      (preposition === 'для' && /^[А-ЯЁ]/.test(said)) ||
      (!preposition && isRecipient(words, people));
    const whom = isParty ? 0 : recipientAt(words, people);
    if (whom >= 0 && said) parties.push(words.slice(whom).join(' '));
    const aim = whom < 0 ? said : words.slice(0, whom).join(' ');
    // «такси в аэропорт», but «на бензин»
    if (aim) purpose += purpose && preposition ? ` ${preposition} ${aim}` : `${purpose && ', '}${aim}`;
  }
  return { party: parties.join(', '), purpose };
}

export const recordMoney: ParserStep = ({ text, order }, context) =>
  parseMoneyTransfer(text, order, context) ??
  parseDebtMovement(text, order, context) ??
  parseCashMovement(text, order, context) ??
  PASS;
