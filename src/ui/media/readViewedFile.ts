import {
  documentFormatKind,
  fileExtensionOf,
  isImageFile,
  isLegacyOfficeOrHtmlFile,
  isPdfFile,
  isPlainTextFile,
  type NamedFile,
} from '../../core/files/kinds.ts';
import { extractFileText } from '../../core/files/text/extractFileText.ts';
import { readPlainText } from '../../core/files/text/readPlainText.ts';

/** What the viewer can do with a file: show its address, show what was read from it, or only save it. */
export type FileView =
  | { kind: 'photo' | 'loading' | 'unreadable' | 'failed' }
  | { kind: 'pdf'; file: Blob }
  | { kind: 'page' | 'text' | 'table'; content: string };

const MARKUP = /<\/?(?:html|body|p|h1|h2|table)\b/i;

/** How a file is shown before anything was read from it. */
export function firstFileView(file: NamedFile): FileView {
  if (isImageFile(file)) return { kind: 'photo' };
  const isRead = isPdfFile(file) || isTable(file) || isLegacyOfficeOrHtmlFile(file) || isPlainTextFile(file);
  return { kind: isRead ? 'loading' : 'unreadable' };
}

const isTable = ({ name, type }: NamedFile): boolean => documentFormatKind(fileExtensionOf(name, type)) === 'table';

export async function readViewedFile(file: NamedFile, src: string): Promise<FileView> {
  try {
    const response = await fetchFile(src);
    const bytes = await response.blob();
    // The type is ours: a web page that somebody named .pdf must not run in the application's origin.
    if (isPdfFile(file)) return await viewPdf(new File([bytes], 'file.pdf', { type: 'application/pdf' }));
    const content = await readPlainText(bytes);
    const isBinary = content.includes('\0');
    // No browser draws the tables of a workbook, be it in XML.
    if (isBinary ? isTable(file) : /<(?:\w+:)?Workbook\b/.test(content)) {
      return view('table', await extractFileText(new File([bytes], 'file.xls')));
    }
    // Old office files may hold a web page, and may hold bytes that nobody can read.
    if (isBinary) return { kind: 'unreadable' };
    // Accounting programs save plain text under the names of office files, too.
    const isPage = (isLegacyOfficeOrHtmlFile(file) ? /<[a-z!][^<>]*>/i : MARKUP).test(content);
    if (isPage) return { kind: 'page', content };
    return { kind: isTable(file) ? 'table' : 'text', content };
  } catch {
    return { kind: 'failed' };
  }
}

/** Browsers of phones leave the frame of a PDF file blank. */
export const canShowPdf = (): boolean => navigator.pdfViewerEnabled !== false;

async function viewPdf(file: File): Promise<FileView> {
  if (canShowPdf()) return { kind: 'pdf', file };
  return view('text', await extractFileText(file));
}

const view = (kind: 'text' | 'table', content: string): FileView =>
  content ? { kind, content } : { kind: 'unreadable' };

/** An expired address answers too, with an error that must not be taken for the file. */
export async function fetchFile(src: string): Promise<Response> {
  const response = await fetch(src);
  if (!response.ok) throw new Error(`The file's address answered with status ${response.status}`);
  return response;
}
