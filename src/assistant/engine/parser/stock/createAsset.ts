import { AMOUNT, readAmount } from '../../../../core/text/amount.ts';
import { itemStems, nameStems } from '../../../../core/text/matchNames.ts';
import {
  allMatches,
  firstMatch,
  replaceAllMatches,
  russian,
  says,
  textAfter,
} from '../../../../core/text/russianPattern.ts';
import { UNIT_WORD, unitOfWord } from '../../../../core/text/unitWords.ts';
import { findSection } from '../../../../core/warehouse/findAssets.ts';
import { stockSections } from '../../../../core/warehouse/stockSections.ts';
import type { AssetSection } from '../../../../core/warehouse/warehouseTypes.ts';
import type { ActionPayload } from '../../orchestrator/requestTypes.ts';
import { act, asProposal, type IntentContext, PASS, type ParserStep } from '../intentTypes.ts';
import { isWholeName, named, PRICE, PRICE_OR_TIME, quotedName, shortName } from '../namePattern.ts';
import { askOneByOne } from '../severalOrders.ts';
import { knownSection } from '../whichItem.ts';
import { inNominative, newItemName, refuseTakenName } from './newItemName.ts';
import { amountOf } from './units.ts';

const VERB = '(?:создай|добавь|заведи)';
const NEW_CARD = [
  russian`${VERB}(?<ahead> (?:в|на) .{2,40}?)? (?:активы?|позици[юи]|товары?|материалы?|инструменты?|ресурсы?):? (?<card>.{2,400})$`,
  russian`${VERB} на склад (?<card>.{2,400})$`,
];
const ON_STOCK = russian`^${VERB} на склад `;
const OTHER_WORK = russian`серийн|описан|перенес|задач|проблем`;

/** «в Зал добавь товар Стул» */
const PLACE_AHEAD = russian`\<(?:во?|на) (?!склад)`;

/**
 * «добавь позицию Молоток 5 шт в раздел «Инструмент»». A bare number behind the name stays with it («Труба 20»): only a
 * unit makes it a quantity.
 */
export const createCard: ParserStep = ({ text, order: said, unnamed }, context) => {
  const found = firstMatch(said, NEW_CARD);
  if (!found?.groups) return PASS;
  const { ahead = '', card } = found.groups;
  const written = `${ahead} ${card}`.trim();
  if (says(unnamed.order, OTHER_WORK) || says(said.slice(0, found.index), PLACE_AHEAD)) return PASS;

  const description = allMatches(written, PRICE_OR_TIME)
    .map(([words]) => words.trim())
    .join(', ');
  const order = replaceAllMatches(written, PRICE_OR_TIME, '');
  const { rest, shelf } = splitShelf(order, context);
  if (shelf && splitShelf(rest, context).shelf) return askOneByOne(text, context);
  const lines = linesOf(rest);
  const isCount = (lines.length > 1 || says(found[0], ON_STOCK)) && lines.every((line) => /^\D.*\s\d+$/.test(line));
  const cards = (lines.length > 1 ? lines : listedCards(rest, says(found[0], SEVERAL))).map((line) =>
    newCard(isCount ? `${line} шт` : line, shelf?.id, context),
  );
  if (!cards.every((card) => card !== null)) return PASS;
  const place = shelf ? ` в раздел «${shelf.name}»` : '';
  const details = { category: 'equipment', ...(description && { description }) };
  const result = act(`Добавляю ${listed(cards)}${place}.`, text, context, ...draftCards(cards, shelf, details));
  // «Пакеты 100» is one card of that name, but in a list or «на склад» the numbers most likely count.
  return isCount ? asProposal(result) : result;
};

export interface NewCard {
  name: string;
  quantity: number;
  unit: string;
}

export const listed = (cards: readonly NewCard[]): string =>
  cards.map(({ name, quantity }) => `«${name}» × ${quantity}`).join(', ');

