/*
 * Runs the document writers in a worker and answers a write request with the finished file or with
 * an error text. Rows of long tables have to arrive before the request, which then puts them back
 * into their blocks.
 */
import { loadEnglishTexts } from '../../core/i18n/englishTexts.ts';
import { type LanguageCode, setLanguage } from '../../core/i18n/language.ts';
import type { DocumentBlock, DocumentCell, GeneratedDocumentFile } from './documentBlocks.ts';
import { DOCUMENT_WRITERS } from './writers.ts';

/** Writes documents beside the page. Long tables arrive in pieces ahead of their document. */
export type ExportMessage =
  | { kind: 'rows'; block: number; rows: DocumentCell[][] }
  | { kind: 'write'; format: string; title: string; blocks: DocumentBlock[]; language: LanguageCode };

export type ExportAnswer = Pick<GeneratedDocumentFile, 'blob' | 'ext' | 'mimeType'> | { error: string };

/**
 * Keyed by the table's index in the blocks of the later write message.
 */
const sentRows = new Map<number, DocumentCell[][]>();

self.onmessage = async ({ data }: MessageEvent<ExportMessage>) => {
  if (data.kind === 'rows') {
    const rows = sentRows.get(data.block) ?? [];
    // Pushed one by one, since spreading a very long piece into one call could exceed the engine's
    // limit on arguments.
    for (const row of data.rows) rows.push(row);
    sentRows.set(data.block, rows);
    return;
  }
  self.postMessage(await write(data));
};

/**
 * Doesn't reject: a failure comes back as an answer, so the page is told in the same way as of a
 * success.
 */
async function write(message: Extract<ExportMessage, { kind: 'write' }>): Promise<ExportAnswer> {
  try {
    setLanguage(message.language);
    if (message.language === 'en') await loadEnglishTexts();
    const blocks = message.blocks.map((block, index) => {
      const rows = sentRows.get(index);
      // Rows that came ahead replace those in the block; tables without such pieces keep their
      // own.
      return block.kind === 'table' && rows ? { ...block, rows } : block;
    });
    const write = DOCUMENT_WRITERS.get(message.format);
    if (!write) throw new Error(`No writer for ${message.format}`);
    const { blob, ext, mimeType } = await write(message.title, blocks, '');
    return { blob, ext, mimeType };
  } catch (error) {
    return { error: error instanceof Error ? error.message : String(error) };
  }
}
