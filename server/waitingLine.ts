import type { Caller } from './database/types.ts';

interface Room {
  atOnce: number;
  /** Whoever comes when so many are waiting is turned away. */
  mostWaiting: number;
  turnAway(): Error;
}

/** Work that would hold up others if all of it began at once. */
export class WaitingLine {
  #working = 0;
  readonly #waiting: (() => void)[] = [];

  constructor(readonly room: Room) {}

  get isEmpty(): boolean {
    return this.#working === 0;
  }

  async run<Result>(work: () => Promise<Result>): Promise<Result> {
    const { atOnce, mostWaiting, turnAway } = this.room;
    if (this.#working < atOnce) this.#working++;
    else if (this.#waiting.length >= mostWaiting) throw turnAway();
    else await new Promise<void>((begin) => this.#waiting.push(begin));
    try {
      return await work();
    } finally {
      // Not at once: the requests of others that have arrived meanwhile are read in between.
      setImmediate(() => this.#letIn());
    }
  }

  #letIn(): void {
    const next = this.#waiting.shift();
    if (next) next();
    else this.#working--;
  }
}

const REMEMBERED = 1000;

/** A line for each person, and one for all visitors without an account together. */
export function lineOfEach(roomOf: (role: Caller['role']) => Room): (caller: Caller) => WaitingLine {
  const lines = new Map<string, WaitingLine>();
  return ({ role, claims }) => {
    const name = role === 'anon' ? role : String(claims.sub);
    const known = lines.get(name);
    if (known) return known;
    if (lines.size >= REMEMBERED) for (const [name, { isEmpty }] of lines) if (isEmpty) lines.delete(name);
    const line = new WaitingLine(roomOf(role));
    lines.set(name, line);
    return line;
  };
}
