import { EXTRACTED_TEXT_MAX, fileExtensionOf } from '../kinds.ts';
import { extractDocxText } from './docxText.ts';

type TextReader = (file: File) => Promise<string>;

const readAsText: TextReader = (file) => file.text();

const READERS: Readonly<Record<string, TextReader>> = {
  txt: readAsText,
  csv: readAsText,
  md: readAsText,
  rtf: readAsText,
  docx: extractDocxText,
};

/** What an attached file says, for the assistant and the search. Empty when that can't be read; never fails. */
export async function extractFileText(file: File): Promise<string> {
  const extension = fileExtensionOf(file.name, file.type);
  const read = file.type.startsWith('text/') ? readAsText : Object.hasOwn(READERS, extension) && READERS[extension];
  if (!read) return '';
  try {
    return storable((await read(file)).slice(0, EXTRACTED_TEXT_MAX));
  } catch {
    return '';
  }
}

/** The database refuses NUL characters and halves of a character, as the cut may leave them. */
const storable = (text: string): string => text.replace(/\0|\p{Surrogate}/gu, '');
