/*
 * Takes a photo, a file or a recording and passes it through a queue of pending files to `onFile`.
 * While the upload runs, a status line replaces the pickers and the dialog can't be closed.
 * Afterwards the pickers return, together with whatever the queue still holds, so a failed file
 * can be sent again without choosing it anew.
 */
import Camera from 'lucide-react/icons/camera';
import Paperclip from 'lucide-react/icons/paperclip';
import { tx } from '../../../core/i18n/translate.ts';
import { Button } from '../../../ui/controls/Button.tsx';
import { InlineLoader } from '../../../ui/controls/Loader.tsx';
import { SheetDialog } from '../../../ui/dialogs/SheetDialog.tsx';
import { FilePicker } from '../../../ui/files/FilePicker.tsx';
import { PendingFiles } from '../../../ui/files/PendingFiles.tsx';
import { usePendingFiles } from '../../../ui/files/usePendingFiles.ts';

interface ProofDialogProps {
  open: boolean;
  title: string;
  description: string;
  onClose: () => void;
  /** Stores the file and says whether it did; the dialog waits for it. */
  onFile: (file: File) => Promise<boolean>;
}

/**
 * `capture` asks a phone for its rear camera; browsers that don't support it show an ordinary file
 * choice. Labels are stored untranslated and also serve as React keys, so they must differ.
 */
const PROOF_SOURCES = [
  { label: 'Снять фото', icon: Camera, accept: 'image/*', capture: 'environment' },
  { label: 'Файл или голос', icon: Paperclip, accept: 'image/*,audio/*' },
] as const;

export function ProofDialog({ open, title, description, onClose, onFile }: ProofDialogProps) {
  const pending = usePendingFiles(onFile);
  // Serves both the sheet and the «Позже» button. The queue is emptied before closing because the
  // component may stay mounted, and a file left over from one task would then be offered for the
  // next.
  const close = () => {
    if (pending.isUploading) return;
    pending.clear();
    onClose();
  };
  // A new choice replaces files that failed earlier instead of joining them. The promise isn't
  // awaited, since progress shows through `pending.isUploading`.
  const save = (files: File[]) => {
    pending.clear();
    void pending.add(files);
  };
  const later = (
    <Button variant="ghost" disabled={pending.isUploading} onClick={close} className="w-full">
      {tx('Позже')}
    </Button>
  );

  return (
    <SheetDialog open={open} onClose={close} title={title} footer={later}>
      <p className="text-muted">{description}</p>
      {pending.isUploading ? (
        <p role="status" className="flex min-h-28 items-center justify-center gap-3">
          <InlineLoader /> {tx('Сохраняем доказательство…')}
        </p>
      ) : (
        <div className="mt-4 flex flex-col gap-2">
          <PendingFiles queue={pending} />
          {PROOF_SOURCES.map(({ label, icon: Icon, ...choice }) => (
            <FilePicker key={label} {...choice} label={tx(label)} onFiles={save}>
              {(pick) => (
                <Button variant="secondary" onClick={pick} className="min-h-13 justify-start gap-3">
                  <Icon size={20} aria-hidden className="text-accent-text" />
                  {tx(label)}
                </Button>
              )}
            </FilePicker>
          ))}
        </div>
      )}
    </SheetDialog>
  );
}
