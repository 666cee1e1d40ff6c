import { isNameInDative } from '../../../../core/people/firstNames.ts';
import { readAmount } from '../../../../core/text/amount.ts';
import { nameStems } from '../../../../core/text/matchNames.ts';
import { russian, says } from '../../../../core/text/russianPattern.ts';
import { stripLeadingUnitWord, UNIT_WORD } from '../../../../core/text/unitWords.ts';
import { assetSectionName } from '../../../../core/warehouse/eventRoute.ts';
import { findAssets, findMoved, findSection, isNamedFor } from '../../../../core/warehouse/findAssets.ts';
import { findShortage } from '../../../../core/warehouse/findShortage.ts';
import type { StockMoveType } from '../../../../core/warehouse/movementTable.ts';
import { movementNamed, movementWords } from '../../../../core/warehouse/movementWords.ts';
import { isStockItem } from '../../../../core/warehouse/stockItems.ts';
import type { Asset } from '../../../../core/warehouse/warehouseTypes.ts';
import { ownOrders } from '../../advice/ownOrders.ts';
import { betweenShelves } from '../../drafts/betweenShelves.ts';
import {
  act,
  answerOrAsk,
  ask,
  asProposal,
  type IntentContext,
  type IntentResult,
  PASS,
  type ParserStep,
  type StepOutcome,
} from '../intentTypes.ts';
import { accountIn } from '../money/accountNamed.ts';
import { LEAST_SUM, MONEY_NAME } from '../money/moneyEvent.ts';
import { isWholeName, withoutQuoted } from '../namePattern.ts';
import { askOneByOne } from '../severalOrders.ts';
import { askForSection, chooseCard } from '../whichItem.ts';
import { cardMeant, fromOwnShelf, withRoute } from './askedRoute.ts';
import { newItemName } from './newItemName.ts';
import { cardWithMovement } from './newItemWithOperation.ts';
import { amountPacked } from './packSize.ts';
import { BY_DOCUMENT, countsGoods, placeName, type SpokenPlaces } from './places.ts';
import { readMovement, type SpokenMovement } from './readMovement.ts';
import { isRecipient } from './recipient.ts';
import { amountOf, spokenUnit, spokenWord } from './units.ts';

/** Ordered or told: «выдадим» and «поступит» are plans. «Приход 20» may be money as well. */
const MOVES_NOW = russian`(?:^| )(?!приход)(?<verb>${movementWords()}|(?<added>(?:заведи|добавь)(?:те)?))(?=[ ,:.!]|$)`;
const OF_TASK = russian`\<задач`;
const INFINITIVE = russian`ть$`;
const IMPERATIVE = russian`^${movementWords(['order'])}$`;

/** «выдай ему»: the name is asked for. */
const PRONOUN = russian`^(?<before>[^,]{0,200}?) (?:ему|ей|им|мне|нам)\>`;

interface Movement extends SpokenMovement {
  type: StockMoveType;
  verb: string;
}

/** «спиши 2 перчатки со склада, порвались», «Петру выдай дрель»: what is missing is asked for. */
export const recordMovement: ParserStep = ({ text, order, unnamed }, context) => {
  const found = order.match(MOVES_NOW);
  const { verb = '', added } = found?.groups ?? {};
  const type = added ? 'received' : movementNamed(verb);
  // «надо выдать», «забыл списать»
  if (!found || !type || (found.index && says(verb, INFINITIVE))) return PASS;
  const said = order.replace(found[0], ' ');
  const told = readMovement(says(verb, IMPERATIVE) ? said.replace(PRONOUN, '$<before>') : said, type, context);
  const isKnown = told && told.cards.length > 0;
  if (!told || (!told.written && !says(verb, IMPERATIVE)) || (!isKnown && found.index)) return PASS;
  const { source = '', target = '' } = told.places ?? {};
  // «добавь Глеба в задачу», «добавь в задачу 3 банки краски», «добавь 5 минут»
  const shelf = findSection(context.sections, target);
  const isGoods = target ? shelf : isKnown || says(told.counted, IN_UNITS);
  if (added && (!told.written || !isGoods || says(unnamed.order, OF_TASK))) return PASS;
  // «добавь 3 лампы на витрину», where there are none yet, may mean those of another shelf.
  const isGuess = added && shelf && !told.cards.some(({ section_id }) => section_id === shelf.id);
  const places = told.places && isGuess ? { ...told.places, isGuess: true } : told.places;
  // «отправь Петру» and «ушло на творог» hand out, «отправь со склада в цех» and «ушло на витрину» move on.
  const isMovedOn = says(verb, WENT)
    ? shelf
    : !says(verb, SENDS) || (source && target && !isRecipient(target.split(' '), context.people));
  return movementIntent(
    text,
    { ...told, places, verb, type: type === 'transferred' && !isMovedOn ? 'issued' : type },
    context,
  );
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
  return movementIntent(text, told, context);
};

