/*
 * Checks which addresses count as public and how `outsideFetch` treats them, against a TLS peer on
 * this machine and a small name server. By default the loopback address is refused, so tests that
 * want an answer pass `reach`, and the others expect a refusal.
 */
import { createSocket } from 'node:dgram';
import dns from 'node:dns/promises';
import { once } from 'node:events';
import { afterAll, describe, expect, onTestFinished, test } from 'vitest';
import { outsideFetch, type Reach } from './outsideFetch.ts';
import { isPublicAddress } from './publicAddress.ts';
import { startSecurePeer } from './testing/securePeer.ts';

/**
 * Started while the file loads, not in a hook, because `test.each` below needs its address when
 * the tests are collected.
 */
const peer = await startSecurePeer(({ path }) => {
  if (path === '/moved') return { status: 302, headers: { location: '/secret' }, text: 'moved' };
  // 3,000,000 bytes exceed the default limit of 2,097,152.
  return { status: 200, text: path === '/long' ? 'x'.repeat(3_000_000) : 'hello' };
});
afterAll(() => peer.close());
const reach: Reach = { allows: (address) => address === '127.0.0.1', certificate: peer.certificate };

test.each([
  ['8.8.8.8', true],
  ['172.15.0.1', true],
  ['2a00:1450:4010::1', true],
  ['127.0.0.1', false],
  ['10.1.2.3', false],
  ['172.16.0.1', false],
  ['192.168.1.1', false],
  ['169.254.169.254', false],
  ['100.64.0.1', false],
  ['0.0.0.0', false],
  ['255.255.255.255', false],
  ['::1', false],
  ['::ffff:127.0.0.1', false],
  ['::ffff:8.8.8.8', false],
  ['64:ff9b::7f00:1', false],
  ['fe80::1', false],
  ['fd00::1', false],
  ['2002:7f00:1::', false],
  ['localhost', false],
])('%s is public: %s', (address, expected) => expect(isPublicAddress(address)).toBe(expected));

describe('an outside address', () => {
  test.each([peer.address, 'https://2130706433/', 'https://0x7f.1/', 'https://[::1]/', 'https://[::ffff:7f00:1]/'])(
    '%s leads into our own network',
    async (address) => {
      await expect(outsideFetch(address)).rejects.toThrow('the address is not a public one');
      // Nothing may have arrived, so this has to run before the tests that do reach the shared
      // peer.
      expect(peer.received).toEqual([]);
    },
  );

  test('is called by https only', async () => {
    await expect(outsideFetch('http://8.8.8.8/')).rejects.toThrow('only https');
    await expect(outsideFetch('file:///etc/passwd')).rejects.toThrow('only https');
  });

  test('answers, but sends nobody on and never without an end', async () => {
    expect(await outsideFetch(`${peer.address}/`, { method: 'POST', body: 'hi' }, reach)).toEqual({
      status: 200,
      body: Buffer.from('hello'),
    });
    expect(peer.received.at(-1)?.body.toString()).toBe('hi');
    expect((await outsideFetch(`${peer.address}/moved`, {}, reach)).status).toBe(302);
    expect(peer.received.at(-1)?.path).toBe('/moved');
    await expect(outsideFetch(`${peer.address}/long`, {}, reach)).rejects.toThrow('the answer is too long');
  });

  test('needs a certificate that is trusted', async () => {
    // The address is allowed but the certificate is not passed on, so only the TLS handshake can
    // fail.
    await expect(outsideFetch(peer.address, {}, { allows: reach.allows })).rejects.toThrow(/self.signed/);
  });

  test('is judged by where its name leads', async () => {
    await serveName('inside.example', [10, 1, 2, 3]);
    await expect(outsideFetch('https://inside.example/')).rejects.toThrow('the address is not a public one');
  });
});

/** A name server on this machine that knows one name. */
async function serveName(name: string, address: number[]): Promise<void> {
  const socket = createSocket('udp4');
  socket.on('message', (question, from) => {
    // The name starts behind the 12-byte header and ends with a zero byte; two bytes each of type
    // and class follow. The low byte of the type is 1 for IPv4.
    const end = question.indexOf(0, 12) + 5;
    const isIPv4 = question[end - 3] === 1;
    // Skips the first length byte and turns the next one into a dot, which suits names of two
    // labels.
    const isKnown = question.toString('latin1', 13, end - 5).replace(/[^\w]/, '.') === name && isIPv4;
    const head = [...question.subarray(0, 2), 0x81, 0x80, 0, 1, 0, isKnown ? 1 : 0, 0, 0, 0, 0];
    // Points back to the name at offset 12, then gives type, class, a lifetime of 0 and four
    // address bytes. An IPv6 question gets no record, and the IPv4 answer alone decides.
    const answer = isKnown ? [0xc0, 12, 0, 1, 0, 1, 0, 0, 0, 0, 0, 4, ...address] : [];
    socket.send(Buffer.from([...head, ...question.subarray(12, end), ...answer]), from.port, from.address);
  });
  socket.bind(0, '127.0.0.1');
  await once(socket, 'listening');
  // The servers are set for the whole module, so they are put back when the test ends.
  const before = dns.getServers();
  dns.setServers([`127.0.0.1:${socket.address().port}`]);
  onTestFinished(() => {
    dns.setServers(before);
    socket.close();
  });
}
