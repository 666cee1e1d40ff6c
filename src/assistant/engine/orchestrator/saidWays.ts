import { ACCOUNT_WORD, accountsNamed } from '../../../core/money/ledger.ts';
import { wordStem } from '../../../core/text/matchNames.ts';
import { normalizeForMatch } from '../../../core/text/normalizeText.ts';
import { allMatches, replaceAllMatches, russian, says } from '../../../core/text/russianPattern.ts';
import { findSection } from '../../../core/warehouse/findAssets.ts';
import { EITHER_WAY } from '../../../core/warehouse/movementTable.ts';
import { movementNamed, movementsAsked, movementTold } from '../../../core/warehouse/movementWords.ts';
import type { Asset } from '../../../core/warehouse/warehouseTypes.ts';
import { shelfAsked } from '../../../reports/shelfAsPlace.ts';
import { listenTo, type Named, recordsHeard } from './heard.ts';

const CUSTOMER = '(?:клиент|покупател|заказчи|гост|сосед)[а-яё]{0,3}';
/** «Сварили 2 сыра, молока 10 литров»: what is made uses up other goods. */
const EITHER = russian`\<(?:${EITHER_WAY}ли|(?:забра|взя)ла?|${CUSTOMER} купил[аи]?|(?:сдела|свари|собра|надои|сши|изготови)л[аи]?|(?:ис|на)пек(?:л[аи])?)\>`;
const COUNTED = russian`\<(?:оста(?:л(?:о|а|и)сь|лся)|стало|[а-яё]{2,4}считал|взвеси|сош(?:ел|л[аио])с|по факту|на самом деле|теперь \d)`;
/** «Съели», «надоили», but neither «соли» nor «недели» */
const DONE = russian`\<(?:[а-яё]{2,15}(?:[аия]|[згрс])|съе)ли\>`;

const CAME = ['received'];
const WENT = ['issued', 'consumed', 'written_off'];

/** What may book the goods that somebody speaks of: kinds of movements, or a new balance. Nothing for words that don't tell. */
export function goodsTold(text: string): string[] {
  const moved = [...movementsAsked(text), movementNamed(text)];
  const isOpen = says(text, EITHER);
  const heard = [
    ...(isOpen || moved.includes('received') ? CAME : []),
    ...(isOpen || moved.some((type) => type && WENT.includes(type)) ? WENT : []),
    ...(says(text, COUNTED) ? ['quantity'] : []),
  ];
  // «Съели 2 банки»: some went or came, and nobody has counted the rest.
  return heard.length === 0 && says(text, DONE) ? [...CAME, ...WENT] : heard;
}

const EARNED = russian`\<(?:получи|заработа|выручк|предоплат|продал|${CUSTOMER} (?:[а-яё]{2,12} )?(?:да|(?:за|о|до)пла|пере|прин|вн[её]с))`;
const SPENT = russian`\<(?:(?:ис|по)?трати|(?:за)?купи|(?:за|о)плати|отда|ушл|сня|выда|верну|доставк)`;

/** Whether money has come or gone, where the words leave no doubt. */
function hasCome(text: string): boolean | null {
  const rest = replaceAllMatches(text, EARNED, ' ');
  if (rest === text) return says(text, russian`\<(?:ис|по)трати`) ? false : null;
  return says(rest, SPENT) ? null : true;
}

/** «На карту», «к сёдлам», «из сейфа», but neither «в кассе» nor «в кладовой» */
const PLACE = russian`\<(?:(?<to>(?:на|во?) (?![а-яё]{2,20}(?:е|ой|ом|их|ых)\>)|ко? )|(?:со?|из) (?!них\>))(?<place>[а-яё]{3,20}(?: [а-яё]{3,20})?)`;

/** «С карты» may be the «Сберкарта». */
function placesCalled<Row extends Pick<Named, 'name'>>(rows: readonly Row[], place: string): Row[] {
  const heard = recordsHeard(rows, place);
  const stem = wordStem(normalizeForMatch(place).split(' ')[0]);
  return heard.length > 0 || stem.length < 4
    ? heard
    : rows.filter(({ name }) => normalizeForMatch(name).includes(stem));
}

/** The records that a text names as places, and whether something goes there. */
const placesTold = <Row extends Pick<Named, 'name'>>(text: string, rows: readonly Row[]) =>
  allMatches(text, PLACE)
    .map(({ groups = {} }) => ({ places: placesCalled(rows, groups.place), comes: Boolean(groups.to) }))
    .filter(({ places }) => places.length > 0);

