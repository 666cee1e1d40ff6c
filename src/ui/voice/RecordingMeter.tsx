/*
 * Shows a running recording as a clock, a row of level bars and a hint about cancelling. It holds
 * no state or timer, so it moves on only when its parent renders it with new values.
 */
import { tx } from '../../core/i18n/translate.ts';
import { formatClock } from './formatClock.ts';

interface RecordingMeterProps {
  elapsedMs: number;
  /**
   * Percentages of the row's height, held between 12 and 100: 5 is drawn as 12, 130 as 100. Bars
   * beyond the row's width are cut off.
   */
  levels: number[];
  /**
   * Stops the pulse of the dot and swaps the hint.
   */
  canceling: boolean;
}

/** Stands in the composer in place of the text field while a voice note is recorded. */
export function RecordingMeter({ elapsedMs, levels, canceling }: RecordingMeterProps) {
  return (
    <div className="flex h-11 min-w-0 flex-1 select-none items-center gap-2 pr-2 pl-3">
      <span aria-hidden className={`size-2.5 shrink-0 rounded-full bg-danger ${canceling ? '' : 'animate-pulse'}`} />
      <span role="timer" className="font-semibold tabular-nums">
        {formatClock(elapsedMs / 1000)}
      </span>
      <span aria-hidden className="flex h-6 min-w-0 flex-1 items-center gap-0.5 overflow-hidden">
        {levels.map((level, bar) => (
          <span
            // biome-ignore lint/suspicious/noArrayIndexKey: a bar is its place
            key={bar}
            className="w-0.5 shrink-0 rounded-full bg-accent transition-[height] duration-75"
            style={{ height: `${Math.min(100, Math.max(12, level))}%` }}
          />
        ))}
      </span>
      <span role="status" className={`shrink-0 text-small ${canceling ? 'text-danger' : 'text-muted'}`}>
        {canceling ? tx('Отпустите — отмена') : tx('‹ Влево для отмены')}
      </span>
    </div>
  );
}
