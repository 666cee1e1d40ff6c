import { dateLocaleFor } from '../core/i18n/language.ts';
import { tx } from '../core/i18n/translate.ts';
import { formatQuantity, roundQuantity } from '../core/text/formatQuantity.ts';
import { russian, says } from '../core/text/russianPattern.ts';
import { countedUnit, isPackage } from '../core/text/unitWords.ts';
import { UNITS } from '../core/warehouse/stockVocabulary.ts';

export interface UnitTotal {
  unit: string;
  quantity: number;
}

/** Reports write quantities as the screens do. */
export const formatReportQuantity = formatQuantity;

/** Nothing has no sign: «+3 опер.», but «0 опер.» */
export const withSign = (sign: '+' | '−', amount: number, text: string): string => (amount === 0 ? text : sign + text);

/** Known units in their order, then the others by name. */
export function compareUnits(a: string, b: string): number {
  if (a === b) return 0;
  const place = (unit: string) => {
    const index = (UNITS as readonly string[]).indexOf(unit);
    return index < 0 ? UNITS.length : index;
  };
  return place(a) - place(b) || a.localeCompare(b, dateLocaleFor());
}

export const unitOf = (item: { unit?: string | null }): string => item.unit?.trim() || 'шт';

/** «6 ящиков» */
export const quantityOf = (item: { unit?: string | null; quantity: number }): string =>
  `${formatReportQuantity(item.quantity)} ${countedUnit(Number(item.quantity), tx(unitOf(item)))}`;

export interface CountedItem {
  name: string;
  unit?: string | null;
  quantity: number;
}

const SIZE_IN_NAME = russian`\d ?(?:л|мл|кг)\>`;

/** Packages hold what they hold: 12 bottles of half a litre and 3 of five are no 15 of anything. */
export function withPackagesApart<Item extends CountedItem>(
  items: readonly Item[],
): Record<'summed' | 'apart', Item[]> {
  const packages = items.filter((item) => isPackage(unitOf(item)) || says(item.name, SIZE_IN_NAME));
  const apart = new Set(packages.map(({ name }) => name)).size < 2 ? [] : packages;
  return { summed: items.filter((item) => !apart.includes(item)), apart };
}

export function totalsByUnit(items: { unit?: string | null; quantity: unknown }[]): UnitTotal[] {
  const sums = new Map<string, number>();
  for (const item of items) sums.set(unitOf(item), (sums.get(unitOf(item)) ?? 0) + (Number(item.quantity) || 0));
  const totals = Array.from(sums, ([unit, sum]) => ({ unit, quantity: roundQuantity(sum) }));
  return totals.sort((a, b) => compareUnits(a.unit, b.unit));
}

/** «12 шт, 3,5 кг»; empty when every total is zero. */
export function listUnitTotals(totals: UnitTotal[]): string {
  return totals
    .filter(({ quantity }) => quantity !== 0)
    .map(quantityOf)
    .join(', ');
}

/** «Итого: 12 шт, 3,5 кг» */
export function formatUnitTotals(totals: UnitTotal[], label = 'Итого'): string {
  return `${tx(label)}: ${listUnitTotals(totals) || '0'}`;
}
