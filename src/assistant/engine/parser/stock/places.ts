import { nameStems } from '../../../../core/text/matchNames.ts';
import { normalizeText } from '../../../../core/text/normalizeText.ts';
import { allMatches, russian, says } from '../../../../core/text/russianPattern.ts';
import { UNIT_WORD } from '../../../../core/text/unitWords.ts';
import { ANY_MONTH } from '../../../../core/time/monthNames.ts';
import { WEEKDAY } from '../../../../core/time/weekdayNames.ts';
import { findAssets, findSection } from '../../../../core/warehouse/findAssets.ts';
import type { StockMoveType } from '../../../../core/warehouse/movementTable.ts';
import type { Asset, AssetSection } from '../../../../core/warehouse/warehouseTypes.ts';
import { DATIVE } from '../../../../reports/requests/requestWords.ts';
import type { IntentContext } from '../intentTypes.ts';
import { PRICE, unquoted, withoutQuoted } from '../namePattern.ts';
import { isRecipient, splitRecipient } from './recipient.ts';
import { clausesOf, type Phrase, phrasesOf } from './spokenWords.ts';

export interface SpokenPlaces {
  source: string;
  target: string;
  note: string;
  /** A remark behind a shelf was taken for a note. */
  isGuess?: boolean;
}

export type Known = Pick<IntentContext, 'assets' | 'people' | 'sections'>;

const STATED_NOTE = russian`^(?:причина|потому что|с пометкой|с примечанием|из-за) ?[:—-]? ?(?<note>.{2,240}?)[.!]?$`;

/** What is said of goods and places, and why. Behind a comma a write-off tells its reason, or the shelf. */
export function splitNote(
  words: readonly string[],
  isWriteOff: boolean,
  sections: readonly AssetSection[],
): { phrases: Phrase[]; note: string } {
  const stated = words.map((_, at) => words.slice(at).join(' ').match(STATED_NOTE)?.groups?.note);
  const end = [stated.findIndex(Boolean), words.length].find((at) => at >= 0);
  const clauses = clausesOf(words.slice(0, end));
  const isShelf = (clause: string[]) =>
    phrasesOf(clause).every((phrase) => findSection(sections, asSaid(phrase.words)));
  // «со склада: 2 лампы, разбились»
  const isOnlyPlace = (clause: string[]) => clause.length === 2 && phrasesOf(clause)[0].role === 'from';
  const goodsAt = clauses.findIndex((clause) => !isOnlyPlace(clause));
  const reasons = isWriteOff
    ? clauses.slice(goodsAt + 1).filter((clause) => !isShelf(clause) && !/^\d/.test(clause[0]))
    : [];
  const note = [...reasons.map((clause) => clause.join(' ')), unquoted(stated.find(Boolean) ?? '')];
  return {
    phrases: clauses.filter((clause) => !reasons.includes(clause)).flatMap(phrasesOf),
    note: note.filter(Boolean).join(', '),
  };
}

/** «спиши 2 дрели со склада, но сначала проверь» */
const SECOND_THOUGHT = russian`^(?:а|но|да|или|только|сначала)\>`;

/** Where goods come from and go to. Null when the phrases say more than places and people, since that would be lost. */
export function readPlaces(
  phrases: readonly Phrase[],
  note: string,
  type: StockMoveType,
  { assets, people, sections }: Known,
): SpokenPlaces | null {
  const isShelf = (said: string) => findSection(sections, said) !== null;
  const split = (phrase: Phrase) => splitRecipient(phrase, people, phrase.role === 'from' ? isShelf : undefined);
  const parts = phrases
    .flatMap((phrase) => (['from', 'to'].includes(phrase.role) ? split(phrase) : phrase))
    .map((phrase) => ({ ...phrase, role: roleOfShelf(phrase, type, sections) ?? phrase.role }));
  const isClear = parts.every(
    ({ role, words }) =>
      words.length > 0 &&
      (role !== 'plain' || isRecipient(words, people)) &&
      (role === 'from' ? isSource : isPlace)(asSaid(words)),
  );
  const [sources, targets] = [true, false].map((leaves) =>
    parts.filter(({ role }) => (role === 'from') === leaves).map(({ words }) => asSaid(words)),
  );
  if (!isClear || sources.length > 1 || targets.length > 1 || says(note, SECOND_THOUGHT)) return null;
  if ([...sources, ...targets, note].some((words) => countsGoods(words, assets))) return null;
  const [from, to] = [sources, targets].map(([said = '']) => splitRemark(cleanPlaceName(said), sections));
  const remarks = [note, from.remark, to.remark].filter(Boolean);
  return {
    source: from.place,
    target: to.place,
    note: remarks.join(', '),
    ...((from.remark || to.remark) && { isGuess: true }),
  };
}

