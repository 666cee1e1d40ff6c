import { tx } from '../../../core/i18n/translate.ts';
import { getBookCurrency } from '../../../core/money/bookCurrency.ts';
import { moneyUnitFor } from '../../../core/money/currencies.ts';
import { isMoneyAccount } from '../../../core/money/ledger.ts';
import { isBrowserOffline } from '../../../core/offline/connectivity.ts';
import { trimText } from '../../../core/text/normalizeText.ts';
import { loadRecentInventoryEvents } from '../../../core/warehouse/assistantWarehouse.ts';
import {
  offlineCreateInventoryEvent,
  offlineDeleteInventoryEvent,
  offlineUpdateInventoryEvent,
} from '../../../core/warehouse/movements.ts';
import {
  absQuantity,
  isCancelledInventoryEvent,
  isOutgoingEventType,
  negativeStockMessage,
} from '../../../core/warehouse/stockVocabulary.ts';
import { loadCachedList } from '../../../core/warehouse/warehouseCache.ts';
import type { Asset, InventoryEvent } from '../../../core/warehouse/warehouseTypes.ts';
import { type InventoryEventDraft, reconcileEventDraft } from '../../engine/drafts/eventDraft.ts';
import { isEventEditRequest, pickEventToEdit } from '../../engine/drafts/eventEdit.ts';
import type { ActionPayload, ActionRecord } from '../../engine/orchestrator/requestTypes.ts';
import { isNotifyTeamRequest } from '../../engine/requests/notifyTeam.ts';
import { type ActionRun, createOnce, type Executor, keepInPayload, newRowId } from './actionRun.ts';
import { linkCardToRecord } from './carrierMessage.ts';
import { listRecords, orFromDevice, pickByName, readAsset, readRow } from './findRecord.ts';
import { spokenCurrency, storedQuantity, takeFromAccount } from './spokenMoney.ts';

export const createMovement: Executor = async (run) => {
  const { action, payload, workspaceId } = run;
  // Only a correction looks at earlier movements.
  const recent = isEventEditRequest(action.message) ? await loadRecentInventoryEvents(workspaceId) : [];
  const draft = reconcileEventDraft(payload, action.message, recent);
  if (!draft) throw new Error('Не собрала операцию: нужна позиция с учёта и количество. Заглушку +1 не пишу.');

  if (draft.type === 'UPDATE_INVENTORY_EVENT_DRAFT') {
    const { id = '', ...fields } = draft.payload;
    const result = await editMovement(run, id, fields);
    linkCardToRecord(run, id, { ...recent.find((event) => event.id === id), ...fields });
    return result;
  }
  const movement = { ...payload, ...draft.payload };
  const id = await newRowId(run, 'event_id');
  const created = await createOnce(run, { table: 'inventory_events', id }, () => recordMovement(run, id, movement));
  linkCardToRecord(run, id, { ...movement, ...payload });
  return { ...created };
};

async function recordMovement(run: ActionRun, id: string, draft: InventoryEventDraft) {
  const { action, payload, workspaceId } = run;
  const item = await findMovedItem(workspaceId, draft);
  const spoken = absQuantity(draft.quantity_change);
  const movement = {
    ...draft,
    ...(item && { asset_id: item.id, asset_name: item.name }),
    id,
    quantity_change: item ? coveredQuantity(item, draft, workspaceId) : spoken,
    silent: !isNotifyTeamRequest(action.message),
  };
  const created = await offlineCreateInventoryEvent(workspaceId, movement, item?.quantity);

  // The closing reply is worded from the payload, and has to tell what was written.
  const unit = trimText(draft.unit) || (item && displayedUnit(item, workspaceId));
  Object.assign(payload, {
    event_type: draft.event_type,
    quantity_change: spoken,
    asset_name: movement.asset_name,
    unit,
  });
  return created;
}

const displayedUnit = (item: Asset, workspaceId: string): string =>
  isMoneyAccount(item) ? moneyUnitFor(getBookCurrency(workspaceId)) : item.unit;

