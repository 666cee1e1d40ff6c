import { isDebt } from '../../../../core/money/ledger.ts';
import { isNameOf } from '../../../../core/tasks/assignees/assigneeMatching.ts';
import { trimText } from '../../../../core/text/normalizeText.ts';
import { allMatches, russian, says } from '../../../../core/text/russianPattern.ts';
import type { Asset } from '../../../../core/warehouse/warehouseTypes.ts';
import { listenExactly, listenTo, saysExactly } from './heard.ts';
import type { Told } from './moneyCalls.ts';
import { BORROWED } from './whoPays.ts';

/** «По кредиту списали 8400» */
const PAID_OFF = russian`\<(?:по|за) (?<debt>[а-яё]{4,20})`;
const PURPOSE = russian`\<(?:за|на) (?<purpose>[а-яё]{3,20})`;

/**
 * The debt that a payment pays off: «Рустаму 6000 из кассы» where we owe him, and not «Рустаму 500 на такси». Whoever
 * lends money pays nothing back.
 */
export function debtPaid({ assets, text }: Told, payee: unknown): Asset | undefined {
  if (says(text, BORROWED)) return undefined;
  const paidOff = text.match(PAID_OFF)?.groups?.debt ?? '';
  const isMeant = (debt: Asset) => purposesIn(text).every((word) => isNamed(word)(debt.name)) && isOwedTo(debt, text);
  const isToPayee = (debt: Asset) => listenExactly(trimText(payee))(creditorOf(debt)).length > 0;
  const isOfKind = ({ name }: Asset) => isNameOf(paidOff, name.split(' ', 1)[0]);
  const debts = assets.filter(isDebt);
  return [isMeant, isToPayee, isOfKind].map((fits) => debts.filter(fits)).find(({ length }) => length === 1)?.[0];
}

const purposesIn = (text: string): string[] => allMatches(text, PURPOSE).flatMap(({ groups }) => groups?.purpose ?? []);

/** «За печь 15 тысяч» of «Долг за печь» */
export const isPaidFor = ({ name }: Asset, text: string): boolean =>
  purposesIn(text).length > 0 && purposesIn(text).every((word) => isNamed(word)(name));

/** «Рустаму» and «за ткань» of such debts */
export function isOwedTo(debt: Asset, text: string): boolean {
  const whom = creditorOf(debt);
  return whom !== '' && saysExactly(text, whom);
}

/** «Соседке Тамаре» of «Долг соседке Тамаре» */
const creditorOf = ({ name }: Asset): string => name.split(' ').slice(1).join(' ');

export const isNamed =
  (word: string) =>
  (name: string): boolean =>
    name.split(' ').some((own) => isNameOf(word, own));

export const OWED = russian`\<(?:долг|кредит|ипотек|рассроч|за[её]м|займ)`;
export const isSpokenOf = ({ name }: Asset, heard: string): boolean =>
  says(heard, OWED) || listenTo(heard)(name).length > 0;
