import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { hapticWarning } from '../motion/haptics.ts';

interface BurningPhoto {
  viewOnce: boolean;
  timerSec?: number | null;
  /** When a timed photo burns, if it was opened before. */
  expiresAt?: string | number | Date | null;
  /** Who sent the photo can look at it without burning it. */
  mine: boolean;
  onBurn?: () => void;
  onClose: () => void;
}

/**
 * The end of a view-once or timed photo: it burns exactly once, whichever way it is closed, and also when its screen is
 * left without closing it. Gives the seconds left, if they are counted, and the way to close.
 */
export function useBurningPhoto(photo: BurningPhoto): { secondsLeft: number | null; close: () => void } {
  const [endsAt] = useState(() => burnTime(photo));
  const [secondsLeft, setSecondsLeft] = useState(() => secondsUntil(endsAt));
  const isBurned = useRef(false);
  const isEphemeral = photo.viewOnce || Number(photo.timerSec) > 0;

  const burn = (): boolean => {
    if (photo.mine || isBurned.current || !isEphemeral) return false;
    isBurned.current = true;
    photo.onBurn?.();
    return true;
  };
  const close = () => {
    if (burn()) hapticWarning();
    photo.onClose();
  };
  const closeAtEnd = useEffectEvent(close);
  const burnLeftBehind = useEffectEvent(burn);

  const isCounting = endsAt !== null && !photo.mine;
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
    // Development mode takes every component away once, right after it has appeared: nobody has seen the photo yet.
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

function burnTime({ expiresAt, timerSec }: BurningPhoto): number | null {
  const expiry = expiresAt ? new Date(expiresAt).getTime() : Number.NaN;
  if (!Number.isNaN(expiry)) return expiry;
  return Number(timerSec) > 0 ? Date.now() + Number(timerSec) * 1000 : null;
}

function secondsUntil(time: number | null): number | null {
  return time === null ? null : Math.max(0, Math.ceil((time - Date.now()) / 1000));
}
