import { type Dispatch, type SetStateAction, useEffect, useLayoutEffect, useRef, useState } from 'react';
import { deleteSnapshot, getSnapshot, putSnapshot } from '../../core/offline/snapshots.ts';
import { newUuid } from '../../core/records/ids.ts';

interface PendingFile {
  id: string;
  file: File;
  hasFailed: boolean;
}

export interface PendingFileQueue {
  /** Chosen and not stored yet. */
  files: readonly PendingFile[];
  isUploading: boolean;
  /** Resolves when each of them has been tried once. */
  add: (files: readonly File[]) => Promise<void>;
  retry: (pending: PendingFile) => Promise<void>;
  remove: (pending: PendingFile) => void;
  clear: () => void;
}

/**
 * Files on their way to the server, one after the other. One whose upload failed stays until it is sent again or removed:
 * a photo just taken is in no album. `upload` tells the user about its own failure and answers whether the file is stored.
 * With a name in `keptAs` the files outlive the page, which a phone may end before the network returns.
 */
export function usePendingFiles(upload: (file: File) => Promise<boolean>, keptAs?: string): PendingFileQueue {
  const [files, setFiles] = useState<readonly PendingFile[]>([]);
  const queue = useRef(Promise.resolve());
  const queued = useRef(new Set<string>());
  const latestUpload = useRef(upload);
  useLayoutEffect(() => {
    latestUpload.current = upload;
  });

  const remove = ({ id }: PendingFile) => setFiles((all) => all.filter((other) => other.id !== id));
  const mark = ({ id }: PendingFile, hasFailed: boolean) =>
    setFiles((all) => all.map((other) => (other.id === id ? { ...other, hasFailed } : other)));

  const send = (pending: PendingFile) => {
    // The second press of a double press.
    if (queued.current.has(pending.id)) return queue.current;
    queued.current.add(pending.id);
    mark(pending, false);
    queue.current = queue.current.then(async () => {
      const isStored = await latestUpload.current(pending.file).catch(() => false);
      queued.current.delete(pending.id);
      if (isStored) remove(pending);
      else mark(pending, true);
    });
    return queue.current;
  };

  const add = async (chosen: readonly File[]) => {
    const added = chosen.map((file) => ({ id: newUuid(), file, hasFailed: false }));
    setFiles((all) => [...all, ...added]);
    await Promise.all(added.map(send));
  };

  useKeptFiles(keptAs, files, setFiles);
  const isUploading = files.some(({ hasFailed }) => !hasFailed);
  return { files, isUploading, add, retry: send, remove, clear: () => setFiles([]) };
}

/** The device's copy of the files that wait. */
function useKeptFiles(
  key: string | undefined,
  files: readonly PendingFile[],
  setFiles: Dispatch<SetStateAction<readonly PendingFile[]>>,
): void {
  const [isRestored, setIsRestored] = useState(false);
  useEffect(() => {
    if (!key) return;
    let isClosed = false;
    void getSnapshot<File[]>(key).then((kept) => {
      if (isClosed) return;
      const left = (kept?.data ?? []).map((file) => ({ id: newUuid(), file, hasFailed: true }));
      setFiles((present) => [...left, ...present]);
      setIsRestored(true);
    });
    return () => {
      isClosed = true;
    };
  }, [key, setFiles]);

  useEffect(() => {
    if (!key || !isRestored) return;
    const left = files.map(({ file }) => file);
    void (left.length > 0 ? putSnapshot(key, left) : deleteSnapshot(key));
  }, [key, isRestored, files]);
}
