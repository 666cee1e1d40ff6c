import { isDebt, isMoneyAccount, tillMeant } from '../../core/money/ledger.ts';
import { ownName } from '../../core/text/findNamed.ts';
import { getWorkspaceJargon, rememberJargon } from '../../core/text/jargonStore.ts';
import { itemStems, nameStems, wordStem } from '../../core/text/matchNames.ts';
import { normalizeText } from '../../core/text/normalizeText.ts';
import { expandSearchTerm, type JargonMap, jargonName } from '../../core/text/searchTerms.ts';
import { nameNotFoundReply, type ShelfReply, shelfNotFoundReply } from '../../core/text/shelfReply.ts';
import { ofAccount } from '../../core/warehouse/analyticsLayout/operationFilter.ts';
import { sectionNameById } from '../../core/warehouse/findAssets.ts';
import { namedInFull } from '../namedInFull.ts';
import { mentionsShelfFilter } from '../requests/stockRequests.ts';
import { itemsEverHad, type ReportAsset, type ReportSection } from '../warehouseRows.ts';
import { isSaidOf, nameMatchesToken, shelfMatchesToken } from './filter.ts';
import type { ReportModifiers } from './modifierRecord.ts';

/** A word that belongs to a built-in group of synonyms has at least so many forms. */
const SYNONYM_FORMS = 4;

/**
 * The shelf to filter by, or null when the workspace has none of that name. Behind a name the request may go on: «по
 * полке АКБ в pdf».
 */
export function resolveShelfFilter(
  said: string | null | undefined,
  sections: ReportSection[],
  assets: ReportAsset[],
  jargon?: JargonMap,
): string | null {
  const names = [...sections, ...assets].map(({ name }) => name);
  const isKnown = (word: string) => names.some((name) => nameMatchesToken(name, word, jargon));
  const words = said?.trim().split(/\s+/) ?? [];
  for (let end = words.length; end > 0; end -= 1) {
    const word = words.slice(0, end).join(' ');
    const known = normalizeText(word) && (jargonName(word, jargon) ?? (isKnown(word) ? word : undefined));
    if (known) return known;
  }
  return said && normalizeText(said) && expandSearchTerm(said, jargon).length >= SYNONYM_FORMS ? said : null;
}

interface ShelfRequest {
  message: string;
  workspaceId?: string;
  sections: ReportSection[];
  assets: ReportAsset[];
  deletedItems?: ReportAsset[];
}

function isGoods(said: string, items: readonly ReportAsset[]): boolean {
  const word = nameStems(said);
  const hasWord = (stems: string) => stems.split(' ').includes(word);
  return items.some((item) => hasWord(itemStems(item)) && hasWord(nameStems(ownName(item.name))));
}

/**
 * The slang of the workspace. Sheets have learned «сыр» for «Сыроварня» where there is cheese, too: such a word means the
 * goods.
 */
export function slangBeside(items: readonly ReportAsset[], workspaceId = ''): JargonMap {
  const isSlang = ([word, name]: [string, string]) =>
    !nameStems(name).startsWith(nameStems(word)) || !isGoods(word, items);
  return Object.fromEntries(Object.entries(getWorkspaceJargon(workspaceId)).filter(isSlang));
}

/** «отчёт по рамкам» means the frames, if there are any, and «по полке Рамки» what lies there. */
function sectionMeant(wanted: string, known: string | undefined, { message, sections, assets }: ShelfRequest) {
  const called = sections.find((section) => itemStems(section) === nameStems(wanted))?.name;
  return called && (called === known || !isGoods(wanted, assets) || mentionsShelfFilter(message)) ? called : undefined;
}

/** «остатки мыла Лаванда» asks for no other soap, and «остатки шкафа 1» for no other shelf. */
function meanFullNames(modifiers: ReportModifiers, named: readonly { name: string }[]): void {
  const namesWith = (word: string) => {
    const names = named.filter((item) => itemStems(item).split(' ').includes(wordStem(word))).map(({ name }) => name);
    return names.length > 0 ? names : [word];
  };
  modifiers.includeTokens = [...new Set(modifiers.includeTokens.flatMap(namesWith))];
  modifiers.shelfFilter &&= namesWith(modifiers.shelfFilter)[0];
}

/** «Выписка по кассе», where the till is called «Основная» */
function meanTill(modifiers: ReportModifiers, items: readonly ReportAsset[]): void {
  const accounts = items.filter((item) => isMoneyAccount(item) && !isDebt(item));
  const tillOr = (word: string) => {
    const till = tillMeant(word, accounts)?.name;
    return till && !nameMatchesToken(till, word) ? till : word;
  };
  modifiers.includeTokens = modifiers.includeTokens.map(tillOr);
  modifiers.shelfFilter &&= tillOr(modifiers.shelfFilter);
}

const NEXT_SUBJECT = /[,;\n]| (?:и|или) /;