/** The actions for new cards on a shelf, which may be as new as they are. */
export const draftCards = (
  cards: readonly NewCard[],
  shelf: { id?: string; name: string } | null,
  details: ActionPayload = {},
): [type: string, payload: ActionPayload][] =>
  cards.map((card) => {
    const place = { section_id: shelf?.id ?? null, section_name: shelf?.name ?? null };
    return ['CREATE_ASSET_DRAFT', { ...card, category: 'material', status: 'available', ...place, ...details }];
  });

/** «Молоток 5 шт»; null for what is no name. */
export function newCard(order: string, sectionId: string | undefined, context: IntentContext): NewCard | null {
  if (says(order, PRICE)) return null;
  const { name: written, quantity: counted, unit, isUnsure } = readCard(order);
  // «добавь товар 10 кренделей», «добавь товар воду»
  const said =
    /^\d/.test(order) || /^[а-яё]+[ую]$/i.test(written)
      ? newItemName(written, context, unit !== 'шт')
      : inNominative(written);
  if (!isWholeName(said)) return null;
  if (isUnsure) refuseTakenName(said, sectionId, context);
  const quantity = isUnsure ? amountOf({ name: said, unit }, context) : counted;
  // «Гипсокартон 40 листов», answered with 40: the number did count the goods.
  const name = isUnsure ? said.replace(new RegExp(` ${quantity}(?: [а-яё]+)?$`, 'i'), '') : said;
  refuseTakenName(name, sectionId, context);
  return { name, quantity, unit };
}

const SEVERAL = russian`^${VERB} (?:активы|позиции|товары|материалы|инструменты|ресурсы)\>`;
const COUNTED_CARD = russian`\d ?${UNIT_WORD}$`;

/** Behind a comma an adjective, a number or a preposition goes on with the name: «Соль, крупная», «Труба, 20 шт». */
const SAME_NAME = russian`^(?:[а-яё]{2,30}(?:ая|яя|ое|ее|ый|ий|ой|ые|ие)\>|\d|(?:со?|для|из|на|в|без|под|по|от) |количеств|единиц|\S{1,2}$)`;

/** «- », «2) », «3. » */
const BULLET = /^\s*(?:[-–—•*]|\d{1,3}[.)](?=\s))\s*/;

const linesOf = (order: string): string[] =>
  order
    .split('\n')
    .map((line) => line.replace(BULLET, '').trim())
    .filter(Boolean);

