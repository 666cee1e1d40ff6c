/*
 * Shows the button that picks attachments and the list of those already attached. It keeps no
 * files itself: picked ones go up through onAttach, which may refuse them, and the list changes
 * only when the parent passes a new files array.
 */
import Paperclip from 'lucide-react/icons/paperclip';
import X from 'lucide-react/icons/x';
import { useLanguage } from '../../core/i18n/useLanguage.ts';
import { Button } from '../../ui/controls/Button.tsx';
import { IconButton } from '../../ui/controls/IconButton.tsx';
import { FilePicker } from '../../ui/files/FilePicker.tsx';

interface SupportFilesProps {
  files: File[];
  disabled: boolean;
  /**
   * Gets only the newly picked files, not the joined list; the hook's attach joins them to the old
   * ones and checks the sum.
   */
  onAttach: (picked: File[]) => void;
  /**
   * Takes the index in files, not a name, because two entries may be the same file.
   */
  onRemove: (place: number) => void;
}

export function SupportFiles({ files, disabled, onAttach, onRemove }: SupportFilesProps) {
  const { tx } = useLanguage();
  // Sizes are rounded up to whole kilobytes: 1,500 bytes give ceil(1.46) = 2, and the lower bound
  // of 1 keeps a zero from showing.
  return (
    <div className="flex flex-col gap-2">
      <FilePicker multiple label={tx('Вложения обращения')} onFiles={onAttach}>
        {(open) => (
          <Button variant="secondary" disabled={disabled} onClick={open} className="self-start">
            <Paperclip size={18} aria-hidden />
            {tx('Прикрепить файлы')}
          </Button>
        )}
      </FilePicker>
      <p className="text-muted text-small">{tx('До 6 файлов, всего до 10 МБ')}</p>
      <ul>
        {files.map((file, place) => (
          // biome-ignore lint/suspicious/noArrayIndexKey: the same file may be attached twice.
          <li key={place} className="flex items-center gap-2">
            <span className="min-w-0 flex-1 truncate">{file.name}</span>
            <span className="shrink-0 text-muted text-small">
              {tx('{n} КБ', { n: Math.max(1, Math.ceil(file.size / 1024)) })}
            </span>
            <IconButton
              label={tx('Удалить файл {name}', { name: file.name })}
              disabled={disabled}
              onClick={() => onRemove(place)}
              className="-mr-3"
            >
              <X size={18} aria-hidden />
            </IconButton>
          </li>
        ))}
      </ul>
    </div>
  );
}
