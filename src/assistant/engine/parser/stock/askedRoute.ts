import { isFirstName } from '../../../../core/people/firstNames.ts';
import { AMOUNT } from '../../../../core/text/amount.ts';
import { ownName } from '../../../../core/text/findNamed.ts';
import { nameStems } from '../../../../core/text/matchNames.ts';
import { normalizeNameKey } from '../../../../core/text/normalizeText.ts';
import { numeralsToDigits } from '../../../../core/text/numerals.ts';
import { russian, says } from '../../../../core/text/russianPattern.ts';
import {
  assetSectionName,
  findRouteGap,
  type RoutedEvent,
  type RouteGap,
} from '../../../../core/warehouse/eventRoute.ts';
import { findMoved, findSection, standsElsewhere } from '../../../../core/warehouse/findAssets.ts';
import { movementWords } from '../../../../core/warehouse/movementWords.ts';
import { isStockItem } from '../../../../core/warehouse/stockItems.ts';
import type { Asset } from '../../../../core/warehouse/warehouseTypes.ts';
import { amountIn, anyWords } from '../answers.ts';
import { type AnswerReader, answerOrAsk, type IntentContext } from '../intentTypes.ts';
import { isOrder } from '../severalOrders.ts';
import { isMember } from '../tasks/personName.ts';
import { chooseCard } from '../whichItem.ts';
import { asSaid, countsGoods, isPlace, isReason, isSource, placeName } from './places.ts';
import { isRecipient, splitRecipient } from './recipient.ts';
import { clausesOf, type Phrase, phrasesOf, wordsOf } from './spokenWords.ts';

/**
 * The movement with its places and its reason. What the order leaves out is taken from the answers, or asked for. A shelf
 * that is named so may mean other goods, which `withGoods` puts in.
 */
export function withRoute<Event extends RoutedEvent>(
  event: Event,
  context: IntentContext,
  withGoods = (answered: Event): Event => answered,
): Event {
  const gap = findRouteGap(event);
  if (!gap) return event;
  const read = readMissing(event, gap, context);
  const completed = answerOrAsk(
    gap.question,
    (words, isExact) => {
      const next = { ...event, ...read(words, isExact) };
      return findRouteGap(next)?.question === gap.question ? null : next;
    },
    context,
  );
  return withRoute(withGoods(completed), context, withGoods);
}

/** «Откуда списать «Масло»?», «из кладовой»: the olive oil that stands there, as if it had been said in one sentence. */
export function cardMeant(card: Asset, event: RoutedEvent, context: IntentContext): Asset {
  const found = findMoved(context.assets.filter(isStockItem), card.name, event, context.sections);
  if (event.event_type === 'received') return chooseCard(found, context);
  return chooseCard(found.includes(card) ? [card] : found, context, event.source_location ?? '');
}

/** Goods of another shelf than the named one, which the user has chosen all the same, leave their own. */
export const fromOwnShelf = <Event extends RoutedEvent>(event: Event, card: Asset, context: IntentContext): Event =>
  event.event_type !== 'received' && standsElsewhere(card, event.source_location, context)
    ? { ...event, source_location: assetSectionName(card, context.sections) }
    : event;

const REASON_WORD = russian`^(?:причина|потому что|так как|из-за того,? что)[:—,-]? ?`;

const readMissing =
  (event: RoutedEvent, { missing }: RouteGap, context: IntentContext): AnswerReader<RoutedEvent> =>
  (words, isExact) => {
    // «удали последнюю операцию» is none
    if (missing.includes('reason') && isOrder(words)) return {};
    if (missing.includes('reason')) return { note: anyWords(words.replace(REASON_WORD, ''), isExact) ?? '' };
    // «сарай, порвались», «порвались, сарай»
    const clauses = event.event_type === 'written_off' ? words.split(/, ?/) : [];
    const reasons = clauses.filter((clause) => isReason(clause) && !findSection(context.sections, clause));
    const places = clauses.filter((clause) => !reasons.includes(clause));
    // «намокла» is no shelf.
    if (reasons.length > 0 && places.length === 0) return {};
    const note = places.length === 1 ? reasons.join(', ') : '';
    const { source = '', target = '' } = readRoute(note ? places[0] : words, missing, context);
    const isKnown = (place: string) => !place || isKnownPlace(place, context);
    const isArrival = event.event_type === 'received';
    const shelfSaid = isArrival ? target : source;
    if (!(isKnown(source) && isKnown(target)) && (isExact || says(shelfSaid, SUM))) return {};
    const from = source || withoutRecipient(event.source_location ?? '', target);
    const shelf = assetSectionName(
      context.assets.find(({ id }) => id === event.asset_id),
      context.sections,
    );
    return {
      ...(note && { note }),
      ...(from && { source_location: placeMeant(from, isArrival ? '' : shelf, context) }),
      ...(target && { target_location: placeMeant(target, isArrival ? shelf : '', context) }),
    };
  };

/** «чаевые 300» is money, while «Ленина 105» may be where goods go. */
const SUM = russian`\<\d ?\d{2}`;

const STOCK = 'Склад';
const isStock = (said: string): boolean => nameStems(said) === nameStems(STOCK);

