import type { ReactNode } from 'react';

/** Somebody else has deleted what the open card shows. Its text stays, so that it can be copied. */
export function DeletedCardNotice({ children }: { children: ReactNode }) {
  return (
    <p role="alert" className="rounded-control bg-warning/12 px-3.5 py-3 text-small text-warning">
      {children}
    </p>
  );
}
