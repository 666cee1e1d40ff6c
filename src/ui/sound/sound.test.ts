// @vitest-environment happy-dom
import { afterEach, beforeEach, expect, test, vi } from 'vitest';

/** A loudspeaker that notes what it plays; a file arrives when the test lets it. */
const played: string[] = [];
const stopped: string[] = [];
/**
 * Holds one resolver for each fetch still waiting, in the order of the requests; calling it lets
 * that file arrive.
 */
let arrivals: Array<() => void> = [];
let filesArriveAtOnce = true;

/**
 * An EventTarget because startSound and the record cue listen for `ended`. It never ends by
 * itself, so the engine counts it as playing until something stops it.
 */
class Source extends EventTarget {
  buffer: { name: string } | null = null;
  connect() {}
  start() {
    played.push(this.buffer!.name);
  }
  stop() {
    stopped.push(this.buffer!.name);
    // Dispatched at once, so the engine's listener has run by the time stop() returns.
    this.dispatchEvent(new Event('ended'));
  }
}

class Loudspeaker {
  state = 'running';
  currentTime = 0;
  destination = {};
  createGain = () => ({ gain: { value: 0, setTargetAtTime: vi.fn() }, connect() {} });
  createBufferSource = () => new Source();
  /**
   * The file's bytes are its own name, so `played` lists file names and not kinds: `connected` is
   * noted as `call-connected`.
   */
  decodeAudioData = async (file: ArrayBuffer) => ({ name: new TextDecoder().decode(file) });
}

async function fetchFile(address: string): Promise<Response> {
  if (!filesArriveAtOnce) await new Promise<void>((arrive) => arrivals.push(arrive));
  // `/sounds/tap.wav` is answered with the body `tap`.
  return new Response(address.replace('/sounds/', '').replace('.wav', ''));
}

let sounds: typeof import('./playSound.ts');
let preferences: typeof import('./soundPreferences.ts');

beforeEach(async () => {
  // setImmediate stays real, because settle() waits for it; faking it too would leave settle()
  // hanging.
  vi.useFakeTimers({ toFake: ['Date', 'setTimeout', 'clearTimeout'] });
  vi.stubGlobal('AudioContext', Loudspeaker);
  vi.stubGlobal('fetch', fetchFile);
  localStorage.clear();
  played.length = 0;
  stopped.length = 0;
  arrivals = [];
  filesArriveAtOnce = true;
  // Throttle times, mute and call flags and the audio pipeline live in module variables. Importing
  // anew gives each test its own, and must come after the stubs and the cleared storage.
  vi.resetModules();
  sounds = await import('./playSound.ts');
  preferences = await import('./soundPreferences.ts');
});
afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

/** Lets fetching and decoding come to their end. */
const settle = async () => {
  // Each await in the chain from playSoundEffect to startSound needs a microtask turn; the real
  // setImmediate then lets longer work finish.
  for (let turn = 0; turn < 20; turn++) await Promise.resolve();
  await new Promise((resolve) => setImmediate(resolve));
};

// The throttle key is `chat:` and the conversation, so `petr` is not held back by `anna`. After
// exactly 1400 ms the gap is no longer below the limit and `anna` sounds again.
test('a burst of messages makes one sound for each conversation', async () => {
  sounds.playMessageSound('anna');
  sounds.playMessageSound('anna');
  sounds.playMessageSound('petr');
  await settle();
  expect(played).toEqual(['message', 'message']);
  vi.advanceTimersByTime(1400);
  sounds.playMessageSound('anna');
  await settle();
  expect(played).toHaveLength(3);
});

test('taps sound again after 90 ms, other sounds after 260', async () => {
  for (const kind of ['tap', 'save'] as const) sounds.playSound(kind);
  // 100 ms is past the 90 of `tap` but short of the 260 of `save`, so only the tap repeats.
  vi.advanceTimersByTime(100);
  for (const kind of ['tap', 'save'] as const) sounds.playSound(kind);
  await settle();
  expect(played.filter((name) => name === 'tap')).toHaveLength(2);
  expect(played.filter((name) => name === 'save')).toHaveLength(1);
});

// A refused play is not remembered for the throttle. The preview skips both the group switch and
// the throttle.
test('a silenced group is heard only in the preview of the settings', async () => {
  preferences.saveSoundPreferences({ operations: false });
  sounds.playSound('save');
  await settle();
  expect(played).toEqual([]);
  await sounds.playSoundEffect('save', { preview: true });
  expect(played).toEqual(['save']);
});

test('during a call only its own sounds are heard, while recording none', async () => {
  sounds.setCallSoundMode(true);
  sounds.playSound('save');
  sounds.playSound('connected');
  await settle();
  expect(played).toEqual(['call-connected']);
  sounds.muteAllSounds(true);
  // Mute is tested before the preview flag, so even a preview stays silent. The one stop noted
  // comes from muteAllSounds, which ended the sound still playing.
  await sounds.playSoundEffect('ended', { preview: true });
  expect(played).toEqual(['call-connected']);
  expect(stopped).toEqual(['call-connected']);
});

test('a sound whose file comes too late, or after its cause is over, stays away', async () => {
  filesArriveAtOnce = false;
  sounds.playSound('typing');
  sounds.playSound('save');
  await settle();
  sounds.resetTypingSound();
  // No time has passed yet, so only the changed typing cycle can reject this file.
  arrivals[0]!();
  await settle();
  // One millisecond beyond the 1500 allowed between asking for a sound and starting it.
  vi.advanceTimersByTime(1501);
  arrivals[1]!();
  await settle();
  expect(played).toEqual([]);
});

test('the typing sound is heard once in a cycle', async () => {
  sounds.playSound('typing');
  await settle();
  // Far beyond the throttle, so only the flag of the running cycle keeps `type`, the other name of
  // `typing`, silent.
  vi.advanceTimersByTime(5000);
  sounds.playSound('type');
  await settle();
  expect(played).toEqual(['doroz-type']);
  sounds.vudoChatScreenActive(false);
  sounds.playSound('typing');
  await settle();
  expect(played).toHaveLength(2);
});

test('volume 0 stops what is playing; a volume above 1 is 1', async () => {
  await sounds.playSoundEffect('incoming');
  // Saving emits the preferences event, on which the engine stops its sources; the test calls no
  // stop itself.
  preferences.saveSoundPreferences({ volume: 0 });
  expect(stopped).toContain('incoming-call');
  preferences.saveSoundPreferences({ volume: 1.5 });
  expect(preferences.loadSoundPreferences().volume).toBe(1);
});

// The old key decides only while no boolean `messages` is stored. A value that cannot be parsed
// counts as nothing stored, so the defaults apply.
test('chats silenced before there were preferences stay silent', () => {
  localStorage.setItem('doroz_chat_sounds', '0');
  expect(preferences.loadSoundPreferences()).toEqual({ volume: 0.7, messages: false, operations: true, calls: true });
  localStorage.setItem('doroz_sound_preferences_v1', '{broken');
  expect(preferences.loadSoundPreferences().volume).toBe(0.7);
});
