import { DEFAULT_CURRENCY, moneyUnitFor } from '../../../../core/money/currencies.ts';
import { formatMoney } from '../../../../core/money/formatMoney.ts';
import {
  ACCOUNT_WORD,
  accountsNamed,
  excludeDebtAccounts,
  isDebt,
  isMoneyAccount,
  menCalled,
  notOfOthers,
  tillMeant,
} from '../../../../core/money/ledger.ts';
import { isCalledSo, personAsCalled } from '../../../../core/people/firstNames.ts';
import { AMOUNT, readMoney } from '../../../../core/text/amount.ts';
import { nameStems } from '../../../../core/text/matchNames.ts';
import { normalizeText } from '../../../../core/text/normalizeText.ts';
import { russian, says } from '../../../../core/text/russianPattern.ts';
import type { Asset } from '../../../../core/warehouse/warehouseTypes.ts';
import { DATIVE } from '../../../../reports/requests/requestWords.ts';
import { MONEY_CATEGORIES } from '../../actions/moneyAssetKind.ts';
import { anyWords, inOrder, oneOf } from '../answers.ts';
import {
  type AnswerReader,
  act,
  answerOrAsk,
  ask,
  type IntentContext,
  PASS,
  type ParserStep,
  refuse,
} from '../intentTypes.ts';
import { isWholeName, named, shortName } from '../namePattern.ts';
import { isWhom } from '../stock/recipient.ts';

export type MoneyKind = 'cash' | 'debt';

/** The currency mark behind an amount, as a piece for `russian` patterns. */
export const CURRENCY_MARK = String.raw`(?: ?(?:руб(?:лей|ля|ль|\.)?|₽|р\>\.?))?`;

/** Money that the books can't hold as it was said, as a piece for `russian` patterns. */
export const FOREIGN_CURRENCY = String.raw`доллар|юан|тенге|гривн|бакс|[$€¥₸]|\<(?:евро|usd|eur)\>`;

const ROUBLES = russian`\d ?(?:(?:тыс(?:яч[а-яё]{0,2})?\.?|млн|миллион[а-яё]{0,2}|к) ?)?(?:руб|₽|р\>)`;
export const saysRoubles = (text: string): boolean => says(text, ROUBLES);

/**
 * The unit of an amount: the currency that was said with it, else that of the books, in which people see every account.
 * An account's own unit only tells which currency the books had when it was made.
 */
export const moneyUnitOf = (text: string, { currency = DEFAULT_CURRENCY }: Pick<IntentContext, 'currency'>): string =>
  saysRoubles(text) ? '₽' : moneyUnitFor(currency);

const accountsOf = (assets: readonly Asset[], kind: MoneyKind): Asset[] =>
  kind === 'debt' ? assets.filter(isDebt) : excludeDebtAccounts(assets.filter(isMoneyAccount));

/** How actions name the kind of money that a card is; nothing for goods. */
export const moneyKindOf = (card: Asset): { asset_kind?: MoneyKind } =>
  isMoneyAccount(card) ? { asset_kind: isDebt(card) ? 'debt' : 'cash' } : {};

/** The account that a name means, or the reply that asks for it. */
export function findMoneyAccount(context: IntentContext, name: string, kind: MoneyKind, paysOut = false): Asset {
  const { assets } = context;
  const isDebtWanted = kind === 'debt';
  const pool = accountsOf(assets, kind);
  const wanted = normalizeText(name).replace(ACCOUNT_WORD, '').trim();
  const namesakes = notOfOthers(pool, name).filter((card) => sameWords(card.name, name));
  const isOther = menCalled(pool, wanted).some((card) => !namesakes.includes(card));
  const till = tillMeant(normalizeText(name), pool);
  const found =
    namesakes.length > 0 && !isOther ? namesakes : wanted ? accountsNamed(pool, wanted) : till ? [till] : pool;
  if (found.length === 1) return found[0];

  if (found.length > 1) {
    const fromOrTo = paysOut ? 'С какого счёта' : 'На какой счёт';
    const which = isDebtWanted ? 'Какой долг' : wanted ? 'Какой кассу' : fromOrTo;
    const choices = inOrder(found, (card) => card.name);
    const question = `${which}: ${choices.map((card) => card.name).join(', ')}?`;
    return answerOrAsk(
      question,
      oneOf(choices, (card) => [card.name, card.name.replace(ACCOUNT_WORD, '')]),
      context,
    );
  }
  if (wanted) {
    const called = asCalled(name.replace(ACCOUNT_WORD, ''));
    return refuse(
      isDebtWanted
        ? `Не вижу долг «${name}». Сначала: «добавь в долги ${name}».`
        : `Не вижу кассу «${called}». Сначала: «добавь кассу ${called}».`,
    );
  }
  return refuse(
    isDebtWanted ? 'Долгов ещё нет. Скажи «добавь в долги 5000».' : 'Кассы ещё нет. Скажи «добавь кассу Основная».',
  );
}

