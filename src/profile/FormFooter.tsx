/*
 * Draws the cancel and submit buttons of a form and leaves all state to the caller. While isBusy
 * is true both are disabled and a loader replaces the submit text, with aria-label keeping the
 * button's name for screen readers.
 */
import { useLanguage } from '../core/i18n/useLanguage.ts';
import { Button } from '../ui/controls/Button.tsx';
import { InlineLoader } from '../ui/controls/Loader.tsx';

interface FormFooterProps {
  submitLabel: string;
  danger?: boolean;
  isBusy: boolean;
  /**
   * Counts as true when left out. False blocks submitting alone, so cancelling stays possible.
   */
  canSubmit?: boolean;
  onSubmit: () => void;
  onCancel: () => void;
}

export function FormFooter({ submitLabel, danger, isBusy, canSubmit = true, onSubmit, onCancel }: FormFooterProps) {
  const { tx } = useLanguage();
  return (
    <div className="flex gap-2">
      <Button variant="secondary" disabled={isBusy} onClick={onCancel}>
        {tx('Отмена')}
      </Button>
      <Button
        variant={danger ? 'danger' : 'primary'}
        aria-label={submitLabel}
        disabled={isBusy || !canSubmit}
        onClick={onSubmit}
        className="flex-1"
      >
        {isBusy ? <InlineLoader size={18} /> : submitLabel}
      </Button>
    </div>
  );
}
