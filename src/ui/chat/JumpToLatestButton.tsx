import ArrowDown from 'lucide-react/icons/arrow-down';
import { tx } from '../../core/i18n/translate.ts';
import { mergeClassNames } from '../controls/classNames.ts';
import { IconButton } from '../controls/IconButton.tsx';
import { hapticSelection } from '../motion/haptics.ts';

interface JumpToLatestButtonProps {
  visible: boolean;
  unreadCount?: number;
  onClick: () => void;
  /** Places it vertically. */
  className?: string;
}

export function JumpToLatestButton({ visible, unreadCount = 0, onClick, className }: JumpToLatestButtonProps) {
  if (!visible) return null;
  const jump = () => {
    hapticSelection();
    onClick();
  };
  return (
    <IconButton
      label={tx('Вниз к новым сообщениям')}
      hint
      onClick={jump}
      className={mergeClassNames(
        'popover-layer absolute right-[max(0.75rem,calc(50%-22.5rem))] z-10 border border-border bg-raised text-text shadow-raised',
        className,
      )}
    >
      <ArrowDown size={20} aria-hidden />
      {unreadCount > 0 && (
        <span className="absolute -top-1.5 right-0 grid h-4.5 min-w-4.5 place-items-center rounded-full bg-accent px-1 font-bold text-caption text-on-accent">
          {unreadCount > 99 ? '99+' : unreadCount}
        </span>
      )}
    </IconButton>
  );
}
