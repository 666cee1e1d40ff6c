import { useState } from 'react';
import { deviceValues } from '../../../core/storage/storedValues.ts';
import { toMoscowDate } from '../../../core/time/moscowDays.ts';
import { usePeriodFilter } from '../../../ui/controls/usePeriodFilter.ts';
import type { StockFilter } from './stockGroups.ts';

export type StockView = ReturnType<typeof useStockView>;

type Folded = Readonly<Record<string, boolean>>;

/** How the user looks at the stock. The folded sections outlive the page. */
export function useStockView(workspaceId: string) {
  const [list, setList] = useState<'assets' | 'inventory'>('assets');
  const [search, setSearch] = useState('');
  const [filter, setFilter] = useState<StockFilter>('all');
  const [type, setType] = useState('all');
  const period = usePeriodFilter();

  const foldedKey = `doroz_res_collapsed:${workspaceId}`;
  const [foldedSections, setFoldedSections] = useState<Folded>(() => ({ ...Object(deviceValues.readJson(foldedKey)) }));
  const [foldedDays, setFoldedDays] = useState<Folded>({});

  /** The day at whose end the balances are shown; empty for the present ones. */
  const pastDay = period.range.to < toMoscowDate() ? period.range.to : '';

  return {
    list,
    setList,
    search,
    setSearch,
    filter,
    setFilter,
    type,
    setType,
    period,
    pastDay,
    /** Whether filters leave out rows of the list in view. */
    isFiltered: list === 'assets' ? filter !== 'all' || pastDay !== '' : type !== 'all' || period.isActive,
    showAll() {
      setSearch('');
      setFilter('all');
      setType('all');
      period.clear();
    },
    foldedSections,
    toggleSection(key: string) {
      const next = { ...foldedSections, [key]: !foldedSections[key] };
      setFoldedSections(next);
      deviceValues.writeJson(foldedKey, next);
    },
    foldedDays,
    toggleDay: (key: string) => setFoldedDays({ ...foldedDays, [key]: !foldedDays[key] }),
  };
}
