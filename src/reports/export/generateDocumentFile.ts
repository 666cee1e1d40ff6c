import { FORBIDDEN_IN_FILE_NAMES } from '../../core/files/downloadBlob.ts';
import { tx } from '../../core/i18n/translate.ts';
import { blockText, type DocumentBlock, documentFile, type GeneratedDocumentFile } from './documentBlocks.ts';
import { htmlToDocumentBlocks } from './htmlToBlocks.ts';
import { removeControlCharacters } from './plainText.ts';
import { prepareDocumentHtml } from './prepareHtml.ts';

type Writer = (title: string, blocks: DocumentBlock[], storedContent: string) => Promise<GeneratedDocumentFile>;

const writePdf: Writer = async (...document) => (await import('./pdf/writePdf.ts')).writePdfDocument(...document);
const writeXlsx: Writer = async (...document) => (await import('./xlsx/writeXlsx.ts')).writeXlsxDocument(...document);
const writeDocx: Writer = async (...document) => (await import('./writeDocx.ts')).writeDocxDocument(...document);

const writeHtml: Writer = async (title, blocks, storedContent) => {
  const { renderHtmlDocument } = await import('./renderHtmlDocument.ts');
  return documentFile(renderHtmlDocument(title, blocks), title, 'html', 'text/html;charset=utf-8', storedContent);
};

const writeText: Writer = async (title, blocks, storedContent) => {
  const { writePlainText } = await import('./writePlainText.ts');
  return documentFile(writePlainText(title, blocks), title, 'txt', 'text/plain;charset=utf-8', storedContent);
};

const writeSeparated: Writer = async (title, blocks, storedContent) => {
  const { writeCsv } = await import('./writePlainText.ts');
  return documentFile(writeCsv(title, blocks), title, 'csv', 'text/csv;charset=utf-8', storedContent);
};

/** Each writer and its library load when a document of that format is first made. */
const WRITERS = new Map<string, Writer>([
  ['pdf', writePdf],
  ['xlsx', writeXlsx],
  ['xls', writeXlsx],
  ['docx', writeDocx],
  ['doc', writeDocx],
  ['html', writeHtml],
  ['txt', writeText],
  ['csv', writeSeparated],
]);

/** Report HTML, the assistant's HTML or plain text as a file of the wanted format. */
export async function generateDocumentFile(
  title: string,
  format: string,
  content: string,
): Promise<GeneratedDocumentFile> {
  const writer = WRITERS.get(format.toLowerCase().replace(/^\./, ''));
  const storedContent = prepareDocumentHtml(content);
  const blocks = htmlToDocumentBlocks(storedContent);
  if (blocks.length === 0) throw new Error(tx('Документ пуст. Добавьте содержание и попробуйте снова.'));
  if (!writer) throw new Error(tx('Этот формат выгрузки не поддерживается. Выберите PDF, Excel или Word.'));
  return writer(cleanTitle(title), withoutOwnTitle(blocks, title), storedContent);
}

function cleanTitle(title: string): string {
  const cleaned = removeControlCharacters(title)
    .replace(FORBIDDEN_IN_FILE_NAMES, '_')
    .replace(/[\s.]+$/, '')
    .trim()
    .slice(0, 160);
  return cleaned || tx('Документ');
}

/** The writers print the title themselves. */
function withoutOwnTitle(blocks: DocumentBlock[], title: string): DocumentBlock[] {
  const own = blocks.findIndex(
    (block) => block.kind === 'text' && block.level === 1 && blockText(block) === title.trim(),
  );
  return blocks.filter((_, index) => index !== own);
}