function movementIntent(text: string, movement: Movement, context: IntentContext): StepOutcome {
  if (movement.cards.length === 0) return moveUnknownGoods(text, movement, context);
  const { places } = movement;
  if (!places) return askOneByOne(text, context);
  const source = movement.type === 'received' ? '' : places.source;
  const card = chooseCard(cardsMeant(movement, places, context), context, source);
  return moveCard(text, card, { ...movement, places }, context);
}

type PlacedMovement = Movement & { places: SpokenPlaces };

function moveCard(text: string, card: Asset, movement: PlacedMovement, context: IntentContext): IntentResult {
  const { type, written, counted, item, size, places } = movement;
  // What is sold out goes nowhere, so nobody is asked where to.
  const wanted = { event_type: type, quantity_change: readAmount(written) || 1 };
  const shortage = card.quantity <= 0 && findShortage(wanted, card);
  if (shortage) return ask(shortage);
  const amountIn = (one: Asset) => {
    const unit = spokenWord(counted, one) || (countsPieces(one) ? 'шт' : '');
    return size ? amountPacked(one, context, written, unit, size) : amountOf(one, context, written, unit);
  };
  const quantity = amountIn(card);
  const { sections } = context;
  // Whatever is moved on leaves the shelf that it lies on.
  const leftShelf = type === 'transferred' ? assetSectionName(card, sections) : '';
  const told = {
    event_type: type,
    quantity_change: quantity,
    asset_id: card.id,
    asset_name: card.name,
    unit: card.unit,
    source_location: placeName(places.source || leftShelf, sections),
    target_location: mayAskForGoods(movement, sections) ? '' : placeName(places.target, sections),
    note: places.note,
  };
  const event = withRoute(fromOwnShelf(told, card, context), context, (answered) => {
    const meant = cardMeant(card, answered, context);
    const next = fromOwnShelf(answered, meant, context);
    if (meant === card) return next;
    const { id: asset_id, name: asset_name, unit } = meant;
    const amount = written ? amountIn(meant) : amountOf(meant, context, String(quantity), card.unit ?? '');
    return { ...next, asset_id, asset_name, unit, quantity_change: amount };
  });
  const result = act('Записала.', text, context, ['CREATE_INVENTORY_EVENT_DRAFT', betweenShelves(event, context)]);
  return places.isGuess || !isNamedFor(card, item) ? asProposal(result) : result;
}

/** «выдай 5 л воды из бочек» means the water that lies there, «перемести 2 весла на пляж» those that don't. */
function cardsMeant({ cards, type, item }: Movement, places: SpokenPlaces, { assets, sections }: IntentContext) {
  const isArrival = type === 'received';
  const [from, to] = [places.source, places.target].map((place) => findSection(sections, place)?.id);
  const isOneArticle = new Set(cards.map(({ name }) => nameStems(name))).size === 1;
  const isMeant = ({ section_id }: Asset) =>
    isArrival ? section_id === to : from ? section_id === from : section_id !== to;
  const meant = (isArrival ? isOneArticle : from || to) ? cards.filter(isMeant) : [];
  if (meant.length === 1) return meant;
  const isThere = cards.some(({ section_id }) => section_id === (isArrival ? to : from));
  return isThere ? cards : findMoved(assets.filter(isStockItem), item, { ...places, op: type }, sections);
}

/** «50 гвоздей» are not 50 kilograms, nor 2 boards 2 cubic metres, while «20 сахара» can only be that. */
const PLURAL = russian`^[а-яё]{3,30}[иы]\>`;
const countsPieces = ({ name, unit }: Asset): boolean => says(name, PLURAL) || /^(?:м[²³]|т)$/.test(unit ?? '');

