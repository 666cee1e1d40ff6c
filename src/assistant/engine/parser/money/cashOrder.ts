import { AMOUNT, readMoney } from '../../../../core/text/amount.ts';
import { allMatches, russian, says } from '../../../../core/text/russianPattern.ts';
import { findAssets } from '../../../../core/warehouse/findAssets.ts';
import type { IntentContext } from '../intentTypes.ts';
import { UNIT_WORD } from '../stock/units.ts';
import { CURRENCY_MARK, cashAccountIn } from './accounts.ts';
import { DATIVE, type MoneyEventType } from './moneyWordings.ts';

export interface CashOrder {
  type: MoneyEventType;
  amount: number;
  /** As it was said; empty when it was left out. */
  account: string;
  /** What else the order says: the purpose, the person, the day. */
  remark: string;
}

interface CashVerb {
  type: MoneyEventType;
  wording: RegExp;
  /** Said of nothing but money. With the others a currency or an account must show that no goods are meant. */
  isMoney?: boolean;
}

/** The first that an order holds decides: «запиши расход» spends. */
const VERBS: readonly CashVerb[] = [
  { type: 'issued', wording: russian`\<(?:расход|заплати|потрати|оплатил)[а-яё]{0,4}`, isMoney: true },
  { type: 'received', wording: russian`\<(?:приход|выручк)[а-яё]{0,3}`, isMoney: true },
  { type: 'issued', wording: russian`\<(?:выплати|оплати|сними|снял)[а-яё]{0,4}` },
  { type: 'received', wording: russian`\<(?:поступ|зачисл|начисл|внеси|внесл|пополн|закин|полож)[а-яё]{0,8}` },
  { type: 'issued', wording: russian`\<(?:взял|возьми|ушл|отдал|дал|выда|спиш|спис(?!ок|к))[а-яё]{0,6}` },
  { type: 'received', wording: russian`\<(?:добав|запиш|прими|приня|пришл|пришел|получил|оприход)[а-яё]{0,6}` },
  // «оплата поставщику 5000 с расчётного счёта»
  { type: 'issued', wording: russian`\<(?:зарплата|аванс|оплата)(?! от\>)(?=.{1,120} (?:со?|из) )` },
];

const ACCOUNT = russian`^(?:[а-яё]{3,20}(?:ый|ого|ому|ом|ую|ой) )?(?:касс[уыае]|счет[ауе]?|бюджет[ауе]?)\>`;
const NAME = String.raw`[«"]?(?<name>[^\d«»".,!?]{2,60}?)`;
const NAME_END = String.raw`[»"]?(?= (?:от|на|во?|для|кому|за|по|под|из|со?) | ?\d|[.,!?]|$)`;
const NUMBERED_NAME_END = String.raw`(?<number> №? ?\d{1,3})[»"]?(?=[.!?]|$)`;
const placesOf = (prepositions: string) =>
  [NUMBERED_NAME_END, NAME_END].map((end) => russian`(?:^| )(?:${prepositions}) ${NAME}${end}`);
const PLACES: Record<MoneyEventType, RegExp[]> = {
  received: placesOf('во?|на|пополни'),
  issued: placesOf('со?|из|на(?= (?:касс|счет|бюджет))'),
};

const SUM = russian`(?: на)?(?:^|\s)${AMOUNT}(?<mark>${CURRENCY_MARK})`;
/** A sum ends the order, or is followed by where, whence, what for or to whom: «приход 30 метров кабеля» counts goods. */
const BEHIND_SUM = russian`^(?: (?:на|во?|со?|из|от|за|по|под|для|кому) | ${DATIVE}(?: |$)|[.,!?]|$)`;
const RECEIVER = russian`^${DATIVE}(?: ${DATIVE})?$`;
const PURPOSE = russian`^(?:за|на|во?|по) `;
const RECORD = russian`^(?:запиши|добавь|внеси|проведи)(?:,? что)?(?= |$)`;
const COUNTED = russian`(?:^|\s)${AMOUNT} ?${UNIT_WORD}`;

/** «взяла из кассы 3000 на такси», «внеси выручку 15 400 в кассу»: verb, sum and account in whatever order. */
export function readCashOrder(order: string, context: IntentContext): CashOrder | null {
  const verb = VERBS.find(({ wording }) => says(order, wording));
  if (!verb || says(order, COUNTED)) return null;

  const place = findPlace(order, verb.type, context);
  const rest = place ? order.replace(place.words, ' ') : order;
  const [sum, ...more] = allMatches(rest, SUM);
  const amount = readMoney(sum?.groups?.amount);
  // A second number may be the price of goods, the number of a bill or a day.
  if (!sum || !amount || more.length > 0 || /\d/.test(rest.replace(sum[0], ''))) return null;

  const [before, behind] = rest.split(sum[0]);
  const subject = before.replace(verb.wording, ' ').trim();
  const hasCurrency = Boolean(sum.groups?.mark.trim());
  const isCard = (words: string) => findAssets(context.assets, words).length > 0;
  const isPlain =
    isPlainSum(verb, subject, hasCurrency) && (hasCurrency || says(behind, BEHIND_SUM)) && !isCard(subject);
  if (!(place?.isAccount || isPlain) || (!hasCurrency && isCard(behind))) return null;

  const remark = `${subject.replace(RECORD, '')} ${behind}`.replace(/\s+/g, ' ').replace(/^[\s,.]+|[\s,.!]+$/g, '');
  return { type: verb.type, amount, account: place?.name ?? '', remark };
}

/** Without an account: «выдай Иванову 5000 рублей» is money, «поступил цемент на 5000 рублей» is not. */
function isPlainSum({ type, isMoney }: CashVerb, subject: string, hasCurrency: boolean): boolean {
  if (isMoney && type === 'issued') return hasCurrency || !subject || says(subject, PURPOSE);
  return (isMoney || hasCurrency) && (!subject || (type === 'issued' && says(subject, RECEIVER)));
}

/** Where the money comes to or leaves from. «на бензин» is no account of an expense, «на ремонт» might be one of income. */
function findPlace(order: string, type: MoneyEventType, context: IntentContext) {
  const places = PLACES[type]
    .flatMap((wording) => allMatches(order, wording))
    .map((match) => ({ words: match[0], name: `${match.groups?.name ?? ''}${match.groups?.number ?? ''}`.trim() }))
    .filter(({ words }) => /\d/.test(order.replace(words, '')));
  for (const { words, name } of places) {
    const account = cashAccountIn(name, context) ?? (says(name, ACCOUNT) ? name : null);
    if (!account) continue;
    return { name: account, words: words.slice(0, words.indexOf(account) + account.length), isAccount: true };
  }
  return type === 'received' && places[0] ? { ...places[0], isAccount: false } : null;
}
