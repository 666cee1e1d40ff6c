/*
 * Draws one toast: an icon coloured by its type, the title and a close button, then the optional
 * message and action button. The card keeps no state or timer of its own and leaves its removal to
 * `onDismiss`.
 */
import CircleAlert from 'lucide-react/icons/circle-alert';
import CircleCheck from 'lucide-react/icons/circle-check';
import Info from 'lucide-react/icons/info';
import TriangleAlert from 'lucide-react/icons/triangle-alert';
import X from 'lucide-react/icons/x';
import { tx } from '../../core/i18n/translate.ts';
import { IconButton } from '../controls/IconButton.tsx';
import type { Toast } from './useToast.ts';

/**
 * Looked up by `toast.type`; a type without an entry here would make `ToastCard` fail while
 * destructuring.
 */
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
  // Dismisses first, so the toast goes even if the action throws. Without `onAction` the button
  // only closes the card.
  const act = () => {
    onDismiss();
    toast.onAction?.();
  };

  // An alert interrupts a screen reader, while a status waits for its turn. The stack around the
  // card lets pointer events through, so the card switches them on again for itself. Message and
  // action start in the second column, to line up with the title and not the icon.
  return (
    <div className="toast-slot">
      <div
        role={toast.type === 'error' ? 'alert' : 'status'}
        aria-atomic="true"
        className="toast-entry pointer-events-auto mt-2 grid grid-cols-[auto_1fr_auto] items-start gap-x-2.5 rounded-card border border-border bg-raised py-1 pr-1 pl-3.5 shadow-raised"
      >
        <Icon size={20} aria-hidden className={`mt-3 ${className}`} />
        <p className="py-2.5 wrap-anywhere font-semibold">{toast.title}</p>
        <IconButton label={tx('Закрыть уведомление')} onClick={onDismiss}>
          <X size={18} aria-hidden />
        </IconButton>
        {toast.message && (
          <p className="col-span-2 col-start-2 -mt-2 whitespace-pre-line pr-3 pb-2.5 text-muted text-small wrap-anywhere">
            {toast.message}
          </p>
        )}
        {toast.actionLabel && (
          <button
            type="button"
            onClick={act}
            className="btn-press col-start-2 -mt-2.5 -ml-2 min-h-11 justify-self-start rounded-control px-2 font-semibold text-accent-text text-small"
          >
            {toast.actionLabel}
          </button>
        )}
      </div>
    </div>
  );
}
