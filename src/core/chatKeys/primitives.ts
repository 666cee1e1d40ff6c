/*
 * Derives, generates, wraps and serialises the keys of the chat on top of Web Crypto. Conversation
 * keys are AES-GCM keys that travel in two forms: encrypted with a member's RSA public key, or
 * sealed under that person's password-derived backup key. Both ways export the raw key first and
 * import it again after opening, so the keys have to stay extractable. Sealing of messages, keys
 * and backup texts all runs through encryptBytes and decryptBytes, and a wrong key shows up as a
 * rejected promise. Nothing is cached or stored here.
 */
import { CHAT_KEY_MATERIAL } from '../appIdentity.ts';
import { base64ToBytes, bytesToBase64 } from './base64.ts';

/**
 * The ciphers, labels and text forms of the chat keys. Stored keys and messages depend on each of them: another client
 * reads what this one wrote.
 */
const BACKUP_KEY_INFO = 'doroz-chat-backup-v1';
/**
 * Despite its wording this selects no cipher: it goes into HKDF as the info input, and another
 * text would yield another key.
 */
const TEAM_KEY_INFO = 'aes-gcm-256';
const AES = { name: 'AES-GCM', length: 256 } as const;
const RSA = { name: 'RSA-OAEP', hash: 'SHA-256' } as const;

type Bytes = Uint8Array<ArrayBuffer>;

/**
 * Both fields are base64, and the ciphertext ends with the 16-byte GCM tag. A sealed 32-byte key
 * is thus 48 bytes, or 64 characters, beside a 12-byte nonce of 16 characters.
 */
export interface SealedText {
  ciphertext: string;
  nonce: string;
}

const utf8 = (text: string): Bytes => new TextEncoder().encode(text);

/** Every member derives the same key from the conversation's id. */
export function deriveTeamConversationKey(conversationId: string): Promise<CryptoKey> {
  return deriveKey(CHAT_KEY_MATERIAL, conversationId, TEAM_KEY_INFO);
}

/** The same password opens the person's backups on every device. */
export function backupKeyFromPassword(userId: string, password: string): Promise<CryptoKey> {
  return deriveKey(password, userId, BACKUP_KEY_INFO);
}

/**
 * Deterministic: equal material, salt and info give an equal key, so nothing but these inputs is
 * needed to get it back.
 */
async function deriveKey(material: string, salt: string, info: string): Promise<CryptoKey> {
  // Web Crypto accepts HKDF material only as non-extractable; passing true here would make the
  // import fail.
  const base = await crypto.subtle.importKey('raw', utf8(material), 'HKDF', false, ['deriveKey']);
  const derivation = { name: 'HKDF', hash: 'SHA-256', salt: utf8(salt), info: utf8(info) };
  return crypto.subtle.deriveKey(derivation, base, AES, true, ['encrypt', 'decrypt']);
}

export function generateConversationKey(): Promise<CryptoKey> {
  return crypto.subtle.generateKey(AES, true, ['encrypt', 'decrypt']);
}

export async function exportRawKey(key: CryptoKey): Promise<Bytes> {
  return new Uint8Array(await crypto.subtle.exportKey('raw', key));
}

/**
 * Extractable by default because an unwrapped conversation key is exported again when it is shared
 * with members or sealed for a new backup.
 */
export function importAesKey(raw: Bytes, extractable = true): Promise<CryptoKey> {
  return crypto.subtle.importKey('raw', raw, AES, extractable, ['encrypt', 'decrypt']);
}

export function generateIdentityKeyPair(): Promise<CryptoKeyPair> {
  // The exponent bytes are big-endian: 1, 0, 1 is 65537, which a JWK writes as "AQAB".
  const parameters = { ...RSA, modulusLength: 2048, publicExponent: new Uint8Array([1, 0, 1]) };
  return crypto.subtle.generateKey(parameters, true, ['encrypt', 'decrypt']);
}

export async function exportPrivateJwk(key: CryptoKey): Promise<string> {
  return JSON.stringify(await crypto.subtle.exportKey('jwk', key));
}

/** The published form; the order of its members is part of it. */
export function publicJwkFromPrivate(privateJwk: string): string {
  // Picking members by name leaves out d and the other private parts, so they can't reach the
  // published text.
  const { kty = 'RSA', n, e, alg = 'RSA-OAEP-256' } = JSON.parse(privateJwk) as JsonWebKey;
  if (!n || !e) throw new Error('private JWK missing n/e');
  // key_ops is written anew, since the private key's own list says "decrypt" and importing it for
  // "encrypt" would be refused.
  return JSON.stringify({ kty, n, e, alg, ext: true, key_ops: ['encrypt'] });
}

