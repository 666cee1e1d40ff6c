import FileText from 'lucide-react/icons/file-text';
import { useState } from 'react';
import type { FileAttachment } from '../../../core/files/fileAttachment.ts';
import { attachmentKindLabel } from '../../../core/files/kinds.ts';
import { useSignedAttachmentUrl } from '../../../core/files/useSignedAttachmentUrl.ts';
import { tx } from '../../../core/i18n/translate.ts';
import { FileViewer } from '../../../ui/media/FileViewer.tsx';
import { PhotoLightbox } from '../../../ui/media/PhotoLightbox.tsx';

/** One file of a comment: a photo as a small picture, anything else by its kind. A press opens it. */
export function CommentFileChip({ attachment }: { attachment: FileAttachment }) {
  const url = useSignedAttachmentUrl(attachment.url);
  const [isOpen, setIsOpen] = useState(false);
  const [brokenAddress, setBrokenAddress] = useState<string>();
  // Until the signed address arrives there is only the bare path.
  const src = /^(https?|blob|data):/.test(url) ? url : '';
  // A photo on a foreign server never loads by itself.
  const isPhoto = (attachment.type ?? '').startsWith('image/') && brokenAddress !== src;
  const kind = tx(attachmentKindLabel(attachment.type, attachment.name));
  const close = () => setIsOpen(false);

  return (
    <>
      <button
        type="button"
        disabled={!src}
        aria-label={`${kind} ${attachment.name}`}
        title={attachment.name}
        onClick={() => setIsOpen(true)}
        className={
          isPhoto
            ? 'size-16 overflow-hidden rounded-control border border-border bg-sunken'
            : 'inline-flex min-h-11 items-center gap-2 rounded-control border border-border bg-card px-3 font-medium text-small'
        }
      >
        {isPhoto ? (
          src && <img src={src} alt="" onError={() => setBrokenAddress(src)} className="size-full object-cover" />
        ) : (
          <>
            <FileText size={18} aria-hidden className="text-muted" />
            {kind}
          </>
        )}
      </button>
      {isOpen && isPhoto && <PhotoLightbox src={src} alt={attachment.name} onClose={close} />}
      {isOpen && !isPhoto && <FileViewer attachment={attachment} src={src} onClose={close} />}
    </>
  );
}
