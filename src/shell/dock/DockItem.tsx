/*
 * Renders one place of the dock with its icon, label and optional marks, and plays the tap sound
 * on a press.
 */
import type { CSSProperties, ReactNode } from 'react';
import { SPRING_PRESS } from '../../ui/motion/springs.ts';
import { playSound } from '../../ui/sound/playSound.ts';

interface DockItemProps {
  label: string;
  /**
   * Needed when there is a count, since the visible number is hidden from screen readers.
   */
  ariaLabel?: string;
  active: boolean;
  /** Something waits there for a decision. */
  badge?: boolean;
  /**
   * Zero shows nothing, and 100 or more is shown as "99+".
   */
  count?: number;
  onClick: () => void;
  /** The icon. */
  children: ReactNode;
}

export function DockItem({ label, ariaLabel, active, badge = false, count = 0, onClick, children }: DockItemProps) {
  // Pressing the active place is silent but still calls the handler, which does not wait for the
  // sound.
  const press = () => {
    if (!active) void playSound('tap');
    onClick();
  };
  return (
    <button
      type="button"
      aria-label={ariaLabel}
      aria-current={active ? 'page' : undefined}
      onClick={press}
      className="dock-item"
      style={{ '--press-spring': SPRING_PRESS } as CSSProperties}
    >
      <span className="relative grid size-6 place-items-center">
        {children}
        {badge && <span className="absolute -top-0.5 -right-1 size-2 rounded-full bg-danger ring-2 ring-card" />}
      </span>
      <span className="truncate">{label}</span>{' '}
      {count > 0 && (
        <span aria-hidden className="dock-count">
          {count > 99 ? '99+' : count}
        </span>
      )}
    </button>
  );
}
