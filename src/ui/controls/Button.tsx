/*
 * Draws the app's text button from two lookup tables, one for colour and one for size, with the
 * caller's classes listed last. Props that are not picked out by name go straight to the native
 * element, the ref and the aria attributes included. A press also records its position on the
 * element itself as CSS variables, without a React render.
 */
import type { MouseEventHandler, PointerEvent, ReactNode, Ref } from 'react';
import { mergeClassNames } from './classNames.ts';

const VARIANTS = {
  primary: 'bg-accent text-on-accent',
  secondary: 'border border-border bg-card text-text',
  ghost: 'text-muted hover:bg-sunken',
  danger: 'bg-danger text-card',
  /** «Удалить» beside a card's one filled button. */
  dangerText: 'text-danger hover:bg-danger/10',
};
const SIZES = {
  /** Drawn 36 pixels high; the finger's target around it is 44. */
  sm: 'min-h-9 gap-1.5 px-3.5 text-small before:absolute before:inset-x-0 before:top-1/2 before:h-11 before:-translate-y-1/2',
  md: 'px-4 text-body',
};

interface ButtonProps {
  children: ReactNode;
  onClick?: MouseEventHandler<HTMLButtonElement>;
  variant?: keyof typeof VARIANTS;
  size?: keyof typeof SIZES;
  disabled?: boolean;
  className?: string;
  title?: string;
  'data-tour'?: string;
  /**
   * Falls back to 'button', because a native button inside a form would otherwise submit it.
   */
  type?: 'button' | 'submit';
  form?: string;
  'aria-label'?: string;
  'aria-expanded'?: boolean;
  'aria-pressed'?: boolean;
  ref?: Ref<HTMLButtonElement>;
}

export function Button({
  children,
  variant = 'primary',
  size = 'md',
  className,
  type = 'button',
  ...rest
}: ButtonProps) {
  return (
    <button
      type={type}
      onPointerDown={startRipple}
      className={mergeClassNames(
        'btn-press ripple inline-flex min-h-11 items-center justify-center gap-2 whitespace-nowrap rounded-control font-semibold max-[20rem]:whitespace-normal max-[20rem]:leading-tight',
        'disabled:pointer-events-none disabled:opacity-40',
        VARIANTS[variant],
        SIZES[size],
        className,
      )}
      {...rest}
    >
      {children}
    </button>
  );
}

/** Tells the stylesheet where the finger came down. */
function startRipple(event: PointerEvent<HTMLElement>): void {
  // currentTarget is the button even when the press lands on an icon inside it, so both offsets
  // count from the button's own corner: clientX 130 on a box whose left is 100 gives 30px.
  const element = event.currentTarget;
  const box = element.getBoundingClientRect();
  element.style.setProperty('--press-x', `${event.clientX - box.left}px`);
  element.style.setProperty('--press-y', `${event.clientY - box.top}px`);
}
