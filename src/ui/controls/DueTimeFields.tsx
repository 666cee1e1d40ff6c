/*
 * Sets an hour and a minute through preset chips or two selects. The component keeps no state: the
 * time shown comes from the props, and each control reports a complete pair, filling in the part
 * it does not change from the current one.
 */
import { tx } from '../../core/i18n/translate.ts';
import { DUE_TIME_PRESETS } from '../../core/time/dueDates.ts';
import { twoDigits } from '../../core/time/moscowDays.ts';
import { CHIP_ACTIVE_CLASS, CHIP_CLASS } from '../layout/surfaceClasses.ts';
import { mergeClassNames } from './classNames.ts';
import { Select } from './Select.tsx';

interface DueTimeFieldsProps {
  hour: number;
  minute: number;
  /**
   * A chip changes both numbers; a select changes one and passes the other through as it was.
   */
  onChange: (hour: number, minute: number) => void;
}

/**
 * Hours 0 to 23, so midnight is 0 and there is no 24.
 */
const HOURS = Array.from({ length: 24 }, (_, hour) => hour);
/**
 * Five-minute steps from 0 to 55. A current minute of 37 is added for display between 35 and 40,
 * and drops out of the list once a regular step is chosen.
 */
const MINUTES = Array.from({ length: 12 }, (_, index) => index * 5);

export function DueTimeFields({ hour, minute, onChange }: DueTimeFieldsProps) {
  // Padded to two digits because the chips are matched to it as text: 9 and 5 give "09:05", which
  // "9:5" would not equal.
  const time = `${twoDigits(hour)}:${twoDigits(minute)}`;
  // A minute between the steps stays as it is until another one is chosen.
  const minutes = MINUTES.includes(minute) ? MINUTES : [...MINUTES, minute].sort((a, b) => a - b);
  return (
    <div className="flex flex-col gap-3">
      <p className="text-muted text-small">
        {tx('Время (МСК):')} <span className="font-semibold text-text">{time}</span>
      </p>
      <div className="flex flex-wrap gap-x-2 gap-y-3">
        {DUE_TIME_PRESETS.map((preset) => {
          // A preset is text with a colon, so "09:30" becomes 9 and 30, the plain numbers that
          // onChange takes.
          const [presetHour, presetMinute] = preset.split(':').map(Number);
          return (
            <button
              key={preset}
              type="button"
              aria-pressed={preset === time}
              onClick={() => onChange(presetHour!, presetMinute!)}
              className={mergeClassNames(CHIP_CLASS, 'px-2.5', preset === time && CHIP_ACTIVE_CLASS)}
            >
              {preset}
            </button>
          );
        })}
      </div>
      <div className="grid grid-cols-2 gap-2">
        <Select
          aria-label={tx('Часы')}
          value={String(hour)}
          options={HOURS.map((value) => ({ value: String(value), label: tx('{n} ч.', { n: twoDigits(value) }) }))}
          onChange={(next) => onChange(Number(next), minute)}
        />
        <Select
          aria-label={tx('Минуты')}
          value={String(minute)}
          options={minutes.map((value) => ({ value: String(value), label: tx('{n} мин.', { n: twoDigits(value) }) }))}
          onChange={(next) => onChange(hour, Number(next))}
        />
      </div>
    </div>
  );
}
