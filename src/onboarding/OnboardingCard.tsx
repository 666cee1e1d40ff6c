import type { ReactNode } from 'react';
import { CloseButton } from '../ui/dialogs/CloseButton.tsx';
import { DialogFrame } from '../ui/dialogs/DialogFrame.tsx';
import { Mascot } from './Mascot.tsx';

interface OnboardingCardProps {
  title: string;
  text: string;
  sticker?: string;
  /** Above the title, such as the pills of the slides. */
  top?: ReactNode;
  /** Without it the card can only be gone through. */
  onClose?: () => void;
  closeLabel?: string;
  /** On a phone it then stands at the bottom, near the thumb. */
  isLow?: boolean;
  children: ReactNode;
}

/** The card in which the wizard and the offer of the next tour speak. */
export function OnboardingCard({
  title,
  text,
  sticker,
  top,
  onClose,
  closeLabel,
  isLow,
  children,
}: OnboardingCardProps) {
  return (
    <DialogFrame
      open
      onClose={onClose}
      aria-label={title}
      layerClassName={`justify-center p-3.5 ${isLow ? 'items-end sm:items-center' : 'items-center'}`}
      className="tour-card-in max-h-full w-full max-w-88 gap-3 overflow-y-auto rounded-sheet border border-border bg-card bg-radial-[at_top] from-accent/14 to-45% to-transparent p-5 shadow-raised *:shrink-0"
    >
      <div aria-live="polite" className="mb-1 flex flex-col items-center gap-2 text-center">
        <Mascot id={sticker} size={82} />
        {top}
        <h2 className="text-balance font-bold text-heading leading-tight tracking-tight">{title}</h2>
        <p className="text-balance text-muted">{text}</p>
      </div>
      {children}
      {onClose && <CloseButton label={closeLabel} onClick={onClose} className="absolute top-1.5 right-1.5" />}
    </DialogFrame>
  );
}
