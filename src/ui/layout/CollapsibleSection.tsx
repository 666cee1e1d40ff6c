import ChevronDown from 'lucide-react/icons/chevron-down';
import { type ReactNode, useState } from 'react';
import { tx } from '../../core/i18n/translate.ts';

interface CollapsibleSectionProps {
  /** Russian; shown in the user's language. */
  title: string;
  children: ReactNode;
  defaultOpen?: boolean;
}

export function CollapsibleSection({ title, children, defaultOpen = false }: CollapsibleSectionProps) {
  const [isOpen, setIsOpen] = useState(defaultOpen);
  return (
    <details open={isOpen} onToggle={(event) => setIsOpen(event.currentTarget.open)}>
      <summary className="flex min-h-11 list-none items-center justify-between gap-2 py-2 font-semibold [&::-webkit-details-marker]:hidden">
        {tx(title)}
        <ChevronDown
          size={18}
          aria-hidden
          className={`shrink-0 text-muted transition-transform ${isOpen ? 'rotate-180' : ''}`}
        />
      </summary>
      {children}
    </details>
  );
}
