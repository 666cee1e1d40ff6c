import { tx } from '../i18n/translate.ts';
import { isMoneyAccount } from '../money/ledger.ts';
import type { SelectOption } from '../text/selectOptions.ts';
import { SERIAL_NUMBERS_MAX } from './validate.ts';
import type { Asset, AssetSection } from './warehouseTypes.ts';

/** «Лист 2» comes before «Лист 10». */
export const { compare: compareItemNames } = new Intl.Collator('ru', { numeric: true, sensitivity: 'base' });

export const isStockItem = (item: Pick<Asset, 'kind'>): boolean => !isMoneyAccount(item);

export const isLowStock = ({ quantity, min_quantity }: Pick<Asset, 'quantity' | 'min_quantity'>): boolean =>
  Number(min_quantity) > 0 && quantity <= Number(min_quantity);

/** When somebody has told the balance of an item last; empty where nobody has. */
export const lastTold = (item: Pick<Asset, 'told_at' | 'corrections'> | undefined): string =>
  item?.told_at ?? item?.corrections?.at(-1)?.at ?? '';

export const sectionOptions = (sections: readonly AssetSection[]): SelectOption[] => [
  { value: '', label: tx('— без раздела —') },
  ...sections.map(({ id, name }) => ({ value: id, label: name })),
];

/** The serial numbers to keep. Older items have a single one and no list. */
export function serialNumberList(
  list: readonly (string | null)[] | null | undefined,
  single?: string | null,
): string[] {
  const filled = (texts: readonly (string | null | undefined)[]) => texts.flatMap((text) => text?.trim() || []);
  const listed = [...new Set(filled(list ?? []))].slice(0, SERIAL_NUMBERS_MAX);
  return listed.length > 0 ? listed : filled([single]);
}