/** «На зарплатную карту», «с копилки» and «из наличных» as the account is to be called. */
const asCalled = (name: string): string =>
  name
    .replace(/(?:ую|ой) /g, 'ая ')
    .replace(/ных$/, 'ные')
    .replace(/(?:у|ы|([гкх])и)$/, '$1а');

/** «на кассу» means the account that is called just that, if there is one. */
const sameWords = (a: string, b: string): boolean => nameStems(a) !== '' && nameStems(a) === nameStems(b);

export const findCashAccount = (context: IntentContext, name: string, paysOut = false): Asset =>
  findMoneyAccount(context, name, 'cash', paysOut);

const NEW_ACCOUNT = russian`\<(?:создай|добавь|заведи|сделай) (?<what>счет|кассу|касса|бюджет|фонд|долг|в долги(?=\D{3,44}$)|кошелек) ${shortName('name', 2, 40, '[^»"«\\d]')}(?:,?(?: (?:с (?:начальным )?)?(?:остатком|балансом|остаток|баланс))? ${AMOUNT}${CURRENCY_MARK})? ?[.!]?$`;
/** Words about the opening balance or another currency are no part of a name. */
const NO_NAME = russian`[,:]|остат|баланс|сумм|тысяч|рубл|^фактур|${FOREIGN_CURRENCY}`;
/** «создай счёт Ромашке» is an invoice. A debt may well be called «Иванову». */
const INVOICED = russian`^${DATIVE}$`;

const ADDED = russian`^[^а-яё]?добавь`;
const UNNAMED = russian`^(?:создай|добавь|заведи)(?:те)? (?:счет|кассу|бюджет|кошелек|долг)[.!]?$`;

/** «Такси 450» and «Доронина отдала 3000» tell of something else. */
const nameOnly: AnswerReader<string> = (words, isExact) => (/\d/.test(words) ? null : anyWords(words, isExact));

/** «Долг Паше» is called «Паша». Of «Иванову» nobody knows whether he or she is meant. */
export function newDebtName(said: string, context: IntentContext): string {
  // «Кредит на машину»
  const word =
    said
      .split(/ (?:на|за|по|во?|от|со?|для) /)[0]
      .split(' ')
      .at(-1) ?? '';
  const isInCase = !isCalledSo(word) && (isWhom(word) || /[ое]й$/.test(word));
  return personAsCalled(said) ?? (isInCase ? answerOrAsk('Как назвать?', nameOnly, context) : said);
}

/** «создай кассу Основная 5000», «заведи долг Семёнов», «добавь в долги Семёнов» */
export const createMoneyAccount: ParserStep = (request, context) => {
  const { text } = request;
  const called = says(request.order, UNNAMED) ? answerOrAsk('Как назвать?', nameOnly, context) : '';
  const order = `${request.order.replace(/[.!]$/, '')} ${called}`;
  const match = order.match(NEW_ACCOUNT);
  const isNewDebt = says(match?.groups?.what, /долг/i);
  const said = named(match, 'name');
  if (!match?.groups || !isWholeName(said) || says(match.groups.name, NO_NAME)) return PASS;
  const asset_kind = isNewDebt ? 'debt' : 'cash';
  if (/^сч[её]т$/i.test(match.groups.what) && says(said, INVOICED)) return PASS;
  const taken = accountsOf(context.assets, asset_kind).find((card) =>
    [card.name, card.name.replace(ACCOUNT_WORD, '')].some((own) => sameWords(own, said)),
  );
  const quantity = readMoney(match.groups.amount) ?? 0;
  // «добавь долг Паше 500» adds to what there is.
  if (taken && isNewDebt && quantity && says(match[0], ADDED)) return PASS;
  if (taken) return ask(`Счёт «${taken.name}» уже есть.`);
  const name = isNewDebt ? newDebtName(said, context) : said;
  const balance = formatMoney(quantity, context.currency ?? DEFAULT_CURRENCY);
  const account = newAccount(name, quantity, asset_kind, moneyUnitOf(text, context));
  return act(`Создаю финансовый счёт «${name}» с балансом ${balance}.`, text, context, ['CREATE_ASSET_DRAFT', account]);
};

export const newAccount = (name: string, quantity: number, asset_kind: MoneyKind, unit: string) => ({
  ...{ name, quantity, unit, asset_kind },
  category: MONEY_CATEGORIES[asset_kind],
  status: 'available',
});

const TILL = russian`^касса(?= |$)`;

/** «Касса лавки» → «с кассы лавки», «Сбер» and «Счёт Сбер» → «со счёта Сбер» */
const called = ({ name }: Asset, ofTill: string, ofAccount: string): string =>
  says(name, TILL) ? name.replace(TILL, ofTill) : `${ofAccount} ${name.replace(/^сч[её]т /i, '')}`;
export const outOf = (account: Asset): string => called(account, 'с кассы', 'со счёта');
export const into = (account: Asset): string => called(account, 'в кассу', 'на счёт');
