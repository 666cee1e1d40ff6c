/*
 * Sends chosen files as one batch and tells the user once, at its end, how it went. `upload` gives
 * each file its id and place, then `runBatch` empties the collected results, lets `pending` call
 * the uploader for the files, and reads what the uploader has gathered. The results lie in refs,
 * so the running batch sees them at once instead of waiting for a render. A retry is a batch of
 * one file and takes the same path.
 */
import { useRef, useState } from 'react';
import { describeError } from '../../../core/errors/describeError.ts';
import { tx } from '../../../core/i18n/translate.ts';
import { newUuid } from '../../../core/records/ids.ts';
import { useAction } from '../../../ui/controls/useAction.ts';
import { usePendingFiles } from '../../../ui/files/usePendingFiles.ts';
import { warnOfUnreadFiles } from '../../../ui/files/warnOfUnreadFiles.ts';
import type { ToastApi } from '../../../ui/toast/useToast.ts';
import { useToast } from '../../../ui/toast/useToast.ts';
import {
  type DocumentPlace,
  type DocumentUpload,
  describeUpload,
  UPLOAD_BATCH_MAX,
  uploadDocument,
} from './uploadDocument.ts';

type Source = DocumentUpload['source'];

/** What became of a file: the text of its failure, or null when it is stored. */
type Outcome = string | null;

/** One batch of files at a time. A file that failed waits in `pending` for another try. */
export function useUploadBatch(place: DocumentPlace, onCreated: () => void, onFinished: () => void) {
  const toast = useToast();
  const action = useAction();
  const [progress, setProgress] = useState({ done: 0, total: 0 });
  // Keyed by the File object itself. A retry therefore finds the id and the folder of the first
  // try, even if `place` has changed since.
  const uploads = useRef(new Map<File, DocumentUpload>());
  const outcomes = useRef<Outcome[]>([]);
  const unread = useRef<File[]>([]);

  const pending = usePendingFiles(async (file) => {
    const upload = uploads.current.get(file)!;
    // A failed upload becomes a text here instead of a rejection, so it is counted as an outcome
    // like a stored file.
    const failure = await uploadDocument(file, upload).then(
      ({ isUnread }) => {
        if (isUnread) unread.current.push(file);
        return null;
      },
      (error) => `${describeUpload(file, upload.source).title}: ${describeError(error)}`,
    );
    outcomes.current.push(failure);
    setProgress(({ done, total }) => ({ done: done + 1, total }));
    return failure === null;
  });

  const runBatch = async (files: readonly File[], send: () => Promise<void>) => {
    // Asks about files outside this batch, left from earlier ones. The file being retried is in
    // `files` and so does not count.
    const othersWait = pending.files.some(({ file }) => !files.includes(file));
    await action.run(tx('Не удалось загрузить'), async () => {
      outcomes.current = [];
      unread.current = [];
      setProgress({ done: 0, total: files.length });
      await send();
      const isAnyStored = outcomes.current.includes(null);
      if (isAnyStored) onCreated();
      tellOutcomes(toast, outcomes.current, uploads.current.get(files[0]!)!.source);
      warnOfUnreadFiles(toast, unread.current);
      // While earlier files still wait, the batch does not report itself finished.
      if (isAnyStored && !othersWait) onFinished();
    });
  };

  const upload = (chosen: readonly File[], source: Source) => {
    const n = UPLOAD_BATCH_MAX;
    // Of 20 chosen files, the first 15 go on and the user is told so.
    if (chosen.length > n) {
      toast.info(tx('Можно загрузить не больше {n} файлов за раз', { n }), tx('Взяты первые {n}', { n }));
    }
    const files = chosen.slice(0, n);
    // Must come before `pending.add`, as the uploader looks each file up here.
    for (const file of files) uploads.current.set(file, { ...place, id: newUuid(), source });
    void runBatch(files, () => pending.add(files));
  };

  const retry: typeof pending.retry = (waiting) => runBatch([waiting.file], () => pending.retry(waiting));
  return { upload, pending: { ...pending, retry }, isBusy: action.isBusy, progress };
}

/**
 * Two stored files and one failure give "2 of 3" with the text of that failure. Of several
 * failures, the first is shown.
 */
function tellOutcomes(toast: ToastApi, outcomes: readonly Outcome[], source: Source): void {
  const total = outcomes.length;
  const count = outcomes.filter((failure) => failure === null).length;
  const failure = outcomes.find((text) => text !== null);
  const single = source === 'camera' ? tx('Скан добавлен') : tx('Файл добавлен');
  if (count === 0) toast.error(tx('Не удалось загрузить'), failure);
  else if (failure) toast.info(tx('Добавлено {count} из {total}', { count, total }), failure);
  else toast.success(count > 1 ? tx('Добавлено файлов: {count}', { count }) : single, undefined, undefined, 'create');
}
