import ArrowUp from 'lucide-react/icons/arrow-up';
import { tx } from '../../core/i18n/translate.ts';
import { IconButton } from '../controls/IconButton.tsx';
import { LoaderSpinner } from '../controls/LoaderSpinner.tsx';
import { keepFocus } from './keepFocus.ts';

interface SendButtonProps {
  onClick: () => void;
  disabled?: boolean;
  busy?: boolean;
}

export function SendButton({ onClick, disabled, busy }: SendButtonProps) {
  return (
    <IconButton
      label={tx('Отправить')}
      hint
      disabled={disabled}
      onMouseDown={keepFocus}
      onClick={onClick}
      className="bg-accent text-on-accent hover:bg-accent"
    >
      {busy ? <LoaderSpinner size={18} /> : <ArrowUp size={22} aria-hidden />}
    </IconButton>
  );
}
