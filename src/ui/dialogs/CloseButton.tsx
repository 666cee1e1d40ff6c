import X from 'lucide-react/icons/x';
import { tx } from '../../core/i18n/translate.ts';
import { IconButton } from '../controls/IconButton.tsx';

interface CloseButtonProps {
  onClick: () => void;
  className?: string;
}

export function CloseButton({ onClick, className }: CloseButtonProps) {
  return (
    <IconButton data-bar label={tx('Закрыть')} onClick={onClick} className={className}>
      <X size={20} aria-hidden />
    </IconButton>
  );
}
