/*
 * Draws a note as bars and turns taps and horizontal drags on them into seeks. The same path is
 * drawn twice, and the accented copy is clipped on the right to the share already played. A press
 * is remembered from pointer down to up or cancel, and decides whether a movement seeks.
 */
import { type PointerEvent, useMemo, useRef } from 'react';
import { tx } from '../../core/i18n/translate.ts';
import { voiceWaveform } from './voiceWaveform.ts';

interface WaveformProps {
  seed: string;
  /** Both are shares of the note, from 0 to 1. */
  played: number;
  onSeek: (share: number) => void;
}

const DRAG_PX = 10;
/** A press that long without a move selects the message instead. */
const HOLD_MS = 400;
const BAR_STEP = 5;

export function Waveform({ seed, played, onSeek }: WaveformProps) {
  // A ref, because a press changes nothing that is drawn. Null between presses, so that mere
  // hovering does not seek.
  const press = useRef<{ x: number; at: number; isDragging: boolean } | null>(null);
  const heights = useMemo(() => voiceWaveform(seed), [seed]);
  // Bars are centred on y = 13: a first bar of height 10 starts at x 2.5, y 8 and ends at y 18.
  const path = heights.map((height, bar) => `M${(bar + 0.5) * BAR_STEP} ${13 - height / 2}v${height}`).join('');

  const seekTo = (event: PointerEvent) => {
    const { left, width } = event.currentTarget.getBoundingClientRect();
    onSeek(Math.min(1, Math.max(0, (event.clientX - left) / width)));
  };
  const drag = (event: PointerEvent) => {
    if (!press.current) return;
    // Stays set once reached, so dragging back to the start still seeks.
    if (Math.abs(event.clientX - press.current.x) >= DRAG_PX) press.current.isDragging = true;
    if (press.current.isDragging) seekTo(event);
  };
  const release = (event: PointerEvent) => {
    if (press.current && (press.current.isDragging || event.timeStamp - press.current.at < HOLD_MS)) seekTo(event);
    press.current = null;
  };

  return (
    <div
      title={tx('Нажмите для перемотки')}
      data-own-drag
      className="cursor-pointer touch-pan-y"
      onPointerDown={(event) => {
        // Keeps the moves coming when the pointer leaves the bars, which is why `seekTo` clamps
        // the share.
        event.currentTarget.setPointerCapture(event.pointerId);
        press.current = { x: event.clientX, at: event.timeStamp, isDragging: false };
      }}
      onPointerMove={drag}
      onPointerUp={release}
      onPointerCancel={() => (press.current = null)}
    >
      <svg
        aria-hidden="true"
        viewBox={`0 0 ${heights.length * BAR_STEP} 26`}
        preserveAspectRatio="none"
        strokeWidth={3}
        strokeLinecap="round"
        className="block h-6.5 w-full"
      >
        <path d={path} className="stroke-muted/55" />
        <path d={path} className="stroke-accent" style={{ clipPath: `inset(0 ${100 - played * 100}% 0 0) view-box` }} />
      </svg>
    </div>
  );
}
