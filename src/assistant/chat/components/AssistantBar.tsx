import { useLanguage } from '../../../core/i18n/useLanguage.ts';
import { useOfflineStatus } from '../../../core/offline/useOfflineStatus.ts';
import { DorozAvatar } from '../../../ui/avatar/DorozAvatar.tsx';
import { FrameSlot } from '../../../ui/layout/FrameSlot.tsx';

/** Who the user is talking to, in the frame's bar. */
export function AssistantBar({ busy }: { busy: boolean }) {
  const { tx } = useLanguage();
  const offline = useOfflineStatus();
  return (
    <FrameSlot name="bar">
      <div className="flex min-w-0 items-center gap-3">
        <DorozAvatar size={36} alt="" online={!offline && !busy} pulse={busy} />
        <div className="min-w-0">
          <p className="font-semibold leading-tight">{tx('Duroz')}</p>
          {offline ? (
            <p className="truncate text-small text-muted leading-tight">
              <span className="sm:hidden">{tx('Нет сети')}</span>
              <span className="max-sm:hidden">{tx('Нет сети · правки в черновик')}</span>
            </p>
          ) : (
            <p className={`truncate text-small leading-tight ${busy ? 'text-accent-text' : 'text-muted'}`}>
              {tx(busy ? 'Печатает...' : 'В сети')}
            </p>
          )}
        </div>
      </div>
    </FrameSlot>
  );
}
