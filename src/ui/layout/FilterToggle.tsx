import SlidersHorizontal from 'lucide-react/icons/sliders-horizontal';
import type { ReactNode } from 'react';
import { IconButton } from '../controls/IconButton.tsx';
import { CHIP_ACTIVE_CLASS, SURFACE_CLASS } from './surfaceClasses.ts';

interface FilterToggleProps {
  label: string;
  open: boolean;
  onToggle: () => void;
}

/** The header's icon that opens and closes a `FilterPanel`. */
export function FilterToggle({ label, open, onToggle }: FilterToggleProps) {
  return (
    <IconButton hint label={label} aria-expanded={open} onClick={onToggle} className={open ? CHIP_ACTIVE_CLASS : ''}>
      <SlidersHorizontal size={20} aria-hidden />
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
