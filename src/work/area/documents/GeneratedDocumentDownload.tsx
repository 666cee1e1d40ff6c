import Download from 'lucide-react/icons/download';
import { useState } from 'react';
import { describeError } from '../../../core/errors/describeError.ts';
import { downloadBlob } from '../../../core/files/downloadBlob.ts';
import { sanitizeHtml } from '../../../core/html/sanitize.ts';
import { tx } from '../../../core/i18n/translate.ts';
import { Button } from '../../../ui/controls/Button.tsx';
import { InlineLoader } from '../../../ui/controls/Loader.tsx';
import { useReentryLock } from '../../../ui/controls/useReentryLock.ts';
import { useToast } from '../../../ui/toast/useToast.ts';
import type { StoredDocument } from './useAskedDocument.ts';

/** Makes the file of a generated document anew and saves it on the device. */
export function GeneratedDocumentDownload({ doc }: { doc: StoredDocument }) {
  const toast = useToast();
  const lock = useReentryLock();
  const [isBusy, setIsBusy] = useState(false);

  const save = async () => {
    if (!lock.tryLock()) return;
    setIsBusy(true);
    try {
      const { generateDocumentFile } = await import('../../../reports/export/generateDocumentFile.ts');
      const { file } = await generateDocumentFile(doc.title, doc.format, sanitizeHtml(doc.content));
      downloadBlob(file, file.name);
    } catch (failure) {
      toast.error(tx('Не удалось скачать документ'), describeError(failure));
    } finally {
      setIsBusy(false);
      lock.unlock();
    }
  };

  return (
    <Button disabled={isBusy} onClick={save} className="w-full">
      {isBusy ? <InlineLoader size={18} /> : <Download size={18} aria-hidden />}
      {tx('Скачать')}
    </Button>
  );
}