/** «пришли 10 мешков на объект» may ask for them. That they have come shows a sender, or a shelf of the stock. */
const mayAskForGoods = ({ verb, places }: PlacedMovement, sections: IntentContext['sections']): boolean =>
  /^пришли$/i.test(verb) && !places.source && !findSection(sections, places.target);

const MONEY = russian`^(?:руб(?:л[а-я]{1,2})?|р|₽)\>`;
const SENDS = russian`^отправ`;
const WENT = russian`^уш`;
/** «Приняли заказ 3000», «пришла квитанция 700», but not «пришло 3 заказа» */
const PAPER = russian`^(?:заказ|заявк|квитанци|счет\>)`;
const MORE_GOODS = russian`(?:,| и) \d`;

const IN_UNITS = russian`\d ?${UNIT_WORD}\>`;
/** «прими 3 булки в кассу» */
const isAtAccount = ({ source, target }: SpokenPlaces, context: IntentContext): boolean =>
  [source, target].some(
    (said) =>
      said && !findSection(context.sections, said) && accountIn({ preposition: '', said, isBehindSum: false }, context),
  );

/** «2 лампы, 3 розетки», «5 ламп и розетку»: no item is called so. */
function namesMoreGoods(item: string, assets: readonly Asset[]): boolean {
  const parts = withoutQuoted(item).split(/ и(?: |$)/i);
  const isList = parts.length > 1 && parts.some((one) => findAssets(assets, one).length > 0);
  return isList || says(item, MORE_GOODS) || countsGoods(item, assets);
}

/** «Выдай 25 булочек 5А»: no buns are called so. */
const CLASS = / \d{1,2}[а-я]$/i;

function moveUnknownGoods(text: string, movement: Movement, context: IntentContext): StepOutcome {
  const { type, written, counted, item, places, verb } = movement;
  const quantity = readAmount(written);
  if (namesMoreGoods(item, context.assets)) return askOneByOne(text, context);
  const isBare = counted.trim() === written;
  // People also send photos, and take orders.
  if (!quantity || says(verb, SENDS) || (isBare && says(item, PAPER))) return PASS;
  const isCounted = says(counted, IN_UNITS);
  // «выдай тамаре 2500», «выдай банщику 2500»
  const isSum = type === 'issued' && quantity >= LEAST_SUM && !isCounted;
  // «прими оплату по счёту 5000»
  const names = isBare ? [item, ...text.split(' ')] : [item];
  const isMoney = names.some((name) => says(name, MONEY) || says(name, MONEY_NAME));
  const namesDocument = says(item, BY_DOCUMENT) || (says(text, BY_DOCUMENT) && countsGoods(text, context.assets));
  if (namesDocument && !isMoney) return askOneByOne(text, context);
  // «Пришло 2 лилии» pays no Лилия, and «выдай 2 л Тимуру» names no goods.
  const goesOut = type !== 'received';
  if (goesOut && isCounted && isNameInDative(stripLeadingUnitWord(item))) return PASS;
  if (goesOut && CLASS.test(item) && findAssets(context.assets, item.replace(CLASS, '')).length > 0)
    return askOneByOne(text, context);
  const isPaid = goesOut && isRecipient(item.split(' '), context.people, isSum);
  // «выдай Петру 3000 под отчёт»
  const mayBeMoney = !isWholeName(item) || (places && isAtAccount(places, context));
  const ifMoney = () => `Если это деньги, скажите, например: «${ownOrders(text, context).money[0]}».`;
  if (isMoney || isPaid || (mayBeMoney && !isCounted)) return ask(ifMoney());
  if (!places) return askOneByOne(text, context);
  // «пришло 7 лопат в погреб»
  const shelf = type === 'received' ? findSection(context.sections, places.target) : null;
  // «Спиши аренду 15000»
  const isOpen = quantity >= LEAST_SUM && isBare;
  const section = shelf ?? askForSection(item, context, isOpen ? ` ${ifMoney()}` : '');
  const name = newItemName(item, context);
  const result = cardWithMovement(text, context, {
    name,
    quantity: 0,
    unit: spokenUnit(counted),
    section,
    movement: { event_type: type, quantity_change: quantity },
    places,
  });
  return shelf ? asProposal(result) : result;
}
