import type { ReactNode } from 'react';
import { mergeClassNames } from './classNames.ts';

interface FieldLabelProps {
  children: ReactNode;
  className?: string;
  /** The id of the field; without it the caption names nothing for a screen reader. */
  htmlFor?: string;
}

export function FieldLabel({ children, className, htmlFor }: FieldLabelProps) {
  const classes = mergeClassNames('mb-1 block font-medium text-muted text-small', className);
  if (!htmlFor) return <span className={classes}>{children}</span>;
  return (
    <label htmlFor={htmlFor} className={classes}>
      {children}
    </label>
  );
}
