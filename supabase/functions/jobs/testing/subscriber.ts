/*
 * Plays the browser's side of web push for tests: it makes a subscription whose endpoint lies at
 * the peer, finds the requests that arrived there, and opens them with the private key and secret
 * that never leave this function.
 */
import { createDecipheriv, createECDH, hkdfSync, randomBytes, randomUUID } from 'node:crypto';
import type { ReceivedRequest, SecurePeer } from '../../_shared/testing/securePeer.ts';

/** A browser's subscription at the peer, with the keys to read what arrives. Its path begins with `status`. */
export function createSubscriber(peer: SecurePeer, status = 201) {
  const keys = createECDH('prime256v1');
  const auth = randomBytes(16);
  const path = `/${status}/${randomUUID()}`;
  const p256dh = keys.generateKeys('base64url');

  const key = (secret: ArrayBuffer | Buffer, salt: Uint8Array, info: Uint8Array | string, length: number) =>
    Buffer.from(hkdfSync('sha256', new Uint8Array(secret), salt, info, length));
  return {
    subscription: { endpoint: peer.address + path, keys: { p256dh, auth: auth.toString('base64url') } },
    pushes: () => peer.received.filter((request) => request.path === path),
    read({ body }: ReceivedRequest) {
      // The body starts with 16 bytes of salt and 4 of record size; byte 20 holds the length of
      // the sender's key. With a key of 65 bytes the sealed part begins at 86.
      const salt = body.subarray(0, 16);
      const sender = body.subarray(21, 21 + body[20]);
      const sealed = body.subarray(21 + body[20]);
      const info = Buffer.concat([Buffer.from('WebPush: info\0'), keys.getPublicKey(), sender]);
      const shared = key(keys.computeSecret(sender), auth, info, 32);
      const opener = createDecipheriv(
        'aes-128-gcm',
        key(shared, salt, 'Content-Encoding: aes128gcm\0', 16),
        key(shared, salt, 'Content-Encoding: nonce\0', 12),
      );
      opener.setAuthTag(sealed.subarray(-16));
      const text = Buffer.concat([opener.update(sealed.subarray(0, -16)), opener.final()]).toString();
      // The last record ends its text with the byte 2, and padding may follow it.
      return JSON.parse(text.slice(0, text.lastIndexOf('\u0002')));
    },
  };
}
