/** A note: its start in seconds, its pitch in Hz, how long it rings, and how loud it is (0 to 1). */
export interface Note {
  at: number;
  pitch: number;
  rings: number;
  loud?: number;
  /** A held tone instead of a struck bar. */
  held?: boolean;
}

export interface Sound {
  notes: Note[];
  /** Seconds; only loops are longer than their notes. */
  length?: number;
  /** Samples a second; low tones need fewer. */
  rate?: number;
}

// One scale for everything, so that sounds that meet still agree.
const [A4, D5, FIS5, A5, B5, D6, FIS6] = [440, 587.33, 739.99, 880, 987.77, 1174.66, 1479.98];
const [A3, D4, FIS4] = [220, 293.66, 369.99];

/** All sounds of the application, by file name. Rising means done or arrived, falling means gone. */
export const SCORE: Record<string, Sound> = {
  'message-sent': { notes: melody([A5, D6], 0.055, 0.13, 0.45) },
  message: { notes: melody([D6, A5], 0.09, 0.3) },
  doroz: { notes: melody([D5, A5, D6], 0.1, 0.42) },
  'doroz-reply': { notes: melody([FIS5, A5], 0.08, 0.3, 0.6) },
  create: { notes: melody([D5, FIS5], 0.07, 0.24, 0.6) },
  save: { notes: [note(0, A5, 0.2, 0.5), note(0, D5, 0.24, 0.4)] },
  complete: { notes: melody([D5, FIS5, A5, D6], 0.075, 0.4, 0.7) },
  delete: { notes: melody([A4, D4], 0.08, 0.22, 0.6) },
  error: { notes: melody([FIS4, A3], 0.12, 0.26, 0.8) },
  warning: { notes: melody([A4, A4], 0.13, 0.2, 0.7) },
  tap: { notes: [note(0, FIS6, 0.035, 0.3)] },
  upload: { notes: melody([FIS5, B5], 0.08, 0.26, 0.6) },
  'record-start': { notes: melody([D5, A5], 0.06, 0.14, 0.6) },
  'record-stop': { notes: melody([A5, D5], 0.06, 0.16, 0.6) },
  'call-connected': { notes: melody([A4, D5, A5], 0.09, 0.3, 0.7) },
  'call-ended': { notes: melody([A5, D5, A4], 0.1, 0.28, 0.7) },
  'doroz-type': { notes: melody([FIS5, A5, FIS5], 0.09, 0.06, 0.3) },
  'incoming-call': {
    notes: [...melody([D5, A5, FIS5, D6], 0.17, 0.5, 0.9), ...melody([D5, A5, FIS5, D6], 0.17, 0.5, 0.9, 0.85)],
    length: 2.6,
    rate: 16_000,
  },
  'outgoing-ring': { notes: [{ at: 0, pitch: 425, rings: 1, loud: 0.5, held: true }], length: 4, rate: 8_000 },
};

function melody(pitches: number[], step: number, rings: number, loud = 0.7, from = 0): Note[] {
  return pitches.map((pitch, index) => note(from + index * step, pitch, rings, loud));
}

function note(at: number, pitch: number, rings: number, loud: number): Note {
  return { at, pitch, rings, loud };
}
