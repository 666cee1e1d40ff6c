/*
 * Reads the remaining time from the clock at each render; the interval merely forces renders, so
 * late ticks can't make the count drift.
 */
import { useEffect, useReducer } from 'react';

/** Counts down each second; 0 once the moment has passed. */
export function useSecondsUntil(moment: number): number {
  const [, tick] = useReducer((ticks: number) => ticks + 1, 0);

  useEffect(() => {
    if (moment <= Date.now()) return;
    const ticker = setInterval(() => {
      tick();
      if (moment <= Date.now()) clearInterval(ticker);
    }, 1000);
    return () => clearInterval(ticker);
  }, [moment]);

  // Rounded up: with 1200 ms left it gives 2.
  return Math.max(0, Math.ceil((moment - Date.now()) / 1000));
}
