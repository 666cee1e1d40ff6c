/*
 * Carries out what the assistant was asked to do with movements of stock and money: booking one,
 * correcting one or cancelling one. An executor first settles which card or movement is meant;
 * where a quantity is booked or corrected, it is checked against what the item holds before the
 * write, so a refusal is thrown in time. The payload is shared state: the picked id, the mark of a
 * found movement and the amounts as spoken go back into it, and a second run and the closing reply
 * work from them.
 */
import { tx } from '../../../core/i18n/translate.ts';
import { isMoneyAccount, isTransferEvent } from '../../../core/money/ledger.ts';
import { isBrowserOffline } from '../../../core/offline/connectivity.ts';
import { otherHalfId } from '../../../core/records/ids.ts';
import { trimText } from '../../../core/text/normalizeText.ts';
import { loadAssistantWarehouse, readLiveStock } from '../../../core/warehouse/assistantWarehouse.ts';
import { type CountedElsewhere, countedElsewhere } from '../../../core/warehouse/countedElsewhere.ts';
import { findMoved } from '../../../core/warehouse/findAssets.ts';
import { availableFor, findShortage, takesMore } from '../../../core/warehouse/findShortage.ts';
import { addMovement, changeMovement, removeMovement } from '../../../core/warehouse/movements.ts';
import {
  absQuantity,
  isCancelledInventoryEvent,
  isOutgoingEventType,
} from '../../../core/warehouse/stockVocabulary.ts';
import { loadCachedList } from '../../../core/warehouse/warehouseCache.ts';
import type { Asset, InventoryEvent } from '../../../core/warehouse/warehouseTypes.ts';
import { changedAmount } from '../../engine/actions/changedAmount.ts';
import { moneyAssetKind } from '../../engine/actions/moneyAssetKind.ts';
import { halvesOf } from '../../engine/drafts/betweenShelves.ts';
import { onNamedAccount } from '../../engine/drafts/correctedAccount.ts';
import { completeEventDraft, type InventoryEventDraft } from '../../engine/drafts/eventDraft.ts';
import { isEventEditRequest, pickEventToEdit } from '../../engine/drafts/eventEdit.ts';
import { withKnownRoute } from '../../engine/drafts/movementRoute.ts';
import type { ActionPayload, ActionRecord } from '../../engine/orchestrator/requestTypes.ts';
import { findMoneyAccount } from '../../engine/parser/money/accounts.ts';
import { askForSection, chooseCard } from '../../engine/parser/whichItem.ts';
import { isNotifyTeamRequest } from '../../engine/requests/notifyTeam.ts';
import { type ActionRun, createOnce, type Executor, keepInPayload, newRowId } from './actionRun.ts';
import { linkCardToRecord } from './carrierMessage.ts';
import { orFromDevice, readAsset, readRow } from './findRecord.ts';
import { amountInBooks, spokenCurrency, storedQuantity, takeFromAccount } from './spokenMoney.ts';

/**
 * Books one record, or two when the draft has `_arrives_on`: the half that leaves and the half
 * that arrives. What it returns is the result of the first half; the second is tied to it by an id
 * derived from the first.
 */
export const createMovement: Executor = async (run) => {
  const { payload, workspaceId } = run;
  const draft = completeEventDraft(withKnownRoute(payload, await readLiveStock(workspaceId)));
  if (!draft) throw new Error('Не собрала операцию: нужна позиция с учёта и количество. Заглушку +1 не пишу.');
  // To move money is an operation of its own, and a movement with its mark would only be half of one.
  if (isTransferEvent(draft as { event_type: string })) throw new Error(TRANSFER_IS_ONE);
  const id = await newRowId(run, 'event_id');
  // Without `_arrives_on` the array has one element, so `arrival` is undefined and both steps that
  // depend on it are skipped.
  const [movement, arrival] = draft._arrives_on ? halvesOf(draft) : [draft];
  // Must come before the first write: a refusal between the two halves would leave the departure
  // booked with nothing to match it.
  if (arrival) await checkArrival(workspaceId, arrival);
  const write = (rowId: string, half: InventoryEventDraft) =>
    createOnce(run, { table: 'inventory_events', id: rowId }, () => recordMovement(run, rowId, half));
  // The departure is awaited first. If it is refused for a shortage, the arrival is never tried,
  // and no stock appears from nowhere.
  const created = await write(id, movement);
  if (arrival) await write(otherHalfId(id), { ...arrival, _second_half_of: id });
  payload.event_type = draft.event_type;
  // The payload is spread last, so the name, unit and spoken quantity that `recordMovement` has
  // put there win over those of the draft.
  linkCardToRecord(run, id, { ...draft, ...payload });
  return { ...created };
};

