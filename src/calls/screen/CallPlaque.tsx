/*
 * Shows that the connection is established and encrypted, beside the running length of the call.
 * It takes no pointer events, so presses reach what lies beneath.
 */
import LockKeyhole from 'lucide-react/icons/lock-keyhole';
import { tx } from '../../core/i18n/translate.ts';
import { useCallTimer } from './callTimer.ts';

export function CallPlaque({ liveAt, className }: { liveAt: number; className: string }) {
  // The clock's state lives in this component, so its tick each second does not render the whole
  // call screen again.
  const elapsed = useCallTimer(liveAt);
  return (
    <div
      className={`pointer-events-none relative flex items-center gap-2.5 rounded-card border border-text/8 py-2.5 pr-4.5 pl-3.5 text-left text-small ${className}`}
    >
      <LockKeyhole size={18} aria-hidden className="shrink-0 text-success" />
      <p>
        <b className="block font-semibold">{tx('Соединение установлено')}</b>
        <span className="text-muted">{tx('Звонок зашифрован')}</span>
      </p>
      <span role="timer" className="ml-1.5 border-text/14 border-l pl-4 font-medium text-heading tabular-nums">
        {elapsed}
      </span>
    </div>
  );
}
