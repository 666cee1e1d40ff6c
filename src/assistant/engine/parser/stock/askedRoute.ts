import { nameStems } from '../../../../core/text/matchNames.ts';
import { normalizeNameKey } from '../../../../core/text/normalizeText.ts';
import { russian, says } from '../../../../core/text/russianPattern.ts';
import {
  assetSectionName,
  findRouteGap,
  type RoutedEvent,
  type RouteGap,
} from '../../../../core/warehouse/eventRoute.ts';
import { findSection } from '../../../../core/warehouse/findAssets.ts';
import { amountIn, anyWords } from '../answers.ts';
import { answerOrAsk, type IntentContext, type IntentResult, isReply } from '../intentTypes.ts';
import { isMember } from '../tasks/personName.ts';
import { isPlace, isSource } from './isPlace.ts';
import { placeName, splitRecipient } from './places.ts';
import { joinShelfNames } from './shelfNames.ts';

/** The movement with its places and its reason. What the order leaves out is taken from the answers, or asked for. */
export function withRoute<Event extends RoutedEvent>(event: Event, context: IntentContext): Event | IntentResult {
  const gap = findRouteGap(event);
  if (!gap) return event;
  const completed = answerOrAsk(
    gap.question,
    (words, isExact) => {
      const next = { ...event, ...readMissing(words, event, gap, isExact, context) };
      return findRouteGap(next)?.question === gap.question ? null : next;
    },
    context,
  );
  return isReply(completed) ? completed : withRoute(completed, context);
}

const REASON_WORD = russian`^(?:причина|потому что|так как|из-за того,? что)[:—,-]? ?`;

function readMissing(
  words: string,
  event: RoutedEvent,
  { missing }: RouteGap,
  isExact: boolean,
  context: IntentContext,
): RoutedEvent {
  if (missing.includes('reason')) return { note: anyWords(words.replace(REASON_WORD, ''), isExact) ?? '' };
  const { source = '', target = '' } = readRoute(words, missing, context);
  const isKnown = (place: string) => !place || isKnownPlace(place, context);
  if (isExact && !(isKnown(source) && isKnown(target))) return {};
  const from = source || withoutRecipient(event.source_location ?? '', target);
  const isArrival = event.event_type === 'received';
  const shelf = assetSectionName(
    context.assets.find(({ id }) => id === event.asset_id),
    context.sections,
  );
  return {
    ...(from && { source_location: placeMeant(from, isArrival ? '' : shelf, context) }),
    ...(target && { target_location: placeMeant(target, isArrival ? shelf : '', context) }),
  };
}

const STOCK = 'Склад';

/** «Со склада», where no shelf is called so, means the one that the goods lie on. */
const placeMeant = (said: string, shelf: string, { sections }: IntentContext): string =>
  findSection(sections, said) === null && nameStems(said) === nameStems(STOCK)
    ? shelf || STOCK
    : placeName(said, sections);

/** «со склада Смирновой», and the answer says that it goes to her: the place is only «склад». */
function withoutRecipient(place: string, recipient: string): string {
  const words = place.split(' ');
  const length = recipient.split(' ').length;
  const isSaid = recipient && nameStems(words.slice(-length).join(' ')) === nameStems(recipient);
  return isSaid && words.length > length ? words.slice(0, -length).join(' ') : place;
}

interface SaidRoute {
  source?: string;
  target?: string;
}

const OPENING = russian`^(?:(?:ну|да|давай|бери|возьми|спиши|выдай|прими|отдай|положи|отсюда|там) ){1,3}`;
const ROUTE = russian`^(?:(?:со?|из|от) (?<source>.{2,80}?))?(?:[,;]? ?(?:[—–-] ?)?(?<turn>на|во?|для|кому|к) (?<target>.{2,80}))?$`;
const PAIR = russian`^(?<source>[^,;]{2,60}?)(?:[,;]| [—–-]) ?(?<target>[^,;]{2,60})$`;

/** «со склада на объект», «склад, Петру», «витрина»: as much of a route as the question has asked for. */
function readRoute(words: string, missing: RouteGap['missing'], context: IntentContext): SaidRoute {
  const plain = words
    .replace(/[«»"]/g, '')
    .replace(/[.!…]+$/, '')
    .trim()
    .replace(OPENING, '');
  const said = joinShelfNames(plain, context.sections);
  const { source = '', target = '', turn } = said.match(ROUTE)?.groups ?? {};
  const [wantsSource, wantsTarget] = [missing.includes('source'), missing.includes('target')];
  if (source) {
    const route = target ? { source, target } : splitRecipient(source, context.people);
    return isSource(route.source) && isPlace(route.target) ? route : {};
  }
  if (target) {
    // «откуда?» — «на складе»
    if (!wantsTarget) return turn !== 'для' && findSection(context.sections, target) ? { source: target } : {};
    return isPlace(target) ? { target } : {};
  }
  const pair = wantsSource && wantsTarget ? said.match(PAIR)?.groups : undefined;
  if (pair) return isPlainPlace(pair.source) && isPlainPlace(pair.target) ? pair : {};
  if (!isPlainPlace(said)) return {};
  if (wantsSource && wantsTarget) return isMember(said, context.people) ? { target: said } : { source: said };
  // «откуда?» — «Ларисе» answers another question.
  if (wantsSource) return splitRecipient(said, context.people).target ? {} : { source: said };
  return { target: said };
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
