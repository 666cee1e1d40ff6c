/*
 * A refresh button that hands `onRefresh` to `useAction` and, while that reports busy, is disabled
 * and shows a loader in place of its icon.
 */
import RefreshCw from 'lucide-react/icons/refresh-cw';
import { IconButton } from '../../ui/controls/IconButton.tsx';
import { InlineLoader } from '../../ui/controls/Loader.tsx';
import { useAction } from '../../ui/controls/useAction.ts';

export function RefreshButton({ label, onRefresh }: { label: string; onRefresh: () => Promise<void> }) {
  const { isBusy, run } = useAction();
  return (
    <IconButton hint label={label} disabled={isBusy} onClick={() => run(label, onRefresh)} className="-mr-2.5">
      {isBusy ? <InlineLoader size={18} /> : <RefreshCw size={18} aria-hidden />}
    </IconButton>
  );
}
