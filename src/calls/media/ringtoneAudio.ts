let context: AudioContext | null = null;

/** Ringtones have an audio context of their own: muting the other sounds must not silence a call. */
export function ringtoneAudio(): AudioContext | null {
  if (context && context.state !== 'closed') return context;
  try {
    context = new AudioContext();
  } catch {
    context = null;
  }
  return context;
}

/** Browsers allow this only within moments of a press of the user. */
export function resumeRingtoneAudio(): void {
  const audio = ringtoneAudio();
  if (audio?.state === 'suspended') audio.resume().catch(() => undefined);
}
