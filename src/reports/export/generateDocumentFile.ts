import { tx } from '../../core/i18n/translate.ts';
import { blockText, type DocumentBlock, type GeneratedDocumentFile } from './documentBlocks.ts';
import { embedPictures } from './images.ts';
import { removeControlCharacters } from './plainText.ts';
import { readDocumentContent } from './readContent.ts';
import { writeBesidePage } from './writeBesidePage.ts';
import { DOCUMENT_WRITERS } from './writers.ts';

export interface ExportOptions {
  /** Called with the share of the work done, 0 to 1. */
  onProgress?: (share: number) => void;
  /** Ends the export; the promise then fails with the signal's reason. */
  signal?: AbortSignal;
}

/** Report HTML, the assistant's HTML or plain text as a file of the wanted format. */
export async function generateDocumentFile(
  title: string,
  format: string,
  content: string,
  { onProgress, signal }: ExportOptions = {},
): Promise<GeneratedDocumentFile> {
  const extension = format.toLowerCase().replace(/^\./, '');
  const { html, blocks } = await readDocumentContent(content, (share) => {
    signal?.throwIfAborted();
    onProgress?.(share * READING_SHARE);
  });
  if (blocks.length === 0) throw new Error(tx('Документ пуст. Добавьте содержание и попробуйте снова.'));
  const write = DOCUMENT_WRITERS.get(extension);
  if (!write) throw new Error(tx('Этот формат выгрузки не поддерживается. Выберите PDF, Excel или Word.'));

  const document = await embedPictures(withoutOwnTitle(blocks, title), extension);
  signal?.throwIfAborted();
  onProgress?.(READING_SHARE);
  const file =
    typeof Worker === 'undefined'
      ? await write(cleanTitle(title), document, html)
      : await writeBesidePage({
          format: extension,
          title: cleanTitle(title),
          blocks: document,
          storedContent: html,
          signal,
        });
  onProgress?.(1);
  return file;
}

const READING_SHARE = 0.4;

function cleanTitle(title: string): string {
  return removeControlCharacters(title).trim().slice(0, 160) || tx('Документ');
}

/** The writers print the title themselves. «Акт: Собрать щиток» holds the heading «Собрать щиток». */
function withoutOwnTitle(blocks: DocumentBlock[], title: string): DocumentBlock[] {
  const isSaid = (heading: string) => `: ${title.trim()}`.endsWith(`: ${heading}`);
  const own = blocks.findIndex((block) => block.kind === 'text' && block.level === 1 && isSaid(blockText(block)));
  return blocks.filter((_, index) => index !== own);
}
