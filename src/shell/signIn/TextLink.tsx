import type { ReactNode } from 'react';
import { mergeClassNames } from '../../ui/controls/classNames.ts';

interface TextLinkProps {
  onClick: () => void;
  children: ReactNode;
  disabled?: boolean;
  className?: string;
}

/** A button that reads like a link. It takes the height of a line; the finger's target around it is 44 pixels. */
export function TextLink({ className, ...rest }: TextLinkProps) {
  return (
    <button
      type="button"
      className={mergeClassNames(
        "relative rounded-[6px] font-semibold text-accent-text text-small before:absolute before:-inset-x-2 before:-inset-y-3 before:content-[''] disabled:opacity-40",
        className,
      )}
      {...rest}
    />
  );
}
