import { uuidFromBytes } from './ids.ts';

/** The id that a name has on every device: what two people write under it at once is kept once. */
export async function uuidOfName(name: string): Promise<string> {
  return uuidFromBytes((await sha1(new TextEncoder().encode(name))).slice(0, 16), 5);
}

/** Browsers keep their own hashes from pages without a secure address. */
async function sha1(bytes: Uint8Array<ArrayBuffer>): Promise<Uint8Array> {
  if (crypto.subtle) return new Uint8Array(await crypto.subtle.digest('SHA-1', bytes));
  const library = await import('@noble/hashes/legacy.js');
  return library.sha1(bytes);
}
