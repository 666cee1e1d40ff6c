import X from 'lucide-react/icons/x';
import { tx } from '../../core/i18n/translate.ts';
import { IconButton } from '../controls/IconButton.tsx';

interface CloseButtonProps {
  onClick: () => void;
  /** In the user's language; shown under a resting pointer. */
  label?: string;
  className?: string;
}

/** The cross of whatever can be closed. */
export function CloseButton({ onClick, label, className }: CloseButtonProps) {
  return (
    <IconButton hint={!!label} label={label ?? tx('Закрыть')} onClick={onClick} className={className}>
      <X size={20} aria-hidden />
    </IconButton>
  );
}
