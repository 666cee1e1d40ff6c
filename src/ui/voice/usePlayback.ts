import { useEffect, useState } from 'react';

export interface Playback {
  isPlaying: boolean;
  /** Seconds; the duration is 0 until it is known. */
  position: number;
  duration: number;
  /** From 0 to 1. */
  played: number;
}

const STOPPED: Playback = { isPlaying: false, position: 0, duration: 0, played: 0 };
const EVENTS = ['play', 'pause', 'ended', 'seeked', 'durationchange', 'emptied'];
/** No note is that long: a larger figure is the browser's guess. */
const LONGEST_SECONDS = 100_000;

/** Follows an audio or video element, on every animation frame while it plays. */
export function usePlayback(element: HTMLMediaElement | null): Playback {
  const [playback, setPlayback] = useState(STOPPED);

  useEffect(() => {
    if (!element) return;
    let frame = 0;
    const follow = () => {
      cancelAnimationFrame(frame);
      setPlayback(readPlayback(element));
      if (!element.paused) frame = requestAnimationFrame(follow);
    };
    follow();
    for (const event of EVENTS) element.addEventListener(event, follow);
    return () => {
      cancelAnimationFrame(frame);
      for (const event of EVENTS) element.removeEventListener(event, follow);
    };
  }, [element]);

  return element ? playback : STOPPED;
}

function readPlayback({ paused, currentTime, duration: reported }: HTMLMediaElement): Playback {
  const duration = reported > 0 && reported < LONGEST_SECONDS ? reported : 0;
  const position = currentTime < LONGEST_SECONDS ? currentTime : 0;
  return { isPlaying: !paused, position, duration, played: duration ? Math.min(1, position / duration) : 0 };
}

/** A recorded webm file names no duration; the browser works it out once it is asked for the very end. */
export function discoverDuration(element: HTMLMediaElement): void {
  if (Number.isFinite(element.duration)) return;
  element.addEventListener('seeked', () => (element.currentTime = 0), { once: true });
  element.currentTime = 1_000_000;
}
