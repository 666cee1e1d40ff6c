import { pacedFilter } from '../live/pacedMap.ts';
import { periodTest, type ReportPeriod } from '../time/moscowDays.ts';
import { deletedItemOf } from '../warehouse/deletedItem.ts';
import type { Asset, InventoryEvent } from '../warehouse/warehouseTypes.ts';
import { isCashFlowEvent, isDebt, isMoneyAccount } from './ledger.ts';
import { DEBT_PAYMENT_MARK } from './moneyNote.ts';

type BookItem = Pick<Asset, 'id' | 'kind' | 'is_archived'>;
type BookEvent = Pick<InventoryEvent, 'asset_id' | 'deleted_item' | 'event_type' | 'note' | 'created_at'>;

export interface CashBook<Item = Asset, Event = InventoryEvent> {
  /** Like the debts, without archived ones and with today's balances. */
  accounts: Item[];
  debts: Item[];
  /** Those of the period, in the warehouse's order. */
  operations: Event[];
}

/** The money within a warehouse. Screens and reports all take it from here, so that they tell the same figures. */
export async function readCashBook<Item extends BookItem, Event extends BookEvent>(
  warehouse: { assets: Item[]; events: Event[] },
  period: ReportPeriod,
): Promise<CashBook<Item, Event>> {
  const items = await pacedFilter(warehouse.assets, isMoneyAccount);
  const ids = new Set(items.map(({ id }) => id));
  const goods = new Set((await pacedFilter(warehouse.assets, (item) => !isMoneyAccount(item))).map(({ id }) => id));
  const debtIds = new Set(items.filter(isDebt).map(({ id }) => id));
  const open = items.filter((item) => !item.is_archived);
  const isInPeriod = periodTest(period);
  return {
    accounts: open.filter(({ id }) => !debtIds.has(id)),
    debts: open.filter(({ id }) => debtIds.has(id)),
    operations: await pacedFilter(
      warehouse.events,
      (event) =>
        // Whatever their notes say, goods are no money.
        !goods.has(event.asset_id ?? '') &&
        deletedItemOf(event)?.kind !== 'goods' &&
        isCashFlowEvent(event, ids, debtIds) &&
        !loweredDeletedDebt(event) &&
        isInPeriod(event.created_at),
    ),
  };
}

/** It carries the tags of its payment, which would count twice once the debt is gone. */
const loweredDeletedDebt = ({ asset_id, note }: BookEvent): boolean =>
  !asset_id && Boolean(note?.startsWith(DEBT_PAYMENT_MARK));
