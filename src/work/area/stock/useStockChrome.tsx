/*
 * Builds the description of the section's toolbar from the view, the rights and the count of low
 * items, and hands it to `onChrome`. The hook renders nothing itself: the list in view decides
 * between the balances' buttons, filters and exports and the two movement buttons, while the
 * search and the list switch are sent with both. Clicks flow back through the setters of the view
 * or through `show`, and a changed view runs the effect again with a new description.
 */
import { useLayoutEffect } from 'react';
import { useLanguage } from '../../../core/i18n/useLanguage.ts';
import { openReportInAnalytics } from '../../../core/navigation/openRequests.ts';
import { DropdownSelect } from '../../../ui/controls/DropdownSelect.tsx';
import { CHIP_CLASS } from '../../../ui/layout/surfaceClasses.ts';
import type { TabChrome } from '../../../ui/layout/tabChrome.ts';
import type { StockFilter } from './stockGroups.ts';
import type { StockListProps } from './stockListProps.ts';
import { useIsBusiness } from './useIsBusiness.ts';

/**
 * Lives outside the hook, so the effect needs no dependency for it; both export entries lead to
 * this one report in analytics.
 */
const openStatement = () => openReportInAnalytics('warehouse-statement');

/** Keeps the section's toolbar up to date. `show` must be stable. */
export function useStockChrome(props: StockListProps, lowCount: number, onChrome?: (chrome: TabChrome) => void): void {
  const { tx } = useLanguage();
  const { list, setList, search, setSearch, filter, setFilter } = props.view;
  const { canEdit, canRecord } = props.rights;
  const { show } = props;
  const isBusiness = useIsBusiness();

  // Before the page is painted: a field that gets its letter back later loses the place of the cursor.
  useLayoutEffect(() => {
    const tour = 'resources-create';
    // Returns a handler rather than opening the form: `record('issued')` below gives a function
    // that asks for the movement form with that type already chosen when it is clicked.
    const record = (eventType: string) => () => show({ kind: 'movement', preset: { eventType } });
    const filters: { value: StockFilter; label: string }[] = [
      { value: 'all', label: tx('Все остатки') },
      { value: 'low_stock', label: lowCount > 0 ? tx('Ниже минимума ({n})', { n: lowCount }) : tx('Ниже минимума') },
      { value: 'available', label: tx('В наличии (>0)') },
      { value: 'zero', label: tx('Закончились (0)') },
    ];
    // Without `canEdit` the spread adds nothing, so both buttons are absent while the filter and
    // the exports stay.
    const balances: TabChrome = {
      ...(canEdit && {
        primary: { label: tx('Добавить'), tour, onClick: () => show({ kind: 'newItem' }) },
        secondary: { label: tx('Новый раздел'), onClick: () => show({ kind: 'section' }) },
      }),
      isFiltered: filter !== 'all',
      filters: (
        <>
          <DropdownSelect label={tx('Все остатки')} value={filter} options={filters} onChange={setFilter} />
          {canEdit && isBusiness && (
            <button type="button" className={CHIP_CLASS} onClick={() => show({ kind: 'templates' })}>
              {tx('Шаблоны Dudov')}
            </button>
          )}
        </>
      ),
      exportItems: [
        { id: 'pdf', label: tx('Скачать PDF выписку'), onClick: openStatement },
        { id: 'xlsx', label: tx('Экспорт в Excel (.xlsx)'), onClick: openStatement },
      ],
    };
    const movements: TabChrome = {
      primary: { label: tx('Приход'), tour, onClick: record('received') },
      secondary: { label: tx('Выдача'), onClick: record('issued') },
    };
    // Outside the balances, a member without `canRecord` spreads `false`, which adds no keys: the
    // search and the list switch remain without action buttons.
    onChrome?.({
      search,
      onSearch: setSearch,
      searchTour: 'resources-search',
      warehouseSub: { value: list, onChange: setList },
      ...(list === 'assets' ? balances : canRecord && movements),
    });
  }, [
    onChrome,
    tx,
    list,
    setList,
    search,
    setSearch,
    filter,
    setFilter,
    lowCount,
    canEdit,
    canRecord,
    isBusiness,
    show,
  ]);
}
