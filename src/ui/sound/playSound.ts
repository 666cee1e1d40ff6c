import { SOUND_CATALOGUE, type SoundGroup, type SoundKind } from './soundCatalogue.ts';
import { loadSound, resumePipeline, soundPipeline, startSound, stopSounds } from './soundEngine.ts';
import { loadSoundPreferences } from './soundPreferences.ts';

/** A sound that is ready later than this after it was asked for would only confuse. */
const TOO_LATE_MS = 1500;
const MOST_THROTTLE_KEYS = 200;
const RECORD_CUE_LOAD_MS = 120;
const RECORD_CUE_MS = 300;

const lastPlays = new Map<string, number>();
let isMuted = false;
let isInCall = false;
let hasTypingSounded = false;
let typingCycle = 0;

interface SoundOptions {
  /** Plays with the same key within a short time make one sound; the kind if not given. */
  key?: string;
  /** Played from the settings: heard also when its group is off. */
  preview?: boolean;
}

/** Plays one sound of the catalogue, if settings and circumstances allow it. Never fails. */
export async function playSoundEffect(
  kind: SoundKind,
  { key = kind, preview = false }: SoundOptions = {},
): Promise<void> {
  const { group } = SOUND_CATALOGUE[kind];
  const asked = Date.now();
  if (!mayPlay(group, preview)) return;
  if (!preview && asked - (lastPlays.get(key) ?? Number.NEGATIVE_INFINITY) < throttleMs(key, kind)) return;
  rememberPlay(key, asked);

  const cycle = typingCycle;
  try {
    const pipeline = await soundPipeline();
    if (!pipeline) return;
    await resumePipeline(pipeline.context);
    const sound = await loadSound(kind, pipeline.context);
    // The file may have taken a while: much can have changed since.
    if (!sound || !mayPlay(group, preview)) return;
    if (!preview && Date.now() - asked > TOO_LATE_MS) return;
    if (kind === 'typing' && cycle !== typingCycle) return;
    if (preview) stopSounds();
    startSound(pipeline, sound, group);
  } catch {
    // A sound never disturbs what it belongs to.
  }
}

function mayPlay(group: SoundGroup, preview: boolean): boolean {
  const preferences = loadSoundPreferences();
  if (isMuted || preferences.volume === 0) return false;
  return preview || (preferences[group] && (!isInCall || group === 'calls'));
}

function throttleMs(key: string, kind: SoundKind): number {
  if (key.startsWith('chat:')) return 1400;
  return kind === 'tap' ? 90 : 260;
}

function rememberPlay(key: string, time: number): void {
  lastPlays.delete(key);
  lastPlays.set(key, time);
  const [oldest] = lastPlays.keys();
  if (lastPlays.size > MOST_THROTTLE_KEYS && oldest !== undefined) lastPlays.delete(oldest);
}

/** What screens call. The typing sound is heard once until `resetTypingSound`. */
export function playSound(kind: SoundKind | 'type' | 'resource'): void {
  if (kind === 'typing' || kind === 'type') {
    if (hasTypingSounded) return;
    hasTypingSounded = true;
    void playSoundEffect('typing');
  } else {
    void playSoundEffect(kind === 'resource' ? 'create' : kind);
  }
}

export function resetTypingSound(): void {
  hasTypingSounded = false;
  typingCycle += 1;
}

export function playMessageSound(conversationId: string): void {
  void playSoundEffect('message', { key: `chat:${conversationId}` });
}

export function playNotifySound(): void {
  void playSoundEffect('notify');
}

/** A chat screen calls it when it is shown and when it leaves. */
export function vudoChatScreenActive(active: boolean): void {
  if (!active) resetTypingSound();
}

/** During a call only the sounds of calls are heard. */
export function setCallSoundMode(on: boolean): void {
  isInCall = on;
  if (on) resetTypingSound();
}

/** Silence while a voice note is recorded. */
export function muteAllSounds(on: boolean): void {
  isMuted = on;
  if (on) stopSounds();
}

/** Resolves when the cue has ended, so that the recorder, which waits for it, does not record it. */
export async function playRecordStartCue(): Promise<void> {
  try {
    if (isInCall || !mayPlay('messages', false)) return;
    const pipeline = await soundPipeline();
    if (pipeline?.context.state !== 'running') return;
    const sound = await Promise.race([loadSound('recordStart', pipeline.context), wait(RECORD_CUE_LOAD_MS)]);
    if (!sound || !loadSoundPreferences().messages) return;
    const source = startSound(pipeline, sound, 'messages');
    const ended = new Promise((resolve) => source.addEventListener('ended', resolve));
    await Promise.race([ended, wait(RECORD_CUE_MS)]);
    source.stop();
  } catch {
    // Recording starts without the cue.
  }
}

function wait(ms: number): Promise<null> {
  return new Promise((resolve) => setTimeout(() => resolve(null), ms));
}
