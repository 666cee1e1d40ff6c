/*
 * Turns a document into a file and hands it to the browser for saving. `save` chooses between two
 * sources: a row that has content but no stored file gets its file generated, and any other row
 * has its stored file fetched. Both ways end in a File whose own name is used for the download.
 */
import { useRef, useState } from 'react';
import { describeError } from '../../../core/errors/describeError.ts';
import { isWebAddress } from '../../../core/files/attachmentPath.ts';
import { downloadBlob } from '../../../core/files/downloadBlob.ts';
import { resolveAttachmentUrl } from '../../../core/files/signedUrl.ts';
import { tx } from '../../../core/i18n/translate.ts';
import { useAction } from '../../../ui/controls/useAction.ts';
import { fetchFile } from '../../../ui/media/readViewedFile.ts';
import { useToast } from '../../../ui/toast/useToast.ts';
import type { WorkspaceDocument } from './documentKinds.ts';

/** Saves a document's file on the device, also when its card was closed meanwhile. */
export function useDocumentDownload(doc: WorkspaceDocument) {
  const toast = useToast();
  const { run, isBusy } = useAction();
  // Holds the controller of the latest save, so that `generate`, `tellFailure` and `cancel` all
  // reach the same one.
  const generating = useRef<AbortController>(null);
  /** How far the file of a generated document is made. */
  const [percent, setPercent] = useState<number | null>(null);

  const generate = async (): Promise<File> => {
    const { signal } = generating.current!;
    setPercent(0);
    const { generateDocumentFile } = await import('../../../reports/export/generateDocumentFile.ts');
    const onProgress = (share: number) => setPercent(Math.round(share * 100));
    return (await generateDocumentFile(doc.title, doc.format, doc.content, { onProgress, signal })).file;
  };
  const tellFailure = (failure: unknown) => {
    // After a cancel, whatever the run throws is left untold, since the user ended it.
    if (!generating.current?.signal.aborted) toast.error(tx('Не удалось скачать документ'), describeError(failure));
  };

  const save = () =>
    run(tellFailure, async () => {
      // Each run needs a fresh controller, because an aborted one stays aborted. It is set before
      // `generate` reads it.
      generating.current = new AbortController();
      const file = await (!doc.file_url && doc.content ? generate() : fetchStored(doc)).finally(() => setPercent(null));
      downloadBlob(file, file.name);
    });

  return { save, isBusy, percent, cancel: () => generating.current?.abort() };
}

/** A link to another origin would ignore the name that it suggests. */
async function fetchStored({ file_url, title, format }: WorkspaceDocument): Promise<File> {
  const address = await resolveAttachmentUrl(file_url);
  if (!isWebAddress(address)) throw new Error(tx('Файл недоступен. Проверьте подключение и повторите.'));
  const bytes = await (await fetchFile(address)).blob();
  // With the format "pdf", the title "Plan" becomes "Plan.pdf", while "Plan.PDF" stays as it is.
  const name = !format || title.toLowerCase().endsWith(`.${format}`) ? title : `${title}.${format}`;
  return new File([bytes], name, { type: bytes.type });
}
