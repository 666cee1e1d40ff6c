import { AMOUNT, readAmount } from '../../../../core/text/amount.ts';
import { nameStems } from '../../../../core/text/matchNames.ts';
import { russian, says, textAfter } from '../../../../core/text/russianPattern.ts';
import { checkEventRoute } from '../../../../core/warehouse/eventRoute.ts';
import { findAssets, findSection } from '../../../../core/warehouse/findAssets.ts';
import { stockSections } from '../../../../core/warehouse/stockSections.ts';
import type { Asset } from '../../../../core/warehouse/warehouseTypes.ts';
import {
  parseStockMoveSentence,
  ROUTE_START,
  STOCK_MOVE_VERB_PATTERN,
  type StockMoveType,
  splitQuantityAndItem,
} from '../../requests/stockMove.ts';
import { assetNotFoundReply } from '../assetNotFound.ts';
import { act, ask, type IntentContext, PASS, type ParserStep, type StepOutcome } from '../intentTypes.ts';
import { isMoneyCard } from '../money/accounts.ts';
import { named, shortName } from '../namePattern.ts';
import { askOneByOne } from '../severalOrders.ts';
import { placeName, readPlaces, type SpokenPlaces } from './places.ts';
import { askQuantity, quantityQuestion, spokenUnit, unitQuestion } from './units.ts';

interface Movement {
  type: StockMoveType;
  quantity: number;
  hint: string;
  /** What follows the goods. */
  tail: string;
}

/** Verbs in the forms that order a movement or tell of one. «выдадим» and «поступит» are plans. */
const PAST = 'л[аио]?';
const ISSUE = `(?:выда(?:й|йте|ть|ю|${PAST}|н[аоы]?|ча)|отправ(?:ь|ьте|ить|и${PAST}|лен[аоы]?|ка))`;
const WRITE_OFF = `(?:спиши(?:те)?|списа(?:ть|${PAST}|н[аоы]?|ние))`;
const RECEIPT = `(?:приш${PAST}|поступ(?:и${PAST}|ление)|приня(?:${PAST}|т[аоыь]?)|заведи(?:те)?)`;
const TRANSFER = `(?:уш${PAST}|уход|перемест(?:и|ите|ить|и${PAST})|переки(?:нь|ньте|нуть|ну${PAST}))`;
const MOVES_NOW = russian`^(?:${ISSUE}|${WRITE_OFF}|${RECEIPT}|${TRANSFER})$`;
const INFINITIVE = russian`ть$`;

/** «выдай 5 дрелей со склада на объект», «дрель 2 шт перекинь из цеха в офис»: verb, goods and both places. */
export const recordStockMove: ParserStep = ({ text, order }, context) => {
  const move = parseStockMoveSentence(order);
  const verb = order.match(STOCK_MOVE_VERB_PATTERN);
  if (!move || !verb || !says(verb[0], MOVES_NOW)) return PASS;
  // «надо выдать», «забыл списать»
  if (verb.index && says(verb[0], INFINITIVE)) return PASS;
  const route = order.search(ROUTE_START);
  const uncounted = cardOfThisName(order.slice(0, route).replace(verb[0], ' '), context.assets);
  if (uncounted) return ask(askQuantity(uncounted.name));
  const tail = order.slice(route).replace(/^,/, ' ');
  return movementIntent(text, order, { type: move.eventType, quantity: move.qty, hint: move.assetHint, tail }, context);
};

/** The card whose name is all that is said of the goods: the «80» of «выдай болт М10 80 со склада» counts nothing. */
const cardOfThisName = (goods: string, assets: readonly Asset[]): Asset | undefined =>
  findGoods(assets, goods).find(({ name }) => nameStems(name) === nameStems(goods));

