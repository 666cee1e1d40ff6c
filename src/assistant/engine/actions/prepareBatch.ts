import { newUuid, otherHalfId, UUID_PATTERN } from '../../../core/records/ids.ts';
import { normalizeNameKey, trimText } from '../../../core/text/normalizeText.ts';
import { validateNewAsset } from '../../../core/warehouse/validate.ts';
import type { ActionPayload, ProposedAction } from '../orchestrator/requestTypes.ts';
import { firstText } from './firstText.ts';

interface NewItem {
  id: string;
  name: string;
  /** How other actions of the reply refer to the item. */
  link: string;
  hasQuantity: boolean;
  taken: number;
}

/**
 * Makes the actions of one reply fit together: new items get their ids, movements are bound to the item they mean and
 * run after it. A problem stops nothing here; it is written into the payload, and the executor fails that one action.
 */
export function prepareActionBatch(
  actions: readonly ProposedAction[],
  createId: () => string = newUuid,
): ProposedAction[] {
  const items: NewItem[] = [];
  const batch = actions.map((action) => ({ ...action, payload: { ...action.payload } }));
  for (const action of batch.filter(isNewItem)) {
    const { payload, item } = prepareItem(action.payload, createId);
    action.payload = payload;
    items.push(item);
  }
  for (const action of batch.filter(isMovement)) {
    action.payload = { ...action.payload, ...bindMovement(action.payload, items) };
  }
  joinHalves(batch.filter(isMovement), createId);
  for (const item of items.filter(({ hasQuantity, taken }) => !hasQuantity && taken > 0)) {
    // Goods that leave in the same reply were there before: the item must not start below zero.
    const creation = batch.find((action) => isNewItem(action) && action.payload.id === item.id);
    if (creation) creation.payload.quantity = item.taken;
  }
  return itemsFirst(batch);
}

const isNewItem = ({ type }: ProposedAction): boolean => type === 'CREATE_ASSET_DRAFT';
const isMovement = ({ type }: ProposedAction): boolean => type === 'CREATE_INVENTORY_EVENT_DRAFT';

function prepareItem(given: ActionPayload, createId: () => string): { payload: ActionPayload; item: NewItem } {
  const givenId = trimText(given.id);
  const id = UUID_PATTERN.test(givenId) ? givenId : createId();
  const link = firstText(given, 'client_ref', 'ref', 'asset_ref') || givenId || id;
  const section = firstText(given, 'section_name', 'section_match');
  const hasQuantity = trimText(given.quantity) !== '';
  return {
    payload: { ...validItem({ ...given, id }), client_ref: link, ...(section && { section_name: section }) },
    item: { id, name: trimText(given.name), link, hasQuantity, taken: 0 },
  };
}

function validItem(given: ActionPayload): ActionPayload {
  try {
    return { ...validateNewAsset(given) };
  } catch (failure) {
    const question = (failure instanceof Error && failure.message) || 'Уточни данные новой позиции.';
    return { ...given, description: given.description ?? '', _validation_error: question };
  }
}

/** The fields that tie a movement to the new item it means; none for an item that exists already. */
function bindMovement(event: ActionPayload, items: readonly NewItem[]): ActionPayload {
  if (/^\s*\[перевод\]/i.test(String(event.note ?? ''))) {
    return {
      _validation_error: 'Перевод выполняется одной операцией. Укажите сумму, счёт списания и счёт зачисления.',
    };
  }
  const link = firstText(event, 'asset_ref', 'depends_on_ref', 'client_ref');
  const name = trimText(event.asset_name);
  const candidates = candidatesOf(event, link, items);
  if (candidates.length > 1) {
    return { _dependency_error: `Неясно, к какой новой позиции относится операция «${name || link}».` };
  }
  const [item] = candidates;
  if (!item) return link ? { _dependency_error: `Не нашла создаваемую позицию по ссылке «${link}».` } : {};

  const quantity = Number(event.quantity_change);
  const leaves = event.event_type === 'issued' || event.event_type === 'written_off';
  if (leaves && Number.isFinite(quantity)) item.taken += Math.abs(quantity);
  return { asset_id: item.id, asset_name: item.name || name, _depends_on_asset_id: item.id };
}

/** Goods that leave one shelf and come to another stay one operation, whatever is corrected later. */
function joinHalves(movements: readonly ProposedAction[], createId: () => string): void {
  for (const [at, { payload }] of movements.entries()) {
    const first = movements[at - 1]?.payload;
    if (!payload._completes_last || !first) continue;
    first.event_id ??= createId();
    payload._second_half_of = first.event_id;
    payload.event_id = otherHalfId(String(first.event_id));
  }
}

function candidatesOf(event: ActionPayload, link: string, items: readonly NewItem[]): NewItem[] {
  if (link) return items.filter((item) => item.link === link || item.id === link);
  const id = trimText(event.asset_id);
  if (id) return items.filter((item) => item.id === id);
  const name = normalizeNameKey(event.asset_name);
  return name ? items.filter((item) => normalizeNameKey(item.name) === name) : [];
}

/** Every movement after its item; what depends on nothing keeps its place. */
function itemsFirst(batch: readonly ProposedAction[]): ProposedAction[] {
  const waiting = [...batch];
  const ordered: ProposedAction[] = [];
  const created = new Set<string>();
  while (waiting.length > 0) {
    const ready = waiting.findIndex(({ payload }) => {
      const item = trimText(payload._depends_on_asset_id);
      return !item || created.has(item);
    });
    const [next] = waiting.splice(Math.max(ready, 0), 1);
    if (isNewItem(next)) created.add(trimText(next.payload.id));
    ordered.push(next);
  }
  return ordered;
}
