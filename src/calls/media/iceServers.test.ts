/*
 * Checks how ICE servers are merged and cached, and how the connection path is read from stats.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { connectionPathFromStats } from './connectionPath.ts';
import { getIceServers, mergeIceServers } from './iceServers.ts';

vi.mock('../../core/backend/client.ts', () => ({ supabase: {} }));
afterEach(() => vi.useRealTimers());

const relay = { urls: 'turn:relay.test:3478', username: 'anna', credential: 'secret' };

test('a relay is tried on both transports, and no server twice', () => {
  // The same two addresses in another order count as one server, and the entry with an empty
  // address is dropped.
  const [stun, again] = [{ urls: ['stun:a', 'stun:b'] }, { urls: ['stun:b', 'stun:a'] }];
  // It names its transport already, so it stays a single address, while `relay` grows into three.
  const tcpOnly = { ...relay, urls: 'turns:relay.test?transport=tcp' };
  expect(mergeIceServers([stun, { urls: '' }], [again, relay, tcpOnly])).toEqual([
    stun,
    { ...relay, urls: [relay.urls, `${relay.urls}?transport=udp`, `${relay.urls}?transport=tcp`] },
    { ...relay, urls: [tcpOnly.urls] },
  ]);
});

test('a backend that was down is asked again soon, one that named a relay only when its password grows old', async () => {
  vi.useFakeTimers();
  const backend = vi.fn().mockRejectedValueOnce(new Error('down')).mockResolvedValue([relay]);
  // Each step moves the clock on from the step before. The cache lives in the module, so the first
  // step needs that no earlier test has filled it.
  const later = async (seconds: number) => {
    vi.advanceTimersByTime(seconds * 1000);
    const servers = await getIceServers(backend);
    return { asked: backend.mock.calls.length, hasRelay: servers.some(({ username }) => username) };
  };
  expect(await later(0)).toEqual({ asked: 1, hasRelay: false });
  expect(await later(14)).toEqual({ asked: 1, hasRelay: false });
  // 14 and 2 seconds make 16, past the 15 that a list without a relay is kept.
  expect(await later(2)).toEqual({ asked: 2, hasRelay: true });
  expect(await later(49 * 60)).toEqual({ asked: 2, hasRelay: true });
  // 49 and 2 minutes make 51, past the 50 that a list with a relay is kept.
  expect(await later(2 * 60)).toEqual({ asked: 3, hasRelay: true });
});

test('the path is that of the pair in use, not of another that worked too', () => {
  // The relay pair comes first, so it wins when no transport entry names the pair in use.
  const pairs = ['relay', 'srflx'].flatMap((candidateType) => [
    { id: `pair-${candidateType}`, type: 'candidate-pair', state: 'succeeded', localCandidateId: candidateType },
    { id: candidateType, type: 'local-candidate', candidateType },
  ]);
  const transport = { id: 'transport', type: 'transport', selectedCandidatePairId: 'pair-srflx' };
  expect(connectionPathFromStats([...pairs, transport])).toBe('p2p');
  expect(connectionPathFromStats(pairs)).toBe('relay');
  expect(connectionPathFromStats([])).toBeNull();
});
