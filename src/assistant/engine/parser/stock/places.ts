import { nameStems } from '../../../../core/text/matchNames.ts';
import { allMatches, russian, says } from '../../../../core/text/russianPattern.ts';
import { UNIT_WORD } from '../../../../core/text/unitWords.ts';
import { findAssets, findSection } from '../../../../core/warehouse/findAssets.ts';
import type { Asset, AssetSection } from '../../../../core/warehouse/warehouseTypes.ts';
import type { StockMoveType } from '../../requests/stockMove.ts';
import type { IntentContext } from '../intentTypes.ts';
import { isPlace, isSource } from './isPlace.ts';
import { splitRecipient } from './recipient.ts';
import { separateShelfNames } from './shelfNames.ts';

export interface SpokenPlaces {
  source: string;
  target: string;
  note: string;
  /** A remark behind a shelf was taken for a note. */
  isGuess?: boolean;
}

const STATED_NOTE = russian`[,.]? (?:причина|потому что|с пометкой|с примечанием|из-за) ?[:—-]? ?[«"]?(?<note>.{2,240}?)[»"]?[.!]?$`;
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
  { assets, people, sections }: Pick<IntentContext, 'assets' | 'people' | 'sections'>,
): SpokenPlaces | null {
  const { rest, note } = splitReason(tail, type === 'written_off', sections);
  const told = rest.match(ROUTE)?.groups?.target ? { source: rest, target: '' } : splitRecipient(rest, people);
  const route = told.source.match(ROUTE);
  const { source = '', target = told.target } = route?.groups ?? {};
  if (!route || !isSource(source) || !isPlace(target) || says(note, SECOND_THOUGHT)) return null;
  // «в цех Ларисе»
  const isAlsoTo = !/ кому /i.test(rest) && splitRecipient(target, people).target !== '';
  if (isAlsoTo || countsGoods(`${source} ${target} ${note}`, assets)) return null;
  const [from, to] = [source, target].map((said) => splitRemark(cleanPlaceName(said), sections));
  const remarks = [separateShelfNames(note), from.remark, to.remark].filter(Boolean);
  return {
    source: from.place,
    target: to.place,
    note: remarks.join(', '),
    ...((from.remark || to.remark) && { isGuess: true }),
  };
}

/** «склад клиента» and «цех 2» are other places than «Склад» and «Цех». */
const OF_PLACE = russian`^(?:№ ?)?\d|^[а-яё]{2,20}(?:[аяыи]|[ое]й|ого)$`;

/** «на витрину по старой цене»: the shelf is known, so what follows it is a remark. */
function splitRemark(place: string, sections: readonly AssetSection[]): { place: string; remark: string } {
  const words = findSection(sections, place) ? [] : place.split(' ');
  for (let end = words.length - 1; end > 0; end -= 1) {
    const [name, remark] = [words.slice(0, end).join(' '), words.slice(end).join(' ')];
    const isShelf = sections.some((section) => nameStems(section.name) === nameStems(name));
    if (isShelf && !says(remark, OF_PLACE)) return { place: name, remark };
  }
  return { place, remark: '' };
}

const REASON_WORDS = russian`^(?:сильно |совсем |случайно |уже )?(?:[а-яё]{2,20}л(?:а|о|и|ся|ась|ось|ись)?\>|[а-яё]{1,20}(?:ен|ан)[аоы]?\>|брак|бой|порч|износ|просроч|недостач|потер|краж|усушк|истек|не |котор|он[аио]? )`;

/** «разбились», «брак»: why something is written off. */
export const isReason = (words: string): boolean => says(words, REASON_WORDS);

/** Behind a comma everything is the reason of a write-off; without one it begins where the place ends. */
function splitReason(
  tail: string,
  isWriteOff: boolean,
  sections: readonly AssetSection[],
): { rest: string; note: string } {
  const noted = tail.match(STATED_NOTE) ?? (isWriteOff ? tail.match(REASON) : null);
  if (noted) return { rest: tail.slice(0, noted.index), note: noted.groups?.note.trim() ?? '' };
  const words = isWriteOff ? tail.trim().split(/\s+/) : [];
  const isPlace = ([preposition, ...place]: string[]) =>
    !preposition ||
    (/^(?:со?|из)$/i.test(preposition) && (place.length === 1 || findSection(sections, place.join(' '))));
  const end = words.findIndex((_, at) => isReason(words.slice(at).join(' ')) && isPlace(words.slice(0, at)));
  if (end < 0) return { rest: tail, note: '' };
  return {
    rest: words
      .slice(0, end)
      .map((word) => ` ${word}`)
      .join(''),
    note: words.slice(end).join(' '),
  };
}

const COUNTED_WORD = russian`(?:^| )\d{1,9} (?:${UNIT_WORD} )?(?<word>[а-яёa-z]{3,40})`;

/** «на объект 5» is a place, «на объект 5 молотков» goes on with other goods. */
const countsGoods = (words: string, assets: readonly Asset[]): boolean =>
  allMatches(words, COUNTED_WORD).some(({ groups }) => findAssets(assets, groups?.word ?? '').length > 0);

const cleanPlaceName = (text: string): string =>
  separateShelfNames(text)
    .replace(/[«»"]/g, '')
    .trim()
    .replace(/^склада\s+(?=[^\d\s№])/i, '');

/** A place as the stock calls it, when it is one of its sections. */
export const placeName = (place: string, sections: readonly AssetSection[]): string =>
  findSection(sections, place)?.name ?? separateShelfNames(place);
