import { onceForEach } from '../records/onceForEach.ts';
import { findNamed, ownName } from '../text/findNamed.ts';
import { matchByName, nameStems } from '../text/matchNames.ts';
import { normalizeText, trimText } from '../text/normalizeText.ts';
import { stripLeadingUnitWord } from '../text/unitWords.ts';
import type { Asset, AssetSection, InventoryEvent } from './warehouseTypes.ts';

export type NamedAsset = Pick<Asset, 'id' | 'name'> & Partial<Pick<Asset, 'unit'>>;
export type NamedSection = Pick<AssetSection, 'id' | 'name'>;

/** The stock cards that a spoken name can mean. Several hits are a question to the user. */
export function findAssets<Card extends NamedAsset>(assets: readonly Card[], hint: string): Card[] {
  const ways = [findNamed, findBehindUnit, findBehindKind];
  for (const find of ways) {
    const found = find(assets, hint);
    if (found.length > 0) return found;
  }
  return [];
}

/** «3 дозы вакцины»: people count in a word that only their own cards know. */
function findBehindUnit<Card extends NamedAsset>(assets: readonly Card[], hint: string): Card[] {
  const [word, ...name] = hint.trim().split(/\s+/);
  const units = name.length > 0 ? unitsOf(assets).filter((unit) => nameStems(unit) === nameStems(word)) : [];
  if (units.length === 0) return [];
  const counted = assets.filter(({ unit }) => unit && units.includes(unit));
  return findNamed(counted, name.join(' '));
}

const unitsOf = onceForEach((assets: readonly NamedAsset[]) => [...new Set(assets.map(({ unit }) => unit ?? ''))]);

const ADJECTIVE_OR_PREPOSITION =
  /(?:[ыио]й|[ая]я|[ое]е|ые|ие|[ое]го|ую|юю|[ыи]х)$|^(?:для|без|со?|от|под|из|на|во?|по|к|и)$/;

/**
 * «кофе Маяк» of the card «Маяк»: what it is called is said as it is written, behind a word for its kind. Where that word
 * is a card of its own, «шлема самокат», both are meant.
 */
function findBehindKind<Card extends NamedAsset>(assets: readonly Card[], hint: string): Card[] {
  const words = normalizeText(hint).split(/\s+/);
  for (let at = 1; at < words.length && !ADJECTIVE_OR_PREPOSITION.test(words[at - 1]); at += 1) {
    const name = words.slice(at).join(' ');
    const called = assets.filter((card) => `${ownName(card.name)} `.startsWith(`${name} `));
    if (!/^\p{L}{3}/u.test(name) || called.length === 0) continue;
    const kind = nameStems(words.slice(0, at).join(' '));
    return [...assets.filter((card) => nameStems(card.name) === kind), ...findNamed(called, name)];
  }
  return [];
}

/** «кофе Эфиопия» may well be «Эфиопия Иргачефф», but nobody has said so. */
export const isNamedFor = (card: NamedAsset, hint: string): boolean =>
  [findNamed, findBehindUnit].some((find) => find([card], hint).length > 0) ||
  normalizeText(hint).endsWith(ownName(card.name));

/** The one card that a spoken name means; null when none or several fit. */
export function findUniqueAsset<Card extends NamedAsset>(assets: readonly Card[], hint: string): Card | null {
  return onlyOne(findAssets(assets, hint));
}

type Places = Partial<
  Record<'event_type' | 'op' | 'source_location' | 'target_location' | 'source' | 'target', unknown>
>;

/** «Со склада» may mean the whole stock, also where a shelf is called so. */
const ANY_SHELF = /^склад[а-яё]{0,2}$/i;

/**
 * Whether goods stand on another shelf than the one that somebody takes them from, and were never brought there: others may
 * be meant.
 */
export function standsElsewhere(
  { id, section_id }: Pick<Asset, 'id' | 'section_id'>,
  source: unknown,
  { sections, events }: { sections: readonly NamedSection[]; events: readonly InventoryEvent[] },
): boolean {
  const said = trimText(source);
  const shelf = section_id && !ANY_SHELF.test(said) ? findSection(sections, said) : null;
  const isBrought = ({ asset_id, target_location }: InventoryEvent) =>
    asset_id === id && findSection(sections, trimText(target_location)) === shelf;
  return shelf !== null && shelf.id !== section_id && !events.some(isBrought);
}

