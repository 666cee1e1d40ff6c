import { allMatches, russian, says } from '../../../../core/text/russianPattern.ts';
import { findAssets, findSection } from '../../../../core/warehouse/findAssets.ts';
import type { Asset, AssetSection } from '../../../../core/warehouse/warehouseTypes.ts';
import type { StockMoveType } from '../../requests/stockMove.ts';
import type { IntentContext } from '../intentTypes.ts';
import { isMember } from '../tasks/personName.ts';
import { isPlace, isSource } from './isPlace.ts';
import { UNIT_WORD } from './units.ts';

export interface SpokenPlaces {
  source: string;
  target: string;
  note: string;
}

const STATED_NOTE = russian`[,.]? (?:причина|потому что|с пометкой|с примечанием) ?[:—-]? ?[«"]?(?<note>.{2,240}?)[»"]?[.!]?$`;
const REASON = russian`,(?!\d) ?(?<note>.{2,240}?)[.!]?$`;
/** «спиши 2 дрели со склада, но сначала проверь» */
const SECOND_THOUGHT = russian`^(?:а|но|да|или|только|сначала)\>`;
const ROUTE = russian`^(?: (?:со?|из|от) (?<source>.{1,120}?))?(?: (?:на|во?|для|кому) (?<target>.{1,120}?))?[.!]{0,3}$`;

/**
 * What follows the goods: « со склада на объект», « со склада, порвались». Null when it says more than places and a
 * note, since that would be lost.
 */
export function readPlaces(
  tail: string,
  type: StockMoveType,
  { assets, people }: Pick<IntentContext, 'assets' | 'people'>,
): SpokenPlaces | null {
  const noted = tail.match(STATED_NOTE) ?? (type === 'written_off' ? tail.match(REASON) : null);
  const route = tail.slice(0, noted?.index).match(ROUTE);
  const { source: from = '', target: to = '' } = route?.groups ?? {};
  const { source, target } = to ? { source: from, target: to } : splitRecipient(from, people);
  const note = noted?.groups?.note.trim() ?? '';
  if (!route || !isSource(source) || !isPlace(target) || says(note, SECOND_THOUGHT)) return null;
  if (countsGoods(`${source} ${target} ${note}`, assets)) return null;
  return { source: cleanPlaceName(source), target: cleanPlaceName(target), note };
}

const TO_WHOM = russian`[ую]$|[бвгдзклмнпрстфхцчшщ]е$`;

/** «склада Рустаму»: the member at the end is whom it goes to. «склада Орловой» may well be hers. */
export function splitRecipient(words: string, people: readonly string[] = []): { source: string; target: string } {
  const said = words.split(/\s+/);
  const first = says(words, TO_WHOM) ? said.findIndex((_, at) => isMember(said.slice(at).join(' '), people)) : -1;
  if (first < 0) return { source: words, target: '' };
  return { source: said.slice(0, first).join(' '), target: said.slice(first).join(' ') };
}

const COUNTED_WORD = russian`(?:^| )\d{1,9} (?:${UNIT_WORD} )?(?<word>[а-яёa-z]{3,40})`;

/** «на объект 5» is a place, «на объект 5 молотков» goes on with other goods. */
const countsGoods = (words: string, assets: readonly Asset[]): boolean =>
  allMatches(words, COUNTED_WORD).some(({ groups }) => findAssets(assets, groups?.word ?? '').length > 0);

const cleanPlaceName = (text: string): string =>
  text
    .replace(/[«»"]/g, '')
    .trim()
    .replace(/^склада\s+(?=[^\d\s№])/i, '');

/** A place as the stock calls it, when it is one of its sections. */
export const placeName = (place: string, sections: readonly AssetSection[]): string =>
  findSection(sections, place)?.name ?? place;