/** «белых роз и лент», «роз в холодильнике»: what stands together is asked together, as far as something has it all. */
function wordsTogether(asked: readonly string[], request: ShelfRequest, jargon: JargonMap): string[][] {
  const { message, sections } = request;
  const names = itemsEverHad(request).map(
    ({ name, section_id }) => `${name} ${sectionNameById(sections, section_id) ?? ''}`,
  );
  const parts = message.split(NEXT_SUBJECT).map((part) => ` ${nameStems(part)} `);
  const isIn = (word: string) => (part: string) => part.includes(` ${nameStems(word)} `);
  const inParts = parts.map((part) => asked.filter((word) => isIn(word)(part)));
  const alone = asked.filter((word) => !parts.some(isIn(word))).map((word) => [word]);
  const groups = [...inParts, ...alone].flatMap((words) =>
    names.some((name) => words.every((word) => nameMatchesToken(name, word, jargon)))
      ? [words]
      : words.map((word) => [word]),
  );
  const said = new Map(groups.map((words) => [words.join(' '), words]));
  return [...said.values()].filter(({ length }) => length > 0);
}

/** «роз в холодильнике» of «роз» and «холодильнике», for the title */
function asSaid(words: readonly string[], text: string): string {
  const from = text.indexOf(words[0]);
  const last = words[words.length - 1];
  const end = from < 0 ? -1 : text.indexOf(last, from);
  return end < 0 ? words.join(' ') : text.slice(from, end + last.length);
}

/** «Отчёт по Сберу»: a sheet that leaves money out would claim that nothing had moved on the account. */
function showNamedMoney(modifiers: ReportModifiers, request: ShelfRequest, jargon: JargonMap): void {
  const { includeTokens, shelfFilter, onlySection, eventTypes, budgetLeftWithShelf } = modifiers;
  const words = includeTokens.length > 0 ? includeTokens : [shelfFilter].filter((word) => word !== null);
  const isNamed = ({ name }: { name: string }) => words.some((word) => nameMatchesToken(name, word, jargon));
  const named = itemsEverHad(request).filter(isNamed);
  if (named.length === 0 || !named.every(isMoneyAccount) || request.sections.some(isNamed)) return;
  if (onlySection === 'out' && eventTypes) modifiers.eventTypes = ofAccount(eventTypes);
  if (budgetLeftWithShelf) Object.assign(modifiers, { hideBudget: false, budgetLeftWithShelf: undefined });
}

/** The sheets hold no list of debts, and one that is called «Долг за ткань» is not all of them. */
const ALL_DEBTS = /^долг(?:и|ов|ам|ах)$/;

/**
 * Completes the modifiers with the workspace's slang and settles in them what the request names. Gives a question where
 * the workspace has nothing of that name.
 */
export function settleShelf(modifiers: ReportModifiers, request: ShelfRequest): ShelfReply | null {
  const { message, workspaceId, sections, assets } = request;
  meanFullNames(modifiers, namedInFull(message, [...assets, ...sections]).items);
  meanTill(modifiers, assets);
  const items = itemsEverHad(request);
  const jargon = slangBeside(items, workspaceId);
  const names = [...sections, ...items].map(({ name }) => name);
  const isUnknown = (said: string) =>
    !names.some((name) => isSaidOf(said, (word) => nameMatchesToken(name, word, jargon)));
  // «без муки Ларисе»
  modifiers.excludeTokens = modifiers.excludeTokens.flatMap((name) => (isUnknown(name) ? name.split(' ') : name));
  const { includeTokens, excludeTokens } = modifiers;
  const said = [...includeTokens, ...excludeTokens.flatMap((name) => name.split(' ')), modifiers.shelfFilter ?? ''];
  Object.assign(modifiers, { jargon, goods: said.filter((word) => word && isGoods(word, items)) });
  // «без нулевых» would leave the sheet as it was, and call it narrowed, and so would «роз для Анны».
  const unknown =
    includeTokens.find((word) => ALL_DEBTS.test(word)) ??
    [...excludeTokens, ...(includeTokens.every(isUnknown) ? [] : includeTokens)].find(isUnknown);
  if (unknown) return nameNotFoundReply(unknown, sections);
  showNamedMoney(modifiers, request, jargon);
  if (includeTokens.length > 0) {
    modifiers.together = wordsTogether(includeTokens, request, jargon);
    modifiers.includeTokens = modifiers.together.map((words) => asSaid(words, normalizeText(message)));
  }

  const wanted = modifiers.shelfFilter;
  const section = wanted ? sectionMeant(wanted, modifiers.section, request) : undefined;
  // «ваз на стеллаже»
  const isWhole = (modifiers.together ?? []).flat().every((word) => nameMatchesToken(section ?? '', word, jargon));
  modifiers.section = isWhole ? section : undefined;
  if (!wanted || modifiers.section) return null;
  modifiers.shelfFilter = resolveShelfFilter(wanted, sections, items, jargon);
  if (!modifiers.shelfFilter) return shelfNotFoundReply(wanted, sections);
  const { shelfFilter } = modifiers;
  const matching = sections.filter(({ name }) => shelfMatchesToken(name, shelfFilter, modifiers));
  const isSlang = workspaceId && shelfFilter === wanted && matching.length === 1 && matching[0].name;
  if (isSlang) rememberJargon(workspaceId, wanted, matching[0].name);
  return null;
}
