/** Bar heights in pixels. They are drawn from the seed, not from the sound: the same note always looks the same. */
export function voiceWaveform(seed: string, count = 32): number[] {
  let hash = 0;
  for (let index = 0; index < seed.length; index++) hash = (hash * 33 + seed.charCodeAt(index)) >>> 0;
  return Array.from({ length: count }, (_, bar) => {
    hash = (Math.imul(hash, 1664525) + 1013904223) >>> 0;
    const height = (6 + (hash % 14)) * (0.45 + 0.55 * Math.sin((Math.PI * bar) / count));
    return Math.min(18, Math.max(4, Math.round(height)));
  });
}
