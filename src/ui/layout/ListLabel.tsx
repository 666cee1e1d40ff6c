import ChevronRight from 'lucide-react/icons/chevron-right';
import type { ReactNode } from 'react';

interface ListLabelProps {
  title: string;
  count?: number;
  /** With `onToggle` the label folds its rows. */
  open?: boolean;
  onToggle?: () => void;
  /** A tool at the right, such as a `RowMenu`. */
  children?: ReactNode;
}

/** The small label above a group of rows. */
export function ListLabel({ title, count, open = true, onToggle, children }: ListLabelProps) {
  const text = (
    <>
      <span className="truncate font-semibold">{title}</span> {count !== undefined && <span>{count}</span>}
    </>
  );
  return (
    <div className="flex items-center text-muted text-small">
      <h2 className="flex min-h-7.5 min-w-0 flex-1 items-center gap-1.5">
        {onToggle ? (
          <button
            type="button"
            aria-expanded={open}
            onClick={onToggle}
            className="flex h-11 min-w-0 flex-1 items-center gap-1.5 pt-1.5 text-left"
          >
            <ChevronRight
              size={16}
              aria-hidden
              className={`shrink-0 transition-transform ${open ? 'rotate-90' : ''}`}
            />
            {text}
          </button>
        ) : (
          text
        )}
      </h2>
      {/* The label of a folding group stands below the middle of its row. */}
      <div className={onToggle && 'translate-y-0.75'}>{children}</div>
    </div>
  );
}
