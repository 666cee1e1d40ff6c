/*
 * Confirms a sent ticket: it repeats the contact the answer will go to and shows the number for
 * keeping.
 */
import CircleCheck from 'lucide-react/icons/circle-check';
import { useLanguage } from '../../core/i18n/useLanguage.ts';
import { Button } from '../../ui/controls/Button.tsx';

interface TicketSentProps {
  /**
   * Styled with select-all, so that one click marks the whole number for copying by hand.
   */
  ticketId: string;
  contact: string;
  /**
   * Leads to startAnother in the hook, which drops the number and thereby replaces this view with
   * the form.
   */
  onAnother: () => void;
}

export function TicketSent({ ticketId, contact, onAnother }: TicketSentProps) {
  const { tx } = useLanguage();
  return (
    <div className="flex flex-col items-center gap-3 py-4 text-center">
      <CircleCheck size={48} aria-hidden className="text-success" />
      <h3 className="font-semibold text-heading">{tx('Обращение отправлено')}</h3>
      <p className="text-muted">
        {tx('Ответим по указанному контакту:')} <span className="wrap-anywhere text-text">{contact}</span>
      </p>
      <p className="select-all rounded-control bg-sunken px-5 py-3 font-mono text-title">{ticketId}</p>
      <Button variant="secondary" onClick={onAnother}>
        {tx('Новое обращение')}
      </Button>
    </div>
  );
}
