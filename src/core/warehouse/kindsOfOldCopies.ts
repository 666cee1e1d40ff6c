import { kindFromWords } from './kindFromWords.ts';
import type { WarehouseRows } from './portions.ts';
import type { Asset, AssetSection, InventoryEvent } from './warehouseTypes.ts';

// Devices hold copies and unsent rows of versions that knew no kinds. They get theirs as they are read, and no reader
// has to know of it.

type Row = WarehouseRows[keyof WarehouseRows];

const isItem = (row: Row): row is Asset => 'quantity' in row;
/** What a movement kept of its item, when it is one. */
const keptItem = (row: Row) => (row as InventoryEvent).deleted_item;

export function lacksKind(row: Row): boolean {
  const item = isItem(row) ? row : keptItem(row);
  return Boolean(item && !item.kind);
}

export function withKinds<Kept extends Row>(rows: readonly Kept[], sections: readonly AssetSection[]): Kept[] {
  const names = new Map(sections.map(({ id, name }) => [id, name]));
  return rows.map((row) => {
    if (!lacksKind(row)) return row;
    if (isItem(row)) return { ...row, kind: kindFromWords(row, names.get(row.section_id ?? '')) };
    const kept = keptItem(row);
    const kind = kindFromWords({ ...kept, name: (row as InventoryEvent).asset_name });
    return { ...row, deleted_item: { ...kept, kind } };
  });
}

const DEBT_CHOICE = 'Долг / Обязательство';
const ACCOUNT_CHOICES = ['Банк', 'Касса', 'Бюджет', 'Подотчет', DEBT_CHOICE];

/**
 * An edit that waits to be sent. In the form of an account the category alone used to make it a debt; all other edits of a
 * category come with an `asset_type`.
 */
export function withChosenKind(edit: Record<string, unknown>): Record<string, unknown> {
  const isOldChoice = !('kind' in edit || 'asset_type' in edit) && ACCOUNT_CHOICES.includes(String(edit.category));
  return isOldChoice ? { ...edit, kind: edit.category === DEBT_CHOICE ? 'debt' : 'account' } : edit;
}
