import { russian, says } from '../../../core/text/russianPattern.ts';
import type { Told } from './told.ts';

export type Topic = 'money' | 'debts' | 'goods' | 'tasks';

const OWED = russian`\<(?:долг|долж[а-яё]{1,3}\>|занял|одолж|взаймы|рассчита|взял[аи]? у\>)`;
const MONEY = russian`\<(?:касс[аеуы]?\>|сч[её]т(?:[аеу]|а[хм])?\>|деньг|денег|баланс|расход(?!ник)|доход|оплат|заплат|зарплат|аванс|выручк|залог|перев[ео]д|потрат|заработ|прибыл)`;
const GOODS = russian`\<(?:склад|полк|остат|товар|материал|инструмент)`;
const TASKS = russian`\<(?:задач|дел[ао]?\>|дедлайн)`;
const OVERDUE = russian`\<просроч`;

/** «Роза вернула 900» is no flower. */
const REPAID = russian`\<(?:верну|отда|погаси|рассчита|(?:при|за)н[её]с)`;

/** What somebody has spoken of who was not understood. */
export function topicOf(told: Told): Topic | null {
  const { text, item, task, moved, sum } = told;
  // «Взяли у соседей 20 литров масла»: no money is owed.
  if (says(text, OWED) ? sum || !item : told.debt && sum && (!item || (!told.amount && says(text, REPAID))))
    return 'debts';
  if (says(text, TASKS) && !(item && told.amount)) return 'tasks';
  // «Спиши просроченную сметану»
  if ((says(text, OVERDUE) && !item) || (told.isTaskNamed && !sum)) return 'tasks';
  // «Перенесли 3 банки сгущёнки в буфет» moves nothing in «Касса буфета».
  if (item || told.newGoods || told.newShelf || (told.counted && !sum)) return 'goods';
  if (sum || told.namedAccounts.length > 0 || says(text, MONEY)) return 'money';
  if (task && !told.amount) return 'tasks';
  return told.shelf || (told.asksHow && moved) || says(text, GOODS) ? 'goods' : null;
}
