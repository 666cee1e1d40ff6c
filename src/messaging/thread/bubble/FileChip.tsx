/*
 * Draws an attachment as a button with its name, kind and size, and saves the file when the button
 * is pressed. The press goes through `useAction`, which takes the failure text and gives back the
 * busy flag that swaps the file icon for a loader. The downloaded blob is then handed to
 * `downloadBlob`.
 */
import FileText from 'lucide-react/icons/file-text';
import type { ReactNode } from 'react';
import { peekConversationKey } from '../../../core/chatKeys/resolveKey.ts';
import { downloadBlob } from '../../../core/files/downloadBlob.ts';
import { formatFileSize } from '../../../core/files/fileSize.ts';
import { attachmentKindLabel } from '../../../core/files/kinds.ts';
import { tx } from '../../../core/i18n/translate.ts';
import { InlineLoader } from '../../../ui/controls/Loader.tsx';
import { useAction } from '../../../ui/controls/useAction.ts';
import { downloadChatAttachment } from '../../data/attachments.ts';
import type { ChatAttachment } from '../../data/messageTypes.ts';
import { useThread } from '../threadContext.ts';

/** A file that is neither played nor shown; it is fetched only when it is tapped. */
export function FileChip({ attachment, mine, stamp }: { attachment: ChatAttachment; mine: boolean; stamp: ReactNode }) {
  const { conversationId } = useThread().thread;
  const { run, isBusy } = useAction();
  // The name may be empty: the label then falls back to a general word for a file, and the kind is
  // worked out from the type and that empty name.
  const { name, type, size } = attachment;

  const save = async () => {
    // The key is looked up at the press and not at render, so one that came in after the chip was
    // drawn is still used. The saved name is taken from the result of the download.
    const file = await downloadChatAttachment(peekConversationKey(conversationId), attachment);
    downloadBlob(file.blob, file.name);
  };

  return (
    <button
      type="button"
      title={name}
      onClick={() => run(tx('Не удалось скачать файл'), save)}
      className={`${mine ? 'chat-bubble-mine' : 'chat-bubble-theirs'} flex max-w-full items-center gap-2.5 text-left shadow-card`}
    >
      <span className="grid size-9 shrink-0 place-items-center rounded-[10px] bg-accent/12 text-accent-text">
        {isBusy ? <InlineLoader size={18} /> : <FileText size={18} aria-hidden />}
      </span>
      <span className="min-w-0">
        <span className="block truncate font-semibold text-body">{name || tx('Файл')}</span>
        <span className="flex items-end justify-between gap-3 whitespace-nowrap text-muted text-small">
          {`${tx(attachmentKindLabel(type, name))} · ${formatFileSize(size)}`}
          {stamp}
        </span>
      </span>
    </button>
  );
}