/**
 * The cards that a movement means. The shelf that goods leave decides: «масла с полки Кладовая» is the «Масло оливковое» that
 * stands there, whatever is called «Масло» elsewhere. On the shelf that they come to, either may be meant, and so may any oil
 * where the shelf that they leave has none.
 */
export function findMoved<Card extends NamedAsset & Pick<Asset, 'section_id'>>(
  assets: readonly Card[],
  name: string,
  { event_type, op = event_type, ...places }: Places,
  sections: readonly NamedSection[],
): Card[] {
  const { source_location, source = source_location, target_location, target = target_location } = places;
  const said = trimText(op === 'received' ? target : source);
  const shelf = findSection(sections, said);
  const found = findAssets(assets, name);
  const there = shelf ? findOnShelf(assets, name, shelf) : [];
  const leaves = shelf !== null && op !== 'received' && !ANY_SHELF.test(said);
  if (there.length === 0 && leaves)
    return [...new Set([...found, ...sections.flatMap((other) => findOnShelf(assets, name, other))])];
  // «Вёсла» of one shelf are the «Весло» of another.
  const isFound = ({ name: own }: Card) => found.some((card) => nameStems(card.name) === nameStems(own));
  return leaves || there.some(isFound) ? there : [...found, ...there];
}

/** The cards of a shelf that a name can mean, also where another shelf has one that is called just so. */
export function findOnShelf<Card extends NamedAsset & Pick<Asset, 'section_id'>>(
  assets: readonly Card[],
  name: string,
  shelf: NamedSection,
): Card[] {
  const isThere = ({ section_id }: Card) => section_id === shelf.id;
  const found = findAssets(assets, name).filter(isThere);
  if (found.length > 0) return found;
  const stems = nameStems(stripLeadingUnitWord(name)).split(' ');
  const isCalled = (card: Card) => {
    const own = nameStems(ownName(card.name)).split(' ');
    return stems.every((stem) => own.includes(stem));
  };
  return findAssets(
    assets.filter((card) => isThere(card) && isCalled(card)),
    name,
  );
}

/** The planned lines of a task name their items by the same rules. */
export { findAssets as findAssetCandidates, findUniqueAsset as findUniqueAssetByName };

const SHELF_WORD = /^(?:(?:на|во?)\s+)?(?:(?:полк|раздел|стеллаж)[а-яё]{0,2}\s+)?(?=\S)/i;

/** The one section of that name, also behind «полка» or «на полку»; null when none or several fit. */
export function findSection<Section extends NamedSection>(sections: readonly Section[], said: string): Section | null {
  const name = said.trim().replace(SHELF_WORD, '');
  // «Полка 2» may be called «2», but is no «Ящик 2».
  const others = /^\d+$/.test(name) ? sections.filter((section) => section.name.trim() === name) : sections;
  return sectionCalled(sections, said) ?? sectionCalled(others, name);
}

function sectionCalled<Section extends NamedSection>(sections: readonly Section[], name: string): Section | null {
  const found = matchByName(sections, normalizeText(name), (section) => section.name);
  if (found.length > 0) return onlyOne(found);
  // «из зала», «из шкафа» of «Шкаф с фурнитурой»: a short name is no fuzzy match, though it is the same word.
  const stems = nameStems(name);
  const isCalled = ({ name: own }: Section) => stems !== '' && `${nameStems(own)} `.startsWith(`${stems} `);
  return sections.find((section) => nameStems(section.name) === stems) ?? onlyOne(sections.filter(isCalled));
}

export function sectionNameById(sections: readonly NamedSection[], id: string | null | undefined): string | undefined {
  return id ? sections.find((section) => section.id === id)?.name : undefined;
}

const onlyOne = <Item>(items: readonly Item[]): Item | null => (items.length === 1 ? items[0] : null);
