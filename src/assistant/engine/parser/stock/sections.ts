import { AMOUNT, readAmount } from '../../../../core/text/amount.ts';
import { normalizeText } from '../../../../core/text/normalizeText.ts';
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
import type { ActionPayload } from '../../orchestrator/requestTypes.ts';
import { act, ask, PASS, type ParserStep } from '../intentTypes.ts';
import { isWholeName, longName, named } from '../namePattern.ts';
import { askOneByOne } from '../severalOrders.ts';

const RENAME = russian`(?:переименуй|назови) раздел ${longName('old', 2, 40)} (?:в|на) ${longName('name', 2, 40)}`;

export const renameSection: ParserStep = ({ text, order }, { sections, workspaceId }) => {
  const match = order.match(RENAME);
  if (!match) return PASS;
  const [oldName, name] = [named(match, 'old'), named(match, 'name')];
  const section = findSection(sections, oldName);
  if (!section) return ask(`Не вижу раздел «${oldName}».`);
  return act(`Переименовываю раздел «${section.name}» → «${name}».`, text, { workspaceId }, [
    'UPDATE_ASSET_SECTION_DRAFT',
    { id: section.id, name_match: section.name, name },
  ]);
};

export interface ParsedSectionWithItems {
  sectionName: string;
  /** The unit is named only when it isn't pieces. */
  items: { name: string; qty: number; unit?: string }[];
}

const TASK = russian`(?:создай|добавь|заведи|поставь|напомни) (?:мне )?задач`;
const OTHER_WORK = russian`переимен|перенес|выдай|выдач|спиш|списа|списо|оприход`;
const NEW_SECTION = russian`(?:создай|заведи|добавь)(?:,? (?:мне|пожалуйста|новый|на складе),?){0,2} раздел`;
/** Without a verb the name must show as one: «новый раздел договора готов» is news. */
const ANNOUNCED_SECTION = /^[Нн]овый\s+(?:на складе\s+)?раздел\s+(?:склада\s+)?(?:[«"А-ЯЁA-Z]|\S+$)/;
const asksForSection = (text: string): boolean => says(text, NEW_SECTION) || ANNOUNCED_SECTION.test(text);
const SECTION_NAMES = [
  russian`раздел(?: (?:на складе|складе|склада))? ["«']?(?<name>[^»"'\r\n]{1,80}?)["»']?(?= и (?:добав|завед|постав)|[.!?]|$)`,
  russian`(?:создай|заведи|добавь|новый) (?:на складе )?раздел ["«']?(?<name>[^»"'\r\n]{1,80}?)["»']?(?= и |[.!?]|$)`,
];
const UNIT = String.raw`(?:(?:позици[а-яё]{0,3}|единиц[аыу]?)\>|${UNIT_WORD})`;
const ITEM = russian`${AMOUNT} ?(?<unit>${UNIT}) ?["«]?(?<name>[^"»«,;\r\n]{1,80}?)["»]?(?= ?(?:[,;]|и \d|и позиц|\d{1,9} ?${UNIT}|[.!?]|$))`;
/** «раздел Морозилка на складе»: every section is there. */
const ON_STOCK = / на складе$/i;
const NOT_A_NAME = ['складе', 'склада', 'склад'];

/** «создай раздел Инструмент и добавь 5 шт молотков, 3 шт отвёрток» */
export function parseSectionWithItems(text: unknown): ParsedSectionWithItems | null {
  const request = String(text ?? '').trim();
  if (!asksForSection(request) || says(request, TASK) || says(request, OTHER_WORK)) return null;

  const sectionName = SECTION_NAMES.map((wording) => cleanItemName(request.match(wording)?.groups?.name))
    .find(Boolean)
    ?.replace(ON_STOCK, '');
  if (!sectionName || !isWholeName(sectionName) || NOT_A_NAME.includes(normalizeText(sectionName))) return null;

  const items = allMatches(request, ITEM)
    .map(({ groups }) => {
      const unit = unitOfWord(groups?.unit);
      const item = { name: cleanItemName(groups?.name), qty: readAmount(groups?.amount) ?? 0 };
      return unit && unit !== 'шт' ? { ...item, unit } : item;
    })
    .filter(({ name, qty }) => qty > 0 && name.length >= 2);
  return { sectionName, items };
}

const LEADING_WORD = /^(?:туда|сюда|позицию|позиции|позиций|товары?|шт|штук)\s+/i;

const cleanItemName = (text: string | undefined): string =>
  (text ?? '')
    .replace(/[«»"'„“]/g, '')
    .trim()
    .replace(LEADING_WORD, '')
    .replace(/[.!?…,;:]+$/, '')
    .trim();

/** «создай раздел Бар: столы 10», «создай раздел Бар и добавь туда столы»: goods that can't be read would be lost. */
const GOODS_IN_NAME = russian`:|\<с (?:позици|товар)`;
const ADDS_GOODS = russian` и (?:добав|завед|постав)`;
/** «…, 3 тюбика краски», «…, кисти» */
const UNREAD = /\d|,[^,]*[а-яё]{3}/i;
const addsMore = (order: string): boolean => {
  const goods = order.match(ADDS_GOODS);
  return goods !== null && UNREAD.test(replaceAllMatches(textAfter(goods), ITEM));
};

export const createSectionWithItems: ParserStep = ({ text, order: said }, context) => {
  const order = parseSectionWithItems(said);
  if (!order) return PASS;
  const isUnread = order.items.length === 0 && (says(order.sectionName, GOODS_IN_NAME) || says(text, ADDS_GOODS));
  if (isUnread || addsMore(said)) return askOneByOne(text, context);
  const section = findSection(context.sections, order.sectionName);
  const cards = order.items.map(({ name, qty, unit }): [string, ActionPayload] => [
    'CREATE_ASSET_DRAFT',
    {
      name,
      quantity: qty,
      unit: unit ?? 'шт',
      category: 'material',
      status: 'available',
      section_id: section?.id ?? null,
      section_name: section?.name ?? order.sectionName,
    },
  ]);
  const list = order.items.map(({ name, qty }) => `«${name}» × ${qty}`).join(', ');
  if (section) {
    return list
      ? act(`Добавляю в «${section.name}»: ${list}.`, text, context, ...cards)
      : ask(`Раздел «${section.name}» уже есть.`);
  }
  const say = `Создаю раздел «${order.sectionName}»${list && `: ${list}`}.`;
  return act(say, text, context, ['CREATE_ASSET_SECTION_DRAFT', { name: order.sectionName }], ...cards);
};

const PLAIN_SECTIONS = [
  russian`(?:создай|добавь) (?:на складе )?раздел (?:склада )?${longName('name', 2, 40)}[.!]{0,3}$`,
  russian`^новый раздел (?<name>\S{2,40})$`,
  russian`^раздел ${longName('name', 2, 40)} (?:создай|добавь)[.!]?$`,
];

export const createSection: ParserStep = ({ text, order }, context) => {
  const name = named(firstMatch(order, PLAIN_SECTIONS), 'name').replace(ON_STOCK, '');
  if (!isWholeName(name)) return PASS;
  if (says(name, ADDS_GOODS)) return askOneByOne(text, context);
  return act(`Создаю раздел «${name}».`, text, context, ['CREATE_ASSET_SECTION_DRAFT', { name }]);
};
