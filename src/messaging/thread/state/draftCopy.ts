import { deleteSnapshot, getSnapshot, putSnapshot, snapshotKey } from '../../../core/offline/snapshots.ts';
import { newUuid } from '../../../core/records/ids.ts';
import { parseJsonObject } from '../../../core/records/parseJsonObject.ts';
import { sameItems } from '../../../core/records/sameItems.ts';
import { deviceValues, onOtherTabsChange } from '../../../core/storage/storedValues.ts';
import type { FailedSend, KeptDraft } from './failedSends.ts';

/** A phone would be busy for long with a copy of a larger video. */
const LARGEST_KEPT_BYTES = 50_000_000;

/** Keys stand for the files, which are snapshots of their own. */
type WithFileKeys<Sent> = Omit<Sent, 'files'> & { files: string[] };
type DraftRecord = WithFileKeys<Omit<KeptDraft, 'failed'>> & {
  failed: (Omit<FailedSend, 'outgoing'> & { outgoing: WithFileKeys<FailedSend['outgoing']> })[];
  /** When text or files were changed last. Earlier versions don't say. */
  changedAt?: number;
};

const NOTHING: DraftRecord = { draft: '', files: [], timer: 0, replyTarget: null, failed: [] };

/**
 * The device's copy of a draft, which all tabs share. Text and ids are one value, stored before a message leaves the
 * page: a text that came back without its id would be sent a second time.
 */
export class DraftCopy {
  private readonly key: string;
  private readonly fileKeys = new Map<File, string>();
  private readonly beingKept = new Set<File>();
  /** As it was read or written here last. */
  private stored: string | null = null;
  private known: Pick<KeptDraft, 'draft' | 'files'> & { changedAt: number } = { draft: '', files: [], changedAt: 0 };

  constructor(
    userId: string,
    conversationId: string,
    /** A file can be read by other tabs now: the copy may name it. */
    private readonly onFileKept: () => void,
  ) {
    this.key = `doroz_chat_draft:${userId}:${conversationId}`;
  }

  /** Returns the end of it. */
  follow(listener: () => void): () => void {
    return onOtherTabsChange(this.key, listener);
  }

  async read(): Promise<KeptDraft> {
    this.stored = deviceValues.read(this.key);
    const record = { ...NOTHING, ...(parseJsonObject(deviceValues.readJson(this.key)) as DraftRecord | null) };
    const files = new Map([...this.fileKeys].map(([file, key]) => [key, file]));
    for (const key of new Set([...record.files, ...record.failed.flatMap(({ outgoing }) => outgoing.files)])) {
      const file = files.get(key) ?? (await getSnapshot<File>(key))?.data;
      if (!file) continue;
      files.set(key, file);
      this.fileKeys.set(file, key);
    }
    const filesOf = (keys: string[]) => keys.flatMap((key) => files.get(key) ?? []);
    const { changedAt = 0 } = record;
    // Another tab may have written before it heard of what was typed here.
    if (changedAt >= this.known.changedAt) {
      const ownFiles = this.known.files.filter((file) => !this.fileKeys.has(file));
      this.known = { draft: record.draft, files: [...filesOf(record.files), ...ownFiles], changedAt };
    }
    return {
      timer: record.timer,
      replyTarget: record.replyTarget,
      draft: this.known.draft,
      files: this.known.files,
      failed: record.failed.map((send) => ({
        ...send,
        outgoing: { ...send.outgoing, files: filesOf(send.outgoing.files) },
      })),
    };
  }

  write({ failed, ...shown }: KeptDraft): void {
    const { draft, files } = shown;
    const isChanged = draft !== this.known.draft || !sameItems(files, this.known.files);
    this.known = { draft, files, changedAt: isChanged ? Date.now() : this.known.changedAt };
    this.keepFiles([...files, ...failed.flatMap(({ outgoing }) => outgoing.files)]);
    const keysOf = (list: readonly File[]) => list.flatMap((file) => this.fileKeys.get(file) ?? []);
    const isEmpty = !draft && files.length === 0 && failed.length === 0;
    if (isEmpty && this.stored === null) return;
    const content = {
      ...shown,
      files: keysOf(files),
      failed: failed.map((send) => ({ ...send, outgoing: { ...send.outgoing, files: keysOf(send.outgoing.files) } })),
    };
    // An emptied draft keeps its time: from a missing one other tabs could not tell that their text is the older.
    const record: DraftRecord = { ...(isEmpty ? NOTHING : content), changedAt: this.known.changedAt };
    const json = JSON.stringify(record);
    // A tab that has nothing to say must not overwrite what another one is just writing.
    if (json === this.stored) return;
    this.stored = json;
    deviceValues.write(this.key, json);
  }

  private keepFiles(files: readonly File[]): void {
    for (const file of files) {
      const isKept = this.fileKeys.has(file) || this.beingKept.has(file);
      if (!isKept && file.size <= LARGEST_KEPT_BYTES) void this.keepFile(file);
    }
    for (const [file, key] of this.fileKeys) {
      if (files.includes(file)) continue;
      this.fileKeys.delete(file);
      void deleteSnapshot(key);
    }
  }

  private async keepFile(file: File): Promise<void> {
    const key = snapshotKey(['chat-file', newUuid()]);
    this.beingKept.add(file);
    await putSnapshot(key, file);
    this.beingKept.delete(file);
    this.fileKeys.set(file, key);
    this.onFileKept();
  }
}
