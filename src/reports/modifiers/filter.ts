import { isMoneyAccount } from '../../core/money/ledger.ts';
import { isSameValue } from '../../core/records/sameValue.ts';
import { nameStems, wordStem } from '../../core/text/matchNames.ts';
import { normalizeText } from '../../core/text/normalizeText.ts';
import { expandSearchTerm, type JargonMap } from '../../core/text/searchTerms.ts';
import type { ReportAsset, ReportSection } from '../warehouseRows.ts';
import type { ReportModifiers } from './modifierRecord.ts';

export function nameMatchesToken(name: string, token: string | null | undefined, jargon?: JargonMap): boolean {
  if (!token) return true;
  const search = searchFor(token, jargon);
  const isMatch = search.known.get(name) ?? fits(name, search);
  search.known.set(name, isMatch);
  return isMatch;
}

/** «Остатки сыра» are no «Сыроварня»: where goods are called so, a shelf that only begins like the word isn't meant. */
export const shelfMatchesToken = (shelf: string, token: string, { goods, jargon }: ReportModifiers): boolean =>
  goods?.includes(token)
    ? nameStems(shelf).split(' ').includes(nameStems(token))
    : nameMatchesToken(shelf, token, jargon);

interface Search {
  /** What a name may hold anywhere. */
  parts: string[];
  /** Of its whole words, which may be short: «чая» means «Чай», and no «Чайник». */
  stems: string[];
  /** A report asks for the same few tokens with each of its thousands of names, and with each of their movements. */
  known: Map<string, boolean>;
}

function fits(name: string, { parts, stems }: Search): boolean {
  const text = normalizeText(name);
  return (
    parts.some((part) => text.includes(part)) ||
    nameStems(text)
      .split(' ')
      .some((word) => stems.includes(word))
  );
}

const latest = { jargon: undefined as JargonMap | undefined, searches: new Map<string, Search>() };

function searchFor(token: string, jargon: JargonMap | undefined): Search {
  // Each reading of a request brings a slang of its own, which mostly says the same.
  const isOther = latest.jargon !== jargon && !isSameValue(latest.jargon, jargon);
  if (isOther || latest.searches.size > 100) latest.searches.clear();
  latest.jargon = jargon;
  let search = latest.searches.get(token);
  if (!search) {
    const word = normalizeText(token);
    const isNumber = /^\d+$/.test(word);
    const variants = expandSearchTerm(token, jargon).filter((variant) => isNumber || variant.length >= 2);
    // «Бокс 1» is no «Бокс 12».
    const isShortStem = (form: string) =>
      isNumber || (form !== word && form === wordStem(word) && form.length < SHORTEST_STEM);
    const parts = variants.flatMap((variant) => (isShortStem(variant) ? [] : [variant, ...stemOf(variant)]));
    search = { parts, stems: variants.map(wordStem), known: new Map() };
    latest.searches.set(token, search);
  }
  return search;
}

/** A shorter one counts as a whole word only: «одним файлом» asks for no «Расходники». */
const SHORTEST_STEM = 4;

/** A stem that may have lost its last vowel. */
const WITHOUT_VOWEL = /(.[бвгджзклмнпрстфхцчшщ])([клмнрц])$/;

function stemOf(word: string): string[] {
  // «перчаток» and «стульев» change more than their ending, and «порошка» is found in «Порошок».
  const stem = wordStem(word);
  const withVowel = ['о', 'е'].map((vowel) => stem.replace(WITHOUT_VOWEL, `$1${vowel}$2`));
  return [stem, ...withVowel].filter((form) => form.length >= SHORTEST_STEM);
}

/** «Масла сливочного» by each of its words; a name in full, with the «и» in it, as it stands. */
export const isSaidOf = (said: string, matches: (token: string) => boolean): boolean =>
  matches(said) || said.split(' ').every(matches);

export function passesReportFilter(sectionName: string, itemName: string, modifiers: ReportModifiers): boolean {
  const { together, excludeTokens, shelfFilter, section, jargon } = modifiers;
  const matches = (token: string) =>
    shelfMatchesToken(sectionName, token, modifiers) || nameMatchesToken(itemName, token, jargon);
  if (excludeTokens.some((name) => isSaidOf(name, matches))) return false;
  if (section) return sectionName === section;
  if (together) return together.some((words) => words.every(matches));
  return !shelfFilter || matches(shelfFilter);
}

/** The items that a report may show. */
export function filterReportAssets<Item extends ReportAsset>(
  assets: Item[],
  sections: ReportSection[],
  modifiers: ReportModifiers,
): Item[] {
  const names = new Map(sections.map((section) => [section.id, section.name]));
  const elsewhere = sections.length === 0 ? 'Склад' : '';
  return assets.filter(
    (asset) =>
      !asset.is_archived &&
      (!modifiers.parties || modifiers.parties.includes(asset.name)) &&
      passesReportFilter(names.get(asset.section_id ?? '') ?? elsewhere, asset.name, modifiers) &&
      !(modifiers.hideBudget && isMoneyAccount(asset)),
  );
}
