import { tx } from '../../../core/i18n/translate.ts';
import { Button } from '../../../ui/controls/Button.tsx';

interface AcceptDeclineButtonsProps {
  busy: boolean;
  onAccept: () => void;
  onDecline: () => void;
}

export function AcceptDeclineButtons({ busy, onAccept, onDecline }: AcceptDeclineButtonsProps) {
  return (
    <div className="grid grid-cols-2 gap-2">
      <Button disabled={busy} onClick={onAccept}>
        {tx('Принять')}
      </Button>
      <Button variant="secondary" disabled={busy} onClick={onDecline}>
        {tx('Отказаться')}
      </Button>
    </div>
  );
}
