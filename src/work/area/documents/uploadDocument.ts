import { logActivity } from '../../../core/activity/logActivity.ts';
import { supabase } from '../../../core/backend/client.ts';
import { ATTACHMENT_BUCKET } from '../../../core/files/attachmentPath.ts';
import { readFileText } from '../../../core/files/text/extractFileText.ts';
import { uploadWorkspaceFile } from '../../../core/files/uploadWorkspaceFile.ts';
import { tx } from '../../../core/i18n/translate.ts';
import { isPhotoDocument, type WorkspaceDocument } from './documentKinds.ts';
import { insertDocument } from './insertDocument.ts';
import { previewPathOf, storePreview } from './photoPreview.ts';

export const UPLOAD_BATCH_MAX = 15;
const FORMAT_MAX = 16;

export interface DocumentPlace {
  workspaceId: string;
  /** Null at the root. */
  parentId: string | null;
}

export interface DocumentUpload extends DocumentPlace {
  /** The id of the new row; the same for every try of one file. */
  id: string;
  source: 'camera' | 'file';
}

export function describeUpload({ name, type }: File, source: DocumentUpload['source']) {
  const [, stem = name, extension] = name.match(/^(.*)\.([^.]+)$/s) ?? [];
  const format = (extension || type.split('/')[1] || 'bin').toLowerCase();
  return {
    title: stem.trim() || (source === 'camera' ? tx('Скан документа') : tx('Документ')),
    format: format === 'jpeg' ? 'jpg' : format.slice(0, FORMAT_MAX),
  };
}

/** Stores a file with its text as a document of the library. Throws when it is not there afterwards. */
export async function uploadDocument(file: File, { id, source, workspaceId, parentId }: DocumentUpload) {
  const { title, format } = describeUpload(file, source);
  const stored = await uploadWorkspaceFile(file, 'documents', file.name || `scan.${format}`, workspaceId);
  if (stored.error !== undefined) throw new Error(stored.error);

  if (isPhotoDocument({ format, is_folder: false })) await storePreview(file, stored.path);
  const text = await readFileText(file);
  let row: WorkspaceDocument | undefined;
  try {
    row = await insertDocument({
      id,
      workspace_id: workspaceId,
      parent_id: parentId,
      title,
      format,
      content: text ?? '',
      file_url: stored.path,
      file_size: file.size,
      source_message: source === 'camera' ? 'камера' : 'файл',
    });
  } finally {
    // The server keeps a file that a document names, so this is safe when only the answer was lost.
    if (row?.file_url !== stored.path) {
      await supabase.storage.from(ATTACHMENT_BUCKET).remove([stored.path, previewPathOf(stored.path)]);
    }
  }
  void logActivity('document', 'created', id, title, { format, source });
  return { isUnread: text === null };
}
