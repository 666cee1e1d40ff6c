import { useEffect, useEffectEvent } from 'react';

/** While a form says what is wrong with it: `forget` runs with the next thing that is typed or chosen, which answers it. */
export function useAnsweredByTyping(isSaid: boolean, forget: () => void): void {
  const answer = useEffectEvent(forget);
  useEffect(() => {
    if (!isSaid) return;
    // Heard on the way down, so that the letter that brought up the error does not take it away again.
    const options = { once: true, capture: true };
    const hear = () => answer();
    document.addEventListener('input', hear, options);
    return () => document.removeEventListener('input', hear, options);
  }, [isSaid]);
}
