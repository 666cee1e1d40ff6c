import SlidersHorizontal from 'lucide-react/icons/sliders-horizontal';
import type { ReactNode } from 'react';
import { tx } from '../../core/i18n/translate.ts';
import { IconButton } from '../controls/IconButton.tsx';
import { CHIP_ACTIVE_CLASS, SURFACE_CLASS } from './surfaceClasses.ts';

interface FilterToggleProps {
  label: string;
  open: boolean;
  /** A filter of the panel leaves rows out, which nothing else shows while the panel is closed. */
  isOn: boolean;
  onToggle: () => void;
}

/** The header's icon that opens and closes a `FilterPanel`. */
export function FilterToggle({ label, open, isOn, onToggle }: FilterToggleProps) {
  return (
    <IconButton
      label={label}
      title={isOn ? tx('Фильтр включён') : label}
      aria-expanded={open}
      onClick={onToggle}
      className={`relative ${open || isOn ? CHIP_ACTIVE_CLASS : ''}`}
    >
      <SlidersHorizontal size={20} aria-hidden />
      {isOn && <span aria-hidden className="absolute top-2 right-2 size-2.5 rounded-full bg-accent ring-2 ring-card" />}
    </IconButton>
  );
}

export function FilterPanel({ tour, children }: { tour?: string; children: ReactNode }) {
  return (
    <div data-tour={tour} className={`${SURFACE_CLASS} flex flex-wrap items-center gap-2 p-3`}>
      {children}
    </div>
  );
}
