/*
 * Centres a title with an optional icon above it and an optional subtitle and action below. A
 * falsy part is left out together with its wrapper, so no empty gap remains. The icon is hidden
 * from screen readers, so the title has to carry the meaning.
 */
import type { ReactNode } from 'react';

interface EmptyStateProps {
  icon?: ReactNode;
  title: string;
  subtitle?: string;
  action?: ReactNode;
}

export function EmptyState({ icon, title, subtitle, action }: EmptyStateProps) {
  return (
    <div className="flex flex-col items-center px-6 py-12 text-center">
      {icon && (
        <span aria-hidden className="mb-4 grid size-16 place-items-center rounded-card bg-accent/12 text-accent-text">
          {icon}
        </span>
      )}
      <p className="font-semibold text-title">{title}</p>
      {subtitle && <p className="mt-1.5 max-w-80 text-balance text-muted">{subtitle}</p>}
      {action && <div className="mt-5 flex flex-wrap justify-center gap-2">{action}</div>}
    </div>
  );
}
