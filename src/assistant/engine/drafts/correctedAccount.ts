/*
 * Turns the places in a correction of a money movement into the account the money belongs on. Both
 * place names are looked up among the accounts that are not debts, then sorted into the movement's
 * own side and the opposite side, and the own side is tried first. The result is still a set of
 * changes: on another account, on the other half of a transfer, or with the found names written in
 * full.
 */
import { isDebt, isMoneyAccount } from '../../../core/money/ledger.ts';
import { findAssets } from '../../../core/warehouse/findAssets.ts';
import { isOutgoingEventType } from '../../../core/warehouse/stockVocabulary.ts';
import type { Asset, InventoryEvent } from '../../../core/warehouse/warehouseTypes.ts';
import type { InventoryEventDraft } from './eventDraft.ts';

/**
 * A correction whose places name another account moves the money there: «не из кассы, а со Сбера», «с кассы на Сбер». Only
 * written down as a place, it would leave both balances as they were.
 */
export function onNamedAccount(
  changes: InventoryEventDraft,
  movement: InventoryEvent,
  assets: readonly Asset[],
): InventoryEventDraft {
  const accounts = assets.filter((asset) => isMoneyAccount(asset) && !isDebt(asset));
  const own = accounts.find(({ id }) => id === movement.asset_id);
  const { source_location, target_location, ...others } = changes;
  // A correction that already names another item wins over its places; a field it leaves out
  // counts as unchanged.
  const isOnOther = (changes.asset_id ?? own?.id) !== own?.id || (changes.asset_name ?? own?.name) !== own?.name;
  if (!own || isOnOther) return changes;
  const on = ({ id, name }: Asset) => ({ ...others, asset_id: id, asset_name: name });

  const [from, to] = [source_location, target_location].map((name) => accountCalled(name, accounts));
  // For an outgoing movement on the till, «не из кассы, а со Сбера» makes the source `here`, and
  // being another account it takes the movement over.
  const [here, there] = isOutgoingEventType(movement.event_type) ? [from, to] : [to, from];
  if (here && here !== own) return on(here);
  // Here the own side is either unnamed or the same account. If the far account is already
  // recorded, the places are dropped; otherwise the other half's id redirects the change to that
  // half.
  if (movement.half_of === 'transfer' && there) {
    const isThere = [movement.source_location, movement.target_location].includes(there.name);
    return isThere ? others : { ...on(there), id: movement.other_half_id ?? undefined };
  }
  if (here && there) return on(there);
  return { ...changes, ...(from && { source_location: from.name }), ...(to && { target_location: to.name }) };
}

/**
 * An ambiguous name counts as not found, so money is not moved on a guess.
 */
function accountCalled(name: string | undefined, accounts: readonly Asset[]): Asset | undefined {
  const found = name ? findAssets(accounts, name) : [];
  return found.length === 1 ? found[0] : undefined;
}
