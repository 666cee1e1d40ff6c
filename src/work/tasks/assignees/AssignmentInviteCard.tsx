/*
 * Presents an assignment that waits for an answer: what kind it is, its title and description, the
 * details prepared by the parent, and a hint above the two buttons. It keeps no state of its own
 * and passes busy and both callbacks straight on to AcceptDeclineButtons.
 */
import type { ReactNode } from 'react';
import { tx } from '../../../core/i18n/translate.ts';
import { DescriptionText } from '../../../ui/text/DescriptionText.tsx';
import { AssignmentCueNote } from '../AssignmentCueNote.tsx';
import { AcceptDeclineButtons } from './AcceptDeclineButtons.tsx';

interface AssignmentInviteCardProps {
  kindLabel: string;
  title: string;
  description: string;
  /** Place, materials, due date. */
  meta: ReactNode;
  busy: boolean;
  onAccept: () => void;
  onDecline: () => void;
}

/** Stands in place of the card until the person has answered. */
export function AssignmentInviteCard(props: AssignmentInviteCardProps) {
  // The title and description are shown as given, while kindLabel is set into a translated
  // sentence, so it has to arrive in the reader's language already.
  const { kindLabel, title, description, meta, busy, onAccept, onDecline } = props;
  return (
    <div className="flex flex-col gap-4">
      <div>
        <p className="font-semibold text-accent-text text-caption uppercase tracking-wide">
          {tx('Вас назначили · {kind}', { kind: kindLabel })}
        </p>
        <h3 className="mt-1 font-bold text-heading tracking-tight wrap-anywhere">{title}</h3>
      </div>
      <DescriptionText value={description} className="rounded-card border border-border bg-card p-3.5" />
      {meta}
      <AssignmentCueNote cue={{ tone: 'action', text: tx('Примите, чтобы писать решение и говорить с Dudedu') }} />
      <AcceptDeclineButtons busy={busy} onAccept={onAccept} onDecline={onDecline} />
    </div>
  );
}
