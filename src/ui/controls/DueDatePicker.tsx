/*
 * Edits a due date held by the caller as one string: empty, a bare day or a moment. A summary row
 * opens a panel with a calendar and time fields, and shortcut chips set common dates in one tap.
 * Every change goes out through onChange at once, so closing the panel saves nothing and undoes
 * nothing. Here only the open state and the month being browsed are local.
 */
import X from 'lucide-react/icons/x';
import { useEffect, useState } from 'react';
import { tx } from '../../core/i18n/translate.ts';
import { useLanguage } from '../../core/i18n/useLanguage.ts';
import { useDay } from '../../core/live/useDay.ts';
import {
  dueAt,
  dueOnOwnClock,
  formatLongDateTime,
  isWholeDay,
  localDueIn,
  localToday,
  moscowDateParts,
} from '../../core/time/dueDates.ts';
import { moscowDateTimeIso } from '../../core/time/moscowDays.ts';
import { CHIP_ACTIVE_CLASS, CHIP_CLASS } from '../layout/surfaceClasses.ts';
import { Button } from './Button.tsx';
import { mergeClassNames } from './classNames.ts';
import { DueCalendar } from './DueCalendar.tsx';
import { DueTimeFields } from './DueTimeFields.tsx';

interface DueDatePickerProps {
  /** Empty, a day or a moment. */
  value: string;
  /**
   * Gets an empty string when the date is cleared.
   */
  onChange: (value: string) => void;
  /**
   * Hides the panel and the clear button as well. The open state is kept, so an open panel comes
   * back once this is false again.
   */
  disabled?: boolean;
  /**
   * Keeps the shortcuts hidden until the panel is opened, and shortens the text for an empty
   * value.
   */
  compact?: boolean;
  /** With a label it is a row of a card's surface; without one, a field under the caller's own. */
  label?: string;
}

const USUAL_HOUR = 18;

/** The end of the user's own working day, in Moscow time, as long as it is the same day there. */
function usualTime() {
  // For a user at UTC+5, 18:00 today is 16:00 in Moscow, so 16:00 is offered.
  const own = moscowDateParts(localDueIn(0, '', USUAL_HOUR));
  // Far to the west the user's evening is already the next day in Moscow: 18:00 at UTC-8 is 05:00
  // there. Joining that hour to today's date would give a moment already past on the user's clock,
  // so plain 18:00 Moscow time is used.
  return own?.ymd === localToday() ? own : { hour: USUAL_HOUR, minute: 0 };
}

