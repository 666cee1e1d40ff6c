import { createContext, type ReactNode, Suspense, use } from 'react';
import { tx } from '../../core/i18n/translate.ts';

interface TabPaneProps {
  active: boolean;
  children: ReactNode;
}

/** False inside a pane that is hidden, or whose parent pane is. */
export const PaneShownContext = createContext(true);

/** Keeps a view and what was typed in it while another one is shown. */
export function TabPane({ active, children }: TabPaneProps) {
  const isShown = use(PaneShownContext) && active;
  return (
    <div
      className={active ? 'flex min-h-0 flex-1 flex-col' : 'hidden'}
      aria-hidden={!active || undefined}
      inert={!active}
    >
      <PaneShownContext value={isShown}>
        <Suspense fallback={<LoadingLine />}>{children}</Suspense>
      </PaneShownContext>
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
