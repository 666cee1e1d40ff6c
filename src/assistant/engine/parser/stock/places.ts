import { allMatches, russian, says } from '../../../../core/text/russianPattern.ts';
import { findAssets, findSection } from '../../../../core/warehouse/findAssets.ts';
import type { Asset, AssetSection } from '../../../../core/warehouse/warehouseTypes.ts';
import { MONTHS } from '../../../../reports/requests/requestWords.ts';
import type { StockMoveType } from '../../requests/stockMove.ts';
import { UNIT_WORD } from './units.ts';

export const cleanPlaceName = (text: string): string =>
  text
    .replace(/[«»"]/g, '')
    .trim()
    .replace(/^склада\s+(?=[^\d\s№])/i, '');

/** A place as the stock calls it, when it is one of its sections. */
export const placeName = (place: string, sections: readonly AssetSection[]): string =>
  findSection(sections, place)?.name ?? place;

export interface SpokenPlaces {
  source: string;
  target: string;
  note: string;
}

const STATED_NOTE = russian`[,.]? (?:причина|потому что|с пометкой|с примечанием) ?[:—-]? ?[«"]?(?<note>.{2,240}?)[»"]?[.!]?$`;
const REASON = russian`,(?!\d) ?(?<note>.{2,240}?)[.!]?$`;
const SECOND_THOUGHT = russian`^(?:а|но|да|или|только|сначала)\>`;
const ROUTE = russian`^(?: (?:со?|из|от) (?<source>.{1,120}?))?(?: (?:на|во?|для|кому) (?<target>.{1,120}?))?[.!]{0,3}$`;

/**
 * What follows the goods: « со склада на объект», « со склада, порвались». Null when it says more than places and a
 * note, since that would be lost or stored as the name of a place.
 */
export function readPlaces(tail: string, type: StockMoveType, assets: readonly Asset[]): SpokenPlaces | null {
  const noted = tail.match(STATED_NOTE) ?? (type === 'written_off' ? tail.match(REASON) : null);
  const route = tail.slice(0, noted?.index).match(ROUTE);
  const { source = '', target = '' } = route?.groups ?? {};
  const note = noted?.groups?.note.trim() ?? '';
  const saysMore =
    [source, target].some((place) => !isPlace(place)) ||
    says(source.replace(QUOTED, '«»'), NO_SOURCE) ||
    countsGoods(`${source} ${target} ${note}`, assets);
  return route && !saysMore && !says(note, SECOND_THOUGHT) && !/^\d+$/.test(source)
    ? { source: cleanPlaceName(source), target: cleanPlaceName(target), note }
    : null;
}

const QUOTED = /[«"][^»"]*[»"]/g;
const FURTHER_CLAUSE = russian`,(?! ?\d{1,4}$)|[;:!\n]|\S{4}\.\s|\s[—–-]\s| (?:и|а(?= )|но|да|или|либо|плюс|кроме|как|вместо|чтобы|пока|спасибо|отмени|зря|всего|каждому|под вопросом|из \d{1,9})\>`;
const MEASURE = russian`\d ?(?:${UNIT_WORD}|руб|₽|час|размер)|состоянии`;
const TIME = russian`\<(?:день|дн[еяи]й?|недел[юие]|месяц[аев]{0,2}|год[ау]?|время|утром|днем|вечером|ночью|сегодня|сейчас|вчера|утра|вечера|утру|вечеру|обед[ау]?|выходны[ехм]|(?:понедельник|вторник|сред|четверг|пятниц|суббот|воскресень)[а-яё]{0,2}|${MONTHS}[аяь]?)\>|\d:\d`;
/** «на объект забыли», «на объект согласована». Letter case counts: «на объект Жигули» is a name. */
const VERB_BEHIND = /\s[а-яё]{2,20}(?:[аеиыя]л[аио]?|ть|ся|сь|[ае]н[аоы]|[жчт]но|[ую]т)(?:\s|$)/;

/** «на склад от Лесторга», «со склада на Лесной в бокс»: another place. */
const FURTHER_PLACE = russian` (?:от|со?|из) |^(?:\d{1,9}|[а-яё]{2,30}(?:ой|[ая]х)) (?:на|в) `;
/** «на склад за 8000», «на продажу по 300», «на склад по акту»: a price or a paper. */
const TERMS = russian` (?:за|по) \d|сумм[ау] \d| (?:по|под) (?:акт|заявк|заказ|договор|счет|списк|расписк|реализац|накладн)`;
/** «со склада Петру», «с зарядкой», «со склада по акту»: only the genitive says where something comes from. */
const NO_SOURCE = russian` (?:[а-яё]{2,30}(?:[ую]|[бвгдзклмнпрстфхцчшщ]е)|по .{2,80})$|^(?:двух|трех|четырех|пяти|десяти)$|(?:ами|ями|ом|ем|[^с]кой|цей|ией|собой|ью|[ыи]м)(?: |$)`;

function isPlace(words: string): boolean {
  const unquoted = words.replace(QUOTED, '«»');
  return ![FURTHER_CLAUSE, MEASURE, TIME, VERB_BEHIND, FURTHER_PLACE, TERMS].some((sign) => says(unquoted, sign));
}

const COUNTED_WORD = russian`(?:^| )\d{1,9} (?:${UNIT_WORD} )?(?<word>[а-яёa-z]{3,40})`;

/** «на объект 5» is a place, «на объект 5 молотков» goes on with other goods. */
const countsGoods = (words: string, assets: readonly Asset[]): boolean =>
  allMatches(words, COUNTED_WORD).some(({ groups }) => findAssets(assets, groups?.word ?? '').length > 0);
