/*
 * Keeps at most one ringtone going and falls back through weaker ways to sound it: a decoded
 * buffer on an audio context, an audio element with the same file, an element with the
 * notification sound, and last synthesized tones. The current spell is a shared object that the
 * chosen way fills with its own stop and level functions. Since loading is asynchronous, each way
 * that waited compares its spell with the current one before it goes on.
 */
import { soundAddress } from '../../ui/sound/soundCatalogue.ts';
import { loadSoundPreferences } from '../../ui/sound/soundPreferences.ts';
import { ringtoneAudio } from './ringtoneAudio.ts';

export type RingtoneKind = 'in' | 'out';

type Tone = [frequency: number, startSec: number, lengthSec: number, peak: number];

/** The tones are synthesized where no file may play. */
const RINGTONES: Record<RingtoneKind, { file: string; tones: Tone[]; repeatMs: number }> = {
  in: {
    file: soundAddress('incoming'),
    tones: [
      [70, 0, 0.42, 0.07],
      [140, 0, 0.36, 0.04],
      [830, 0.06, 0.11, 0.035],
    ],
    repeatMs: 2000,
  },
  out: {
    file: soundAddress('outgoing'),
    tones: [
      [425, 0, 0.95, 0.1],
      [425, 1.15, 0.95, 0.08],
    ],
    repeatMs: 4000,
  },
};

const LOUDNESS = 0.38;
/** An exponential ramp can neither start nor end at zero. */
const SILENCE = 0.0001;

/** One spell of ringing. Whatever has been loading plays only if its spell is still the current one. */
interface Ringing {
  /**
   * Stopping or changing the level before there is a sound finds no function here and does
   * nothing.
   */
  kind: RingtoneKind;
  setLevel?(level: number): void;
  stop?(): void;
}

let current: Ringing | null = null;
const decoded = new Map<RingtoneKind, AudioBuffer>();

/**
 * A volume of 0.5 gives 0.38 × 0.5 = 0.19. The lower bound keeps the result usable as the end of
 * an exponential ramp.
 */
const ringLevel = () => Math.max(SILENCE, LOUDNESS * loadSoundPreferences().volume);

/** Called again for the same kind, it only follows the sound preferences. */
export function startRingtone(kind: RingtoneKind): void {
  const { calls, volume } = loadSoundPreferences();
  if (!calls || volume === 0) {
    stopRingtone();
  } else if (current?.kind === kind) {
    current.setLevel?.(ringLevel());
  } else {
    stopRingtone();
    const ringing: Ringing = { kind };
    // Set before any loading begins, because the identity of this object is what later steps
    // check. A stop and a new start of the same kind make a different object, so the older load
    // stays silent.
    current = ringing;
    playRingtoneBuffer(ringing).catch(() => current === ringing && playElement(ringing));
  }
}

export function stopRingtone(): void {
  current?.stop?.();
  current = null;
}

async function playRingtoneBuffer(ringing: Ringing): Promise<void> {
  const audio = ringtoneAudio();
  if (!audio) throw new Error('No audio context');
  if (audio.state === 'suspended') await audio.resume();
  const buffer = await decodeRingtone(audio, ringing.kind);
  // The call may have ended, or another ringtone begun, while the context resumed or the file
  // loaded.
  if (current !== ringing) return;

  const gain = audio.createGain();
  gain.gain.setValueAtTime(SILENCE, audio.currentTime);
  // Rises over 50 ms, so that the sound does not begin with a click.
  gain.gain.exponentialRampToValueAtTime(ringLevel(), audio.currentTime + 0.05);
  const source = Object.assign(audio.createBufferSource(), { buffer, loop: true });
  source.connect(gain).connect(audio.destination);
  source.start();
  ringing.setLevel = (level) => gain.gain.setTargetAtTime(level, audio.currentTime, 0.025);
  ringing.stop = () => {
    source.stop();
    gain.disconnect();
  };
}

async function decodeRingtone(audio: AudioContext, kind: RingtoneKind): Promise<AudioBuffer> {
  const known = decoded.get(kind);
  if (known) return known;
  const response = await fetch(RINGTONES[kind].file);
  const buffer = await audio.decodeAudioData(await response.arrayBuffer());
  // Stored after decoding succeeded, so a failed download or decoding is tried anew at the next
  // start.
  decoded.set(kind, buffer);
  return buffer;
}

function playElement(ringing: Ringing, file = RINGTONES[ringing.kind].file): void {
  const element = Object.assign(new Audio(file), { loop: true, volume: ringLevel() });
  ringing.setLevel = (level) => {
    element.volume = level;
  };
  ringing.stop = () => element.pause();
  element.play().catch((error: Error) => {
    // Pausing an element that has not begun to play also rejects this promise; by then the spell
    // is no longer current, and no fallback may start.
    if (current !== ringing) return;
    const spare = soundAddress('notify');
    // A refusal to play without a user's press would meet the spare file too, so tones come next.
    // The second condition ends the recursion once the spare itself has failed.
    if (error.name === 'NotAllowedError' || file === spare) playTones(ringing);
    else playElement(ringing, spare);
  });
}

function playTones(ringing: Ringing): void {
  const audio = ringtoneAudio();
  if (!audio) return;
  const { tones, repeatMs } = RINGTONES[ringing.kind];
  // The tones of this spell share one output: cutting it also silences those already scheduled,
  // which clearing the timer alone would not. For outgoing calls the second tone ends at 1.15 +
  // 0.95 = 2.1 s, which leaves 1.9 s of quiet before the next pass.
  const output = audio.createGain();
  output.connect(audio.destination);
  const play = () => {
    for (const tone of tones) playRingtoneTone(output, tone);
  };
  play();
  const timer = setInterval(play, repeatMs);
  ringing.stop = () => {
    clearInterval(timer);
    output.disconnect();
  };
}

function playRingtoneTone(output: AudioNode, [frequency, startSec, lengthSec, peak]: Tone): void {
  const { context } = output;
  const start = context.currentTime + startSec;
  const gain = context.createGain();
  gain.gain.setValueAtTime(SILENCE, start);
  // The volume is read for each tone, so a change is heard from the next pass on.
  gain.gain.exponentialRampToValueAtTime(Math.max(SILENCE, peak * loadSoundPreferences().volume), start + 0.02);
  gain.gain.exponentialRampToValueAtTime(SILENCE, start + lengthSec);
  const oscillator = context.createOscillator();
  oscillator.frequency.value = frequency;
  oscillator.connect(gain).connect(output);
  oscillator.start(start);
  // The oscillator outlasts the fade by 30 ms and so ends in silence. The first outgoing tone
  // peaks at 0.02 s, fades out by 0.95 s and stops at 0.98 s.
  oscillator.stop(start + lengthSec + 0.03);
}
