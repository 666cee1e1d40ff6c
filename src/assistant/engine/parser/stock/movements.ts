import { readAmount } from '../../../../core/text/amount.ts';
import { nameStems } from '../../../../core/text/matchNames.ts';
import { russian, says } from '../../../../core/text/russianPattern.ts';
import { assetSectionName } from '../../../../core/warehouse/eventRoute.ts';
import { findSection, isNamedFor } from '../../../../core/warehouse/findAssets.ts';
import type { Asset } from '../../../../core/warehouse/warehouseTypes.ts';
import type { ActionPayload } from '../../orchestrator/requestTypes.ts';
import { eventTypeFromVerb, type StockMoveType } from '../../requests/stockMove.ts';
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
import { askOneByOne } from '../severalOrders.ts';
import { isMember } from '../tasks/personName.ts';
import { askForSection, chooseCard } from '../whichItem.ts';
import { askAmount } from './askedAmount.ts';
import { withRoute } from './askedRoute.ts';
import { betweenShelves } from './betweenShelves.ts';
import { newItemName } from './newItemName.ts';
import { cardWithMovement } from './newItemWithOperation.ts';
import { countsGoods, placeName, type SpokenPlaces } from './places.ts';
import { readMovement, type SpokenMovement } from './readMovement.ts';
import { isRecipient } from './recipient.ts';
import { quantityQuestion, spokenUnit, spokenWord, unitQuestion } from './units.ts';

/** Verbs in the forms that order a movement or tell of one. «выдадим» and «поступит» are plans. */
const PAST = 'л[аио]?';
const SEND = `отправ(?:ь|ьте|ить|и${PAST}|лен[аоы]?|ка)`;
const ISSUE = `выда(?:й|йте|ть|ю|${PAST}|н[аоы]?|ча)`;
const WRITE_OFF = `(?:спиши(?:те)?|списа(?:ть|${PAST}|н[аоы]?|ние))`;
const RECEIPT = `(?:приш(?:ел|${PAST})|поступ(?:и${PAST}|ление)|приня(?:${PAST}|т[аоыь]?)|(?:прими|оприходуй|заведи)(?:те)?)`;
const TRANSFER = `(?:уш(?:ел|${PAST})|уход|перемест(?:и|ите|ить|и${PAST})|переки(?:нь|ньте|нуть|ну${PAST}))`;
const MOVES_NOW = russian`(?:^| )(?<verb>(?<sent>${SEND})|${ISSUE}|${WRITE_OFF}|(?<received>${RECEIPT})|${TRANSFER})(?=[ ,:.!]|$)`;
const INFINITIVE = russian`ть$`;
const IMPERATIVE = russian`^(?:спиши|выдай|перемести|перекинь)(?:те)?$`;

/** «выдай ему»: the name is asked for. */
const PRONOUN = russian`^(?<before>[^,]{0,200}?) (?:ему|ей|им|мне|нам)\>`;

interface Movement extends SpokenMovement {
  type: StockMoveType;
  verb: string;
}

/** «спиши 2 перчатки со склада, порвались», «Петру выдай дрель»: what is missing is asked for. */
export const recordMovement: ParserStep = ({ text, order }, context) => {
  const found = order.match(MOVES_NOW);
  const { verb = '', sent, received } = found?.groups ?? {};
  // «надо выдать», «забыл списать»
  if (!found || (found.index && says(verb, INFINITIVE))) return PASS;
  const type = received ? 'received' : eventTypeFromVerb(verb);
  const said = order.replace(found[0], ' ');
  const told = readMovement(says(verb, IMPERATIVE) ? said.replace(PRONOUN, '$<before>') : said, type, context);
  const isKnown = told && told.cards.length > 0;
  if (!told || (!told.written && !says(verb, IMPERATIVE)) || (!isKnown && found.index)) return PASS;
  // «отправь Петру» hands out, «отправь со склада в цех» moves on.
  const { source = '', target = '' } = told.places ?? {};
  const isMovedOn = source && target && !isRecipient(target.split(' '), context.people);
  return movementIntent(text, { ...told, verb, type: sent && !isMovedOn ? 'issued' : type }, context);
};

const BEGUN_WRITE_OFF = russian`^списать со склада:`;
const WRITE_OFF_EXAMPLE = 'Напишите количество, позицию и причину, например: «Списать со склада: 2 лампы, разбились».';

/** «Списать со склада: 2 фанеры, брак»: the sentence that the chat's own button begins. */
export const recordBegunWriteOff: ParserStep = ({ text, order }, context) => {
  if (!says(order, BEGUN_WRITE_OFF)) return PASS;
  const complete = (words: string): Movement | null => {
    const told = readMovement(words, 'written_off', context);
    const places = told?.places && { ...told.places, source: told.places.source || 'склад' };
    return told?.written ? { ...told, places: places ?? null, verb: 'списать', type: 'written_off' } : null;
  };
  const told = complete(order.replace(BEGUN_WRITE_OFF, '')) ?? answerOrAsk(WRITE_OFF_EXAMPLE, complete, context);
  return isReply(told) ? told : movementIntent(text, told, context);
};

