/*
 * The form for the first message to the owner of a code. Code and text belong to the parent, which
 * gets each edit through onMessage; sending goes through useFirstMessage, whose busy flag blocks
 * the button and shows the loader in it.
 */
import ChevronLeft from 'lucide-react/icons/chevron-left';
import type { SubmitEvent } from 'react';
import { tx } from '../../../core/i18n/translate.ts';
import { Button } from '../../../ui/controls/Button.tsx';
import { InlineLoader } from '../../../ui/controls/Loader.tsx';
import { TextArea } from '../../../ui/controls/TextArea.tsx';
import { canSendInvite } from '../../data/inviteCode.ts';
import { useFirstMessage } from './useFirstMessage.ts';

/**
 * Counted on the text as typed, before submit trims it.
 */
const FIRST_MESSAGE_MAX = 2000;

interface FirstMessageStepProps {
  code: string;
  message: string;
  onMessage: (message: string) => void;
  onBack: () => void;
  /**
   * Runs once the message is sent, before the new chat opens; in the dialog it closes the sheet.
   */
  onSent: () => void;
}

export function FirstMessageStep({ code, message, onMessage, onBack, onSent }: FirstMessageStepProps) {
  const { isSending, sendFirstMessage } = useFirstMessage(onSent);
  const submit = (event: SubmitEvent) => {
    // Otherwise the browser would submit the form itself and reload the page.
    event.preventDefault();
    // Trimming here also serves retries: the hook compares texts to decide whether to keep the
    // message id, so "Hi" and "Hi " count as the same message.
    void sendFirstMessage(code, message.trim());
  };
  return (
    <form onSubmit={submit} className="flex flex-col gap-3">
      <div className="flex items-center justify-between">
        <Button variant="ghost" size="sm" onClick={onBack} className="-ml-3 gap-1">
          <ChevronLeft size={18} aria-hidden />
          {tx('Назад')}
        </Button>
        <span className="font-mono font-semibold text-title tracking-wider">{code}</span>
      </div>
      <TextArea
        autoFocus
        value={message}
        onChange={onMessage}
        maxLength={FIRST_MESSAGE_MAX}
        aria-label={tx('Первое сообщение')}
        placeholder={tx('Поздоровайтесь и расскажите, о чём хотите поговорить')}
      />
      <Button type="submit" disabled={isSending || !canSendInvite(code, message)}>
        {isSending && <InlineLoader size={18} />}
        {tx('Отправить приглашение')}
      </Button>
    </form>
  );
}
