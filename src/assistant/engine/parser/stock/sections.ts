import { AMOUNT, readAmount } from '../../../../core/text/amount.ts';
import { firstMatch, russian } from '../../../../core/text/russianPattern.ts';
import { UNIT_WORD, unitOfWord } from '../../../../core/text/unitWords.ts';
import { findSection } from '../../../../core/warehouse/findAssets.ts';
import { act, ask, PASS, type ParserStep } from '../intentTypes.ts';
import { isWholeName, longName, named, shortName } from '../namePattern.ts';
import { askOneByOne } from '../severalOrders.ts';
import { draftCards, listed } from './createAsset.ts';
import { inNominative } from './newItemName.ts';

/** Every section is on the stock. */
const ON_STOCK = '(?: (?:на складе|складе|склада)(?=[ .!]|$))?';
const SECTION = `раздел${ON_STOCK} ${shortName('name', 2, 80)}${ON_STOCK}`;
const NEW_SECTIONS = [
  russian`(?:создай|заведи|добавь)(?:,? (?:мне|пожалуйста|новый|на складе),?){0,2} ${SECTION}(?:,? и (?:добав|завед|постав)[а-яё]{1,3}(?: (?:туда|сюда))? (?<goods>.{1,400}?))?[.!?…]{0,3}$`,
  russian`^раздел ${longName('name', 2, 40)} (?:создай|добавь)[.!]?$`,
  // Without a verb the name must show as one: «новый раздел договора готов» is news.
  /^[Нн]овый\s+(?:на складе\s+)?раздел\s+(?:склада\s+)?[«"]?(?<name>[А-ЯЁA-Z][^»"]{1,79}|[^\s»"]{2,40})[»"]?$/,
];

const UNIT = String.raw`(?:(?:позици[а-яё]{0,3}|единиц[аыу]?)\>|${UNIT_WORD})`;
const ITEM = russian`^${AMOUNT} ?(?<unit>${UNIT}) ${shortName('item', 2, 80)}$`;

function readItem(said: string) {
  const match = said.match(ITEM);
  const unit = unitOfWord(match?.groups?.unit) ?? 'шт';
  return match && { name: named(match, 'item'), quantity: readAmount(match.groups?.amount) ?? 0, unit };
}

/** «создай раздел Инструмент и добавь 5 шт молотков, 3 шт отвёрток» */
export const createSection: ParserStep = ({ text, order }, context) => {
  const match = firstMatch(order, NEW_SECTIONS);
  const name = inNominative(named(match, 'name'));
  if (!isWholeName(name)) return PASS;
  const goods = match?.groups?.goods?.split(/[,;]\s+(?:и\s+)?|\s+и\s+(?=\d)/) ?? [];
  const items = goods.map(readItem);
  // «создай раздел Бар: столы 10», «… Бар. Там столы»: goods that can't be read would be lost.
  if (/:|[.!?]\s/.test(name) || !items.every((item) => item !== null)) return askOneByOne(text, context);
  const section = findSection(context.sections, name);
  const cards = draftCards(items, section ?? { name });
  const list = listed(items);
  if (section) {
    return list
      ? act(`Добавляю в «${section.name}»: ${list}.`, text, context, ...cards)
      : ask(`Раздел «${section.name}» уже есть.`);
  }
  const say = `Создаю раздел «${name}»${list && `: ${list}`}.`;
  return act(say, text, context, ['CREATE_ASSET_SECTION_DRAFT', { name }], ...cards);
};
