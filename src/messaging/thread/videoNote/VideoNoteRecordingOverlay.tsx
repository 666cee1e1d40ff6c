/*
 * Draws the state of a recording that its parent runs: the clock, the live picture with a ring
 * around it, and a hint on how to send or cancel. It holds no timer and no recorder of its own, so
 * each step of the clock and the ring comes from a new `elapsedMs`. While `canceling` is set, the
 * ring and the hint turn to the danger colour and the dot stops pulsing.
 */
import { useEffect, useRef } from 'react';
import { tx } from '../../../core/i18n/translate.ts';
import { formatClock } from '../../../ui/voice/formatClock.ts';
import { BurnTimerIcon } from '../ephemeral/BurnTimerIcon.tsx';
import { burnTimerLabel } from '../ephemeral/burnTimer.ts';
import { ProgressRing } from '../ephemeral/ProgressRing.tsx';
import { VIDEO_NOTE_MAX_MS } from './useVideoNoteRecorder.ts';

interface VideoNoteRecordingOverlayProps {
  stream: MediaStream;
  /**
   * Divided by 1000 for the clock and by VIDEO_NOTE_MAX_MS for the ring: 15,000 ms of 60,000 fills
   * a share of 0.25.
   */
  elapsedMs: number;
  canceling: boolean;
  /**
   * Zero hides the timer beside the clock.
   */
  disappearingSec: number;
}

const PILL = 'flex items-center gap-2 rounded-chip border border-border bg-raised px-3 py-1.5 text-small shadow-raised';

/** The camera's picture above the composer while a video note is recorded. */
export function VideoNoteRecordingOverlay({
  stream,
  elapsedMs,
  canceling,
  disappearingSec,
}: VideoNoteRecordingOverlayProps) {
  const preview = useRef<HTMLVideoElement>(null);
  useEffect(() => {
    // React has no attribute for a media stream, so it is set on the element itself, and again
    // whenever the stream changes. The stream is not stopped here; that remains with whoever
    // opened it.
    if (preview.current) preview.current.srcObject = stream;
  }, [stream]);

  return (
    <div className="pointer-events-none absolute inset-x-0 bottom-full z-20 mb-4 flex flex-col items-center gap-3">
      <p role="timer" className={`${PILL} font-semibold tabular-nums`}>
        <span aria-hidden className={`size-2.5 rounded-full bg-danger ${canceling ? '' : 'animate-pulse'}`} />
        {formatClock(elapsedMs / 1000)}
        {disappearingSec !== 0 && (
          <span className="flex items-center gap-1 text-warning">
            <BurnTimerIcon sec={disappearingSec} size={14} />
            {burnTimerLabel(disappearingSec)}
          </span>
        )}
      </p>
      <div className="relative size-[min(14rem,40dvh)] overflow-hidden rounded-full bg-black shadow-raised">
        <video ref={preview} autoPlay muted playsInline className="size-full -scale-x-100 object-cover" />
        <ProgressRing share={elapsedMs / VIDEO_NOTE_MAX_MS} className={canceling ? 'stroke-danger' : 'stroke-accent'} />
      </div>
      <p role="status" className={`${PILL} ${canceling ? 'animate-pulse font-semibold text-danger' : 'text-muted'}`}>
        {canceling ? tx('Отпустите для отмены') : tx('‹ Влево — отмена · отпустите — отправить')}
      </p>
    </div>
  );
}
