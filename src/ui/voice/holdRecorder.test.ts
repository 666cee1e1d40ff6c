/*
 * Plays scripts of presses, slides and pauses against `HoldRecorder`, with a fake clock and a fake
 * microphone and recorder. `perform` runs the moves in order, lets the remaining timers finish and
 * returns the outcomes reported, the microphones still open and whether sounds are muted. Each
 * case therefore also checks that the devices are released and the sounds back on, whichever way
 * the press ended.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { muteAllSounds } from '../sound/playSound.ts';
import { HoldRecorder, type RecordingMedium } from './holdRecorder.ts';

vi.mock('../sound/playSound.ts', () => ({ muteAllSounds: vi.fn(), playRecordStartCue: async () => {} }));
beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

interface Device extends Partial<RecordingMedium> {
  /** How long the permission prompt stays. */
  promptMs?: number;
  refusal?: Error;
  /**
   * The recorder turns inactive but neither delivers its last piece nor calls `onstop`, so only
   * the recorder's own time limit ends the wait.
   */
  neverReportsStop?: boolean;
}

/** Milliseconds that pass, or something that happens. */
type Move = number | 'press' | 'release' | 'interrupt' | { slide: number };

async function perform(moves: Move[], { promptMs = 0, refusal, neverReportsStop, ...medium }: Device = {}) {
  const outcomes: string[] = [];
  // Goes up when a stream opens and down when its track is stopped; anything but 0 at the end is a
  // microphone left open.
  let openMicrophones = 0;
  const recorder = new HoldRecorder(
    {
      async open() {
        await new Promise((resolve) => setTimeout(resolve, promptMs));
        if (refusal) throw refusal;
        openMicrophones += 1;
        return { getTracks: () => [{ stop: () => openMicrophones-- }] } as unknown as MediaStream;
      },
      createRecorder() {
        // `HoldRecorder` replaces the two empty handlers with its own. They are looked up at the
        // time of the call, so the replacements receive the pieces.
        const device = {
          state: 'recording',
          mimeType: 'audio/webm',
          ondataavailable(_: { data: Blob }) {},
          onstop() {},
          start: () => device.ondataavailable({ data: new Blob(['first']) }),
          stop() {
            // Set at once, as the later `reset` skips `stop()` on an inactive recorder. The last
            // piece follows after 20 ms, which leaves room for an interruption at 5 ms.
            device.state = 'inactive';
            if (neverReportsStop) return;
            setTimeout(() => {
              device.ondataavailable({ data: new Blob(['last']) });
              device.onstop();
            }, 20);
          },
        };
        return device as unknown as MediaRecorder;
      },
      sliceMs: 100,
      minMs: 350,
      maxMs: 90_000,
      sendsAtLimit: false,
      cancelDistancePx: 72,
      ...medium,
    },
    {
      onChange() {},
      onRecorded: ({ pieces }) => outcomes.push(`${pieces.length} pieces`),
      onTap: () => outcomes.push('tap'),
      onFailure: (failure) => outcomes.push(failure),
    },
  );
  // The moves are not awaited: a release settles only after timers that this loop or the drain
  // after it must advance, so waiting for it here would hang.
  for (const move of moves) {
    if (typeof move === 'number') await vi.advanceTimersByTimeAsync(move);
    else if (typeof move === 'object') recorder.slide(move.slide);
    else if (move === 'interrupt') recorder.reset();
    else void recorder[move]();
  }
  await vi.runAllTimersAsync();
  return { outcomes, openMicrophones, isMuted: vi.mocked(muteAllSounds).mock.lastCall?.[0] ?? false };
}

// Capture starts 180 ms after the press. A hold of 480 ms thus records 300, less than the minimum
// of 350, and counts as a tap. A slide of 73 is just over the distance of 72. At the limit the
// attempt has ended before the release at 100 seconds, which then does nothing.
test.each<[string, Move[], Device, string[]]>([
  ['a hold is sent with its last piece', ['press', 2000, 'release'], {}, ['2 pieces']],
  ['a short press is a tap', ['press', 100, 'release'], {}, ['tap']],
  ['so is a very short recording', ['press', 480, 'release'], {}, ['tap']],
  ['a release under the permission prompt is nothing', ['press', 1000, 'release'], { promptMs: 5000 }, []],
  ['a slide to the left cancels', ['press', 2000, { slide: 73 }, 'release'], {}, []],
  ['a slide back does not', ['press', 2000, { slide: 73 }, { slide: 10 }, 'release'], {}, ['2 pieces']],
  ['leaving the page discards it', ['press', 2000, 'interrupt', 'release'], {}, []],
  ['also while it is being closed', ['press', 2000, 'release', 5, 'interrupt'], {}, []],
  ['a voice note is discarded at its limit', ['press', 100_000, 'release'], {}, ['limit']],
  ['a video note is sent at its limit, once', ['press', 100_000, 'release'], { sendsAtLimit: true }, ['2 pieces']],
  [
    'a recorder that never stops gives what it has',
    ['press', 2000, 'release'],
    { neverReportsStop: true },
    ['1 pieces'],
  ],
  ['a refused microphone', ['press', 2000], { refusal: new DOMException('no', 'NotAllowedError') }, ['refused']],
  ['a missing microphone', ['press', 2000], { refusal: new DOMException('no', 'NotFoundError') }, ['unavailable']],
  [
    'the late microphone of an earlier press does not disturb the next',
    ['press', 300, 'release', 'press', 3000, 'release'],
    { promptMs: 1000 },
    ['2 pieces'],
  ],
])('%s', async (_, moves, device, outcomes) => {
  expect(await perform(moves, device)).toEqual({ outcomes, openMicrophones: 0, isMuted: false });
});
