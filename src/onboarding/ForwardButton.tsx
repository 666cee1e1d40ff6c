/*
 * A Button that puts a right arrow after its children and passes every other prop through
 * unchanged.
 */
import ArrowRight from 'lucide-react/icons/arrow-right';
import type { ComponentProps } from 'react';
import { Button } from '../ui/controls/Button.tsx';

export function ForwardButton({ children, ...button }: ComponentProps<typeof Button>) {
  return (
    <Button {...button}>
      {children}
      <ArrowRight size={18} aria-hidden />
    </Button>
  );
}
