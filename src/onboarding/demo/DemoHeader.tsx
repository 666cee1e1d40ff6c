/*
 * Heads a demo with an icon and a title, and adds the same line to each that marks it as a
 * training example.
 */
import type { ReactNode } from 'react';
import { useLanguage } from '../../core/i18n/useLanguage.ts';

/**
 * The title is expected already translated; only the fixed line below it is translated here.
 */
export function DemoHeader({ icon, title }: { icon: ReactNode; title: string }) {
  const { tx } = useLanguage();
  return (
    <div className="flex items-center gap-3">
      <span className="grid size-10 shrink-0 place-items-center rounded-control bg-accent/12 text-accent-text">
        {icon}
      </span>
      <div className="min-w-0">
        <p className="truncate font-bold text-title">{title}</p>
        <p className="text-muted text-small">{tx('Учебный пример')}</p>
      </div>
    </div>
  );
}