/** The quantity to write; what takes more than there is, is refused. */
function coveredQuantity(item: Asset, draft: InventoryEventDraft, workspaceId: string): number {
  const spoken = absQuantity(draft.quantity_change);
  if (isMoneyAccount(item) && isOutgoingEventType(draft.event_type)) {
    return takeFromAccount(item, spoken, spokenCurrency(draft.unit, workspaceId));
  }
  const shortage = negativeStockMessage(item.quantity, draft.event_type, spoken, item.name);
  if (shortage) throw new Error(shortage);
  return storedQuantity(spoken, draft.unit, item, workspaceId);
}

/** The item by its id, else the one that the name means; a movement of an unknown name is kept under that name. */
async function findMovedItem(workspaceId: string, { asset_id, asset_name }: ActionPayload): Promise<Asset | undefined> {
  const name = trimText(asset_name);
  const id = trimText(asset_id) || (name && pickByName(await listRecords('assets', workspaceId), name)?.id);
  return id ? readAsset(workspaceId, id) : undefined;
}

export const updateMovement: Executor = async (run) =>
  isCancelledInventoryEvent(run.payload)
    ? deleteMovement(run)
    : editMovement(run, await movementIdOf(run), run.payload);

export const deleteMovement: Executor = async (run) => {
  const id = await movementIdOf(run);
  const isThere = isBrowserOffline() || (await readRow('inventory_events', run.workspaceId, id)) !== undefined;
  // By this mark a second run tells a movement that the first has cancelled from one that never was.
  if (isThere) await keepInPayload(run, { _was_found: true });
  if (isThere || !run.payload._was_found) await offlineDeleteInventoryEvent(run.workspaceId, id);
  const summary = tx('Операция отменена');
  run.session.toast.success(summary);
  return { id, offline: false, summary: `${summary}.` };
};

/** The choice stays in the payload: once «последнюю» is cancelled, a second run would pick the one before it. */
async function movementIdOf(run: ActionRun): Promise<string> {
  const { action, payload, workspaceId } = run;
  if (!trimText(payload.id) && isEventEditRequest(action.message)) {
    const picked = pickEventToEdit(await loadRecentInventoryEvents(workspaceId), action.message);
    if (picked) await keepInPayload(run, { id: picked.id });
  }
  if (!trimText(payload.id)) throw new Error('Не нашла операцию для правки. Назови позицию или скажи «последнюю».');
  return trimText(payload.id);
}

const TEXT_FIELDS = ['source_location', 'target_location', 'note'];

async function editMovement(run: ActionRun, id: string, fields: ActionPayload): Promise<ActionRecord> {
  const { workspaceId } = run;
  const previous = await readMovement(workspaceId, id);
  const newItem = await findMovedItem(workspaceId, fields);
  const patch: ActionPayload = {
    ...(trimText(fields.event_type) && { event_type: trimText(fields.event_type) }),
    ...Object.fromEntries(TEXT_FIELDS.filter((key) => key in fields).map((key) => [key, String(fields[key] ?? '')])),
    ...(trimText(fields.asset_name) && { asset_name: trimText(fields.asset_name) }),
    ...(trimText(fields.asset_id) && { asset_id: trimText(fields.asset_id) }),
    ...(newItem && { asset_id: newItem.id, asset_name: newItem.name }),
  };
  const item = newItem ?? (previous?.asset_id ? await readAsset(workspaceId, previous.asset_id) : undefined);
  const quantity = absQuantity(fields.quantity_change);
  if (quantity > 0) patch.quantity_change = storedQuantity(quantity, fields.unit, item, workspaceId);

  const { offline } = await offlineUpdateInventoryEvent(workspaceId, id, patch);
  return { id, offline };
}

const readMovement = (workspaceId: string, id: string): Promise<InventoryEvent | undefined> =>
  orFromDevice(
    () => readRow<InventoryEvent>('inventory_events', workspaceId, id),
    async () => (await loadCachedList(workspaceId, 'events')).find((event) => event.id === id),
  );
