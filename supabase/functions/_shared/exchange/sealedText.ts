/*
 * Encrypts texts with AES-GCM for storage and opens them again. Both directions read the key from
 * the environment at each call and pass the workspace id as additional data, so a text sealed for
 * one workspace fails to open for another. What is stored is base64 of the 12-byte nonce followed
 * by the ciphertext and its tag.
 */
import { Buffer } from 'node:buffer';
import { ExchangeFailure } from './otherSystem.ts';

const NONCE_BYTES = 12;

/** Addresses and tokens rest sealed with `EXCHANGE_KEY` and bound to their space: a copy of the table opens nothing. */
export async function seal(text: string, workspaceId: string): Promise<string> {
  const iv = crypto.getRandomValues(new Uint8Array(NONCE_BYTES));
  const sealed = await crypto.subtle.encrypt(cipher(iv, workspaceId), await readKey(), new TextEncoder().encode(text));
  return Buffer.concat([iv, new Uint8Array(sealed)]).toString('base64');
}

export async function unseal(sealed: string, workspaceId: string): Promise<string> {
  // Read outside the `try`, so a missing key keeps its own message.
  const key = await readKey();
  const bytes = new Uint8Array(Buffer.from(sealed, 'base64'));
  try {
    const how = cipher(bytes.slice(0, NONCE_BYTES), workspaceId);
    return new TextDecoder().decode(await crypto.subtle.decrypt(how, key, bytes.slice(NONCE_BYTES)));
  } catch {
    // A damaged text or another workspace's id ends here too.
    throw new ExchangeFailure('stop', 'Ключ сервера изменился. Сохраните подключение заново.');
  }
}

const cipher = (iv: Uint8Array<ArrayBuffer>, workspaceId: string) => ({
  name: 'AES-GCM',
  iv,
  additionalData: new TextEncoder().encode(workspaceId),
});

function readKey() {
  const bytes = new Uint8Array(Buffer.from(process.env.EXCHANGE_KEY ?? '', 'base64'));
  if (bytes.length !== 32) throw new ExchangeFailure('stop', 'Обмен на этом сервере не настроен.');
  return crypto.subtle.importKey('raw', bytes, 'AES-GCM', false, ['encrypt', 'decrypt']);
}
