import CalendarClock from 'lucide-react/icons/calendar-clock';
import { useEffect, useState } from 'react';
import { tx } from '../../core/i18n/translate.ts';
import { useLanguage } from '../../core/i18n/useLanguage.ts';
import { formatLongDateTime, moscowDateParts } from '../../core/time/dueDates.ts';
import { moscowDateShift, moscowDateTimeIso, toMoscowDate } from '../../core/time/moscowDays.ts';
import { CHIP_ACTIVE_CLASS, CHIP_CLASS } from '../layout/surfaceClasses.ts';
import { Button } from './Button.tsx';
import { mergeClassNames } from './classNames.ts';
import { DueCalendar } from './DueCalendar.tsx';
import { DueTimeFields } from './DueTimeFields.tsx';

interface DueDatePickerProps {
  /** Empty, a day or a moment; what the picker sets is a moment. */
  value: string;
  onChange: (value: string) => void;
  disabled?: boolean;
  compact?: boolean;
}

const USUAL_HOUR = 18;

/** A due date and time, in Moscow time. */
export function DueDatePicker({ value, onChange, disabled = false, compact = false }: DueDatePickerProps) {
  useLanguage();
  const [isOpen, setIsOpen] = useState(false);
  const due = moscowDateParts(value);
  const time = { hour: due?.hour ?? USUAL_HOUR, minute: due?.minute ?? 0 };
  const longForm = formatLongDateTime(value);

  return (
    <div className="flex flex-col gap-2">
      {(!compact || isOpen) && <Shortcuts value={value} onChange={onChange} disabled={disabled} />}
      <button
        type="button"
        aria-expanded={isOpen}
        disabled={disabled}
        onClick={() => setIsOpen(!isOpen)}
        className="flex min-h-12 w-full items-center gap-3 rounded-control border border-border bg-card px-3.5 text-left disabled:opacity-50"
      >
        <span className="sr-only">{tx('Выбрать срок')}: </span>
        <CalendarClock size={18} aria-hidden className="shrink-0 text-muted" />
        <span className={mergeClassNames('min-w-0 flex-1', !longForm && 'text-faint')}>
          {longForm || tx(compact ? 'Без срока' : 'Выбрать дату и время в календаре...')}
        </span>
        <span className="font-semibold text-accent-text text-small">{tx(isOpen ? 'Скрыть' : 'Изменить')}</span>
      </button>

      {isOpen && !disabled && (
        <div className="flex flex-col gap-3 rounded-card border border-border bg-card p-3">
          <CalendarOfValue value={value} onPick={(day) => onChange(moscowDateTimeIso(day, time.hour, time.minute))} />
          <DueTimeFields
            {...time}
            onChange={(hour, minute) => onChange(moscowDateTimeIso(due?.ymd ?? toMoscowDate(), hour, minute))}
          />
          <div className="flex justify-end gap-2">
            {value && (
              <Button
                variant="ghost"
                onClick={() => {
                  onChange('');
                  setIsOpen(false);
                }}
              >
                {tx('Сбросить срок')}
              </Button>
            )}
            <Button onClick={() => setIsOpen(false)}>{tx('Готово')}</Button>
          </div>
        </div>
      )}

      {!isOpen && longForm && (
        <p className="flex items-center gap-2 text-muted text-small">
          <span className="min-w-0 flex-1">
            {tx('Срок')}: {longForm} {tx('(МСК)')}
          </span>
          {!disabled && (
            <button
              type="button"
              title={tx('Убрать срок')}
              onClick={() => onChange('')}
              className="-my-2 min-h-11 px-1 font-semibold text-accent-text"
            >
              {tx('Очистить')}
            </button>
          )}
        </p>
      )}
    </div>
  );
}

export function CompactDueDatePicker(props: Omit<DueDatePickerProps, 'compact'>) {
  return <DueDatePicker {...props} compact />;
}

/** Shows the month of the value, and follows it when the value changes. */
function CalendarOfValue({ value, onPick }: { value: string; onPick: (day: string) => void }) {
  const selected = moscowDateParts(value)?.ymd;
  const [month, setMonth] = useState((selected ?? toMoscowDate()).slice(0, 7));
  useEffect(() => {
    if (selected) setMonth(selected.slice(0, 7));
  }, [selected]);
  return <DueCalendar month={month} onMonth={setMonth} selected={selected} onPick={onPick} />;
}

function Shortcuts({ value, onChange, disabled }: Required<Omit<DueDatePickerProps, 'compact'>>) {
  const inDays = (days: number) => moscowDateTimeIso(moscowDateShift(days), USUAL_HOUR, 0);
  const shortcuts = [
    { label: 'Сегодня', sets: inDays(0) },
    { label: 'Завтра', sets: inDays(1) },
    { label: '+3 дня', sets: inDays(3) },
    { label: 'Без дедлайна', sets: '' },
  ];
  return (
    <div className="flex flex-wrap gap-x-2 gap-y-3 py-1.5">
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
