import type { Rect } from './placeCard.ts';
import { SpotlightMask } from './SpotlightMask.tsx';

const PAD = 6;

interface SpotlightProps {
  rect: Rect | null;
  /** What is lit can be used. */
  isOpen: boolean;
  onSkip: () => void;
}

/** Dims the screen around the rectangle, or all of it. A click on what is dimmed skips the tour. */
export function Spotlight({ rect, isOpen, onSkip }: SpotlightProps) {
  const cover = 'pointer-events-auto absolute inset-0';
  if (!rect)
    return (
      <div
        aria-hidden
        onClick={onSkip}
        className={`${cover} bg-black/66 transition-opacity duration-200 starting:opacity-0`}
      />
    );

  return (
    <>
      <div
        data-spotlight
        className="absolute rounded-[20px] border-2 border-accent shadow-[0_0_0_100vmax_rgb(0_0_0/0.62)] transition-[top,left,width,height] duration-300"
        style={{
          top: rect.top - PAD,
          left: rect.left - PAD,
          width: rect.width + 2 * PAD,
          height: rect.height + 2 * PAD,
        }}
      />
      {isOpen ? (
        <SpotlightMask rect={rect} pad={PAD} onSkip={onSkip} />
      ) : (
        <div aria-hidden onClick={onSkip} className={cover} />
      )}
    </>
  );
}
