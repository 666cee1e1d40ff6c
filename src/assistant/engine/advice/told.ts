import { accountsNamed, isDebt, tillMeant } from '../../../core/money/ledger.ts';
import { inDative, isCalledSo } from '../../../core/people/firstNames.ts';
import { capitalize, singleSpaced } from '../../../core/text/normalizeText.ts';
import { numeralsToDigits } from '../../../core/text/numerals.ts';
import { russian, says } from '../../../core/text/russianPattern.ts';
import { UNIT_WORD } from '../../../core/text/unitWords.ts';
import { ANY_MONTH } from '../../../core/time/monthNames.ts';
import { EITHER_WAY, type StockMoveType } from '../../../core/warehouse/movementTable.ts';
import { ASKED_MOVEMENT, movementTold, movementWords } from '../../../core/warehouse/movementWords.ts';
import { isStockItem } from '../../../core/warehouse/stockItems.ts';
import { stockSections } from '../../../core/warehouse/stockSections.ts';
import type { Asset, AssetSection } from '../../../core/warehouse/warehouseTypes.ts';
import { namedInFull } from '../../../reports/namedInFull.ts';
import { debtsNamed } from '../../../reports/parties.ts';
import { withoutPeriod } from '../../../reports/period/spokenPeriods.ts';
import { listenTo, recordsHeard, saysAll } from '../orchestrator/heard.ts';
import { accountsIn, accountsTold, goodsTold, moneyNamed } from '../orchestrator/saidWays.ts';
import type { IntentContext } from '../parser/intentTypes.ts';
import { DEBT_WORD, MONEY_NAME } from '../parser/money/moneyEvent.ts';
import { ordersNothing } from '../parser/ordersNothing.ts';
import { isRecipient } from '../parser/stock/recipient.ts';
import { namedTask } from '../parser/tasks/taskEdits.ts';
import { withoutNames } from '../parser/withoutNames.ts';
import { countedGoods } from './countedGoods.ts';

export type KnownRecords = Pick<IntentContext, 'assets' | 'people' | 'sections' | 'tasks'>;
export type Told = ReturnType<typeof readTold>;
type Counted = ReturnType<typeof countedGoods>;

const TEXT_READ = 500;

/** «Продали все корзины», «переведи всё из кассы на карту» */
const ALL = russian`\<(?:вс[её]|всю|весь)\>`;

/** «Как списать ведро?» asks for the order itself. */
const HOW_TO = russian`^как (?:мне |нам )?(?!посмотр|узна)(?=[а-яё]{3,20}(?:ть|ти)\>)`;

/** «Спиши 2 молнии и 4 пуговицы», «20 м льна, 10 м хлопка» */
const MORE = / и (?=\d)|, (?=\d{1,6} [а-яё]{1,10} [а-яё]{3})/i;

/** «На 5 фартуков ушло 6 метров льна»: the second number is meant. */
const MADE = /^(?:на|для) \d{1,4} [а-яё]{3,20} (?=.{0,200}\d)/i;

/** «Из 10 кг гречки выдали 5» */
const OF_ALL = russian`^из \d{1,6} ?(?:${UNIT_WORD} )?(?=.{0,200}\d)`;

/** «Выручка 12300, из них 4000 наличными»: the first number is meant. */
const SHARE = /,? из них \d.*/is;

/** «20 ламп по заказу 12» counts no 12 lamps, but «15 марта по счёту 900» names a sum. */
const DOCUMENT = russian`(?<before>\<\d{1,9}(?!\d| ${ANY_MONTH}).{1,99}) (?:по|под) (?:акт|заявк|заказ|договор|счет|накладн)[а-яё]{1,3} (?:(?:№|номер) ?\d{1,9}|\d{1,3})(?!к|[.,]?\d| ?(?:\d{3}|тыс|р\>|руб|₽))`;

/** «Взяли у соседей 20 л», «нашли 2 весла», «бабушка дала банку варенья», «+5 роз», «розы +20» */
const HAS_COME = russian`^(?:\+|плюс\>|излиш|увелич|прибав)|[а-яё] \+ ?\d|\<(?:(?:взя|забра)л[аи]? (?:\d.{0,30} )?у(?! нас| меня)|приехал[аои]?|нашел|(?:да|подари)л[аи]?(?! [а-яё]{3,20}[ая]м\>)|(?:наш|накопа|вырасти|сдела|собра|надои|сши|изготови)л[аи]?|(?:ис|на)пек(?:л[аи])?)\>`;
/** «Добавь 20 ламп, из них 3 брак» */
const ADDED = russian`^добав(?:ь|ьте|ил[аи]?|ить)\>`;
const NEW_SHELF = russian`^(?:(?:созда|добав|завед|сдела|нов)[а-яё]{1,3} ){1,2}(?:полк[ауи]|раздел) (?<shelf>(?:(?! и (?:добав|завед|постав|перенес))[^,.;:]){2,40})`;

