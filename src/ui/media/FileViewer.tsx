/*
 * Shows one attachment over the whole screen and offers to save it. `useFileView` first judges the
 * file by name and type, and reads it from `src` when that doesn't settle how to show it; the
 * resulting `FileView` selects the element that `FileBody` draws. Saving fetches `src` on its own,
 * apart from what was read for viewing. A failed save puts a notice in place of the content, and
 * its button runs the same `save` again.
 */
import Download from 'lucide-react/icons/download';
import FileText from 'lucide-react/icons/file-text';
import { useState } from 'react';
import { downloadBlob } from '../../core/files/downloadBlob.ts';
import type { NamedFile } from '../../core/files/kinds.ts';
import { tx } from '../../core/i18n/translate.ts';
import { useLoader } from '../../core/live/useLoader.ts';
import { Button } from '../controls/Button.tsx';
import { IconButton } from '../controls/IconButton.tsx';
import { CloseButton } from '../dialogs/CloseButton.tsx';
import { DialogFrame } from '../dialogs/DialogFrame.tsx';
import { SheetTables } from '../text/SheetTables.tsx';
import { PdfFrame } from './PdfFrame.tsx';
import { type FileView, fetchFile, firstFileView, readViewedFile } from './readViewedFile.ts';
import { useBlockedTaps } from './useBlockedTaps.ts';
import { useStillPage } from './useStillPage.ts';

interface FileViewerProps {
  attachment: NamedFile;
  /** An address that the browser can fetch. */
  src: string;
  onClose: () => void;
}

export function FileViewer({ attachment, src, onClose }: FileViewerProps) {
  const view = useFileView(attachment, src);
  const [hasSaveFailed, setHasSaveFailed] = useState(false);
  // While this is true the whole dialog ignores the pointer, its buttons included.
  const areTapsBlocked = useBlockedTaps();
  useStillPage();

  const save = async () => {
    try {
      // The fetch and the reading of its body are both awaited inside the `try`, so a rejection of
      // either ends in the notice. A file without a name is saved as `file`.
      downloadBlob(await (await fetchFile(src)).blob(), attachment.name || 'file');
      // Takes the notice away after a successful retry, and the content comes back.
      setHasSaveFailed(false);
    } catch {
      setHasSaveFailed(true);
    }
  };

  return (
    <DialogFrame
      open
      onClose={onClose}
      backdrop={false}
      aria-label={tx('Просмотр файла')}
      className={`lightbox dark size-full bg-black text-text ${areTapsBlocked ? 'pointer-events-none' : ''}`}
    >
      <div className="flex shrink-0 items-center gap-2 px-3 pt-[max(0.5rem,env(safe-area-inset-top))] pb-2">
        <FileText size={20} aria-hidden className="ml-1 shrink-0 text-muted" />
        <p className="min-w-0 flex-1 truncate font-medium">{attachment.name || tx('Файл')}</p>
        <IconButton label={tx('Сохранить')} onClick={save}>
          <Download size={20} aria-hidden />
        </IconButton>
        <CloseButton onClick={onClose} />
      </div>
      <div className="min-h-0 flex-1 pb-[env(safe-area-inset-bottom)]">
        {hasSaveFailed ? (
          <Notice text={tx('Не удалось сохранить файл')} onSave={save} />
        ) : (
          <FileBody view={view} src={src} name={attachment.name || tx('Файл')} onSave={save} />
        )}
      </div>
    </DialogFrame>
  );
}

interface FileBodyProps {
  view: FileView;
  src: string;
  name: string;
  onSave: () => void;
}

function FileBody({ view, src, name, onSave }: FileBodyProps) {
  // There is no default case: a new kind of `FileView` needs its own case here, or the body stays
  // empty.
  switch (view.kind) {
    case 'photo':
      return <img src={src} alt={name} className="size-full object-contain" />;
    case 'pdf':
      return <PdfFrame file={view.file} name={name} />;
    // The replacement puts a base tag right behind a leading doctype, which belongs ahead of any
    // tag. Without a doctype the optional group matches nothing, and the base tag goes to the very
    // beginning.
    case 'page':
      // Somebody else's page: without scripts, apart from the application's origin, and with links that open elsewhere.
      return (
        <iframe
          srcDoc={view.content.replace(/^(\s*<!doctype[^>]*>)?/i, '$1<base target="_blank">')}
          sandbox="allow-popups allow-popups-to-escape-sandbox"
          title={name}
          className="size-full bg-white"
        />
      );
    case 'text':
      return (
        <pre className="h-full select-text overflow-y-auto overscroll-contain whitespace-pre-wrap p-4 font-mono text-small wrap-anywhere">
          {view.content}
        </pre>
      );
    case 'table':
      return (
        <section
          aria-label={name}
          // biome-ignore lint/a11y/noNoninteractiveTabindex: otherwise the keyboard can't scroll the table
          tabIndex={0}
          className="h-full select-text overflow-auto overscroll-contain bg-white"
        >
          <SheetTables text={view.content} />
        </section>
      );
    // This notice and the next still offer to save, because saving doesn't depend on a readable
    // view.
    case 'failed':
      return <Notice text={tx('Не удалось открыть файл')} onSave={onSave} />;
    case 'unreadable':
      return <Notice text={tx('Этот файл лучше открыть после скачивания.')} onSave={onSave} />;
    case 'loading':
      return (
        <p role="status" className="grid h-full place-items-center text-muted">
          {tx('Загрузка…')}
        </p>
      );
  }
}

function Notice({ text, onSave }: { text: string; onSave: () => void }) {
  return (
    <div role="status" className="flex h-full flex-col items-center justify-center gap-4 p-6 text-center">
      <p className="max-w-80 text-balance">{text}</p>
      <Button onClick={onSave}>{tx('Сохранить на устройство')}</Button>
    </div>
  );
}

function useFileView({ name, type }: NamedFile, src: string): FileView {
  const first = firstFileView({ name, type });
  // The key is null when the first view is already final, and also without an address. Otherwise
  // name, type and address all take part, so a change of one of them makes another key.
  const { data } = useLoader({
    key: first.kind === 'loading' && src ? `${name}:${type}:${src}` : null,
    read: () => readViewedFile({ name, type }, src),
    worksOffline: true,
  });
  // Until something has been read the first view stands, which is `loading` for a file that must
  // be read.
  return data ?? first;
}
