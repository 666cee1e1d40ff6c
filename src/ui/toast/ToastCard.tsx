import CircleAlert from 'lucide-react/icons/circle-alert';
import CircleCheck from 'lucide-react/icons/circle-check';
import Info from 'lucide-react/icons/info';
import TriangleAlert from 'lucide-react/icons/triangle-alert';
import X from 'lucide-react/icons/x';
import { tx } from '../../core/i18n/translate.ts';
import { IconButton } from '../controls/IconButton.tsx';
import type { Toast } from './useToast.ts';

const TONES = {
  success: { Icon: CircleCheck, className: 'text-success' },
  error: { Icon: CircleAlert, className: 'text-danger' },
  info: { Icon: Info, className: 'text-accent-text' },
  warning: { Icon: TriangleAlert, className: 'text-warning' },
};

interface ToastCardProps {
  toast: Toast;
  onDismiss: () => void;
}

export function ToastCard({ toast, onDismiss }: ToastCardProps) {
  const { Icon, className } = TONES[toast.type];
  const act = () => {
    onDismiss();
    toast.onAction?.();
  };

  return (
    <div className="toast-slot">
      <div
        role={toast.type === 'error' ? 'alert' : 'status'}
        aria-atomic="true"
        className="toast-entry pointer-events-auto mb-2 flex items-start gap-3 rounded-card border border-border bg-raised py-1.5 pr-1.5 pl-4 shadow-raised"
      >
        <Icon size={20} aria-hidden className={`mt-3 shrink-0 ${className}`} />
        {/* Beside an explanation the button would leave it a narrow column. */}
        <div className={`flex min-w-0 flex-1 ${toast.message ? 'flex-col items-start' : ''}`}>
          <div className="min-w-0 flex-1 py-2.5 wrap-anywhere">
            <p className="font-semibold">{toast.title}</p>
            {toast.message && <p className="mt-0.5 whitespace-pre-line text-muted text-small">{toast.message}</p>}
          </div>
          {toast.actionLabel && (
            <button
              type="button"
              onClick={act}
              className={`btn-press min-h-11 shrink-0 rounded-control px-2 font-semibold text-accent-text text-small ${toast.message ? '-mt-2 -ml-2' : ''}`}
            >
              {toast.actionLabel}
            </button>
          )}
        </div>
        <IconButton label={tx('Закрыть уведомление')} onClick={onDismiss} className="-ml-2.5">
          <X size={18} aria-hidden />
        </IconButton>
      </div>
    </div>
  );
}
