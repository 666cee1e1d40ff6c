/*
 * Draws the wide button that submits a sign-in form. While busy it shows a loader in place of its
 * words and cannot be pressed a second time.
 */
import type { ReactNode } from 'react';
import { Button } from '../../ui/controls/Button.tsx';
import { InlineLoader } from '../../ui/controls/Loader.tsx';

interface AuthSubmitButtonProps {
  busy: boolean;
  disabled?: boolean;
  children: ReactNode;
}

export function AuthSubmitButton({ busy, disabled = false, children }: AuthSubmitButtonProps) {
  return (
    <Button type="submit" disabled={disabled || busy} className="h-12 w-full text-body">
      {busy ? <InlineLoader size={18} /> : children}
    </Button>
  );
}
