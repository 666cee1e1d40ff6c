/*
 * Edits a calendar day through three selects for day, month and year. No draft is kept: each
 * select takes the other two parts from the current value, composes a full date and reports it at
 * once. The caller has to pass that date back as the value for the selects to move.
 */
import { translateLabels, tx } from '../../core/i18n/translate.ts';
import { MONTH_NAMES } from '../../core/time/monthNames.ts';
import { composeDate, parseYmd, toMoscowDate } from '../../core/time/moscowDays.ts';
import { SMALL_FIELD_CLASS } from './fieldClasses.ts';
import { Select } from './Select.tsx';

interface DaySelectProps {
  /** In the user's language. */
  label: string;
  /** "YYYY-MM-DD"; today is shown for an empty one. */
  value: string;
  onChange: (day: string) => void;
}

/**
 * The year list starts this many years before the current Moscow year and holds YEARS entries: in
 * 2025 it runs from 2020 to 2027.
 */
const YEARS_BACK = 5;
const YEARS = 8;
/**
 * Values are zero-based month indexes, as composeDate takes them. The labels are translated at
 * render, not here, since this runs once at load.
 */
const MONTHS = MONTH_NAMES.map((name, index) => ({ value: String(index), label: name.toLowerCase() }));
const FIELD = `h-11 px-2 pr-6 ${SMALL_FIELD_CLASS}`;

/** A day by three selects, which work the same on every phone. */
export function DaySelect({ label, value, onChange }: DaySelectProps) {
  // Serves as the fallback for a value that does not parse and as the base of the year list.
  const today = parseYmd(toMoscowDate())!;
  const { year, monthIndex, day } = parseYmd(value) ?? today;
  // Asks for day 31 and reads back the day composeDate settled on, which becomes the end of the
  // day list.
  const lastDay = parseYmd(composeDate(year, monthIndex, 31))!.day;

  return (
    <fieldset>
      <legend className="mb-1 font-medium text-muted text-small">{label}</legend>
      <div className="grid grid-cols-[1fr_1.7fr_1.3fr] gap-1.5">
        <Select
          aria-label={tx('{label}, день', { label })}
          className={FIELD}
          value={String(Math.min(day, lastDay))}
          options={numbers(1, lastDay)}
          onChange={(next) => onChange(composeDate(year, monthIndex, Number(next)))}
        />
        <Select
          aria-label={tx('{label}, месяц', { label })}
          className={FIELD}
          value={String(monthIndex)}
          options={translateLabels(MONTHS)}
          onChange={(next) => onChange(composeDate(year, Number(next), day))}
        />
        <Select
          aria-label={tx('{label}, год', { label })}
          className={FIELD}
          value={String(year)}
          options={numbers(today.year - YEARS_BACK, YEARS)}
          onChange={(next) => onChange(composeDate(Number(next), monthIndex, day))}
        />
      </div>
    </fieldset>
  );
}

/**
 * The second argument is a count, not the last number: numbers(2020, 8) ends at 2027.
 */
function numbers(first: number, count: number) {
  return Array.from({ length: count }, (_, index) => {
    const text = String(first + index);
    return { value: text, label: text };
  });
}
