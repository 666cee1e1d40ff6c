import { type RefObject, useEffect, useRef } from 'react';

/** Plays the stream in the element that gets the returned ref. */
export function usePlayedStream<Player extends HTMLMediaElement>(stream: MediaStream | null): RefObject<Player | null> {
  const player = useRef<Player>(null);
  useEffect(() => {
    if (!player.current) return;
    player.current.srcObject = stream;
    if (stream) player.current.play().catch(() => undefined);
  }, [stream]);
  return player;
}
