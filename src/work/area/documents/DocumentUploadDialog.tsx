/*
 * Offers two ways to add documents to the current folder: one photo from the camera or several
 * files at once. Both hand their files to the same batch hook, which also supplies the waiting
 * files, the busy flag and the progress. While a batch runs, its progress replaces the choices, so
 * a second batch can't be started from here, and the dialog can't be closed.
 */
import Camera from 'lucide-react/icons/camera';
import Upload from 'lucide-react/icons/upload';
import { tx } from '../../../core/i18n/translate.ts';
import { Button } from '../../../ui/controls/Button.tsx';
import { InlineLoader } from '../../../ui/controls/Loader.tsx';
import { SheetDialog } from '../../../ui/dialogs/SheetDialog.tsx';
import { FilePicker } from '../../../ui/files/FilePicker.tsx';
import { PendingFiles } from '../../../ui/files/PendingFiles.tsx';
import { TAPPABLE_CARD_CLASS } from '../../../ui/layout/surfaceClasses.ts';
import { WorkspaceKindLine } from '../../../ui/layout/WorkspaceKindLine.tsx';
import { type DocumentPlace, UPLOAD_BATCH_MAX } from './uploadDocument.ts';
import { useUploadBatch } from './useUploadBatch.ts';

interface DocumentUploadDialogProps extends DocumentPlace {
  onClose: () => void;
  /** After a batch of which at least one file was stored. */
  onCreated: () => void;
}

/**
 * What is left after the two callbacks is the place itself, passed whole to the hook, so the
 * dialog needs no change if a place gains a field.
 */
export function DocumentUploadDialog({ onClose, onCreated, ...place }: DocumentUploadDialogProps) {
  // The hook gets both callbacks, and nothing here reloads or closes after a batch. The only close
  // of the dialog's own is the one the person asks for.
  const { upload, pending, isBusy, progress } = useUploadBatch(place, onCreated, onClose);
  // Named after the placeholder {n} in the texts below.
  const n = UPLOAD_BATCH_MAX;
  // The camera choice passes on one file at most, whatever the picker returns, and the source goes
  // along as 'camera' or 'file'. Closing is guarded twice, since the sheet can be dismissed
  // without the button in the footer.
  return (
    <SheetDialog
      open
      onClose={() => !isBusy && onClose()}
      title={tx('Добавить документ')}
      subtitle={<WorkspaceKindLine workspaceId={place.workspaceId} />}
      footer={
        <Button variant="secondary" disabled={isBusy} onClick={onClose} className="w-full">
          {tx('Закрыть')}
        </Button>
      }
    >
      <div className="flex flex-col gap-3">
        <p className="text-muted">
          {tx('Сфотографируйте бумагу камерой или выберите до {n} файлов сразу. Они попадут в текущую папку.', { n })}
        </p>
        {isBusy ? (
          <p role="status" className="flex min-h-32 items-center justify-center gap-3">
            <InlineLoader /> {tx('Загружаем {done} из {total}…', progress)}
          </p>
        ) : (
          <>
            <PendingFiles queue={pending} />
            <FilePicker accept="image/*" capture="environment" onFiles={(files) => upload(files.slice(0, 1), 'camera')}>
              {(open) => (
                <Choice
                  icon={Camera}
                  title={tx('Сканировать камерой')}
                  note={tx('Один снимок за раз')}
                  onClick={open}
                />
              )}
            </FilePicker>
            <FilePicker multiple onFiles={(files) => upload(files, 'file')}>
              {(open) => (
                <Choice
                  icon={Upload}
                  title={tx('Загрузить файлы')}
                  note={tx('До {n} файлов за раз', { n })}
                  onClick={open}
                />
              )}
            </FilePicker>
          </>
        )}
      </div>
    </SheetDialog>
  );
}

interface ChoiceProps {
  /**
   * The component and not an element, so that Choice sets the size itself.
   */
  icon: typeof Camera;
  title: string;
  note: string;
  onClick: () => void;
}

/**
 * The icon is renamed because JSX takes a lowercase tag for an HTML element. The click comes from
 * the surrounding FilePicker, which hands its open function to the child it renders.
 */
function Choice({ icon: Icon, title, note, onClick }: ChoiceProps) {
  return (
    <button type="button" onClick={onClick} className={`${TAPPABLE_CARD_CLASS} flex items-center gap-3 px-3 py-2.5`}>
      <span aria-hidden className="grid size-10 place-items-center rounded-control bg-accent/12 text-accent-text">
        <Icon size={20} />
      </span>
      <span>
        <span className="block font-semibold">{title}</span>
        <span className="block text-muted text-small">{note}</span>
      </span>
    </button>
  );
}
