/*
 * Previews one picked file before it is sent: a player for audio, a thumbnail for an image or a
 * video, and a name with a kind label for the rest. The thumbnail is also the button that calls
 * `onToggleTimer`. Previews read from an object URL that `useObjectUrl` makes and later revokes,
 * and one that fails to load gives way to the name.
 */
import FileText from 'lucide-react/icons/file-text';
import Flame from 'lucide-react/icons/flame';
import X from 'lucide-react/icons/x';
import { useEffect, useState } from 'react';
import { attachmentKindLabel } from '../../../core/files/kinds.ts';
import { tx } from '../../../core/i18n/translate.ts';
import { IconButton } from '../../../ui/controls/IconButton.tsx';
import { VoiceNotePlayer } from '../../../ui/voice/VoiceNotePlayer.tsx';
import { burnTimerLabel } from '../ephemeral/burnTimer.ts';

interface PendingAttachmentChipProps {
  file: File;
  disappearingSec: number;
  onToggleTimer: () => void;
  onRemove: () => void;
}

/** A file that waits in the composer. */
export function PendingAttachmentChip({ file, disappearingSec, onToggleTimer, onRemove }: PendingAttachmentChipProps) {
  // Set by an `error` event from an element inside the chip. Such events don't bubble from media
  // elements, so the wrapper has to listen in the capture phase.
  const [isUnreadable, setIsUnreadable] = useState(false);
  // `image/png` gives `image`, while `application/pdf` or an empty type gives undefined, just as
  // an unreadable file does.
  const kind = isUnreadable ? undefined : /^(audio|image|video)\//.exec(file.type)?.[1];
  // Null means that no address is made for a file without a preview. When a preview fails, the
  // change to null also revokes the address it had.
  const url = useObjectUrl(kind ? file : null);

  return (
    <div
      title={file.name}
      onErrorCapture={() => setIsUnreadable(true)}
      className="flex shrink-0 items-center rounded-[18px] bg-sunken"
    >
      {kind === 'audio' && <VoiceNotePlayer src={url} mine />}
      {(kind === 'image' || kind === 'video') && (
        <button
          type="button"
          title={tx('Сгорит после просмотра')}
          onClick={onToggleTimer}
          className="relative size-14 overflow-hidden rounded-[18px]"
        >
          {url && kind === 'image' && <img src={url} alt={file.name} className="size-full object-cover" />}
          {url && kind === 'video' && <video src={url} muted playsInline className="size-full object-cover" />}
          <span
            className={`absolute inset-x-0 bottom-0 flex h-4.5 items-center justify-center whitespace-nowrap text-[9px] ${disappearingSec ? 'bg-accent font-semibold text-on-accent' : 'bg-black/55 text-white'}`}
          >
            {burnTimerLabel(disappearingSec) || <Flame size={12} aria-hidden />}
          </span>
        </button>
      )}
      {!kind && (
        <div className="flex h-14 items-center gap-2 pl-3 text-small">
          <FileText size={20} aria-hidden className="text-accent-text" />
          <div>
            <p className="max-w-32 truncate font-medium">{file.name}</p>
            <p className="text-caption text-muted">{tx(attachmentKindLabel(file.type, file.name))}</p>
          </div>
        </div>
      )}
      <IconButton label={tx('Удалить')} onClick={onRemove}>
        <X size={16} aria-hidden />
      </IconButton>
    </div>
  );
}

function useObjectUrl(file: File | null): string {
  const [url, setUrl] = useState('');
  useEffect(() => {
    if (!file) return;
    const address = URL.createObjectURL(file);
    // Effects run after the render, so the first render has an empty address; this is why the
    // image and the video wait for `url`.
    setUrl(address);
    // An object URL holds on to the file's data until it is revoked, so each one is released when
    // the file changes or the chip goes away.
    return () => URL.revokeObjectURL(address);
  }, [file]);
  return url;
}
