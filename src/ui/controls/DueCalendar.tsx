/*
 * Draws one month as a grid of day buttons with controls to turn the month or jump back to
 * today's. Both the month and the selected day are owned by the caller, so turning and picking
 * only report strings. The grid is a single stop for the Tab key, and the key handler on its
 * container moves the focus between days through the DOM, without React state.
 */
import ChevronLeft from 'lucide-react/icons/chevron-left';
import ChevronRight from 'lucide-react/icons/chevron-right';
import type { KeyboardEvent } from 'react';
import { formatDate } from '../../core/i18n/formats.ts';
import { tx } from '../../core/i18n/translate.ts';
import { localToday, WEEKDAY_SHORT_NAMES } from '../../core/time/dueDates.ts';
import { MONTH_NAMES } from '../../core/time/monthNames.ts';
import { shiftMonths } from '../../core/time/moscowDays.ts';
import { Button } from './Button.tsx';
import { type CalendarCell, calendarMonth } from './calendarMonth.ts';
import { mergeClassNames } from './classNames.ts';
import { IconButton } from './IconButton.tsx';

interface DueCalendarProps {
  /** "YYYY-MM" */
  month: string;
  /**
   * Receives "YYYY-MM". The grid does not turn until the caller passes the new month back.
   */
  onMonth: (month: string) => void;
  selected: string | undefined;
  onPick: (day: string) => void;
}

/**
 * Zero-based position in the weekday names, so the sixth and seventh headings get the accent
 * colour.
 */
const FIRST_WEEKEND_DAY = 5;
/**
 * Distances in the flat list of day buttons. A row has seven of them, so up and down move by 7.
 */
const ARROW_STEPS: Record<string, number> = { ArrowLeft: -1, ArrowRight: 1, ArrowUp: -7, ArrowDown: 7 };

/** Tab stops at one day only; the arrows lead to the others. */
function moveByArrow(event: KeyboardEvent<HTMLElement>): void {
  // Keys outside the table give undefined and keep their normal behaviour; only the arrows have
  // their default scrolling prevented.
  const step = ARROW_STEPS[event.key];
  if (!step) return;
  event.preventDefault();
  // The weekday headings are spans, so this list holds the days alone, in grid order.
  const days = [...event.currentTarget.querySelectorAll('button')];
  // Past either end there is no button and the focus stays put: ArrowUp from index 3 looks for
  // index -4. The month is not turned.
  days[days.indexOf(document.activeElement as HTMLButtonElement) + step]?.focus();
}

export function DueCalendar({ month, onMonth, selected, onPick }: DueCalendarProps) {
  const [year, monthNumber] = month.split('-').map(Number);
  const today = localToday();
  const days = calendarMonth(month);
  // The grid can also hold days of the neighbouring months; those do not count as shown here.
  const isShown = (day: string | undefined) => days.some(({ ymd, isInMonth }) => isInMonth && ymd === day);
  // Takes the selected day if it is in this month, then today, then the 1st, so Tab can always
  // enter the grid. With March shown, 2 April selected and today 14 March, the stop is the 14th.
  const tabStop = [selected, today].find(isShown) ?? `${month}-01`;
  // Shifts from the 1st, a day that exists in each month, and cuts the result back to "YYYY-MM".
  const turn = (months: number) => onMonth(shiftMonths(`${month}-01`, months).slice(0, 7));

  return (
    <div>
      <div className="flex items-center">
        <p aria-live="polite" className="min-w-0 flex-1 truncate px-1 font-semibold">
          {tx(MONTH_NAMES[monthNumber! - 1])} {year}
        </p>
        <IconButton label={tx('Предыдущий месяц')} onClick={() => turn(-1)}>
          <ChevronLeft size={20} aria-hidden />
        </IconButton>
        <Button variant="ghost" size="sm" onClick={() => onMonth(today.slice(0, 7))}>
          {tx('Сегодня')}
        </Button>
        <IconButton label={tx('Следующий месяц')} onClick={() => turn(1)}>
          <ChevronRight size={20} aria-hidden />
        </IconButton>
      </div>
      {/* biome-ignore lint/a11y/noStaticElementInteractions: hears the arrows of the days in it */}
      <div onKeyDown={moveByArrow} className="grid grid-cols-7 text-center">
        {WEEKDAY_SHORT_NAMES.map((name, index) => (
          <span
            key={name}
            aria-hidden
            className={mergeClassNames(
              'py-1 font-medium text-caption text-muted',
              index >= FIRST_WEEKEND_DAY && 'text-accent-text',
            )}
          >
            {tx(name)}
          </span>
        ))}
        {days.map((cell) => (
          <DayButton
            key={cell.ymd}
            cell={cell}
            isToday={cell.ymd === today}
            isSelected={cell.ymd === selected}
            isTabStop={cell.ymd === tabStop}
            onPick={onPick}
          />
        ))}
      </div>
    </div>
  );
}

interface DayButtonProps {
  cell: CalendarCell;
  isToday: boolean;
  isSelected: boolean;
  /**
   * The other days get tabIndex -1, which takes them out of the Tab order but still lets
   * moveByArrow focus them.
   */
  isTabStop: boolean;
  onPick: (day: string) => void;
}

function DayButton({ cell, isToday, isSelected, isTabStop, onPick }: DayButtonProps) {
  // Noon UTC formatted in UTC keeps the spoken date equal to the cell's date, whatever time zone
  // the browser is in.
  const name = formatDate(new Date(`${cell.ymd}T12:00:00Z`), { timeZone: 'UTC', day: 'numeric', month: 'long' });
  return (
    <button
      type="button"
      tabIndex={isTabStop ? undefined : -1}
      aria-label={name}
      aria-pressed={isSelected}
      aria-current={isToday ? 'date' : undefined}
      onClick={() => onPick(cell.ymd)}
      className={mergeClassNames(
        'grid h-11 place-items-center rounded-control hover:bg-sunken',
        !cell.isInMonth && 'text-faint',
        isToday && 'font-bold text-accent-text ring-1 ring-accent ring-inset',
        isSelected && 'bg-accent font-bold text-on-accent hover:bg-accent',
      )}
    >
      {cell.day}
    </button>
  );
}
