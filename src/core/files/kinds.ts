/** The longest text that is kept from one attached file. */
export const EXTRACTED_TEXT_MAX = 16_000;

/** A file as it is judged: by its name and its MIME type, either of which may be empty. */
export interface NamedFile {
  name?: string | null;
  type?: string | null;
}

const EXTENSION_MAX = 8;

const extensionIn = (name: string | null | undefined): string => {
  const text = name ?? '';
  return text.includes('.') ? text.slice(text.lastIndexOf('.') + 1).toLowerCase() : '';
};

const typeOf = ({ type }: NamedFile): string => (type ?? '').toLowerCase();

const hasExtension = ({ name }: NamedFile, extensions: string): boolean =>
  extensions.split(' ').includes(extensionIn(name));

/** The extension that selects a file's reader. */
export function fileExtensionOf(name: string | null | undefined, mimeType: string | null | undefined): string {
  const extension = extensionIn(name);
  if (extension && extension.length <= EXTENSION_MAX) return extension;
  const type = (mimeType ?? '').toLowerCase();
  if (type.includes('pdf')) return 'pdf';
  if (/wordprocessingml|msword/.test(type)) return 'docx';
  if (/spreadsheet|excel/.test(type)) return 'xlsx';
  return type.startsWith('text/') ? 'txt' : extension;
}

export const isImageFile = (file: NamedFile): boolean =>
  typeOf(file).startsWith('image/') || hasExtension(file, 'png jpg jpeg gif webp bmp svg');

export const isPdfFile = (file: NamedFile): boolean => typeOf(file).includes('pdf') || hasExtension(file, 'pdf');

/** Old office formats often hold a web page; the viewer shows them as one when their text looks like markup. */
export const isLegacyOfficeOrHtmlFile = (file: NamedFile): boolean =>
  /msword|ms-excel|html/.test(typeOf(file)) || hasExtension(file, 'doc xls htm html');

export const isPlainTextFile = (file: NamedFile): boolean =>
  typeOf(file).startsWith('text/') || hasExtension(file, 'txt md csv json');

export type DocumentFormatKind = 'photo' | 'pdf' | 'table' | 'other';

/** The group under which the document library files an extension. */
export function documentFormatKind(extension: string | null | undefined): DocumentFormatKind {
  const file = { name: `.${extension ?? ''}` };
  if (hasExtension(file, 'jpg jpeg png webp heic heif gif bmp')) return 'photo';
  if (hasExtension(file, 'pdf')) return 'pdf';
  return hasExtension(file, 'xls xlsx csv') ? 'table' : 'other';
}

const KIND_LABELS: [concerns: (file: NamedFile) => boolean, label: string][] = [
  [(file) => typeOf(file).startsWith('image/'), 'Фото'],
  [(file) => typeOf(file).startsWith('video/'), 'Видео'],
  [(file) => typeOf(file).startsWith('audio/'), 'Голос'],
  [isPdfFile, 'PDF'],
  [(file) => typeOf(file).includes('sheet') || hasExtension(file, 'xls xlsx'), 'Таблица'],
  [(file) => typeOf(file).includes('word') || hasExtension(file, 'doc docx'), 'Документ'],
  [(file) => typeOf(file).includes('text') || hasExtension(file, 'txt md csv'), 'Текст'],
];

/** The short word under which an attachment is shown. */
export function attachmentKindLabel(type: string | null | undefined, name: string | null | undefined): string {
  const label = KIND_LABELS.find(([concerns]) => concerns({ name, type }))?.[1];
  const extension = extensionIn(name);
  return label ?? (extension && extension.length <= 5 ? extension.toUpperCase() : 'Файл');
}

/** A photo that vanishes after it was seen. */
export const isEphemeralMedia = (viewOnce?: boolean | null, timerSec?: number | null): boolean =>
  Boolean(viewOnce) || (timerSec ?? 0) > 0;
