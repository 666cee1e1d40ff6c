import { russian, says } from '../../../core/text/russianPattern.ts';
import { WORK } from '../dates/numbersOfThings.ts';
import { parseRussianDateTime } from '../dates/russianDate.ts';
import { timeIn, withColons } from '../dates/russianTime.ts';
import type { Told } from './told.ts';

export type Topic = 'money' | 'debts' | 'goods' | 'tasks';

const OWED = russian`\<(?:долг|долж[а-яё]{1,3}\>|занял|одолж|взаймы|рассчита|взял[аи]? у\>)`;
const MONEY = russian`\<(?:касс[аеуы]?\>|сч[её]т(?:[аеу]|а[хм])?\>|деньг|денег|баланс|расход(?!ник)|доход|оплат|заплат|зарплат|аванс|выручк|залог|перев[ео]д|потрат|заработ|прибыл)`;
const GOODS = russian`\<(?:склад|полк|остат|товар|материал|инструмент)`;
const TASKS = russian`\<(?:задач|дел[ао]?\>|дедлайн)`;
const OVERDUE = russian`\<просроч`;

/** «Роза вернула 900» is no flower. */
const REPAID = russian`\<(?:верну|отда|погаси|рассчита|(?:при|за)н[её]с)`;

const TO_DO = russian`^${WORK}`;
const LEAST_SUM = 100;

/** «Встреча в 3 зале в 15-30», «закрыть заявку 118 сегодня»: numbers that tell when and where, as long as no money is named. */
export function isPlan({ text, moved, hasPrice, namedAccounts, sum }: Told): boolean {
  if (moved || hasPrice || namedAccounts.length > 0 || says(text, MONEY)) return false;
  return Boolean(says(text, TO_DO) ? parseRussianDateTime(text) : sum && sum < LEAST_SUM && timeIn(withColons(text)));
}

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
