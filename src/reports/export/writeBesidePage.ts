/*
 * Has a worker make the file while the page stays responsive. The rows of long tables go ahead in
 * portions, then one message with everything else starts the writing, and the answer comes back as
 * a blob. Whatever the outcome, the worker is ended, which also stops one that is still busy after
 * a time limit or an abort.
 */
import { withTimeout } from '../../core/backend/withTimeout.ts';
import { getLanguage } from '../../core/i18n/language.ts';
import { tx } from '../../core/i18n/translate.ts';
import { pacedMap } from '../../core/live/pacedMap.ts';
import { type DocumentBlock, documentFile, type GeneratedDocumentFile } from './documentBlocks.ts';
import type { ExportAnswer, ExportMessage } from './exportWorker.ts';

/**
 * A table of exactly 500 rows still travels whole with the `write` message.
 */
const ROWS_AT_ONCE = 500;
/** Laying out pages keeps the worker busy to the end: only the page can stop it. */
const PDF_LIMIT_MS = 60_000;
const PDF_TOO_LONG = 'Не удалось завершить PDF. Попробуйте уменьшить период отчёта.';

interface DocumentToWrite {
  format: string;
  title: string;
  blocks: DocumentBlock[];
  storedContent: string;
  signal?: AbortSignal;
}

/** Lets a worker write the document, so that the page goes on answering; ends the worker when nobody waits any more. */
export async function writeBesidePage(document: DocumentToWrite): Promise<GeneratedDocumentFile> {
  const { format, title, blocks, storedContent, signal } = document;
  const worker = new Worker(new URL('./exportWorker.ts', import.meta.url), { type: 'module' });
  const send = (message: ExportMessage) => worker.postMessage(message);
  try {
    const answer = waitForAnswer(worker, signal);
    // The answer is awaited only after the rows are sent. Should it fail before that, this handler
    // keeps it from being reported as an unhandled rejection; the `await` below still throws the
    // error.
    answer.catch(() => undefined);
    await sendLongTables(blocks, send);
    // The emptied blocks keep their places, because the rows were sent under the index of their
    // block.
    const withoutRows = blocks.map((block) => (isLong(block) ? { ...block, rows: [] } : block));
    send({ kind: 'write', format, title, blocks: withoutRows, language: getLanguage() });
    const { blob, ext, mimeType } = await (format === 'pdf' ? withTimeout(answer, PDF_LIMIT_MS, PDF_TOO_LONG) : answer);
    return documentFile(blob, title, ext, mimeType, storedContent);
  } finally {
    worker.terminate();
  }
}

const isLong = (block: DocumentBlock) => block.kind === 'table' && block.rows.length > ROWS_AT_ONCE;

/** Copying all rows at once would hold the page as long as writing them. */
async function sendLongTables(blocks: DocumentBlock[], send: (message: ExportMessage) => void): Promise<void> {
  for (const [index, block] of blocks.entries()) {
    if (block.kind !== 'table' || !isLong(block)) continue;
    // For 1200 rows the starts are 0, 500 and 1000; the last slice simply ends at row 1200.
    const starts = Array.from({ length: Math.ceil(block.rows.length / ROWS_AT_ONCE) }, (_, n) => n * ROWS_AT_ONCE);
    await pacedMap(starts, (start) =>
      send({ kind: 'rows', block: index, rows: block.rows.slice(start, start + ROWS_AT_ONCE) }),
    );
  }
}

function waitForAnswer(worker: Worker, signal?: AbortSignal): Promise<Exclude<ExportAnswer, { error: string }>> {
  return new Promise((resolve, reject) => {
    // A promise settles once, so whichever comes first counts: the answer, an error or the abort.
    worker.onmessage = ({ data }: MessageEvent<ExportAnswer>) =>
      'error' in data ? reject(new Error(data.error)) : resolve(data);
    worker.onerror = (event) => {
      console.warn('[export] worker', event.message);
      reject(new Error(tx('Не удалось создать файл. Проверьте связь и попробуйте снова.')));
    };
    signal?.addEventListener('abort', () => reject(signal.reason));
  });
}
