import { TONE_TEXT_CLASS, type Tone } from '../../../ui/controls/Tag.tsx';

/** The coloured bar at the left of a row, which is `relative`. */
export function RowEdge({ tone }: { tone: Tone }) {
  return (
    <span
      aria-hidden
      className={`absolute inset-y-2.5 left-0 w-0.75 rounded-r-chip bg-current ${TONE_TEXT_CLASS[tone]}`}
    />
  );
}
