/*
 * Holds the chosen period and the own days of a filter, and derives from them the range to filter
 * by. The days are worked out on each render from the current Moscow day, while the memoised
 * objects change only when their contents do.
 */
import { useMemo, useState } from 'react';
import { useDay } from '../../core/live/useDay.ts';
import { type ReportPeriod, toMoscowDate } from '../../core/time/moscowDays.ts';
import { PERIOD_PRESETS, type PeriodChoice, type PeriodPreset, periodRange } from './periodRange.ts';

export interface PeriodFilter {
  period: PeriodChoice;
  /** Follows the clock over midnight, yet stays the same object while its days are the same. */
  range: ReportPeriod;
  isActive: boolean;
  showCustom: boolean;
  customFrom: string;
  customTo: string;
  setCustomFrom: (day: string) => void;
  setCustomTo: (day: string) => void;
  applyPreset: (id: PeriodPreset) => void;
  clear: () => void;
  presets: typeof PERIOD_PRESETS;
}

export function usePeriodFilter(): PeriodFilter {
  const [period, setPeriod] = useState<PeriodChoice>('all');
  const [showCustom, setShowCustom] = useState(false);
  const [customFrom, setCustomFrom] = useState('');
  const [customTo, setCustomTo] = useState('');
  // The own days are passed as they were entered; periodRange puts them in order and ignores them
  // for other choices.
  const { from, to } = periodRange(period, useDay(toMoscowDate), { from: customFrom, to: customTo });
  // periodRange builds a new object each time, so this is keyed by the two strings instead.
  const range = useMemo(() => ({ from, to }), [from, to]);

  // Stable, since tabs put it into the record of their toolbar.
  return useMemo(() => {
    const setCustomDays = (day: string) => {
      setCustomFrom(day);
      setCustomTo(day);
    };
    return {
      period,
      range,
      isActive: period !== 'all',
      showCustom,
      customFrom,
      customTo,
      setCustomFrom,
      setCustomTo,
      applyPreset(id) {
        // Own days start as today to today, also when this preset is chosen again, which drops the
        // days entered before.
        if (id === 'custom') setCustomDays(toMoscowDate());
        setPeriod(id);
        setShowCustom(id === 'custom');
      },
      clear() {
        setPeriod('all');
        setCustomDays('');
        setShowCustom(false);
      },
      presets: PERIOD_PRESETS,
    };
  }, [period, range, showCustom, customFrom, customTo]);
}
