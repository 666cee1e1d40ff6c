import { useEffect, useState } from 'react';

const BARS = 24;
const IDLE_LEVELS: number[] = Array(BARS).fill(18);
const STARTING_LEVELS: number[] = Array(BARS).fill(22);
/** Each reading renders the chat's composer again; the bars glide between two of them. */
const READING_MS = 50;

/** The heights of the meter's bars in per cent, from low to high frequencies. */
export function useVoiceLevels(stream: MediaStream | null): number[] {
  const [levels, setLevels] = useState(IDLE_LEVELS);

  useEffect(() => {
    if (!stream) return;
    setLevels(STARTING_LEVELS);
    const stop = analyse(stream, setLevels);
    return () => {
      stop?.();
      setLevels(IDLE_LEVELS);
    };
  }, [stream]);

  return levels;
}

function analyse(stream: MediaStream, show: (levels: number[]) => void): (() => void) | undefined {
  try {
    const context = new AudioContext();
    const analyser = new AnalyserNode(context, { fftSize: 64, smoothingTimeConstant: 0.55 });
    context.createMediaStreamSource(stream).connect(analyser);
    const bins = new Uint8Array(analyser.frequencyBinCount);
    const readings = setInterval(() => {
      analyser.getByteFrequencyData(bins);
      show(IDLE_LEVELS.map((_, bar) => 10 + (90 * bins[Math.floor((bar * bins.length) / BARS)]!) / 255));
    }, READING_MS);
    return () => {
      clearInterval(readings);
      void context.close();
    };
  } catch {
    // The note is recorded all the same; only its meter stands still.
    return undefined;
  }
}
