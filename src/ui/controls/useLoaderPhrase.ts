/*
 * Steps through the loading phrases in a circle: each tick fades the phrase out, swaps the text
 * while it is hidden, and fades it in again.
 */
import { useEffect, useState } from 'react';
import { prefersLessMotion } from '../motion/prefersLessMotion.ts';

const LOADER_PHRASES = [
  'Открываю задачи и склад...',
  'Подключаю пространство...',
  'Сверяю остатки...',
  'Почти готово...',
];

const PHRASE_MS = 1200;
/**
 * Keep it below PHRASE_MS: `fade` remembers one timer, so overlapping ones could not all be
 * cleared.
 */
const FADE_MS = 180;

/** The phrase to show while something long loads, Russian, and whether it is faded in. */
export function useLoaderPhrase(): { phrase: string; isVisible: boolean } {
  const [index, setIndex] = useState(0);
  const [isVisible, setIsVisible] = useState(true);

  useEffect(() => {
    // The first phrase then stays, fully visible.
    if (prefersLessMotion()) return;
    let fade: ReturnType<typeof setTimeout> | undefined;
    const cycle = setInterval(() => {
      setIsVisible(false);
      fade = setTimeout(() => {
        setIndex((current) => (current + 1) % LOADER_PHRASES.length);
        setIsVisible(true);
      }, FADE_MS);
    }, PHRASE_MS);
    // The unmount may fall between fading out and the swap, so both timers are cleared.
    return () => {
      clearInterval(cycle);
      clearTimeout(fade);
    };
  }, []);

  return { phrase: LOADER_PHRASES[index] ?? '', isVisible };
}
