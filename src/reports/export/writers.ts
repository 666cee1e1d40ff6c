/*
 * Finds the writer for a format by its key. All writers take the same three arguments and end in a
 * `GeneratedDocumentFile`, so callers need not know which one they got. The old names `xls` and
 * `doc` lead to the writers of the newer formats, and the file then carries the extension `xlsx`
 * or `docx`.
 */
import { type DocumentBlock, documentFile, type GeneratedDocumentFile } from './documentBlocks.ts';

type Writer = (title: string, blocks: DocumentBlock[], storedContent: string) => Promise<GeneratedDocumentFile>;

/**
 * The arguments are passed on as they come, so `writePdfDocument` has to keep the order of
 * `Writer`.
 */
const writePdf: Writer = async (...document) => (await import('./pdf/writePdf.ts')).writePdfDocument(...document);
const writeXlsx: Writer = async (...document) => (await import('./xlsx/writeXlsx.ts')).writeXlsxDocument(...document);
const writeDocx: Writer = async (...document) => (await import('./writeDocx.ts')).writeDocxDocument(...document);

/**
 * `renderHtmlDocument` returns a bare string; the name, extension and type of the file are added
 * here.
 */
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
export const DOCUMENT_WRITERS: ReadonlyMap<string, Writer> = new Map([
  ['pdf', writePdf],
  ['xlsx', writeXlsx],
  ['xls', writeXlsx],
  ['docx', writeDocx],
  ['doc', writeDocx],
  ['html', writeHtml],
  ['txt', writeText],
  ['csv', writeSeparated],
]);
