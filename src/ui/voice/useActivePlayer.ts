import { useEffect, useEffectEvent } from 'react';
import { clearActiveVoicePlayer, readVoiceSpeed, setActiveVoicePlayer } from './activeVoicePlayer.ts';

/** Makes an element the page's one player whenever it starts, and takes it off the player bar when it ends or goes. */
export function useActivePlayer(el: HTMLMediaElement | null, src: string, title: string): void {
  const readTitle = useEffectEvent(() => title);

  useEffect(() => {
    if (!el || !src) return;
    const listening = new AbortController();
    const { signal } = listening;
    const activate = () => setActiveVoicePlayer({ id: src, title: readTitle(), el, speed: readVoiceSpeed() });
    const rewind = () => {
      el.currentTime = 0;
      clearActiveVoicePlayer(src);
    };
    el.addEventListener('play', activate, { signal });
    el.addEventListener('ended', rewind, { signal });
    return () => {
      listening.abort();
      el.pause();
      clearActiveVoicePlayer(src);
    };
  }, [el, src]);
}
