/*
 * Frames arbitrary content in a titled section with an introductory hint above it, using the
 * shared surface and title styles.
 */
import type { ReactNode } from 'react';
import { CARD_TITLE_CLASS, SURFACE_CLASS } from '../../ui/layout/surfaceClasses.ts';
import { Hint } from './ExchangeText.tsx';

interface IntroCardProps {
  /**
   * Becomes the id of the section element, so a page can link to the card.
   */
  id?: string;
  title: string;
  text: string;
  children: ReactNode;
}

export function IntroCard({ id, title, text, children }: IntroCardProps) {
  return (
    <section id={id} className={`${SURFACE_CLASS} p-4`}>
      <h3 className={CARD_TITLE_CLASS}>{title}</h3>
      <Hint>{text}</Hint>
      <div className="mt-3">{children}</div>
    </section>
  );
}
