/*
 * Carries chat files to storage and back. Storing settles type and name, uploads, and returns the
 * record that describes the file; downloading takes such a record, lets the path choose the source
 * and the nonce decide on decryption, then gives the blob its media type. New files are stored
 * unencrypted, with the nonce "plain". A map kept for the life of the page links stored paths to
 * local object URLs.
 */
import { supabase } from '../../core/backend/client.ts';
import { decryptBytes } from '../../core/chatKeys/primitives.ts';
import { ATTACHMENT_BUCKET } from '../../core/files/attachmentPath.ts';
import { uploadWorkspaceFile } from '../../core/files/uploadWorkspaceFile.ts';
import { decodeImage } from '../../core/images/decodeImage.ts';
import { isExternalAttachmentPath, isPlainAttachment, isVideoNoteName } from './attachmentNames.ts';
import { retypeMediaBlob, videoFileExtension, videoMimeOf } from './mediaTypes.ts';
import type { ChatAttachment } from './messageTypes.ts';

const UNKNOWN_TYPE = 'application/octet-stream';

interface FileDestination {
  conversationId: string;
  workspaceId?: string | null;
  isVideoNote?: boolean;
}

export async function storeChatAttachment(file: File, destination: FileDestination): Promise<ChatAttachment> {
  // Either the caller's flag or the file's own name is enough.
  const isVideoNote = isVideoNoteName(file.name, destination.isVideoNote);
  const type = isVideoNote ? videoMimeOf(file.type) : file.type || UNKNOWN_TYPE;
  // Readers tell a video note by its name.
  const name =
    isVideoNote && !isVideoNoteName(file.name) ? `videonote_${Date.now()}.${videoFileExtension(type)}` : file.name;
  // Without a space the folder is "team-chat/direct/" and the conversation's id; an empty space id
  // counts as none.
  const folder = `team-chat/${destination.workspaceId || 'direct'}/${destination.conversationId}`;
  const stored = await uploadWorkspaceFile(new Blob([file], { type }), folder, name);
  if (stored.error !== undefined) throw new Error(stored.error);
  // Measured after the upload, so a photo that can't be decoded is still sent, merely without
  // width and height.
  const measures = type.startsWith('image/') ? await measurePhoto(file) : {};
  return { name, type, size: file.size, path: stored.path, nonce: 'plain', ...measures };
}

/** Nothing for what this browser can't show. */
async function measurePhoto(file: File): Promise<Pick<ChatAttachment, 'width' | 'height'>> {
  try {
    const { width, height, close } = await decodeImage(file);
    close();
    return { width, height };
  } catch {
    return {};
  }
}

/** Only the encrypted files of older clients need the key. */
export async function downloadChatAttachment(
  key: CryptoKey | null,
  attachment: ChatAttachment,
  cache: RequestCache = 'default',
): Promise<{ blob: Blob; name: string }> {
  const { name, type, path } = attachment;
  // The cache mode reaches only files in the bucket; an external address is fetched with the
  // defaults.
  const fetched = await (isExternalAttachmentPath(path) ? fetchExternalFile(path) : downloadStoredFile(path, cache));
  // The key is looked at only here, so a null key does no harm to a plain file.
  const blob = isPlainAttachment(attachment) ? fetched : await decryptFile(key, fetched, attachment.nonce);
  // The recorded type wins over the blob's own; a decrypted blob has none, so without a recorded
  // type it falls back to the unknown one.
  return { blob: retypeMediaBlob(blob, name, type || blob.type || UNKNOWN_TYPE), name };
}

async function fetchExternalFile(address: string): Promise<Blob> {
  const response = await fetch(address);
  // `fetch` resolves on a 404 too, and its error page would otherwise be handed on as the file.
  if (!response.ok) throw new Error('Не удалось открыть файл');
  return response.blob();
}

async function downloadStoredFile(path: string, cache: RequestCache): Promise<Blob> {
  const { data, error } = await supabase.storage.from(ATTACHMENT_BUCKET).download(path, {}, { cache });
  if (!data) throw new Error(error?.message || 'Не удалось скачать файл');
  return data;
}

async function decryptFile(key: CryptoKey | null, sealed: Blob, nonce: string): Promise<Blob> {
  if (!key) throw new Error('Нет ключа шифрования');
  return new Blob([await decryptBytes(key, new Uint8Array(await sealed.arrayBuffer()), nonce)]);
}

/** Object URLs of what this page has sent, by stored path: the sender's own media shows without a download. */
const localMediaUrls = new Map<string, string>();

export function rememberLocalMediaUrl(path: string, objectUrl: string): void {
  // A later URL for the same path replaces the earlier one.
  if (path && objectUrl) localMediaUrls.set(path, objectUrl);
}

export const localMediaUrl = (path: string): string | undefined => localMediaUrls.get(path);
