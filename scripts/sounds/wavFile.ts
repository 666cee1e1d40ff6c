/*
 * Turns notes into the bytes of a WAV file. For each sample the levels of the notes at that moment
 * are added up, bent into range and written as a 16-bit number, and a header that tells the size
 * of the data goes in front. A note is either held as one plain tone or struck, with overtones
 * that die away.
 */
import type { Note, Sound } from './score.ts';

const USUAL_RATE = 22_050;
const ATTACK_SECONDS = 0.004;
const HELD_EDGE_SECONDS = 0.03;
/** A struck bar of wood: the ground tone and two quieter ones that fade sooner. */
const OVERTONES = [
  { times: 1, loud: 1, fades: 5 },
  { times: 2, loud: 0.22, fades: 8 },
  { times: 4, loud: 0.1, fades: 14 },
];

/** The sound as a mono file of 16 bits a sample. */
export function wavFile({ notes, length, rate = USUAL_RATE }: Sound): Buffer {
  const seconds = length ?? Math.max(...notes.map((note) => note.at + note.rings));
  const count = Math.ceil(seconds * rate);
  const data = Buffer.alloc(count * 2);
  for (let index = 0; index < count; index++) {
    // A note that has not begun gets a negative time here and adds nothing.
    const level = notes.reduce((sum, note) => sum + noteLevel(note, index / rate - note.at), 0);
    // Notes that overlap bend towards the limit instead of breaking at it.
    data.writeInt16LE(Math.round(Math.tanh(level * 0.8) * 32_000), index * 2);
  }
  return Buffer.concat([wavHeader(data.length, rate), data]);
}

function noteLevel({ pitch, rings, loud = 0.7, held }: Note, time: number): number {
  if (time < 0 || time >= rings) return 0;
  if (held) {
    // Rises over the first 0.03 s and falls over the last 0.03 s, so the tone starts and ends
    // without a click.
    const edge = Math.min(1, time / HELD_EDGE_SECONDS, (rings - time) / HELD_EDGE_SECONDS);
    return loud * edge * Math.sin(2 * Math.PI * pitch * time);
  }
  const attack = Math.min(1, time / ATTACK_SECONDS);
  // Reaches zero just when the note stops ringing, which the exponentials alone never do.
  const end = 1 - time / rings;
  const tone = OVERTONES.reduce(
    (sum, overtone) =>
      sum +
      overtone.loud *
        Math.exp((-overtone.fades * time) / rings) *
        Math.sin(2 * Math.PI * pitch * overtone.times * time),
    0,
  );
  return loud * attack * end * tone;
}

function wavHeader(dataSize: number, rate: number): Buffer {
  const header = Buffer.alloc(44);
  header.write('RIFF', 0);
  // This size leaves out the first 8 bytes: 44 - 8 = 36, and the data.
  header.writeUInt32LE(36 + dataSize, 4);
  header.write('WAVEfmt ', 8);
  header.writeUInt32LE(16, 16);
  header.writeUInt16LE(1, 20);
  header.writeUInt16LE(1, 22);
  header.writeUInt32LE(rate, 24);
  header.writeUInt32LE(rate * 2, 28);
  header.writeUInt16LE(2, 32);
  header.writeUInt16LE(16, 34);
  header.write('data', 36);
  header.writeUInt32LE(dataSize, 40);
  return header;
}
