import { supabase } from '../backend/client.ts';
import { ATTACHMENT_BUCKET, attachmentStoragePath, isSitePath, isWebAddress } from './attachmentPath.ts';

const SIGNED_FOR_SECONDS = 3600;
const CACHED_FOR_MS = 50 * 60_000;

const signedUrlCache = new Map<string, { url: string; expires: number }>();

/**
 * An address that shows the file. References come from other people, so one that is neither a file nor an address of a
 * harmless kind, such as "javascript:…", gives an empty text.
 */
export async function resolveAttachmentUrl(reference: string): Promise<string> {
  const path = attachmentStoragePath(reference);
  if (!path) return isHarmless(reference) ? reference : '';
  // Browsers skip blanks and tabs in a scheme, so " javascript:…" is no bare path either.
  const unsigned = isHarmless(reference) || !reference.includes(':') ? reference : '';
  const cached = signedUrlCache.get(path);
  if (cached && cached.expires > Date.now()) return cached.url;
  try {
    const { data } = await supabase.storage.from(ATTACHMENT_BUCKET).createSignedUrl(path, SIGNED_FOR_SECONDS);
    if (!data?.signedUrl) return unsigned;
    signedUrlCache.set(path, { url: data.signedUrl, expires: Date.now() + CACHED_FOR_MS });
    return data.signedUrl;
  } catch {
    return unsigned;
  }
}

function isHarmless(reference: string): boolean {
  return isWebAddress(reference) || isSitePath(reference) || /^(data|blob):/i.test(reference);
}
