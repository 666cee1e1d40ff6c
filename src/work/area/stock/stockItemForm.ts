import type { ChangeableField } from '../../../core/activity/activityLabels.ts';
import { tx } from '../../../core/i18n/translate.ts';
import { isSameValue } from '../../../core/records/sameValue.ts';
import { parseQuantityText, quantityText } from '../../../core/text/quantityText.ts';
import { serialNumberList } from '../../../core/warehouse/stockItems.ts';
import type { Asset } from '../../../core/warehouse/warehouseTypes.ts';
import { nextSortOrder } from './stockActions.ts';

export interface StockItemForm {
  name: string;
  description: string;
  status: string;
  category: string;
  /** Both as typed; an empty minimum is none. */
  quantity: string;
  minQuantity: string;
  unit: string;
  sectionId: string;
  serials: string[];
}

export const NEW_ITEM: StockItemForm = {
  name: '',
  description: '',
  status: 'available',
  category: 'material',
  quantity: '1',
  minQuantity: '',
  unit: 'шт',
  sectionId: '',
  serials: [],
};

export const formOfItem = (item: Asset): StockItemForm => ({
  name: item.name,
  description: item.description ?? '',
  status: item.status,
  category: item.category || 'other',
  quantity: quantityText(item.quantity),
  minQuantity: typeof item.min_quantity === 'number' ? quantityText(item.min_quantity) : '',
  unit: item.unit || NEW_ITEM.unit,
  sectionId: item.section_id ?? '',
  serials: serialNumberList(item.serial_numbers, item.serial_number),
});

/** The columns that the form stands for. */
export function itemColumns(form: StockItemForm) {
  const serials = serialNumberList(form.serials);
  return {
    name: form.name.trim(),
    description: form.description.trim(),
    status: form.status,
    category: form.category,
    asset_type: form.category,
    quantity: parseQuantityText(form.quantity),
    min_quantity: form.minQuantity.trim() ? parseQuantityText(form.minQuantity) : null,
    unit: form.unit,
    section_id: form.sectionId || null,
    serial_numbers: serials,
    serial_number: serials.at(0) ?? null,
  } satisfies Partial<Record<ChangeableField | 'asset_type', unknown>>;
}

/** The columns in which the form differs from the item that it was opened with. */
export function itemPatch(form: StockItemForm, baseline: Asset): Partial<Asset> {
  const before: Record<string, unknown> = itemColumns(formOfItem(baseline));
  const columns = Object.entries(itemColumns(form));
  return Object.fromEntries(
    columns.filter(([name, value]) => Number.isNaN(value) || !isSameValue(value, before[name])),
  );
}

/** Why these columns can't be written. Only what is written is judged: a balance in the red blocks no other change. */
export function findItemFault({ name, quantity, min_quantity }: Partial<Asset>): string | null {
  if (name === '') return tx('Укажите название ресурса');
  return (quantity ?? 0) >= 0 && (min_quantity ?? 0) >= 0 ? null : tx('Укажите корректное количество');
}

/** An item that enters a section stands last in it. */
export function placedLast<Columns extends Partial<Asset>>(columns: Columns, assets: readonly Asset[]): Columns {
  if (!columns.section_id) return columns;
  return { ...columns, sort_order: nextSortOrder(assets.filter((item) => item.section_id === columns.section_id)) };
}
