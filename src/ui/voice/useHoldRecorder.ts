/*
 * Turns pointer, keyboard and page events into calls on one HoldRecorder and gives its state back
 * to the component. The recorder is made once per mounted component and reports through `setView`,
 * whose `capture` starts the clock and supplies the stream. `useBinding` decides which input owns
 * a press, so that only that input can end it, while `useInterruptions` resets the recorder on
 * events outside the button. The caller's callbacks go through a ref, since the recorder outlives
 * the render that made it.
 */
import { type DOMAttributes, type PointerEvent, useEffect, useLayoutEffect, useRef, useState } from 'react';
import { hapticConfirm } from '../motion/haptics.ts';
import {
  HoldRecorder,
  type RecorderView,
  type Recording,
  type RecordingFailure,
  type RecordingMedium,
} from './holdRecorder.ts';

/** The handlers of the record button. */
export type HoldBinding = DOMAttributes<HTMLButtonElement>;

interface HoldRecorderOptions {
  disabled: boolean;
  onRecorded(recording: Recording): void;
  onTap?(): void;
  onFailure(failure: RecordingFailure): void;
}

const CLOCK_TICK_MS = 100;
const HOLD_KEYS = [' ', 'Enter'];

/** The hold gesture of voice notes and video notes: press to record, slide left to cancel, release to send. */
export function useHoldRecorder(medium: RecordingMedium, options: HoldRecorderOptions) {
  const latest = useRef(options);
  // Without a dependency list this runs after every commit, so a recording that ends many renders
  // after its press still calls the newest callbacks.
  useLayoutEffect(() => {
    latest.current = options;
  });
  const [{ capture, canceling }, setView] = useState<RecorderView>({ capture: null, canceling: false });
  // The initializer runs for the first render only: a different `medium` passed later has no
  // effect.
  const [recorder] = useState(
    () =>
      new HoldRecorder(medium, {
        onChange: setView,
        onRecorded: (recording) => latest.current.onRecorded(recording),
        onTap: () => latest.current.onTap?.(),
        onFailure: (failure) => latest.current.onFailure(failure),
      }),
  );
  useInterruptions(recorder, options.disabled);

  const [elapsedMs, setElapsedMs] = useState(0);
  // Elapsed time is measured from `startedAt` instead of adding up ticks, so late timers cause no
  // drift. The cleanup zeroes it for the next capture.
  useEffect(() => {
    if (!capture) return;
    hapticConfirm();
    const clock = setInterval(() => setElapsedMs(Date.now() - capture.startedAt), CLOCK_TICK_MS);
    return () => {
      clearInterval(clock);
      setElapsedMs(0);
    };
  }, [capture]);

  return {
    recording: capture !== null,
    stream: capture?.stream ?? null,
    elapsedMs,
    canceling,
    bind: useBinding(recorder, options.disabled),
    cancel: () => recorder.reset(),
  };
}

function useBinding(recorder: HoldRecorder, disabled: boolean): HoldBinding {
  // The input that owns the current press, or null. The x where a pointer went down is kept to
  // measure the slide.
  const press = useRef<{ pointerId: number; x: number } | 'keyboard' | null>(null);
  const canPress = () => !disabled && recorder.isIdle;
  // Gives null for any pointer but the one that started the press, so a second finger neither
  // moves nor ends the recording.
  const pointerPress = (event: PointerEvent) =>
    press.current !== 'keyboard' && press.current?.pointerId === event.pointerId ? press.current : null;
  // The press is cleared first: the browser sends lostpointercapture after pointerup, and with the
  // press still set `abandon` would then reset what was just released.
  const release = () => {
    press.current = null;
    void recorder.release();
  };
  const abandon = () => {
    press.current = null;
    recorder.reset();
  };

  return {
    onPointerDown(event) {
      if (!canPress() || event.button !== 0 || !event.isPrimary) return;
      event.preventDefault();
      event.stopPropagation();
      // Keeps move and up events coming to the button after the finger has slid off it.
      event.currentTarget.setPointerCapture(event.pointerId);
      press.current = { pointerId: event.pointerId, x: event.clientX };
      recorder.press();
    },
    onPointerMove(event) {
      const start = pointerPress(event);
      // Positive to the left: pressed at 300 and moved to 220 gives 80.
      if (start) recorder.slide(start.x - event.clientX);
    },
    onPointerUp: (event) => pointerPress(event) && release(),
    onPointerCancel: (event) => pointerPress(event) && abandon(),
    onLostPointerCapture: (event) => pointerPress(event) && abandon(),
    onKeyDown(event) {
      if (!HOLD_KEYS.includes(event.key)) return;
      // Comes before the repeat check, so that a held Space doesn't scroll the page and a held
      // Enter doesn't click.
      event.preventDefault();
      if (event.repeat || !canPress()) return;
      press.current = 'keyboard';
      recorder.press();
    },
    onKeyUp: (event) => HOLD_KEYS.includes(event.key) && press.current === 'keyboard' && release(),
    // Once focus has left, keyup goes to another element and could no longer end the recording.
    onBlur: () => press.current === 'keyboard' && abandon(),
    onContextMenu: (event) => event.preventDefault(),
  };
}

/** Whatever takes the user away from the button discards the recording. */
function useInterruptions(recorder: HoldRecorder, disabled: boolean): void {
  // Becoming disabled runs the previous cleanup, as unmounting does, and so resets a recording in
  // progress.
  useEffect(() => {
    if (disabled) return;
    const listening = new AbortController();
    const { signal } = listening;
    const cancelByEscape = (event: KeyboardEvent) => {
      if (event.key !== 'Escape' || recorder.isIdle) return;
      event.preventDefault();
      recorder.reset();
    };
    document.addEventListener('visibilitychange', () => document.hidden && recorder.reset(), { signal });
    // The permission prompt blurs the window too, but before there is a recorder.
    window.addEventListener('blur', () => recorder.isCapturing && recorder.reset(), { signal });
    // The capture phase lets this see Escape before handlers deeper in the page; an idle recorder
    // leaves the key to them.
    window.addEventListener('keydown', cancelByEscape, { signal, capture: true });
    return () => {
      listening.abort();
      recorder.reset();
    };
  }, [recorder, disabled]);
}
