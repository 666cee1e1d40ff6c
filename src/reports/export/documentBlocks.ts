import { FORBIDDEN_IN_FILE_NAMES } from '../../core/files/downloadBlob.ts';
import { tx } from '../../core/i18n/translate.ts';

/** A document as every writer gets it: text, pictures and tables in reading order. */
export type DocumentBlock = TextBlock | ImageBlock | TableBlock;

export interface DocumentRun {
  text: string;
  bold?: boolean;
  italics?: boolean;
  link?: string;
}

export interface TextBlock {
  kind: 'text';
  runs: DocumentRun[];
  /** 0 for a paragraph, 1 to 6 for a heading. */
  level: number;
}

export interface ImageBlock {
  kind: 'image';
  source: string;
  alt: string;
  /** Loaded for the formats that embed pictures. */
  picture?: DocumentPicture;
}

export interface DocumentPicture {
  dataUrl: string;
  kind: 'png' | 'jpg';
  width: number;
  height: number;
}

export interface TableBlock {
  kind: 'table';
  /** Each row holds exactly `columns` cells; slots that no cell begins in hold fillers. */
  rows: DocumentCell[][];
  columns: number;
  headerRows: number;
  signature: boolean;
}

export interface DocumentCell {
  text: string;
  colSpan: number;
  rowSpan: number;
  header: boolean;
  numeric: boolean;
  value?: string;
  type?: string;
  /** On fillers: the slot lies under another cell's span. */
  covered?: boolean;
}

export interface GeneratedDocumentFile {
  blob: Blob;
  file: File;
  ext: 'pdf' | 'xlsx' | 'docx' | 'html' | 'txt' | 'csv';
  mimeType: string;
  /** The prepared HTML, kept with the document so that it can be previewed and exported again. */
  storedContent: string;
}

export function blockText(block: TextBlock): string {
  return block.runs
    .map((run) => run.text)
    .join('')
    .trim();
}

export function isTable(block: DocumentBlock): block is TableBlock {
  return block.kind === 'table';
}

/** Wide tables turn the pages of every format. */
export function needsLandscape(blocks: DocumentBlock[]): boolean {
  return blocks.some((block) => isTable(block) && block.columns >= 7);
}

/** A row of the library holds no more. A longer document is kept as its file alone. */
const LONGEST_STORED_CONTENT = 2_000_000;

export function documentFile(
  content: BlobPart,
  title: string,
  ext: GeneratedDocumentFile['ext'],
  mimeType: string,
  storedContent: string,
): GeneratedDocumentFile {
  const blob = new Blob([content], { type: mimeType });
  const file = new File([blob], `${fileNameOf(title)}.${ext}`, { type: mimeType });
  return {
    blob,
    file,
    ext,
    mimeType,
    storedContent: storedContent.length <= LONGEST_STORED_CONTENT ? storedContent : '',
  };
}

/** A title is printed as it was written; only the file's name gives up what file systems refuse. */
const fileNameOf = (title: string): string =>
  title.replace(FORBIDDEN_IN_FILE_NAMES, '_').replace(/[\s.]+$/, '') || tx('Документ');
