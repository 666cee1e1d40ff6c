import { russian, says } from '../../../core/text/russianPattern.ts';
import { UNIT_WORD } from '../../../core/text/unitWords.ts';
import { WORK } from '../dates/numbersOfThings.ts';
import { DEADLINE_PHRASE, parseRussianDateTime } from '../dates/russianDate.ts';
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

const PART_OF_DAY = '(?:(?:до|ко?) (?:обед|утр|вечер)[ауы]|утром|дн[её]м|вечером)\\>';
/** «До 5 января», «завтра в 9», but not «до 5 кг» and «на 31 декабря», which tells a balance. */
const WHEN_FIRST = russian`^(?!на \d)(?:${DEADLINE_PHRASE}|${PART_OF_DAY})(?! ?${UNIT_WORD}),? (?=[а-яё\d])`;
const MAY_BE_OVER = russian`^(?:сегодня (?!в |к |до |вечером)|${PART_OF_DAY})`;
/** «Сдали», «внесла», but not «масла» */
const DID = russian`[а-яё](?:[аеиоуыя]|нес|вез|пек)л[аио]?(?:с[ья])?\>`;
const DOES = russian`\<${WORK}`;

/** «До 12 сдать молоко», «завтра в 9 сдаём молоко»: what begins with a day or an hour to come is still to be done. */
export const beginsWithDeadline = (text: string): boolean =>
  says(text, WHEN_FIRST) && (says(text, DOES) || !(says(text, DID) || says(text, MAY_BE_OVER)));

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
