/*
 * Puts the support ticket into a sheet dialog and switches between its two faces. useSupportTicket
 * holds the state; this component seeds it, derives what is allowed at the moment and shares the
 * result between body and footer. While ticketId is null the body is the form and the main button
 * sends; once a number arrives, the body confirms it and the button closes the sheet. Asking for
 * another ticket clears the number and brings the form back.
 */
import Check from 'lucide-react/icons/check';
import Copy from 'lucide-react/icons/copy';
import { SUPPORT_ADDRESS } from '../../core/appIdentity.ts';
import { useLanguage } from '../../core/i18n/useLanguage.ts';
import { Button } from '../../ui/controls/Button.tsx';
import { ErrorLine } from '../../ui/controls/ErrorLine.tsx';
import { InlineLoader } from '../../ui/controls/Loader.tsx';
import { SheetDialog } from '../../ui/dialogs/SheetDialog.tsx';
import { SupportFields } from './SupportFields.tsx';
import type { SupportTopic } from './supportTopics.ts';
import { TicketSent } from './TicketSent.tsx';
import { useSupportTicket } from './useSupportTicket.ts';

interface SupportTicketFormProps {
  open: boolean;
  onClose: () => void;
  user: { id: string; email?: string; phone?: string };
  initialTopic?: SupportTopic;
  initialMessage?: string;
  workspaceId: string | null;
}

/** A letter to the makers of Duroz, and the number under which they keep it. */
export function SupportTicketForm(props: SupportTicketFormProps) {
  const { open, onClose, user, initialTopic = 'bug', initialMessage = '', workspaceId } = props;
  const { tx } = useLanguage();
  // These values only seed the ticket on the first render. Later changes of the props don't reach
  // it while this component stays mounted. An empty email falls through to the phone, and with
  // neither the contact starts empty, which keeps isComplete false until it is filled in.
  const support = useSupportTicket(user.id, {
    topic: initialTopic,
    contact: user.email || user.phone || '',
    message: initialMessage,
    workspaceId,
  });
  const { ticket, ticketId, isSending, isCopied, isComplete, error } = support;
  // Serves both the button and the dialog's own submit, so the two ways of sending open and close
  // together.
  const canSend = !ticketId && !isSending && isComplete;
  // The dialog can't be dismissed in the middle of a request, so the person gets to see the number
  // or the error it ends with.
  const close = () => {
    if (!isSending) onClose();
  };

  // The copy button stays usable after sending, because a success leaves ticket.message in place;
  // support.copy then takes the number instead of the letter.
  const footer = (
    <div className="flex flex-col gap-2">
      <ErrorLine text={error ? tx(error) : ''} />
      <div className="flex gap-2">
        <Button
          variant="secondary"
          aria-label={tx(ticketId ? 'Скопировать номер обращения' : 'Скопировать обращение')}
          disabled={isSending || ticket.message.trim() === ''}
          onClick={support.copy}
          className="size-12 shrink-0 px-0"
        >
          {isCopied ? <Check size={20} aria-hidden /> : <Copy size={20} aria-hidden />}
        </Button>
        {ticketId ? (
          <Button onClick={onClose} className="h-12 flex-1">
            {tx('Готово')}
          </Button>
        ) : (
          <Button onClick={support.send} disabled={!canSend} className="h-12 flex-1">
            {isSending && <InlineLoader size={18} />}
            {tx(isSending ? 'Отправка...' : 'Отправить обращение')}
          </Button>
        )}
      </div>
      <p role="status" className="text-center text-muted text-small">
        {tx(statusLine(isCopied, ticketId !== null))}
      </p>
    </div>
  );

  return (
    <SheetDialog
      open={open}
      onClose={close}
      title={tx('Поддержка Doroz')}
      footer={footer}
      onSubmit={support.send}
      canSubmit={canSend}
    >
      {ticketId ? (
        <TicketSent ticketId={ticketId} contact={ticket.contact.trim()} onAnother={support.startAnother} />
      ) : (
        <SupportFields support={support} mailbox={SUPPORT_ADDRESS} />
      )}
    </SheetDialog>
  );
}

/**
 * The order matters: a fresh copy is confirmed even when the ticket has been sent. Texts are
 * returned untranslated, and the caller passes them through tx.
 */
function statusLine(isCopied: boolean, isSent: boolean): string {
  if (isCopied) return 'Скопировано';
  if (isSent) return 'Сохраните номер обращения, чтобы вернуться к вопросу.';
  return 'Отправим обращение в поддержку прямо из приложения.';
}
