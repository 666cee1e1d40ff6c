import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { isNativeShell } from '../../core/native/platform.ts';

/**
 * Back in a browser: its button, and the gesture of a phone on which the application was installed from the browser.
 * Without this it would close the application in the middle of a form.
 *
 * The page keeps one history entry for each step back that is left, and one more for the first screen, so that a sheet
 * opened there can be closed too.
 */
export function useBrowserBack(stepsBack: number, goBack: () => boolean): void {
  const entries = useRef(readEntries());
  const [, reconcile] = useState(0);

  useEffect(() => {
    // Browsers skip entries of a page that nobody has touched yet.
    if (isNativeShell() || navigator.userActivation?.hasBeenActive === false) return;
    while (entries.current < stepsBack + 1) history.pushState({ entries: ++entries.current }, '');
  });

  const onPop = useEffectEvent(() => {
    const left = readEntries();
    const isBack = left < entries.current;
    entries.current = left;
    if (!isBack) return;
    if (goBack()) reconcile((count) => count + 1);
    else history.go(-(left + 1));
  });

  useEffect(() => {
    const listening = new AbortController();
    window.addEventListener('popstate', () => onPop(), { signal: listening.signal });
    // After the click: a render in the middle of it would reset the checkbox or radio button that it changes.
    window.addEventListener('click', () => setTimeout(() => reconcile((count) => count + 1)), {
      signal: listening.signal,
      capture: true,
      once: true,
    });
    return () => listening.abort();
  }, []);
}

function readEntries(): number {
  return (history.state as { entries?: number } | null)?.entries ?? 0;
}
