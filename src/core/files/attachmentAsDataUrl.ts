import { supabase } from '../backend/client.ts';
import { bytesToBase64 } from '../chatKeys/base64.ts';
import { ATTACHMENT_BUCKET, attachmentStoragePath, isWebAddress } from './attachmentPath.ts';

/** Larger files are sent by their address. */
const INLINE_MAX_BYTES = 3_500_000;

/** The whole file as a `data:` address, for sending it along; null when it is too large or can't be had. */
export async function attachmentAsDataUrl(reference: string, fallbackType = 'image/jpeg'): Promise<string | null> {
  if (reference.startsWith('data:')) return reference;
  try {
    const file = await readAttachmentFile(reference);
    if (!file || file.size > INLINE_MAX_BYTES) return null;
    const bytes = new Uint8Array(await file.arrayBuffer());
    return `data:${file.type || fallbackType};base64,${bytesToBase64(bytes)}`;
  } catch {
    return null;
  }
}

/** The bytes behind a storage path or a web address; null when they are not to be had. */
export async function readAttachmentFile(reference: string): Promise<Blob | null> {
  const path = attachmentStoragePath(reference);
  if (path) return (await supabase.storage.from(ATTACHMENT_BUCKET).download(path)).data;
  if (!isWebAddress(reference)) return null;
  const answer = await fetch(reference);
  return answer.ok ? answer.blob() : null;
}