const TRANSFER_IS_ONE = 'Перевод выполняется одной операцией. Укажите сумму, счёт списания и счёт зачисления.';

/** Its card or shelf was deleted while the transfer waited: what has left one shelf would be on none. */
async function checkArrival(workspaceId: string, arrival: InventoryEventDraft): Promise<void> {
  // A card that exists but lies in no section is refused as well, since the arrival has to land on
  // a shelf.
  if ((await findMovedItem(workspaceId, arrival))?.section_id) return;
  const [name, place] = [arrival.asset_name, arrival.target_location].map(trimText);
  throw new Error(tx('В разделе «{place}» больше нет карточки «{name}». Повторите перемещение.', { name, place }));
}

/**
 * Books one half. `refuseUnknown` never returns, so past that line there is a card, and its own id
 * and name replace whatever the draft carried.
 */
async function recordMovement(run: ActionRun, id: string, draft: InventoryEventDraft) {
  const { action, payload, workspaceId } = run;
  const item = (await findMovedItem(workspaceId, draft)) ?? (await refuseUnknown(workspaceId, draft));
  // The sign is dropped, as the event type tells the direction: both -5 and 5 are spoken as 5.
  const spoken = absQuantity(draft.quantity_change);
  const movement = {
    ...draft,
    asset_id: item.id,
    asset_name: item.name,
    id,
    quantity_change: coveredQuantity(item, draft, workspaceId),
    silent: !isNotifyTeamRequest(action.message),
  };
  const created = await addMovement(workspaceId, movement, item.quantity);

  // The closing reply is worded from the payload, and has to tell what was written.
  const unit = trimText(draft.unit) || amountInBooks(spoken, item, workspaceId).unit;
  // The spoken amount goes back, not the stored one, so a sum named in another currency is told as
  // it was said. A missing unit is taken from the item's own books.
  Object.assign(payload, { quantity_change: spoken, asset_name: movement.asset_name, unit });
  const elsewhere = await countedElsewhere(workspaceId, movement);
  return { ...created, ...(elsewhere && { remark: howToKeepThere(elsewhere, movement.quantity_change) }) };
}

/**
 * Words the hint for goods moved under a shelf's name while their card is kept elsewhere. A card
 * without a section needs one command, to be put there. Otherwise two are needed, and the new card
 * starts at 0 because the transfer brings the goods in: created with 5 and then given 5, the shelf
 * would show 10.
 */
function howToKeepThere({ card: { name, unit }, own, shelf }: CountedElsewhere, quantity: number): string {
  if (!own) return `На учёте по-прежнему без раздела. Чтобы видеть там, скажите «Положи ${name} в раздел ${shelf}»`;
  const newCard = `«Добавь позицию ${name} 0 ${unit} в раздел ${shelf}»`;
  const transfer = `«Перемести ${quantity} ${unit} ${name} с полки ${own} на полку ${shelf}»`;
  return `На учёте по-прежнему в разделе «${own}». Чтобы вести отдельно, скажите ${newCard}, затем ${transfer}`;
}