/** «какао, корица и ваниль» are three cards, «3 фартука и 5 вёдер» two. */
export function listedCards(order: string, saysSeveral: boolean): string[] {
  if (/^[«"“]/.test(order)) return [order];
  const list = order.replace(/;\s*|, и /g, ', ').replace(/ и (?=[^,]{2,60}$)/, ', ');
  const counted = list.split(', ');
  if (counted.every((part) => /^\d/.test(part))) return counted;
  const parts = list
    .split(/,(?! ?\d)/)
    .map((part) => part.trim())
    .filter(Boolean);
  // «Соль и перец» may be one jar.
  const isEnumerated = order.includes(',') || saysSeveral || parts.every((part) => says(part, COUNTED_CARD));
  const isList = isEnumerated && parts.length > 1 && parts.slice(1).every((part) => !says(part, SAME_NAME));
  return isList ? parts : [order];
}

const IN_STOCK = russian` на склад(?:е)?[.!]?$`;
const PLACE = russian`(?:^| )(?:(?:во?|на) |(?=полк[ауие] ))`;
const LONGEST_PLACE = 8;
const UNKNOWN_SHELF = russian` (?:(?:в|на) (?:раздел[ае]?|полк[ауие]?)|полк[ауие]) ${shortName('section', 2, 40)}(?<behind>,? ${AMOUNT} ?${UNIT_WORD})?[.!]?$`;

/**
 * The order without the section it names, wherever that stands: «насос в подвал 2 шт». A place without the word "раздел"
 * counts only when there is such a section.
 */
export function splitShelf(order: string, context: IntentContext): { rest: string; shelf: AssetSection | null } {
  const sections = stockSections(context.sections, context.assets);
  const places = allMatches(order, PLACE)
    .toReversed()
    .flatMap((place) => {
      const behind = textAfter(place);
      const ends = [...behind.matchAll(/(?=[\s,.!:]|$)/g)].slice(0, LONGEST_PLACE).toReversed();
      return ends.flatMap(({ index }) => {
        const said = behind.slice(0, index);
        const shelf = findSection(sections, said);
        return shelf ? { from: place.index, said, shelf, behind: behind.slice(index) } : [];
      });
    });
  // «В раздел Товары на продажу»: the whole name before a part of it.
  const last = places.find(({ said, shelf }) => ` ${nameStems(said)}`.endsWith(` ${itemStems(shelf)}`)) ?? places[0];
  // «В раздел Полка Б» begins before «Полка Б».
  const place = places.findLast(({ shelf, behind }) => shelf === last?.shelf && behind === last.behind);
  if (place) {
    // «в подвал 2»: behind the place a number counts.
    const rest = place.behind.replace(/^[\s,.!:]+/, '').replace(/^\d+$/, '$& шт');
    return { rest: `${order.slice(0, place.from)} ${rest}`.trim(), shelf: place.shelf };
  }
  const unknown = order.match(UNKNOWN_SHELF);
  return unknown
    ? {
        rest: order.slice(0, unknown.index) + (unknown.groups?.behind ?? ''),
        shelf: knownSection(named(unknown, 'section'), context),
      }
    : { rest: order.replace(IN_STOCK, ''), shelf: null };
}

const QUANTITY = russian`,? ?количество ?[:=]? ?${AMOUNT}`;
const UNIT = russian`,? ?единиц[аы] ?[:=]? ?(?<unit>${UNIT_WORD})`;
const NAMED_CARDS = [
  russian`^${AMOUNT} ?(?:(?<unit>${UNIT_WORD}) ?)?(?<name>[^\d\s].{1,60})$`,
  russian`^${quotedName('name', 2, 60)}(?: ?×? ?${AMOUNT})?(?: ?(?<unit>${UNIT_WORD}))?`,
  russian`^(?<name>.{2,60}?)(?: × ?| )${AMOUNT} ?(?<unit>${UNIT_WORD})$`,
  russian`^(?<name>.{2,60})$`,
];

/** «Труба 40 100 м»: without quotes the first number may belong to the name. */
const MAY_END_NAME = /^\d{2,3}\s(?!000)/;
/** «Гипсокартон 40 листов»: sheets are no unit here, but hardly a part of the name. */
const MAY_COUNT = russian`^[^«"].{0,60} \d{1,6} (?:${UNIT_WORD}|[а-яё]{4,20})$`;

/** «Молоток 5 шт», «лобзик, количество 3». Unsure when a number may count the goods or belong to their name. */
function readCard(order: string) {
  const stated = { amount: order.match(QUANTITY)?.groups?.amount, unit: order.match(UNIT)?.groups?.unit };
  const words = order
    .replace(QUANTITY, '')
    .replace(UNIT, '')
    .replace(/[\s.!,;]+$/, '');
  const match = firstMatch(words, NAMED_CARDS);
  const { name: unquotedName, amount: counted, unit } = match?.groups ?? {};
  const amount = stated.amount ?? counted;
  return {
    name: named(match, 'name').replace(/[\s.!,;:–—-]+$/, ''),
    quantity: readAmount(amount) ?? 0,
    unit: unitOfWord(stated.unit ?? unit) ?? 'шт',
    isUnsure: amount ? Boolean(unquotedName) && MAY_END_NAME.test(counted ?? '') : says(words, MAY_COUNT),
  };
}
