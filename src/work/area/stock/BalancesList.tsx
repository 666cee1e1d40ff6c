/*
 * Shows the goods in folding sections, narrowed by the search and the filter of the view. The
 * items pass through the paced filter, are grouped by section, and then go through the reorder
 * hook, whose groups are the ones drawn. What a row offers depends on the rights and on whether
 * its item still exists. Dialogs are not kept here: the rows and the empty state ask for them
 * through show.
 */
import Boxes from 'lucide-react/icons/boxes';
import { useMemo } from 'react';
import { tx } from '../../../core/i18n/translate.ts';
import { usePacedFilter } from '../../../core/live/usePacedFilter.ts';
import type { Asset } from '../../../core/warehouse/warehouseTypes.ts';
import { Button } from '../../../ui/controls/Button.tsx';
import { ListState } from '../../../ui/layout/ListState.tsx';
import { EmptyState } from '../../../ui/text/EmptyState.tsx';
import { NothingFound } from '../../../ui/text/NothingFound.tsx';
import { FoldingGroups } from './FoldingGroups.tsx';
import { RightsNotice } from './RightsNotice.tsx';
import { SectionHead } from './SectionHead.tsx';
import { StockAlerts, type StockAlertsProps } from './StockAlerts.tsx';
import { StockItemRow } from './StockItemRow.tsx';
import { groupItems, itemTest } from './stockGroups.ts';
import type { StockListProps } from './stockListProps.ts';
import { useIsBusiness } from './useIsBusiness.ts';
import { useItemReorder } from './useItemReorder.ts';

interface BalancesListProps extends StockListProps {
  /** The goods with the balances of the chosen day. */
  items: readonly Asset[];
  alerts: StockAlertsProps['counts'];
  /** The item whose card is open. */
  openId: string | null;
  onOpen: (itemId: string) => void;
}

const ROW_HEIGHT = 56;

/** The goods, section by section. */
export function BalancesList({ items, alerts, openId, onOpen, ...props }: BalancesListProps) {
  // The rest of the props stays in one object because each section head receives it whole.
  const { stock, view, rights, show } = props;
  const { sections } = stock;
  const { search, filter } = view;
  // Spaces alone do not narrow: a search of three spaces trims to nothing. The flag reaches both
  // the grouping and the choice of the empty state.
  const isNarrowed = search.trim() !== '' || filter !== 'all';
  const isAsked = useMemo(() => itemTest(search, filter, sections), [search, filter, sections]);
  // Until the filter has a result, the whole list stands in, so the rows do not vanish meanwhile.
  const found = usePacedFilter(items, isAsked) ?? items;
  const arranged = useMemo(() => groupItems(found, sections, isNarrowed), [found, sections, isNarrowed]);
  // Emptiness and rows are both taken from these groups, not from the arranged ones, so what is
  // drawn agrees with the drag in progress.
  const { groups, drag, listProps } = useItemReorder(stock, arranged, rights.canEdit);

  // A past day waits on the state of the movements, the present one on that of the balances. With
  // nothing to show, a narrowed or filtered view offers a reset, and any other view the invitation
  // to add goods. That invitation gets its buttons only with the right to edit.
  return (
    <div {...listProps}>
      <ListState
        list={view.pastDay ? stock.movementsState : stock.balancesState}
        isEmpty={groups.length === 0}
        empty={
          isNarrowed || view.isFiltered ? (
            <NothingFound isFiltered={view.isFiltered} onReset={view.showAll} />
          ) : (
            <NoItems show={rights.canEdit ? show : undefined} />
          )
        }
        failureText={tx('Не удалось обновить склад')}
      >
        <RightsNotice {...rights} />
        <StockAlerts counts={alerts} filter={filter} onFilter={view.setFilter} />
        <FoldingGroups
          groups={groups}
          folded={view.foldedSections}
          rowHeight={ROW_HEIGHT}
          head={(group) => <SectionHead {...props} group={group} isTarget={drag?.target?.sectionKey === group.key} />}
        >
          {({ key, items: shelf }, index) => {
            // The index counts within the group's own items. Group heads are drawn through the
            // other callback, so it is never negative here.
            const item = shelf[index];
            // Tests that the property is present, not what it holds: even a null in it marks the
            // item as gone. Such a row stays visible but cannot be opened, moved or deleted.
            const isThere = !('deleted_at' in item);
            return (
              <StockItemRow
                asset={item}
                sectionKey={key}
                nextId={shelf[index + 1]?.id}
                isOpen={item.id === openId}
                dragging={item.id === drag?.itemId}
                onClick={isThere ? () => onOpen(item.id) : undefined}
                onQuick={
                  rights.canRecord && isThere
                    ? (eventType) => show({ kind: 'movement', preset: { assetId: item.id, eventType } })
                    : undefined
                }
                onDelete={rights.canEdit && isThere ? () => show({ kind: 'deleteItem', item }) : undefined}
              />
            );
          }}
        </FoldingGroups>
      </ListState>
    </div>
  );
}

/**
 * Without show there are no buttons, just the text.
 */
function NoItems({ show }: Partial<Pick<StockListProps, 'show'>>) {
  // Changes the words and also the offer: the templates button is for a business alone.
  const isBusiness = useIsBusiness();
  return (
    <EmptyState
      icon={<Boxes size={28} />}
      title={tx(isBusiness ? 'Склад пуст' : 'Здесь будут ваши вещи')}
      subtitle={tx(
        isBusiness
          ? 'Добавьте товар. Потом в «Движениях» оформите приход или выдачу.'
          : 'Добавьте вещь или домашний запас, чтобы помнить, где он хранится и сколько осталось.',
      )}
      action={
        show && (
          <>
            <Button onClick={() => show({ kind: 'newItem' })}>
              {tx(isBusiness ? 'Добавить позицию' : 'Добавить вещь')}
            </Button>
            {isBusiness && (
              <Button variant="secondary" onClick={() => show({ kind: 'templates' })}>
                {tx('Отраслевые шаблоны')}
              </Button>
            )}
          </>
        )
      }
    />
  );
}
