import { itemStems, matchByName, nameStems, stripLeadingUnitWord } from '../text/matchNames.ts';
import { normalizeText } from '../text/normalizeText.ts';
import type { Asset, AssetSection } from './warehouseTypes.ts';

export type NamedAsset = Pick<Asset, 'id' | 'name'>;
export type NamedSection = Pick<AssetSection, 'id' | 'name'>;

/**
 * The stock cards that a spoken name can mean. An exact name, in whatever grammatical case, wins over names that only
 * contain it. Several hits are a question to the user.
 */
export function findAssets<Card extends NamedAsset>(assets: readonly Card[], hint: string): Card[] {
  const whole = normalizeText(hint);
  const wanted = normalizeText(stripLeadingUnitWord(hint));
  if (wanted.length < 2) return [];

  const named = assets.map(comparableName);
  const hits = (fits: (name: ComparableName) => boolean) => uniqueById(assets.filter((_, index) => fits(named[index])));

  const exact = hits((name) => name.text === wanted || name.text === whole);
  if (exact.length > 0) return exact;

  const stems = ` ${nameStems(wanted)} `;
  const sameWords = hits((name) => name.stems === stems);
  if (sameWords.length > 0) return sameWords;

  const wantedStems = stems
    .trim()
    .split(' ')
    .map((word) => ` ${word} `);
  const partial = hits(
    (name) =>
      hasWordBeginning(name.text, wanted) ||
      isFollowedByPlace(wanted, name.text) ||
      wantedStems.every((word) => name.stems.includes(word)),
  );
  return partial.length > 0 ? partial : matchByName(assets, wanted, (card) => card.name);
}

/** The one card that a spoken name means; null when none or several fit. */
export function findUniqueAsset<Card extends NamedAsset>(assets: readonly Card[], hint: string): Card | null {
  return onlyOne(findAssets(assets, hint));
}

/** The planned lines of a task name their items by the same rules. */
export { findAssets as findAssetCandidates, findUniqueAsset as findUniqueAssetByName };

/** The one section of that name; null when none or several fit. */
export function findSection<Section extends NamedSection>(sections: readonly Section[], name: string): Section | null {
  const found = matchByName(sections, normalizeText(name), (section) => section.name);
  // «из зала»: a short name is no fuzzy match, though it is the same word.
  return onlyOne(found.length > 0 ? found : sections.filter((section) => nameStems(section.name) === nameStems(name)));
}

export function sectionNameById(sections: readonly NamedSection[], id: string | null | undefined): string | undefined {
  return id ? sections.find((section) => section.id === id)?.name : undefined;
}

interface ComparableName {
  name: string;
  text: string;
  /** The words without their endings, each between blanks. */
  stems: string;
}

/** A stock of 10,000 cards is compared with every sentence; its names change rarely. */
const comparableNames = new WeakMap<object, ComparableName>();

function comparableName(card: NamedAsset): ComparableName {
  const known = comparableNames.get(card);
  if (known?.name === card.name) return known;
  const fresh = { name: card.name, text: normalizeText(card.name), stems: ` ${itemStems(card)} ` };
  comparableNames.set(card, fresh);
  return fresh;
}

/** «кабел» is a cable. What goes on for longer is another word: «гипс» is no «Гипсокартон», nor «соль» a «Сольвент». */
const ENDS_SOON = /^\p{L}{0,3}(?!\p{L})/u;

function hasWordBeginning(text: string, beginning: string): boolean {
  const isThere = (at: number) =>
    (at === 0 || !/[\p{L}\p{N}]/u.test(text[at - 1])) && ENDS_SOON.test(text.slice(at + beginning.length));
  let at = text.indexOf(beginning);
  while (at >= 0 && !isThere(at)) at = text.indexOf(beginning, at + 1);
  return at >= 0;
}

/** «кабель на склад» names the card «Кабель»; «кабель ВВГ» may well be another one. */
function isFollowedByPlace(hint: string, name: string): boolean {
  return (
    name.length >= 2 && hint.startsWith(name) && /^\s+(?:на|в|во|с|со|из|от|для|к|по)\s/.test(hint.slice(name.length))
  );
}

function uniqueById<Card extends NamedAsset>(cards: Card[]): Card[] {
  const seen = new Set<string>();
  return cards.filter((card) => !seen.has(card.id) && seen.add(card.id));
}

function onlyOne<Item>(items: readonly Item[]): Item | null {
  return items.length === 1 ? items[0] : null;
}
