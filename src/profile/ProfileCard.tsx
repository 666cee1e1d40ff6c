import type { ReactNode } from 'react';
import { CARD_TITLE_CLASS, SURFACE_CLASS } from '../ui/layout/surfaceClasses.ts';

interface ProfileCardProps {
  id?: string;
  title?: string;
  text?: string;
  /** Names a card without a title for screen readers. */
  label?: string;
  children: ReactNode;
}

/** One card of a section of the profile. */
export function ProfileCard({ id, title, text, label, children }: ProfileCardProps) {
  return (
    <section id={id} aria-label={label} className={`${SURFACE_CLASS} flex flex-col gap-3 p-4`}>
      {title && (
        <div>
          <h3 className={CARD_TITLE_CLASS}>{title}</h3>
          {text && <Hint>{text}</Hint>}
        </div>
      )}
      {children}
    </section>
  );
}

export function Hint({ children }: { children: ReactNode }) {
  return <p className="text-muted text-small wrap-anywhere">{children}</p>;
}

export const Divider = () => <hr className="-mx-4 border-border" />;
