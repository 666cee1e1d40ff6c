import { emit, onWindowEvent } from '../events/windowEvents.ts';
import { onVisibilityChange } from './onVisibilityChange.ts';

export const APP_RESUME_EVENT = 'app-resume';

const PAUSE_MS = 1800;
let lastDispatch = 0;

/** Tells every live view that the application is in front again; the phone's shell reports this several times. */
export function dispatchAppResume(): void {
  const now = Date.now();
  if (now - lastDispatch < PAUSE_MS) return;
  lastDispatch = now;
  emit(APP_RESUME_EVENT);
}

/** Runs the callback when the application comes back to the front, in a browser too; returns the end of it. */
export function onAppResume(callback: () => void): () => void {
  const onVisible = () => {
    if (document.visibilityState === 'visible') dispatchAppResume();
  };
  const stopHearing = onWindowEvent(APP_RESUME_EVENT, callback);
  const stopWatching = onVisibilityChange(onVisible);
  return () => {
    stopHearing();
    stopWatching();
  };
}
