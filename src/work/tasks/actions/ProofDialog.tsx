import Camera from 'lucide-react/icons/camera';
import Paperclip from 'lucide-react/icons/paperclip';
import RotateCw from 'lucide-react/icons/rotate-cw';
import { type ReactNode, useState } from 'react';
import { tx } from '../../../core/i18n/translate.ts';
import { Button } from '../../../ui/controls/Button.tsx';
import { InlineLoader } from '../../../ui/controls/Loader.tsx';
import { SheetDialog } from '../../../ui/dialogs/SheetDialog.tsx';

interface ProofDialogProps {
  open: boolean;
  /** Title and description are Russian and shown in the user's language. */
  title: string;
  description: string;
  onClose: () => void;
  /** Stores the file and says whether it did; the dialog waits for it. */
  onFile: (file: File) => Promise<boolean>;
}

export function ProofDialog({ open, title, description, onClose, onFile }: ProofDialogProps) {
  const [isSaving, setIsSaving] = useState(false);
  /** A photo taken here is in no album: without a connection it waits for the next try. */
  const [unsent, setUnsent] = useState<File | null>(null);
  const close = () => {
    if (isSaving) return;
    setUnsent(null);
    onClose();
  };
  const save = async (file: File) => {
    setIsSaving(true);
    const isStored = await onFile(file).finally(() => setIsSaving(false));
    setUnsent(isStored ? null : file);
  };
  const later = (
    <Button variant="ghost" disabled={isSaving} onClick={close} className="w-full">
      {tx('Позже')}
    </Button>
  );

  return (
    <SheetDialog open={open} onClose={close} title={title} footer={later}>
      <p className="text-muted">{tx(description)}</p>
      {isSaving ? (
        <p role="status" className="flex min-h-28 items-center justify-center gap-3">
          <InlineLoader /> {tx('Сохраняем доказательство…')}
        </p>
      ) : (
        <div className="mt-4 flex flex-col gap-2">
          {unsent && (
            <Button onClick={() => save(unsent)}>
              <RotateCw size={18} aria-hidden />
              <span className="truncate">{tx('Отправить ещё раз: {name}', { name: unsent.name })}</span>
            </Button>
          )}
          <FileChoice icon={<Camera size={20} />} label="Снять фото" accept="image/*" isCamera onFile={save} />
          <FileChoice icon={<Paperclip size={20} />} label="Файл или голос" accept="image/*,audio/*" onFile={save} />
        </div>
      )}
    </SheetDialog>
  );
}

interface FileChoiceProps {
  icon: ReactNode;
  label: string;
  accept: string;
  isCamera?: boolean;
  onFile: (file: File) => void;
}

function FileChoice({ icon, label, accept, isCamera = false, onFile }: FileChoiceProps) {
  return (
    <label className="relative flex min-h-13 cursor-pointer items-center gap-3 rounded-control border border-border bg-card px-4 font-semibold focus-within:border-accent">
      <span aria-hidden className="text-accent-text">
        {icon}
      </span>
      {tx(label)}
      <input
        type="file"
        accept={accept}
        capture={isCamera ? 'environment' : undefined}
        className="absolute inset-0 cursor-pointer opacity-0"
        onChange={(event) => {
          const file = event.target.files?.[0];
          // The same file can be chosen again.
          event.target.value = '';
          if (file) onFile(file);
        }}
      />
    </label>
  );
}
