import { tx } from '../i18n/translate.ts';
import { isDebt, isMoneyAccount } from '../money/ledger.ts';
import type { SelectOption } from '../text/selectOptions.ts';
import { SERIAL_NUMBERS_MAX } from './validate.ts';
import type { Asset, AssetSection, ItemIdentity } from './warehouseTypes.ts';

/** «Лист 2» comes before «Лист 10». */
export const { compare: compareItemNames } = new Intl.Collator('ru', { numeric: true, sensitivity: 'base' });

const isMoneyByItself = new WeakMap<ItemIdentity, boolean>();

/** The test for goods, which are neither an account nor a debt. Made once for a long list. */
export function stockItemTest(sections: readonly Pick<AssetSection, 'id' | 'name'>[]): (item: ItemIdentity) => boolean {
  const moneySections = new Set(sections.filter(({ name }) => isMoneyAccount({}, name)).map(({ id }) => id));
  return (item) => {
    if (!isMoneyByItself.has(item)) isMoneyByItself.set(item, isMoneyAccount(item) || isDebt(item));
    return !isMoneyByItself.get(item) && !moneySections.has(item.section_id ?? '');
  };
}

export const isLowStock = ({ quantity, min_quantity }: Pick<Asset, 'quantity' | 'min_quantity'>): boolean =>
  Number(min_quantity) > 0 && quantity <= Number(min_quantity);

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