/** «Исправь остаток краски на 2», «наличных 9800», «закрыли смену, касса 8400», «в кассе 6400», «в кладовой 12 кг риса» */
const HOLDS = russian`^(?:остат(?:ок|ки)|инвентаризация):? .{2,60} \d[\d ]{0,9}(?:${UNIT_WORD})?$|^(?!увелич|уменьш|прибав|убав)[а-яё-]{3,12} (?:остаток|баланс|количество)\>|^поставь (?!цен)[а-яё ]{3,40} \d[\d ]{0,9}(?:${UNIT_WORD})?$|[а-яё] ?= ?\d|^[а-яё-]{3,20} \d[\d ]{0,9}$|\<касс[ау]:? \d[\d ]{0,9}$|^(?:(?:у нас|сейчас) )?(?:на|во?) [а-яё]{2,20}(?:е|ой|[ая]х) (?:(?!лишн|недоста|минус|[а-яё]{2,20}л[аи]?\>|${movementWords(ASKED_MOVEMENT)})[а-яё]{1,20} ){0,3}\d`;

/** What a text that was not understood speaks of: known records, a number of goods or money, and what became of them. */
export function readTold(said: string, { assets, people, sections: all, tasks = [] }: KnownRecords) {
  const sections = stockSections(all, assets);
  const asksHow = says(said, HOW_TO);
  const note = numeralsToDigits(said.slice(0, TEXT_READ).replace(HOW_TO, ''));
  const [first, more] = note.split(MORE);
  const text = first.replace(MADE, '').replace(OF_ALL, '').replace(SHARE, '').replace(DOCUMENT, '$<before>');
  const accounts = assets.filter(({ kind }) => kind === 'account');
  const debts = assets.filter(isDebt);
  const goods = assets.filter(isStockItem);
  const openTasks = tasks.filter(({ status }) => status !== 'done').map(namedTask);
  const counted = countedGoods(text, { goods, accounts, sections });
  const { item } = counted;
  // «Прибыль за прошлый год» says nothing of the task «Закрыть прошлый год».
  const ofTasks = withoutPeriod(text);
  const task = recordsHeard(openTasks, ofTasks)[0] as (typeof openTasks)[number] | undefined;
  // «На карту Оли» gives her nothing.
  const whom = whomIn(singleSpaced(namedInFull(note, accounts).rest), debts);
  // «Выдали 5 кг, осталось 95» tells of the first number that it was issued.
  const ways = goodsTold(text.match(/^\D*\d.*?(?=, |$)/s)?.[0] ?? text);
  const moved = movedIn(text, whom, counted);
  const namedAccounts = accountsSaid(text, accounts);
  const isAll = says(text, ALL);
  const leavesAll = isAll && moved && moved !== 'received';
  const amount = counted.amount ?? ((leavesAll && item?.quantity) || undefined);
  const accountsMoved = accountsTold(text, accounts);
  const isEmptied = isAll && !item && accountsMoved.some(({ comes }) => comes === false);
  const sum = counted.sum ?? ((isEmptied && namedAccounts[0]?.quantity) || undefined);
  // «Долг мельнице» is not named by whoever only says «долг», nor «Залог Ивановых» by «залог вернули».
  const names = text.replace(/[а-яё]+/gi, (word) => (says(word, DEBT_WORD) || says(word, MONEY_NAME) ? ' ' : word));
  // «Сидорову 7б» is one of two.
  const [firstDebt] = moneyNamed(names, debts);
  const [debt, otherDebt] = debtsNamed(names, debts)?.items ?? [];
  const newShelf = text.match(NEW_SHELF)?.groups?.shelf;
  return {
    ...counted,
    amount,
    sum,
    note,
    text,
    /** Whatever decides what is wanted reads this: «папок для отчётов» asks for none. */
    unnamed: withoutNames(text, { assets, people, sections: all, tasks }),
    asksHow,
    whom,
    moved,
    newShelf,
    accounts,
    debts,
    goods,
    people,
    sections,
    openTasks,
    /** Another order, of the same kind where it has no verb of its own: «спиши 4 пуговицы». */
    more: more && (/\d/.test(text) ? text.replace(/\d.*/s, more) : more),
    newGoods: moved === 'received' ? counted.newGoods : undefined,
    /** It names how much, or what is new: more than a price. */
    isOrder: Boolean(amount || (sum && !item) || asksHow || newShelf),
    shelf: shelfHeard(sections, text),
    namedAccounts,
    accountsMoved,
    hasArrived: hasArrived(text, accounts),
    debt: firstDebt && debt && !otherDebt ? debt : firstDebt,
    task,
    /** «Отправила куклу», where it was to be sent to somebody */
    isTaskNamed: Boolean(task && (saysAll(text, task.name) || (!amount && listenTo(ofTasks)(task.name).length > 1))),
    /** Somebody tells how much there is. */
    isCounted:
      Boolean(counted.isOnlyCount) || says(text, HOLDS) || ways.includes('quantity') || isOnlyBalance(text, accounts),
  };
}

