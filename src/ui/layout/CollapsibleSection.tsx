import ChevronDown from 'lucide-react/icons/chevron-down';
import { createContext, type ReactNode, use, useState } from 'react';

interface CollapsibleSectionProps {
  title: string;
  /** What it holds while it is folded, such as «Шаги 1/4». */
  summary?: string;
  children: ReactNode;
  defaultOpen?: boolean;
}

/** Whether sections begin open unless they say otherwise, as in a card that has the height of a wide window. */
export const SectionsBeginOpen = createContext(false);

/** A card of its own, a row of the `ListSurface` it stands on, or an indented branch inside another one. */
export function CollapsibleSection({ title, summary, children, defaultOpen }: CollapsibleSectionProps) {
  const beginsOpen = use(SectionsBeginOpen);
  const [isOpen, setIsOpen] = useState(defaultOpen ?? beginsOpen);
  return (
    <details className="fold" open={isOpen} onToggle={(event) => setIsOpen(event.currentTarget.open)}>
      <summary className="flex list-none items-center gap-2 [&::-webkit-details-marker]:hidden">
        <span className="flex min-w-0 flex-1 flex-wrap items-baseline justify-between gap-x-2">
          <span className="min-w-0 wrap-anywhere">{title}</span>
          {summary && !isOpen && <span className="font-normal text-muted text-small tabular-nums">{summary}</span>}
        </span>
        <ChevronDown
          size={16}
          aria-hidden
          className={`shrink-0 text-muted transition-transform ${isOpen ? 'rotate-180' : ''}`}
        />
      </summary>
      <div>{children}</div>
    </details>
  );
}