/** The quantity to write; what takes more than there is, is refused. A correction gives back what it had taken. */
function coveredQuantity(
  item: Asset,
  { event_type = '', quantity_change, unit }: InventoryEventDraft,
  workspaceId: string,
  corrected?: InventoryEvent,
): number {
  // Goods that fall short are refused here. Money goes on to `takeFromAccount` just when an
  // outgoing sum exceeds what is available, with the amount as spoken and its currency. For
  // example, an account holds 100 and an issue of 30 is corrected to 120: the 30 counts as given
  // back, 130 is available, and 120 passes.
  const spoken = absQuantity(quantity_change);
  const stored = storedQuantity(spoken, unit, item, workspaceId);
  const moved = { event_type, quantity_change: stored };
  if (!isMoneyAccount(item)) {
    const shortage = findShortage(moved, item, corrected);
    if (shortage) throw new Error(shortage);
    return stored;
  }
  if (!isOutgoingEventType(event_type) || !takesMore(moved, item, corrected)) return stored;
  // The copy shows the account as if the corrected movement had not been made, so its old sum
  // isn't held against the new one.
  const account = { ...item, quantity: availableFor(item, corrected) };
  return takeFromAccount(account, spoken, spokenCurrency(unit, workspaceId));
}

/** Says of goods and accounts that nobody has entered what the assistant says of them when it is told of them directly. */
async function refuseUnknown(workspaceId: string, draft: InventoryEventDraft): Promise<never> {
  // The two lookups are called for the refusals they throw, and their results are dropped. The
  // last throw covers the case where neither refuses, and keeps the promise of `never`.
  const context = { ...(await readLiveStock(workspaceId)), events: [], workspaceId };
  const name = trimText(draft.asset_name);
  const kind = moneyAssetKind(draft);
  if (kind) findMoneyAccount(context, name, kind);
  else askForSection(name, context);
  throw new Error(tx('Не нашла ресурс «{name}».', { name }));
}

/** The item by its id, else the one that the name means, on the shelf that the movement speaks of. */
export async function findMovedItem(workspaceId: string, movement: ActionPayload): Promise<Asset | undefined> {
  const [id, name] = [movement.asset_id, movement.asset_name].map(trimText);
  // An id settles the matter: if its card is missing or archived the answer is undefined, and the
  // name is not tried, so nothing is booked on a namesake.
  const known = id ? await readAsset(workspaceId, id) : undefined;
  // It was deleted while its card waited.
  if (id || !name) return known?.is_archived ? undefined : known;
  const context = { ...(await readLiveStock(workspaceId)), events: [], workspaceId };
  const found = findMoved(context.assets, name, movement, context.sections);
  // Several matches are left to `chooseCard`. The chosen card is then read by its id, so both ways
  // end in the same reading.
  return found.length > 0 ? readAsset(workspaceId, chooseCard(found, context).id) : undefined;
}

/**
 * A payload that says the movement is cancelled means deletion. Otherwise the id is settled first,
 * and `run.payload` is read after that.
 */
export const updateMovement: Executor = async (run) =>
  isCancelledInventoryEvent(run.payload)
    ? deleteMovement(run)
    : editMovement(run, await movementIdOf(run), run.payload);

export const deleteMovement: Executor = async (run) => {
  const id = await movementIdOf(run);
  // Offline the row can't be looked up, so it is taken to be there.
  const isThere = isBrowserOffline() || (await readRow('inventory_events', run.workspaceId, id)) !== undefined;
  // By this mark a second run tells a movement that the first has cancelled from one that never was.
  if (isThere) await keepInPayload(run, { _was_found: true });
  // A movement found now is removed. One that is missing but marked was removed by an earlier run,
  // so the same success is told again. One that is missing and unmarked still goes to
  // `removeMovement`, whose outcome decides.
  if (isThere || !run.payload._was_found) await removeMovement(run.workspaceId, id);
  const summary = tx('Операция отменена');
  run.session.toast.success(summary);
  return { id, offline: false, summary: `${summary}.` };
};

/** The choice stays in the payload: once «последнюю» is cancelled, a second run would pick the one before it. */
async function movementIdOf(run: ActionRun): Promise<string> {
  const { action, payload, workspaceId } = run;
  // An id already in the payload wins, and the message isn't searched. Otherwise the pick is kept
  // in the payload, where the check below finds it.
  if (!trimText(payload.id) && isEventEditRequest(action.message)) {
    const { assets, events } = await loadAssistantWarehouse(workspaceId);
    const picked = pickEventToEdit(events, action.message, { assets, speakerId: run.userId });
    if (picked) await keepInPayload(run, { id: picked.id });
  }
  if (!trimText(payload.id)) throw new Error('Не нашла операцию для правки. Назови позицию или скажи «последнюю».');
  return trimText(payload.id);
}

