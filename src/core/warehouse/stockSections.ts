import { isStockItem } from './stockItems.ts';
import type { Asset } from './warehouseTypes.ts';

/** The sections for goods: all but those in which accounts and debts stand alone. */
export function stockSections<Section extends { id: string }>(
  sections: readonly Section[],
  assets: readonly Pick<Asset, 'kind' | 'section_id'>[],
): Section[] {
  const [stock, money] = [new Set<string | null>(), new Set<string | null>()];
  for (const item of assets) (isStockItem(item) ? stock : money).add(item.section_id);
  return sections.filter(({ id }) => stock.has(id) || !money.has(id));
}
