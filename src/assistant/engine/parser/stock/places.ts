import { russian } from '../../../../core/text/russianPattern.ts';
import { assetSectionName } from '../../../../core/warehouse/eventRoute.ts';
import { findSection } from '../../../../core/warehouse/findAssets.ts';
import type { Asset } from '../../../../core/warehouse/warehouseTypes.ts';
import { STOCK_PLACE, type StockMoveType, spokenPlace } from '../../requests/stockMove.ts';
import type { IntentContext } from '../intentTypes.ts';
import { isReceiver, splitTail } from './spokenTail.ts';

export const cleanPlaceName = (text: string): string =>
  spokenPlace(
    text
      .replace(/[«»"]/g, '')
      .trim()
      .replace(/^склада\s+(?=\S)/i, ''),
  );

/** A place by the name of the section it means, else as the user said it. «Со склада» means the item's own shelf. */
export function placeName(place: string, card: Asset, { sections }: Pick<IntentContext, 'sections'>): string {
  const section = findSection(sections, place)?.name;
  return section ?? ((place === STOCK_PLACE && assetSectionName(card, sections)) || place);
}

const place = (group: string): string => `[«"]?(?<${group}>[^»"]{1,120}?)[»"]?`;
const FULL_ROUTE = russian`\<(?:со?|из) ${place('source')} (?<how>на|во?|для|кому) ${place('target')} ?[.!?]{0,5}$`;
const SOURCE_ONLY = russian`\<(?:со?|из) (?<source>[^,.!?]{1,80}?)(?:(?:,(?!\d)| [—–-]) ?(?<reason>.{2,240}))?[.!?]{0,5}$`;
const GIVER = russian`\<от ${place('source')}(?= (?:на|во?) |[,.!?]|$)`;
const TARGET_ONLY = russian` (?<how>на|во?|для|кому) ${place('target')}(?:(?:,(?!\d)| [—–-]) ?(?<reason>.{2,240}))?[.!?]{0,5}$`;
const REASON_ONLY = russian`(?:,(?! ?\d)| [—–-]) ?(?<reason>[^,]{3,240}?)[.!?]{0,5}$`;
const STATED_REASON = russian`(?:причина|потому что) ?[:—-]? ?(?<reason>.{2,240})$`;

/** «со склада Анне Орловой»: a name of two words is no half of the place. */
export const isPlace = (words: string): boolean => !isReceiver(words.split(/\s+/).slice(1).pop() ?? '');

interface SpokenPlaces {
  source: string;
  target: string;
  note: string;
}

/**
 * Where the goods come from and go to, and why they are written off, as far as the text says so. The receiver is the one
 * that was named beside the goods.
 */
export function readPlaces(text: string, type: StockMoveType, receiver: string): SpokenPlaces {
  const stated = text.match(STATED_REASON);
  const order = stated ? text.slice(0, stated.index).replace(/[,.\s]{1,9}$/, '') : text;
  const isWriteOff = type === 'written_off';

  const route = order.match(FULL_ROUTE);
  const origin = route ?? order.match(SOURCE_ONLY) ?? (type === 'received' ? order.match(GIVER) : null);
  const said = origin?.groups?.source ?? '';
  const source = splitTail(said, type === 'received' ? () => false : isPlace);
  const goal = route ?? (origin && type !== 'received' ? order.slice(0, origin.index) : order).match(TARGET_ONLY);
  const reason =
    stated?.groups?.reason ??
    (isWriteOff ? (origin?.groups?.reason ?? goal?.groups?.reason ?? order.match(REASON_ONLY)?.groups?.reason) : '');
  const goalName = cleanPlaceName(goal?.groups?.target ?? '');
  const purpose = isWriteOff && goal?.groups ? `${goal.groups.how} ${goalName}` : '';
  const person = receiver || source.receiver;
  return {
    source: cleanPlaceName(source.head),
    target: person && goalName ? `${person} ${goal?.groups?.how} ${goalName}` : person || goalName,
    note: (reason || source.remark || purpose).trim(),
  };
}
