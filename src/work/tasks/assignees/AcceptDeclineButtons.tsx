/*
 * Shows two equal buttons for accepting and declining, and leaves the work to the callbacks of its
 * parent.
 */
import { tx } from '../../../core/i18n/translate.ts';
import { Button } from '../../../ui/controls/Button.tsx';

interface AcceptDeclineButtonsProps {
  busy: boolean;
  onAccept: () => void;
  onDecline: () => void;
  acceptLabel?: string;
  declineLabel?: string;
}

export function AcceptDeclineButtons(props: AcceptDeclineButtonsProps) {
  // The default labels are translated on each render, not once at loading. busy blocks both
  // buttons, so that one answer cannot overtake the other.
  const { busy, onAccept, onDecline, acceptLabel = tx('Принять'), declineLabel = tx('Отказаться') } = props;
  return (
    <div className="grid grid-cols-2 gap-2">
      <Button disabled={busy} onClick={onAccept}>
        {acceptLabel}
      </Button>
      <Button variant="secondary" disabled={busy} onClick={onDecline}>
        {declineLabel}
      </Button>
    </div>
  );
}
