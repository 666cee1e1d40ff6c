/*
 * Keeps one support ticket from the first keystroke to its number. Edits pass through change,
 * which gives the ticket a new id and clears the old outcome; send hands the ticket to
 * sendSupportTicket and stores either the number or the error. A failed send leaves the id alone,
 * so a retry of the same text carries the same id. After a success, send does nothing until
 * startAnother clears the number.
 */
import { useState } from 'react';
import { tx } from '../../core/i18n/translate.ts';
import { newUuid } from '../../core/records/ids.ts';
import { copyText } from '../../ui/controls/copyText.ts';
import { useReentryLock } from '../../ui/controls/useReentryLock.ts';
import { type SupportTicket, sendSupportTicket } from './sendSupportTicket.ts';
import { SUPPORT_TOPICS } from './supportTopics.ts';

const MOST_FILES = 6;
/**
 * 10,485,760 bytes, counted over all files together and before they are encoded for sending.
 */
const MOST_BYTES = 10 * 1024 * 1024;
const LONGEST_FILE_NAME = 150;

/** The form's texts and files, and what became of them. `error` is Russian. */
export function useSupportTicket(
  userId: string,
  start: Pick<SupportTicket, 'topic' | 'contact' | 'message' | 'workspaceId'>,
) {
  // The initializer is a function, so the id is made once at mounting and not on each render.
  const [ticket, setTicket] = useState<SupportTicket>(() => ({
    ...start,
    id: newUuid(),
    withDiagnostics: true,
    files: [],
  }));
  const [ticketId, setTicketId] = useState<string | null>(null);
  const [isSending, setIsSending] = useState(false);
  const [isCopied, setIsCopied] = useState(false);
  const [error, setError] = useState<string | null>(null);
  const lock = useReentryLock();

  const clearOutcome = () => {
    setError(null);
    setIsCopied(false);
  };
  /** Another text is another ticket. */
  const change = (patch: Partial<SupportTicket>) => {
    // Builds on the newest state, so two patches in a row don't overwrite each other. The id comes
    // last and wins over anything in the patch.
    setTicket((now) => ({ ...now, ...patch, id: newUuid() }));
    clearOutcome();
  };
  const isComplete = ticket.message.trim() !== '' && ticket.contact.trim() !== '';

  return {
    ticket,
    ticketId,
    isSending,
    isCopied,
    isComplete,
    error,
    change,
    attach(picked: File[]) {
      // The pick is taken whole or not at all: 5 files held and 2 picked make 7, so none of the 2
      // is added and the list stays as it was.
      const files = [...ticket.files, ...picked];
      if (canSend(files)) change({ files });
      else setError('Прикрепите до 6 непустых файлов общим объёмом до 10 МБ.');
    },
    async send() {
      // tryLock comes last, so that the earlier refusals return without holding a lock that nobody
      // would release.
      if (!isComplete || ticketId || !lock.tryLock()) return;
      setIsSending(true);
      clearOutcome();
      // Needs no try around it: sendSupportTicket turns its failures into an error value, so the
      // lines that end the sending and release the lock are reached.
      const answer = await sendSupportTicket(ticket, userId);
      if ('error' in answer) setError(answer.error);
      else setTicketId(answer.ticketId);
      setIsSending(false);
      lock.unlock();
    },
    // Topic, contact, workspace and the diagnostics choice carry over; only the message and the
    // files are emptied. The new id comes from change.
    startAnother() {
      setTicketId(null);
      change({ message: '', files: [] });
    },
    async copy() {
      setError(null);
      try {
        // Before sending this copies the whole letter, afterwards just the number.
        await copyText(ticketId ?? letterOf(ticket));
        setIsCopied(true);
      } catch {
        setError('Не удалось скопировать. Выделите текст обращения и скопируйте его вручную.');
      }
    },
  };
}

/**
 * Both limits are inclusive: exactly 6 files or exactly 10 MB pass. Three files of 4 MB each make
 * 12,582,912 bytes and fail. One empty file or one name over 150 characters refuses the whole
 * list.
 */
function canSend(files: File[]): boolean {
  const bytes = files.reduce((sum, { size }) => sum + size, 0);
  const isEachSound = files.every(({ size, name }) => size > 0 && name.length <= LONGEST_FILE_NAME);
  return files.length <= MOST_FILES && bytes <= MOST_BYTES && isEachSound;
}

/** The letter for people who would rather send it themselves. */
function letterOf({ topic, message, contact }: SupportTicket): string {
  // The lookup finds an entry because the type of topic is derived from this same list.
  const { label } = SUPPORT_TOPICS.find(({ value }) => value === topic)!;
  return [tx(label), message, `${tx('Контакт для ответа')}: ${contact}`].join('\n\n');
}
