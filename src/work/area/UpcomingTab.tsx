import Hammer from 'lucide-react/icons/hammer';
import { tx } from '../../core/i18n/translate.ts';
import type { WorkTab } from '../../core/navigation/views.ts';
import { EmptyState } from '../../ui/text/EmptyState.tsx';
import { useWorkspaceMode } from './workspaceModes.ts';

/** Says what will stand in a section that is still being built. */
export function UpcomingTab({ tab }: { tab: WorkTab }) {
  const { tabs, descriptions } = useWorkspaceMode();
  return (
    <EmptyState
      icon={<Hammer size={28} />}
      title={tx('Скоро здесь: {section}', { section: tx(tabs[tab]) })}
      subtitle={tx(descriptions[tab])}
    />
  );
}
