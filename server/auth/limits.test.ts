/*
 * Plays a day of password guessing against `WrongTries` on a faked clock. The tests hold two
 * promises against each other: few guesses may reach the password check, and the owner must still
 * get in.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { WrongTries } from './limits.ts';
import { networkOf } from './networkAddress.ts';

const OWNER = 'anna@example.com';
const MINUTE = 60_000;

// Only `Date` is faked, so promises and real timers run on as usual and the tests move the time
// themselves.
beforeEach(() => void vi.useFakeTimers({ toFake: ['Date'] }));
afterEach(() => void vi.useRealTimers());

/** Guesses from these addresses, again and again for a day. Answers how many were looked at. */
async function guessForADay(tries: WrongTries, addressOf: (round: number) => string[], eachHour?: () => Promise<void>) {
  // Called only when `guard` lets a guess through, so its calls count the guesses that were looked
  // at, not those that were made.
  const wrong = vi.fn(() => Promise.reject(new Error('Wrong password')));
  for (let minute = 0; minute < 24 * 60; minute++) {
    vi.setSystemTime(Date.now() + MINUTE);
    for (const address of addressOf(minute)) await tries.guard(networkOf(address), OWNER, wrong).catch(() => {});
    if (minute % 60 === 0) await eachHour?.();
  }
  return wrong.mock.calls.length;
}

test.each<[string, (round: number) => string[]]>([
  ['one address, once a minute', () => ['203.0.113.7']],
  ['a handful of addresses', () => [1, 2, 3, 4, 5, 6].map((last) => `203.0.113.${last}`)],
  ['another IPv6 network each time', (round) => [1, 2, 3].map((last) => `2001:db8:7:${round.toString(16)}::${last}`)],
])('a stranger who guesses from %s keeps no owner out', async (_, addressOf) => {
  const tries = new WrongTries();
  let hour = 0;
  // A new address every hour, so the owner never comes from a known home and has to pass the count
  // of the crowd. A refusal here is not caught and fails the test.
  const signIn = () => tries.guard(`198.51.100.${hour++}`, OWNER, () => Promise.resolve());
  expect(await guessForADay(tries, addressOf, signIn)).toBeLessThan(700);
});

test('guesses from very many networks come to an end, and meet no owner at home', async () => {
  const tries = new WrongTries();
  const signInFrom = (network: string) => tries.guard(network, OWNER, () => Promise.resolve('in'));
  await signInFrom('198.51.100.9');
  // 50 new addresses in each of 1440 rounds make 72,000 guesses. No address returns, so only the
  // count over all networks can stop them.
  const crowd = (round: number) => Array.from({ length: 50 }, (_, at) => `10.${round >> 8}.${round % 256}.${at}`);
  const guesses = await guessForADay(tries, crowd, async () => void (await signInFrom('198.51.100.9')));
  expect(guesses).toBeLessThan(2000);

  await expect(signInFrom('192.0.2.1')).rejects.toThrow();
  vi.setSystemTime(Date.now() + MINUTE);
  expect(await signInFrom('192.0.2.1')).toBe('in');
});
