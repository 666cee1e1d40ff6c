import { isMoneyUnit } from '../money/currencies.ts';
import { replaceAllMatches, russian, says } from '../text/russianPattern.ts';
import type { ItemKind } from './warehouseTypes.ts';

/** Whole words with their case endings: «Счётчик воды» and «Краска долговечная» are goods. */
const CASE = '(?:а|у|ом|е|ов|ам|ами|ах)?';
const DEBT = `долг(?:и|${CASE})|задолжен\\w{0,9}`;
const MONEY_WORDS = russian`\<(?:бюджет(?:ы|${CASE})|касс(?:а|ы|е|у|ой|ам|ами|ах)?|счет${CASE}|деньг(?:и|ам|ами|ах)|денег|${DEBT})\>`;
/** «Лента для кассы» and «Резинки для денег» serve money and are none. */
const FOR_MONEY = russian`\<для (?:[\w-]{1,20} )?(?:\w{1,12}-)?(?:кассы?|счет(?:а|ов)|денег|бюджет(?:а|ов))\>`;
const DEBT_NAME = russian`\<(?:${DEBT}|выплат(?:а|ы|е|у|ой|ам|ами|ах)?)\>`;
const DEBT_CATEGORY = russian`\<(?:долг(?:и|${CASE})|обязательств\w{0,3})\>`;
const DEBT_DESCRIPTION = russian`\<(?:долг(?:и|${CASE})|задолженность перед)\>`;

interface ItemWords {
  name?: string | null;
  unit?: string | null;
  category?: string | null;
  description?: string | null;
}

/**
 * The kind of an item whose writer didn't say it, or which an older version has left on the device. Found once and kept:
 * whoever reads an item asks its `kind`. The database has the same rule (`kind_from_words`).
 */
export function kindFromWords(item: ItemWords, sectionName?: string | null): ItemKind {
  if (says(item.name, DEBT_NAME) || says(item.category, DEBT_CATEGORY) || says(item.description, DEBT_DESCRIPTION)) {
    return 'debt';
  }
  return isMoneyUnit(item.unit) || namesMoney(item.name) || namesMoney(sectionName) ? 'account' : 'goods';
}

const namesMoney = (name?: string | null): boolean => says(replaceAllMatches(name ?? '', FOR_MONEY), MONEY_WORDS);
