import { DEFAULT_CURRENCY, moneyUnitFor } from '../../../../core/money/currencies.ts';
import { formatMoney } from '../../../../core/money/formatMoney.ts';
import { ACCOUNT_WORD, excludeDebtAccounts, isDebt, isMoneyAccount } from '../../../../core/money/ledger.ts';
import { AMOUNT, readMoney } from '../../../../core/text/amount.ts';
import { findNamed } from '../../../../core/text/findNamed.ts';
import { nameStems } from '../../../../core/text/matchNames.ts';
import { normalizeText } from '../../../../core/text/normalizeText.ts';
import { russian, says } from '../../../../core/text/russianPattern.ts';
import type { Asset } from '../../../../core/warehouse/warehouseTypes.ts';
import { DATIVE } from '../../../../reports/requests/requestWords.ts';
import { MONEY_CATEGORIES } from '../../actions/moneyAssetKind.ts';
import { inOrder, oneOf } from '../answers.ts';
import { act, answerOrAsk, ask, type IntentContext, type IntentResult, PASS, type ParserStep } from '../intentTypes.ts';
import { isWholeName, named, shortName } from '../namePattern.ts';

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

/** «Из кассы» beside a bank account means the only till. */
const TILL = russian`^касс`;

/** The account that a name means, or the reply that asks for it. */
export function findMoneyAccount(
  context: IntentContext,
  name: string,
  kind: MoneyKind,
  paysOut = false,
): Asset | IntentResult {
  const { assets } = context;
  const isDebtWanted = kind === 'debt';
  const pool = accountsOf(assets, kind);
  const wanted = normalizeText(name).replace(ACCOUNT_WORD, '').trim();
  const namesakes = pool.filter((card) => sameWords(card.name, name));
  const tills = says(name, TILL) ? pool.filter((card) => says(card.name, TILL)) : [];
  const unnamed = tills.length === 1 ? tills : pool;
  const found = namesakes.length > 0 ? namesakes : wanted ? findNamed(pool, wanted) : unnamed;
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
    const called = name.replace(ACCOUNT_WORD, '');
    return ask(
      isDebtWanted
        ? `Не вижу долг «${name}». Сначала: «добавь в долги ${name}».`
        : `Не вижу кассу «${called}». Сначала: «добавь кассу ${called}».`,
    );
  }
  return ask(
    isDebtWanted ? 'Долгов ещё нет. Скажи «добавь в долги 5000».' : 'Кассы ещё нет. Скажи «добавь кассу Основная».',
  );
}

/** «на кассу» means the account that is called just that, if there is one. */
const sameWords = (a: string, b: string): boolean => nameStems(a) !== '' && nameStems(a) === nameStems(b);

export const findCashAccount = (context: IntentContext, name: string, paysOut = false): Asset | IntentResult =>
  findMoneyAccount(context, name, 'cash', paysOut);

const NEW_ACCOUNT = russian`\<(?:создай|добавь|заведи|сделай) (?<what>счет|кассу|касса|бюджет|фонд|долг|в долги(?=\D{3,44}$)|кошелек) ${shortName('name', 2, 40, '[^»"«\\d]')}(?:,?(?: (?:с (?:начальным )?)?(?:остатком|балансом|остаток|баланс))? ${AMOUNT}${CURRENCY_MARK})? ?[.!]?$`;
/** Words about the opening balance or another currency are no part of a name. */
const NO_NAME = russian`[,:]|остат|баланс|сумм|тысяч|рубл|^фактур|${FOREIGN_CURRENCY}`;
/** «создай счёт Ромашке» is an invoice. A debt may well be called «Иванову». */
const INVOICED = russian`^${DATIVE}$`;

/** «создай кассу Основная 5000», «заведи долг Семёнов», «добавь в долги Семёнов» */
export const createMoneyAccount: ParserStep = ({ text, order }, context) => {
  const match = order.match(NEW_ACCOUNT);
  const name = named(match, 'name');
  if (!match?.groups || !isWholeName(name) || says(match.groups.name, NO_NAME)) return PASS;
  const asset_kind = says(match.groups.what, /долг/i) ? 'debt' : 'cash';
  if (/^сч[её]т$/i.test(match.groups.what) && says(name, INVOICED)) return PASS;
  const taken = accountsOf(context.assets, asset_kind).find((card) =>
    [card.name, card.name.replace(ACCOUNT_WORD, '')].some((own) => sameWords(own, name)),
  );
  if (taken) return ask(`Счёт «${taken.name}» уже есть.`);
  const quantity = readMoney(match.groups.amount) ?? 0;
  const balance = formatMoney(quantity, context.currency ?? DEFAULT_CURRENCY);
  return act(`Создаю финансовый счёт «${name}» с балансом ${balance}.`, text, context, [
    'CREATE_ASSET_DRAFT',
    {
      name,
      quantity,
      unit: moneyUnitOf(text, context),
      category: MONEY_CATEGORIES[asset_kind],
      asset_kind,
      status: 'available',
    },
  ]);
};
