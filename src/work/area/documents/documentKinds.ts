import { FILE_KIND_LABELS } from '../../../core/files/fileKindLabels.ts';
import { formatFileSize } from '../../../core/files/fileSize.ts';
import { documentFormatKind } from '../../../core/files/kinds.ts';
import { DAY, formatDate } from '../../../core/i18n/formats.ts';
import { tx } from '../../../core/i18n/translate.ts';

/** A row of `documents`: a folder, an uploaded file, or a document that the application has generated. */
export interface WorkspaceDocument {
  id: string;
  workspace_id: string;
  title: string;
  subtitle: string;
  /** A file's extension in lower case, or "folder". */
  format: string;
  /** The text read from an uploaded file, or the markup from which a generated one is made. */
  content: string;
  /** The path in the bucket; empty when no file is stored. */
  file_url: string;
  file_size: number;
  /** Where it came from, such as "камера" or `task:<id>`. */
  source_message: string;
  is_folder: boolean;
  parent_id: string | null;
  is_pinned: boolean;
  is_archived: boolean;
  created_at: string;
  updated_at: string;
}

export const DOCUMENT_TYPE_FILTER_OPTIONS = [
  { value: 'all', label: 'Все типы' },
  { value: 'folder', label: 'Папки' },
  { value: 'photo', label: 'Фото' },
  { value: 'pdf', label: 'ПДФ' },
  { value: 'table', label: 'Таблицы' },
  { value: 'other', label: 'Другие' },
] as const;

export type DocumentTypeFilter = (typeof DOCUMENT_TYPE_FILTER_OPTIONS)[number]['value'];

type Kinded = Pick<WorkspaceDocument, 'format' | 'is_folder'>;

export const isFolderDocument = (doc: Kinded): boolean => doc.is_folder || doc.format === 'folder';

export const documentType = (doc: Kinded): Exclude<DocumentTypeFilter, 'all'> =>
  isFolderDocument(doc) ? 'folder' : documentFormatKind(doc.format);

export const isPhotoDocument = (doc: Kinded): boolean => documentType(doc) === 'photo';

function formatKindLabel(format: string): string {
  if (format === 'folder') return tx('Папка');
  const extension = format.toLowerCase().replace(/^\./, '');
  return tx(Object.hasOwn(FILE_KIND_LABELS, extension) ? FILE_KIND_LABELS[extension] : 'Файл');
}

export function documentKindLabel(doc: Kinded): string {
  if (isFolderDocument(doc)) return tx('Папка');
  return isPhotoDocument(doc) ? `${tx('Фото')} ${doc.format.toUpperCase()}` : formatKindLabel(doc.format);
}

/** «26.12.2026 · 2,4 МБ» */
export const dateAndSize = (doc: WorkspaceDocument): string =>
  `${formatDate(new Date(doc.created_at), DAY)} · ${formatFileSize(doc.file_size)}`;

export const withoutTags = (markup: string): string => markup.replace(/<[^<>]+>/g, ' ');
