import { tx } from '../../core/i18n/translate.ts';
import { Button } from '../controls/Button.tsx';
import { InlineLoader } from '../controls/Loader.tsx';

interface FormButtonsProps {
  /** Of the main button. */
  label: string;
  onSubmit: () => void;
  onCancel: () => void;
  canSubmit?: boolean;
  busy?: boolean;
  danger?: boolean;
  /** «Сохранить» is outlined until something has changed. */
  isChanged?: boolean;
}

/** The foot of a form in a sheet: «Отмена» and the one filled button. */
export function FormButtons(props: FormButtonsProps) {
  const { label, onSubmit, onCancel, canSubmit = true, busy = false, danger = false, isChanged = true } = props;
  return (
    <div className="flex gap-2">
      <Button variant="secondary" disabled={busy} onClick={() => onCancel()}>
        {tx('Отмена')}
      </Button>
      <Button
        variant={danger ? 'danger' : isChanged ? 'primary' : 'secondary'}
        className="min-w-0 flex-1"
        disabled={busy || !canSubmit}
        onClick={() => onSubmit()}
      >
        {busy && <InlineLoader size={18} />}
        <span className="whitespace-normal leading-tight">{label}</span>
      </Button>
    </div>
  );
}
