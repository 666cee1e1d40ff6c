import { readTaskResourceLines } from '../../../../core/tasks/description/resourceLines.ts';
import { namesStock, type ResourceLine } from '../../../../core/tasks/materials/resourceLine.ts';
import { russian } from '../../../../core/text/russianPattern.ts';
import { findMoved } from '../../../../core/warehouse/findAssets.ts';
import { isStockItem } from '../../../../core/warehouse/stockItems.ts';
import type { Asset } from '../../../../core/warehouse/warehouseTypes.ts';
import { answerOrAsk, type IntentContext } from '../intentTypes.ts';
import { cardMeant, fromOwnShelf, withRoute } from '../stock/askedRoute.ts';
import { amountOf, spokenWord } from '../stock/units.ts';
import { chooseCard } from '../whichItem.ts';
import { readListedMaterials, SPOKEN_ROUTE } from './listedMaterials.ts';
import { whichCardQuestion, whichOf } from './whichCard.ts';
import { withoutTimes } from './withoutDeadline.ts';

/**
 * The stock that a task needs, as its order lists it or its title names it: «подготовить 5 ламп со склада на объект».
 * A name that fits several cards, or a missing place, is asked about before there is a task.
 */
export function taskMaterials(order: string, title: string, context: IntentContext): ResourceLine[] {
  const { assets, sections } = context;
  const listed = readListedMaterials(order).lines;
  const named = readTaskResourceLines(withoutTimes(title).replace(SPOKEN_ROUTE, ''), '');
  // «Подготовить 3 договора» names no stock.
  const lines = listed.length > 0 || !named.some((line) => namesStock(line, assets)) ? listed : named;
  const goods = assets.filter(isStockItem);
  const told = withoutTimes(order);
  return lines.map((found) => {
    const line = withRouteTold(found, told);
    // «Со склада» may be from any shelf, also where one is called so.
    const hits = findMoved(goods, line.assetName, /^склад/i.test(line.source) ? {} : line, sections);
    if (hits.length === 0) return withPlaces(line, undefined, context);
    const question = whichCardQuestion(hits, line.assetName, sections);
    const card =
      hits.length > 1
        ? answerOrAsk(question, whichOf(hits, sections), context)
        : chooseCard(hits, context, line.op === 'received' ? '' : line.source);
    return withPlaces(line, card, context);
  });
}

/** The line in the card's own unit: «3 канистры бензина» are not 3 litres. */
function boundTo(card: Asset, line: ResourceLine, context: IntentContext): ResourceLine {
  const qty = amountOf(card, context, String(line.qty), spokenWord(`${line.qty} ${line.assetName}`, card));
  return { ...line, qty, assetId: card.id, assetName: card.name };
}

/** «Со склада на объект, срочно» */
const HOW_URGENT = russian`, ?(?:срочн|важн|приоритет)[^,]{0,40}$`;
/** Only a name in capitals is a recipient: «для Семёнова», not «для ремонта». */
const RECIPIENT = /(?:кому|для)\s{1,9}([А-ЯЁA-Z][^,.!?]{1,60})(?:[,.!?]|$)/;

/** The line with the places that the message names. */
function withRouteTold(line: ResourceLine, told: string): ResourceLine {
  const { source = '', target = '' } = told.match(SPOKEN_ROUTE)?.groups ?? {};
  return {
    ...line,
    source: line.source || source.trim(),
    target: line.target || target.replace(HOW_URGENT, '').trim() || (told.match(RECIPIENT)?.[1].trim() ?? ''),
  };
}

/** The line with all the places that it needs, or the question for them. */
function withPlaces(told: ResourceLine, card: Asset | undefined, context: IntentContext): ResourceLine {
  const line = card ? boundTo(card, told, context) : told;
  const said = {
    line,
    event_type: line.op,
    asset_name: line.assetName,
    source_location: line.source,
    target_location: line.target,
    note: line.reason,
  };
  const event = withRoute(card ? fromOwnShelf(said, card, context) : said, context, (answered) => {
    if (!card) return answered;
    const meant = cardMeant(card, answered, context);
    const next = fromOwnShelf(answered, meant, context);
    return meant === card ? next : { ...next, asset_name: meant.name, line: boundTo(meant, told, context) };
  });
  return { ...event.line, source: event.source_location, target: event.target_location, reason: event.note };
}
