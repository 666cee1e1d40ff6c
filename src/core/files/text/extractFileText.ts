import { EXTRACTED_TEXT_MAX, fileExtensionOf } from '../kinds.ts';
import { htmlToPlainText } from './htmlToPlainText.ts';
import { readBesidePage } from './readBesidePage.ts';
import { readPlainText } from './readPlainText.ts';

type TextReader = (file: File, signal: AbortSignal) => Promise<string>;

/** A larger file would have to lie in a phone's memory several times over. */
const LARGEST_FILE_READ = 40 * 1024 * 1024;
/** A file that takes longer is built to keep its reader busy, or is no use as text. */
const READING_TIME_MS = 30_000;
/** Enough for the longest text in UTF-8. */
const PLAIN_TEXT_BYTES = 4 * EXTRACTED_TEXT_MAX;
const MARKUP_BYTES = 1024 * 1024;

const readAsText: TextReader = (file) => readPlainText(file.slice(0, PLAIN_TEXT_BYTES));

/** Old Word files are read only when they are really a saved web page or Word's XML. */
const readOldWord: TextReader = async (file) => {
  const text = await readPlainText(file.slice(0, MARKUP_BYTES));
  return /<html|<w:/i.test(text) ? htmlToPlainText(text) : '';
};

// The three large readers come with the first file of their kind (see READERS in scripts/serviceWorkerBuild.ts).
const readPdf: TextReader = async (file, signal) => (await import('./pdfText.ts')).extractPdfText(file, signal);
const readDocx: TextReader = (file, signal) =>
  readBesidePage(new Worker(new URL('./docxWorker.ts', import.meta.url), { type: 'module' }), file, signal);
const readWorkbook: TextReader = (file, signal) =>
  readBesidePage(new Worker(new URL('./spreadsheetWorker.ts', import.meta.url), { type: 'module' }), file, signal);

const READERS: Readonly<Record<string, TextReader>> = {
  txt: readAsText,
  csv: readAsText,
  md: readAsText,
  rtf: readAsText,
  pdf: readPdf,
  doc: readOldWord,
  docx: readDocx,
  xls: readWorkbook,
  xlsx: readWorkbook,
};

/** What an attached file says, for the assistant and the search. Empty when that can't be read; never fails. */
export async function extractFileText(file: File): Promise<string> {
  return (await readFileText(file)) ?? '';
}

/** Null for a file that should have a text and is damaged, locked or too large: whoever chose it should be told. */
export async function readFileText(file: File): Promise<string | null> {
  const read = readerOf(file);
  if (!read) return '';
  if (read !== readAsText && file.size > LARGEST_FILE_READ) return null;
  try {
    return storable((await read(file, AbortSignal.timeout(READING_TIME_MS))).slice(0, EXTRACTED_TEXT_MAX));
  } catch {
    return null;
  }
}

function readerOf({ name, type }: File): TextReader | undefined {
  if (/^(image|audio)\//.test(type) || /\.(avif|bmp|gif|hei[cf]|jpe?g|png|webp)$/i.test(name)) return;
  if (type.startsWith('text/')) return readAsText;
  const extension = fileExtensionOf(name, type);
  return Object.hasOwn(READERS, extension) ? READERS[extension] : undefined;
}

/** The database refuses NUL characters and halves of a character, as the cut may leave them. */
const storable = (text: string): string => text.replace(/\0|\p{Surrogate}/gu, '');
