import X from 'lucide-react/icons/x';
import type { ReactNode } from 'react';
import { useLanguage } from '../../../core/i18n/useLanguage.ts';
import { IconButton } from '../../../ui/controls/IconButton.tsx';

interface ErrorStripProps {
  text: string;
  onClose: () => void;
  /** A way out of the failure. */
  children?: ReactNode;
}

/** What went wrong last, under the messages. */
export function ErrorStrip({ text, onClose, children }: ErrorStripProps) {
  const { tx } = useLanguage();
  return (
    <div className="mt-2.5 rounded-control bg-card">
      <div className="flex items-start rounded-control border border-danger/30 bg-danger/8 pl-3">
        <div className="min-w-0 flex-1 py-3">
          <p role="alert" className="wrap-anywhere text-danger text-small">
            {text}
          </p>
          {children}
        </div>
        <IconButton label={tx('Закрыть')} onClick={onClose} className="hover:bg-transparent">
          <X size={18} aria-hidden />
        </IconButton>
      </div>
    </div>
  );
}
