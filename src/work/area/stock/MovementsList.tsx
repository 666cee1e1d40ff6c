/*
 * Shows stock movements in foldable day groups, narrowed by the period, type and search of the
 * view. Events pass through one combined test and a paced filter, then are grouped by day; each
 * row also gets the unit of its item, its author and a note when the event is still unsent. The
 * list can be incomplete in two ways, a filter that has not answered yet and held movements that
 * do not reach back to the start of the period, and both are kept apart from a truly empty result.
 */
import ArrowLeftRight from 'lucide-react/icons/arrow-left-right';
import { useMemo } from 'react';
import { tx } from '../../../core/i18n/translate.ts';
import { useDay } from '../../../core/live/useDay.ts';
import { useLoader } from '../../../core/live/useLoader.ts';
import { usePacedFilter } from '../../../core/live/usePacedFilter.ts';
import { describeUnsent } from '../../../core/offline/refusals.ts';
import { formatDayLabel } from '../../../core/time/dayLabels.ts';
import { toMoscowDate } from '../../../core/time/moscowDays.ts';
import { deletedItemOf } from '../../../core/warehouse/deletedItem.ts';
import { hasMovementsSince } from '../../../core/warehouse/heldWarehouse.ts';
import type { InventoryEvent } from '../../../core/warehouse/warehouseTypes.ts';
import { Button } from '../../../ui/controls/Button.tsx';
import { ListLabel } from '../../../ui/layout/ListLabel.tsx';
import { ListState } from '../../../ui/layout/ListState.tsx';
import { EmptyState } from '../../../ui/text/EmptyState.tsx';
import { NothingFound } from '../../../ui/text/NothingFound.tsx';
import { OlderMovementsMissing } from '../OlderMovementsMissing.tsx';
import { useUnsentMovements } from '../useUnsentMovements.ts';
import { FoldingGroups } from './FoldingGroups.tsx';
import { MovementRow } from './MovementRow.tsx';
import { authorQuestions, loadMovementAuthors } from './movementAuthors.ts';
import { groupByDay, movementTest, stockMovementTest } from './movementDays.ts';
import type { StockListProps } from './stockListProps.ts';

const ROW_HEIGHT = 78;

/** The movements of goods, day by day. */
export function MovementsList({ stock, view, rights, show }: StockListProps) {
  const { itemsById, movementsState: state } = stock;
  const { type, search } = view;
  const period = view.period.range;
  useDay(toMoscowDate);
  // Memoized so that the filter gets a new function only when the items, period, type or search
  // change. The asked-for test runs first, so an event outside the period or search is never
  // looked up among the goods.
  const isShown = useMemo(() => {
    const [isOfGoods, isAsked] = [stockMovementTest(itemsById), movementTest({ period, type, search })];
    return (event: InventoryEvent) => isAsked(event) && isOfGoods(event);
  }, [itemsById, period, type, search]);
  const movements = usePacedFilter(stock.events, isShown);
  // A filter without an answer counts as no days here. The loading flag of the list checks
  // movements itself, which is why this does not show as an empty stock.
  const days = useMemo(() => groupByDay(movements ?? []), [movements]);
  const authorOf = useAuthors(stock.events);
  const unsent = useUnsentMovements(stock.workspaceId);
  // True when the held movements do not go back to the first day of the period. The head of a day
  // uses the same check with its own key and leaves the count out when that day may not be held in
  // full.
  const isPartial = !hasMovementsSince(stock, period.from);
  // With no rows and older movements missing, an empty state could be untrue, so the list counts
  // as loading. Once the state has trouble the waiting ends, or the loader could stay for good.
  const mayStillCome = days.length === 0 && isPartial && !state.trouble;

  const isSearch = search.trim() !== '';
  // A search or a filter leads to the answer with a reset; otherwise the stock itself has no
  // movements, and the user is invited to record one if the rights allow it.
  const empty =
    isSearch || view.isFiltered ? (
      <NothingFound
        title={isSearch ? undefined : tx('Операций нет')}
        isFiltered={view.isFiltered}
        onReset={view.showAll}
      />
    ) : (
      <EmptyState
        icon={<ArrowLeftRight size={28} />}
        title={tx('Операций нет')}
        subtitle={tx('Нажмите «Приход», чтобы принять товар, или «Выдача», чтобы отдать со склада.')}
        action={
          rights.canRecord && <Button onClick={() => show({ kind: 'movement' })}>{tx('Создать операцию')}</Button>
        }
      />
    );

  return (
    <ListState
      list={{ ...state, isLoading: state.isLoading || !movements || mayStillCome }}
      isEmpty={days.length === 0}
      empty={empty}
      failureText={tx('Не удалось обновить склад')}
    >
      <FoldingGroups
        groups={days}
        folded={view.foldedDays}
        rowHeight={ROW_HEIGHT}
        head={({ key, items }) => (
          <ListLabel
            title={formatDayLabel(items[0].created_at)}
            count={hasMovementsSince(stock, key) ? items.length : undefined}
            open={!view.foldedDays[key]}
            onToggle={() => view.toggleDay(key)}
          />
        )}
      >
        {({ items }, index) => {
          const event = items[index];
          // Undefined means that the event is not among the unsent, or that these are not known
          // yet. Other values, null too, mark it as unsent, which also allows deleting it without
          // the right to edit.
          const refusal = unsent?.get(event.id);
          const isUnsent = refusal !== undefined;
          return (
            <MovementRow
              event={event}
              unit={(itemsById.get(event.asset_id ?? '') ?? deletedItemOf(event))?.unit}
              authorName={authorOf?.(event)}
              onEdit={rights.canEdit ? () => show({ kind: 'editMovement', event }) : undefined}
              unsentNote={isUnsent ? describeUnsent(refusal) : undefined}
              onDelete={rights.canEdit || isUnsent ? () => show({ kind: 'deleteMovement', event }) : undefined}
            />
          );
        }}
      </FoldingGroups>
      {isPartial && <OlderMovementsMissing />}
    </ListState>
  );
}

/** Names are read again only when the list brings somebody new. */
function useAuthors(movements: readonly InventoryEvent[]) {
  // The questions are turned into text because the loader compares keys: a new events array that
  // asks the same questions gives the same string.
  const key = useMemo(() => JSON.stringify(authorQuestions(movements)), [movements]);
  return useLoader({ key, read: () => loadMovementAuthors(movements) }).data;
}
