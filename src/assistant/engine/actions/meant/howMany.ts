import { russian, says } from '../../../../core/text/russianPattern.ts';
import type { Asset } from '../../../../core/warehouse/warehouseTypes.ts';
import { isMeasuredUnit, isWholeUnit, UNIT_WORD, unitOfWord } from '../../parser/stock/units.ts';
import type { KnownStock } from './knownRecords.ts';
import type { Named } from './numbersOfNames.ts';
import { amountsFor, IN_PAIRS, names } from './spokenAmounts.ts';
import { spokenMoney } from './spokenMoney.ts';

/** How many things the words name: what was paid counts none. */
export function countsIn(
  text: string,
  item: Named,
  said: Pick<KnownStock, 'text' | 'assets'>,
  given?: number,
): number[] {
  const sums = spokenMoney(said).sums.flatMap(({ amount, each = amount }) => [amount, each]);
  return amountsFor(text, [item], given).filter((amount) => !sums.includes(amount));
}

export const WHOLE = russian`\<(?:весь|вс[юя]|целиком|полностью|остат(?:ок|ки)|(?:за)?кончил[а-яё]{2,3}|больше нет|[а-яё]{2,20}ли все)\>|\<все [а-яё]{3}`;

export const SAID_UNIT = russian`\<${UNIT_WORD}`;

/** «Лежанку порвал мопс»: one of them, and not all that there are. */
export function saysOne(text: string, item: Asset): boolean {
  if (says(text, WHOLE) || !names(text, item.name)) return false;
  if (!isWholeUnit(item.unit?.trim() || 'шт')) return says(text, SAID_UNIT);
  return !isPlural(item.name.split(' ')[0]) && !saysSeveral(text, item);
}

const ONLY_PLURAL = russian`^${IN_PAIRS}`;

const isPlural = (word: string): boolean => /[ыи]$/i.test(word);

/** «Взяла пакеты» of a «Пакет»; «ручка от кастрюли» and «мешок щепы» are of one. */
export function saysSeveral(text: string, { name, unit }: Asset): boolean {
  const words = text.split(/[^а-яё-]+/i);
  const [noun] = name.split(' ');
  const isOf = (word = '') => says(word, OF) || unitOfWord(word) !== null || names(word, unit?.trim() ?? '');
  return (
    !isMeasuredUnit(unit?.trim() || 'шт') &&
    !says(noun, ONLY_PLURAL) &&
    words.some(
      (word, at) => isPlural(word) && names(word, noun) && !isOf(words[at - (says(words[at - 1], ADJECTIVE) ? 2 : 1)]),
    )
  );
}
const ADJECTIVE = russian`(?:ой|ей|ых|их)$`;
/** «Тюбик краски» and «баночку глазури», but «взял краски» */
const OF = russian`^(?:у|от|из|со?|без|для|до|после|[а-яё]{2,12}[бвгджзкнпрстцчшщ](?:к[ау])?|ведр[оа]|канистр[ау])$`;
