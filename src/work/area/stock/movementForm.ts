import { translateSentence } from '../../../core/i18n/sentences.ts';
import { keepTaskNoteVudo, stripTaskNoteVudo } from '../../../core/tasks/materials/taskNote.ts';
import { roundQuantity } from '../../../core/text/formatQuantity.ts';
import { quantityText } from '../../../core/text/quantityText.ts';
import { checkEventRoute, resolveEventRoute, routeFieldLabels } from '../../../core/warehouse/eventRoute.ts';
import { stockChange } from '../../../core/warehouse/stockVocabulary.ts';
import type { Asset, InventoryEvent } from '../../../core/warehouse/warehouseTypes.ts';

export interface MovementForm {
  type: string;
  assetId: string;
  /** As typed. */
  quantity: string;
  source: string;
  target: string;
  /** Without a task's mark. */
  note: string;
}

export const formOfMovement = (event: InventoryEvent): MovementForm => ({
  type: event.event_type,
  assetId: event.asset_id ?? '',
  quantity: quantityText(Math.abs(event.quantity_change)),
  source: event.source_location ?? '',
  target: event.target_location ?? '',
  note: stripTaskNoteVudo(event.note),
});

/** The places for another type or item. What the former shelf had filled in goes with it; what was typed stays. */
export function placesFor({ type, source, target }: MovementForm, shelf: string, formerShelf: string) {
  const typed = (place: string) => (place.trim() === formerShelf ? '' : place);
  return resolveEventRoute(type, shelf, typed(source), typed(target));
}

export const balanceAfter = (item: Asset, type: string, quantity: number): number =>
  roundQuantity(item.quantity + stockChange(type, quantity));

/** The columns that the form stands for. `stored` is the movement that it corrects. */
export const movementOf = (form: MovementForm, item: Asset, quantity: number, stored?: InventoryEvent) => ({
  asset_id: item.id,
  asset_name: item.name,
  event_type: form.type,
  quantity_change: quantity,
  source_location: form.source.trim(),
  // A field that the type hides says nothing.
  target_location: routeFieldLabels(form.type).target ? form.target.trim() : '',
  note: keepTaskNoteVudo(stored?.note, form.note),
});

export type Movement = ReturnType<typeof movementOf>;

export function routeQuestion(movement: Movement): string | null {
  const question = checkEventRoute(movement);
  return question && translateSentence(question);
}

export const changedColumns = (movement: Movement, stored: InventoryEvent): Partial<InventoryEvent> =>
  Object.fromEntries(Object.entries(movement).filter(([column, value]) => value !== stored[column as keyof Movement]));