/** «Со склада», where no shelf is called so, means the one that the goods lie on. */
const placeMeant = (said: string, shelf: string, { sections }: IntentContext): string =>
  findSection(sections, said) === null && isStock(said) ? shelf || STOCK : placeName(said, sections);

/** «со склада Смирновой», and the answer says that it goes to her: the place is only «склад». */
function withoutRecipient(place: string, recipient: string): string {
  const words = place.split(' ');
  const length = recipient.split(' ').length;
  const isSaid = recipient && nameStems(words.slice(-length).join(' ')) === nameStems(recipient);
  return isSaid && words.length > length ? words.slice(0, -length).join(' ') : place;
}

type Slot = 'source' | 'target';
type SaidRoute = Partial<Record<Slot, string>>;

const OPENING = russian`^(?:(?:ну|да|давай|бери|возьми|${movementWords(['order'])}|отдай|положи|отсюда|там) ){1,3}`;
/** «детские» tells which ones are meant, and no place. */
const ONLY_WHICH = russian`^[а-яё]{2,20}(?:[ыи]х|ые|[гкхжчшщ]ие)$`;

/** What a part of an answer can be, the likeliest first: a shelf is where goods leave from, a person to whom they go. */
function slotsOf(
  { role, words }: Phrase,
  isShelf: boolean,
  isAlone: boolean,
  people: IntentContext['people'],
): readonly Slot[] {
  if (role === 'from') return ['source'];
  // «откуда?» — «на складе»
  if (role === 'to') return isShelf ? ['target', 'source'] : ['target'];
  if (isShelf) return ['source', 'target'];
  if (says(words.join(' '), ONLY_WHICH)) return [];
  if (words.some(isFirstName) || isRecipient(words, people)) return ['target'];
  return isAlone || isRecipient(words, people, true) ? ['target', 'source'] : ['source', 'target'];
}

/** «со склада на объект», «Петру, склад», «витрина»: as much of a route as the question has asked for, in any order. */
function readRoute(said: string, missing: RouteGap['missing'], context: IntentContext): SaidRoute {
  const { assets, people, sections } = context;
  const parts = clausesOf(wordsOf(said.replace(OPENING, ''), sections))
    .flatMap(phrasesOf)
    .flatMap((phrase) => (isRecipient(phrase.words, people) ? phrase : splitRecipient(phrase, people)))
    .map((phrase, _, { length }) => {
      const place = asSaid(phrase.words);
      const isShelf = findSection(sections, place) !== null || isStock(place);
      return {
        ...phrase,
        place,
        isShelf,
        slots: slotsOf(phrase, isShelf, length === 1 && sections.length > 0, people),
      };
    });
  const route: SaidRoute = {};
  // What can only be one of them goes first, and a shelf before what nobody knows.
  for (const { role, place, slots, isShelf, words } of parts.toSorted(
    (one, other) => one.slots.length - other.slots.length || Number(other.isShelf) - Number(one.isShelf),
  )) {
    // «в бочки от Нептуна» says more than «куда?» has asked for.
    const slot = slots.find((wish) => (missing.includes(wish) || role === 'from') && !route[wish]);
    const isFit = role === 'from' ? isSource : role === 'to' ? isPlace : isPlainPlace;
    const isKnown = isShelf || isRecipient(words, people) || isKnownPlace(place, context);
    if (!slot || !isFit(place) || (role === 'plain' && !isKnown && namesGoods(place, assets))) return {};
    route[slot] = place.replace(/[«»"]/g, '');
  }
  return route;
}

const COUNT = russian`(?:^| )${AMOUNT}(?= |$)`;

/** «фонари», «2 замка», «минус 2 замка»: other goods, and no place. */
function namesGoods(said: string, assets: readonly Asset[]): boolean {
  const stems = nameStems(numeralsToDigits(said).replace(COUNT, ' '));
  const isCalled = ({ name }: Asset) => `${nameStems(ownName(name))} `.startsWith(`${stems} `);
  return countsGoods(said, assets) || (stems !== '' && assets.some((item) => isStockItem(item) && isCalled(item)));
}

/** A place without its preposition: «цех», «Лесная 5», «Петру». Whoever only talks says more, or other words. */
const NO_PLACE = russian`\<(?:уже|сам[аи]?|не|ни|знаю|все|это|этот|там|тут|здесь|туда|сюда|он[аи]?|я|мы|ты|вы|мне|нам|как|так|что|чего|кто|пока|потом|обычно|хз|любой|любое|любая|неважно|какой|какая|привет|спасибо|ладно|хорошо|ок|угу|ага|да|нет|[а-яё]{2,20}л(?:ся|ась|ось|ись)|[а-яё]{5,20}ли)\>`;
const isPlainPlace = (said: string): boolean =>
  said.length >= 2 &&
  said.split(/\s+/).length <= 4 &&
  !said.includes('?') &&
  isPlace(said) &&
  !says(said, NO_PLACE) &&
  !amountIn(said);

function isKnownPlace(place: string, { sections, people, events }: IntentContext): boolean {
  const key = normalizeNameKey(place);
  return (
    findSection(sections, place) !== null ||
    isMember(place, people) ||
    events.some((event) =>
      [event.source_location, event.target_location].some((known) => normalizeNameKey(known) === key),
    )
  );
}