/** «спиши на складе 2 лампы», «выдай Петру 2 лампы, склад»: a shelf is where goods leave from, or come to. */
function roleOfShelf({ role, words }: Phrase, type: StockMoveType, sections: readonly AssetSection[]) {
  const said = asSaid(words);
  const shelf = role === 'from' || role === 'whom' ? null : findSection(sections, said);
  if (!shelf) return null;
  // «На полку Ткани в рулонах»: it is called so in every case.
  const isAsCalled = normalizeText(said.replace(/[«»]/g, '')).endsWith(normalizeText(shelf.name));
  const isThere = role === 'plain' || (says(said, WHERE) && !isAsCalled);
  return type !== 'received' && isThere ? 'from' : 'to';
}
const WHERE = russian`(?:[бвгдзклмнпрстфхцчшщ]е|[ая]х|^[а-яё]{3,20}[ое]й)»?$`;

/** A name holds together here, too: «Зал выдачи» issues nothing. */
export const asSaid = (words: readonly string[]): string =>
  words.map((word) => (/^[^«"“].*\s/.test(word) ? `«${word}»` : word)).join(' ');

/** «склад клиента» and «цех 2» are other places than «Склад» and «Цех», but «на склад 3600» tells the price. */
const OF_PLACE = russian`^(?:№ ?)?\d{1,3}(?!\d)|^[а-яё]{2,20}(?:[аяыи]|[ое]й|ого)$`;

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

const COUNTED_WORD = russian`(?:^| )\d{1,9} (?:${UNIT_WORD} )?(?<word>[а-яёa-z]{3,40})`;

/** «на объект 5» is a place, «на объект 5 молотков» goes on with other goods. */
export const countsGoods = (words: string, assets: readonly Asset[]): boolean =>
  allMatches(words, COUNTED_WORD).some(({ groups }) => findAssets(assets, groups?.word ?? '').length > 0);

const cleanPlaceName = (text: string): string =>
  text
    .replace(/[«»"]/g, '')
    .trim()
    .replace(/^склада\s+(?=[^\d\s№])/i, '');

/** A place as the stock calls it, when it is one of its sections. */
export const placeName = (place: string, sections: readonly AssetSection[]): string =>
  findSection(sections, place)?.name ?? place;

/** «на склад по акту 15», «5 ламп по накладной 7»: neither a place nor an item is called so. */
export const BY_DOCUMENT = russian` (?:по|под) (?:акт|заявк|заказ|договор|счет|списк|расписк|реализац|накладн)`;

/**
 * People go on talking behind «со склада» and «на объект». Stored as the name of a place, it would stand in every report.
 */
const MORE_THAN_PLACE = [
  // «на объект, остальное завтра»; «на Лесную, 5» is an address
  russian`,(?! ?\d{1,4}$)|[;:!\n]|\S{4}\.\s|\s[—–-]\s`,
  russian` (?:и|а(?= )|но|да|или|либо|кому|плюс|кроме|как|вместо|чтобы|пока|всего|каждому|спасибо|отмени|зря|под вопросом)\>`,
  // «на 2 часа», «на 3 мешка», «в хорошем состоянии»
  russian`\d ?(?:${UNIT_WORD}|час|размер)|состоянии`,
  // «на объект к вечеру», «на объект в пятницу», «на 15 марта»
  russian`\<(?:день|дн[еяи]й?|недел[юие]|месяц[аев]{0,2}|год[ау]?|время|выходны[ехм]|сегодня|сейчас|вчера|${ANY_MONTH})\>|\<${WEEKDAY}`,
  russian`\<(?:утром|днем|вечером|ночью|утра|вечера|утру|вечеру|обед[ау])\>|\d:\d`,
  // «на объект забыли», «на витрину новые». Letter case counts: «на объект Жигули» is a name.
  /\s[а-яё]{2,20}(?:[аеиыя]л[аио]?|ш(?:[её]л|л[аио])|ть|ся|сь|[ае]н[аоы]|[жчт]но|[ую]т|[ыи]е)(?:\s|$)/,
  // «на склад от Лесторга», «на Лесной в бокс»: another place
  russian` (?:от|со?|из) |^(?:\d{1,9}|[а-яё]{2,30}(?:ой|[ая]х)) (?:на|в) `,
  PRICE,
  BY_DOCUMENT,
];

export const isPlace = (words: string): boolean =>
  !MORE_THAN_PLACE.some((pattern) => says(withoutQuoted(words), pattern));

/** Where something comes from stands in the genitive. */
const NO_SOURCE = [
  // «выдай 2 из 5», «выдай одну из двух»
  russian`^(?:\d{1,9}|двух|трех|четырех|пяти|десяти)$`,
  // «10 ламп на склад, из них 3 разбиты»
  russian`^(?:них|которых) `,
  // «со склада Петру»
  russian` ${DATIVE}$`,
  // «с зарядкой», «с новым кейсом»
  russian`(?:ами|ями|ом|ем|[^с]кой|цей|ией|собой|ью|[ыи]м)(?: |$)`,
];

export const isSource = (words: string): boolean =>
  isPlace(words) && !NO_SOURCE.some((pattern) => says(withoutQuoted(words), pattern));
