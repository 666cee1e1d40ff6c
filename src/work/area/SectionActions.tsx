import Minus from 'lucide-react/icons/minus';
import Plus from 'lucide-react/icons/plus';
import { Button } from '../../ui/controls/Button.tsx';
import { FloatingActions, FloatingButton } from '../../ui/layout/FloatingButton.tsx';
import type { ChromeAction } from '../../ui/layout/tabChrome.ts';

interface SectionActionsProps {
  primary?: ChromeAction | null;
  secondary?: ChromeAction;
}

/** A section's main action, and its opposite where it has one, in the toolbar of a wide window. */
export function ToolbarActions({ primary, secondary }: SectionActionsProps) {
  if (!primary && !secondary) return null;
  return (
    <div className="mr-2.5 ml-2 flex gap-2 not-last:mr-2">
      {primary && <ActionButton action={primary} icon={Plus} size="sm" />}
      {secondary && <ActionButton action={secondary} icon={Minus} variant="secondary" size="sm" />}
    </div>
  );
}

/**
 * The same on a phone. One button floats over the list's lower right corner; two would cover the amounts of its rows, so
 * they stand below it.
 */
export function ThumbActions({ primary, secondary }: SectionActionsProps) {
  if (!primary) return null;
  if (!secondary) {
    return (
      <FloatingActions>
        <FloatingButton {...primary} icon={<Plus aria-hidden />} />
      </FloatingActions>
    );
  }
  return (
    <div data-bar className="work-column flex shrink-0 gap-2 border-border border-t py-2 *:flex-1">
      <ActionButton action={secondary} icon={Minus} variant="secondary" />
      <ActionButton action={primary} icon={Plus} />
    </div>
  );
}

interface ActionButtonProps {
  action: ChromeAction;
  icon: typeof Plus;
  variant?: 'primary' | 'secondary';
  size?: 'sm' | 'md';
}

function ActionButton({ action: { label, tour, ...action }, icon: Icon, ...look }: ActionButtonProps) {
  return (
    <Button {...action} {...look} title={label} data-tour={tour}>
      <Icon size={look.size === 'sm' ? 16 : 20} aria-hidden />
      {label}
    </Button>
  );
}
