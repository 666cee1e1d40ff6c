/*
 * Ties together the stock screen: it loads the goods and movements, picks one of two lists, and
 * hosts the item card and the dialogs over them. The view says which list is shown and for which
 * day; for a past day the balances are worked out from the goods and the movements, provided the
 * device holds enough of these. The lists and the frame's controls get the same bundle of data,
 * view, rights and `show`, so a dialog asked for from any of them opens in one place. The card and
 * the dialog are tracked apart, which lets a dialog open above a card that stays.
 */
import { useMemo } from 'react';
import { useLanguage } from '../../../core/i18n/useLanguage.ts';
import { navigate } from '../../../core/navigation/views.ts';
import { useOfflineStatus } from '../../../core/offline/useOfflineStatus.ts';
import { addMoscowDays } from '../../../core/time/moscowDays.ts';
import { hasMovementsSince } from '../../../core/warehouse/heldWarehouse.ts';
import { eventTypeLabel, INVENTORY_EVENT_TYPES } from '../../../core/warehouse/stockVocabulary.ts';
import type { Asset } from '../../../core/warehouse/warehouseTypes.ts';
import { useTeamEditPermission } from '../../../core/workspace/useTeamEditPermission.ts';
import { useWorkspace } from '../../../core/workspace/workspaceContext.ts';
import { useOpenCardRequest } from '../../../ui/cards/useOpenCardRequest.ts';
import { DropdownSelect } from '../../../ui/controls/DropdownSelect.tsx';
import { PeriodFilterButton } from '../../../ui/controls/PeriodFilterButton.tsx';
import { useOpenedDialog } from '../../../ui/dialogs/useOpenedDialog.ts';
import { FrameSlot } from '../../../ui/layout/FrameSlot.tsx';
import { ListState } from '../../../ui/layout/ListState.tsx';
import type { TabChrome } from '../../../ui/layout/tabChrome.ts';
import { hapticScan } from '../../../ui/motion/haptics.ts';
import { BalancesList } from './BalancesList.tsx';
import { MovementsList } from './MovementsList.tsx';
import { stockMovementTest } from './movementDays.ts';
import { type StockDialog, StockDialogs } from './StockDialogs.tsx';
import { StockItemDrawer } from './StockItemDrawer.tsx';
import { balancesAt, countAlerts } from './stockGroups.ts';
import { useOpenItem } from './useOpenItem.ts';
import { useStockChrome } from './useStockChrome.tsx';
import { type StockData, useStockData } from './useStockData.ts';
import { type StockView, useStockView } from './useStockView.ts';

interface StockTabProps {
  active?: boolean;
  onChrome?: (chrome: TabChrome) => void;
}

