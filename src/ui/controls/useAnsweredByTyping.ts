import { useEffect, useEffectEvent } from 'react';

/** While a form says what is wrong with it: `forget` runs with the next thing that is typed or chosen, which answers it. */
export function useAnsweredByTyping(isSaid: boolean, forget: () => void): void {
  const answer = useEffectEvent(forget);
  useEffect(() => {
    if (!isSaid) return;
    const saidAt = performance.now();
    // Heard after the field itself has, or the letter would be lost; and not for the letter that brought up the error.
    const hear = (event: Event) => event.timeStamp >= saidAt && answer();
    document.addEventListener('input', hear);
    return () => document.removeEventListener('input', hear);
  }, [isSaid]);
}
