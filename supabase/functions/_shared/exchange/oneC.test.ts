/*
 * Runs oneC's list against a test server whose pages never end, and expects the failure about too
 * much data.
 */
import { afterAll, expect, test } from 'vitest';
import { type SecurePeer, startSecurePeer } from '../testing/securePeer.ts';
import { oneC } from './oneC.ts';

let peer: SecurePeer | undefined;
afterAll(() => peer?.close());

test('a base that sends record after record of rubbish is left before it fills the memory', async () => {
  // The limit is 64,000,000 letters, so pages of slightly over 900,000 pass it at the 72nd
  // request, long before the limit of 500 records.
  const rubbish = 'я'.repeat(900_000);
  peer = await startSecurePeer(({ body }) => {
    // The first cursor is null, which Number turns into 0, so pages count from 1.
    const page = Number(JSON.parse(body.toString()).cursor) + 1;
    const items = [{ id: String(page), version: '1', data: { title: 'Кабель', notes: rubbish } }];
    return { status: 200, text: JSON.stringify({ items, nextCursor: String(page) }) };
  });
  const access = { provider: '1c', entity: 'tasks', token: '', group_id: null, responsible_id: null } as const;
  const reach = { allows: () => true, certificate: peer.certificate };
  await expect(oneC({ ...access, endpoint: peer.address }, reach).list()).rejects.toThrow('слишком много данных');
  expect(peer.received.length).toBeLessThan(100);
});
