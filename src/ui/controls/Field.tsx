import { type ReactNode, useId } from 'react';
import { tx } from '../../core/i18n/translate.ts';
import { FieldLabel } from './FieldLabel.tsx';

interface FieldProps {
  /** Russian; shown in the user's language. */
  label: string;
  /** Gives the control the id that ties it to its caption. */
  children: (id: string) => ReactNode;
}

/** A control under its caption. */
export function Field({ label, children }: FieldProps) {
  const id = useId();
  return (
    <div className="min-w-0">
      <FieldLabel htmlFor={id}>{tx(label)}</FieldLabel>
      {children(id)}
    </div>
  );
}
