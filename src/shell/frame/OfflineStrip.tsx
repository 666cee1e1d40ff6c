import CloudOff from 'lucide-react/icons/cloud-off';
import CloudUpload from 'lucide-react/icons/cloud-upload';
import { useLanguage } from '../../core/i18n/useLanguage.ts';

interface OfflineStripProps {
  offline: boolean;
  /** Writes that wait for the network. */
  drafts: number;
  onSend: () => void;
}

/** Says what the user sees and what became of their changes while the network is away. */
export function OfflineStrip({ offline, drafts, onSend }: OfflineStripProps) {
  const { tx } = useLanguage();
  const Icon = offline ? CloudOff : CloudUpload;
  const text = offline
    ? drafts > 0
      ? tx('Нет сети · в черновике {n}', { n: drafts })
      : tx('Нет сети · показан кэш')
    : tx('Черновик: {n} — уйдёт в сеть', { n: drafts });

  return (
    <div role="status" className="offline-strip">
      <Icon size={16} aria-hidden className="shrink-0" />
      <span className="truncate">{text}</span>
      {!offline && (
        <button type="button" onClick={onSend} className="offline-strip-send">
          {tx('сейчас')}
        </button>
      )}
    </div>
  );
}
