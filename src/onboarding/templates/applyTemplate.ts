/*
 * Writes a template into a workspace: sections first, then accounts, then sample goods if wanted.
 * The run holds a lock named after the workspace from reading what exists to the last write. The
 * preset is translated before that, so names are compared in the form in which they would be
 * stored.
 */
import { getLanguage } from '../../core/i18n/language.ts';
import { translateSentence } from '../../core/i18n/sentences.ts';
import { tx } from '../../core/i18n/translate.ts';
import { getBookCurrency } from '../../core/money/bookCurrency.ts';
import { moneyUnitFor } from '../../core/money/currencies.ts';
import { withTabLock } from '../../core/offline/tabLock.ts';
import { addAsset } from '../../core/warehouse/assets.ts';
import { readWarehouse } from '../../core/warehouse/readWarehouse.ts';
import { addSection } from '../../core/warehouse/sections.ts';
import type { IndustryTemplate } from './industryTemplate.ts';

interface ApplyOptions {
  workspaceId: string;
  preset: IndustryTemplate;
  addSampleItems: boolean;
}

/** How many of each this run has created. */
export interface TemplateApplyResult {
  sectionsCount: number;
  accountsCount: number;
  itemsCount: number;
}

/**
 * Adds what the space lacks by name and changes nothing else. What this device has not sent yet counts as there, so a
 * second run, also offline or after a break, doubles nothing.
 */
export const applyIndustryTemplate = (options: ApplyOptions): Promise<TemplateApplyResult> =>
  withTabLock(`doroz-template:${options.workspaceId}`, () =>
    addMissing({ ...options, preset: inOwnLanguage(options.preset) }),
  );

/** What is written is the user's own from then on. */
function inOwnLanguage(preset: IndustryTemplate): IndustryTemplate {
  if (getLanguage() === 'ru') return preset;
  // Categories and the items' `category` go through the same translation, so an item still finds
  // its section by name. Item descriptions are left out here.
  return {
    ...preset,
    categories: preset.categories.map(translateSentence),
    baseAccounts: preset.baseAccounts.map(translateSentence),
    sampleItems: preset.sampleItems.map(({ description: _, ...item }) => ({
      ...item,
      name: translateSentence(item.name),
      category: translateSentence(item.category),
    })),
  };
}

async function addMissing({ workspaceId, preset, addSampleItems }: ApplyOptions): Promise<TemplateApplyResult> {
  const { sections, assets } = await readWarehouse(workspaceId);
  const sectionIds = new Map(sections.map(({ name, id }) => [name, id]));
  const names = new Set(assets.map(({ name }) => name));

  let sectionsCount = 0;
  for (const name of preset.categories) {
    if (sectionIds.has(name)) continue;
    sectionsCount++;
    // The new id goes into the map for the goods below, and a name repeated in the preset is then
    // skipped. The number passed is 20 for the first section created, 30 for the second; skipped
    // names use none up.
    sectionIds.set(name, (await addSection(workspaceId, name, 10 + sectionsCount * 10)).id);
  }

  // Accounts and goods share `names`, so an item named like an existing asset of either kind is
  // skipped. A failed write ends the run and leaves earlier ones in place.
  async function createNew(rows: { name: string }[]): Promise<number> {
    const before = names.size;
    for (const row of rows) {
      if (names.has(row.name)) continue;
      await addAsset(workspaceId, { ...row, status: 'available' });
      names.add(row.name);
    }
    // Each creation adds exactly one new name: 5 before and 8 after means 3 created.
    return names.size - before;
  }

  const unit = moneyUnitFor(getBookCurrency(workspaceId));
  const accounts = preset.baseAccounts.map((name) => ({
    name,
    kind: 'account',
    quantity: 0,
    unit,
    category: 'Финансы',
    description: tx('Основной счёт ({name})', { name }),
  }));
  const samples = addSampleItems ? preset.sampleItems : [];
  // `??` keeps a minimum of 0 and turns only an absent one into null. A category without a section
  // also gives null.
  const items = samples.map(({ minQuantity, ...item }) => ({
    ...item,
    kind: 'goods',
    min_quantity: minQuantity ?? null,
    section_id: sectionIds.get(item.category) ?? null,
  }));
  // Properties are evaluated in order, so accounts are created first and win a shared name.
  return { sectionsCount, accountsCount: await createNew(accounts), itemsCount: await createNew(items) };
}
