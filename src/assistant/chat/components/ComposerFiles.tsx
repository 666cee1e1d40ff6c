/*
 * Draws the row of files waiting in the composer, each as a voice player, a small picture or a
 * labelled tile, with a button to take it out. The list belongs to the parent: removal hands back
 * a new array and leaves the given one untouched.
 */
import FileText from 'lucide-react/icons/file-text';
import X from 'lucide-react/icons/x';
import { attachmentKindLabel } from '../../../core/files/kinds.ts';
import { useLanguage } from '../../../core/i18n/useLanguage.ts';
import { VoiceNotePlayer } from '../../../ui/voice/VoiceNotePlayer.tsx';
import type { RequestAttachment } from '../../engine/orchestrator/requestTypes.ts';
import { useShownUrl } from './useShownUrl.ts';

interface ComposerFilesProps {
  files: readonly RequestAttachment[];
  /** Gets the files that are left. */
  onChange: (files: RequestAttachment[]) => void;
}

/** The files that go with the next message. */
export function ComposerFiles({ files, onChange }: ComposerFilesProps) {
  // An empty list renders nothing, so its padding does not take up room in the composer.
  if (files.length === 0) return null;
  return (
    <ul className="flex gap-3 overflow-x-auto px-2.5 pt-2.5 pb-1">
      {files.map((file) => (
        <ComposerFileChip
          key={file.url}
          attachment={file}
          onRemove={() => onChange(files.filter(({ url }) => url !== file.url))}
        />
      ))}
    </ul>
  );
}

/**
 * The url identifies a file, both as the React key and for removal. Two entries with the same url
 * would therefore leave together.
 */
function ComposerFileChip({ attachment, onRemove }: { attachment: RequestAttachment; onRemove: () => void }) {
  const { tx } = useLanguage();
  const { name, type } = attachment;
  // Inline data is preferred to the stored address. The hook may have no address to give yet, and
  // the markup below allows for that.
  const url = useShownUrl(attachment.dataUrl ?? attachment.url);
  // Audio is tested first and gets its player even without an address. An image needs both its
  // type and an address, and until it has one it appears as the tile with an icon and the name of
  // its kind.
  return (
    <li className="relative shrink-0" title={name}>
      {type.startsWith('audio/') ? (
        <VoiceNotePlayer src={url} mine />
      ) : type.startsWith('image/') && url ? (
        <img src={url} alt={name} className="size-14 rounded-control object-cover" />
      ) : (
        <span className="flex size-14 flex-col items-center justify-center gap-0.5 overflow-hidden rounded-control bg-sunken text-caption text-muted">
          <FileText size={20} aria-hidden />
          {tx(attachmentKindLabel(type, name))}
        </span>
      )}
      <button
        type="button"
        aria-label={tx('Удалить файл {name}', { name })}
        onClick={onRemove}
        className="absolute -top-2 -right-2 grid size-6 place-items-center rounded-full bg-text text-card before:absolute before:-inset-2.5"
      >
        <X size={14} aria-hidden />
      </button>
    </li>
  );
}
