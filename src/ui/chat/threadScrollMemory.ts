/** Where the reader was in a conversation. */
export interface ThreadScrollEntry {
  top: number;
  /** The reader was at the end and followed new messages. */
  stick: boolean;
  /** Otherwise the first visible message, and how far its top was from that of the feed. */
  anchor?: string;
  offset?: number;
}

const MOST_THREADS = 60;
const entries = new Map<string, ThreadScrollEntry>();

/** Remembers the conversations left last, for as long as the page lives. */
export const threadScrollMemory = {
  read: (thread: string): ThreadScrollEntry | undefined => entries.get(thread),

  save(thread: string, entry: ThreadScrollEntry): void {
    entries.delete(thread);
    entries.set(thread, entry);
    const [oldest] = entries.keys();
    if (entries.size > MOST_THREADS && oldest !== undefined) entries.delete(oldest);
  },
};