/**
 * These are taken whenever the key is present, so they can be emptied: `{ note: null }` writes an
 * empty note, while an empty `event_type` or `asset_name` is left out of the patch.
 */
const TEXT_FIELDS = ['source_location', 'target_location', 'note'];

async function editMovement(run: ActionRun, movementId: string, given: ActionPayload): Promise<ActionRecord> {
  const { workspaceId } = run;
  const meant = await readMovement(workspaceId, movementId);
  const { assets } = await readLiveStock(workspaceId);
  const fields = meant ? onNamedAccount({ ...given, id: movementId }, meant, assets) : given;
  // `onNamedAccount` may point to another movement than the one first meant. From here on `id` and
  // `previous` have to belong together, hence the second reading.
  const id = trimText(fields.id) || movementId;
  const previous = id === movementId ? meant : await readMovement(workspaceId, id);
  const newItem = await findMovedItem(workspaceId, fields);
  // Later spreads win: places given outright override those renamed for the new account, and the
  // found card overrides the id and name as spoken.
  const patch: ActionPayload = {
    ...(newItem && previous && placesOnOtherAccount(previous, newItem)),
    ...(trimText(fields.event_type) && { event_type: trimText(fields.event_type) }),
    ...Object.fromEntries(TEXT_FIELDS.filter((key) => key in fields).map((key) => [key, String(fields[key] ?? '')])),
    ...(trimText(fields.asset_name) && { asset_name: trimText(fields.asset_name) }),
    ...(trimText(fields.asset_id) && { asset_id: trimText(fields.asset_id) }),
    ...(newItem && { asset_id: newItem.id, asset_name: newItem.name }),
  };
  const item = newItem ?? (previous?.asset_id ? await readAsset(workspaceId, previous.asset_id) : undefined);
  const quantity = absQuantity(fields.quantity_change);
  const event_type = trimText(patch.event_type ?? previous?.event_type);
  if (item && quantity > 0) {
    const draft = { event_type, quantity_change: quantity, unit: trimText(fields.unit) };
    patch.quantity_change = coveredQuantity(item, draft, workspaceId, previous);
  } else if (item && previous) {
    // No new quantity was given, but the type or the item may have changed, so the old quantity is
    // checked against them. The call is made for its refusal and its result is dropped. A stored
    // sum is passed with ₽ named, goods with no unit.
    const unit = isMoneyAccount(item) ? '₽' : '';
    coveredQuantity(item, { event_type, quantity_change: previous.quantity_change, unit }, workspaceId, previous);
  }

  const { offline } = await changeMovement(workspaceId, id, patch);
  // Without the earlier record or a new quantity there is no before and after to tell, so the
  // summary is left out.
  if (!previous || patch.quantity_change === undefined) return { id, offline };
  const [before, after] = [previous.quantity_change, patch.quantity_change].map((stored) =>
    amountInBooks(Number(stored), item, workspaceId),
  );
  const name = trimText(patch.asset_name ?? previous.asset_name);
  return { id, offline, summary: `«${name}»: ${changedAmount(before, after)}` };
}

/** Money is booked as «Касса → расход»: on another account the old name would stay there. */
const placesOnOtherAccount = (previous: InventoryEvent, account: Asset): ActionPayload =>
  isMoneyAccount(account)
    ? Object.fromEntries(
        (['source_location', 'target_location'] as const)
          .filter((place) => previous[place] && previous[place] === previous.asset_name)
          .map((place) => [place, account.name]),
      )
    : {};

const readMovement = (workspaceId: string, id: string): Promise<InventoryEvent | undefined> =>
  orFromDevice(
    () => readRow<InventoryEvent>('inventory_events', workspaceId, id),
    async () => (await loadCachedList(workspaceId, 'events')).find((event) => event.id === id),
  );
