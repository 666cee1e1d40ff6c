import type { ShelfReply } from '../core/text/shelfReply.ts';

/** A report as its builder hands it to the export, the chat and the document library. */
export interface ReportDocument {
  title: string;
  /** Report HTML. */
  content: string;
  /** Without extension; free of characters that file systems refuse. */
  filename: string;
  /** What it shows, in a line. */
  summary?: string;
  /** What it was narrowed to, such as «только Витрина»; empty for a whole one. */
  narrowedTo?: string;
  /** A question back to the user; everything else is empty then. */
  ask?: ShelfReply;
}

export const askBack = (ask: ShelfReply): ReportDocument => ({ title: '', content: '', filename: '', ask });

/** A title as the base of a file name. */
export const reportFilename = (title: string, fallback: string): string =>
  title
    .replace(/[<>:"|?*\\/]/g, ' ')
    .replace(/\s+/g, ' ')
    .trim() || fallback;
