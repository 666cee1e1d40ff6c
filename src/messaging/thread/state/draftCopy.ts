import { deleteSnapshot, getSnapshot, putSnapshot, snapshotKey } from '../../../core/offline/snapshots.ts';
import { newUuid } from '../../../core/records/ids.ts';
import type { FailedSend, KeptDraft } from './failedSends.ts';

/** In the record, keys stand for the files: it is written with every letter, and each file only once. */
type WithFileKeys<Sent> = Omit<Sent, 'files'> & { files: string[] };
type DraftRecord = WithFileKeys<Omit<KeptDraft, 'failed'>> & {
  failed: (Omit<FailedSend, 'outgoing'> & { outgoing: WithFileKeys<FailedSend['outgoing']> })[];
};

/** The device's copy of a draft. Text and ids are one record: a text without its id would be sent a second time. */
export class DraftCopy {
  private readonly key: string;
  private readonly fileKeys = new Map<File, string>();

  constructor(userId: string, conversationId: string) {
    this.key = snapshotKey(['chat-draft', userId, conversationId]);
  }

  async read(): Promise<KeptDraft | null> {
    const record = (await getSnapshot<DraftRecord>(this.key))?.data;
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

  async write({ files, failed, ...words }: KeptDraft): Promise<void> {
    for (const file of files) {
      if (this.fileKeys.has(file)) continue;
      const key = snapshotKey(['chat-file', newUuid()]);
      this.fileKeys.set(file, key);
      await putSnapshot(key, file);
    }
    const keysOf = (list: readonly File[]) => list.flatMap((file) => this.fileKeys.get(file) ?? []);
    const record: DraftRecord = {
      ...words,
      files: keysOf(files),
      failed: failed.map((send) => ({ ...send, outgoing: { ...send.outgoing, files: keysOf(send.outgoing.files) } })),
    };
    await putSnapshot(this.key, record);
    for (const [file, key] of this.fileKeys) {
      if (files.includes(file)) continue;
      this.fileKeys.delete(file);
      await deleteSnapshot(key);
    }
  }
}