/** A due date and time, in Moscow time. «Сегодня» is the day of whoever taps it. */
export function DueDatePicker({ value, onChange, disabled = false, compact = false, label }: DueDatePickerProps) {
  useLanguage();
  // An open dialog outlives midnight.
  useDay();
  const [isOpen, setIsOpen] = useState(false);
  // Undefined when the value holds no date.
  const due = moscowDateParts(value);
  // Tells a moment from a bare day. Only a moment gets the Moscow time mark in the summary.
  const hasTime = due !== undefined && !isWholeDay(value);
  // Fills the time fields and completes a day picked in the calendar. A bare day stays bare when
  // another day is picked; changing the hour or minute is what turns it into a moment.
  const time = hasTime ? due : usualTime();
  const longForm = formatLongDateTime(value);
  const ownClock = dueOnOwnClock(value);
  // For choices that finish the job: the shortcuts and the reset button. Calendar and time changes
  // call onChange directly, so the panel stays open and both parts can be set in one visit.
  const setAndClose = (next: string) => {
    onChange(next);
    setIsOpen(false);
  };

  return (
    <div className={label ? undefined : 'rounded-control border border-border bg-card'}>
      <div className="flex items-center">
        <button
          type="button"
          aria-expanded={isOpen}
          disabled={disabled}
          onClick={() => setIsOpen(!isOpen)}
          className="flex min-h-11 min-w-0 flex-1 items-center gap-2 rounded-control py-2 pl-3 text-left -outline-offset-2 last:pr-3 disabled:opacity-50"
        >
          <span className="sr-only">{tx('Выбрать срок')}: </span>
          <span className="min-w-0 flex-1">
            {label && <span className="block font-medium text-muted text-small">{label}</span>}
            {longForm ? (
              <>
                {longForm} {hasTime && <span className="text-caption text-muted">{tx('(МСК)')}</span>}
                {ownClock && <span className="block text-caption text-muted">{ownClock}</span>}
              </>
            ) : (
              <span className="text-faint">{tx(compact ? 'Без срока' : 'Выбрать дату и время в календаре...')}</span>
            )}
          </span>
          <span className="font-semibold text-accent-text text-small">{tx(isOpen ? 'Скрыть' : 'Изменить')}</span>
        </button>
        {!isOpen && longForm && !disabled && (
          <button
            type="button"
            aria-label={tx('Очистить')}
            title={tx('Убрать срок')}
            onClick={() => onChange('')}
            className="grid size-11 shrink-0 place-items-center text-muted -outline-offset-2"
          >
            <X size={16} aria-hidden />
          </button>
        )}
      </div>
      {(!compact || isOpen) && <Shortcuts value={value} onChange={setAndClose} disabled={disabled} />}
      {isOpen && !disabled && (
        <div className="flex flex-col gap-3 px-3 pb-3">
          <CalendarOfValue
            value={value}
            onPick={(day) => onChange(isWholeDay(value) ? day : dueAt(moscowDateTimeIso(day, time.hour, time.minute)))}
          />
          <DueTimeFields
            hour={time.hour}
            minute={time.minute}
            onChange={(hour, minute) => onChange(dueAt(moscowDateTimeIso(due?.ymd ?? localToday(), hour, minute)))}
          />
          <div className="flex justify-end gap-2">
            {value && (
              <Button variant="ghost" onClick={() => setAndClose('')}>
                {tx('Сбросить срок')}
              </Button>
            )}
            <Button variant="secondary" onClick={() => setIsOpen(false)}>
              {tx('Готово')}
            </Button>
          </div>
        </div>
      )}
    </div>
  );
}

/**
 * compact comes after the spread, so it holds whatever the props contain.
 */
export function CompactDueDatePicker(props: Omit<DueDatePickerProps, 'compact'>) {
  return <DueDatePicker {...props} compact />;
}

/** Shows the month of the value, and follows it when the value changes. */
function CalendarOfValue({ value, onPick }: { value: string; onPick: (day: string) => void }) {
  const selected = moscowDateParts(value)?.ymd;
  // Kept apart from the value so that the user can browse other months without changing the date.
  const [month, setMonth] = useState((selected ?? localToday()).slice(0, 7));
  // Depends on the day, not on the whole value: a new time does not pull the calendar back from a
  // month being browsed. Clearing the value leaves the month where it is.
  useEffect(() => {
    if (selected) setMonth(selected.slice(0, 7));
  }, [selected]);
  return <DueCalendar month={month} onMonth={setMonth} selected={selected} onPick={onPick} />;
}

function Shortcuts({ value, onChange, disabled }: Required<Omit<DueDatePickerProps, 'compact' | 'label'>>) {
  // Rebuilt at each render, because the results depend on the current day and on the value. A chip
  // is lit only when its string equals the value exactly, so the last one is lit while the value
  // is empty.
  const shortcuts = [
    { label: 'Сегодня', sets: localDueIn(0, value, USUAL_HOUR) },
    { label: 'Завтра', sets: localDueIn(1, value, USUAL_HOUR) },
    { label: '+3 дня', sets: localDueIn(3, value, USUAL_HOUR) },
    { label: 'Без дедлайна', sets: '' },
  ];
  return (
    <div className="flex flex-wrap gap-2 px-3 pt-1 pb-3">
      {shortcuts.map(({ label, sets }) => (
        <button
          key={label}
          type="button"
          disabled={disabled}
          aria-pressed={value === sets}
          onClick={() => onChange(sets)}
          className={mergeClassNames(CHIP_CLASS, 'disabled:opacity-50', value === sets && CHIP_ACTIVE_CLASS)}
        >
          {tx(label)}
        </button>
      ))}
    </div>
  );
}
