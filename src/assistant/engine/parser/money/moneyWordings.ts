import { AMOUNT, readMoney } from '../../../../core/text/amount.ts';
import { russian, says } from '../../../../core/text/russianPattern.ts';
import { named, quotedName, withoutQuoted } from '../namePattern.ts';
import { isOrder } from '../severalOrders.ts';
import { CURRENCY_MARK, FOREIGN_CURRENCY, type MoneyKind } from './accounts.ts';

type MoneyEventType = 'received' | 'issued';

export interface MoneyOrder {
  type: MoneyEventType;
  amount: number;
  /** «кассу», «долги»; empty when the order has no such word. */
  accountWord: string;
  name: string;
  /** What the money is for; empty when it was not said. */
  purpose: string;
}

const SUM = `${AMOUNT}${CURRENCY_MARK}`;
/** Ordered or done; «зачислят» is a plan. */
const ENDING = '(?:[иь](?:те)?|те|ить|ил[аио]?|ено|ение)?';
const INCOME = `(?:добав|пополн|закинь|полож|внеси|зачисл|начисл|запиш)${ENDING}`;
const SHORT_INCOME = `(?:приход|поступлени[ея]|оприходуй|(?:зачисл|полож|внеси|пополн|закинь|начисл)(?:и|ите|те|ение)?)`;
/** «запиши расход на кассу 500» is no income: only words for money may stand between the verb and the account. */
const MONEY_WORDS =
  '(?: (?:мне|еще|деньги|денег|выручку|приход|поступление|наличные|сумму|средства|от [а-яё]{2,20})){0,2}';

const NAME_BEFORE = String.raw`(?: (?:${quotedName('name')}|(?<name>[^«»"\d,.!]{1,40}?)))?`;
const NAME_AFTER = String.raw`(?: ?(?:${quotedName('name')}|(?<name>[^«»"\d,.!]{0,60}?(?:\d{1,3})?)))??`;
/** Behind sum and account only the other party and the purpose may follow. A second number or account would be lost. */
const WORDS = String.raw`(?:(?! (?:со?|из) )[^\d,.!])`;
const OTHER_PARTY = `(?:,? (?:от|для|кому) ${WORDS}{2,80}?)?`;
const END = `${OTHER_PARTY}(?:,? (?:за|на) (?<purpose>${WORDS}{2,80}))?[.!]{0,3}$`;
/** The purpose may also stand before the account. */
const SUM_FOR = `${SUM}${OTHER_PARTY} (?:за|на) (?<purpose>${WORDS}{2,80}?)`;
const END_OF_ACCOUNT = `${OTHER_PARTY}[.!]{0,3}$`;

const EXPENSE = '(?:запиши )?(?:расход|выплати|оплати|сними)';
const REPAYMENT = `(?:погас|погаш|спиш|закрой)${ENDING}`;

const CASH = String.raw`(?<accountWord>касс[уыае]|счет[аеу]?|бюджет[ау]?)\>`;
const DEBT = String.raw`(?<accountWord>долг[иаеу]?)\>`;

const incomeTo = (account: string): [MoneyEventType, RegExp][] => [
  ['received', russian`^(?:${INCOME}|${SHORT_INCOME})${MONEY_WORDS} (?:в|на) ${account}${NAME_BEFORE} ${SUM}${END}`],
  ['received', russian`^(?:${INCOME}|${SHORT_INCOME})(?: мне)? ${SUM} (?:в|на) ${account}${NAME_AFTER}${END}`],
];

/** The first wording that fits the whole order decides. */
const WORDINGS: Record<MoneyKind, [MoneyEventType, RegExp][]> = {
  cash: [
    ...incomeTo(CASH),
    ['received', russian`^${SHORT_INCOME} ${SUM_FOR} (?:в|на) ${CASH}${NAME_AFTER}${END_OF_ACCOUNT}`],
    ['received', russian`^${SHORT_INCOME} ${SUM}(?: (?:в|на) ${NAME_AFTER})?${END}`],
    ['issued', russian`^${EXPENSE} (?:со?|из)(?: ${CASH})?${NAME_BEFORE} ${SUM}${END}`],
    ['issued', russian`^${EXPENSE} ${SUM_FOR} (?:со?|из) ${CASH}${NAME_AFTER}${END_OF_ACCOUNT}`],
    ['issued', russian`^${EXPENSE} ${SUM}(?: (?:со?|из|на) (?:${CASH})?${NAME_AFTER})?${END}`],
  ],
  debt: [
    ...incomeTo(DEBT),
    ['issued', russian`^${REPAYMENT} ${DEBT}${NAME_BEFORE} ${SUM}(?: (?:со?|из) [^\d,.!]{2,60})?${END}`],
    ['issued', russian`^${REPAYMENT} (?:${DEBT} )?${SUM}(?: (?:со?|из|по) ${NAME_AFTER})?${END}`],
  ],
};

/** Taken for a name or a purpose, any of these would book something that was not said. */
const MORE_THAN_MONEY = [
  russian`${FOREIGN_CURRENCY}`,
  russian`\<(?:и|а|но|или)\>`,
  // Money of another day: an entry is made today.
  russian`\<(?:(?:поза)?вчера|(?:после)?завтра)\>`,
  // «расход 30000 руб со счёта Сбер за месяц»: a total of entries
  russian` за (?:\S{1,20} )?(?:неделю|месяц|квартал|год)\>`,
];

/** «за корм и соль» is one purpose, «за корм и позвони Вере» two orders. */
const TWO_THINGS = russian`( (?:за|на) [а-яё -]{2,60}) и (?!(?:скажи|передай|напиши|спроси|сними|отправь|потом|еще)(?:те)?\>)(?<second>[а-яё -]{2,60}[.!]?)$`;

export function saysMoreThanMoney(order: string): boolean {
  const said = withoutQuoted(order);
  const second = said.match(TWO_THINGS)?.groups?.second;
  const rest = second && !isOrder(second) ? said.replace(TWO_THINGS, '$1, $<second>') : said;
  return MORE_THAN_MONEY.some((sign) => says(rest, sign));
}

const FILLER = /^(?:ещ[её]|мне)\s+|\s+ещ[её]$/i;

/** «внеси 500 на кассу Основная», «расход 300 с кассы», «погаси долг 300 по Семёнову» */
export function readMoneyOrder(order: string, kind: MoneyKind): MoneyOrder | null {
  if (saysMoreThanMoney(order)) return null;
  for (const [type, wording] of WORDINGS[kind]) {
    const match = order.match(wording);
    const amount = readMoney(match?.groups?.amount);
    if (!match?.groups || !amount) continue;
    const { accountWord = '', purpose = '' } = match.groups;
    return { type, amount, accountWord, name: named(match, 'name').replace(FILLER, ''), purpose: purpose.trim() };
  }
  return null;
}
