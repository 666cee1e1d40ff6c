interface Tries {
  /** Falls with time. */
  count: number;
  last: number;
  pausedUntil: number;
}

interface Pace {
  /** So many pass at once. After each further one comes a pause, twice as long as the one before. */
  atOnce: number;
  /** One of them is forgotten in this time. */
  forgets: number;
  longestPause: number;
}

const FIRST_PAUSE = 30_000;

/** Slows down whoever tries the same thing again and again. */
export class GrowingPauses {
  readonly #known = new Map<string, Tries>();

  constructor(readonly pace: Pace) {}

  /** Milliseconds until the next try; 0 when it may begin now. */
  pauseOf(key: string): number {
    return Math.max(0, (this.#known.get(key)?.pausedUntil ?? 0) - Date.now());
  }

  /** Counts a try from its beginning: many at the same time would otherwise all pass. Gives what takes it back. */
  count(key: string): () => void {
    const now = Date.now();
    const { atOnce, forgets, longestPause } = this.pace;
    this.#forgetOld(now);
    const tries = this.#known.get(key) ?? { count: 0, last: now, pausedUntil: 0 };
    const { pausedUntil } = tries;
    tries.count = Math.max(0, tries.count - (now - tries.last) / forgets) + 1;
    tries.last = now;
    const excess = Math.ceil(tries.count) - atOnce;
    if (excess >= 0) tries.pausedUntil = now + Math.min(longestPause, FIRST_PAUSE * 2 ** excess);
    this.#known.set(key, tries);
    return () => {
      tries.count -= 1;
      tries.pausedUntil = pausedUntil;
    };
  }

  #forgetOld(now: number): void {
    for (const [key, { count, last, pausedUntil }] of this.#known) {
      if (now >= pausedUntil && now - last >= count * this.pace.forgets) this.#known.delete(key);
    }
  }
}