const HINT = String.raw`(?! ?(?:или|по|за|к|на|во?|со?|из|от|для|\d{1,9}) )${shortName('hint', 2, 120, String.raw`[^«»"\r\n]`)}`;
const HINT_END = String.raw`(?= (?:со?|из|на|во?|для|кому|от|причина|потому что)\>|,(?!\d)|[.!]{1,3}(?:\s|$)|$)`;
const VERB = `(?:(?<issued>${ISSUE})|(?<writtenOff>${WRITE_OFF})|${RECEIPT})`;
const COUNTED = russian`^${VERB} ${AMOUNT} ?(?:шт(?:ук[аие]?)?\>\.? ?)?${HINT}${HINT_END}`;

/** «спиши 2 перчатки со склада, порвались», «пришло 10 дрелей на склад»: a place that is missing is asked for. */
export const recordSpokenMovement: ParserStep = ({ text, order }, context) => {
  const match = order.match(COUNTED);
  const quantity = readAmount(match?.groups?.amount);
  if (!match || !quantity) return PASS;
  const type = match.groups?.writtenOff ? 'written_off' : match.groups?.issued ? 'issued' : 'received';
  return movementIntent(text, order, { type, quantity, hint: named(match, 'hint'), tail: textAfter(match) }, context);
};

const BEGUN_WRITE_OFF = russian`^списать со склада: ?(?<goods>.{0,160}?)(?<reason>(?:,(?!\d)|[,.]? (?:причина|потому что)).{0,300})?[.!]?$`;
const WRITE_OFF_EXAMPLE = 'Напишите количество, позицию и причину, например: «Списать со склада: 2 лампы, разбились».';

/** «Списать со склада: 2 фанеры, брак»: the sentence that the chat's own button begins. */
export const recordBegunWriteOff: ParserStep = ({ text, order }, context) => {
  const begun = order.match(BEGUN_WRITE_OFF)?.groups;
  if (!begun) return PASS;
  const goods = cardOfThisName(begun.goods, context.assets) ? null : splitQuantityAndItem(begun.goods);
  if (!goods) return ask(WRITE_OFF_EXAMPLE);
  const tail = ` со склада${begun.reason ?? ''}`;
  return movementIntent(
    text,
    order,
    { type: 'written_off', quantity: goods.qty, hint: goods.assetHint, tail },
    context,
  );
};

const UNCOUNTED = russian`^(?:выдай|спиши)(?:те)? ${HINT}${HINT_END}`;

/** «выдай перфоратор со склада на объект»: how many is asked, never assumed. */
export const askHowMany: ParserStep = ({ order }, { assets, sections }) => {
  const hint = named(order.match(UNCOUNTED), 'hint');
  const cards = findGoods(assets, hint);
  if (cards.length === 0) return PASS;
  return cards.length > 1 ? assetNotFoundReply(hint, cards, sections) : ask(askQuantity(cards[0].name));
};

const MONEY = russian`^(?:руб(?:л[а-я]{1,2})?|р|₽)\>`;
const SENDS = russian`^отправ`;
const MORE_GOODS = russian`(?:,| и) \d`;

const findGoods = (assets: readonly Asset[], hint: string): Asset[] =>
  findAssets(assets, hint).filter((card) => !isMoneyCard(card));

function movementIntent(text: string, order: string, movement: Movement, context: IntentContext): StepOutcome {
  const { assets, sections } = context;
  const places = readPlaces(movement.tail, movement.type, assets);
  // «10% сахара», «1. выдай 2 дрели»
  if (!/^[\p{L}\p{N}«"]/u.test(movement.hint)) return askOneByOne();
  const cards = onNamedShelf(findGoods(assets, movement.hint), movement.type, places, sections);
  if (cards.length === 0) return unknownGoodsReply(order, movement, places, context);
  if (cards.length > 1) return assetNotFoundReply(movement.hint, cards, sections);
  if (!places) return askOneByOne();

  const [card] = cards;
  const event = eventOf(card, movement, places, context);
  const question = questionAbout(event, card, order, sections);
  return question ? ask(question) : act('Записала.', text, context, ['CREATE_INVENTORY_EVENT_DRAFT', event]);
}

/** One article lies on several shelves: «выдай 5 болтов с витрины» takes those of that shelf. */
function onNamedShelf(
  cards: Asset[],
  type: StockMoveType,
  places: SpokenPlaces | null,
  sections: IntentContext['sections'],
): Asset[] {
  const isOneArticle = new Set(cards.map(({ name }) => nameStems(name))).size === 1;
  const shelf = isOneArticle && findSection(sections, (type === 'received' ? places?.target : places?.source) ?? '');
  const there = shelf ? cards.filter(({ section_id }) => section_id === shelf.id) : [];
  return there.length === 1 ? there : cards;
}

/** «50 гвоздей» are not 50 kilograms, nor 2 boards 2 cubic metres, while «20 сахара» can only be that. */
const PLURAL = russian`^[а-яё]{3,30}[иы]\>`;
const countsPieces = ({ name, unit }: Asset): boolean => says(name, PLURAL) || /^(?:м[²³]|т)$/.test(unit ?? '');
const FIRST_AMOUNT = russian`${AMOUNT}`;
/** «пришли 10 мешков на объект» may ask for them. That they have come shows a sender, or a shelf of the stock. */
const MAY_ASK_FOR_GOODS = russian`^пришли `;

function questionAbout(
  event: ReturnType<typeof eventOf>,
  card: Asset,
  order: string,
  sections: IntentContext['sections'],
): string | null {
  const isUnsure =
    says(order, MAY_ASK_FOR_GOODS) && !event.source_location && !findSection(sections, event.target_location);
  return (
    unitQuestion(spokenUnit(order) ?? (countsPieces(card) ? 'шт' : null), card) ??
    quantityQuestion(order.match(FIRST_AMOUNT)?.groups?.amount ?? '', card) ??
    checkEventRoute(isUnsure ? { ...event, target_location: '' } : event)
  );
}

function unknownGoodsReply(
  order: string,
  movement: Movement,
  places: SpokenPlaces | null,
  context: IntentContext,
): StepOutcome {
  const { hint } = movement;
  if (says(hint, MORE_GOODS)) return askOneByOne();
  // «выдай 2 дрели Иванову»: the card exists, and what the order lacks is its places.
  const known = findGoods(context.assets, hint.replace(/\s+\S+$/, ''));
  const question = known.length === 1 && places && checkEventRoute(eventOf(known[0], movement, places, context));
  if (question) return ask(question);
  // People also hand out money and send photos.
  return says(hint, MONEY) || says(order, SENDS) ? PASS : assetNotFoundReply(hint, [], stockSections(context.sections));
}

function eventOf(card: Asset, { type, quantity }: Movement, places: SpokenPlaces, { sections }: IntentContext) {
  return {
    event_type: type,
    quantity_change: quantity,
    asset_id: card.id,
    asset_name: card.name,
    source_location: placeName(places.source, sections),
    target_location: placeName(places.target, sections),
    note: places.note,
  };
}
