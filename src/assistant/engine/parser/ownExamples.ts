/*
 * Builds example orders and questions out of the workspace's own accounts, goods, sections and
 * tasks. The text decides which records are used: mentioned compares word stems and picks the
 * record that shares most of them, and defaults step in when nothing is named. The chosen names
 * are then put into fixed phrases, grouped by topic, with other phrases for a workspace that has
 * no accounts or no goods. topicNamed uses the same comparison to tell which topic a text belongs
 * to.
 */
import { isMoneyAccount } from '../../../core/money/ledger.ts';
import { itemStems, nameStems } from '../../../core/text/matchNames.ts';
import { russian, says } from '../../../core/text/russianPattern.ts';
import { countedUnit, unitOfWord } from '../../../core/text/unitWords.ts';
import { isStockItem } from '../../../core/warehouse/stockItems.ts';
import { eventTypeFromVerb } from '../requests/stockMove.ts';
import type { IntentContext, KnownTask } from './intentTypes.ts';
import { namedTask } from './tasks/taskEdits.ts';

export type Topic = 'money' | 'goods' | 'tasks';
export type KnownRecords = Pick<IntentContext, 'assets' | 'sections' | 'tasks'>;

/** Whoever names a record speaks of its kind, whatever the words around it. */
export function topicNamed(text: string, { assets, tasks = [] }: KnownRecords): Topic | null {
  // The order decides a tie between kinds: a text that names both an item and an account counts as
  // goods, and a task is looked for last.
  if (mentioned(assets.filter(isStockItem), text)) return 'goods';
  if (mentioned(assets.filter(isMoneyAccount), text)) return 'money';
  return mentionedTask(tasks, text) ? 'tasks' : null;
}

const mentionedTask = (tasks: readonly KnownTask[], text: string): string | undefined =>
  mentioned(tasks.map(namedTask), text)?.name;

const TEXT_READ = 500;

type Examples = Record<Topic, string[]>;

/** Orders and questions about the workspace's own records, those that the text names before others. */
export function ownExamples(
  said: string,
  { assets, sections, tasks = [] }: KnownRecords,
): { orders: Examples; questions: Examples } {
  const text = said.slice(0, TEXT_READ);
  const accounts = assets.filter(({ kind }) => kind === 'account').toSorted((a, b) => b.quantity - a.quantity);
  const goods = assets.filter(isStockItem);
  const till = accounts.find(({ name }) => says(name, TILL));
  // The named account comes first, then one called «касса», then the one with the largest balance,
  // as the list is sorted by quantity. Without accounts this is undefined and the money example
  // offers to create one.
  const account = mentioned(accounts, text) ?? till ?? accounts[0];
  const other = accounts.find((one) => one !== account);
  const item = mentioned(goods, text) ?? goods.find(({ quantity }) => quantity > 0) ?? goods[0];
  const shelf = (sections.find(({ id }) => id === item?.section_id) ?? sections[0])?.name;
  const open = tasks.filter(({ status }) => status !== 'done');
  // Only open tasks are searched, so a finished one is not offered for closing.
  const meant = mentionedTask(open, text);
  // SUM needs at least three characters: «300» is taken over, while «50» is too short and leaves
  // the default sums of 500, 850 and 1000 in place.
  const [sum = ''] = text.match(SUM) ?? [];
  // «1 банка» would stand in the wrong case, and of other words nobody knows the forms.
  const counted = (count: number) => {
    // A count of one keeps only a short unit such as «шт»; a larger count needs a unit that
    // unitOfWord knows. Otherwise the unit is left out: «1 Краска». The function reads item
    // without a check, so call it only where an item exists.
    const isClear = count > 1 ? unitOfWord(item.unit) : /^[а-я]{1,3}\.?$/.test(item.unit);
    return [count, isClear ? countedUnit(count, item.unit) : '', item.name].filter(Boolean).join(' ');
  };
  const place = shelf ? `полки ${shelf}` : 'склада';
  const orders: Examples = {
    money: account
      ? [
          ...(other && says(text, MOVED)
            ? [
                `переведи ${sum || 500} ${called(account.name, 'с кассы', 'со счёта')} ${called(other.name, 'в кассу', 'на счёт')}`,
              ]
            : []),
          `расход ${sum || 850} ${called(account.name, 'с кассы', 'со счёта')}`,
          `приход ${sum || 1000} ${called(account.name, 'в кассу', 'на счёт')}`,
        ]
      : ['добавь кассу Основная'],
    goods: item
      ? [
          ...(eventTypeFromVerb(text) === 'written_off' ? [`спиши ${counted(1)} с ${place}, брак`] : []),
          `выдай ${counted(1)} с ${place} на объект`,
          `пришло ${counted(5)} на ${shelf ? `полку ${shelf}` : 'склад'}`,
        ]
      : [shelf ? `добавь позицию Цемент в раздел ${shelf}` : 'создай раздел Склад'],
    tasks: [
      ...(meant ? [`закрой задачу ${meant}`] : []),
      `создай задачу: ${item ? `проверить остаток ${item.name}` : 'купить цемент'} на завтра`,
      ...open.slice(0, 1).map(({ title }) => `закрой задачу ${title}`),
    ],
  };
  const questions: Examples = {
    money: [
      ...(says(text, SPENT) ? ['финансовый отчёт за месяц в pdf'] : []),
      ...(account ? [`сколько денег ${called(account.name, 'в кассе', 'на счёте')}`] : []),
      'сколько денег на счетах',
    ],
    goods: [...(shelf ? [`что осталось на полке ${shelf}`] : []), 'покажи остатки'],
    tasks: ['покажи задачи', 'что просрочено'],
  };
  return { orders, questions };
}

/** «Касса лавки» → «с кассы лавки», «Сбер» and «Счёт Сбер» → «со счёта Сбер» */
const called = (account: string, ofTill: string, ofAccount: string): string =>
  says(account, TILL) ? account.replace(TILL, ofTill) : `${ofAccount} ${account.replace(/^сч[её]т /i, '')}`;
/** A sum that was spoken of goes into the examples. */
const SUM = russian`\d[\d ]{1,12}\d`;
const SPENT = russian`расход|потрат|доход|заработ|прибыл`;
const MOVED = russian`\<(?:перев[ео]|переки)`;
const TILL = russian`^касса(?= |$)`;

/** The one that shares most words with the text. */
function mentioned<Item extends { name: string }>(items: readonly Item[], text: string): Item | undefined {
  const said = new Set(nameStems(text).split(' '));
  // Words of one or two letters do not count, or a shared preposition would be enough to match.
  const shared = (item: Item) =>
    itemStems(item)
      .split(' ')
      .filter((word) => word.length > 2 && said.has(word)).length;
  // The sort is stable, so among equal matches the earlier record wins; for accounts that is the
  // one with the larger balance.
  const [first] = items
    .map((item) => ({ item, words: shared(item) }))
    .filter(({ words }) => words > 0)
    .sort((one, other) => other.words - one.words);
  return first?.item;
}
