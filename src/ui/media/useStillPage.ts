import { useEffect } from 'react';

let viewers = 0;
let overflowBefore = '';

/** The page does not scroll behind a full-screen viewer; the last one to close gives it back as it was. */
export function useStillPage(): void {
  useEffect(() => {
    if (viewers === 0) {
      overflowBefore = document.body.style.overflow;
      document.body.style.overflow = 'hidden';
    }
    viewers += 1;
    return () => {
      viewers -= 1;
      if (viewers === 0) document.body.style.overflow = overflowBefore;
    };
  }, []);
}
