import { russian } from '../../../../core/text/russianPattern.ts';
import type { StockMoveType } from '../../requests/stockMove.ts';

export const cleanPlaceName = (text: string): string =>
  text
    .replace(/[«»"]/g, '')
    .replace(/^\s*склада\s+(?=\S)/i, '')
    .trim();

const place = (group: string): string => `[«"]?(?<${group}>[^»"]{1,120}?)[»"]?`;
const FULL_ROUTE = russian`\<(?:со?|из) ${place('source')} (?<how>на|во?|для|кому) ${place('target')} ?[.!?]{0,5}$`;
const SOURCE_ONLY = russian`\<(?:со?|из) (?<source>[^,.!?]{1,80}?)(?:(?:,(?!\d)| [—–-]) ?(?<reason>.{2,240}))?[.!?]{0,5}$`;
const GIVER = russian`\<от ${place('source')}(?= (?:на|во?) |[,.!?]|$)`;
const TARGET_ONLY = russian` (?<how>на|во?|для|кому) ${place('target')}(?:(?:,(?!\d)| [—–-]) ?(?<reason>.{2,240}))?[.!?]{0,5}$`;
const REASON_ONLY = russian`(?:,(?!\d)| [—–-]) ?(?<reason>[^,]{3,240}?)[.!?]{0,5}$`;
const STATED_REASON = russian`(?:причина|потому что) ?[:—-]? ?(?<reason>.{2,240})$`;

/** «со склада Петрову»: the dative tells who gets the goods. */
const RECEIVER_BEHIND_PLACE = /^(.{2,}?)\s+([А-ЯЁ][а-яё]*[уюе](?:\s[А-ЯЁ][а-яё]+)?)$/;

interface SpokenPlaces {
  source: string;
  target: string;
  note: string;
}

/** Where the goods come from and go to, and why they are written off, as far as the text says so. */
export function readPlaces(text: string, type: StockMoveType): SpokenPlaces {
  const stated = text.match(STATED_REASON);
  const order = stated ? text.slice(0, stated.index).replace(/[,.\s]{1,9}$/, '') : text;
  const isWriteOff = type === 'written_off';

  const route = order.match(FULL_ROUTE);
  const origin = route ?? order.match(SOURCE_ONLY) ?? (type === 'received' ? order.match(GIVER) : null);
  const beforeOrigin = origin && !route && type !== 'received' ? order.slice(0, origin.index) : order;
  const [, place, receiver] = origin?.groups?.source.match(RECEIVER_BEHIND_PLACE) ?? [];
  const goal = route ?? beforeOrigin.match(TARGET_ONLY);
  const reason =
    stated?.groups?.reason ??
    (isWriteOff ? (origin?.groups?.reason ?? goal?.groups?.reason ?? order.match(REASON_ONLY)?.groups?.reason) : '');
  const purpose = isWriteOff && goal?.groups ? `${goal.groups.how} ${goal.groups.target.trim()}` : '';
  return {
    source: cleanPlaceName(place ?? origin?.groups?.source ?? ''),
    target: cleanPlaceName(goal?.groups?.target ?? receiver ?? ''),
    note: (reason || purpose).trim(),
  };
}
