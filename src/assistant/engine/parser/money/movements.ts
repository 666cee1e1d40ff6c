import { DEFAULT_CURRENCY } from '../../../../core/money/currencies.ts';
import { isMoneyAccount } from '../../../../core/money/ledger.ts';
import { findNamed } from '../../../../core/text/findNamed.ts';
import { replaceAllMatches, russian, says, textAfter } from '../../../../core/text/russianPattern.ts';
import { UNIT_WORD } from '../../../../core/text/unitWords.ts';
import { findAssets, findSection } from '../../../../core/warehouse/findAssets.ts';
import { movementWords } from '../../../../core/warehouse/movementWords.ts';
import { isStockItem } from '../../../../core/warehouse/stockItems.ts';
import type { Asset } from '../../../../core/warehouse/warehouseTypes.ts';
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
import {
  ADDS,
  BRINGS,
  DEBT_WORD,
  LEAST_SUM,
  MONEY_NAME,
  moneyEventIntent,
  OTHER_RECORDS,
  RECORD,
} from './moneyEvent.ts';
import { comesTo, leavesFrom, type MoneyPhrase, readSum } from './spokenSum.ts';
import { parseMoneyTransfer } from './transfer.ts';

interface Verb {
  type: 'received' | 'issued';
  wording: RegExp;
  /** Without an account it speaks of other things. */
  needsAccount?: true;
  /** It also moves goods, so whatever it names must be money. */
  movesGoods?: true;
  /** «оплати интернет 700 руб» is still to be done, unless an account is named. */
  mayBeErrand?: true;
}

const VERBS: readonly Verb[] = [
  { type: 'issued', wording: russian`^(?:${RECORD}расход|(?:запиши )?(?:(?:вы|о)платил|снял)[аи]?)\>` },
  { type: 'issued', wording: russian`^(?:выплати|оплати|сними)(?:те)?\>`, mayBeErrand: true },
  { type: 'received', wording: BRINGS },
  { type: 'received', wording: ADDS, needsAccount: true },
  {
    type: 'received',
    wording: russian`^${movementWords(undefined, 'received')}`,
    needsAccount: true,
    movesGoods: true,
  },
  {
    type: 'issued',
    wording: russian`^(?:${movementWords(undefined, 'issued')}|${movementWords(undefined, 'written_off')})`,
    needsAccount: true,
    movesGoods: true,
  },
];

const ACCOUNT = russian`\<(?:касс|счет|бюджет)`;

/** Most of what moves is goods, and whoever reads a sum compares it with all of them. */
const speaksOfAccount = (order: string, { assets }: IntentContext): boolean => {
  const accounts = assets.filter(isMoneyAccount);
  return (
    says(order, ACCOUNT) || order.split(/[^а-яёa-z\d]+/i).some((word) => word && findNamed(accounts, word).length > 0)
  );
};

/** «Место на ярмарке» is paid for, though an account is called so too. */
const AT_PLACE = russian`[^ыиое]е$`;

/** «из кассы» of «из кассы положил» */
const calledSo = ({ phrase: { preposition, said }, rest }: NamedAccount): string =>
  `${preposition} ${said.slice(0, said.length - rest.length).trim()}`;

const MONEY_WORD = russian`касс|бюджет|счет|руб|₽|приход|расход`;

/** Income or expense of a cash account. */
function parseCashMovement(text: string, order: string, context: IntentContext): IntentResult | null {
  const verb = VERBS.find(({ wording }) => says(order, wording));
  if (verb?.movesGoods && !speaksOfAccount(order, context)) return null;
  const match = verb && !says(order, OTHER_RECORDS) && order.match(verb.wording);
  const sum = match && readSum(textAfter(match), context.assets);
  if (!sum) return null;

  const paysOut = verb.type === 'issued';
  const [isOwn, isOpposite] = paysOut ? [leavesFrom, comesTo] : [comesTo, leavesFrom];
  const [named] = accountsAt(sum.phrases.filter(isOwn), context);
  const others = sum.phrases.filter((phrase) => phrase !== named?.phrase);
  if (!named && !speaksOfMoney(order, verb, others)) return null;
  // «Приход ламп 5 на склад»
  if (!named && others.some((phrase) => isOwn(phrase) && findSection(context.sections, phrase.said))) return null;
  const isSum = sum.hasCurrency || sum.amount >= LEAST_SUM;
  if (!named && !isSum && others.some((phrase) => countsStock(phrase, sum.amount, paysOut, context))) return null;
  if (verb.movesGoods && others.some((phrase) => namesGoods(phrase, isSum, context))) return null;
  // «расход 500 с кассы на погашение долга» would leave the debt as it was.
  if (paysOut && others.some(({ said }) => says(said, DEBT_WORD))) return null;
  const other = accountsAt(
    others.filter((phrase) => isOpposite(phrase) && !says(phrase.said, AT_PLACE)),
    context,
  ).find(({ account, rest }) => !isReply(account) && !rest);
  if (other && (named || !paysOut)) {
    const places = (paysOut ? [named, other] : [other, named]).map((place) => place && calledSo(place));
    const transfer = ['переведи', sum.amount, ...places].filter(Boolean).join(' ');
    return ask(`Если это перевод между счетами, скажите так: «${transfer}».`);
  }

  const behindAccount = { preposition: '', said: named?.rest ?? '', isBehindSum: false };
  const told = describe([...others, behindAccount], context);
  const counted = sum.hasCurrency ? undefined : others.find(countsThings);
  // «оплати 3400 корм с карты» pays for it.
  const isPaidFor = named && !verb.movesGoods && isSum;
  if (counted && (says(counted.said, COUNTED) || (!isPaidFor && findAssets(context.assets, counted.said).length > 0)))
    return null;
  if (counted && !told.party) {
    if (!paysOut) return null;
    if (!named) askIfMoney(sum.amount, told.purpose, context);
  }
  const account = named?.account ?? findCashAccount(context, others.find(isOwn)?.said ?? '', paysOut);
  if (isReply(account)) return account;
  if (isFromOtherCash(order, account, context)) return null;
  const result = moneyEventIntent(text, context, { type: verb.type, amount: sum.amount, ...told }, account);
  // «на карту предоплата»: behind the account most likely stands what the money is.
  return named?.rest && !told.party ? asProposal(result) : result;
}

