import { useEffect, useState } from 'react';

/** True while the condition holds, but no longer than the given time at a stretch. */
export function useAtMost(limitMs: number, condition: boolean): boolean {
  const [isOver, setIsOver] = useState(false);
  useEffect(() => {
    if (!condition) return;
    const timer = setTimeout(() => setIsOver(true), limitMs);
    return () => {
      clearTimeout(timer);
      setIsOver(false);
    };
  }, [condition, limitMs]);
  return condition && !isOver;
}
