import { supabase } from '../backend/client.ts';
import { readSettings } from '../backend/settings.ts';
import { tx } from '../i18n/translate.ts';
import { ATTACHMENT_BUCKET } from './attachmentPath.ts';

const MEGABYTE = 1024 * 1024;

export type UploadResult = { url: string; path: string; error?: undefined } | { error: string; path?: undefined };

/** Stores a file for the members of a space or a chat. Both parts of the answer are its path in the bucket. */
export async function uploadWorkspaceFile(
  body: Blob | ArrayBuffer | Uint8Array<ArrayBuffer>,
  folder = 'files',
  fileName?: string,
  workspaceId?: string | null,
): Promise<UploadResult> {
  const name = fileName || (body instanceof File && body.name) || 'file.bin';
  const place = filePlace(folder.replace(/^\/+|\/+$/g, ''), workspaceId);
  if (!place) return { error: tx('Нет пространства для загрузки файла') };
  // A refusal in the middle of an upload looks like a broken connection.
  const size = body instanceof Blob ? body.size : body.byteLength;
  if (size > readSettings().fileMegabytes * MEGABYTE) return { error: tx('Файл слишком большой') };
  const path = `${place}/${Date.now()}-${Math.random().toString(36).slice(2)}.${fileExtension(name)}`;
  // Raw bytes would be stored as text.
  const contentType = (body instanceof Blob && body.type) || 'application/octet-stream';
  try {
    const { error } = await supabase.storage.from(ATTACHMENT_BUCKET).upload(path, body, { contentType });
    // The path is this file's alone: what is there already came when the browser sent the request the first time.
    const isStored = !error || (error as { statusCode?: string }).statusCode === '409';
    return isStored ? { url: path, path } : { error: error.message };
  } catch (failure) {
    return { error: failure instanceof Error ? failure.message : String(failure) };
  }
}

/** The bucket's rights follow the first folder: a chat's files belong to its members, all others to a space. */
function filePlace(folder: string, workspaceId?: string | null): string | null {
  if (folder.startsWith('team-chat/')) return folder;
  if (workspaceId) return `${workspaceId}/${folder}`;
  return folder === 'generated' ? folder : null;
}

export function fileExtension(name: string): string {
  const extension = name.includes('.') ? name.slice(name.lastIndexOf('.') + 1) : '';
  return extension.replace(/[^a-z\d]/gi, '').slice(0, 32) || 'bin';
}
