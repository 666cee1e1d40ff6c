import { AMOUNT } from '../../../../core/text/amount.ts';
import { russian } from '../../../../core/text/russianPattern.ts';
import { shortName } from '../namePattern.ts';
import { CURRENCY_MARK } from './accounts.ts';

export type MoneyEventType = 'received' | 'issued';

export const SUM = `${AMOUNT}${CURRENCY_MARK}`;
/** Who gets the money: «Семёнову», «бригаде». */
export const DATIVE = '[а-яё]{2,30}(?:у|ю|е|ой|ей)';
/** A sum that ends the order, or is followed by where, whence or what for: «закрой 3 вопроса» pays no debt. */
const BARE_SUM = `${SUM}(?= (?:на|во?|со?|из|от|за|по|для|кому) | ${DATIVE}(?: |$)|[.,!?]|$)`;
const ACCOUNT = String.raw`(?<account>долг[иаеу]?)\>`;
/** A name in front of an amount holds no digits, one behind it runs to the end of the sentence. */
const NAME_BEFORE = shortName('name', 1, 40, String.raw`[^»"«\d]`);
const NAME_AFTER =
  '(?:[«"](?<nameQuoted>[^»"]{2,80})[»"]|(?<name>[^»"«.,!?]{0,80}?)(?= (?:от|на|для|кому|за) |[.,!?]|$))';
const INCOME = '(?:добав|пополн|закинь|полож|внеси|зачисл|начисл|запиш|приход|поступ|оприход)[а-яё]{0,6}';
/** «Кузнецов взял в долг 500» */
const DEBTOR = '(?<name>[а-яё]{3,30}(?: [а-яё]{3,30})?)';
const REPAYMENT = '(?:погас|спиш|закрой)[а-яё]{0,5}';

interface DebtWording {
  type: MoneyEventType;
  pattern: RegExp;
}

/** The first wording that a text holds decides. */
export const DEBT_WORDINGS: readonly DebtWording[] = [
  { type: 'received', pattern: russian`${INCOME}.{0,24}? (?:в|на) ${ACCOUNT}(?: ${NAME_BEFORE})? ${SUM}` },
  { type: 'received', pattern: russian`${INCOME} (?:(?:мне|пожалуйста) )?${SUM} (?:в|на) ${ACCOUNT} ?${NAME_AFTER}` },
  { type: 'received', pattern: russian`${INCOME} ${BARE_SUM}(?: (?:в|на) ${NAME_AFTER})?` },
  { type: 'received', pattern: russian`^${DEBTOR} взял[аи]? в долг ${SUM}` },
  { type: 'issued', pattern: russian`^${DEBTOR} (?:вернул|отдал|погасил)[аи]? долг ${SUM}` },
  { type: 'issued', pattern: russian`${REPAYMENT} (?:долг[ауие]? )?${BARE_SUM}(?: (?:со?|из|по) ${NAME_AFTER})?` },
  { type: 'issued', pattern: russian`${REPAYMENT} долг[ауие]? (?:перед )?${NAME_BEFORE} ${SUM}` },
];
