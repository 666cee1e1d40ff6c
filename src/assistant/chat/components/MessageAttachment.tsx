/*
 * Shows one file of a message as a voice player, a photo or a button with the file's name. The
 * type decides the form, and a photo that cannot be loaded turns into the file button. Photos and
 * files open a viewer, which is mounted only while it is open.
 */
import FileText from 'lucide-react/icons/file-text';
import { type ReactNode, useState } from 'react';
import type { FileAttachment } from '../../../core/files/fileAttachment.ts';
import { formatFileSize } from '../../../core/files/fileSize.ts';
import { attachmentKindLabel } from '../../../core/files/kinds.ts';
import { useLanguage } from '../../../core/i18n/useLanguage.ts';
import { LooseStamp } from '../../../messaging/thread/bubble/LooseStamp.tsx';
import { ChatPhoto } from '../../../ui/chat/ChatPhoto.tsx';
import { FileViewer } from '../../../ui/media/FileViewer.tsx';
import { PhotoLightbox } from '../../../ui/media/PhotoLightbox.tsx';
import { VoiceNotePlayer } from '../../../ui/voice/VoiceNotePlayer.tsx';
import { holdsTable } from '../pipeline/reportSheetState.ts';
import { SheetPreview } from './SheetPreview.tsx';
import { useShownUrl } from './useShownUrl.ts';

interface MessageAttachmentProps {
  attachment: FileAttachment;
  mine?: boolean;
  /** A photo that stands among others. */
  inAlbum?: boolean;
  /** The message's time. */
  stamp?: ReactNode;
}

/**
 * The hooks must stay above the first return. The form can change between renders, for instance
 * when a photo breaks, and React needs the same hooks in the same order each time.
 */
export function MessageAttachment({ attachment, mine = false, inAlbum, stamp }: MessageAttachmentProps) {
  const { tx } = useLanguage();
  // A missing type becomes an empty string, so the prefix tests below work and the file takes the
  // plain button.
  const { name, type = '', size, text } = attachment;
  // While there is no address, the photo and the button are disabled, and the photo shows a
  // loading text.
  const url = useShownUrl(attachment.url);
  // Set when the picture fails to load and not reset here, so this instance keeps the file button
  // from then on.
  const [isBroken, setIsBroken] = useState(false);
  const [isOpen, setIsOpen] = useState(false);
  // The file button takes this whole object, while the photo uses just its click handler. The
  // const assertion keeps 'button' a literal type, which the button's type attribute demands.
  const opener = { type: 'button', disabled: !url, onClick: () => setIsOpen(true) } as const;
  const close = () => setIsOpen(false);

  if (type.startsWith('audio/')) return <VoiceNotePlayer src={url} mine={mine} stamp={stamp} />;
  if (type.startsWith('image/') && !isBroken) {
    return (
      <>
        <ChatPhoto
          url={url}
          inAlbum={inAlbum}
          disabled={!url}
          onClick={opener.onClick}
          onError={() => setIsBroken(true)}
        >
          {!url && tx('Загрузка…')}
          <LooseStamp className="absolute right-1.5 bottom-1.5">{stamp}</LooseStamp>
        </ChatPhoto>
        {isOpen && <PhotoLightbox src={url} alt={tx('Фото')} onClose={close} />}
      </>
    );
  }
  // The size is shown only with an address, an unbroken file and a size above zero. With a size of
  // 0 or none, the text says that the file is attached.
  const detail = url && !isBroken && size ? formatFileSize(size) : tx('Файл прикреплён');
  return (
    <>
      {text && holdsTable(text) && <SheetPreview html={text} name={name} />}
      <button
        {...opener}
        className={`btn-press flex min-w-60 max-w-full items-center gap-3 text-left ${mine ? 'chat-bubble-mine' : 'chat-bubble-theirs'}`}
      >
        <span className="grid size-9 shrink-0 place-items-center rounded-[10px] bg-accent/12 text-accent-text">
          <FileText size={20} aria-hidden />
        </span>
        <span className="min-w-0 flex-1">
          <span className="block truncate font-semibold text-body">{name}</span>
          <span className="flex items-end gap-3 text-muted text-small">
            {tx(attachmentKindLabel(type, name))} · {detail}
            {stamp}
          </span>
        </span>
      </button>
      {isOpen && <FileViewer attachment={attachment} src={url} onClose={close} />}
    </>
  );
}
