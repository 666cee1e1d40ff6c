import { accountsNamed } from '../../../core/money/ledger.ts';
import { isCalledSo } from '../../../core/people/firstNames.ts';
import { normalizeText } from '../../../core/text/normalizeText.ts';
import { russian, says } from '../../../core/text/russianPattern.ts';
import { outOf } from '../parser/money/accounts.ts';
import { isWhom } from '../parser/stock/recipient.ts';
import { accountFor, FOR_PRICE, moneyOrders } from './money.ts';
import { questionsAbout } from './questions.ts';
import type { Told } from './told.ts';

const BORROWED = russian`^(?:запиши(?:те)? на|внеси|добав)|\<(?:прибав|увелич|выр[оа]с|прос[ия]т|взял|занял|одолжил|долж[а-яё]{1,3}\>|в долг|выстав|дал[аи]?\>)`;

const TAKEN = russian`\<(?:взял|занял|одолжил)[аи]? (?:в долг |\d[\d ]{0,9} ){0,2}у |^взял[аи]? в долг \d`;
const GIVEN = russian`\<дал[аи]?\>`;
const FROM_US = russian`\<(?:у (?:нас|меня)|из кассы)\>`;

/** «Взяли в долг у соседа 4000» has brought money, too, and «дали Пете 2000 в долг» has taken it. */
function lentIn(text: string): 'приход' | 'расход' | undefined {
  if (says(text, FROM_US)) return 'расход';
  if (says(text, TAKEN)) return 'приход';
  if (!says(text, GIVEN)) return undefined;
  return text.split(' ').some(isWhom) ? 'расход' : 'приход';
}

/** «Прачечной», «с хлебозаводом» */
const IN_CASE = russian`[оеё][йм]$`;
const HAS_PAID = russian`^при(?:ми|ход)\>|\<от |(?:[а-яё]{2}л[аи]?(?:с[ья])?|н[её]с)\>`;

/** «Взяли у Сидорова», «должен соседям»: whose debt it is, as it was said. */
const somebodyIn = (text: string): string | undefined =>
  text
    .split(' ')
    .find((word, at, words) =>
      at > 0 ? words[at - 1] === 'у' || isWhom(word) || /^[А-ЯЁ][а-яё]/.test(word) : isCalledSo(word),
    );

/** «Долг Маше 3000» tells of one that there is, and pays nothing. */
const STATED = russian`^(?:у нас |наш )?долг (?:перед )?[а-яё]{2,30} \d[\d ]{0,9}(?:р[а-яё.]{0,6}|₽)?$`;
const IS_NOW = russian`\<(?:теперь|остал(?:ось|ся)|стало?) (?:[а-яё]{3,10}ть )?\d`;

export function debtOrders(told: Told): string[] {
  const { text, debts, debt } = told;
  const sum = told.sum ?? (debt?.quantity || 500);
  const isStated = says(text, STATED);
  const isBorrowed = isStated || says(text, BORROWED);
  const whose = debt ? debt.name.replace(/^долг (?=[а-яё]{4})/i, '') : somebodyIn(text);
  const add = `внеси ${sum} в долги ${whose}`;
  if (debt && says(text, IS_NOW)) return [`поставь долг ${whose} ${sum}`];
  if (debt && isStated) return [`поставь долг ${whose} ${sum}`, add];
  const orders = moneyOrders({ ...told, sum });
  const moved = lentIn(text);
  const lent = orders.filter((order) => moved && order.startsWith(moved));
  if (!debt && whose) return isBorrowed ? [add, ...lent] : [`добавь долг ${whose}`, moneyOrders(told)[0]];
  // The order asks what the new debt is called.
  if (!debt && (isBorrowed || (debts.length === 0 && !says(text, HAS_PAID))))
    return [told.sum ? `добавь в долги ${sum}` : 'добавь долг', ...lent];
  // Without a name the order asks which debt is meant.
  const pay = debt ? `погаси долг ${sum} по ${whose}` : `погаси долг ${sum}`;
  if (isBorrowed) return [add, ...lent, ...questionsAbout(told).debts];
  // What others pay back comes to an account: «Миронова вернула 1000», but «вернули Мироновой».
  // «Мама Пети» is called so, and Петя gets nothing.
  const ownWords = whose === debt?.name ? normalizeText(whose).split(' ') : [];
  const isToWhom = (word: string) =>
    !ownWords.includes(normalizeText(word)) &&
    (isWhom(word) || (debt && says(word, IN_CASE))) &&
    !isCalledSo(word) &&
    (!debt || accountsNamed([debt], word).length > 0);
  const account = accountFor({ ...told, sum });
  // «Отдали Ромашка плюс 900 со сбера»
  const isOurs = told.accountsMoved.some(({ comes }) => comes === false);
  const isTheirs =
    !account || (!isOurs && says(text, HAS_PAID) && !says(text, FOR_PRICE) && !text.split(' ').some(isToWhom));
  const money = isTheirs ? orders.filter((order) => order.startsWith('приход')) : orders.slice(0, 1);
  // What comes back without being in the books is money like any other.
  if (debts.length === 0) return money.length > 0 ? money : orders;
  // More than is owed was paid for something else, too.
  if (debt && sum > debt.quantity) return [...money, `погаси долг ${debt.quantity} по ${whose}`];
  if (isTheirs) return [pay, ...money];
  return [`${pay} ${outOf(account)}`, pay];
}
