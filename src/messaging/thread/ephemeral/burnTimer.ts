/*
 * Defines the timer values on offer and turns any such value into a short label.
 */
import { tx } from '../../../core/i18n/translate.ts';

/** In place of the seconds of a timer. */
export const VIEW_ONCE = -1;

/**
 * Labels are untranslated here; the sheet that lists them passes them through tx.
 */
export const BURN_TIMER_OPTIONS = [
  { sec: VIEW_ONCE, label: '1 просмотр' },
  { sec: 10, label: '10 сек' },
  { sec: 60, label: '1 мин' },
  { sec: 3600, label: '1 час' },
  { sec: 86_400, label: '24 часа' },
  { sec: 0, label: 'Без таймера' },
];

export function burnTimerLabel(sec: number | null | undefined): string {
  if (!sec) return '';
  // Has to come before the comparison with 60, which -1 would pass as a count of seconds.
  if (sec === VIEW_ONCE) return tx('1 просмотр');
  if (sec < 60) return tx('{n} сек', { n: sec });
  // Rounds down: 3599 gives 59 minutes, 5400 gives 1 hour.
  return sec < 3600 ? tx('{n} мин', { n: Math.floor(sec / 60) }) : tx('{n} ч', { n: Math.floor(sec / 3600) });
}
