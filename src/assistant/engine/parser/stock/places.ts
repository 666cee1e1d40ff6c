import { russian } from '../../../../core/text/russianPattern.ts';
import { assetSectionName } from '../../../../core/warehouse/eventRoute.ts';
import { findSection } from '../../../../core/warehouse/findAssets.ts';
import type { Asset } from '../../../../core/warehouse/warehouseTypes.ts';
import { STOCK_PLACE, type StockMoveType, spokenPlace } from '../../requests/stockMove.ts';
import type { IntentContext } from '../intentTypes.ts';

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
const REASON_ONLY = russian`(?:,(?!\d)| [—–-]) ?(?<reason>[^,]{3,240}?)[.!?]{0,5}$`;
const STATED_REASON = russian`(?:причина|потому что) ?[:—-]? ?(?<reason>.{2,240})$`;

const CAPITALIZED = /^[А-ЯЁ][а-яё]+(?:\s[А-ЯЁ][а-яё]+)?$/;
/** Dictated names have no capitals: «иванову», «бригаде», «анне орловой». Adjectives end otherwise: «белую», «красные». */
const DATIVE = /^[а-яё]+(?:[^аеиоуыюя]у|[^аеиоуыя]ю|[^аеиоуыя]е)(?:\s[а-яё]+(?:[^аеиоуыюя]у|ой))?$/i;

/** Whether words behind an item or a place tell who gets the goods. */
export const isReceiver = (words: string): boolean => CAPITALIZED.test(words) || DATIVE.test(words);

/** «склада иванову» → «склада» and «иванову» */
export function splitReceiver(source: string): { place: string; receiver: string } {
  const words = source.trim().split(/\s+/);
  const length = [2, 1].find((count) => words.length > count && isReceiver(words.slice(-count).join(' '))) ?? 0;
  return {
    place: words.slice(0, words.length - length).join(' '),
    receiver: words.slice(words.length - length).join(' '),
  };
}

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
  const source = type === 'received' ? { place: said, receiver: '' } : splitReceiver(said);
  const goal = route ?? (origin && type !== 'received' ? order.slice(0, origin.index) : order).match(TARGET_ONLY);
  const reason =
    stated?.groups?.reason ??
    (isWriteOff ? (origin?.groups?.reason ?? goal?.groups?.reason ?? order.match(REASON_ONLY)?.groups?.reason) : '');
  const goalName = cleanPlaceName(goal?.groups?.target ?? '');
  const purpose = isWriteOff && goal?.groups ? `${goal.groups.how} ${goalName}` : '';
  const person = receiver || source.receiver;
  return {
    source: cleanPlaceName(source.place),
    target: person && goalName ? `${person} ${goal?.groups?.how} ${goalName}` : person || goalName,
    note: (reason || purpose).trim(),
  };
}
