/*
 * Runs `FairTurns` on a faked clock and checks who is let in, in what order and after what wait.
 * Statements are mere pauses, so their cost is exactly the time that a test gives them.
 * `keepAsking` makes the load and moves the clock by a minute, while `bystander` measures what
 * somebody modest feels of it.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { FairTurns } from './fairTurns.ts';

const room = { mostWaiting: 500, turnAway: () => new Error('too many') };
const MINUTE = 60_000;

// `FairTurns` measures cost by `performance` and frees a place in `setImmediate`, so both must
// follow the same faked clock as the pauses.
beforeEach(() => void vi.useFakeTimers({ toFake: ['performance', 'setTimeout', 'clearTimeout', 'setImmediate'] }));
afterEach(() => void vi.useRealTimers());

const pause = (time: number) => new Promise((resolve) => setTimeout(resolve, time));

/** Seconds of the database that each of them got in a minute, asking without an end for statements of `time`. */
async function keepAsking(turns: FairTurns, people: string[], time: number, atOnce = 6): Promise<number> {
  let had = 0;
  const ask = async (name: string) => {
    for (;;) {
      await turns.run(name, room, async (begin) => {
        begin();
        await pause(time);
      });
      // Only finished statements count, not one still running when the minute ends.
      had += time;
    }
  };
  for (const name of people) for (let count = 0; count < atOnce; count++) void ask(name);
  await vi.advanceTimersByTimeAsync(MINUTE);
  return had / 1000;
}

/** Asks for little, four times a second; gives the mean wait in milliseconds. */
function bystander(turns: FairTurns): () => number {
  const waits: number[] = [];
  void (async () => {
    for (;;) {
      const asked = performance.now();
      await turns.run('anna', room, async (begin) => {
        begin();
        waits.push(performance.now() - asked);
        await pause(2);
      });
      await pause(250);
    }
  })();
  return () => waits.reduce((sum, one) => sum + one, 0) / waits.length;
}

test.each([
  { accounts: 1, time: 200 },
  { accounts: 1, time: 3000 },
  { accounts: 4, time: 400 },
  { accounts: 4, time: 2000 },
])('$accounts who ask for $time ms again and again leave most of the time to others', async ({ accounts, time }) => {
  const turns = new FairTurns(1);
  const meanWait = bystander(turns);
  const people = Array.from({ length: accounts }, (_, index) => `costly ${index}`);
  // A statement of 3000 ms is followed by 6000 ms of rest, which makes a third, or 20 of 60
  // seconds. The limit leaves room for the start, when nobody is costly yet.
  expect(await keepAsking(turns, people, time)).toBeLessThan(30);
  expect(meanWait()).toBeLessThan(time);
});

test('of three places a person takes one, and two others the rest', async () => {
  const turns = new FairTurns(3);
  const begun: string[] = [];
  // A person needs twice his running statements to be fewer than the free places. The second of
  // boris fails with 2 < 2; vera and anna pass with 0 < 2 and 0 < 1; oleg finds none free.
  for (const name of ['boris', 'boris', 'vera', 'anna', 'oleg'])
    void turns.run(name, room, async (begin) => {
      begin();
      begun.push(name);
      await pause(100);
    });
  await vi.advanceTimersByTimeAsync(50);
  expect(begun).toEqual(['boris', 'vera', 'anna']);
});

test('nobody rests while nobody else asks', async () => {
  // Twenty statements would fill the minute. Nineteen, 57 seconds, still pass.
  expect(await keepAsking(new FairTurns(1), ['boris'], 3000)).toBeGreaterThan(55);
});

test('a few accounts do not take all connections, however long their statements last', async () => {
  const turns = new FairTurns(9);
  void keepAsking(turns, ['one', 'two', 'three'], 30_000);
  const meanWait = bystander(turns);
  await vi.advanceTimersByTimeAsync(20_000);
  // The three accounts get 3, 2 and 2 places, so two of nine stay free for the bystander.
  expect(meanWait()).toBeLessThan(1);
});

test('work of the server costs whoever asked for it, not those whose answers waited meanwhile', async () => {
  const turns = new FairTurns(9);
  const begun: string[] = [];
  const ask = (name: string, time: number, worker?: 'server') =>
    turns.run(name, room, async (begin) => {
      begin(worker);
      begun.push(name);
      await pause(time);
    });
  const sendLongTexts = async () => {
    // These 30 × 39 = 1170 ms are charged in full and make boris costly, even after a little is
    // forgotten. The 1200 ms of anna would do the same to her, were the server's work meanwhile
    // not taken off.
    for (let count = 0; count < 30; count++) await ask('boris', 39, 'server');
  };
  const readSmallThings = async () => {
    for (let count = 0; count < 3; count++) await ask('anna', 400);
  };
  void sendLongTexts();
  void readSmallThings();
  await vi.advanceTimersByTimeAsync(1220);
  begun.length = 0;
  for (const name of ['vera', 'boris', 'anna']) void ask(name, 5);
  await vi.advanceTimersByTimeAsync(200);
  expect(begun).toEqual(['vera', 'anna', 'boris']);
});
