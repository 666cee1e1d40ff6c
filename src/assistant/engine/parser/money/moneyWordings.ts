import { AMOUNT } from '../../../../core/text/amount.ts';
import { russian } from '../../../../core/text/russianPattern.ts';
import { shortName } from '../namePattern.ts';
import { CURRENCY_MARK, type MoneyKind } from './accounts.ts';

export type MoneyEventType = 'received' | 'issued';

const ACCOUNT_WORDS: Record<MoneyKind, string> = {
  cash: String.raw`(?<account>бюджет|касс[уыае]|счет[аеу]?)\>`,
  debt: String.raw`(?<account>долг[иаеу]?)\>`,
};
export const SUM = `${AMOUNT}${CURRENCY_MARK}`;
/** Who gets the money: «Семёнову», «бригаде». */
export const DATIVE = '[а-яё]{2,30}(?:у|ю|е|ой|ей)';
/** A sum that ends the order, or is followed by where, whence or what for: «приход 30 метров кабеля» counts goods. */
const BARE_SUM = `${SUM}(?= (?:на|во?|со?|из|от|за|по|для|кому) | ${DATIVE}(?: |$)|[.,!?]|$)`;
/** Words between the sum and its account: «1500 руб на бензин с кассы». */
const ASIDE = '(?: .{1,60}?)?';
/** A name in front of an amount holds no digits, one behind it runs to the end of the sentence. */
const NAME_BEFORE = shortName('name', 1, 40, String.raw`[^»"«\d]`);
const NAME_AFTER =
  '(?:[«"](?<nameQuoted>[^»"]{2,80})[»"]|(?<name>[^»"«.,!?]{0,80}?)(?= (?:от|на|для|кому|за) |[.,!?]|$))';
const INCOME = '(?:добав|пополн|закинь|полож|внеси|зачисл|начисл|запиш)[а-яё]{0,6}';

interface MoneyWording {
  type: MoneyEventType;
  pattern: RegExp;
}

/** The first wording that a text holds decides. */
function moneyWordings(kind: MoneyKind): MoneyWording[] {
  const account = ACCOUNT_WORDS[kind];
  const received = (pattern: RegExp): MoneyWording => ({ type: 'received', pattern });
  const issued = (pattern: RegExp): MoneyWording => ({ type: 'issued', pattern });
  const income = '(?:приход|поступлен|оприходуй|зачисли|положи|внеси|пополн|закинь|начисл)[а-яё]{0,5}';
  const spending = '(?:расход|выплати|оплати|сними)';
  const repayment = '(?:погас|спиш|закрой)[а-яё]{0,5} (?:долг[ауие]? )?';
  return [
    received(russian`${INCOME}.{0,24}? (?:в|на) ${account}(?: ${NAME_BEFORE})? ${SUM}`),
    received(russian`${INCOME} (?:(?:мне|пожалуйста) )?${SUM} (?:в|на) ${account} ?${NAME_AFTER}`),
    received(russian`${income} ${BARE_SUM}${ASIDE} (?:в|на) ${account} ?${NAME_AFTER}`),
    received(russian`${income} ${BARE_SUM}(?: (?:на|в) ${NAME_AFTER})?`),
    ...(kind === 'cash'
      ? [
          issued(russian`${spending} ${BARE_SUM}${ASIDE} (?:со?|из) (?:${account} ?)?${NAME_AFTER}`),
          issued(russian`${spending} ${BARE_SUM}(?: на ${account} ?${NAME_AFTER})?`),
        ]
      : [
          issued(russian`${repayment}${BARE_SUM}(?: (?:со?|из|по) ${NAME_AFTER})?`),
          issued(russian`(?:погас|спиш|закрой)[а-яё]{0,5} долг[ауие]? (?:перед )?${NAME_BEFORE} ${SUM}`),
        ]),
  ];
}

export const MONEY_WORDINGS: Readonly<Record<MoneyKind, readonly MoneyWording[]>> = {
  cash: moneyWordings('cash'),
  debt: moneyWordings('debt'),
};
