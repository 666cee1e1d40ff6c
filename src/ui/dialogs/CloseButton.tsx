import X from 'lucide-react/icons/x';
import { tx } from '../../core/i18n/translate.ts';
import { mergeClassNames } from '../controls/classNames.ts';

interface CloseButtonProps {
  onClick: () => void;
  className?: string;
}

export function CloseButton({ onClick, className }: CloseButtonProps) {
  return (
    <button
      type="button"
      aria-label={tx('Закрыть')}
      onClick={onClick}
      className={mergeClassNames(
        'btn-press grid size-11 shrink-0 place-items-center rounded-full text-muted hover:bg-sunken',
        className,
      )}
    >
      <X size={20} aria-hidden />
    </button>
  );
}
