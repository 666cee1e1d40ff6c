import { AMOUNT, readAmount } from '../../../../core/text/amount.ts';
import { firstMatch, russian, says } from '../../../../core/text/russianPattern.ts';
import { UNIT_WORD, unitOfWord } from '../../../../core/text/unitWords.ts';
import { findSection } from '../../../../core/warehouse/findAssets.ts';
import { stockSections } from '../../../../core/warehouse/stockSections.ts';
import type { AssetSection } from '../../../../core/warehouse/warehouseTypes.ts';
import type { ActionPayload } from '../../orchestrator/requestTypes.ts';
import {
  act,
  asProposal,
  type IntentContext,
  type IntentResult,
  isReply,
  PASS,
  type ParserStep,
} from '../intentTypes.ts';
import { isWholeName, longName, named, PRICE, quotedName } from '../namePattern.ts';
import { askAmount } from './askedAmount.ts';
import { nameTakenReply } from './nameTaken.ts';
import { newItemName } from './newItemName.ts';

const VERB = '(?:создай|добавь|заведи)';
const NEW_CARD = [
  russian`${VERB} (?:активы?|позици[юи]|товары?|материалы?|инструменты?|ресурсы?):? (?<card>.{2,400})$`,
  russian`${VERB} на склад (?<card>.{2,400})$`,
];
const ON_STOCK = russian`^${VERB} на склад `;
const OTHER_WORK = russian`серийн|описан|перенес|выда|спис(?!ок|к)|задач|проблем`;

/** «в Зал добавь товар Стул» */
const PLACE_AHEAD = russian`\<(?:во?|на) (?!склад)`;

const SHELF = 'раздел[ае]?|полк[ауие]?';
const IN_SECTION = [
  russian` (?:в|на) (?:${SHELF}) ${longName('section', 2, 40)}[.!]?$`,
  russian` (?:в|на) ${longName('section', 2, 40)}[.!]?$`,
  // «Ключ на 17 в Бокс 3»
  russian` (?:в|на) (?<section>(?:(?! (?:в|на) ).){2,40})[.!]?$`,
  russian`\<полк[ауие] ${longName('section', 2, 40)}[.!]?$`,
];
const NAMES_SHELF = russian` (?:в|на) (?:${SHELF}) |\<полк[ауие] `;

/**
 * «добавь позицию Молоток 5 шт в раздел «Инструмент»». A bare number behind the name stays with it («Труба 20»): only a
 * unit makes it a quantity.
 */
export const createCard: ParserStep = ({ text, order: said, unnamed }, context) => {
  const found = firstMatch(said, NEW_CARD);
  const order = found?.groups?.card;
  if (!order || says(unnamed, OTHER_WORK) || says(said.slice(0, found.index), PLACE_AHEAD)) return PASS;

  const { rest, section } = splitSection(order, stockSections(context.sections, context.assets));
  const lines = linesOf(rest);
  const isCount = (lines.length > 1 || says(found[0], ON_STOCK)) && lines.every((line) => /^\D.*\s\d+$/.test(line));
  const cards: NewCard[] = [];
  for (const line of lines.length > 1 ? lines : listedCards(rest, says(found[0], SEVERAL))) {
    const card = newCard(isCount ? `${line} шт` : line, section?.id, context);
    if (!card || isReply(card)) return card ?? PASS;
    cards.push(card);
  }
  const list = cards.map(({ name, quantity }) => `«${name}» × ${quantity}`).join(', ');
  const place = section ? ` в раздел «${section.name}»` : '';
  const payloads = cards.map((card): [string, ActionPayload] => [
    'CREATE_ASSET_DRAFT',
    {
      ...card,
      category: 'equipment',
      status: 'available',
      section_id: section?.id ?? null,
      section_name: section?.name ?? null,
    },
  ]);
  const result = act(`Добавляю ${list}${place}.`, text, context, ...payloads);
  // «Пакеты 100» is one card of that name, but in a list or «на склад» the numbers most likely count.
  return isCount ? asProposal(result) : result;
};

interface NewCard {
  name: string;
  quantity: number;
  unit: string;
}

function newCard(order: string, sectionId: string | undefined, context: IntentContext): NewCard | IntentResult | null {
  if (says(order, PRICE)) return null;
  const { name: written, quantity: counted, unit, isUnsure } = readCard(order);
  // «добавь товар 10 кренделей»
  const said = /^\d/.test(order) ? newItemName(written, context, unit !== 'шт') : written;
  if (isReply(said)) return said;
  if (!isWholeName(said)) return null;
  const quantity = isUnsure ? askAmount({ name: said, unit }, context) : counted;
  if (isReply(quantity)) return nameTakenReply(said, sectionId, context.assets) ?? quantity;
  // «Гипсокартон 40 листов», answered with 40: the number did count the goods.
  const name = isUnsure ? said.replace(new RegExp(` ${quantity}(?: [а-яё]+)?$`, 'i'), '') : said;
  return nameTakenReply(name, sectionId, context.assets) ?? { name, quantity, unit };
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
function listedCards(order: string, saysSeveral: boolean): string[] {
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

/** The order without the section it names. A place without the word "раздел" counts only when there is such a section. */
function splitSection(order: string, sections: readonly AssetSection[]) {
  for (const wording of IN_SECTION) {
    const match = order.match(wording);
    const section = match && findSection(sections, named(match, 'section'));
    if (match && (section || says(match[0], NAMES_SHELF))) return { rest: order.slice(0, match.index), section };
  }
  return { rest: order.replace(IN_STOCK, ''), section: null };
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
const MAY_COUNT = russian`^[^«"].{0,60} \d{1,6} (?:${UNIT_WORD}|[а-яё]{4,20})(?: (?:в|на) .{2,40})?$`;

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