const TAKES_CASH = russian`\<наличны[хе]\>|^(?:сними(?:те)?|снял[аи]?)\>.{1,60}\<наличн`;

/** «Положи 3000 наличных на карту», where cash is an account of its own: booked there alone, it would be there twice. */
function isFromOtherCash(order: string, account: Asset, context: IntentContext): boolean {
  if (!says(order, TAKES_CASH)) return false;
  const cash = accountIn({ preposition: '', said: 'наличные', isBehindSum: false }, context)?.account;
  return cash !== undefined && !isReply(cash) && cash.id !== account.id;
}

const accountsAt = (places: readonly MoneyPhrase[], context: IntentContext): NamedAccount[] =>
  places.flatMap((phrase) => accountIn(phrase, context) ?? []);

const speaksOfMoney = (order: string, { needsAccount, mayBeErrand }: Verb, phrases: readonly MoneyPhrase[]): boolean =>
  !needsAccount && says(order, MONEY_WORD) && !(mayBeErrand && phrases.some(({ isBehindSum }) => !isBehindSum));

/** «выдай перчатки 3 из кассы», but «Петру аванс 5000», «повару 4000» */
const namesGoods = ({ preposition, said }: MoneyPhrase, isSum: boolean, { assets, people }: IntentContext): boolean => {
  const words = said.split(' ');
  const isPaid = isSum && findAssets(assets, said).length === 0;
  const isParty = (party: string[]) => isRecipient(party, people, isPaid);
  const rest = words.filter((word) => !says(word, MONEY_NAME) && !isParty([word]));
  return !preposition && rest.length > 0 && !isParty(words);
};

/** «Расход яиц 3», where there are as many: so few roubles are no price. */
function countsStock({ preposition, said }: MoneyPhrase, amount: number, goes: boolean, { assets }: IntentContext) {
  const goods = assets.filter((item) => isStockItem(item) && (!goes || item.quantity >= amount));
  return !preposition && findAssets(goods, said).length > 0;
}

const countsThings = ({ preposition, isBehindSum }: MoneyPhrase): boolean => !preposition && isBehindSum;
const COUNTED = russian`^${UNIT_WORD}\>`;

/** «расход 2300 продукты»: without a currency the number might count goods. */
function askIfMoney(amount: number, purpose: string, context: IntentContext): true {
  const unit = (context.currency ?? DEFAULT_CURRENCY) === 'RUB' ? ' руб' : '';
  return answerOrAsk(`Если это деньги, скажите: «расход ${amount}${unit} за ${purpose}».`, agreement, context);
}

function withMoneyApart(phrase: MoneyPhrase): MoneyPhrase[] {
  const words = phrase.said.split(' ');
  const isMoney = (word: string) => !phrase.preposition && says(word, MONEY_NAME);
  const parts = [words.filter(isMoney), words.filter((word) => !isMoney(word))];
  return parts.filter(({ length }) => length > 0).map((part) => ({ ...phrase, said: part.join(' ') }));
}

/** Whom the money comes from or goes to, and what for. */
function describe(phrases: readonly MoneyPhrase[], { people }: IntentContext): { party: string; purpose: string } {
  const parties: string[] = [];
  let purpose = '';
  // «Петру аванс», «зарплату Вере»: what is handed over is no part of a name.
  for (const { preposition, said } of phrases.flatMap(withMoneyApart)) {
    const words = said.split(' ');
    const isParty =
      /^(?:от|кому)$/.test(preposition) ||
      (preposition === 'для' && /^[А-ЯЁ]/.test(said)) ||
      (!preposition && isRecipient(words, people));
    const whom = isParty ? 0 : recipientAt(words, people);
    // «от Дениса Котова обучение»
    const end = whom === 0 && /^[А-ЯЁ]/.test(said) ? words.findIndex((word) => /^[а-яё]/.test(word)) : -1;
    const party = end < 0 ? words.slice(whom) : words.slice(0, end);
    if (whom >= 0 && said) parties.push(party.join(' '));
    const aim = whom < 0 ? said : words.filter((word) => !party.includes(word)).join(' ');
    // «такси в аэропорт», but «на бензин»
    if (aim) purpose += purpose && preposition ? ` ${preposition} ${aim}` : `${purpose && ', '}${aim}`;
  }
  return { party: parties.join(', '), purpose };
}

const ACCOUNT_AHEAD = russian`^${RECORD}(?:в|на) (?<account>.{2,40}?) (?<what>(?:рас|при|до)ход)\>`;

/** «Добавь в кассу расход 500» → «расход с кассу 500» */
const withAccountBehind = (order: string, context: IntentContext): string =>
  replaceAllMatches(order, ACCOUNT_AHEAD, (found, { account: said = '', what = '' }) =>
    accountIn({ preposition: '', said, isBehindSum: false }, context)
      ? `${what} ${/^р/i.test(what) ? 'с' : 'в'} ${said}`
      : found,
  );

export const recordMoney: ParserStep = ({ text, order }, context) =>
  parseMoneyTransfer(text, order, context) ??
  parseDebtMovement(text, order, context) ??
  parseCashMovement(text, withAccountBehind(order, context), context) ??
  PASS;
