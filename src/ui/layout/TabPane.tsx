import { createContext, type ReactNode, Suspense, use } from 'react';
import { ListOutline } from './ListOutline.tsx';

interface TabPaneProps {
  active: boolean;
  /** Stands there until the view's code has arrived. */
  outline?: ReactNode;
  children: ReactNode;
}

/** False inside a pane that is hidden, or whose parent pane is. */
export const PaneShownContext = createContext(true);

/** Keeps a view and what was typed in it while another one is shown. */
export function TabPane({ active, outline = <ListOutline />, children }: TabPaneProps) {
  const isShown = use(PaneShownContext) && active;
  return (
    <div
      className={active ? 'flex min-h-0 min-w-0 flex-1 flex-col' : 'hidden'}
      aria-hidden={!active || undefined}
      inert={!active}
    >
      <PaneShownContext value={isShown}>
        <Suspense fallback={outline}>{children}</Suspense>
      </PaneShownContext>
    </div>
  );
}
