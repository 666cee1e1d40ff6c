export const ATTACHMENT_BUCKET = 'chat-attachments';

/** A file's address in the bucket: open to all, signed, or for signed-in people. */
const STORAGE_PREFIXES = ['public', 'sign', 'authenticated'].map(
  (access) => `/storage/v1/object/${access}/${ATTACHMENT_BUCKET}/`,
);

/** Where a reference's file lies in the bucket; null when it lies elsewhere or the reference is no file at all. */
export function attachmentStoragePath(reference: string): string | null {
  if (!reference || isSitePath(reference)) return null;
  if (!/^[a-z][a-z\d+.-]*:/i.test(reference)) return reference.replace(/^\//, '') || null;
  if (!isWebAddress(reference)) return null;
  try {
    const { pathname } = new URL(reference);
    const prefix = STORAGE_PREFIXES.find((known) => pathname.includes(known));
    return prefix ? decodeURIComponent(pathname.slice(pathname.indexOf(prefix) + prefix.length)) : null;
  } catch {
    return null;
  }
}

export function isWebAddress(reference: string): boolean {
  return /^https?:\/\//i.test(reference);
}

/** Pictures that come with the application. */
export function isSitePath(reference: string): boolean {
  return reference.startsWith('/stickers/');
}
