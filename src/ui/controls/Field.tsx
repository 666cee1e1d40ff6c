import { type ReactNode, useId } from 'react';
import { FieldLabel } from './FieldLabel.tsx';

interface FieldProps {
  label: string;
  /** Gives the control the id that ties it to its caption. */
  children: (id: string) => ReactNode;
}

/** A control under its caption. */
export function Field({ label, children }: FieldProps) {
  const id = useId();
  return (
    <div className="min-w-0">
      <FieldLabel htmlFor={id}>{label}</FieldLabel>
      {children(id)}
    </div>
  );
}
