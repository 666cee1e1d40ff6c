import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { isEphemeralMedia } from '../../core/files/kinds.ts';
import { currentTime } from '../../core/time/currentTime.ts';
import { hapticWarning } from '../motion/haptics.ts';

interface BurningMedia {
  viewOnce: boolean;
  timerSec?: number | null;
  /** When timed media burns, if it was opened before. */
  expiresAt?: string | number | Date | null;
  /** Who sent it can look at it without burning it. */
  mine: boolean;
  onBurn?: () => void;
  onClose: () => void;
}

/**
 * The end of a view-once or timed photo or video: it burns exactly once, whichever way it is closed, and also when its screen is
 * left without closing it. Gives the seconds left, if they are counted, and the way to close.
 */
export function useBurningMedia(media: BurningMedia): { secondsLeft: number | null; close: () => void } {
  const [endsAt] = useState(() => burnTime(media));
  const [secondsLeft, setSecondsLeft] = useState(() => secondsUntil(endsAt));
  const isBurned = useRef(false);
  const isEphemeral = isEphemeralMedia(media.viewOnce, media.timerSec);

  const burn = (): boolean => {
    if (media.mine || isBurned.current || !isEphemeral) return false;
    isBurned.current = true;
    media.onBurn?.();
    return true;
  };
  const close = () => {
    if (burn()) hapticWarning();
    media.onClose();
  };
  const closeAtEnd = useEffectEvent(close);
  const burnLeftBehind = useEffectEvent(burn);

  const isCounting = endsAt !== null && !media.mine;
  useEffect(() => {
    if (!isCounting) return;
    const count = () => {
      const left = secondsUntil(endsAt);
      setSecondsLeft(left);
      if (left === 0) closeAtEnd();
    };
    count();
    const timer = setInterval(count, 1000);
    return () => clearInterval(timer);
  }, [isCounting, endsAt]);

  useEffect(() => {
    // Development mode takes every component away once, right after it has appeared: nobody has seen it yet.
    let isSeen = false;
    const seen = setTimeout(() => {
      isSeen = true;
    });
    return () => {
      clearTimeout(seen);
      if (isSeen) burnLeftBehind();
    };
  }, []);

  return { secondsLeft, close };
}

function burnTime({ expiresAt, timerSec }: BurningMedia): number | null {
  const expiry = expiresAt ? new Date(expiresAt).getTime() : Number.NaN;
  if (!Number.isNaN(expiry)) return expiry;
  return Number(timerSec) > 0 ? currentTime().getTime() + Number(timerSec) * 1000 : null;
}

function secondsUntil(time: number | null): number | null {
  return time === null ? null : Math.max(0, Math.ceil((time - currentTime().getTime()) / 1000));
}
