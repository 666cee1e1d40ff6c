import { AMOUNT } from '../../../../core/text/amount.ts';
import { matchByName } from '../../../../core/text/matchNames.ts';
import { russian } from '../../../../core/text/russianPattern.ts';
import { findAssets } from '../../../../core/warehouse/findAssets.ts';
import { WRITE_OFF_STEM } from '../../requests/stockMove.ts';
import type { IntentContext } from '../intentTypes.ts';
import { asPersonName } from '../tasks/personName.ts';
import { MOVEMENT_VERB, TOLD_ISSUE } from './movementVerbs.ts';
import { UNIT_WORD } from './units.ts';

/** Russian leaves the order of words free. Here a movement gets the usual one: verb, person, number, goods, place. */

export const ASIDE = russian`^(?:пожалуйста|мне|еще|там|срочно|сегодня|сейчас)$`;
const TO_WHOM = russian`^[а-яё]{2,30}(?:у|ю|е|ам|ям|им|ым|ой|ей)$`;

/** «выдай Петрову», «выдай бригаде»: who gets the goods may stand before their number. */
export const isAddressee = (words: string, verb: string): boolean =>
  asPersonName(words) !== undefined || (!/^отправ/i.test(verb) && TO_WHOM.test(words) && !ASIDE.test(words));

const VERB = `(?<verb>${MOVEMENT_VERB})`;
/** A number without a unit counts when the sentence goes on with other words: «хлеб 2 просрочен», «кирпич 5 на Лесную». */
const ITEM_FIRST = russian`${VERB} (?<words>[^\r\n]{2,80}?) (?<count>${AMOUNT}(?: ?(?<unit>${UNIT_WORD})|(?=[.!]?$| [а-яё]{2}| с )))`;
const PLACE_FIRST = russian`${VERB} (?<place>(?:со?|из|во?|на) [^\d,\r\n]{2,60}?) (?<goods>${AMOUNT} [^\r\n]{2,200})$`;

/** «выдай со склада Петрову 2 дрели» → «выдай 2 дрели со склада Петрову», «выдай Петрову дрель 2 шт» → «выдай Петрову 2 шт дрель» */
export function inUsualOrder(order: string, { assets }: IntentContext): string {
  const placed = order.match(PLACE_FIRST)?.groups;
  if (placed) return order.replace(PLACE_FIRST, () => `${placed.verb} ${placed.goods} ${placed.place}`);

  const { verb, words, count, unit } = order.match(ITEM_FIRST)?.groups ?? {};
  if (!words) return order;
  const isCard = (name: string) => findAssets(assets, name).length > 0;
  // «труба 20» may be the name of the item.
  if (!unit && isCard(`${words} ${count}`)) return order;
  const [first, ...rest] = words.split(/\s+/);
  const isItem = isCard(words);
  const hasAddressee = !isItem && rest.length > 0 && isAddressee(first, verb) && (unit || isCard(rest.join(' ')));
  if (!unit && !isItem && !hasAddressee) return order;
  const reordered = hasAddressee ? [first, count, ...rest] : [count, words];
  return order.replace(ITEM_FIRST, () => [verb, ...reordered].join(' '));
}

const DEFECT = russian` (?<reason>(?:просрочен|испорчен|разбит|сломан|бракован|порван|поврежден|гнил|тухл)[а-яё]{1,6}) (?<rest>[^\r\n]{2,300})$`;
const WRITE_OFF = russian`\<(?:${WRITE_OFF_STEM})`;

/** «спиши 3 просроченных молока» → «спиши 3 молока, просроченных» */
export const withReasonLast = (order: string): string =>
  WRITE_OFF.test(order) ? order.replace(DEFECT, (_, reason: string, rest: string) => ` ${rest}, ${reason}`) : order;

const TAKER = russian`^(?<name>[а-яё]{3,30}(?: [а-яё]{3,30})?) ${TOLD_ISSUE} `;

/** «Иванов забрал 2 дрели»: he has them now. */
export function takerIn(order: string, people: readonly string[] = []): string {
  const name = order.match(TAKER)?.groups?.name ?? '';
  return asPersonName(name) || matchByName(people, name, String).length > 0 ? name : '';
}
