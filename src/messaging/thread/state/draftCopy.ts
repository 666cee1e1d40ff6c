import { deleteSnapshot, getSnapshot, putSnapshot, snapshotKey } from '../../../core/offline/snapshots.ts';
import { newUuid } from '../../../core/records/ids.ts';
import { parseJsonObject } from '../../../core/records/parseJsonObject.ts';
import { deviceValues } from '../../../core/storage/storedValues.ts';
import type { FailedSend, KeptDraft } from './failedSends.ts';

/** A phone would be busy for long with a copy of a larger video. */
const LARGEST_KEPT_BYTES = 50_000_000;

/** Keys stand for the files, which are snapshots of their own. */
type WithFileKeys<Sent> = Omit<Sent, 'files'> & { files: string[] };
type DraftRecord = WithFileKeys<Omit<KeptDraft, 'failed'>> & {
  failed: (Omit<FailedSend, 'outgoing'> & { outgoing: WithFileKeys<FailedSend['outgoing']> })[];
};

/**
 * The device's copy of a draft. Text and ids are one value, stored before a message leaves the page: a text that came
 * back without its id would be sent a second time.
 */
export class DraftCopy {
  private readonly key: string;
  private readonly fileKeys = new Map<File, string>();

  constructor(userId: string, conversationId: string) {
    this.key = `doroz_chat_draft:${userId}:${conversationId}`;
  }

  async read(): Promise<KeptDraft | null> {
    const record = parseJsonObject(deviceValues.readJson(this.key)) as DraftRecord | null;
    if (!record) return null;
    const files = new Map<string, File>();
    for (const key of record.files) {
      const file = (await getSnapshot<File>(key))?.data;
      if (!file) continue;
      files.set(key, file);
      this.fileKeys.set(file, key);
    }
    const filesOf = (keys: string[]) => keys.flatMap((key) => files.get(key) ?? []);
    return {
      ...record,
      files: filesOf(record.files),
      failed: record.failed.map((send) => ({
        ...send,
        outgoing: { ...send.outgoing, files: filesOf(send.outgoing.files) },
      })),
    };
  }

  write({ files, failed, ...words }: KeptDraft): void {
    this.keepFiles(files);
    if (!words.draft && files.length === 0) {
      deviceValues.remove(this.key);
      return;
    }
    const keysOf = (list: readonly File[]) => list.flatMap((file) => this.fileKeys.get(file) ?? []);
    const record: DraftRecord = {
      ...words,
      files: keysOf(files),
      failed: failed.map((send) => ({ ...send, outgoing: { ...send.outgoing, files: keysOf(send.outgoing.files) } })),
    };
    deviceValues.writeJson(this.key, record);
  }

  private keepFiles(files: readonly File[]): void {
    for (const file of files) {
      if (this.fileKeys.has(file) || file.size > LARGEST_KEPT_BYTES) continue;
      const key = snapshotKey(['chat-file', newUuid()]);
      this.fileKeys.set(file, key);
      void putSnapshot(key, file);
    }
    for (const [file, key] of this.fileKeys) {
      if (files.includes(file)) continue;
      this.fileKeys.delete(file);
      void deleteSnapshot(key);
    }
  }
}