/** «Ящик 2» is no «Ящик 1». */
export const shelfHeard = (sections: readonly AssetSection[], text: string): AssetSection | undefined =>
  namedInFull(text, sections).items[0] ?? recordsHeard(sections, text)[0];

/** «Касса буфета 13900» */
const isOnlyBalance = (text: string, accounts: readonly Asset[]): boolean =>
  /^\s+\d[\d ]*$/.test(namedInFull(text, accounts).rest);

/** Which way the goods went, as far as the words tell. */
function movedIn(text: string, whom: string | undefined, { item, isPaidFor }: Counted): StockMoveType | null {
  if (ordersNothing(text)) return null;
  // «Клиент вернул шлем, отдали 2800»
  const clause = text.split(', ').find((part) => item && recordsHeard([item], part).length > 0) ?? text;
  const hasCome = !whom && (says(text, HAS_COME) || (item && says(text, ADDED)));
  const told = movementTold(clause) ?? movementTold(text) ?? (hasCome ? 'received' : null);
  if (isPaidFor && told) return told === 'received' ? 'issued' : 'received';
  // «Вернули поставщику» is no return to us.
  return told === 'received' && whom && says(text, HANDED) ? 'issued' : told;
}

/** «Из кассы 1 в кассу 2»: first where money leaves. */
function accountsSaid(text: string, accounts: readonly Asset[]): Asset[] {
  const { items, places, rest } = namedInFull(text, accounts);
  const leaves = items.filter((_, at) => says(text.slice(0, places[at].from), LEAVES));
  const comes = items.filter((item) => !leaves.includes(item));
  const others = accounts.filter((account) => !items.includes(account));
  const named = [...leaves, ...accountsIn(singleSpaced(rest), others), ...comes];
  // «В кассе 3100», where the till is called «Основная»
  return named.length > 0 ? named : text.split(' ').flatMap((word) => tillMeant(word, accounts) ?? []);
}

const LEAVES = russian`\<(?:со?|из) $`;
const ARRIVES = russian`\<(?:на|во?) $`;

/** «Кафе перевело 900 на Т-Банк», but not «на Т-Банке 900» */
const hasArrived = (text: string, accounts: readonly Asset[]): boolean =>
  namedInFull(text, accounts).places.some(
    ({ from, to }) => says(text.slice(0, from), ARRIVES) && !/е(?![а-яё])/i.test(text.slice(from, to)),
  );

/** «Матвею дали ведро», «Артём взял домкрат» */
export const HANDED = russian`\<(?:${EITHER_WAY}|да|одолжи)л[аи]?\>`;
const TAKER = russian`^(?<who>[а-яё]{2,20}) (?:[а-яё]{2,20} )?(?:забрал|взял|купил)[аи]?\>`;
const TO_SOMEBODY = russian`^(?:сосед|поставщик|клиент|заказчик|покупател|водител|мастер|сестр|брат|мам|пап)к?(?:[уюе]|[ая]м)$`;

/** «Отдай бабушке варенье», «подарили тёще», but not «дай воду» */
const GIVEN = russian`^(?:[а-яё]{0,3}да|подари)(?:й|й?те|л[аи]?) (?<who>[а-яё]{2,20}(?:[бвгдзклмнпрстфхцчшщ]е|[ая]м)) `;

/** «Кафе перевело 900»: the capital of a sentence makes no name in the dative. */
const DOER = russian`^[а-яё]{3,20} (?=[а-яё]{0,4}(?:плати|да|верну|ве|вез|нес)ло\>)`;

/** «Матвею дали ведро», «Пётр забрал 2 краски» */
function whomIn(text: string, debts: readonly Asset[]): string | undefined {
  const taker = text.match(TAKER)?.groups?.who ?? '';
  const isSomebody = isCalledSo(taker) || accountsNamed(debts, taker).length > 0;
  const isWhom = (word: string) => isRecipient([word]) || says(word, TO_SOMEBODY);
  const given = text.match(GIVEN)?.groups?.who;
  // «От Марии» and «у Марии» sound like «Марии».
  const words = text
    .replace(DOER, '')
    .replace(/(?:^| )(?:от|у) \S+/gi, ' ')
    .split(' ');
  const whom = isSomebody ? inDative(taker) : given ? given : words.find(isWhom);
  return whom && capitalize(whom);
}
