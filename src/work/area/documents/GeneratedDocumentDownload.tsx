/*
 * Runs one download at a time and draws it as a button or as a progress line. A click calls save,
 * which loads the generator on demand, feeds it the title, format and content, and passes the
 * finished file to downloadBlob. The ref holds the controller of the current run, shared by the
 * guard in save and the cancel button, while percent decides what is drawn and is null when idle.
 */
import Download from 'lucide-react/icons/download';
import { useRef, useState } from 'react';
import { describeError } from '../../../core/errors/describeError.ts';
import { downloadBlob } from '../../../core/files/downloadBlob.ts';
import { tx } from '../../../core/i18n/translate.ts';
import { Button } from '../../../ui/controls/Button.tsx';
import { InlineLoader } from '../../../ui/controls/Loader.tsx';
import { useToast } from '../../../ui/toast/useToast.ts';
import type { StoredDocument } from './useAskedDocument.ts';

/** Makes the file of a generated document anew and saves it on the device, also when its card was closed meanwhile. */
export function GeneratedDocumentDownload({ doc }: { doc: StoredDocument }) {
  const toast = useToast();
  // A ref changes at once, unlike state, so a second click that comes before the next render is
  // already turned away.
  const running = useRef<AbortController | null>(null);
  const [percent, setPercent] = useState<number | null>(null);

  const save = async () => {
    if (running.current) return;
    const run = new AbortController();
    running.current = run;
    setPercent(0);
    try {
      const { generateDocumentFile } = await import('../../../reports/export/generateDocumentFile.ts');
      const { file } = await generateDocumentFile(doc.title, doc.format, doc.content, {
        // The share is a fraction: 0.426 becomes 43.
        onProgress: (share) => setPercent(Math.round(share * 100)),
        signal: run.signal,
      });
      downloadBlob(file, file.name);
    } catch (failure) {
      // A cancelled run also ends up here, and the signal tells it from a real failure, so
      // cancelling shows no error.
      if (!run.signal.aborted) toast.error(tx('Не удалось скачать документ'), describeError(failure));
    } finally {
      // Reached after success, failure and cancelling alike. Until the ref is cleared, save
      // refuses to start again.
      running.current = null;
      setPercent(null);
    }
  };

  if (percent === null) {
    return (
      <Button onClick={save} className="w-full">
        <Download size={18} aria-hidden />
        {tx('Скачать')}
      </Button>
    );
  }
  return (
    <div className="flex w-full items-center gap-3">
      <p role="status" className="flex min-w-0 flex-1 items-center gap-2 text-muted text-small">
        <InlineLoader size={18} />
        {tx('Готовим файл… {n} %', { n: percent })}
      </p>
      <Button variant="secondary" onClick={() => running.current?.abort()}>
        {tx('Отмена')}
      </Button>
    </div>
  );
}
