import { firstMatch, russian, says } from '../../../../core/text/russianPattern.ts';
import { UNIT_WORD } from '../../../../core/text/unitWords.ts';
import { findSection } from '../../../../core/warehouse/findAssets.ts';
import { act, ask, PASS, type ParserStep } from '../intentTypes.ts';
import { isWholeName, longName, named, shortName } from '../namePattern.ts';
import { askOneByOne } from '../severalOrders.ts';
import { draftCards, listed, listedCards, newCard, splitShelf } from './createAsset.ts';
import { inNominative } from './newItemName.ts';

/** Every section is on the stock. */
const ON_STOCK = '(?: (?:на складе|складе|склада)(?=[ .!]|$))?';
const SECTION = `раздел${ON_STOCK} ${shortName('name', 2, 80)}${ON_STOCK}`;
const NEW_SECTIONS = [
  russian`(?:создай|заведи|добавь)(?:,? (?:мне|пожалуйста|новый|на складе),?){0,2} ${SECTION}(?:,? и (?:добав|завед|постав)[а-яё]{1,3}(?: (?:туда|сюда|в не(?:го|е)))? (?<goods>.{1,400}?))?[.!?…]{0,3}$`,
  russian`^раздел ${longName('name', 2, 40)} (?:создай|добавь)[.!]?$`,
  // Without a verb the name must show as one: «новый раздел договора готов» is news.
  /^[Нн]овый\s+(?:на складе\s+)?раздел\s+(?:склада\s+)?[«"]?(?<name>[А-ЯЁA-Z][^»"]{1,79}|[^\s»"]{2,40})[»"]?$/,
];

/** Without a unit «саморезы 10» may be a name. */
const IS_COUNTED = russian`^\d|\d ?${UNIT_WORD}$`;

/** «создай раздел Инструмент и добавь 5 шт молотков, 3 шт отвёрток» */
export const createSection: ParserStep = ({ text, order }, context) => {
  const match = firstMatch(order, NEW_SECTIONS);
  const name = inNominative(named(match, 'name'));
  if (!isWholeName(name)) return PASS;
  const goods = listedCards(match?.groups?.goods ?? '', true).filter(Boolean);
  const isRead = goods.every((line) => says(line, IS_COUNTED) && !splitShelf(line, context).shelf);
  // «создай раздел Бар: столы 10», «… Бар. Там столы»: goods that can't be read would be lost.
  if (/:|[.!?]\s/.test(name) || !isRead) return askOneByOne(text, context);
  const section = findSection(context.sections, name);
  // On a new shelf every name is free.
  const items = goods.map((line) => newCard(line, section?.id ?? name, context));
  if (!items.every((item) => item !== null)) return askOneByOne(text, context);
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
