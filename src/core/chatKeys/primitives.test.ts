/*
 * Runs the key functions against real Web Crypto, with nothing mocked. A CryptoKey shows none of
 * its secret when compared, so equality is judged on exported raw bytes or by what the key can
 * decrypt. Alongside the round trips, the cases pin the stored text forms, because data already
 * written must stay readable.
 */
import { expect, test } from 'vitest';
import * as keys from './primitives.ts';

test('Members derive the same key for a conversation, and another for the next', async () => {
  const raw = async (id: string) => keys.exportRawKey(await keys.deriveTeamConversationKey(id));
  expect(await raw('c1')).toEqual(await raw('c1'));
  expect(await raw('c1')).not.toEqual(await raw('c2'));
});

test('A conversation key opens with the private key it was wrapped for, and with no other', async () => {
  const [anna, boris] = await Promise.all([keys.generateIdentityKeyPair(), keys.generateIdentityKeyPair()]);
  const key = await keys.generateConversationKey();
  const published = keys.publicJwkFromPrivate(await keys.exportPrivateJwk(anna.privateKey));
  const wrapped = await keys.wrapKeyForMember(key, await keys.importPublicIdentityKey(published));
  expect(await keys.exportRawKey(await keys.unwrapKeyWithPrivate(wrapped, anna.privateKey))).toEqual(
    await keys.exportRawKey(key),
  );
  // RSA-OAEP rejects on a foreign key instead of returning wrong bytes, which lets callers treat a
  // failure as "not my key".
  await expect(keys.unwrapKeyWithPrivate(wrapped, boris.privateKey)).rejects.toBeTruthy();
});

test('Sealed values read back, differ each time and refuse a changed key', async () => {
  const key = await keys.backupKeyFromPassword('u1', 'пароль');
  const value = { text: 'Привет 👋' };
  const [first, second] = [await keys.encryptJson(key, value), await keys.encryptJson(key, value)];
  expect(first.ciphertext).not.toBe(second.ciphertext);
  expect(await keys.decryptJson(key, first.ciphertext, first.nonce)).toEqual(value);
  // The password is the same and only the user id differs. The id is the salt, so the keys differ
  // and AES-GCM refuses the ciphertext.
  const other = await keys.backupKeyFromPassword('u2', 'пароль');
  await expect(keys.decryptJson(other, first.ciphertext, first.nonce)).rejects.toBeTruthy();

  // 4 letters times 50,000 make 200,000 characters, or 400,000 bytes in UTF-8. A base64 conversion
  // that passed all bytes as arguments of one call could fail at this size.
  const large = 'ключ'.repeat(50_000);
  expect(await keys.decryptBackupBlob(await keys.encryptToBackupBlob(large, key), key)).toBe(large);
});

test.each([
  ['', null],
  ['без точки', null],
  ['.начало', null],
  ['конец.', null],
  ['n.c.c', { nonce: 'n', ciphertext: 'c.c' }],
])('The backup %j splits into %j', (blob, parts) => expect(keys.splitBackupBlob(blob)).toEqual(parts));

test('The published key has its members in a fixed order', () => {
  expect(keys.publicJwkFromPrivate('{"e":"AQAB","d":"secret","n":"N"}')).toBe(
    '{"kty":"RSA","n":"N","e":"AQAB","alg":"RSA-OAEP-256","ext":true,"key_ops":["encrypt"]}',
  );
  expect(() => keys.publicJwkFromPrivate('{"n":"N"}')).toThrow('private JWK missing n/e');
});