function movementIntent(text: string, movement: Movement, context: IntentContext): StepOutcome {
  if (movement.cards.length === 0) return moveUnknownGoods(text, movement, context);
  const { places } = movement;
  if (!places) return askOneByOne(text, context);
  const card = chooseCard(onNamedShelf(movement, places, context), context);
  return isReply(card) ? card : moveCard(text, card, movement, places, context);
}

function moveCard(
  text: string,
  card: Asset,
  movement: Movement,
  places: SpokenPlaces,
  context: IntentContext,
): IntentResult {
  const { type, written, item } = movement;
  const question = written ? questionAboutQuantity(card, movement) : undefined;
  const quantity = written && !question ? readAmount(written) : askAmount(card, context, question);
  if (isReply(quantity)) return quantity;
  const { sections } = context;
  // Whatever is moved on leaves the shelf that it lies on.
  const leftShelf = type === 'transferred' ? assetSectionName(card, sections) : '';
  const event = withRoute(
    {
      event_type: type,
      quantity_change: quantity,
      asset_id: card.id,
      asset_name: card.name,
      unit: card.unit,
      source_location: placeName(places.source || leftShelf, sections),
      target_location: mayAskForGoods(movement, places, sections) ? '' : placeName(places.target, sections),
      note: places.note,
    },
    context,
  );
  if (isReply(event)) return event;
  const movements = betweenShelves(event, context).map((part) => ({ asset_name: card.name, ...part }));
  const result = act('Записала.', text, context, ...movements.map(recorded));
  return places.isGuess || !isNamedFor(card, item) ? asProposal(result) : result;
}

const recorded = (movement: ActionPayload): [string, ActionPayload] => ['CREATE_INVENTORY_EVENT_DRAFT', movement];

/** «выдай 5 л воды из бочек» means the water that lies there, «перемести 2 весла на пляж» those that don't. */
function onNamedShelf({ cards, type }: Movement, places: SpokenPlaces, { sections }: IntentContext): Asset[] {
  const isArrival = type === 'received';
  const [from, to] = [places.source, places.target].map((place) => findSection(sections, place)?.id);
  const isOneArticle = new Set(cards.map(({ name }) => nameStems(name))).size === 1;
  const isMeant = ({ section_id }: Asset) =>
    isArrival ? section_id === to : from ? section_id === from : section_id !== to;
  const meant = (isArrival ? isOneArticle : from || to) ? cards.filter(isMeant) : [];
  return meant.length === 1 ? meant : cards;
}

/** «50 гвоздей» are not 50 kilograms, nor 2 boards 2 cubic metres, while «20 сахара» can only be that. */
const PLURAL = russian`^[а-яё]{3,30}[иы]\>`;
const countsPieces = ({ name, unit }: Asset): boolean => says(name, PLURAL) || /^(?:м[²³]|т)$/.test(unit ?? '');

const questionAboutQuantity = (card: Asset, { written, counted }: Movement): string | undefined =>
  unitQuestion(spokenWord(counted, card) || (countsPieces(card) ? 'шт' : ''), card) ??
  quantityQuestion(written, card) ??
  undefined;

/** «пришли 10 мешков на объект» may ask for them. That they have come shows a sender, or a shelf of the stock. */
const mayAskForGoods = ({ verb }: Movement, { source, target }: SpokenPlaces, sections: IntentContext['sections']) =>
  /^пришли$/i.test(verb) && !source && !findSection(sections, target);

const MONEY = russian`^(?:руб(?:л[а-я]{1,2})?|р|₽)\>`;
const SENDS = russian`^отправ`;
const MORE_GOODS = russian`(?:,| и) \d`;

function moveUnknownGoods(text: string, movement: Movement, context: IntentContext): StepOutcome {
  const { type, written, counted, item, places, verb } = movement;
  const quantity = readAmount(written);
  if (says(item, MORE_GOODS) || countsGoods(item, context.assets)) return askOneByOne(text, context);
  // People also hand out money and send photos.
  if (!quantity || says(item, MONEY) || says(verb, SENDS) || isMember(item, context.people)) return PASS;
  const section = askForSection(item, context);
  if (isReply(section)) return section;
  if (!places) return askOneByOne(text, context);
  const name = newItemName(item, context);
  if (isReply(name)) return name;
  return cardWithMovement(text, context, {
    name,
    unit: spokenUnit(counted),
    section,
    movement: { event_type: type, quantity_change: quantity },
    places,
  });
}
