/*
 * Rings against fake audio and keeps one shared set of the names that are sounding. The fakes add
 * a name when something starts and remove it on stop, pause or disconnect, so a test compares the
 * set after starting and again after stopping. Two switches choose what fails: the decoding of a
 * file, or the playback of an audio element.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { saveSoundPreferences } from '../../ui/sound/soundPreferences.ts';
import { startRingtone, stopRingtone } from './ringtone.ts';

/** What was started and not stopped. */
const sounding = new Set<string>();
let isFileReadable = true;
let elementFailure = (_file: string): string | null => null;

const param = () => ({ setValueAtTime() {}, exponentialRampToValueAtTime() {}, setTargetAtTime() {} });

class Context {
  currentTime = 0;
  node = (name: string) => ({
    context: this,
    gain: param(),
    frequency: {},
    connect: (next: unknown) => next,
    disconnect: () => sounding.delete('tones'),
    start: () => sounding.add(name),
    // Tones pass a time, which merely schedules their end, so they stay in the set until a
    // disconnect. A file's source passes none and leaves at once.
    stop: (at?: number) => at ?? sounding.delete(name),
  });
  createGain = () => this.node('gain');
  createBufferSource = () => this.node('file');
  createOscillator = () => this.node('tones');
  decodeAudioData = async () => (isFileReadable ? {} : Promise.reject(new Error('No sound')));
}

class Element {
  constructor(readonly file: string) {}
  pause = () => sounding.delete(this.file);
  async play() {
    const failure = elementFailure(this.file);
    if (failure) throw new DOMException('', failure);
    sounding.add(this.file);
  }
}

async function heard(): Promise<string[]> {
  // Long enough for two more passes of the incoming tones, 2000 ms apart: a repeat timer that
  // outlived the stop would put them back into the set.
  await vi.advanceTimersByTimeAsync(5000);
  return [...sounding];
}

beforeEach(() => {
  vi.useFakeTimers();
  vi.stubGlobal('AudioContext', Context);
  vi.stubGlobal('Audio', Element);
  vi.stubGlobal('fetch', async () => ({ arrayBuffer: async () => new ArrayBuffer(0) }));
  saveSoundPreferences({ calls: true });
});
afterEach(() => {
  stopRingtone();
  vi.useRealTimers();
});

test('a file that arrives after the end of the call does not ring, and switching calls off silences one', async () => {
  isFileReadable = true;
  startRingtone('out');
  stopRingtone();
  expect(await heard()).toEqual([]);
  startRingtone('out');
  expect(await heard()).toEqual(['file']);
  saveSoundPreferences({ calls: false });
  startRingtone('out');
  expect(await heard()).toEqual([]);
});

test.each<[string, typeof elementFailure]>([
  ['/sounds/incoming-call.wav', () => null],
  ['/sounds/doroz.wav', (file) => (file.includes('incoming') ? 'NotSupportedError' : null)],
  ['tones', () => 'NotAllowedError'],
])('where the file cannot be decoded, %s rings, and stops', async (sound, failure) => {
  isFileReadable = false;
  elementFailure = failure;
  // Has to be a kind that the first test did not ring: decoded files stay cached in the module,
  // and a cached one would play without decoding.
  startRingtone('in');
  expect(await heard()).toEqual([sound]);
  stopRingtone();
  expect(await heard()).toEqual([]);
});
