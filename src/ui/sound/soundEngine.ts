import { onWindowEvent } from '../../core/events/windowEvents.ts';
import { type SoundGroup, type SoundKind, soundAddress } from './soundCatalogue.ts';
import { loadSoundPreferences, SOUND_PREFERENCES_EVENT } from './soundPreferences.ts';

/** The page's one way to its loudspeaker. Nothing here decides whether a sound may play (see playSound.ts). */
interface Pipeline {
  context: AudioContext;
  master: GainNode;
}

let pipeline: Pipeline | null = null;
const loads = new Map<SoundKind, Promise<AudioBuffer | null>>();
const playing = new Map<AudioBufferSourceNode, SoundGroup>();

/**
 * To be awaited before the first audio context. Chromium starts its audio service for that, and the page stands still
 * until it runs, on a phone for a third of a second; asking for the devices starts it in the background. Browsers that
 * remember a press let sound begin after the wait, older ones only within the press.
 */
export async function audioService(): Promise<void> {
  if ('userActivation' in navigator) await navigator.mediaDevices?.enumerateDevices().catch(() => []);
}

export async function soundPipeline(): Promise<Pipeline | null> {
  if (typeof AudioContext === 'undefined') return null;
  if (!pipeline) await audioService();
  if (pipeline && pipeline.context.state !== 'closed') return pipeline;
  try {
    const context = new AudioContext();
    const master = context.createGain();
    master.gain.value = loadSoundPreferences().volume;
    master.connect(context.destination);
    loads.clear();
    pipeline = { context, master };
    return pipeline;
  } catch {
    return null;
  }
}

export async function resumePipeline(context: AudioContext): Promise<void> {
  if (context.state === 'suspended') await context.resume();
}

/** The decoded sound; null when it could not be had, in which case the next call tries again. */
export function loadSound(kind: SoundKind, context: AudioContext): Promise<AudioBuffer | null> {
  const known = loads.get(kind);
  if (known) return known;
  const load = fetchSound(kind, context).catch(() => {
    if (loads.get(kind) === load) loads.delete(kind);
    return null;
  });
  loads.set(kind, load);
  return load;
}

async function fetchSound(kind: SoundKind, context: AudioContext): Promise<AudioBuffer> {
  const response = await fetch(soundAddress(kind));
  if (!response.ok) throw new Error(`Sound ${kind}: status ${response.status}`);
  return context.decodeAudioData(await response.arrayBuffer());
}

export function startSound(
  { context, master }: Pipeline,
  sound: AudioBuffer,
  group: SoundGroup,
): AudioBufferSourceNode {
  const source = context.createBufferSource();
  source.buffer = sound;
  source.connect(master);
  playing.set(source, group);
  source.addEventListener('ended', () => playing.delete(source));
  source.start();
  return source;
}

/** Stops what is playing, or of it the groups that the test names. */
export function stopSounds(concerns: (group: SoundGroup) => boolean = () => true): void {
  for (const [source, group] of playing) {
    if (!concerns(group)) continue;
    playing.delete(source);
    try {
      source.stop();
    } catch {
      // It had ended by itself.
    }
  }
}

function followPreferences(): void {
  const preferences = loadSoundPreferences();
  stopSounds((group) => preferences.volume === 0 || !preferences[group]);
  if (pipeline) pipeline.master.gain.setTargetAtTime(preferences.volume, pipeline.context.currentTime, 0.025);
}

/** Browsers let a page sound only after the user has touched it, and may take that back in the background. */
async function wakeOnTouch(): Promise<void> {
  const active = await soundPipeline();
  if (active) await resumePipeline(active.context).catch(() => {});
}

if (typeof window !== 'undefined') {
  onWindowEvent(SOUND_PREFERENCES_EVENT, followPreferences);
  window.addEventListener('pointerdown', wakeOnTouch, { capture: true });
  window.addEventListener('keydown', wakeOnTouch, { capture: true });
}
