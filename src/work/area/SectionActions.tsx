import Minus from 'lucide-react/icons/minus';
import Plus from 'lucide-react/icons/plus';
import { Button } from '../../ui/controls/Button.tsx';
import { FloatingActions, FloatingButton } from '../../ui/layout/FloatingButton.tsx';
import type { ChromeAction } from '../../ui/layout/tabChrome.ts';

interface SectionActionsProps {
  primary?: ChromeAction | null;
  secondary?: ChromeAction;
  /** Over the list's lower right corner; otherwise labelled buttons in the toolbar. */
  floating: boolean;
}

/** A section's main action, and its opposite where it has one. */
export function SectionActions({ primary, secondary, floating }: SectionActionsProps) {
  if (!primary && !secondary) return null;
  if (floating) {
    return (
      <FloatingActions>
        {secondary && <FloatingButton {...secondary} named variant="secondary" icon={<Minus aria-hidden />} />}
        {primary && <FloatingButton {...primary} named={Boolean(secondary)} icon={<Plus aria-hidden />} />}
      </FloatingActions>
    );
  }
  return (
    <div className="mr-2.5 ml-2 flex gap-2 not-last:mr-2">
      {primary && <ToolbarButton action={primary} icon={Plus} variant="primary" />}
      {secondary && <ToolbarButton action={secondary} icon={Minus} variant="secondary" />}
    </div>
  );
}

interface ToolbarButtonProps {
  action: ChromeAction;
  icon: typeof Plus;
  variant: 'primary' | 'secondary';
}

function ToolbarButton({ action: { label, tour, ...action }, icon: Icon, variant }: ToolbarButtonProps) {
  return (
    <Button {...action} size="sm" variant={variant} title={label} data-tour={tour}>
      <Icon size={16} aria-hidden />
      {label}
    </Button>
  );
}