/** The goods of the current space: their balances and their movements. The frame creates it anew for each space. */
export function StockTab({ active = true, onChrome }: StockTabProps) {
  useLanguage();
  const workspaceId = useWorkspace().currentWorkspaceId ?? '';
  // Two separate permissions: `canEdit` is the general one, while `canRecord` is asked for the
  // 'ops' kind, so a user may hold one without the other.
  const rights = { canEdit: useTeamEditPermission(), canRecord: useTeamEditPermission({ kind: 'ops' }) };
  const stock = useStockData(workspaceId, active);
  const isOffline = useOfflineStatus();
  const view = useStockView(workspaceId);
  const { asked, show, close } = useOpenedDialog<StockDialog>();
  const card = useOpenItem(stock.itemsById);

  const { goods, events, deletedItems } = stock;
  const { pastDay } = view;
  // Balances at the end of a day need the movements from the next day on: for the 10th, everything
  // since the 11th. An empty `pastDay` means today, which needs none of this.
  const lacksMovements = pastDay !== '' && !hasMovementsSince(stock, addMoscowDays(pastDay, 1));
  // Falls back to today's goods while movements are lacking, but the balances list isn't drawn in
  // that case, so they don't pass for the past day's.
  const items = useMemo(
    () => (pastDay && !lacksMovements ? balancesAt(goods, events, pastDay, deletedItems) : goods),
    [goods, events, pastDay, deletedItems, lacksMovements],
  );
  const alerts = useMemo(() => countAlerts(items), [items]);

  // Offline the request below waits for the movements, online for the balances. It has to wait,
  // since `itemsById` decides whether an event belongs to the stock, and a half-loaded map could
  // send it to the wrong screen.
  const waitsForRows = (isOffline ? stock.movementsState : stock.balancesState).isLoading;
  const listProps = { stock, view, rights, show };
  useStockChrome(listProps, alerts.low, onChrome);
  // Handles a request to open the card of an event. One that fails the stock test leads to the
  // cash tab; any other switches to the movements first and then opens its form, so that the
  // matching list lies beneath the dialog.
  useOpenCardRequest('inventory', active && !waitsForRows, events, (event) => {
    // The form for goods would turn a payment into a delivery.
    if (!stockMovementTest(stock.itemsById)(event)) return navigate({ view: 'tasks', tab: 'kassa' });
    view.setList('inventory');
    show({ kind: 'editMovement', event });
  });

  // The keys matter. The drawer's key is the item's id, so one item's state doesn't leak into the
  // next; the dialog's is the number of the request, so each opening starts from fresh state, even
  // for the same item. A closed dialog stays mounted while `asked` remains, with `open` false.
  // Both depend on `active`, as they would otherwise show over another tab.
  return (
    <>
      <PinnedFilters view={view} />
      <div data-tour="resources-list">
        {view.list === 'assets' && lacksMovements && <MovementsMissing stock={stock} />}
        {view.list === 'assets' && !lacksMovements && (
          <BalancesList {...listProps} items={items} alerts={alerts} openId={card.openId} onOpen={card.open} />
        )}
        {view.list === 'inventory' && <MovementsList {...listProps} />}
      </div>
      {/* It would lie over whatever is shown in place of the stock. */}
      {active && card.item && (
        <StockItemDrawer
          key={card.item.id}
          asset={card.item}
          isDeleted={card.isDeleted && !isDeleting(card.item, asked)}
          assets={stock.assets}
          sections={stock.sections}
          rights={rights}
          onClose={card.close}
          onDeleteRequest={(item) => show({ kind: 'deleteItem', item })}
          onLabelRequest={(item) => {
            hapticScan();
            show({ kind: 'label', item });
          }}
        />
      )}
      {asked && (
        <StockDialogs
          key={`dialog-${asked.number}`}
          dialog={asked.dialog}
          open={asked.isOpen && active}
          onClose={close}
          stock={stock}
          canEdit={rights.canEdit}
          onItemDeleted={card.close}
        />
      )}
    </>
  );
}

/** The user is deleting it here, and knows. */
const isDeleting = ({ id }: Asset, asked: { dialog: StockDialog; isOpen: boolean } | null): boolean =>
  asked?.isOpen === true && asked.dialog.kind === 'deleteItem' && asked.dialog.item.id === id;

/** In place of the balances of a past day, which follow from all movements since. */
function MovementsMissing({ stock: { movementsState } }: { stock: StockData }) {
  // The loading flag is replaced: as long as there is no trouble the list counts as loading, and
  // once there is, the state's own trouble comes through. `isKnown: false` keeps the gap from
  // being presented as a stock known to be empty.
  const { tx } = useLanguage();
  return (
    <ListState
      list={{ ...movementsState, isLoading: !movementsState.trouble, isKnown: false }}
      isEmpty
      offlineText={tx('Нет интернета, а для остатков на этот день на устройстве не хватает операций.')}
    >
      {null}
    </ListState>
  );
}

/** The period also shows above balances of a past day, which would otherwise pass for today's. */
function PinnedFilters({ view }: { view: StockView }) {
  const { tx } = useLanguage();
  const isMovements = view.list === 'inventory';
  // Today's balances have nothing to filter, so the slot stays empty. Balances of a past day show
  // the period alone; the choice of type is added only for movements.
  if (!isMovements && !view.pastDay) return null;
  const types = [
    { value: 'all', label: tx('Все типы') },
    ...INVENTORY_EVENT_TYPES.map((value) => ({ value, label: eventTypeLabel(value) })),
  ];
  return (
    <FrameSlot name="pinned">
      <div className="flex flex-wrap items-center gap-2">
        <PeriodFilterButton filter={view.period} />
        {isMovements && (
          <DropdownSelect label={tx('Все типы')} value={view.type} options={types} onChange={view.setType} />
        )}
      </div>
    </FrameSlot>
  );
}
