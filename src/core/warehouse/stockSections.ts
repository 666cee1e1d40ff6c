import { isStockItem } from './stockItems.ts';
import type { Asset } from './warehouseTypes.ts';

/** The sections for goods: all but that of the accounts and those in which accounts and debts stand alone. */
export function stockSections<Section extends { id: string; is_money?: boolean }>(
  sections: readonly Section[],
  assets: readonly Pick<Asset, 'kind' | 'section_id'>[],
): Section[] {
  const [stock, money] = [new Set<string | null>(), new Set<string | null>()];
  for (const item of assets) (isStockItem(item) ? stock : money).add(item.section_id);
  return sections.filter(({ id, is_money }) => stock.has(id) || !(is_money || money.has(id)));
}
