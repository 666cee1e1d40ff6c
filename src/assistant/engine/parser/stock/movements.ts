import { AMOUNT, readAmount } from '../../../../core/text/amount.ts';
import { nameStems } from '../../../../core/text/matchNames.ts';
import { russian, says, textAfter } from '../../../../core/text/russianPattern.ts';
import { PIECE_WORD, UNIT_WORD } from '../../../../core/text/unitWords.ts';
import { findSection, isNamedFor } from '../../../../core/warehouse/findAssets.ts';
import type { Asset } from '../../../../core/warehouse/warehouseTypes.ts';
import type { ActionPayload } from '../../orchestrator/requestTypes.ts';
import {
  eventTypeFromVerb,
  parseStockMoveSentence,
  ROUTE_START,
  STOCK_MOVE_VERB_PATTERN,
  type StockMoveType,
  splitQuantityAndItem,
} from '../../requests/stockMove.ts';
import {
  act,
  answerOrAsk,
  asProposal,
  type IntentContext,
  type IntentResult,
  isReply,
  PASS,
  type ParserStep,
  type StepOutcome,
} from '../intentTypes.ts';
import { named, shortName } from '../namePattern.ts';
import { askOneByOne } from '../severalOrders.ts';
import { isMember } from '../tasks/personName.ts';
import { askForSection, chooseCard } from '../whichItem.ts';
import { askAmount } from './askedAmount.ts';
import { withRoute } from './askedRoute.ts';
import { betweenShelves } from './betweenShelves.ts';
import { type GoodsOrder, MARK, readGoods } from './knownGoods.ts';
import { newItemName } from './newItemName.ts';
import { cardWithMovement } from './newItemWithOperation.ts';
import { isReason, placeName, readPlaces, type SpokenPlaces } from './places.ts';
import { quantityQuestion, spokenUnit, spokenWord, unitQuestion } from './units.ts';

