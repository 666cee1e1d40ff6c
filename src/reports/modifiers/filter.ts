import { isMoneyAccount } from '../../core/money/ledger.ts';
import { wordStem } from '../../core/text/matchNames.ts';
import { normalizeText } from '../../core/text/normalizeText.ts';
import { CASE_ENDINGS, expandSearchTerm, type JargonMap } from '../../core/text/searchTerms.ts';
import type { ReportAsset, ReportSection } from '../warehouseRows.ts';
import type { ReportModifiers } from './modifierRecord.ts';

export function nameMatchesToken(name: string, token: string | null | undefined, jargon?: JargonMap): boolean {
  if (!token) return true;
  const text = normalizeText(name);
  return formsOf(token, jargon).some((form) => text.includes(form));
}

/** A report asks for the same few tokens with each of its thousands of names. */
const known = { jargon: undefined as JargonMap | undefined, forms: new Map<string, string[]>() };

function formsOf(token: string, jargon: JargonMap | undefined): string[] {
  if (known.jargon !== jargon || known.forms.size > 100) {
    known.jargon = jargon;
    known.forms.clear();
  }
  let forms = known.forms.get(token);
  if (!forms) {
    const variants = expandSearchTerm(token, jargon).filter((variant) => variant.length >= 2);
    forms = variants.flatMap((variant) => [variant, ...stemOf(variant)]);
    known.forms.set(token, forms);
  }
  return forms;
}

/** A stem that may have lost its last vowel. */
const WITHOUT_VOWEL = /(.[бвгджзклмнпрстфхцчшщ])([клмнрц])$/;

function stemOf(word: string): string[] {
  const ending = CASE_ENDINGS.find((candidate) => word.endsWith(candidate)) ?? '';
  // «перчаток» and «стульев» change more than their ending, and «порошка» is found in «Порошок».
  const stem = wordStem(word);
  const withVowel = ['о', 'е'].map((vowel) => stem.replace(WITHOUT_VOWEL, `$1${vowel}$2`));
  return [word.slice(0, word.length - ending.length), stem, ...withVowel].filter((form) => form.length >= 4);
}

export function passesReportFilter(sectionName: string, itemName: string, modifiers: ReportModifiers): boolean {
  const { includeTokens, excludeTokens, shelfFilter, jargon } = modifiers;
  const matches = (token: string) =>
    nameMatchesToken(sectionName, token, jargon) || nameMatchesToken(itemName, token, jargon);
  if (excludeTokens.some(matches)) return false;
  const wanted = includeTokens.length > 0 ? includeTokens : shelfFilter ? [shelfFilter] : [];
  return wanted.length === 0 || wanted.some(matches);
}

/** The items that a report may show. */
export function filterReportAssets<Item extends ReportAsset>(
  assets: Item[],
  sections: ReportSection[],
  modifiers: ReportModifiers,
): Item[] {
  const names = new Map(sections.map((section) => [section.id, section.name]));
  return assets.filter(
    (asset) =>
      !asset.is_archived &&
      passesReportFilter(names.get(asset.section_id ?? '') ?? 'Склад', asset.name, modifiers) &&
      !(modifiers.hideBudget && isMoneyAccount(asset)),
  );
}