/**
 * Not an async function, so malformed JSON throws at once instead of rejecting. A caller needs the
 * call itself inside its try, as wrapFor has it.
 */
export function importPublicIdentityKey(jwk: string): Promise<CryptoKey> {
  return crypto.subtle.importKey('jwk', JSON.parse(jwk), RSA, true, ['encrypt']);
}

export function importPrivateIdentityKey(jwk: string): Promise<CryptoKey> {
  return crypto.subtle.importKey('jwk', JSON.parse(jwk), RSA, true, ['decrypt']);
}

/**
 * With a 2048-bit modulus and SHA-256, OAEP holds at most 256 - 2*32 - 2 = 190 bytes. The raw
 * 32-byte key fits; longer data would not.
 */
export async function wrapKeyForMember(key: CryptoKey, memberKey: CryptoKey): Promise<string> {
  return bytesToBase64(new Uint8Array(await crypto.subtle.encrypt(RSA, memberKey, await exportRawKey(key))));
}

export async function unwrapKeyWithPrivate(wrapped: string, privateKey: CryptoKey): Promise<CryptoKey> {
  return importAesKey(new Uint8Array(await crypto.subtle.decrypt(RSA, privateKey, base64ToBytes(wrapped))));
}

export async function encryptBytes(key: CryptoKey, bytes: Bytes): Promise<{ cipher: Bytes; nonce: string }> {
  // A fresh nonce for each call is essential: GCM loses its protection when one key seals two
  // texts under the same nonce.
  const iv = crypto.getRandomValues(new Uint8Array(12));
  const cipher = new Uint8Array(await crypto.subtle.encrypt({ name: AES.name, iv }, key, bytes));
  return { cipher, nonce: bytesToBase64(iv) };
}

/**
 * Rejects when the key, nonce or ciphertext doesn't match, because GCM checks its tag before
 * giving out plaintext. Trying candidate keys on a message relies on this.
 */
export async function decryptBytes(key: CryptoKey, cipher: Bytes, nonce: string): Promise<Bytes> {
  return new Uint8Array(await crypto.subtle.decrypt({ name: AES.name, iv: base64ToBytes(nonce) }, key, cipher));
}

export async function encryptJson(key: CryptoKey, value: unknown): Promise<SealedText> {
  const { cipher, nonce } = await encryptBytes(key, utf8(JSON.stringify(value)));
  return { ciphertext: bytesToBase64(cipher), nonce };
}

export async function decryptJson(key: CryptoKey, ciphertext: string, nonce: string): Promise<unknown> {
  return JSON.parse(new TextDecoder().decode(await decryptBytes(key, base64ToBytes(ciphertext), nonce)));
}

export async function wrapKeyWithBackup(key: CryptoKey, backupKey: CryptoKey): Promise<SealedText> {
  const { cipher, nonce } = await encryptBytes(backupKey, await exportRawKey(key));
  return { ciphertext: bytesToBase64(cipher), nonce };
}

export async function unwrapKeyWithBackup(sealed: SealedText, backupKey: CryptoKey): Promise<CryptoKey> {
  return importAesKey(await decryptBytes(backupKey, base64ToBytes(sealed.ciphertext), sealed.nonce));
}

export function joinBackupBlob({ nonce, ciphertext }: SealedText): string {
  return `${nonce}.${ciphertext}`;
}

/**
 * Only the first dot separates, as base64 contains none. "ab.cd" has its dot at 2 and gives "ab"
 * and "cd"; a missing blob counts as -1, and a dot at either end means that a half is absent, so
 * both give null.
 */
export function splitBackupBlob(blob: string | null | undefined): SealedText | null {
  const dot = blob?.indexOf('.') ?? -1;
  if (!blob || dot <= 0 || dot === blob.length - 1) return null;
  return { nonce: blob.slice(0, dot), ciphertext: blob.slice(dot + 1) };
}

export async function encryptToBackupBlob(text: string, backupKey: CryptoKey): Promise<string> {
  const { cipher, nonce } = await encryptBytes(backupKey, utf8(text));
  return joinBackupBlob({ nonce, ciphertext: bytesToBase64(cipher) });
}

export async function decryptBackupBlob(blob: string, backupKey: CryptoKey): Promise<string> {
  const sealed = splitBackupBlob(blob);
  // Unlike splitBackupBlob, this throws on a malformed blob; restorePrivateKeyFromBackup turns
  // that into null, just as it does for a wrong key.
  if (!sealed) throw new Error('bad backup blob');
  return new TextDecoder().decode(await decryptBytes(backupKey, base64ToBytes(sealed.ciphertext), sealed.nonce));
}