interface Movement {
  type: StockMoveType;
  /** Null when the order does not count the goods: how many is asked, never assumed. */
  quantity: number | null;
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
export const recordStockMove: ParserStep = (request, context) => {
  const goods = readGoods(request.order, context);
  const { order } = goods;
  const move = parseStockMoveSentence(order);
  const verb = order.match(STOCK_MOVE_VERB_PATTERN);
  if (!move || !verb || !says(verb[0], MOVES_NOW)) return PASS;
  // «надо выдать», «забыл списать»
  if (verb.index && says(verb[0], INFINITIVE)) return PASS;
  const tail = order.slice(order.search(ROUTE_START)).replace(/^,/, ' ');
  return movementIntent(
    request.text,
    goods,
    { type: move.eventType, quantity: move.qty, hint: move.assetHint, tail },
    context,
  );
};

const HINT = String.raw`(?! ?(?:или|по|за|к|на|во?|со?|из|от|для|\d{1,9}) )${shortName('hint', 2, 120, String.raw`[^«»"\r\n]`)}`;
const HINT_END = String.raw`(?= (?:со?|из|на|во?|для|кому|от|причина|потому что)\>|,(?!\d)|[.!]{1,3}(?:\s|$)|$)`;
const GOODS = `(?:(?<marked>${MARK})|${HINT}${HINT_END})`;
const hintOf = (match: RegExpMatchArray | null): string => match?.groups?.marked ?? named(match, 'hint');

const VERB = `(?:(?<issued>${ISSUE})|(?<writtenOff>${WRITE_OFF})|${RECEIPT})`;
const COUNTED = russian`^${VERB} ${AMOUNT} ?(?:${PIECE_WORD} ?)?(?:${UNIT_WORD} (?=${MARK}))?${GOODS}`;

/** «спиши 2 перчатки со склада, порвались», «пришло 10 дрелей на склад»: a place that is missing is asked for. */
export const recordSpokenMovement: ParserStep = ({ text, order }, context) => {
  const goods = readGoods(order, context);
  const match = goods.order.match(COUNTED);
  const quantity = readAmount(match?.groups?.amount);
  if (!match || !quantity) return PASS;
  const type = match.groups?.writtenOff ? 'written_off' : match.groups?.issued ? 'issued' : 'received';
  return movementIntent(text, goods, { type, quantity, hint: hintOf(match), tail: textAfter(match) }, context);
};

const BEGUN_WRITE_OFF = russian`^списать со склада: ?(?<goods>.{0,160}?)(?<reason>(?:,(?!\d)|[,.]? (?:причина|потому что)).{0,300})?[.!]?$`;
const WRITE_OFF_EXAMPLE = 'Напишите количество, позицию и причину, например: «Списать со склада: 2 лампы, разбились».';

/** «Списать со склада: 2 фанеры, брак»: the sentence that the chat's own button begins. */
export const recordBegunWriteOff: ParserStep = ({ text, order }, context) => {
  if (!says(order, BEGUN_WRITE_OFF)) return PASS;
  const complete = (words: string) => {
    const goods = readGoods(words, context);
    const { goods: said = '', reason = '' } = goods.order.match(BEGUN_WRITE_OFF)?.groups ?? {};
    const counted = splitQuantityAndItem(said);
    return counted && { goods, quantity: counted.qty, hint: counted.assetHint, tail: ` со склада${reason}` };
  };
  const told =
    complete(order) ?? answerOrAsk(WRITE_OFF_EXAMPLE, (words) => complete(`списать со склада: ${words}`), context);
  return isReply(told) ? told : movementIntent(text, told.goods, { type: 'written_off', ...told }, context);
};

const UNCOUNTED = russian`^(?<verb>спиши|выдай|перемести|перекинь)(?:те)? ${GOODS}`;

const COUNT_BEHIND = russian`^(?<name>.{2,80}?),? ${AMOUNT} ?(?:${UNIT_WORD})?$`;
const COUNT_BEHIND_MARK = russian`^,? ${AMOUNT} ?(?:${UNIT_WORD})?(?=[ ,.!]|$)`;

/** «спиши ведро 2 шт»: no card is called so, but one is called «Ведро». */
function countedBehind(hint: string, tail: string, goods: GoodsOrder): Pick<Movement, 'quantity' | 'hint' | 'tail'> {
  const ofMarked = hint === MARK ? tail.match(COUNT_BEHIND_MARK) : null;
  if (ofMarked) return { quantity: readAmount(ofMarked.groups?.amount), hint, tail: textAfter(ofMarked) };
  const { name, amount } = (goods.find(hint).length === 0 && hint.match(COUNT_BEHIND)?.groups) || {};
  const isCounted = name && goods.find(name).length > 0;
  return isCounted ? { quantity: readAmount(amount), hint: name, tail } : { quantity: null, hint, tail };
}

/** «выдай перфоратор со склада на объект» */
export const recordUncounted: ParserStep = ({ text, order }, context) => {
  const goods = readGoods(order, context);
  const match = goods.order.match(UNCOUNTED);
  const hint = hintOf(match);
  const words = hint.split(/\s+/);
  if (!match || !words.some((_, at) => goods.find(words.slice(0, at + 1).join(' ')).length > 0)) return PASS;
  const type = eventTypeFromVerb(match.groups?.verb);
  return movementIntent(text, goods, { type, ...countedBehind(hint, textAfter(match), goods) }, context);
};

const MONEY = russian`^(?:руб(?:л[а-я]{1,2})?|р|₽)\>`;
const SENDS = russian`^отправ`;
const MORE_GOODS = russian`(?:,| и) \d`;

function movementIntent(text: string, goods: GoodsOrder, movement: Movement, context: IntentContext): StepOutcome {
  const places = readPlaces(movement.tail, movement.type, context);
  // «10% сахара», «1. выдай 2 дрели»
  if (!/^[\p{L}\p{N}«"]/u.test(movement.hint)) return askOneByOne();
  const cards = onNamedShelf(goods.find(movement.hint), movement.type, places, context.sections);
  if (cards.length === 0) return moveUnknownGoods(text, goods, movement, places, context);
  if (!places) return askOneByOne();
  const card = chooseCard(cards, context);
  return isReply(card) ? card : moveCard(text, goods.order, card, movement, places, context);
}

function moveCard(
  text: string,
  order: string,
  card: Asset,
  { type, quantity: counted, hint }: Movement,
  places: SpokenPlaces,
  context: IntentContext,
): IntentResult {
  const question = counted === null ? undefined : questionAboutQuantity(card, order);
  const quantity = counted === null || question ? askAmount(card, context, question) : counted;
  if (isReply(quantity)) return quantity;
  const { sections } = context;
  const event = withRoute(
    {
      event_type: type,
      quantity_change: quantity,
      asset_id: card.id,
      asset_name: card.name,
      unit: card.unit,
      source_location: placeName(places.source, sections),
      target_location: mayAskForGoods(order, places, sections) ? '' : placeName(places.target, sections),
      note: places.note,
    },
    context,
  );
  if (isReply(event)) return event;
  const movements = betweenShelves(event, context).map((part) => ({ asset_name: card.name, ...part }));
  const result = act('Записала.', text, context, ...movements.map(recorded));
  return places.isGuess || !(hint.includes(MARK) || isNamedFor(card, hint)) ? asProposal(result) : result;
}

const recorded = (movement: ActionPayload): [string, ActionPayload] => ['CREATE_INVENTORY_EVENT_DRAFT', movement];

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

const questionAboutQuantity = (card: Asset, order: string): string | undefined =>
  unitQuestion(spokenWord(order, card) || (countsPieces(card) ? 'шт' : ''), card) ??
  quantityQuestion(order.match(FIRST_AMOUNT)?.groups?.amount ?? '', card) ??
  undefined;

/** «пришли 10 мешков на объект» may ask for them. That they have come shows a sender, or a shelf of the stock. */
const mayAskForGoods = (order: string, { source, target }: SpokenPlaces, sections: IntentContext['sections']) =>
  says(order, MAY_ASK_FOR_GOODS) && !source && !findSection(sections, target);
const MAY_ASK_FOR_GOODS = russian`^пришли `;

function moveUnknownGoods(
  text: string,
  goods: GoodsOrder,
  movement: Movement,
  places: SpokenPlaces | null,
  context: IntentContext,
): StepOutcome {
  const { type, quantity, hint } = movement;
  const { order } = goods;
  if (says(hint, MORE_GOODS)) return askOneByOne();
  const known = withReason(movement, goods, places);
  if (known) {
    const card = chooseCard(onNamedShelf(known.cards, type, known.places, context.sections), context);
    return isReply(card) ? card : moveCard(text, order, card, movement, known.places, context);
  }
  // People also hand out money and send photos.
  if (says(hint, MONEY) || says(order, SENDS) || isMember(hint, context.people)) return PASS;
  const section = askForSection(hint, context);
  if (isReply(section) || !quantity) return isReply(section) ? section : PASS;
  if (!places) return askOneByOne();
  const name = newItemName(hint, context);
  if (isReply(name)) return name;
  return cardWithMovement(text, context, {
    name,
    unit: spokenUnit(order),
    section,
    movement: { event_type: type, quantity_change: quantity },
    places,
  });
}

/** «3 лампы разбились»: the card exists, and what follows its name says why. */
function withReason(
  { type, hint }: Movement,
  goods: GoodsOrder,
  places: SpokenPlaces | null,
): { cards: Asset[]; places: SpokenPlaces } | null {
  const words = type === 'written_off' && !places?.note ? hint.split(/\s+/) : [];
  for (let end = words.length - 1; places && end > 0; end -= 1) {
    const cards = goods.find(words.slice(0, end).join(' '));
    const note = words.slice(end).join(' ');
    if (cards.length > 0 && isReason(note)) return { cards, places: { ...places, note } };
  }
  return null;
}
