/*
 * Offers a choice of period in a popover under a chip, with a button beside it that clears an
 * active filter. The chosen period and the custom days live in the filter passed in; the only
 * state here is whether the popover is open. Choosing a preset goes to the filter at once, and the
 * chip's label is then worked out again from the filter.
 */
import Calendar from 'lucide-react/icons/calendar';
import ChevronDown from 'lucide-react/icons/chevron-down';
import X from 'lucide-react/icons/x';
import { useRef, useState } from 'react';
import { tx } from '../../core/i18n/translate.ts';
import { orderRange } from '../../core/time/moscowDays.ts';
import { AnchoredPopover } from '../dialogs/AnchoredPopover.tsx';
import { CHIP_ACTIVE_CLASS, CHIP_CLASS } from '../layout/surfaceClasses.ts';
import { Button } from './Button.tsx';
import { DaySelect } from './DaySelect.tsx';
import { IconButton } from './IconButton.tsx';
import { MenuRow } from './MenuRow.tsx';
import { customRangeLabel, type PeriodPreset } from './periodRange.ts';
import type { PeriodFilter } from './usePeriodFilter.ts';

interface PeriodFilterButtonProps {
  filter: PeriodFilter;
  className?: string;
}

export function PeriodFilterButton({ filter, className = '' }: PeriodFilterButtonProps) {
  // The popover is placed by this button, so the ref has to stay on the chip and not on the span
  // around it.
  const trigger = useRef<HTMLButtonElement>(null);
  const [isOpen, setIsOpen] = useState(false);
  const close = () => setIsOpen(false);
  const choose = (id: PeriodPreset) => {
    filter.applyPreset(id);
    // The custom preset leaves the popover open, because its two day selects appear under the list
    // there. Any other preset is complete with one click.
    if (id !== 'custom') close();
  };

  return (
    <span className={`inline-flex items-center gap-1 ${className}`}>
      <button
        ref={trigger}
        type="button"
        aria-haspopup="dialog"
        aria-expanded={isOpen}
        onClick={() => setIsOpen(!isOpen)}
        className={`${CHIP_CLASS} ${isOpen || filter.isActive ? CHIP_ACTIVE_CLASS : ''}`}
      >
        <Calendar size={14} aria-hidden />
        <span className="max-w-28 truncate">{periodLabel(filter)}</span>
        <ChevronDown size={14} aria-hidden className={`transition-transform ${isOpen ? 'rotate-180' : ''}`} />
      </button>
      {filter.isActive && (
        <IconButton label={tx('Сбросить фильтр')} hint onClick={filter.clear}>
          <X size={16} aria-hidden />
        </IconButton>
      )}
      <AnchoredPopover open={isOpen} onClose={close} anchorRef={trigger} minWidth={300} maxHeight="min(85vh, 36rem)">
        <div role="listbox" aria-label={tx('Период')}>
          {filter.presets.map(({ id, label }) => (
            <MenuRow key={id} selected={filter.period === id} onClick={() => choose(id)}>
              {tx(label)}
            </MenuRow>
          ))}
        </div>
        {filter.period === 'custom' && filter.showCustom && <CustomRange filter={filter} onDone={close} />}
      </AnchoredPopover>
    </span>
  );
}

/**
 * Both selects write straight to the filter as a day is picked, so there is no draft to throw away
 * when the popover closes.
 */
function CustomRange({ filter, onDone }: { filter: PeriodFilter; onDone: () => void }) {
  const finish = () => {
    // Both ends are read before either is set, and the pair is stored as orderRange returns it.
    const { from, to } = orderRange(filter.customFrom, filter.customTo);
    filter.setCustomFrom(from);
    filter.setCustomTo(to);
    onDone();
  };
  return (
    <div className="mt-1 flex flex-col gap-3 border-border border-t p-3">
      <DaySelect label={tx('от')} value={filter.customFrom} onChange={filter.setCustomFrom} />
      <DaySelect label={tx('до')} value={filter.customTo} onChange={filter.setCustomTo} />
      <Button onClick={finish}>{tx('Готово')}</Button>
    </div>
  );
}

function periodLabel(filter: PeriodFilter): string {
  // A custom period is named by its days, not by the label of its preset.
  if (filter.period === 'custom') return customRangeLabel({ from: filter.customFrom, to: filter.customTo });
  // A period that is missing from the presets gets the general word for a period instead of an
  // empty chip.
  return tx(filter.presets.find(({ id }) => id === filter.period)?.label ?? 'Период');
}
