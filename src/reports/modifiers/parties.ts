/*
 * Turns included words that name a party into a filter by parties, changing the modifiers in
 * place. If partiesSaid finds nobody, they stay as they were.
 */
import { isDebt } from '../../core/money/ledger.ts';
import { findNamed } from '../../core/text/findNamed.ts';
import { normalizeText } from '../../core/text/normalizeText.ts';
import { haveGot, partiesSaid } from '../parties.ts';
import { withoutPeriod } from '../period/spokenPeriods.ts';
import type { ReportWarehouse } from '../warehouseRows.ts';
import type { ReportModifiers } from './modifierRecord.ts';

/** «Отчёт для ГранитСтроя»: what went to them and came from them, and what they owe. */
export function meanParties(modifiers: ReportModifiers, message: string, warehouse: ReportWarehouse): void {
  const text = withoutPeriod(message);
  // «В 12 номер», «группе 14»
  const said = modifiers.includeTokens.map(
    (word) =>
      text.match(`(?:^| )(?:(?:в|на|от|для|у|ко?|по) )?(?:\\d{1,4} )?${word}(?: \\d{1,4}(?= |$))?`)?.[0] ?? word,
  );
  const { names, words } = partiesSaid(said.join(' '), warehouse, message);
  if (names.length === 0) return;
  const isOther = (word: string) => !words.includes(normalizeText(word));
  const debts = findNamed(warehouse.assets.filter(isDebt), words.join(' ')).map(({ name }) => name);
  // Receipts of the party are issues of the warehouse, so the part is turned round.
  if (modifiers.onlySection === 'in' && haveGot(message, words)) modifiers.onlySection = 'out';
  modifiers.parties = [...new Set([...names, ...debts])];
  // Left here, the party's words would also have to match the names of goods or shelves.
  modifiers.includeTokens = modifiers.includeTokens.filter(isOther);
  if (modifiers.shelfFilter) modifiers.shelfFilter = modifiers.shelfFilter.split(' ').filter(isOther).join(' ') || null;
  // What is left stays in view just for a party with debts and no goods named beside it.
  modifiers.hideLeft ||= debts.length === 0 || modifiers.includeTokens.length > 0;
  // A budget refused outright stays hidden.
  if (modifiers.budgetLeftWithShelf) modifiers.hideBudget = false;
}
