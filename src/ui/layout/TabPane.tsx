import { type ReactNode, Suspense } from 'react';
import { tx } from '../../core/i18n/translate.ts';

interface TabPaneProps {
  active: boolean;
  children: ReactNode;
}

/** Keeps a view and what was typed in it while another one is shown. */
export function TabPane({ active, children }: TabPaneProps) {
  return (
    <div
      className={active ? 'flex min-h-0 flex-1 flex-col' : 'hidden'}
      aria-hidden={!active || undefined}
      inert={!active}
    >
      <Suspense fallback={<LoadingLine />}>{children}</Suspense>
    </div>
  );
}

function LoadingLine() {
  return (
    <p role="status" className="p-6 text-center text-muted">
      {tx('Загрузка...')}
    </p>
  );
}