/** Whether goods went the other way between two shelves than a text says: «из погреба на веранду». Null where it leaves that open. */
export function goesBack(text: string, source: unknown, target: unknown, shelves: readonly Named[]): boolean | null {
  const told = placesTold(text, shelves);
  const isTold = (shelf: unknown, comes: boolean) =>
    told.some((one) => one.comes === comes && one.places.some(({ name }) => name === shelf));
  const [isLeft, isReached] = [isTold(source, false), isTold(target, true)];
  if ((isTold(target, false) && !isLeft) || (isTold(source, true) && !isReached)) return true;
  return isLeft || isReached ? false : null;
}

/** Whether a text takes goods from a shelf, as in «повар получил из сарая». */
export const leavesShelf = (text: string, shelves: readonly Named[]): boolean =>
  placesTold(text, shelves).some(({ comes }) => !comes);

/** Whether it takes them to another one: «привезли из сарая в теплицу». */
export const goesAcross = (text: string, shelves: readonly Named[]): boolean =>
  leavesShelf(text, shelves) && placesTold(text, shelves).some(({ comes }) => comes);

const THERE = russian`\<(?:на|во?) (?<place>[а-яё]{3,20})`;

/** The shelf whose goods are meant: «из кладовой в бар», «в кладовой осталось», «привезли в кладовую», but not «выдали в кладовую». */
export function shelfOfGoods<Shelf extends Named>(text: string, shelves: readonly Shelf[]): Shelf | null {
  const told = placesTold(text, shelves);
  const left = told.find(({ comes }) => !comes)?.places[0];
  if (left || (told.length > 0 && movementTold(text) !== 'received')) return left ?? null;
  const { place } = text.match(THERE)?.groups ?? {};
  return shelfAsked(text, shelves) ?? (place ? findSection(shelves, place) : null);
}

const IN_CASH = russian`\<нал(?:ич|ом\>|ик)`;
/** A customer's card is none of our accounts. */
export const BY_CARD = russian`\<(?:по карт(?:е|ам)|карт(?:а|ой|ами)|карточк(?:ой|ами))\>`;
const HOLDS_CASH = russian`\<(?:касс|сейф|налич|кошел|копил)`;

/**
 * The accounts that money came to or left, as somebody tells it; one place may mean several of them, and none any.
 * «Картой» leaves open whether it came, and nothing that is paid so lies in the safe.
 */
export function accountsTold(text: string, items: readonly Asset[]): { accounts: Asset[]; comes: boolean | null }[] {
  const accounts = items.filter(({ kind }) => kind === 'account');
  const named = placesTold(text, accounts).map(({ places, comes }) => ({ accounts: places, comes }));
  const isCash = says(text, IN_CASH);
  const isAny = isCash === says(text, BY_CARD);
  const comes = hasCome(text);
  if (named.length > 0 || (isAny && comes === null)) return named;
  const fitting = accounts.filter(({ name }) => isAny || says(name, HOLDS_CASH) === isCash);
  return [{ accounts: fitting.length > 0 ? fitting : accounts, comes }];
}

/** The accounts that a text names, first where money leaves: «на сбер из кассы». */
export function accountsIn(text: string, accounts: readonly Asset[]): Asset[] {
  const places = accountsTold(text, accounts).filter((place) => place.accounts.length === 1);
  const [from, to] = [false, true].map((comes) => places.flatMap((one) => (one.comes === comes ? one.accounts : [])));
  // «Света взяла из кассы» and «мама дала» leave «Карта Светы» and «Карта мамы» as they are.
  const isCalled = ({ name }: Asset) =>
    [name, name.replace(ACCOUNT_WORD, '')].some((called) => listenTo(text)(called.split(' ')[0]).length > 0);
  const named = from.length > 0 ? [] : moneyNamed(text, accounts).filter((one) => !to.includes(one) && isCalled(one));
  return [...new Set([...from, ...named, ...to])];
}

/** In the order of the text: «со сбера» is the «Сбербанк», and beside «Оле» the «Сбер Оля». */
export function moneyNamed(text: string, items: readonly Asset[]): Asset[] {
  const closest = (word: string) => {
    const named = accountsNamed(items, word);
    return named.length > 1 ? [recordsHeard(named, text)[0] ?? named[0]] : named;
  };
  return [...new Set((text.match(/[\p{L}\d]{3,}/gu) ?? []).flatMap(closest))];
}
