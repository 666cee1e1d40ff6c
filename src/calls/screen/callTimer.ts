/*
 * Gives the running length of a call as text, renewed each second until the component unmounts.
 */
import { useEffect, useState } from 'react';
import { formatClock } from '../../ui/voice/formatClock.ts';

/** «01:05»; the minutes never turn into hours. */
function formatCallTimer(startMs: number, nowMs: number): string {
  return formatClock((nowMs - startMs) / 1000).padStart(5, '0');
}

export function useCallTimer(startMs: number): string {
  const [now, setNow] = useState(Date.now);
  useEffect(() => {
    const clock = setInterval(() => setNow(Date.now()), 1000);
    return () => clearInterval(clock);
  }, []);
  // Measured from the start time, not by counting ticks, so late ticks add no error.
  return formatCallTimer(startMs, now);
}
